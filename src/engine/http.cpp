#include "engine/http.h"

#include "engine/codec.h"

#include <algorithm>
#include <chrono>
#include <curl/curl.h>
#include <filesystem>
#include <fmt/format.h>
#include <fstream>

namespace eng {
namespace {

constexpr std::size_t largestBody = 16 << 20, largestFile = mostUnpacked;

constexpr long mostIdleSeconds = 60;  // of a connection that is used again

using Steady = std::chrono::steady_clock;

// A download grows beside its place and takes it only when it is whole.
class PartFile {
public:
    explicit PartFile(const std::string& path) : path_(path), part_(path + ".part") {
        std::error_code ignored;
        std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
        out_.open(part_, std::ios::binary);
    }
    ~PartFile() {
        std::error_code ignored;
        if (!kept_) std::filesystem::remove(part_, ignored);
    }

    bool write(std::string_view bytes) { return bool(out_.write(bytes.data(), std::streamsize(bytes.size()))); }
    bool keep() {
        out_.close();
        std::error_code failed;
        if (out_) std::filesystem::rename(part_, path_, failed);
        return kept_ = out_ && !failed;
    }

private:
    std::string path_, part_;
    std::ofstream out_;
    bool kept_{};
};

bool mayArriveTwice(const Request& request) {
    return request.repeatable || (request.form.empty() && request.method != "POST");
}

std::string withoutQuery(std::string_view url) { return std::string(url.substr(0, url.find('?'))); }

NetError errorOf(CURLcode code, bool sent) {
    switch (code) {
    case CURLE_OK: return NetError::None;
    case CURLE_COULDNT_RESOLVE_HOST:
    case CURLE_COULDNT_RESOLVE_PROXY: return NetError::NoHost;
    case CURLE_UNSUPPORTED_PROTOCOL:
    case CURLE_URL_MALFORMAT:
    case CURLE_WRITE_ERROR: return NetError::Cancelled;
    case CURLE_OPERATION_TIMEDOUT: return sent ? NetError::Timeout : NetError::NoConnection;
    default: return sent ? NetError::CutOff : NetError::NoConnection;
    }
}

}

// One attempt. It lives in the frame of the coroutine that waits for it, so a cancel closes the connection.
class Transfer {
public:
    Transfer(const Request& request, bool connectOnly = false) : net_(&ins<Net>()), easy_(curl_easy_init()) {
        set(CURLOPT_URL, request.url.c_str());
        set(CURLOPT_PRIVATE, this);
        set(CURLOPT_ERRORBUFFER, error_);
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        set(CURLOPT_NOPROXY, "localhost,127.0.0.1,::1");
        set(CURLOPT_FOLLOWLOCATION, 1L);
        set(CURLOPT_MAXREDIRS, 5L);
        // HTTP/2 would send everything on one connection, and keep it when it is dead.
        set(CURLOPT_HTTP_VERSION, long(CURL_HTTP_VERSION_1_1));
        const long trusted = net_->trustedSeconds();
        set(CURLOPT_MAXAGE_CONN, std::max(0L, trusted));
        // What fails on a used connection is sent again at once, also when the server has heard it.
        set(CURLOPT_FRESH_CONNECT, long(trusted < 0 || !mayArriveTwice(request)));
        set(CURLOPT_WRITEFUNCTION, &Transfer::receive);
        set(CURLOPT_WRITEDATA, this);
        set(CURLOPT_CONNECT_ONLY, long(connectOnly));
        const long timeoutMs = std::max(1L, long(request.timeout * 1000));
        if (request.saveTo.empty() && request.patience <= 0) {
            set(CURLOPT_TIMEOUT_MS, timeoutMs);
        } else {
            set(CURLOPT_CONNECTTIMEOUT_MS, timeoutMs);
            silence_ = std::chrono::milliseconds(timeoutMs);
        }
        if (!request.saveTo.empty()) file_.emplace(request.saveTo);
        // A server on this machine goes by the device's clock, which a script may run fast and move.
        isOurs_ = request.url.starts_with("http://127.0.0.1:");
        if (isOurs_) addHeader(fmt::format("Device-Clock: {}", ins<Time>().utcMs()));
        setBody(request);
        set(CURLOPT_HTTPHEADER, headers_);
        net_->transfers_.push_back(this);
    }
    ~Transfer() {
        leave();
        curl_slist_free_all(headers_);
        curl_easy_cleanup(easy_);
    }
    Transfer(const Transfer&) = delete;

    Task<Reply> answer() { return answer_.get(); }
    Ping ping() const {
        curl_off_t lookedUp{}, connected{};
        const char* ip{};
        curl_easy_getinfo(easy_, CURLINFO_NAMELOOKUP_TIME_T, &lookedUp);
        curl_easy_getinfo(easy_, CURLINFO_CONNECT_TIME_T, &connected);
        curl_easy_getinfo(easy_, CURLINFO_PRIMARY_IP, &ip);
        return {ip ? ip : "", float(connected - lookedUp) / 1000};
    }

private:
    friend class Net;

    template <class V> void set(CURLoption option, V value) { curl_easy_setopt(easy_, option, value); }

    void addHeader(const std::string& line) { headers_ = curl_slist_append(headers_, line.c_str()); }
    void setBody(const Request& request) {
        if (request.method == "HEAD") set(CURLOPT_NOBODY, 1L);
        if (request.form.empty() && request.method != "POST") return;
        const std::string body = request.form.empty() ? request.body : query(request.form);
        const std::string type = request.form.empty() ? request.type : "application/x-www-form-urlencoded";
        addHeader("Content-Type: " + type);
        addHeader("Expect:");  // else a large body waits a second for permission
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(body.size()));
        set(CURLOPT_COPYPOSTFIELDS, body.data());
    }

    static std::size_t receive(char* bytes, std::size_t, std::size_t count, void* self) {
        return static_cast<Transfer*>(self)->take({bytes, count}) ? count : CURL_WRITEFUNC_ERROR;
    }
    bool take(std::string_view bytes) {
        lastByte_ = Steady::now();
        size_ += bytes.size();
        const bool isFile = file_ && status() < 300;
        if (size_ > (isFile ? largestFile : largestBody))
            refused_ = "the answer is too large";
        else if (!isFile)
            body_ += bytes;
        else if (!file_->write(bytes))
            refused_ = "the file cannot be written";
        return refused_.empty();
    }

    long status() const {
        long status{};
        curl_easy_getinfo(easy_, CURLINFO_RESPONSE_CODE, &status);
        return status;
    }

    Reply reply(CURLcode code) {
        long sent{};
        curl_easy_getinfo(easy_, CURLINFO_REQUEST_SIZE, &sent);
        Reply reply{.status = int(status()), .error = errorOf(code, sent > 0)};
        if (code == CURLE_OK && file_ && reply.ok() && !file_->keep()) {
            reply.error = NetError::Cancelled;
            refused_ = "the file cannot be written";
        }
        curl_header* late{};
        if (isOurs_ && curl_easy_header(easy_, "Answer-Delay", 0, CURLH_HEADER, -1, &late) == CURLHE_OK)
            reply.delay = std::strtof(late->value, nullptr);
        reply.text = refused_;
        if (reply.text.empty() && code != CURLE_OK) reply.text = *error_ ? error_ : curl_easy_strerror(code);
        reply.body = std::move(body_);
        return reply;
    }

    void enter() {
        curl_multi_add_handle(net_->multi_, easy_);
        lastByte_ = Steady::now();
        running_ = true;
    }
    void leave() {
        if (!net_) return;
        if (running_) curl_multi_remove_handle(net_->multi_, easy_);
        std::erase(net_->transfers_, this);
        net_ = nullptr;
    }

    Net* net_;
    CURL* easy_;
    curl_slist* headers_{};
    char error_[CURL_ERROR_SIZE]{};
    std::optional<PartFile> file_;
    std::string body_, refused_;
    std::size_t size_{};                   // so far
    std::chrono::milliseconds silence_{};  // longest time without a byte; 0 = any
    Steady::time_point lastByte_;
    bool running_{}, isOurs_{};
    Answer<Reply> answer_;
};

Net::Net() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    multi_ = curl_multi_init();
}

Net::~Net() {
    while (!transfers_.empty()) transfers_.back()->leave();
    curl_multi_cleanup(multi_);
}

void Net::replies(bool wait) {
    // What an answer sets off begins in the next frame, so that a frame that waits has an end.
    for (Transfer* transfer : transfers_)
        if (!transfer->running_) transfer->enter();
    int running{};
    do {
        curl_multi_perform(multi_, &running);
        dropSilent();
        int left{};
        while (const CURLMsg* message = curl_multi_info_read(multi_, &left)) {
            if (message->msg != CURLMSG_DONE) continue;
            Transfer* transfer{};
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
            finish(*transfer, message->data.result);
        }
        if (wait && running) curl_multi_poll(multi_, nullptr, 0, 20, nullptr);
    } while (wait && running);
}

// Connections may be dead without a word: the device has slept, or is in another network now. Each of them would cost a
// time-out, so none is used that has rested since the game was away, or since another one has failed.
void Net::focus(bool) { trustedSince_ = Steady::now(); }

long Net::trustedSeconds() const {
    return std::min(mostIdleSeconds, long((Steady::now() - trustedSince_) / std::chrono::seconds(1)) - 1);
}

void Net::finish(Transfer& transfer, int result) {
    Reply reply = transfer.reply(CURLcode(result));
    if (reply.error != NetError::None) trustedSince_ = Steady::now();
    transfer.leave();
    const Answer<Reply> answer = transfer.answer_;  // the transfer ends with the coroutine that goes on now
    answer.give(std::move(reply));
}

void Net::dropSilent() {
    const auto now = Steady::now();
    const auto silent = [now](const Transfer* t) {
        return t->running_ && t->silence_.count() && now - t->lastByte_ > t->silence_;
    };
    for (;;) {
        auto found = std::ranges::find_if(transfers_, silent);
        if (found == transfers_.end()) return;
        finish(**found, CURLE_OPERATION_TIMEDOUT);
    }
}

namespace {

Reply save(const Request& request, Reply reply) {
    if (request.saveTo.empty() || !reply.ok()) return reply;
    PartFile file(request.saveTo);
    if (!file.write(reply.body) || !file.keep())
        return {.error = NetError::Cancelled, .text = "the file cannot be written"};
    reply.body.clear();
    return reply;
}

// An answer may say that it takes its time, by the game's clock.
Task<Reply> arrive(Reply reply, float timeout) {
    co_await delay(int(std::min(reply.delay, timeout) * 1000), Clock::Real);
    if (reply.delay > timeout) co_return Reply{.error = NetError::Timeout, .text = "no answer in time"};
    co_return reply;
}

Task<Reply> askInProcess(const Request& request) {
    Answer<Reply> answer;
    App::current().post([answer, request] { answer.give(App::current().setup().server(request)); });
    Reply reply = co_await answer.get();
    co_return save(request, co_await arrive(std::move(reply), request.timeout));
}

Task<Reply> attempt(const Request& request) {
    if (App::current().setup().server) co_return co_await askInProcess(request);
    Transfer transfer(request);
    Reply reply = co_await transfer.answer();
    if (reply.delay > 0) co_return co_await arrive(std::move(reply), request.timeout);
    co_return reply;
}

bool worthRepeating(const Request& request, NetError error) {
    switch (error) {
    case NetError::NoHost:
    case NetError::NoConnection: return true;
    case NetError::Timeout:
    case NetError::CutOff: return mayArriveTwice(request);
    default: return false;
    }
}

}

Task<Reply> send(Request request) {
    const Net& net = ins<Net>();
    double heard = ins<Time>().realNow;
    const auto patience = [&] { return request.patience - float(ins<Time>().realNow - heard); };
    for (int repeated = 0;; ++repeated) {
        if (request.patience > 0) request.timeout = patience();
        Reply reply = co_await attempt(request);
        if (reply.status || reply.error == NetError::CutOff) heard = ins<Time>().realNow;
        if (!reply.ok() && reply.text.empty()) reply.text = fmt::format("HTTP status {}", reply.status);
        if (net.logRequests)
            log(Level::Log, fmt::format("{} {} {}", withoutQuery(request.url), reply.status, reply.text));
        if (repeated >= request.retries || !worthRepeating(request, reply.error)) co_return reply;
        if (request.patience > 0 && patience() <= request.pause) co_return reply;
        if (request.onRetry) request.onRetry(repeated, reply);
        co_await delay(int(request.pause * 1000), Clock::Real);
    }
}

Task<std::optional<Ping>> ping(std::string host) {
    if (App::current().setup().server) co_return Ping{"127.0.0.1", 0};
    if (host.find(':') == std::string::npos) host += ":443";
    const Request request{.url = "http://" + host};
    Transfer transfer(request, true);
    const Reply reply = co_await transfer.answer();
    if (reply.error != NetError::None) co_return std::nullopt;
    co_return transfer.ping();
}

std::string encodePart(std::string_view text) {
    std::string out;
    for (const char c : text) {
        const bool plain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') ||
                           std::string_view("-_.~").find(c) != std::string_view::npos;
        if (plain)
            out += c;
        else
            out += fmt::format("%{:02X}", static_cast<unsigned char>(c));
    }
    return out;
}

std::string query(const Form& form) {
    std::string out;
    for (const auto& [key, value] : form) {
        if (!out.empty()) out += '&';
        out += encodePart(key) + '=' + encodePart(value);
    }
    return out;
}

std::string urlPath(std::string_view url) {
    url = url.substr(0, url.find_first_of("?#"));
    const auto scheme = url.find("://");
    if (scheme != std::string_view::npos) url.remove_prefix(scheme + 3);
    const auto slash = url.find('/');
    if (slash == std::string_view::npos) return "/";
    return std::string(url.substr(slash));
}

}
