#include "engine/device/sim_sdk.h"

#include "engine/ui/ui.h"

#include <filesystem>
#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace eng;

namespace {

std::string text(const Value& value) {
    struct Writer {
        std::string operator()(std::monostate) const { return "-"; }
        std::string operator()(bool yes) const { return yes ? "yes" : "no"; }
        std::string operator()(std::int64_t number) const { return std::to_string(number); }
        std::string operator()(double number) const { return fmt::format("{}", number); }
        std::string operator()(const std::string& text) const { return text; }
        std::string operator()(const ForeignPtr&) const { return "object"; }
    };
    return std::visit(Writer{}, value);
}

// A phone with the SDK on it. It can be switched off and on again; its folder stays.
struct SimSdkTest : testing::Test {
    std::string folder = [] {
        std::string name = testing::TempDir() + "sdk-XXXXXX";
        return std::string(mkdtemp(name.data()));
    }();
    std::optional<App> app;
    std::vector<std::string> heard;

    SimSdkTest() { restart(); }
    ~SimSdkTest() override {
        app.reset();
        std::filesystem::remove_all(folder);
    }
    void restart() {
        app.reset();
        app.emplace(eng::Setup{.data = folder, .prefs = folder + "/prefs.json", .scene = ""});
    }

    ForeignPtr listener() {
        return ins<Bridge>().listener("Listener", [this](std::string_view method, std::span<const Value> arguments) {
            std::string line(method);
            for (const Value& argument : arguments) line += ' ' + text(argument);
            heard.push_back(line);
        });
    }
    Value ask(const std::string& type, std::string_view method, std::vector<Value> arguments = {}) {
        const std::string name = "com.corvane.sdklibrary." + type;
        const ForeignPtr object = ins<Bridge>().instance(name);
        return object->call(method, arguments);
    }
    void pay(const char* cpOrderId) {
        ask("vxg.VXGKit", "pay", {ins<Bridge>().activity(), cpOrderId, "seeds", "{ext}", listener()});
    }
    // All that was answered since, in order.
    std::vector<std::string> answers() {
        app->step();
        return std::exchange(heard, {});
    }
    using Lines = std::vector<std::string>;
};

TEST_F(SimSdkTest, LogsInAfterAsManyFailuresAsWanted) {
    auto& sdk = ins<SimSdk>();
    sdk.failInit = sdk.failLogin = 1;
    const Value activity = ins<Bridge>().activity();
    for (int i = 0; i < 2; ++i) ask("vxg.VXGKit", "initSDK", {activity, "en", listener()});
    EXPECT_TRUE(heard.empty());  // answers come with the next frame
    EXPECT_EQ(answers(), (Lines{"onError 1 the account service does not answer", "onResponse"}));
    for (int i = 0; i < 3; ++i) ask("vxg.VXGKit", "login", {activity, listener()});
    EXPECT_EQ(answers(), (Lines{"onError 2 the login was refused", "onResponse local token-of-local yes",
                                "onResponse local token-of-local no"}));
    const auto device = [this] {
        ask("vxdid.VXDidKit", "getDeviceId", {ins<Bridge>().activity(), listener()});
        return answers();
    };
    const Lines known = device();
    EXPECT_NE(known, Lines{"onResponse "});
    restart();
    EXPECT_EQ(device(), known);
}

TEST_F(SimSdkTest, APaidOrderComesUntilItIsShipped) {
    const auto comesBack = [&] {
        ask("vxg.VXGKit", "setReplenishmentOrderCallback", {listener()});
        ask("vxg.VXGKit", "replenishmentOrder", {ins<Bridge>().activity()});
        return answers();
    };
    auto& sdk = ins<SimSdk>();
    sdk.deviceId = "phone";
    sdk.pay = SimSdk::Pay::Fails;
    pay("0");
    EXPECT_EQ(answers(), Lines{"onError 3 the payment was refused"});
    sdk.pay = SimSdk::Pay::Succeeds;
    pay("1");
    EXPECT_EQ(answers(), Lines{"onResponse 0.99 USD sdk-phone-1 store-1 1 {ext}"});
    sdk.pay = SimSdk::Pay::Late;
    pay("2");
    EXPECT_EQ(answers(), Lines{"onError -117 the payment is pending"});
    EXPECT_EQ(comesBack(), Lines{"onResponse 0.99 USD sdk-phone-2 2 store-2 1 {ext}"});
    EXPECT_EQ(comesBack(), Lines{});  // once in a run
    ask("ta.TAKit", "track", {"recharge_order_shipped", R"({"transaction_id":"sdk-phone-2"})"});

    pay("3");
    restart();  // before the game heard of order 3, or delivered order 1
    EXPECT_EQ(ins<SimSdk>().undelivered(), 2u);
    EXPECT_EQ(comesBack(), (Lines{"onResponse 0.99 USD sdk-phone-1 1 store-1 1 {ext}",
                                  "onResponse 0.99 USD sdk-phone-3 3 store-3 1 {ext}"}));
}

TEST_F(SimSdkTest, AdsEndInEachWay) {
    auto& sdk = ins<SimSdk>();
    const auto show = [&](SimSdk::Ad ad) {
        sdk.ad = ad;
        EXPECT_EQ(ask("is.ISKit", "showRewardedVideo", {"place", listener()}), Value{true});
        return answers();
    };
    EXPECT_EQ(show(SimSdk::Ad::Rewards), (Lines{"onRewardedVideoAdOpened", "onRewardedVideoAdRewarded place reward 1",
                                                "onRewardedVideoAdClosed"}));
    EXPECT_EQ(show(SimSdk::Ad::Closed), (Lines{"onRewardedVideoAdOpened", "onRewardedVideoAdClosed"}));
    EXPECT_EQ(show(SimSdk::Ad::Fails), Lines{"onRewardedVideoAdShowFailed 509 no video to show"});
    EXPECT_EQ(show(SimSdk::Ad::Silent), Lines{});
    sdk.adReady = false;
    EXPECT_EQ(ask("is.ISKit", "showRewardedVideo", {"place", listener()}), Value{false});
}

TEST_F(SimSdkTest, AsksThePlayerWhereThereIsOne) {
    ins<SimSdk>().dialogs = true;
    const auto press = [&](const char* button) {
        app->step();
        auto& root = ins<ui::Ui>().root();
        ASSERT_EQ(root.count(), 1);
        dynamic_cast<ui::Component*>(root.at(0))->get(button).fireClick();
    };
    pay("1");
    press("box/btn1");
    EXPECT_EQ(answers(), Lines{"onError 4 cancelled"});
    pay("2");
    press("box/btn0");
    EXPECT_EQ(answers().size(), 1u);
    EXPECT_EQ(ins<SimSdk>().undelivered(), 1u);
    ask("vxg.VXGKit", "showAccountCenter", {ins<Bridge>().activity(), listener()});
    press("box/btn2");
    EXPECT_EQ(answers(), (Lines{"onEvent EVENT_DELETE_ACCOUNT", "onClose"}));
    EXPECT_EQ(ins<ui::Ui>().root().count(), 0);
    ask("ui.UpdateDialog", "show", {ins<Bridge>().activity(), "the.game"});
    press("box/btn0");
    app->step();
    press("box/btn0");  // it is still there
}

TEST_F(SimSdkTest, ClassesOfOurOwnTakeTheirPlace) {
    struct Clock : Foreign {
        Value call(std::string_view method, std::span<const Value>) override { return std::string(method); }
    };
    auto& bridge = ins<Bridge>();
    EXPECT_EQ(bridge.type("org.example.Clock"), nullptr);
    bridge.provide("org.example.Clock", std::make_shared<Clock>());
    EXPECT_EQ(bridge.callStatic("org.example.Clock", "tick"), Value{"tick"});
}

}
