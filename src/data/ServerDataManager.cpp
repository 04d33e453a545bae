#include "data/ServerDataManager.h"

#include "data/LocalDataManager.h"
#include "engine/codec.h"
#include "engine/device/device.h"
#include "engine/http.h"
#include "framework/GameFacade.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

namespace Tessel {

struct TSaveRsp {
    int code{};
    std::string message;
    std::string data;
};
FIELDS(TSaveRsp, code, message, data)

namespace {

constexpr double sendSeconds = 5;
constexpr float waitSeconds = 6;

struct TSaveReq {
    std::string uid;
    std::string v;
    std::string dev;
    std::int64_t ts{};
    std::map<std::string, std::string> data;
};
FIELDS(TSaveReq, uid, v, dev, ts, data)

struct TSendAgain {
    std::vector<std::string> db_name;
};
FIELDS(TSendAgain, db_name)

struct TTime {
    std::int64_t ts{};  // ms
};
FIELDS(TTime, ts)
struct TTimeRsp {
    int code{-1};
    TTime data;
};
FIELDS(TTimeRsp, code, data)

enum Code {
    Success = 0,
    NewPlayer = 1001,
    OtherDevice = 1002,
    OldVersion = 1003,
    SendAgain = 1004,
    LoginEnded = 10001
};

void Warn(std::string_view text) { eng::log(eng::Level::Warning, text); }

std::string Failure(const eng::Reply& reply) {
    if (reply.error != eng::NetError::None) return reply.text;
    return reply.ok() ? "unreadable answer" : "status " + std::to_string(reply.status);
}

eng::Request RequestTo(std::string url) {
    eng::Request request{.url = std::move(url)};
    request.repeatable = true;
    request.onRetry = [](int attempt, const eng::Reply& reply) {
        Warn(fmt::format("Retry #{} Status {} Error: {}", attempt, reply.status, reply.text));
    };
    return request;
}

}

void ServerDataManager::SetServerUrl(std::string url, std::string cipherKey) {
    url_ = std::move(url);
    key_ = std::move(cipherKey);
    eng::log(eng::Level::Log, "cloud save at " + url_);
}

void ServerDataManager::Add(const std::string& name, std::string json, bool isNews) {
    pending_[name] = std::move(json);
    hasNews_ = hasNews_ || isNews;
    added_++;
}

void ServerDataManager::SaveImmediately() {
    LocalDataManager::Ins().CheckSave();
    hasNews_ = !pending_.empty();
    sentAt_ = -sendSeconds;
}

// Others may be added while it is on its way: it doesn't wait for them. One that is under way already ends first.
eng::Task<bool> ServerDataManager::SaveNow() {
    SaveImmediately();
    const auto isThere = [this, own = added_] { return arrived_ >= own; };
    const double end = eng::ins<eng::Time>().realNow + waitSeconds * (isSending_ ? 2 : 1);
    co_await eng::until([&] { return isThere() || eng::ins<eng::Time>().realNow > end; });
    co_return isThere();
}

// Also what nobody has opened yet: an order and its goods lie in two blocks, and must not arrive one without the other.
void ServerDataManager::SaveAllToServer() {
    for (const auto& [name, json] : LocalDataManager::Ins().StoredBlocks()) Add(name, json);
    for (const auto* block : LocalDataManager::Ins().Blocks()) Add(block->Name, block->ToJSON());
    sentAt_ = -sendSeconds;
}

void ServerDataManager::update(float) {
    const bool isDue = eng::ins<eng::Time>().realNow - sentAt_ >= sendSeconds;
    if (isEnabled_ && isDue && !isSending_ && !isRefused_ && hasNews_ && !url_.empty()) tasks_.start(Send());
}

void ServerDataManager::StopSaveToServer() {
    isRefused_ = true;
    tasks_.cancel();
}

eng::Task<> ServerDataManager::Send() {
    isSending_ = true;
    sentAt_ = eng::ins<eng::Time>().realNow;
    hasNews_ = false;
    auto batch = std::exchange(pending_, {});
    bool hasArrived = false;
    const eng::Defer end{[&] {
        isSending_ = false;
        if (hasArrived) return;
        pending_.merge(batch);  // what is newer stays
        hasNews_ = true;
    }};
    hasArrived = co_await Post(batch, added_);
    if (hasArrived && !hasNews_) LocalDataManager::Ins().Flag().IsSaving = 0;
}

eng::Task<std::optional<TSaveRsp>> ServerDataManager::Ask(std::string owner, const Batch& batch) {
    const auto& player = GameFacade::Ins();
    auto request = RequestTo(url_ + "/api/data/saveData");
    request.method = "POST";
    request.body = eng::toJson(TSaveReq{owner, player.DataVer, player.DevID, eng::ins<eng::Time>().utc(), batch});
    request.body = eng::base64(eng::aes(eng::gzip(request.body), key_));
    const auto reply = co_await eng::send(std::move(request));
    TSaveRsp answer;
    if (reply.ok() && eng::fromJson(reply.body, answer, true)) co_return answer;
    Warn("Error:" + Failure(reply));
    co_return std::nullopt;
}

bool ServerDataManager::Loaded::IsTooOld() const { return code == OldVersion; }

eng::Task<ServerDataManager::Loaded> ServerDataManager::SendStored(std::string owner) {
    const Batch blocks = LocalDataManager::Ins().StoredBlocks();
    if (blocks.empty()) co_return Loaded{Success, true};
    const auto answer = co_await Ask(std::move(owner), blocks);
    if (answer && answer->code != Success) Warn(fmt::format("the stored save is not taken: {}", answer->code));
    constexpr int decisions[]{Success, NewPlayer, OtherDevice, SendAgain, LoginEnded};  // all else is trouble
    co_return answer ? Loaded{answer->code, std::ranges::count(decisions, answer->code) > 0} : Loaded{};
}

// False: the server does not have it, and it must be sent again.
eng::Task<bool> ServerDataManager::Post(const Batch& batch, int last) {
    const auto answered = co_await Ask(GameFacade::Ins().UID, batch);
    if (!answered) co_return false;
    const TSaveRsp& answer = *answered;
    switch (answer.code) {
    case Success: arrived_ = last; co_return true;
    case OtherDevice:
    case OldVersion:
    case LoginEnded:
        isRefused_ = true;
        GameFacade::Ins().ExitApp(answer.code);
        co_return false;
    case SendAgain: {
        TSendAgain again;
        if (eng::fromJson(answer.data, again)) LocalDataManager::Ins().ResaveData(again.db_name);
        if (added_ == last) arrived_ = last;  // nothing that it asks for is here
        co_return true;
    }
    default: Warn(fmt::format("the cloud save answers {} {}", answer.code, answer.message)); co_return false;
    }
}

eng::Task<ServerDataManager::Loaded> ServerDataManager::LoadData() {
    const auto result = co_await RequestSave();
    if (result.ok) eng::ins<eng::Prefs>().set("GAME_SETTING_LOAD_SERVER", std::string("false"));
    co_return result;
}

eng::Task<ServerDataManager::Loaded> ServerDataManager::RequestSave() {
    const auto& player = GameFacade::Ins();
    const eng::Form query{{"uid", player.UID},
                          {"v", player.DataVer},
                          {"dev", player.DevID},
                          {"ts", std::to_string(eng::ins<eng::Time>().utc())}};
    auto request = RequestTo(url_ + "/api/data/loadData?" + eng::query(query));
    request.patience = waitSeconds;  // a large save on a slow line is not cut off
    const auto reply = co_await eng::send(std::move(request));
    if (reply.error == eng::NetError::Timeout) Warn("LoadData Timeout.");
    TSaveRsp answer;
    if (!reply.ok() || !eng::fromJson(reply.body, answer, true)) {
        Warn("LoadData Error:" + Failure(reply));
        co_return Loaded{};
    }
    if (answer.code == Success) co_return Loaded{answer.code, StoreCopy(answer.data)};
    if (answer.code != NewPlayer) Warn(fmt::format("LoadData res code > 0:{} {}", answer.code, answer.message));
    co_return Loaded{answer.code, answer.code == NewPlayer};
}

// False: the copy cannot be read or written, and the stored save is as it was.
bool ServerDataManager::StoreCopy(std::string_view secret) {
    const auto cipher = eng::unbase64(secret);
    const auto packed = cipher ? eng::unaes(*cipher, key_) : std::nullopt;
    const auto text = packed ? eng::gunzip(*packed) : std::nullopt;
    const auto snapshot = eng::parseJson(text.value_or(""));
    if (snapshot.is_object()) return LocalDataManager::Ins().SyncToDB(snapshot);
    Warn(text ? "LoadData json == null data:" + *text : "LoadData Error: the copy cannot be decoded");
    return false;
}

eng::Task<ServerDataManager::Clock> ServerDataManager::GetServerTime() {
    const Clock device{false, eng::ins<eng::Time>().utc()};
    const auto reply = co_await eng::withTimeout(eng::send(RequestTo(url_ + "/api/data/time")), waitSeconds);
    TTimeRsp answer;
    // 2023 to 2038: all else is nonsense, or more than saves can hold.
    constexpr std::int64_t earliestMs = 1'700'000'000'000, latestMs = 2'147'483'647'000;
    if (reply && reply->ok() && eng::fromJson(reply->body, answer, true) && answer.code == Success &&
        answer.data.ts > earliestMs && answer.data.ts < latestMs)
        co_return Clock{true, answer.data.ts / 1000};
    Warn(!reply ? "GetServerTime Timeout." : "GetServerTime Error:" + Failure(*reply));
    co_return device;
}

eng::Task<> ServerDataManager::DeleteData() {
    StopSaveToServer();  // also what is under way: tried again, it would bring the save back
    pending_.clear();
    const eng::Form query{{"uid", GameFacade::Ins().UID}, {"v", "1"}};
    const auto reply = co_await eng::withTimeout(
        eng::send(RequestTo(url_ + "/api/data/deleteData?" + eng::query(query))), waitSeconds);
    if (!reply || !reply->ok()) Warn(reply ? "DeleteData Error:" + Failure(*reply) : "Timeout.");
}

}
