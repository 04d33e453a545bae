#include "data/LocalServer.h"
#include "data/Prompts.h"
#include "data/sdk/ISSDK.h"
#include "data/sdk/SDKHandler.h"
#include "data/sdk/TASDK.h"
#include "engine/device/device.h"
#include "engine/device/sim_sdk.h"

using namespace Tessel::SDK;
using eng::ins, eng::SimSdk;

namespace {

struct SdkTest : ServedGame {
    SimSdk& sdk = ins<SimSdk>();

    SdkTest() {
        sdk.uid = "ada";
        sdk.deviceId = "phone";
    }

    // What one class of the SDK was asked since, each call with its texts and numbers.
    std::vector<std::string> asked(const std::string& type) {
        std::vector<std::string> lines;
        for (const auto& call : sdk.calls) {
            if (call.type != type) continue;
            std::string line = call.method;
            for (const auto& argument : call.arguments) {
                if (const auto* text = std::get_if<std::string>(&argument)) line += ' ' + *text;
                if (const auto* number = std::get_if<std::int64_t>(&argument)) line += ' ' + std::to_string(*number);
            }
            lines.push_back(line);
        }
        sdk.calls.clear();
        return lines;
    }
    using Lines = std::vector<std::string>;
};

TEST_F(SdkTest, TellsAnalyticsWhoHasComeForTheFirstTime) {
    auto& handler = SDKHandler::Ins();
    EXPECT_EQ(asked("ta.TAKit"), (Lines{"getInstance", "initSDK  ", R"(setSuperProperties {"fpkid" :10001})"}));
    wait(handler.InitVXSDK());
    EXPECT_EQ(handler.UID(), "ada");
    const std::string zone = std::to_string(ins<eng::Time>().zoneHours());
    const std::string today = eng::dateText(eng::toDate(ins<eng::Time>().local()), "yyyy-MM-dd HH:mm:ss");
    EXPECT_EQ(
        asked("ta.TAKit"),
        (Lines{"login ada", R"(userSetOnce {"vx_account_id" :"ada"})", R"(setSuperProperties {"vx_account_id" :"ada"})",
               "track acc_register", R"(userSetOnce {"register_time" :")" + today + R"("})",
               R"(userSetOnce {"zone_offset" :)" + zone + "}", R"(userSetOnce {"register_cid" :1})", "track register",
               R"(userSet {"current_level" :1})", "track acc_login", R"(userSet {"cid" :1})",
               R"(userSet {"cps_id" :10001})", R"(setSuperProperties {"cid" :1})", "track start_game_loading_start"}));
    wait(handler.InitVXSDK());
    EXPECT_EQ(asked("ta.TAKit").size(), 8u);  // nobody registers twice
}

// Three repetitions by itself in the life of the process, then the player decides.
TEST_F(SdkTest, AsksThePlayerAfterThreeRetries) {
    int prompts = 0;
    Tessel::Prompts::Ins().ShowNetworkPrompt = [&]() -> eng::Task<> {
        ++prompts;
        co_return;
    };
    auto& handler = SDKHandler::Ins();
    sdk.failInit = 5;
    sdk.failLogin = 2;
    wait(handler.InitVXSDK());
    EXPECT_EQ(prompts, 2);
    sdk.failInit = 1;
    wait(handler.InitVXSDK());
    EXPECT_EQ(prompts, 3);
}

TEST_F(SdkTest, AnEventTellsThePlayersStateFirst) {
    SDKHandler::Ins();
    auto& analytics = Analytics::TASDK::Ins();
    analytics.OnRefresh([](Analytics::TASDK::PlayerState& state) { state = {5, 1200, 30, true, "10000001"}; });
    asked("ta.TAKit");
    ins<eng::Prefs>().set("HOTFIX_VERSION_CODE", 7);
    analytics.Track(ta::ShopBox{.box_id = 2, .cost_type = 1, .box_props_id = {}});
    EXPECT_EQ(asked("ta.TAKit"),
              (Lines{R"(setSuperProperties {"level" :5})", R"(setSuperProperties {"gold" :1200})",
                     R"(setSuperProperties {"dia" :30})", R"(setSuperProperties {"online_time" :0})",
                     R"(setSuperProperties {"is_vip" :"True"})", R"(setSuperProperties {"cfg_v" :7})",
                     R"(setSuperProperties {"frid" :"10000001"})",
                     R"(track shop_box {"box_id":2,"cost_type":1,"box_props_id":[]})"}));

    analytics.UserAdd("boxes", 3);
    analytics.TimeEvent("shop_box");
    EXPECT_EQ(asked("ta.TAKit"), (Lines{R"(userAdd {"boxes" :3})", "timeEvent shop_box"}));
    analytics.TrackFirst(ta::Grade{.grade_up = 2}, "ada-2");
    EXPECT_EQ(asked("ta.TAKit").back(), R"(track grade {"grade_up":2} ada-2)");
}

TEST_F(SdkTest, CountsTheTimeInTheForeground) {
    SDKHandler::Ins();
    const auto seconds = [&](int count) {
        for (int i = 0; i < count; ++i) app.step(1);
    };
    const auto leaves = [&] {
        app.changeFocus(false);
        app.step();
        const Lines lines = asked("ta.TAKit");
        return std::ranges::count(lines, "track acc_logout") == 1;
    };
    seconds(130);
    EXPECT_FALSE(leaves());  // it never came to the front
    seconds(500);
    app.changeFocus(true);
    seconds(100);
    EXPECT_FALSE(leaves());
    app.changeFocus(true);
    seconds(130);
    EXPECT_TRUE(leaves());
    EXPECT_NEAR(ins<eng::Prefs>().number("online_time"), 130, 1);  // up to the last event
}

TEST_F(SdkTest, AnAppLinkBecomesATag) {
    sdk.appLink = "bramble://open/spring?x=\"1\"";
    SDKHandler::Ins();
    app.step();
    const Lines lines = asked("ta.TAKit");
    EXPECT_EQ(Lines(lines.end() - 3, lines.end()),
              (Lines{R"(track set_ad_tag {"ad_tag":"spring","ad_tag_base64":"YnJhbWJsZTovL29wZW4vc3ByaW5nP3g9IjEi"})",
                     R"(setSuperProperties {"ad_tag" :"spring"})",
                     R"(setSuperProperties {"ad_tag_base64" :"YnJhbWJsZTovL29wZW4vc3ByaW5nP3g9IjEi"})"}));
}

TEST_F(SdkTest, AVideoPaysItsRewardWhateverHappens) {
    SDKHandler::Ins();
    auto& ads = Ads::ISSDK::Ins();
    int watched = 0, paid = 0;
    ads.Watched.add([&] { ++watched; });
    const auto show = [&](SimSdk::Ad ad) {
        sdk.ad = ad;
        const int before = paid;
        const bool isEarned = wait(ads.ShowRewardedVideo([&] { ++paid; }));
        EXPECT_EQ(paid, before + isEarned);
        return isEarned;
    };
    EXPECT_TRUE(show(SimSdk::Ad::Rewards));
    EXPECT_FALSE(show(SimSdk::Ad::Closed));
    EXPECT_FALSE(show(SimSdk::Ad::Fails));
    const double before = ins<eng::Time>().realNow;
    EXPECT_FALSE(show(SimSdk::Ad::Silent));
    EXPECT_NEAR(ins<eng::Time>().realNow - before, 20, 1);
    EXPECT_EQ(watched, 1);

    // One begins only when nobody waits any more, and still pays what it was for.
    EXPECT_FALSE(show(SimSdk::Ad::Late));
    const int unpaid = paid;
    for (int i = 0; i < 10 * 60; ++i) app.step();
    EXPECT_EQ(paid, unpaid + 1);

    // Whoever asked has gone: the next one to ask has the reward.
    sdk.ad = SimSdk::Ad::Rewards;
    {
        const auto ask = [](Ads::ISSDK& ads) -> eng::Task<> { co_await ads.ShowRewardedVideo([] {}); };
        eng::Scope window;
        window.start(ask(ads));
    }
    app.step();
    EXPECT_TRUE(show(SimSdk::Ad::Silent));
    EXPECT_FALSE(show(SimSdk::Ad::Closed));

    EXPECT_TRUE(ads.IsRewardedVideoAvailable());
    sdk.adReady = false;
    EXPECT_FALSE(ads.IsRewardedVideoAvailable());

    asked("is.ISKit");
    ads.Spare([] { return true; });  // the month card
    EXPECT_TRUE(show(SimSdk::Ad::Fails));
    EXPECT_TRUE(asked("is.ISKit").empty());
    EXPECT_EQ(watched, 4);
}

TEST_F(SdkTest, OnlyTheLastWordOfAFrameSaysWhetherThereIsAFilm) {
    SDKHandler::Ins();
    sdk.ad = SimSdk::Ad::Silent;
    const auto ask = [](Ads::ISSDK& ads) -> eng::Task<> { co_await ads.ShowRewardedVideo([] {}); };
    eng::Scope window;
    window.start(ask(Ads::ISSDK::Ins()));
    const auto listener = std::get<eng::ForeignPtr>(sdk.calls.back().arguments.at(1));
    asked("ta.TAKit");
    for (const bool isReady : {true, false})
        listener->call("onRewardedVideoAvailabilityChanged", std::vector<eng::Value>{isReady});
    for (int i = 0; i < 3; ++i) app.step();
    const Lines lines = asked("ta.TAKit");
    EXPECT_EQ(lines.size(), 8u);  // the player's state, and one event
    EXPECT_EQ(lines.back(), R"(track ad_get {"ad_get_result":false})");
}

TEST_F(SdkTest, AccountEventsArriveOneAFrame) {
    auto& account = eng::make<OrbikG::RUVURA>();
    Lines events;
    const auto hear = [&](const OrbikG::AccountCenterCallbackParams& event) {
        events.push_back(event.Status == SDKStatusCode::Close ? "close" : event.EventStr);
    };
    sdk.accountEvent = "EVENT_SWITCH_GOOGLE";
    account.ShowAccountCenter(hear);
    app.step();
    EXPECT_TRUE(events.empty());  // not initialised
    wait(account.Init("en"));
    account.ShowAccountCenter(hear);
    app.step();
    EXPECT_EQ(events, Lines{"EVENT_SWITCH_GOOGLE"});
    app.step();
    EXPECT_EQ(events, (Lines{"EVENT_SWITCH_GOOGLE", "close"}));
}

}
