#pragma once

#include "engine/fields.h"
#include "engine/http.h"
#include "framework/Names.h"

namespace Tessel::Service {

enum class EServerErrorCode {
    Success = 0,
    NetworkError = 101,  // no answer, or one that nobody understands
    ServerError = 102,   // neither success nor failure
    SaveUserNoUser = 1001,
    SaveUserRelogin = 1002,
    UpgradeVersion = 1003,
    ResaveData = 1004,
    Relogin = 10001,
};
NAMES(EServerErrorCode, Success, NetworkError, ServerError, SaveUserNoUser, SaveUserRelogin, UpgradeVersion, ResaveData,
      Relogin)

// There was no way to the server: it cannot have heard the request.
struct NotSent : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// The server said no. Every other failure is a plain runtime_error.
struct ServerException : std::runtime_error {
    ServerException(int code, const std::string& text) : runtime_error(text), ErrorCode(code), ErrorMsg(text) {}
    int ErrorCode;
    std::string ErrorMsg;
};

// One parameter of a request: numbers as decimal text, yes and no as "True" and "False". An absent text is left out.
struct Parameter {
    Parameter(std::string name, std::optional<std::string> text) : Name(std::move(name)), Text(std::move(text)) {}
    Parameter(std::string name, const std::string& text) : Name(std::move(name)), Text(text) {}
    Parameter(std::string name, const char* text) : Name(std::move(name)), Text(text) {}
    Parameter(std::string name, std::int64_t number) : Name(std::move(name)), Text(std::to_string(number)) {}
    Parameter(std::string name, int number) : Name(std::move(name)), Text(std::to_string(number)) {}
    Parameter(std::string name, float number);
    Parameter(std::string name, bool yes) : Name(std::move(name)), Text(yes ? "True" : "False") {}

    std::string Name;
    std::optional<std::string> Text;
};
using Parameters = std::vector<Parameter>;

namespace SignUtils {
std::string GetSign(eng::Form);  // in any order
}

// The signed requests of the game server. A service is a class with one line for each of them:
//
//   Task<MailList> List() { return Read<MailList>(Get("/mail/list", {{"lang", language}})); }
class ServiceBase {
protected:
    // The "data" of the answer, as JSON. Throws a ServerException when the server refused, a runtime_error when there
    // was none.
    eng::Task<std::string> Get(std::string path, Parameters = {});
    eng::Task<std::string> Post(std::string path, Parameters = {});
    eng::Task<> Download(std::string url, std::string file);

    // What an answer holds, all of it or one member. A mistyped one is a failure; what is missing in a record keeps its
    // default.
    template <class T> static eng::Task<T> Read(eng::Task<std::string> answer, const char* member = nullptr) {
        const std::string data = co_await std::move(answer);
        co_return Decode<T>(member ? Member(data, member) : data);
    }
    template <class T> static T Decode(std::string_view json) {
        T value{};
        if (!eng::fromJson(json, value, true)) throw std::runtime_error("the answer cannot be read");
        return value;
    }
    static std::string Member(std::string_view json, std::string_view name);  // throws when there is none
};

// For requests whose failure needs no more than a line in the log.
template <class T> eng::Task<std::optional<T>> OrNone(eng::Task<T> task, eng::Level level = eng::Level::Error) {
    try {
        co_return co_await std::move(task);
    } catch (const std::exception& failure) {
        eng::log(level, failure.what());
    }
    co_return std::nullopt;
}
template <class T> eng::Task<T> OrDefault(eng::Task<T> task, eng::Level level = eng::Level::Error) {
    co_return (co_await OrNone(std::move(task), level)).value_or(T{});
}
eng::Task<> OrDefault(eng::Task<>, eng::Level = eng::Level::Error);

// For requests whose caller explains to the player why the server refused. That there is no network is no error.
template <class T> eng::Task<std::optional<T>> OrRefused(eng::Task<T> task) {
    try {
        co_return co_await std::move(task);
    } catch (const ServerException&) {
        throw;
    } catch (const std::exception& failure) {
        eng::log(eng::Level::Warning, failure.what());
    }
    co_return std::nullopt;
}

}
