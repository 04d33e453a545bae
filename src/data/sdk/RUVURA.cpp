#include "data/sdk/RUVURA.h"

#include <fmt/format.h>

namespace Tessel::SDK::OrbikG {
using eng::Bridge, eng::ins, eng::Value, eng::valueOr;
namespace {

constexpr std::string_view kitClass = "com.corvane.sdklibrary.vxg.VXGKit";
constexpr std::string_view callbacks = "com.corvane.sdklibrary.vxg.VXGKitCallback$";

using Arguments = std::span<const Value>;

eng::ForeignPtr listener(std::string_view name, Bridge::Heard heard) {
    return ins<Bridge>().listener(std::string(callbacks) + std::string(name), std::move(heard));
}

SDKError errorOf(Arguments arguments) {
    return {int(valueOr<std::int64_t>(arguments, 0)), valueOr<std::string>(arguments, 1)};
}

// The answer of a payment does not repeat the game's own order id, that of a late order does.
PayCallbackParams order(Arguments arguments, std::optional<std::string> cpOrderId) {
    const std::size_t after = cpOrderId ? 3 : 4;
    return {.Status = SDKStatusCode::Success,
            .Price = valueOr<double>(arguments, 0),
            .Currency = valueOr<std::string>(arguments, 1),
            .SDKOrderId = valueOr<std::string>(arguments, 2),
            .CPOrderId = cpOrderId ? *cpOrderId : valueOr<std::string>(arguments, 3),
            .GOrderId = valueOr<std::string>(arguments, after),
            .Environment = int(valueOr<std::int64_t>(arguments, after + 1)),
            .ExtData = valueOr<std::string>(arguments, after + 2),
            .IsLate = !cpOrderId};
}

}

bool RUVURA::CanAsk(const char* what) const {
    if (!kit_) eng::log(eng::Level::Error, fmt::format("The account SDK is not initialised: {}", what));
    return kit_ != nullptr;
}

void RUVURA::Call(std::string_view method, std::vector<Value> arguments) { kit_->call(method, arguments); }

eng::Task<std::optional<SDKError>> RUVURA::Init(std::string language) {
    kit_ = ins<Bridge>().instance(kitClass);
    if (!kit_) co_return SDKError{0, "there is no account SDK"};
    eng::Answer<std::optional<SDKError>> answer;
    Call("initSDK", {ins<Bridge>().activity(), language,
                     listener("SimpleListener", [answer](std::string_view method, Arguments arguments) {
                         answer.give(method == "onError" ? std::optional(errorOf(arguments)) : std::nullopt);
                     })});
    co_return co_await answer.get();
}

eng::Task<LoginResult> RUVURA::Login() {
    if (!CanAsk("login")) co_return LoginResult{.Error = SDKError{0, "not initialised"}};
    eng::Answer<LoginResult> answer;
    Call("login",
         {ins<Bridge>().activity(), listener("LoginListener", [answer](std::string_view method, Arguments arguments) {
              if (method == "onError") return answer.give({.Error = errorOf(arguments)});
              answer.give({.Uid = valueOr<std::string>(arguments, 0),
                           .Token = valueOr<std::string>(arguments, 1),
                           .IsNew = valueOr<bool>(arguments, 2)});
          })});
    co_return co_await answer.get();
}

eng::Task<std::string> RUVURA::GetDeviceId() {
    eng::Answer<std::string> answer;
    auto& bridge = ins<Bridge>();
    bridge.callStatic(
        "com.corvane.sdklibrary.vxdid.VXDidKit", "getDeviceId",
        {bridge.activity(), bridge.listener("com.corvane.sdklibrary.vxdid.VXDidKitCallback$GetDeviceIdCallback",
                                            [answer](std::string_view, Arguments arguments) {
                                                answer.give(valueOr<std::string>(arguments, 0));
                                            })});
    co_return co_await answer.get();
}

void RUVURA::SetLanguage(const std::string& language) {
    if (kit_) Call("setLanguage", {language});  // a developer may play without an account
}

eng::Task<PayCallbackParams> RUVURA::Pay(std::string cpOrderId, std::string productId, std::string ext) {
    PayCallbackParams refused{.Status = SDKStatusCode::Failure, .CPOrderId = cpOrderId};
    if (!CanAsk("pay")) {
        refused.Error = SDKError{0, "not initialised"};
        co_return refused;
    }
    if (!pending_.insert(cpOrderId).second) {
        refused.Error = SDKError{0, "this order is being paid"};
        co_return refused;
    }
    eng::Answer<PayCallbackParams> answer;
    Call("pay", {ins<Bridge>().activity(), cpOrderId, productId, ext,
                 listener("PayListener", [this, answer, refused](std::string_view method, Arguments arguments) {
                     pending_.erase(refused.CPOrderId);
                     auto result = method == "onError" ? refused : order(arguments, refused.CPOrderId);
                     if (method == "onError") result.Error = errorOf(arguments);
                     answer.give(result);
                 })});
    co_return co_await answer.get();
}

void RUVURA::SetReplenishmentOrderCallback(std::function<void(PayCallbackParams)> deliver) {
    deliver_ = std::move(deliver);
    if (!CanAsk("hear of late orders")) return;
    Call("setReplenishmentOrderCallback", {listener("ReplenishmentOrderCallback", [this](auto, Arguments arguments) {
             lateOrders_.push_back(order(arguments, {}));
         })});
}

void RUVURA::ReplenishmentOrder() {
    if (CanAsk("ask for late orders")) Call("replenishmentOrder", {ins<Bridge>().activity()});
}

void RUVURA::ShowAccountCenter(std::function<void(AccountCenterCallbackParams)> heard) {
    accountCenter_ = std::move(heard);
    if (!CanAsk("account centre")) return;
    const auto listen = [this](std::string_view method, Arguments arguments) {
        AccountCenterCallbackParams event{.Status = SDKStatusCode::Close};
        if (method == "onEvent") event = {SDKStatusCode::Success, valueOr<std::string>(arguments, 0), {}};
        if (method == "onError") event = {SDKStatusCode::Failure, {}, errorOf(arguments)};
        accountEvents_.push_back(std::move(event));
    };
    Call("showAccountCenter", {ins<Bridge>().activity(), listener("AccountCenterCallback", listen)});
}

void RUVURA::update(float) {
    if (deliver_ && !lateOrders_.empty()) {
        PayCallbackParams order = std::move(lateOrders_.front());
        lateOrders_.pop_front();
        deliver_(std::move(order));
    }
    if (accountCenter_ && !accountEvents_.empty()) {
        AccountCenterCallbackParams event = std::move(accountEvents_.front());
        accountEvents_.pop_front();
        accountCenter_(std::move(event));
    }
}

}
