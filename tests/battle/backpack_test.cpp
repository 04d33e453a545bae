#include "battle/grid/OtherPackers.h"
#include "battle/scene/BaseBattle.h"
#include "data/LocalDataManager.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/player/PlayerManager.h"
#include "TestFolder.h"

#include <gtest/gtest.h>

using namespace DAded;
using eng::Int2;
using Place = BagGrid::Place;
using Drop = BagGrid::Drop;
using Piece = BagGrid::Piece;

namespace {
constexpr int carrot = 506001, bramble = 501001, chilli = 502001, leek = 507001;

struct Packing : BaseBattle {
    using BaseBattle::BaseBattle;
    ZavUroz::IntRows types{{10, 70}, {2, 20}, {1, 10}}, stars{{1, 85}, {2, 15}};
    const ZavUroz::IntRows& GetHeroTypeWeigh() const override { return types; }
    const ZavUroz::IntRows& GetHeroStarWeight() const override { return stars; }
};

// A player with four heroes packs: a bed of 3 × 3 cells in a garden of 7 × 9, first cell {2, 3}.
struct Backpack : testing::Test {
    TestFolder folder;
    eng::App app{{.data = folder.path, .scene = ""}};
    std::optional<Packing> battle;
    std::map<int, int> uids;

    Backpack() {
        eng::make<Tessel::LocalDataManager>().SetEnabled(true);
        Tessel::SDK::Analytics::TASDK::Ins().Init();
        int location = 0;
        for (int id : {carrot, bramble, chilli, leek}) {
            const auto uid = ZavUroz::HeroSystemData::Ins().CreateHero(ZavUroz::HeroCid(id));
            ZavUroz::HeroSystemData::Ins().EditHero(uid)->DressedIndex = location++;
            uids[id] = int(uid);
        }
        Begin();
    }
    void Begin(int level = 1, int card = 0) {
        battle.emplace(BattleStruct{.BattleType = CombatType::Main, .BattleId = level},
                       BattleRules{.LevelType = "main", .Grid = ZavUroz::GlobalConfig::LevelGrid});
        battle->player.SilverCoin = 1000;
        battle->offers.Init(*battle);
        if (card) battle->cards.DoSkillList(*battle, card);
        battle->bag.StartBag(*battle, OpenBagMode::EnterBattle);
        for (Piece* piece : std::vector(Row())) battle->grid.Forget(*piece);
    }
    const std::vector<Piece*>& Row() const { return battle->grid.In(Place::Row); }
    Piece& Hero(int id, int star = 1, std::optional<Int2> at = {}) {
        const BagItem item{.Type = EBagItemType::Hero, .Id = uids.at(id), .Star = star, .IsBuy = at.has_value()};
        return battle->grid.Add(battle->offers.MakeRole(*battle, item), at ? Place::Grid : Place::Row,
                                at.value_or(Int2{}));
    }
    Piece& Special(int id, std::optional<Int2> at = {}) {
        const BagItem item = SpecialItem(*Tessel::TableManager::Ins().Row<ZavUroz::SpecialItemCfg>(id));
        return battle->grid.Add(battle->offers.MakeRole(*battle, item), at ? Place::Grid : Place::Row,
                                at.value_or(Int2{}));
    }
    // Nobody is in two places, and each cell knows who lies on it.
    void ExpectOrder() {
        std::map<const Piece*, int> places;
        for (const Place place : {Place::Apart, Place::Row, Place::Grid, Place::Storage, Place::Laid})
            for (const Piece* piece : battle->grid.In(place)) {
                EXPECT_EQ(piece->place, place);
                EXPECT_EQ(++places[piece], 1);
            }
        int covered = 0, cells = 0;
        for (int y = 0; y < 9; y++)
            for (int x = 0; x < 7; x++) covered += battle->grid.At({x, y}) != nullptr;
        for (const Place place : {Place::Grid, Place::Laid})
            for (const Piece* piece : battle->grid.In(place))
                for (const Int2 cell : piece->Shape()) {
                    EXPECT_EQ(battle->grid.At({piece->at.x + cell.x, piece->at.y + cell.y}), piece);
                    cells++;
                }
        EXPECT_EQ(covered, cells);
    }
};
}

TEST(BagGrid, OpenBedsLieInTheMiddleAndHolesStayHoles) {
    struct Case {
        Int2 size, open;
        ZavUroz::IntRows holes;
        Int2 first, last;  // of the open cells
        int count;
    };
    const Case cases[]{{{9, 11}, {2, 2}, {}, {3, 4}, {4, 5}, 4},
                       {{9, 11}, {4, 2}, {}, {2, 4}, {5, 5}, 8},
                       {{4, 4}, {7, 2}, {}, {0, 1}, {3, 2}, 8},
                       {{9, 11}, {2, 2}, {{3, 4}}, {4, 4}, {4, 5}, 3}};
    for (const auto& [size, open, holes, first, last, count] : cases) {
        SCOPED_TRACE(open.x);
        BagGrid grid;
        grid.Build(size, open, holes);
        const auto cells = grid.Opened();
        ASSERT_EQ(int(cells.size()), count);
        EXPECT_EQ(cells.front(), first);
        EXPECT_EQ(cells.back(), last);
        for (const auto& hole : holes) EXPECT_FALSE(grid.CellAt({hole[0], hole[1]}).exists);
    }
}

TEST_F(Backpack, ADropDoesWhatThePreviewSays) {
    // Who is dropped where, with somebody at {2, 3}: what comes of it, and what it costs.
    struct Case {
        const char* name;
        int hero, star, placed, placedStar;
        Place place;
        Int2 at;
        int what, coins;
    };
    const Case cases[]{
        {"a free cell", carrot, 1, bramble, 1, Place::Grid, {4, 5}, Drop::Placed, 10},
        {"an equal one", carrot, 1, carrot, 1, Place::Grid, {2, 3}, Drop::Mixed, 10},
        {"one of another star pushes out", carrot, 1, carrot, 2, Place::Grid, {2, 3}, Drop::Placed, 10},
        {"the best ones don't merge", carrot, 4, carrot, 4, Place::Grid, {2, 3}, Drop::Placed, 80},
        {"half of an equal one", leek, 1, leek, 1, Place::Grid, {3, 3}, Drop::Placed, 15},
        {"not wholly on the bed", leek, 1, bramble, 1, Place::Grid, {4, 4}, Drop::ToRow, 0},
        {"the basket", carrot, 1, bramble, 1, Place::Storage, {}, Drop::Stored, 10},
        {"back to the row", carrot, 1, bramble, 1, Place::Row, {}, Drop::ToRow, 0},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        Begin();
        Piece& placed = Hero(each.placed, each.placedStar, Int2{2, 3});
        Piece& piece = Hero(each.hero, each.star);
        const int coins = battle->player.SilverCoin;
        const Drop preview = battle->bag.Try(*battle, piece, each.place, each.at);
        EXPECT_EQ(piece.place, Place::Row);
        const Drop drop = battle->bag.LetGo(*battle, piece, each.place, each.at);
        EXPECT_EQ(drop.what, each.what);
        EXPECT_EQ(preview.what, each.what);
        EXPECT_EQ(preview.pushedOut, drop.pushedOut);
        EXPECT_EQ(coins - battle->player.SilverCoin, each.coins);
        EXPECT_EQ(placed.Item.Star, each.placedStar + (each.what == Drop::Mixed));
        ExpectOrder();
    }
}

TEST_F(Backpack, EqualHeroesThatCannotMergeGoBackWhereTheyCameFrom) {
    Hero(carrot, 4, Int2{2, 3});
    Piece& piece = Hero(carrot, 4, Int2{4, 5});
    const Drop drop = battle->bag.LetGo(*battle, piece, Place::Grid, {2, 3});
    EXPECT_EQ(drop.what, Drop::Back);
    EXPECT_STREQ(drop.tip, "Fight_Tips_01");
    EXPECT_EQ(piece.at, (Int2{4, 5}));
    ExpectOrder();
}

TEST_F(Backpack, TwoOffersThatMergeOnTheShelfCostBoth) {
    for (const int coins : {20, 19}) {
        Begin();
        battle->player.SilverCoin = coins;
        Piece &piece = Hero(carrot), &other = Hero(carrot);
        const bool canPay = coins == 20;
        const Drop drop = battle->bag.LetGo(*battle, piece, Place::Row, {}, &other);
        EXPECT_EQ(drop.what, canPay ? Drop::Mixed : Drop::ToRow);
        EXPECT_STREQ(drop.tip, canPay ? nullptr : "Tips_item_error_1");
        EXPECT_EQ(battle->player.SilverCoin, canPay ? 0 : coins);
        EXPECT_EQ(other.Item.IsBuy, canPay);
        ExpectOrder();
    }
}

TEST_F(Backpack, TheBasketHoldsOneWhoGrowsOrMakesRoom) {
    Piece &first = Hero(carrot), &equal = Hero(carrot), &other = Hero(chilli);
    const auto& basket = battle->grid.In(Place::Storage);
    EXPECT_EQ(battle->bag.LetGo(*battle, first, Place::Storage).what, Drop::Stored);
    EXPECT_EQ(battle->bag.LetGo(*battle, equal, Place::Storage).what, Drop::Mixed);
    EXPECT_EQ(basket, std::vector{&first});
    EXPECT_EQ(first.Item.Star, 2);
    EXPECT_EQ(battle->bag.LetGo(*battle, other, Place::Storage).what, Drop::Swapped);
    EXPECT_EQ(basket, std::vector{&other});
    EXPECT_EQ(Row(), std::vector{&first});
    EXPECT_TRUE(first.Item.IsBuy);
    ExpectOrder();
}

TEST_F(Backpack, FrozenHeroesDontMergeWhicheverOfTheTwoIsFrozen) {
    for (const Place place : {Place::Grid, Place::Storage})
        for (const bool isDropped : {false, true}) {
            Begin();
            Piece &there = Hero(carrot, 1, Int2{2, 3}), &piece = Hero(carrot);
            if (place == Place::Storage) battle->bag.LetGo(*battle, there, place);
            (isDropped ? piece : there).Item.FrozenRound = 2;
            const Drop drop = battle->bag.Try(*battle, piece, place, {2, 3});
            EXPECT_NE(drop.what, Drop::Mixed) << isDropped;
            EXPECT_STREQ(drop.tip, "Fight_Tips_02") << isDropped;
        }
}

TEST_F(Backpack, BedsOpenOneAfterTheOtherAndTheRestGoesBack) {
    // 202 is two cells high. The second touches only the first, the third nothing.
    Piece* beds[]{&Special(202), &Special(203), &Special(202)};
    EXPECT_EQ(battle->bag.LetGo(*battle, *beds[0], Place::Grid, {2, 5}).what, Drop::ToRow) << "open already";
    EXPECT_EQ(battle->bag.LetGo(*battle, *beds[0], Place::Grid, {2, 6}).what, Drop::Laid);
    EXPECT_EQ(battle->bag.LetGo(*battle, *beds[1], Place::Grid, {1, 8}).what, Drop::Laid);
    EXPECT_EQ(battle->bag.LetGo(*battle, *beds[2], Place::Grid, {6, 0}).what, Drop::Laid);
    EXPECT_FALSE(battle->grid.ShiftOpen({0, 1})) << "a laid bed is in the way";
    EXPECT_EQ(battle->grid.OpenLaid(), 2);
    EXPECT_EQ(Row(), std::vector{beds[2]});
    EXPECT_TRUE(beds[2]->Item.IsBuy);
    EXPECT_TRUE(battle->grid.CellAt({1, 8}).open);

    Piece& hero = Hero(carrot, 1, Int2{4, 3});
    EXPECT_TRUE(battle->grid.ShiftOpen({2, -3}));
    EXPECT_EQ(hero.at, (Int2{6, 0}));
    EXPECT_FALSE(battle->grid.ShiftOpen({1, 0}));
    ExpectOrder();
}

TEST_F(Backpack, PursesPayAndInterestComesFirst) {
    Special(101, Int2{2, 3});
    battle->player.SilverCoin = 120;
    battle->bag.StartBag(*battle, OpenBagMode::WaveEnd);
    EXPECT_EQ(battle->player.SilverCoin, 120 + 12);
    ASSERT_EQ(battle->bag.Works.size(), 1);
    EXPECT_EQ(battle->bag.Works[0].coins, 5);  // which still have to fly
    // What was bought and stays in the row is sold; offers are not.
    Piece& bought = Hero(carrot, 2, Int2{4, 4});
    battle->bag.LetGo(*battle, bought, Place::Row);
    battle->bag.EndBag(*battle);
    EXPECT_EQ(battle->player.SilverCoin, 137 + 10);
    EXPECT_TRUE(Row().empty());
}

TEST_F(Backpack, SlipsInTablesEndNoBattle) {
    folder.Write("hotfix/SpecialItem.csv", "ID^SynthesizeId^ItemSize^Type\n\n101^102^1^1;5\n");
    folder.Write("hotfix/FightGroup.csv", "ID^TeamUpTypeNum\n\n1001^-4;-3\n");
    battle.reset();
    eng::drop<Tessel::TableManager>();
    Begin();
    EXPECT_FALSE(Special(101).MixesWith(Special(101))) << "there is no better purse";
    const std::vector friends{*ZavUroz::HeroSystemData::Ins().GetHero(ZavUroz::HeroUid(uids[carrot]))};
    EXPECT_TRUE(GetTeammateBagItems(friends, 100).empty()) << "minus four heroes take part";
}

TEST_F(Backpack, NobodyIsHelpedAsLongAsHisPurseStillPays) {
    battle->bag.Refresh(*battle);  // for nothing
    Special(101, Int2{2, 3});
    battle->player.SilverCoin = 0;
    battle->bag.StartBag(*battle, OpenBagMode::WaveEnd);
    EXPECT_EQ(battle->bag.GetItemPrice(*battle), 3);
    battle->bag.Collect(*battle);
    battle->player.SilverCoin = 0;
    EXPECT_EQ(battle->bag.GetItemPrice(*battle), 0);
}

TEST_F(Backpack, SomebodySimpleBuysAndPlacesWhatHeCanPay) {
    Begin();
    battle->player.SilverCoin = 60;
    battle->bag.StartBag(*battle, OpenBagMode::EnterBattle);
    eng::Scope scope;
    scope.start(SomebodySimple().Backpack(*battle, OpenBagMode::EnterBattle));
    EXPECT_GE(battle->bag.GetInBagRoles(*battle).size(), 2);
    EXPECT_GE(battle->player.SilverCoin, 0);
    EXPECT_LT(battle->player.SilverCoin, 30);
    ExpectOrder();
}

TEST_F(Backpack, OffersComeInTheSharesOfTheWaveAndCellsAreNeverLate) {
    // Weights 70, 20, 10 and 85, 15: cells come more often than that, because they are promised.
    constexpr int rolls = 33'333;
    std::map<EBagItemType, int> kinds;
    std::map<int, int> stars;
    int without = 0, longest = 0, count = 0;
    for (int i = 0; i < rolls; i++) {
        bool hasCell = false;
        for (const BagItem& offer : battle->offers.CalRandoms(*battle)) {
            count++;
            kinds[offer.Type]++;
            if (offer.Type == EBagItemType::Hero) stars[offer.Star]++;
            hasCell = hasCell || offer.Type == EBagItemType::Cell;
        }
        without = hasCell ? 0 : without + 1;
        longest = std::max(longest, without);
    }
    EXPECT_EQ(count, 3 * rolls);
    EXPECT_LE(longest, 3);
    EXPECT_NEAR(double(kinds[EBagItemType::Hero]) / kinds[EBagItemType::Purse], 7, .3);
    EXPECT_NEAR(double(stars[1]) / stars[2], 85. / 15, .2);

    // Once all is open nobody needs a bed.
    for (int y = 0; y < 9; y++)
        for (int x = 0; x < 7; x++) battle->grid.Open({x, y});
    for (int i = 0; i < 1000; i++)
        for (const BagItem& offer : battle->offers.CalRandoms(*battle)) ASSERT_NE(offer.Type, EBagItemType::Cell);
}

TEST_F(Backpack, ALevelShowsItsNewHeroAndAFilmBringsAGoodOne) {
    // Level 5 shows the onion every second roll of its waves 2 to 4.
    const auto onion = ZavUroz::HeroSystemData::Ins().CreateHero(ZavUroz::HeroCid(503001));
    ZavUroz::HeroSystemData::Ins().EditHero(onion)->DressedIndex = 4;
    Begin(5);
    battle->types = {{1, 1}};
    const auto shows = [&] {
        return std::ranges::count(battle->offers.CalRandoms(*battle), int(onion), &BagItem::Id) > 0;
    };
    for (int i = 0; i < 4; i++) EXPECT_FALSE(shows()) << "wave 1";
    battle->waves.CurrentWaveIndex = 1;
    EXPECT_TRUE(shows());
    EXPECT_FALSE(shows());
    EXPECT_TRUE(shows());

    battle->types = {{10, 70}, {2, 20}, {1, 10}};
    battle->stars = {{1, 100}};
    const auto offers = battle->offers.CalRandoms(*battle, -1, true);
    EXPECT_EQ(offers.at(0).Type, EBagItemType::Hero);
    EXPECT_GE(offers.at(0).Star, 2);
    for (const BagItem& offer : offers) EXPECT_TRUE(offer.IsBuy);
}

TEST_F(Backpack, AFilmKeepsItsPromiseAmongTheFirstLessons) {
    eng::ins<ZavUroz::CommonConfig>().isGuide = true;
    Begin();
    const auto offers = battle->offers.CalRandoms(*battle, -1, true);
    EXPECT_GE(offers.at(0).Star, 2);
    for (const BagItem& offer : offers) EXPECT_TRUE(offer.IsBuy);
    EXPECT_EQ(battle->offers.CalRandoms(*battle).at(1).Id, uids[leek]) << "the second lesson comes all the same";
}

TEST_F(Backpack, AFilmThatComesInTheFightPaysForTheNextOffers) {
    battle->BattleState = EBattleState::Battle;
    EXPECT_TRUE(battle->bag.Refresh(*battle, true));
    EXPECT_TRUE(Row().empty());
    battle->BattleState = EBattleState::CombineHero;
    for (const bool isPaid : {true, false}) {
        battle->bag.StartBag(*battle, OpenBagMode::WaveEnd);
        EXPECT_EQ(std::ranges::all_of(Row(), [](const Piece* piece) { return piece->Item.IsBuy; }), isPaid);
    }
}

TEST_F(Backpack, TheBedThatALevelPromisesCostsNoFilm) {
    MainGame::PlayerManager::Ins().PlayerData.Lv = 30;
    ASSERT_TRUE(CheckCombatAd());
    Begin(4);  // every fourth roll
    battle->types = {{1, 1}};
    int beds = 0;
    for (int i = 0; i < 40; i++)
        for (const BagItem& offer : battle->offers.CalRandoms(*battle)) {
            beds += offer.Type == EBagItemType::Cell;
            EXPECT_FALSE(offer.IsAd);
        }
    EXPECT_EQ(beds, 10);
}

TEST_F(Backpack, EachThirdOverdueBedIsTheLargeOneForAFilm) {
    for (const bool hasFilms : {false, true}) {
        MainGame::PlayerManager::Ins().PlayerData.Lv = hasFilms ? 30 : 1;
        Begin();
        battle->types = {{2, 0}, {10, 1}};  // none comes by chance
        std::string beds;
        for (int i = 0; i < 25; i++)
            for (const BagItem& offer : battle->offers.CalRandoms(*battle))
                if (offer.Type == EBagItemType::Cell) beds += offer.IsAd ? 'F' : offer.Star > 1 ? 'L' : 's';
        EXPECT_EQ(beds, hasFilms ? "ssFssF" : "ssLssL");
    }
}

TEST_F(Backpack, WhereNothingOfAKindHasTheStarsOfTheWaveAPlaceStaysEmpty) {
    battle->types = {{1, 1}, {10, 1}};
    battle->stars = {{3, 1}};  // no purse has three
    std::size_t offers = 0;
    for (int i = 0; i < 10; i++) offers += battle->offers.CalRandoms(*battle).size();
    EXPECT_NEAR(double(offers), 15, 9);
}

// A purse that is sold in the end has paid for itself after two waves, and who lies on ice fights one or two waves
// later.
TEST_F(Backpack, NothingIsOfferedThatComesTooLate) {
    const auto wavesUntilUseful = [](const ZavUroz::Ints& type) {
        switch (EBagItemType(type.at(0))) {
        case EBagItemType::Cell:
        case EBagItemType::GemCell: return 0;
        case EBagItemType::Purse: return 2;
        case EBagItemType::FrozenPlant: return type.at(3);
        case EBagItemType::NutrientSolution:
        case EBagItemType::PlantNursery: return type.at(1);
        default: return 1;
        }
    };
    const auto& waves = Tessel::TableManager::Ins().Rows<ZavUroz::XWaveCfg>();
    for (const auto& wave : waves) {
        const auto last = std::ranges::count(waves, wave.WaveID, &ZavUroz::XWaveCfg::WaveID);
        for (const auto& item : Tessel::TableManager::Ins().Rows<ZavUroz::SpecialItemCfg>())
            for (const auto& kind : wave.HeroTypeWeigh)
                if (kind.at(0) == item.Type.at(0) && item.RandomWave <= wave.Layer)
                    EXPECT_LE(wave.Layer + wavesUntilUseful(item.Type), last) << "wave " << wave.ID << ": " << item.ID;
    }
}

TEST_F(Backpack, NewOffersAreFreeOnceThenDearerAndDearer) {
    std::vector<int> prices;
    for (int i = 0; i < 4; i++) {
        prices.push_back(battle->bag.GetItemPrice(*battle));
        EXPECT_TRUE(battle->bag.Refresh(*battle));
    }
    EXPECT_EQ(prices, (std::vector{0, 3, 5, 7}));
    battle->bag.StartBag(*battle, OpenBagMode::WaveEnd);
    EXPECT_EQ(battle->bag.GetItemPrice(*battle), 3);
    battle->player.SilverCoin = 2;
    Piece& last = Hero(carrot, 1, Int2{2, 3});
    EXPECT_FALSE(battle->bag.Refresh(*battle));
    // Who has nobody and can pay nobody gets help.
    battle->grid.Remove(last);
    while (battle->bag.Refresh(*battle)) {
    }
    const auto help = std::ranges::find_if(Row(), [](auto* piece) { return piece->Hero && piece->Item.IsBuy; });
    ASSERT_NE(help, Row().end());
    battle->bag.Sell(*battle, **help);
    EXPECT_EQ(battle->player.SilverCoin, 2) << "nobody gets rich by it";
    EXPECT_TRUE(battle->bag.Refresh(*battle));
    // One film a wave, three a battle
    EXPECT_TRUE(battle->bag.Refresh(*battle, true));
    EXPECT_FALSE(battle->bag.Refresh(*battle, true));
}

TEST_F(Backpack, CardsOfTheDayChangeHowHePacks) {
    const auto packs = [&](int card) {
        Begin();
        battle->cards.DoSkillList(*battle, card);
        battle->bag.StartBag(*battle, OpenBagMode::EnterBattle);
    };
    packs(400110);
    EXPECT_EQ(Row().size(), 4u);
    packs(400112);
    for (int i = 0; i < 3; i++) {
        EXPECT_EQ(battle->bag.GetItemPrice(*battle), 0);
        battle->bag.Refresh(*battle);
    }
    EXPECT_GT(battle->bag.GetItemPrice(*battle), 0);
    packs(400113);
    ASSERT_EQ(battle->grid.In(Place::Grid).size(), 1u);
    EXPECT_EQ(battle->grid.In(Place::Grid)[0]->Item.Type, EBagItemType::Purse);

    const auto open = [&] { return battle->grid.Opened().size(); };
    packs(400109);
    const auto before = open();
    battle->bag.StartBag(*battle, OpenBagMode::WaveEnd);
    EXPECT_EQ(open(), before + 1);
    packs(400212);
    for (int i = 0; i < 30; i++) {
        battle->bag.Refresh(*battle);
        for (const auto* piece : Row()) EXPECT_FALSE(piece->IsCell());
    }

    Begin(1, 400115);
    EXPECT_EQ(open(), 7 * 9);
    packs(400116);
    for (const std::size_t offers : {4, 4, 4, 3}) {
        EXPECT_EQ(Row().size(), offers);
        battle->bag.Refresh(*battle);
    }
    packs(400117);
    EXPECT_EQ(battle->bag.BuyNeedPrice(Hero(carrot)), 9);
    battle->bag.Refresh(*battle);
    EXPECT_EQ(battle->bag.GetItemPrice(*battle), 2);
    packs(400118);
    int best = 0;
    for (int i = 0; i < 300; i++)
        for (const BagItem& offer : battle->offers.CalRandoms(*battle)) best += offer.Star == 4;
    EXPECT_GT(best, 0);
}

TEST_F(Backpack, FrozenHeroesThawSolutionsFeedAndMimicsBecomeTheirNeighbour) {
    const auto kind = [](int id, int size, ZavUroz::Ints type) {
        ZavUroz::SpecialItemCfg row;
        row.ID = id;
        row.ItemSize = size;
        row.Type = std::move(type);
        return row;
    };
    const auto solution = kind(901, 1, {4, 2, 1, 1}), mimic = kind(902, 1, {7, 1});
    const auto place = [&](const ZavUroz::SpecialItemCfg& row, Int2 at) -> Piece& {
        return battle->grid.Add(
            {.Item = {.Type = EBagItemType(row.Type[0]), .Id = row.ID, .IsBuy = true}, .SpecialItemCfg = &row},
            Place::Grid, at);
    };
    Piece& frozen = Hero(chilli, 1, Int2{2, 3});
    frozen.Item.FrozenRound = 2;
    Piece& eater = Hero(carrot, 1, Int2{3, 3});
    Piece& drink = place(solution, {4, 3});
    EXPECT_EQ(battle->bag.GetInBagRoles(*battle).size(), 1);

    battle->bag.StartBag(*battle, OpenBagMode::WaveEnd);
    EXPECT_EQ(frozen.Item.FrozenRound, 1);
    EXPECT_EQ(battle->bag.Counted, std::vector<const Piece*>{&frozen}) << "the bottle counts whom it feeds";
    EXPECT_EQ(eater.Item.Star, 1);
    battle->bag.StartBag(*battle, OpenBagMode::Revive);
    EXPECT_EQ(frozen.Item.FrozenRound, 1) << "the same wave again";
    battle->bag.StartBag(*battle, OpenBagMode::WaveEnd);
    EXPECT_EQ(battle->bag.GetInBagRoles(*battle).size(), 2);
    EXPECT_EQ(eater.Item.Star, 2);
    EXPECT_EQ(drink.place, Place::Apart) << "it was good for one hero";

    Piece& copier = place(mimic, {3, 4});
    battle->bag.StartBag(*battle, OpenBagMode::WaveEnd);
    EXPECT_EQ(copier.place, Place::Apart);
    ASSERT_TRUE(battle->grid.At({3, 4}));
    EXPECT_EQ(battle->grid.At({3, 4})->Item.Id, uids[carrot]);
    EXPECT_EQ(battle->grid.At({3, 4})->Item.Star, 2);
    EXPECT_TRUE(battle->bag.OneKeyMix(*battle));
    EXPECT_EQ(eater.Item.Star, 3);
    EXPECT_FALSE(battle->bag.OneKeyMix(*battle));

    auto bed = kind(903, 2, {2});
    bed.SynthesizeId = 204;
    for (int i = 0; i < 2; i++)
        battle->grid.Add({.Item = {.Type = EBagItemType::Cell, .Id = bed.ID, .IsBuy = true}, .SpecialItemCfg = &bed});
    EXPECT_TRUE(battle->bag.OneKeyMix(*battle));
    EXPECT_EQ(Row().back()->Item.Id, 204);
    ExpectOrder();
}

TEST_F(Backpack, WhoHasThawedCostsInTheEndWhatAllOthersDo) {
    const auto* ice = Tessel::TableManager::Ins().Row<ZavUroz::SpecialItemCfg>(301);
    BagItem item{.Type = EBagItemType::Hero, .Id = uids[carrot], .Star = 2, .FrozenRound = 1, .SpecialItemId = ice->ID};
    const auto worth = [&] { return battle->bag.SellPrice(battle->offers.MakeRole(*battle, item)); };
    EXPECT_EQ(worth(), ice->RecoveryPrice);
    item.FrozenRound = 0;
    EXPECT_EQ(worth(), 10);
}

TEST_F(Backpack, ADiscountHoldsForWhoComesOrGrowsLater) {
    Piece& first = Hero(carrot, 2, Int2{2, 3});
    battle->cards.DoSkillList(*battle, 400117);
    EXPECT_EQ(battle->bag.SellPrice(first), 10);
    Piece& second = Hero(carrot, 2);
    EXPECT_EQ(battle->bag.SellPrice(second), 9);
    battle->bag.LetGo(*battle, second, Place::Grid, {2, 3});
    EXPECT_EQ(battle->bag.SellPrice(first), 18);
}

TEST_F(Backpack, AnOrchidCopiesWhoHasNotDrunkYet) {
    Special(401, Int2{2, 3});
    const Piece& hero = Hero(carrot, 1, Int2{3, 3});
    Special(701, Int2{4, 3});
    battle->bag.StartBag(*battle, OpenBagMode::WaveEnd);
    EXPECT_EQ(hero.Item.Star, 2);
    ASSERT_TRUE(battle->grid.At({4, 3}));
    EXPECT_EQ(battle->grid.At({4, 3})->Item.Star, 1);
}

TEST_F(Backpack, NoBottleIsOpenedForWhoIsFullGrownWithAnother) {
    const Piece &first = Special(401, Int2{2, 3}), &second = Special(401, Int2{4, 3});
    const Piece& hero = Hero(carrot, 3, Int2{3, 3});
    const int uses = first.uses + second.uses;
    battle->bag.StartBag(*battle, OpenBagMode::WaveEnd);
    EXPECT_EQ(hero.Item.Star, 4);
    EXPECT_EQ(std::ranges::count_if(battle->bag.Works, &BagManager::Work::Feeds), 1);
    EXPECT_EQ(first.uses + second.uses, uses - 1);
}

TEST_F(Backpack, AFriendSpendsHisCoinsAndMergesWhatHeCan) {
    const auto& roster = ZavUroz::HeroSystemData::Ins();
    std::vector<ZavUroz::HeroData> heroes;
    for (const auto& [id, uid] : uids) heroes.push_back(*roster.GetHero(ZavUroz::HeroUid(uid)));
    int copies = 0;
    std::map<int, int> worth, withCards;  // by hero
    for (const TeammateHero& each : GetTeammateBagItems(heroes, 3 + 5 + 7 + 8)) {
        copies += each.count << (each.star - 1);
        EXPECT_TRUE(each.star == 4 || each.count == 1) << "two of them would have merged";
        const auto* prices =
            Tessel::TableManager::Ins().Row<ZavUroz::HeroFightCfg>(each.hero.Config()->HeroFightStarID);
        worth[int(each.hero.Cid)] += prices->BuyPrice[0] * (each.count << (each.star - 1));
        if (each.bringsCards) withCards[int(each.hero.Cid)]++;
    }
    EXPECT_EQ(copies, 9) << "three rolls; the fourth is too dear";
    EXPECT_EQ(withCards.size(), 2);
    for (const auto& [hero, price] : worth)
        for (const auto& [best, entries] : withCards)
            EXPECT_TRUE(price <= worth[best] || withCards.contains(hero)) << "the best bring their cards along";
}

TEST_F(Backpack, CardsThatAreTakenSayWhoHelpsWhom) {
    constexpr int card = 50112, brambles = 501, chillies = 502;  // brambles help the family of chillies around them
    ZavUroz::HeroData grown;
    grown.Cid = ZavUroz::HeroCid(501003);
    battle->cards.AddPoolByHeroData(grown);
    const auto helps = [&](int helper, int hero, bool inLine = false) {
        return battle->cards.HelpsNearby(helper, *Tessel::TableManager::Ins().Row<ZavUroz::HeroCfg>(hero), inLine);
    };
    EXPECT_FALSE(helps(brambles, chilli)) << "nobody has taken it yet";
    battle->cards.SelectSkillList(*battle, card);
    EXPECT_TRUE(helps(brambles, chilli));
    EXPECT_FALSE(helps(brambles, chilli, true)) << "only around them";
    EXPECT_FALSE(helps(brambles, carrot)) << "another family";
    EXPECT_FALSE(helps(chillies, chilli));
}
