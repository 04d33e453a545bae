#include "battle/BattleGame.h"
#include "battle/modes/PVPBattle.h"
#include "data/LocalServer.h"
#include "engine/codec.h"
#include "meta/modes/PvPManager.h"
#include "meta/tables/DataManager.h"
#include "TestFolder.h"

#include <gtest/gtest.h>

using namespace DAded;
using ZavUroz::PvPManager;

namespace {

std::string Packed(std::string_view json) { return eng::base64(eng::gzip(json)); }

struct TwoGardens : testing::Test {
    TestFolder folder;
    BattleGame game{folder.path};
    PVPBattle& battle = dynamic_cast<PVPBattle&>(game.Load(CombatType::PVP));

    ~TwoGardens() override { DuelPrompts::Ins() = {}; }
    void StepUntilFight() {
        ASSERT_TRUE(game.app.stepUntil([&] { return battle.InBattle(); }));
        game.app.step(game.frame);
    }
    double Life(ECamp camp) { return battle.fighters.Wall(camp)->attributes.GetValueF(AttrType::HP); }
};

}

// Each round is counted as soon as it is decided, and heroes feel nothing: their wall does.
TEST_F(TwoGardens, WithoutANetworkTheMirrorFightsToTheEnd) {
    int rounds = 0;
    DuelPrompts::Ins().RoundOver = [&](PVPBattle& duel) -> eng::Task<> {
        rounds++;
        EXPECT_EQ(PvPManager::Ins().Data.TrophyNum, duel.GetWinWave());
        EXPECT_EQ(duel.GetCurHp(), 3 - rounds + duel.GetWinWave());
        EXPECT_GE(duel.fighters.Wall()->Value(AttrType::MaxHP), 50'000) << "its bar shows how the round has ended";
        EXPECT_EQ(duel.Rival.Icon, rounds == 1 ? 1107 : 1102) << "the mirror has the face of the last rival";
        duel.Rival.Icon = 1102;
        co_await eng::delay(1000, eng::Clock::Real);  // by then it is known who comes next
    };
    BattlePrompts::Ins().Backpack = [this](BaseBattle& duel, OpenBagMode mode) {
        EXPECT_EQ(Life(ECamp::Player), MaxHPWith(duel, {})) << "each round begins with a whole wall";
        return SomebodySimple().Backpack(duel, mode);
    };
    battle.Begin();
    StepUntilFight();
    EXPECT_TRUE(battle.Rival.Username.starts_with("Player88")) << battle.Rival.Username;
    const auto rivals = battle.fighters.All(Group::OpponentHeroes);
    ASSERT_FALSE(rivals.empty());
    EXPECT_EQ(rivals[0]->credit.hero, 0);
    EXPECT_GE(Life(ECamp::Player), 50'000);  // and what heroes add to it
    EXPECT_EQ(Life(ECamp::Opponent), 50'000);
    Add(battle, *rivals[0], AttrType::HP, -300);
    EXPECT_EQ(Life(ECamp::Opponent), 49'700);

    while (!(battle.InBattle() && battle.Round()) && !battle.IsLeft()) game.app.step(game.frame);
    game.app.step(game.frame);
    EXPECT_FALSE(battle.fighters.All(Group::OpponentHeroes).empty()) << "somebody comes to each round";

    for (int i = 0; i < 20'000 && !battle.IsLeft(); i++) game.app.step(game.frame);
    ASSERT_TRUE(battle.IsLeft());
    const bool isWon = battle.BattleState == EBattleState::Win;
    EXPECT_EQ(isWon, battle.GetWinWave() == 5);
    EXPECT_EQ(isWon, battle.GetCurHp() > 0);
    EXPECT_EQ(rounds, battle.Round());
    EXPECT_EQ(game.Reports("pvp_wave_result").size(), rounds) << "of the last one tells the report of the duel";
    EXPECT_EQ(game.Reports("pvp_battle_result").size(), 1u);
    EXPECT_EQ(PvPManager::Ins().Data.TrophyNum, battle.GetWinWave());
}

// What heroes give to a wall is in the mirror only once it has been seen.
TEST_F(TwoGardens, FromTheSecondRoundOnTheMirrorIsAMatch) {
    BattlePrompts::Ins().Backpack = [](BaseBattle& duel, OpenBagMode mode) -> eng::Task<> {
        constexpr int bramble = 501001;
        const BagItem item{.Type = EBagItemType::Hero, .Id = bramble, .Star = 1, .IsBuy = true};
        if (mode == OpenBagMode::EnterBattle)
            duel.grid.Add(duel.offers.MakeRole(duel, item), BagGrid::Place::Grid, {5, 5});
        co_return;
    };
    const auto most = [this](ECamp camp) { return battle.fighters.Wall(camp)->Value(AttrType::MaxHP); };
    battle.Begin();
    StepUntilFight();
    const int first = most(ECamp::Player);
    EXPECT_GT(first, 50'000);
    EXPECT_EQ(most(ECamp::Opponent), 50'000);
    battle.waves.End();
    game.app.step(game.frame);
    StepUntilFight();
    EXPECT_EQ(most(ECamp::Opponent), first);
    BattlePrompts::Ins() = {};
}

TEST_F(TwoGardens, ALostRoundCostsALifeAndTheClockLosesIt) {
    battle.Begin();
    StepUntilFight();
    const std::int64_t end = battle.endsAt;
    EXPECT_NEAR(double(end - battle.now), 60'000, 100);
    for (auto& hero : battle.fighters.All(Group::OpponentHeroes)) battle.fighters.Release(*hero);
    for (auto& hero : battle.fighters.All(Group::Heroes)) battle.fighters.Release(*hero);
    while (battle.InBattle()) game.app.step(game.frame);
    EXPECT_GE(battle.now, end);
    EXPECT_EQ(battle.GetCurHp(), 2);
    EXPECT_EQ(battle.GetWinWave(), 0);
    EXPECT_EQ(battle.LastRound(), RoundEnd::TimeUp);
    StepUntilFight();
    battle.waves.End();  // a tester has seen enough of it
    game.app.step(game.frame);
    EXPECT_EQ(battle.GetCurHp(), 1);
    battle.GiveUp();
    for (int i = 0; i < 5; i++) game.app.step(game.frame);
    EXPECT_TRUE(battle.IsLeft());
    EXPECT_EQ(battle.BattleState, EBattleState::Lose);
    EXPECT_EQ(PvPManager::Ins().Data.TrophyNum, 0);
    EXPECT_NE(game.Reports("pvp_battle_result").at(0).find(R"("pvp_retry_num":1,)"), std::string::npos);
}

TEST(DuelOnline, ARoundIsSentOnceAlsoByWhoGoesHomeAfterIt) {
    TestFolder folder;
    LocalServer server{folder.path + "/server"};
    BattleGame game{folder.path, 1, std::ref(server)};
    ServedGame::play("ada");
    DuelPrompts::Ins().RoundOver = [](PVPBattle& duel) -> eng::Task<> {
        duel.GiveUp();
        co_await eng::nextFrame();
    };
    BaseBattle& battle = game.Load(CombatType::PVP);
    EXPECT_TRUE(game.Play(battle));
    const auto isResult = [](const std::string& path) { return path.ends_with("/duel_field/wave_result"); };
    EXPECT_TRUE(game.app.stepUntil([&] { return std::ranges::any_of(server.asked, isResult); }));
    for (int i = 0; i < 20; i++) game.app.step(game.frame);
    EXPECT_EQ(std::ranges::count_if(server.asked, isResult), 1);
}

TEST(DuelOnline, OthersMeetAGardenAsStrongAsItWasWhenTheRoundBegan) {
    TestFolder folder;
    LocalServer server{folder.path + "/server"};
    BattleGame game{folder.path, 1, std::ref(server)};
    ServedGame::play("ada");
    BaseBattle& battle = game.Load(CombatType::PVP);
    battle.Begin();
    ASSERT_TRUE(game.app.stepUntil([&] { return battle.InBattle(); }));
    const int raised = battle.fighters.Wall()->Value(AttrType::MaxHP);
    while (battle.endsAt - battle.now > 29'000) {  // halfway all strike harder
        for (const ECamp camp : {ECamp::Player, ECamp::Opponent})
            battle.fighters.Wall(camp)->attributes.SetValue(AttrType::HP, raised);
        game.app.step(game.frame);
    }
    EXPECT_GE(battle.fighters.Hero()->Value(AttrType::DmgInc), 10'000);
    battle.GiveUp();
    auto& sent = server.game.world.document("duels")["0"];
    ASSERT_TRUE(game.app.stepUntil([&] { return !sent.empty(); }));
    EXPECT_EQ(sent[0]["opport"], 2) << "this round is lost";
    const auto garden = Deserialize(sent[0]["attrs"].get<std::string>());
    ASSERT_TRUE(garden);
    EXPECT_LT(*garden->_opponents.front().Attribute.find(int(AttrType::DmgInc)), 10'000);
    EXPECT_EQ(*garden->_opponents.back().Attribute.find(int(AttrType::MaxHP)), raised / 50);
}

TEST_F(TwoGardens, AGardenIsTheSameAfterItsJourney) {
    battle.Begin();
    StepUntilFight();
    Oppoents garden;
    Fighter& hero = *battle.fighters.Hero();
    Add(battle, hero, AttrType::Burning, 1);
    for (int i = 0; i < 63; i++) garden.Add(hero);
    garden.Add(*battle.fighters.Wall(), 1234);
    EXPECT_FALSE(garden._opponents[0].Attribute.has(int(AttrType::Burning)));
    EXPECT_FALSE(garden._opponents[0].Skills.empty());
    EXPECT_EQ(garden._opponents.back().Attribute[int(AttrType::HP)], 1234);
    const std::string json = eng::toJson(garden);
    EXPECT_NE(json.find(R"("Type":{"value__":12},"Skills":[)"), json.npos) << json.substr(0, 300);

    const auto read = Deserialize(garden.ToJSON());
    ASSERT_TRUE(read);
    EXPECT_EQ(eng::toJson(*read), json);
}

TEST_F(TwoGardens, RivalsStandWhereTheirGardenListsThem) {
    DuelPrompts::Ins().Meet = [](PVPBattle& duel) -> eng::Task<> {
        Oppoents& garden = duel.Rival.Garden.emplace();
        garden.Add(*duel.fighters.Wall(), 1000);
        garden._opponents[0].Attribute[int(AttrType::RecoverValue)] = 100;
        garden.Add(*duel.fighters.Hero());
        co_return;
    };
    battle.Begin();
    StepUntilFight();
    const auto rivals = battle.fighters.All(Group::OpponentHeroes);
    ASSERT_EQ(rivals.size(), 1u);
    EXPECT_EQ(rivals[0]->at.x, battle.map.Floors(ECamp::Opponent)[1].x) << "the wall comes first";
    EXPECT_EQ(battle.fighters.Wall(ECamp::Opponent)->regeneration, 10) << "it recovers as at home";
}

TEST_F(TwoGardens, WhatOthersSendIsTrimmed) {
    const std::string hero = R"({"HeroID":506001,"Quality":1,"Type":{"value__":7}})";
    const std::string wall = R"({"HeroID":0,"Type":{"value__":12}})";
    for (const std::string& refused :
         {std::string("?"), std::string(100'000, 'A'), Packed("no text"), Packed("{}"), Packed("[1,2]"),
          Packed(R"({"_opponents":[{}]})"), Packed(R"({"_opponents":[{"HeroID":1,"Type":{"value__":7}}]})"),
          Packed(R"({"_opponents":[)" + wall + "]}"), Packed(R"({"_opponents":[)" + hero + "]}"),
          Packed(R"({"_opponents":[)" + hero + std::string(1'000'000, ' ') + "]}")})
        EXPECT_FALSE(Deserialize(refused)) << refused.substr(0, 60);

    std::string many = wall;
    for (int i = 0; i < 500; i++) many += "," + hero;
    EXPECT_EQ(Deserialize(Packed(R"({"_opponents":[)" + many + "]}"))->_opponents.size(), 64u);

    const auto read = Deserialize(Packed(
        R"({"_opponents":[{"HeroID":506001,"Quality":900,"Type":{"value__":7},"Skills":[1,20101,-5],"SpecialSkills":null,
            "Attribute":{"100":1,"2":-7,"8":2000000000,"777":5,"x":1}},)" +
        wall + "]}"));
    ASSERT_TRUE(read);
    const Opponent& entry = read->_opponents[0];
    EXPECT_EQ(entry.Quality, 4);
    EXPECT_TRUE(entry.Skills.empty());
    EXPECT_FALSE(entry.Attribute.has(int(AttrType::Unbeatable)));
    EXPECT_FALSE(entry.Attribute.has(777));
    EXPECT_GE(*entry.Attribute.find(int(AttrType::HP)), 0);
    EXPECT_LT(*entry.Attribute.find(int(AttrType::Dodge)), 10'000);  // he can be hit
}
