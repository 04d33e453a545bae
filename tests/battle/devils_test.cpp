#include "battle/BattleGame.h"
#include "battle/modes/DevilsBattle.h"
#include "data/TableManager.h"
#include "meta/activities/RankedBoss.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/items/Define.h"
#include "meta/tables/DataManager.h"
#include "meta/tables/ItemTables.h"
#include "TestFolder.h"

#include <gtest/gtest.h>

using namespace DAded;

namespace {
// A night on which nobody does anything but the test.
struct Night : testing::Test {
    TestFolder folder;
    BattleGame game{folder.path};

    void Enlist(std::initializer_list<int> heroes) {
        auto& roster = ZavUroz::HeroSystemData::Ins();
        for (auto& [uid, hero] : roster.AllHeros.Edit()) hero.DressedIndex = -1;
        for (int place = 0; int hero : heroes)
            roster.EditHero(roster.CreateHero(ZavUroz::HeroCid{hero}))->DressedIndex = place++;
    }
    DevilsBattle& Begin(ZavUroz::EActivityType event = ZavUroz::EActivityType::ActiveDevil) {
        BattlePrompts::Ins().Tend = [](BaseBattle&) {};
        auto& night = dynamic_cast<DevilsBattle&>(game.Load(CombatType::Devils, int(event)));
        night.Begin();
        game.app.step(game.frame);
        return night;
    }
    static Fighter* On(const DevilsBattle& night, std::size_t bed) {
        return night.fighters.Get(night.Beds()[bed].hero);
    }
};
}

TEST_F(Night, APriceIsTakenOnlyForAHeroWhoStands) {
    Enlist({});
    DevilsBattle& poor = Begin();
    EXPECT_STREQ(poor.BuyHero(), "Hero_20") << "there is nobody to come";
    EXPECT_EQ(std::pair(poor.player.SilverCoin, poor.HeroPrice()), std::pair(60, 10));
    game.Leave();

    Enlist({506001});
    DevilsBattle& night = Begin();
    for (int price : {10, 13, 16, 19}) {
        EXPECT_EQ(night.HeroPrice(), price);
        EXPECT_EQ(night.BuyHero(), nullptr);
    }
    EXPECT_STREQ(night.BuyHero(), "Tips_item_error_1");
    EXPECT_EQ(std::pair(night.player.SilverCoin, night.HeroPrice()), std::pair(2, 22));
    ChangeSilverCoin(night, 10000);
    for (int i = 4; i < 15; i++) EXPECT_EQ(night.BuyHero(), nullptr);
    const int coins = night.player.SilverCoin;
    EXPECT_STREQ(night.BuyHero(), "Active_Devil_03") << "all beds are taken";
    EXPECT_EQ(night.player.SilverCoin, coins);
    EXPECT_EQ(night.Heroes().size(), 15);
}

TEST_F(Night, GrowsShorterWhetherAHeroStandsOrNot) {
    Enlist({506001});
    DevilsBattle& night = Begin();
    const auto pass = [&](int seconds) {
        for (const auto until = night.now + seconds * 1000; night.now < until;) game.app.step(game.frame);
        return night.fighters.All(Group::Monsters).size();
    };
    EXPECT_EQ(night.TimeLeft(), 240);
    EXPECT_EQ(pass(15), 0) << "time to plant";
    EXPECT_GT(pass(3), 0);
    EXPECT_LE(night.TimeLeft(), 222);
}

TEST_F(Night, HeroesAreCarriedMergedAndDugUp) {
    Enlist({506001});
    DevilsBattle& night = Begin();
    const auto bonds = [&] { return std::ranges::count(night.effects.OfThisFrame(), Cue::BondFormed, &Cue::kind); };
    for (int i = 0; i < 2; i++) night.BuyHero();
    EXPECT_EQ(bonds(), 0);
    night.BuyHero();
    EXPECT_EQ(bonds(), 1) << "three of them sing";
    const auto beds = night.Beds();
    const auto carry = [&](std::size_t from, Vec2 to) {
        EXPECT_TRUE(night.Lift(beds[from].at));
        EXPECT_FALSE(On(night, from)->mayCast);
        night.Carry(to);
        game.app.step(.02f);
        EXPECT_EQ(On(night, from)->body->object->at.x, to.x) << "he is where the finger is, in its frame";
        return night.LetGo();
    };
    // Frozen or not, who is put down fights again.
    Set(night, *On(night, 0), AttrType::Frozen, 1);
    EXPECT_EQ(carry(0, beds[14].at), nullptr);
    EXPECT_TRUE(On(night, 14)->mayCast);
    EXPECT_FALSE(beds[0].role);
    EXPECT_EQ(carry(1, {0, 5}), nullptr) << "no bed there: he goes back";
    EXPECT_EQ(On(night, 1)->at, beds[1].at);

    EXPECT_EQ(carry(1, beds[2].at), nullptr);
    EXPECT_EQ(night.Heroes().size(), 2);
    EXPECT_EQ(beds[2].role->Item.Star, 2);
    EXPECT_EQ(carry(14, beds[2].at), nullptr) << "not equal";
    EXPECT_EQ(night.Heroes().size(), 2);

    const int coins = night.player.SilverCoin;
    night.TakeShovel();
    night.Carry(beds[2].at);
    EXPECT_EQ(night.LetGo(), nullptr);
    EXPECT_EQ(night.player.SilverCoin, coins + 12);
    EXPECT_EQ(night.Heroes().size(), 1);

    ChangeSilverCoin(night, 10000);
    while (!night.BuyHero()) {
    }
    for (int star = 1; star < 4; star++)
        for (const auto& from : beds)
            for (const auto& to : beds)
                if (from.role && from.role->Item.Star == star && night.Try(from, to) == DevilsBattle::Merges)
                    night.Move(from, to);
    const auto old = std::ranges::find_if(beds, [](auto& bed) { return bed.role && bed.role->Item.Star == 4; });
    ASSERT_NE(old, beds.end());
    EXPECT_STREQ(night.Dig(*old), "Active_Devil_06");
}

TEST_F(Night, SomebodySimpleTakesACardForThoseWhoAreThere) {
    constexpr int carrot = 506001, leek = 507001;
    Enlist({carrot, leek});
    DevilsBattle& night = Begin();
    ChangeSilverCoin(night, 10000);
    while (!night.BuyHero()) {
    }
    for (const auto& bed : night.Beds())
        if (bed.role->Hero->ID == leek) night.Dig(bed);
    ASSERT_FALSE(night.Heroes().empty());
    game.app.step(game.frame);
    // For two other families, for long heroes, and the leek's own
    const std::set<int> useless{1012, 1013, 1015, 50711, 50712, 50713};
    const auto isUseless = [&](const SelectableSkill& each) { return useless.contains(each.card->ID); };
    const auto choose = [](BaseBattle& night, std::vector<SelectableSkill> offer, int& card) -> eng::Task<> {
        card = (co_await SomebodySimple().ChooseCards(night, std::move(offer))).front();
    };
    int chosen = 0;
    for (int i = 0; i < 300; i++) {
        const auto offer = night.cards.CalSelectableSkills(night);
        int card = 0;
        game.app.tasks.start(choose(night, offer, card));
        EXPECT_EQ(useless.contains(card), std::ranges::all_of(offer, isUseless)) << card;
        chosen += std::ranges::any_of(offer, isUseless);
    }
    EXPECT_GT(chosen, 100);
}

TEST_F(Night, TheFallenPayAndBringTheNextWave) {
    Enlist({506001, 501001});
    const auto gives = [](int drop, int item) {
        const_cast<ZavUroz::DropCfg*>(Tessel::TableManager::Ins().Row<ZavUroz::DropCfg>(drop))
            ->FixDrop.push_back({item, 1});
    };
    gives(1101, 105101);  // a box in the pay of each half minute, and experience in the box
    gives(1200, ZavUroz::ItemId::Exp);
    ZavUroz::ActiveDevilManager::Ins().Data.GroupLevel = 3;
    DevilsBattle& night = Begin();
    const auto groups = MainGame::DataManager::GlobalCfgs(ZavUroz::GlobalConfig::DevilsMonsterPowerUp).FloatRows();
    EXPECT_EQ(night.GetBattlePowerUp().factors, groups.at(2));
    EXPECT_GT(night.fighters.Wall()->Value(AttrType::MaxHP), 1000) << "Bramble stands behind it";
    night.BuyHero();
    int told = -1;
    bool isHalfSaved = false;  // the phone may die here: points without their pay
    const auto heard =
        eng::ins<eng::Events>().on(ZavUroz::EventConfig::OnDevilsSettle, [&](const ZavUroz::OnDevilsDamage& it) {
            told = it.Damage;
            const auto stored = Tessel::LocalDataManager::Ins().StoredBlocks()["ActiveDevil_DB"];
            isHalfSaved = stored.find("\"Points\"") != stored.npos;
        });
    while (night.result.kills < 10) {
        for (Fighter* imp : night.fighters.All(Group::Monsters)) Set(night, *imp, AttrType::HP, 0);
        game.app.step(game.frame);
    }
    EXPECT_EQ(night.player.SilverCoin, 60 - 10 + 10 * 4);
    EXPECT_EQ(night.result.points, 10 * 10);
    for (int i = 0; i < 30; i++) game.app.step(game.frame);
    EXPECT_EQ(night.waves.CurrentWaveIndex, 1);
    EXPECT_EQ(night.player.Lv, 1) << "there is no experience";
    Set(night, *CreateMonster(night, 10004, {0, 5}, {}), AttrType::HP, 0);
    game.app.step(game.frame);
    EXPECT_TRUE(night.drops.All().empty()) << "large ones leave a coin only where it buys something";

    while (!night.IsLeft()) {
        night.fighters.Wall()->attributes.SetValue(AttrType::HP, 1000);  // it holds
        game.app.step(game.frame);
    }
    EXPECT_EQ(night.BattleState, EBattleState::Win);
    EXPECT_EQ(told, night.result.points);
    EXPECT_FALSE(isHalfSaved);
    EXPECT_FALSE(night.result.rewards.empty());
    EXPECT_FALSE(night.result.rewards.has(ZavUroz::ItemId::Exp)) << "not out of a box either";
}

TEST_F(Night, WhatHeroesLendEachOtherIsLentForOneWave) {
    Enlist({504001});
    DevilsBattle& night = Begin();
    night.BuyHero();
    std::vector<int> quicker;
    while (night.waves.CurrentWaveIndex < 4) {
        for (Fighter* imp : night.fighters.All(Group::Monsters)) Set(night, *imp, AttrType::HP, 0);
        const int wave = night.waves.CurrentWaveIndex;
        game.app.step(game.frame);
        if (night.waves.CurrentWaveIndex != wave) quicker.push_back(On(night, 0)->Value(AttrType::AtkSpeed));
    }
    EXPECT_EQ(quicker, (std::vector{600, 600, 600, 600}));
}

TEST_F(Night, PointsAreThoseOfTheEventWhoseNightItIs) {
    using namespace ZavUroz;
    int told = 0;
    const auto heard = eng::ins<eng::Events>().on(EventConfig::OnDevilsSettle, [&](const auto&) { told++; });
    for (const auto event : {EActivityType::ActiveMix, EActivityType::ActiveDevil}) {
        Enlist({506001});
        DevilsBattle& night = Begin(event);
        night.result.points = int(event);
        night.OnEnd(EBattleState::Win);
        game.Leave();
    }
    EXPECT_EQ(*ActiveMixManager::Ins().Data.MaxPoint, 1006);
    EXPECT_EQ(*ActiveDevilManager::Ins().Data.MaxPoint, 1005);
    EXPECT_EQ(told, 1) << "only the imps are a task of the season";
    for (int group = 1; group <= 4; group++) EXPECT_FALSE(ActiveMixManager::Ins().GetRewards(group).empty()) << group;
}
