#include "framework/UIManager.h"
#include "meta/CityGame.h"
#include "meta/player/PlayerManager.h"

using namespace ZavUroz;

// Its tables call what they point at, and what they tap, by these names.
TEST_F(CityGame, ChallengesKnowTheNamesOfTheTutorial) {
    eng::make<Tessel::UIManager>();
    EnterCity();
    MainGame::PlayerManager::Ins().PlayerData.Lv = 20;
    Ledger().LevelDB.CurrentLevel = 6;
    const auto open = [this](const char* name) -> Tessel::IUIPresenter& {
        const auto find = [name] { return Tessel::UIManager::Ins().GetWindowWithName(name); };
        EXPECT_TRUE(app->stepUntil([&] { return find() && find()->IsLoadDone(); })) << name;
        return *find();
    };
    struct Case {
        const char* window;
        std::vector<const char*> parts, taps;
        const char* opens;
    };
    const Case cases[] = {
        {"ChallengeTag", {"GetDailyBtnGuide"}, {"OnDailyBtnClickGuide"}, "DailyChallenge"},
        {"DailyChallenge",
         {"GetChallengeBtnGuide", "GetStartChallengeBtnGudie", "GetChallengeBuffGuide"},
         {"OnChallengeBtnClickGuide", "OnChallengeBuffClickGuide", "StartChallengeBtnClickGudie", "ShowConfirm"},
         "ConfirmDialog"},
        {"ChallengeTag", {"GetPastWarBtnGuide"}, {"OnPastWarBtnClickGuide"}, "PastWars"},
        {"PastWars",
         {"GetLevelBtnGuide", "GetSkillGuide", "GetRewardGuide"},
         {"OnLevelBtnClickGuide", "OnSkillClickGuide", "OnRewardClickGuide"},
         "PastWars"},
    };
    for (const auto& [name, parts, taps, opens] : cases) {
        Tessel::UIManager::Ins().ShowWindowWithName(name);
        auto& window = open(name);
        for (const char* part : parts) EXPECT_TRUE(window.FindPart(part)) << part;
        for (const char* tap : taps) EXPECT_TRUE(window.Perform(tap)) << tap;
        open(opens);
    }
    EXPECT_TRUE(open("PastWars").View().get("com_submit").visible);
}
