#include "battle/modes/Skirmish.h"
#include "BattleGame.h"
#include "data/TableManager.h"
#include "meta/hero/HeroSystemData.h"
#include "TestFolder.h"

#include <fmt/format.h>

using namespace DAded;

namespace {
// All that a run comes to, down to the last bit of where the last one stood.
std::string Account(BaseBattle& battle) {
    const Fighter* wall = battle.fighters.Wall();
    std::string text = fmt::format("state {}, wave {}, {} killed, wall {}, level {}, {} coins, {} ms",
                                   int(battle.BattleState), battle.result.WinWaveCount, battle.result.kills,
                                   wall->Value(AttrType::HP), battle.player.Lv, battle.player.SilverCoin, battle.now);
    for (const auto& hero : battle.result.heroes) text += fmt::format(", {}: {}", hero.id, hero.damage);
    for (const auto& [item, count] : battle.result.rewards) text += fmt::format(", {} × {}", count, item);
    return text + fmt::format(", next {}", eng::ins<eng::Random>().number(0, 1 << 30));
}
}

TEST(WholeBattle, PlaysItselfToItsEndAndTheSameAgain) {
    std::string first;
    for (int run = 0; run < 2; run++) {
        TestFolder folder;
        BattleGame game{folder.path, 7};
        game.Load();
        game.Leave();  // what is made once for all battles
        const auto alive = game.app.alive();

        BaseBattle& battle = game.Load();
        ASSERT_TRUE(game.Play(battle));
        EXPECT_GT(battle.result.kills, 0);
        const std::string account = Account(battle);
        if (run)
            EXPECT_EQ(account, first);
        else
            first = account;

        game.Leave();
        EXPECT_EQ(game.app.alive(), alive) << "objects, tasks or listeners of the battle are still there";
    }
}

// With the offers of the tutorial, whoever plays simply
TEST(WholeBattle, TheFirstOneIsWonWithEase) {
    constexpr int times = 10;
    double left = 0;  // of the wall
    for (std::uint64_t seed = 1; seed <= times; seed++) {
        TestFolder folder;
        BattleGame game{folder.path, seed};
        eng::ins<ZavUroz::CommonConfig>().isGuide = true;
        BaseBattle& battle = game.Load();
        ASSERT_TRUE(game.Play(battle));
        const Fighter& wall = *battle.fighters.Wall();
        EXPECT_EQ(battle.BattleState, EBattleState::Win) << seed;
        left += double(wall.Value(AttrType::HP)) / double(wall.Value(AttrType::MaxHP)) / times;
    }
    EXPECT_GE(left, .9);
}

// Those are ranked by what they do in a certain time, and a night is played with quick fingers.
TEST(WholeBattle, RunsAtTheChosenSpeedButInArenaAndNight) {
    for (const auto& [kind, level, speed] :
         {std::tuple{CombatType::Main, 1, 1.8f}, {CombatType::Arena, 1001, 1.f}, {CombatType::Devils, 1, 1.f}}) {
        TestFolder folder;
        BattleGame game{folder.path};
        MainGame::PlayerManager::Ins().PlayerData.SpeedIndex = 1;
        BaseBattle& battle = game.Load(kind, level);
        battle.Begin();
        ASSERT_TRUE(game.app.stepUntil([&] { return battle.InBattle(); }));
        battle.ApplySpeed();
        EXPECT_EQ(eng::ins<eng::Time>().scale, speed) << eng::nameOf(kind);
        game.Leave();
    }
}

TEST(WholeBattle, GivesAFirstWinOnceAndHasItOnDiskBeforeItIsShown) {
    TestFolder folder;
    BattleGame game{folder.path};
    auto& ledger = ZavUroz::SimDataManager::Ins();
    auto& store = Tessel::LocalDataManager::Ins();
    static int shown;
    shown = 0;
    BattlePrompts::Ins().Settlement = [](BaseBattle& battle) -> eng::Task<> {
        shown++;
        EXPECT_TRUE(Tessel::LocalDataManager::Ins().IsSaved());
        EXPECT_EQ(battle.BattleState, EBattleState::Win);
        co_return;
    };
    for (bool isFirst : {true, false}) {
        const int gold = ledger.GetResItemNum(100001);
        BaseBattle& battle = game.Load();
        const int* extra = battle.result.firstRewards.find(100001);
        battle.Begin();
        while (!battle.IsLeft()) {  // nobody gets as far as the wall
            for (Group group : {Group::Monsters, Group::Bosses})
                for (Fighter* each : battle.fighters.All(group)) Set(battle, *each, AttrType::HP, 0);
            game.app.step(game.frame);
        }
        EXPECT_EQ(battle.result.IsMainNewLV, isFirst);
        EXPECT_EQ(extra != nullptr, isFirst);
        const int waves = 40 * int(battle.waves.All.size());
        EXPECT_EQ(ledger.GetResItemNum(100001) - gold, waves + (extra ? *extra : 0));
        EXPECT_EQ(ledger.LevelDB.CurrentLevel, 2);
        game.Leave();
    }
    EXPECT_EQ(shown, 2);
    EXPECT_TRUE(store.IsSaved());
}

TEST(WholeBattle, IsRevivedOnceIntoTheSameWave) {
    TestFolder folder;
    BattleGame game{folder.path};
    static std::vector<int> asked;  // the wave in which the wall fell
    asked.clear();
    BattlePrompts::Ins().Relive = [](BaseBattle& battle) -> eng::Task<bool> {
        asked.push_back(battle.waves.CurrentWaveIndex);
        co_return true;
    };
    BaseBattle& battle = game.Load();
    battle.Begin();
    const auto fallen = [&](int wave) {
        while (!battle.IsLeft()) {
            Fighter& wall = *battle.fighters.Wall();
            if (battle.InBattle() && battle.waves.CurrentWaveIndex == wave && battle.waves.Time > 2) {
                Set(battle, wall, AttrType::HP, 0);
                game.app.step(game.frame);
                return;
            }
            game.app.step(game.frame);
        }
    };
    fallen(1);
    const int left = battle.TimeLeft();
    game.app.step(game.frame);
    EXPECT_EQ(asked, std::vector{1});
    EXPECT_EQ(battle.waves.CurrentWaveIndex, 1);
    EXPECT_EQ(battle.fighters.Wall()->Value(AttrType::HP), battle.fighters.Wall()->Value(AttrType::MaxHP));
    ASSERT_TRUE(game.app.stepUntil([&] { return battle.InBattle(); }));
    EXPECT_EQ(battle.TimeLeft(), left) << "the clock gives nothing back";
    fallen(1);
    EXPECT_TRUE(game.app.stepUntil([&] { return battle.IsLeft(); }));
    EXPECT_EQ(battle.BattleState, EBattleState::Lose);
    EXPECT_EQ(asked.size(), 1u);
    EXPECT_EQ(ZavUroz::SimDataManager::Ins().LevelDB.MainFailTimes, 1);
}

TEST(Bonds, PutUpBarsFromWhichTheirShotsRebound) {
    TestFolder folder;
    BattleGame game{folder.path};
    eng::ins<Skirmish>().order = {"10001x1", "511001:2", "511001:2", "506001:1"};
    BaseBattle& battle = game.Load(CombatType::Main, Skirmish::level);
    EXPECT_FALSE(battle.map.IsOnLaser({5.5f, 0}, 1, ECamp::Player));
    battle.Begin();
    ASSERT_TRUE(game.app.stepUntil([&] { return battle.InBattle(); }));
    EXPECT_EQ(battle.result.heroes.size(), 2u) << "who has done nothing yet is in the statistics, too";
    ASSERT_TRUE(battle.map.hasBars[int(ECamp::Player)]);

    Fighter& hero = *battle.fighters.Hero();
    const Blow blow{hero.id, battle.skills.Row(51103)};
    for (const float speed : {4.f, 30.f}) {
        battle.shots.Launch(battle, "PipRebound", blow, {0, 2}, {1, 0}, speed);
        float furthest = 0;
        for (int i = 0; i < 60; i++) {
            battle.shots.Frame(battle, game.frame);
            ASSERT_EQ(battle.shots.All().size(), 1u);
            furthest = std::max(furthest, std::abs(battle.shots.All()[0].at.x));
        }
        EXPECT_GT(furthest, 5.3f);
        EXPECT_LT(furthest, 5.4f + speed * game.frame + .01f);
        battle.shots.Clear();
    }

    EXPECT_TRUE(battle.map.hasBarBelow) << "every second volley rebounds from all edges";

    for (Fighter* each : battle.fighters.All(Group::Heroes)) battle.fighters.Release(*each);
    battle.map.PutUpBars(battle);
    EXPECT_FALSE(battle.map.hasBars[int(ECamp::Player)] || battle.map.hasBarBelow);
}

TEST(Waves, SendAsManyAsTheirRowsSay) {
    TestFolder folder;
    BattleGame game{folder.path};
    BaseBattle& battle = game.Load();
    battle.waves.All[0].creatRate = {{0, 1, 400, 3}, {1, 2, 0, 2}};  // second, monster, ms between two, how many
    battle.Begin();
    std::vector<FighterId> came;  // some fall at once
    ASSERT_TRUE(game.app.stepUntil([&] {
        for (const Fighter* each : battle.fighters.All(Group::Monsters))
            if (!std::ranges::count(came, each->id)) came.push_back(each->id);
        return battle.waves.Time == 3;
    }));
    EXPECT_EQ(came.size(), 5u);
}

TEST(Waves, AFormationKeepsItsOrder) {
    TestFolder folder;
    BattleGame game{folder.path};
    BaseBattle& battle = game.Load(CombatType::Main, 4);
    battle.waves.CurrentWaveIndex = 3;
    battle.Begin();
    const int marcher = battle.BattleData.MonsterIds[5];
    std::vector<Vec2> places;
    ASSERT_TRUE(game.app.stepUntil([&] {
        for (const Fighter* each : battle.fighters.All(Group::Monsters))
            if (each->monster->ID == marcher) places.push_back(each->at);
        return !places.empty();
    }));
    ASSERT_EQ(places.size(), 8u);
    for (int pair = 1; pair <= 3; pair++)  // behind the first one, on both sides
        for (const int side : {0, 1}) {
            const Vec2 from = places[std::size_t(2 * pair - 1 + side)] - places[0];
            EXPECT_NEAR(from.x, (side ? .55f : -.55f) * float(pair), .001f);
            EXPECT_NEAR(from.y, .55f * float(pair), .001f);
        }
    EXPECT_TRUE(places[0].x == -2.5f || places[0].x == 0 || places[0].x == 2.5f);
}

// A bond gives its skills to the wall anew in each wave.
TEST(Waves, BondsEndWithTheirs) {
    TestFolder folder;
    BattleGame game{folder.path};
    BaseBattle& battle = game.Load();
    battle.Begin();
    ASSERT_TRUE(game.app.stepUntil([&] { return battle.InBattle(); }));
    Fighter& wall = *battle.fighters.Wall();
    Skill* skill = AddSkill(battle, wall, 51103);
    ASSERT_TRUE(skill);
    skill->isBonding = true;
    const auto isBound = [&] {
        return std::ranges::any_of(wall.skills, [](const Skill& each) { return each.isBonding && !each.isRemoved; });
    };
    while (battle.waves.CurrentWaveIndex + 1 < std::ssize(battle.waves.All)) {
        ASSERT_FALSE(battle.IsLeft());
        if (battle.InBattle()) EXPECT_EQ(isBound(), battle.waves.CurrentWaveIndex == 0);
        game.app.step(game.frame);
    }
}

TEST(WholeBattle, SomeStartInStepsAndSkillsHearEach) {
    for (const auto& [kind, level, starts] : {std::tuple{CombatType::Main, 1, 1},
                                              {CombatType::Arena, 1001, 2},
                                              {CombatType::PPVE, 0, 2},
                                              {CombatType::Devils, 1, 3}}) {
        TestFolder folder;
        BattleGame game{folder.path};
        constexpr int quicker = 51102, event = 21;  // the wall gives itself what else helps heroes in each wave
        auto& tables = Tessel::TableManager::Ins();
        const_cast<SkillCfg*>(tables.Find<SkillCfg>(quicker))->TargetType = 2;
        const_cast<SkillConditionCfg*>(tables.Find<SkillConditionCfg>(event))->Condition =
            int(ConditionType::StartBattle);
        BaseBattle& battle = game.Load(kind, level);
        AddSkill(battle, *battle.fighters.Wall(), quicker);
        battle.Begin();
        ASSERT_TRUE(game.app.stepUntil([&] { return battle.InBattle(); }));
        EXPECT_EQ(battle.fighters.Wall()->Value(AttrType::AtkSpeed), 600 * starts) << int(kind);
    }
}

TEST(WholeBattle, PipHelpsTheOthersBeforeHeStandsAmongThem) {
    TestFolder folder;
    BattleGame game{folder.path};
    auto& roster = ZavUroz::HeroSystemData::Ins();
    roster.EditHero(roster.CreateHero(ZavUroz::HeroCid{511001}))->DressedIndex = 5;
    BaseBattle& battle = game.Load();
    battle.Begin();
    ASSERT_TRUE(game.app.stepUntil([&] { return battle.InBattle(); }));
    EXPECT_EQ(battle.fighters.Hero()->Value(AttrType::AtkSpeed), 600);
}

// What lies about on the way to the wall
TEST(WholeBattle, ThingsOfTheMapGetWhoStepsOnThem) {
    for (const auto& [level, slows] : {std::pair{7, false}, {10, true}}) {
        TestFolder folder;
        BattleGame game(folder.path);
        BaseBattle& battle = game.Load(CombatType::Main, level);
        battle.Begin();
        game.app.stepUntil([&] { return battle.InBattle(); }, 60);
        battle.fighters.ReleaseAll(Group::Heroes);
        ASSERT_FALSE(battle.fighters.All(Group::MapElements).empty()) << level;
        const Vec2 thing = battle.fighters.All(Group::MapElements).front()->at;
        Fighter& pest = *CreateMonster(battle, 10001, thing + Vec2{0, 2}, {});
        pest.attributes.SetValue(AttrType::MaxHP, 100'000);
        pest.attributes.SetValue(AttrType::HP, 100'000);
        float lowest = pest.at.y, back = 0, nearest = 2;
        bool wasSlow = false;
        for (int i = 0; i < 500; i++) {
            game.app.step(BattleGame::frame);
            lowest = std::min(lowest, pest.at.y);
            back = std::max(back, pest.at.y - lowest);
            nearest = std::min(nearest, (pest.at - thing).length());
            wasSlow |= pest.Value(AttrType::SlowDown) > 0;
        }
        EXPECT_EQ(back > .5f, !slows) << level;
        EXPECT_EQ(nearest > .5f, !slows) << level << ": nobody steps over an open trap";
        EXPECT_LT(lowest, thing.y) << level << ": but he gets past it";
        EXPECT_EQ(wasSlow, slows) << level;
    }
}

// Two brambles who never come to sing. The third wave counts what has passed since the first.
TEST(Bonds, GoOnCoolingWhileThePlayerPacks) {
    TestFolder folder;
    BattleGame game(folder.path);
    constexpr int packing = 20'000;  // ms
    BattlePrompts::Ins().Backpack = [](BaseBattle& battle, OpenBagMode) -> eng::Task<> {
        const auto* bramble = ZavUroz::HeroRoleManager::Ins().GetHeroDataWithCid(ZavUroz::HeroCid(501001));
        const BagItem item{.Type = EBagItemType::Hero, .Id = int(bramble->Uid), .Star = 2, .IsBuy = true};
        while (battle.grid.In(BagGrid::Place::Grid).size() < 2) {
            auto& piece = battle.grid.Add(battle.offers.MakeRole(battle, item));
            battle.grid.Do({.what = BagGrid::Drop::Placed, .piece = &piece, .at = battle.grid.RoomFor(piece).value()});
        }
        co_await eng::delay(packing);
    };
    BaseBattle& battle = game.Load();
    battle.Begin();
    for (int wave = 0; wave < 3; wave++) {
        ASSERT_TRUE(game.app.stepUntil(
            [&] {
                for (Fighter* hero : battle.fighters.All(Group::Heroes)) hero->mayCast = false;
                for (Fighter* pest : battle.fighters.All(Group::Monsters)) Set(battle, *pest, AttrType::HP, 0);
                return battle.InBattle() && battle.waves.CurrentWaveIndex == wave;
            },
            300));
    }
    ASSERT_EQ(battle.bonds[0].size(), 1);
    EXPECT_GT(battle.now - battle.bonds[0][0].since, packing);
}
