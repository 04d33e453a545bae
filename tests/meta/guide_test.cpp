#include "CityGame.h"
#include "meta/common/GameConfig.h"
#include "meta/guide/GuideManager.h"
#include "meta/guide/StoryManager.h"
#include "meta/hero/HeroRoleManager.h"

#include <fmt/format.h>

using namespace MainGame;
using namespace ZavUroz;
using eng::Task, eng::Vec2;

namespace {

// A player who sees the tutorial and answers when the test says so.
struct Player : GuideScreen {
    std::string seen;  // since it was asked for last
    eng::Answer<bool> answer;
    GuideAim aim;
    eng::Sub completed;
    bool isShown{};

    Task<bool> See(std::string what) {
        seen += what + ' ';
        isShown = true;
        answer = {};
        completed = eng::ins<eng::Events>().on(EventConfig::CompleteGuide, [this] { Answer(true); });
        return answer.get();
    }
    Task<bool> ShowStep(const GuideConfigCfg& step, GuideAim points) override {
        aim = std::move(points);
        return See(std::to_string(step.ID));
    }
    Task<bool> TellStory(int id) override { return See("story" + std::to_string(id)); }
    void Block() override { seen += "block "; }
    bool IsShown() const override { return isShown; }
    std::string Aim() const {  // what it points at now
        const auto at = [](const char* what, const GuideAim::Place& place) {
            const auto point = place ? place() : std::nullopt;
            return !place ? "" : point ? fmt::format("{}{} ", what, point->x) : fmt::format("no{} ", what);
        };
        return at("spot", aim.spot) + at("from", aim.from) + at("to", aim.to);
    }

    void Answer(bool isDone) {  // and the window closes a frame later
        std::exchange(answer, {}).give(isDone);
        eng::App::current().post([this] { isShown = false; });
    }
};

struct Tutorial : CityGame {
    Player* player{};

    void Begin(std::string_view steps, std::string_view others = {}, std::string_view file = "StoryPoint") {
        folder.Write("data/hotfix/GuideConfig.csv", "ID^NextId^TAId^Type^StoryId\n\n" + std::string(steps));
        if (!others.empty()) folder.Write("data/hotfix/" + std::string(file) + ".csv", others);
        Again();
    }
    void Again() {
        Start(morning);
        eng::ins<CommonConfig>().isGuide = true;
        for (Tessel::IManager* manager : std::initializer_list<Tessel::IManager*>{&Guide(), &StoryManager::Ins()}) {
            eng::ins<Tessel::ManagerHost>().AddManager(*manager);
            manager->Init();
        }
        auto screen = std::make_unique<Player>();
        player = screen.get();
        Guide().Screen = std::move(screen);
    }
    static GuideManager& Guide() { return GuideManager::Ins(); }
    static bool IsDone(int step) { return PlayerManager::Ins().CheckGuideComplete(step); }

    std::string After(float seconds) {
        for (float end = float(eng::ins<eng::Time>().realNow) + seconds; eng::ins<eng::Time>().realNow < end;)
            app->step();
        return std::exchange(player->seen, {});
    }
    void Unlocked(const std::string& systems) {
        folder.Write("data/hotfix/SystemUnlock.csv", "ID^SystemUnlock^Type1\n\n" + systems);
    }
};

}

TEST_F(Tutorial, LeadsFromStepToStep) {
    Begin("1^2^71^2^0\n2^3^72^0^500\n3^0^73^2^0\n");
    eng::ins<eng::Time>().scale = 0;  // a battle that stands still
    EXPECT_TRUE(Guide().DoGuide(1));
    EXPECT_EQ(After(0.15f), "block ");
    EXPECT_EQ(After(0.1f), "1 ");
    EXPECT_FALSE(Guide().DoGuide(3)) << "one at a time";
    player->Answer(true);
    EXPECT_TRUE(IsDone(1)) << "at once: what was tapped may leave the scene";
    EXPECT_EQ(player->seen, "") << "the window before is still there";
    EXPECT_EQ(After(0.1f), "story500 ");
    player->Answer(true);
    EXPECT_EQ(After(0.3f), "block 3 ");
    EXPECT_TRUE(Guide().CheckGuideIng(3));
    player->Answer(true);
    EXPECT_EQ(After(1), "");

    Guide().DoGuide(3);  // again: it is shown, and counts once
    After(0.3f);
    player->Answer(true);
    EXPECT_EQ(*PlayerManager::Ins().PlayerData.ConditionGuideIds, (std::vector{1, 2, 3}));
    EXPECT_FALSE(Guide().DoGuide(4)) << "there is no such step";
}

// Its window was closed, what it points at is missing, the scene was left.
TEST_F(Tutorial, AStepThatIsBrokenOffComesAgain) {
    Begin("1^2^71^1^0\n2^0^72^1^0\n");
    EnterCity();
    EXPECT_TRUE(Guide().X_CheckAndDoGuide(1));
    player->Answer(false);
    EXPECT_EQ(After(1), "block 1 ");
    EXPECT_FALSE(IsDone(1));

    EXPECT_TRUE(Guide().X_CheckAndDoGuide(1));
    EnterCity();
    EXPECT_TRUE(Guide().X_CheckAndDoGuide(1));
    player->Answer(true);
    After(0.1f);
    player->Answer(true);
    EXPECT_FALSE(Guide().X_CheckAndDoGuide(1));

    Tessel::LocalDataManager::Ins().CheckSave();
    Again();
    EXPECT_FALSE(Guide().X_CheckAndDoGuide(1)) << "after a restart";
    Guide().CheckClearGuide();  // the first battle, until one was launched from the city
    EXPECT_TRUE(Guide().X_CheckAndDoGuide(1));
    eng::ins<CommonConfig>().isGuide = false;
    EXPECT_FALSE(Guide().X_CheckAndDoGuide(2));
}

TEST_F(Tutorial, ExplainsWhatHasOpenedInTheCity) {
    Begin("30001^0^0^1^0\n30008^0^0^1^0\n60001^0^0^1^0\n10001^0^0^1^0\n",
          "ID^SystemUnlock^Type1^Pram1\n\n46^Garden^0^0\n29^Hero5^0^0\n18^Shop^1^5\n22^FightDay^1^5\n21^Power^1^5\n"
          "20^FightPastChallenge^1^5\n14^AFK^1^5\n25^Hero1^0^0\n",
          "SystemUnlock");
    HeroRoleManager::Ins().Init();  // somebody can be trained
    Guide().CheckSimGuide();
    EXPECT_EQ(player->seen, "") << "not in the city";
    EnterCity();
    Guide().CheckSimGuide();
    EXPECT_EQ(After(0.1f), "block 30001 ");
    player->Answer(true);
    After(0.1f);

    Guide().DoGuide(30008);  // the garden's last step: the heroes follow at once
    player->Answer(true);
    EXPECT_EQ(After(0.1f), "block 30008 block 60001 ");
    player->Answer(false);
    PlayerManager::Ins().PlayerData.ConditionGuideIds = {};
    Ledger().LevelDB.CurrentLevel = 3;  // too late for the garden
    EXPECT_TRUE(Guide().CheckCondition());
    EXPECT_EQ(After(0.1f), "block 60001 ");
    player->Answer(true);
    After(0.1f);
    EXPECT_FALSE(Guide().CheckCondition()) << "the shop is closed";
    Ledger().LevelDB.CurrentLevel = 6;
    constexpr int woodenKey = 100129;
    Ledger().Spend(woodenKey, Ledger().GetResItemNum(woodenKey), "Test");
    EXPECT_FALSE(Guide().CheckCondition()) << "no key is left for a box";
    Ledger().Add(woodenKey, 1, {"Test"});
    EXPECT_TRUE(Guide().CheckCondition());
    EXPECT_EQ(After(0.1f), "block 10001 ");
}

TEST_F(Tutorial, PointsAtTheMap) {
    Begin("102^0^0^1^0\n104^0^0^1^0\n105^0^0^1^0\n30002^0^0^1^0\n500^0^0^1^0\n");
    float hero = 1;
    const auto at = [](const float& x) { return [&x] { return std::optional(Vec2{x, 9}); }; };
    const float same = 2, purse = 3, pot = 4;
    const eng::Sub places[]{
        Guide().OnPlace(GuidePlace::OfferedHero, at(hero)), Guide().OnPlace(GuidePlace::HeroInGrid, at(same)),
        Guide().OnPlace(GuidePlace::Purse, at(purse)), Guide().OnPlace(GuidePlace::EmptyFlowerpot, at(pot))};
    const auto pointsAt = [this](int step) {
        Guide().DoGuide(step);
        const std::string points = player->Aim();
        player->Answer(true);
        After(0.1f);
        return points;
    };
    EXPECT_EQ(pointsAt(104), "from1 to2 ");
    hero = 7;
    EXPECT_EQ(player->Aim(), "from7 to2 ") << "he was carried on";
    EXPECT_EQ(pointsAt(105), "spot3 ");
    EXPECT_EQ(pointsAt(102), "nofrom noto ") << "nothing is on offer";
    EXPECT_EQ(pointsAt(500), "") << "nothing on the map belongs to it";

    std::string heard;
    const auto plants =
        Tessel::EventController::Ins().on(eng::TextEvent<>{GuideAct::OpenPlants}, [&] { heard = "plants"; });
    EXPECT_EQ(pointsAt(30002), "spot4 ");
    player->aim.tapped();
    EXPECT_EQ(heard, "plants");
}

TEST_F(Tutorial, TheDevilsBeginAnewUntilTheyAreDone) {
    Begin("90001^0^0^1^0\n");
    auto& done = PlayerManager::Ins().PlayerData.ConditionGuideIds;
    done = {101, 90001, 90005};
    EXPECT_TRUE(Guide().CheckDevil());
    EXPECT_EQ(*done, std::vector{101});
    player->Answer(true);
    done.Edit().push_back(90007);
    EXPECT_FALSE(Guide().CheckDevil());
}

TEST_F(Tutorial, ANewMonsterStopsTheBattle) {
    Begin("7^0^0^1^0\n8^0^0^1^0\n", "ID^Key^Num\n\n1^GuideMonster^900;2;7|900;2;8\n", "Global");
    auto& time = eng::ins<eng::Time>();
    bool isFighting = true;
    eng::Scope battle;
    const auto born = [&] { battle.start(Guide().CheckMonsterGuide(900, [&] { return isFighting; })); };
    const auto place = Guide().OnPlace(GuidePlace::Monster, [] { return std::optional(Vec2{5, 5}); });

    time.scale = 2;  // a fast battle
    born();
    EXPECT_EQ(After(0.9f), "");
    EXPECT_EQ(Guide().MonsterInGuide(), 900);
    EXPECT_EQ(After(0.3f), "block 7 ");
    EXPECT_EQ(player->Aim(), "spot5 ");
    EXPECT_TRUE(time.paused());
    player->Answer(true);
    EXPECT_FALSE(time.paused());
    EXPECT_EQ(Guide().MonsterInGuide(), 0);

    born();
    isFighting = false;  // the wave has ended meanwhile
    EXPECT_EQ(After(2), "");
    EXPECT_EQ(Guide().MonsterInGuide(), 0);
    isFighting = true;
    born();
    After(0.1f);
    battle.cancel();  // it was left
    EXPECT_EQ(After(2), "");
    EXPECT_EQ(Guide().MonsterInGuide(), 0);
    born();
    EXPECT_EQ(After(2), "block 8 ") << "the second thing to know of it";
}

TEST_F(Tutorial, ThePictureBookHasNews) {
    Begin("", "ID^MonsterName\n\n900^Snail\n901^Slug\n", "XMonster");
    Ledger().LevelDB.PictorialPopNames.Edit() = {"Slug"};
    const auto isNews = [&](int monster) {
        std::optional<bool> news;
        eng::Scope battle;
        battle.start([](int monster, std::optional<bool>& news) -> Task<> {
            news = co_await Guide().CheckMonsterPictorialPop(monster);
        }(monster, news));
        After(4.1f);
        return news;
    };
    EXPECT_EQ(isNews(900), false) << "the player has not yet been shown the book";
    PlayerManager::Ins().PlayerData.IsPictorialBookShow = 1;
    EXPECT_EQ(isNews(900), true);
    EXPECT_EQ(isNews(901), false);
}

TEST_F(Tutorial, AStoryOfAStepIsToldBeforeTheNextOne) {
    Begin("1^2^71^2^0\n2^0^72^2^0\n", "ID^Point^StoryNum^StoryPlay^StoryText\n\n1^1^1^0^10\n");
    Guide().DoGuide(1);
    EXPECT_EQ(After(0.3f), "block 1 ");
    player->Answer(true);
    EXPECT_EQ(After(1), "story10 ");
    player->Answer(true);
    EXPECT_EQ(After(0.3f), "block 2 ");
}

TEST_F(Tutorial, StoriesHangOnWhatHappens) {
    Begin("", "ID^Point^StoryNum^StoryPlay^StoryText\n\n"
              "1^4^3^0^10\n2^5^3^1^20\n3^8^101;2^0^30\n4^2^1^2^40\n5^2^7^1^50\n");
    using enum StoryTriggerType;
    std::string ended;
    const auto heard = Tessel::EventController::Ins().on(StoryTriggerEvent::StoryEnd,
                                                         [&](const auto& end) { ended += std::to_string(end.Point); });
    struct Case {
        StoryTriggered what;
        const char* first;
        const char* later;  // when it happens again
    };
    for (const auto& [what, first, later] : std::initializer_list<Case>{{{BATTLELVBEGIN, 3, 0}, "story10 ", ""},
                                                                        {{BATTLELVEND, 3, 0}, "story20 ", "story20 "},
                                                                        {{BATTLELVBEGIN, 4, 0}, "", ""},
                                                                        {{BUILDINGUPGRADE, 101203, 2}, "story30 ", ""},
                                                                        {{BUILDINGUPGRADE, 101203, 3}, "", ""},
                                                                        {{TASKSTEPBEGIN, 1, 0}, "", ""}})
        for (const char* expected : {first, later}) {
            Tessel::EventController::Ins().send(StoryTriggerEvent::StoryTrigger, what);
            EXPECT_EQ(std::exchange(player->seen, {}), expected) << int(what.Type) << ' ' << what.Id;
            player->Answer(true);
        }
    EXPECT_EQ(ended, "1223");

    Tessel::LocalDataManager::Ins().CheckSave();
    Again();
    const auto happens = [](StoryTriggerType type, int id) {
        Tessel::EventController::Ins().send(StoryTriggerEvent::StoryTrigger, {type, id});
    };
    happens(BATTLELVBEGIN, 3);  // told before the restart
    happens(BATTLELVEND, 3);
    happens(TASKSTEPBEGIN, 7);  // while the other is told: that one begins anew, and this one follows
    EXPECT_EQ(After(0), "story20 story20 ");
    player->Answer(true);
    EXPECT_EQ(After(0), "story50 ");
    player->Answer(true);

    happens(BATTLELVEND, 3);
    happens(TASKSTEPBEGIN, 7);
    EXPECT_EQ(After(0), "story20 story20 ");
    player->Answer(false);
    EXPECT_EQ(After(0), "story50 ") << "who breaks off one story still hears the next";
}
