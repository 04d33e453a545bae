#pragma once

#include "engine/app.h"

namespace eng {

enum class NetError {
    None,          // an HTTP error status is no NetError
    NoHost,        // the name was not found
    NoConnection,  // refused, or never established: nothing was sent
    Timeout,       // sent, but no answer came in time
    CutOff,        // the connection broke before the answer was whole
    Cancelled,     // given up by ourselves: an answer too large, a file that cannot be written
};

using Form = std::vector<std::pair<std::string, std::string>>;  // order is kept

struct Request {
    std::string url{}, method{"GET"}, body{}, type{"text/plain"};
    Form form{};           // when set, it is sent percent-encoded as a POST
    float timeout{6};      // seconds for each attempt
    int retries{3};        // further attempts after one that failed
    float pause{2};        // seconds between attempts
    bool repeatable{};     // a POST that may arrive twice; others are repeated only when surely not sent
    std::string saveTo{};  // download to this file; the time-out then means silence, not the whole transfer
    float patience{};  // seconds without a byte after which it is given up, repetitions included, in place of time-outs
    std::function<void(int attempt, const Reply&)> onRetry{};  // before each repetition, counted from 0
};

struct Reply {
    int status{};
    std::string body{};
    NetError error{};
    std::string text{};  // what went wrong, in words
    float delay{};       // seconds until it arrives; only from Setup::server and a server on this machine
    bool ok() const { return error == NetError::None && status >= 200 && status < 300; }
};

Task<Reply> send(Request);  // cancel the scope to drop it

struct Ping {
    std::string ip;
    float ms{};
};
Task<std::optional<Ping>> ping(std::string host);  // name looked up, one connection opened and closed

std::string encodePart(std::string_view);
std::string query(const Form&);             // "a=1&b=x%20y"
std::string urlPath(std::string_view url);  // "/a/b"

// Holds the connections under way. Their answers arrive in the third stage of a frame and resume their waiters at once.
class Net : public EngineModule {
public:
    bool logRequests{};

    Net();
    ~Net() override;
    void replies(bool wait) override;
    void focus(bool) override;

private:
    friend class Transfer;
    void finish(class Transfer&, int result);
    void dropSilent();
    long trustedSeconds() const;  // how long a connection may have rested; less than 0: none is good enough

    void* multi_;
    std::vector<class Transfer*> transfers_;
    std::chrono::steady_clock::time_point trustedSince_{};
};

}
