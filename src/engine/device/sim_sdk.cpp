#include "engine/device/sim_sdk.h"

#include "engine/codec.h"
#include "engine/device/device.h"
#include "engine/fields.h"
#include "engine/ui/ui.h"

#include <algorithm>
#include <fmt/format.h>
#include <nlohmann/json.hpp>

namespace eng {

FIELDS(SimOrder, orderId, cpOrderId, storeOrderId, ext, currency, price)
FIELDS(SimState, uid, knownPlayer, lastOrder, orders)

namespace {

constexpr std::string_view makersPackage = "com.corvane.sdklibrary.";
constexpr std::string_view typeNames[] = {
    "AndroidKit", "ui.UpdateDialog", "vxg.VXGKit", "vxdid.VXDidKit", "utils.AndroidCommonKit",
    "ta.TAKit",   "is.ISKit",        "fb.FBKit",   "Crash",          "Perf",
};
constexpr std::int64_t pendingPayment = -117;
constexpr std::size_t keptCalls = 10'000;

std::string stateFile() { return devicePath("sdk.json"); }
bool isKept() { return !App::current().setup().prefs.empty(); }  // otherwise in memory, as the preferences

void tell(const ForeignPtr& listener, std::string_view method, std::vector<Value> arguments = {}) {
    if (listener) listener->call(method, arguments);
}

void refuse(const ForeignPtr& listener, std::int64_t code, std::string text) {
    tell(listener, "onError", {code, std::move(text)});
}

}

// One class of the SDK, static methods and the only instance in one.
struct SimSdk::Type : Foreign {
    Type(SimSdk& sdk, std::string_view name) : sdk(sdk), name(name) {}

    Value call(std::string_view method, std::span<const Value> arguments) override {
        Call call{std::string(name), std::string(method), {arguments.begin(), arguments.end()}};
        if (sdk.calls.size() == keptCalls) sdk.calls.erase(sdk.calls.begin(), sdk.calls.begin() + keptCalls / 2);
        if (!App::current().setup().realClock) sdk.calls.push_back(call);
        if (method == "getInstance") return std::make_shared<Type>(sdk, name);
        return sdk.answer(call);
    }

    SimSdk& sdk;
    std::string_view name;
};

SimSdk::SimSdk() : dialogs(App::current().setup().window) {
    if (auto stored = isKept() ? readFile(stateFile()) : std::nullopt; stored && !fromJson(*stored, state_))
        log(Level::Error, "The simulated SDK cannot read its state: " + stateFile());
    if (state_.uid.empty()) state_.uid = "local";
    uid = state_.uid;
    save();
}

void SimSdk::save() {
    state_.uid = uid;
    if (isKept() && !writeFile(stateFile(), toJson(state_)))
        log(Level::Error, "The simulated SDK cannot write its state: " + stateFile());
}

void SimSdk::signIn(std::string player) {
    uid = std::move(player);
    state_.knownPlayer = false;
    save();
}

std::string SimSdk::device() const { return deviceId.empty() ? ins<Device>().id : deviceId; }

std::size_t SimSdk::undelivered() const { return state_.orders.size(); }

ForeignPtr SimSdk::type(std::string_view className) {
    if (className.starts_with(makersPackage)) className.remove_prefix(makersPackage.size());
    const auto* name = std::ranges::find(typeNames, className);
    return name == std::end(typeNames) ? nullptr : std::make_shared<Type>(*this, *name);
}

void SimSdk::focus(bool gained) { tell(activityLife_, gained ? "onResume" : "onPause"); }

Value SimSdk::answer(const Call& call) {
    const std::span<const Value> arguments = call.arguments;
    const std::string name = call.type + '.' + call.method;
    if (name == "AndroidKit.init") activityLife_ = valueOr<ForeignPtr>(arguments, 0);
    if (name == "ui.UpdateDialog.show") tasks_.start(announceUpdate());
    if (name == "vxg.VXGKit.initSDK") initialise(call);
    if (name == "vxg.VXGKit.login") login(call);
    if (name == "vxg.VXGKit.pay") tasks_.start(takePayment(call));
    if (name == "vxg.VXGKit.setReplenishmentOrderCallback") lateOrders_ = valueOr<ForeignPtr>(arguments, 0);
    if (name == "vxg.VXGKit.replenishmentOrder") offerLateOrders();
    if (name == "vxg.VXGKit.showAccountCenter") tasks_.start(showAccountCentre(call));
    if (name == "vxdid.VXDidKit.getDeviceId") tell(valueOr<ForeignPtr>(arguments, 1), "onResponse", {device()});
    if (name == "utils.AndroidCommonKit.CopyTextToClipboard")
        ins<Device>().copyText(valueOr<std::string>(arguments, 1));
    if (name == "utils.AndroidCommonKit.GetLocaleLanguage") return ins<Device>().language;
    if (name == "utils.AndroidCommonKit.GetLocaleCountry") return ins<Device>().country;
    if (name == "ta.TAKit.track" && valueOr<std::string>(arguments, 0) == "recharge_order_shipped")
        ship(valueOr<std::string>(arguments, 1));
    if (name == "is.ISKit.isRewardedVideoAvailable") return adReady;
    if (name == "is.ISKit.showRewardedVideo") {
        if (adReady) tasks_.start(showAd(call));
        return adReady;
    }
    if (name == "fb.FBKit.init" && !appLink.empty())
        tell(valueOr<ForeignPtr>(arguments, 1), "onDeferredAppLinkDataFetched", {appLink});
    return {};
}

// It stays: the game does not begin behind it.
Task<> SimSdk::announceUpdate() {
    do {
        co_await nextFrame();
        co_await choose("A newer version of the game is in the store.", {"OK"});
    } while (dialogs);
}

void SimSdk::initialise(const Call& call) {
    const auto listener = valueOr<ForeignPtr>(call.arguments, 2);
    if (failInit-- > 0) return refuse(listener, 1, "the account service does not answer");
    failInit = 0;
    tell(listener, "onResponse");
}

void SimSdk::login(const Call& call) {
    const auto listener = valueOr<ForeignPtr>(call.arguments, 1);
    if (failLogin-- > 0) return refuse(listener, 2, "the login was refused");
    failLogin = 0;
    tell(listener, "onResponse", {uid, "token-of-" + uid, !state_.knownPlayer});
    state_.knownPlayer = true;
    save();
}

Task<> SimSdk::takePayment(Call call) {
    const auto listener = valueOr<ForeignPtr>(call.arguments, 4);
    const auto product = valueOr<std::string>(call.arguments, 2);
    const double price = priceOf ? priceOf(product) : 0.99;
    const std::string question = fmt::format("Pay {:.2f} {} for {}?", price, currency, product);
    if (co_await choose(question, {"Pay", "Cancel"}) == 1) co_return refuse(listener, 4, "cancelled");
    if (pay == Pay::Fails) co_return refuse(listener, 3, "the payment was refused");

    const int number = ++state_.lastOrder;
    state_.orders.push_back({.orderId = fmt::format("sdk-{}-{}", device(), number),
                             .cpOrderId = valueOr<std::string>(call.arguments, 1),
                             .storeOrderId = fmt::format("store-{}", number),
                             .ext = valueOr<std::string>(call.arguments, 3),
                             .currency = currency,
                             .price = price});
    save();
    if (pay == Pay::Late) co_return refuse(listener, pendingPayment, "the payment is pending");
    SimOrder& order = state_.orders.back();
    order.offered = true;
    tell(listener, "onResponse",
         {order.price, order.currency, order.orderId, order.storeOrderId, std::int64_t{1}, order.ext});
}

void SimSdk::offerLateOrders() {
    for (SimOrder& order : state_.orders) {
        if (std::exchange(order.offered, true)) continue;
        tell(lateOrders_, "onResponse",
             {order.price, order.currency, order.orderId, order.cpOrderId, order.storeOrderId, std::int64_t{1},
              order.ext});
    }
}

void SimSdk::ship(const std::string& report) {
    const Json json = Json::parse(report, nullptr, false);
    if (!json.is_object()) return;
    const std::string orderId = json.value("transaction_id", "");
    if (std::erase_if(state_.orders, [&](const SimOrder& order) { return order.orderId == orderId; })) save();
}

Task<> SimSdk::showAccountCentre(Call call) {
    const auto listener = valueOr<ForeignPtr>(call.arguments, 1);
    const int choice = co_await choose("Account of " + uid, {"Close", "Switch account", "Delete account"});
    if (choice == 1) accountEvent = "EVENT_SWITCH_GOOGLE";
    if (choice == 2) accountEvent = "EVENT_DELETE_ACCOUNT";
    if (!accountEvent.empty()) tell(listener, "onEvent", {std::exchange(accountEvent, {})});
    tell(listener, "onClose");
}

Task<> SimSdk::showAd(Call call) {
    const auto placement = valueOr<std::string>(call.arguments, 0);
    const auto listener = valueOr<ForeignPtr>(call.arguments, 1);
    constexpr int lateMs = 25'000;
    if (ad == Ad::Silent) co_return;
    const bool pays = ad == Ad::Rewards || ad == Ad::Late;
    if (ad == Ad::Late) co_await delay(lateMs, Clock::Real);
    if (ad == Ad::Fails)
        co_return tell(listener, "onRewardedVideoAdShowFailed", {std::int64_t{509}, "no video to show"});
    tell(listener, "onRewardedVideoAdOpened");
    const bool watched = co_await choose("An advertisement", {"Watch it", "Close it"}) == 0;
    if (watched && pays) tell(listener, "onRewardedVideoAdRewarded", {placement, "reward", std::int64_t{1}});
    tell(listener, "onRewardedVideoAdClosed");
}

Task<int> SimSdk::choose(std::string text, std::vector<std::string> choices) {
    auto& ui = ins<ui::Ui>();
    ui::Component* dialog = dialogs && ui.loadPackage("SimSdk") ? ui.create("ui://SimSdk/Dialog") : nullptr;
    if (!dialog) co_return 0;
    const Defer leave{[dialog = Ref(dialog)] {
        if (dialog) dialog->destroy();
        ins<ui::Ui>().removePackage("SimSdk");
    }};
    dialog->set({{"choices", int(choices.size()) - 1}, {"box/text", text}});
    Answer<int> answer;
    for (int i = 0; i < int(choices.size()); ++i) {
        const std::string path = fmt::format("box/btn{}", i);
        dialog->set(path, choices[i]);
        dialog->get(path).click.add([answer, i] { answer.give(i); });
    }
    ui.root().add(*dialog);
    co_return co_await answer.get();
}

}
