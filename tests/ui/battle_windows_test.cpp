#include "battle/BattleGame.h"
#include "battle/modes/Skirmish.h"
#include "data/TableManager.h"
#include "engine/device/input.h"
#include "engine/play/test.h"
#include "framework/UIManager.h"
#include "meta/common/Displays.h"
#include "meta/settings/LanguageManager.h"
#include "TestFolder.h"
#include "ui/battle/BagWindow.h"
#include "ui/battle/BondBar.h"
#include "ui/battle/BondsSkillPopWindow.h"
#include "ui/battle/Prize.h"
#include "ui/battle/SkillSelectionPWindow.h"
#include "ui/battle/SkillSelectionWindow.h"
#include "ui/battle/XMainWindow.h"
#include "ui/battle/XPictorialBookWindow.h"
#include "ui/battle/XReliveWindow.h"
#include "ui/campaign/MainLevelWindow.h"
#include "ui/campaign/SettlementWindow.h"
#include "ui/common/GuideWindow.h"

using namespace DAded;
using Tessel::UIManager, ZavUroz::SimDataManager;
namespace ItemId = ZavUroz::ItemId;

namespace {
constexpr int untilShown = 20;  // frames, until all cards have turned over

// A battle that plays itself but for the questions that windows answer.
struct WatchedBattle {
    TestFolder folder;
    BattleGame game{folder.path};
    BaseBattle& battle{game.Load()};

    void Begin() {
        battle.Begin();
        ASSERT_TRUE(game.app.stepUntil([this] { return battle.InBattle(); }));
    }
    template <class P> P& Await() {
        const auto isOpen = [] {
            auto* window = UIManager::Ins().GetWindow<P>();
            return window && window->IsLoadDone();
        };
        if (!game.app.stepUntil(isOpen)) throw std::logic_error("the window does not open");
        return *UIManager::Ins().GetWindow<P>();
    }
    template <class P> bool IsGone() {
        return game.app.stepUntil([] { return !UIManager::Ins().GetWindow<P>(); });
    }
    void Steps(int count) {
        for (int i = 0; i < count; i++) game.app.step(BattleGame::frame);
    }
};

int Count(const eng::OrderedMap<int, int>& taken) {
    int all = 0;
    for (const auto& [card, count] : taken) all += count;
    return all;
}

eng::ui::Node& Part(Tessel::IUIPresenter& window, std::string_view path) { return window.View().content->get(path); }
}

struct OpenBackpack : WatchedBattle {
    const BagField* field{};

    OpenBackpack() {
        BattlePrompts::Ins().Backpack = PackBackpack;
        battle.Begin();
        field = &Await<BagPresenter>().Field();
        Steps(untilShown);
    }
    void Touch(eng::Input::Finger what, int finger, eng::Vec2 at) {
        eng::ins<eng::Input>().finger(what, finger, eng::ins<eng::ui::Ui>().root().toScreen(at));
        Steps(4);
    }
    // The lesson that begins now for somebody who knows these steps; 0: none
    int LessonFor(std::vector<int> known) {
        auto& guide = MainGame::GuideManager::Ins();
        guide.Screen = std::make_unique<ZavUroz::GuideWindows>();
        MainGame::PlayerManager::Ins().PlayerData.ConditionGuideIds = std::move(known);
        eng::ins<ZavUroz::CommonConfig>().isGuide = true;
        Steps(100);
        return guide.Shown();
    }
};

TEST(Backpack, KnowsTheNamesOfTheTutorial) {
    OpenBackpack pack;
    auto& window = pack.Await<BagPresenter>();
    for (const char* part : {"GetGuideItemRefreshBtn", "GetGuideStartBtn", "GetGuideSureBtn"})
        EXPECT_TRUE(window.FindPart(part)) << part;
    EXPECT_EQ(pack.battle.bag.GetItemPrice(pack.battle), 0);
    EXPECT_TRUE(window.Perform("OnGuideItemBtnClick"));
    pack.Steps(untilShown);
    EXPECT_GT(pack.battle.bag.GetItemPrice(pack.battle), 0);
    EXPECT_TRUE(window.Perform("OnGuideSureClick"));
    EXPECT_TRUE(window.Perform("OnGuideStartClick"));
    pack.Steps(untilShown);
    EXPECT_TRUE(window.IsLoadDone()) << "nobody is planted yet";
}

TEST(Backpack, StaysInSightUntilItsHeroesStandBehindTheWall) {
    OpenBackpack pack;
    auto& grid = pack.battle.grid;
    const auto* offer = grid.In(BagGrid::Place::Row).front();
    grid.Add(*offer, BagGrid::Place::Grid, *grid.RoomFor(*offer));
    eng::ins<eng::Scene>().create("camera").add<eng::Camera>();
    pack.Steps(untilShown);
    auto& window = pack.Await<BagPresenter>();
    ASSERT_TRUE(window.Perform("OnGuideStartClick"));
    for (int frame = 0; !pack.battle.fighters.Hero(); frame++, pack.Steps(1)) {
        ASSERT_TRUE(window.View().parent() && window.View().content->visible) << frame;
        ASSERT_LT(frame, 100);
    }
}

TEST(Backpack, ASecondFingerLetsFallWhatIsCarried) {
    OpenBackpack pack;
    const auto* offer = pack.battle.grid.In(BagGrid::Place::Row).front();
    using enum eng::Input::Finger;
    pack.Touch(Down, 1, *pack.field->PlaceOf(*offer));
    pack.Touch(Move, 1, *pack.field->RoomFor(*offer));
    ASSERT_EQ(pack.field->Held(), offer);
    pack.Touch(Down, 2, {20, 20});
    EXPECT_FALSE(pack.field->Held());
    EXPECT_EQ(offer->place, BagGrid::Place::Grid);
}

TEST(Backpack, AHeroIsTakenWhereverHeOrHisPriceIsSeen) {
    OpenBackpack pack;
    auto& grid = pack.battle.grid;
    const BagItem item{.Type = EBagItemType::Hero, .Id = 504001, .IsBuy = true};
    auto& tulip = grid.Add(pack.battle.offers.MakeRole(pack.battle, item));
    grid.Do({.what = BagGrid::Drop::Placed, .piece = &tulip, .at = *grid.RoomFor(tulip)});
    pack.Steps(60);
    const struct {
        const BagGrid::Piece* who;
        eng::Vec2 fromMiddle;
    } places[]{{&tulip, {-15, 20}}, {&tulip, {15, -20}}, {grid.In(BagGrid::Place::Row).front(), {0, 164}}};
    using enum eng::Input::Finger;
    for (auto& [who, fromMiddle] : places) {
        const eng::Vec2 at = *pack.field->PlaceOf(*who) + fromMiddle;
        pack.Touch(Down, 1, at);
        pack.Touch(Move, 1, at - eng::Vec2{0, 60});
        EXPECT_EQ(pack.field->Held(), who) << fromMiddle.x << ' ' << fromMiddle.y;
        for (const auto what : {Move, Up}) pack.Touch(what, 1, at);
        pack.Steps(60);
    }
}

TEST(Backpack, AnEqualOneBesideTheCellTakesNobodyAway) {
    OpenBackpack pack;
    auto& grid = pack.battle.grid;
    const auto* offer = grid.In(BagGrid::Place::Row).front();
    const auto& equal = grid.Add(*offer, BagGrid::Place::Grid, *grid.RoomFor(*offer));
    pack.Steps(untilShown);
    const eng::Vec2 free = *pack.field->RoomFor(*offer), taken = *pack.field->PlaceOf(equal);
    const float lead = (free - taken).length() * .45f;  // he is carried above the finger
    const eng::Vec2 between = free + (taken - free) * .4f + eng::Vec2{0, lead};
    using enum eng::Input::Finger;
    pack.Touch(Down, 1, *pack.field->PlaceOf(*offer));
    pack.Touch(Move, 1, between);
    pack.Touch(Up, 1, between);
    EXPECT_EQ(offer->place, BagGrid::Place::Grid);
    EXPECT_EQ(equal.Item.Star, 1);
}

TEST(Backpack, WhoTapsABedSeesWhereItCanLie) {
    OpenBackpack pack;
    const BagItem item = SpecialItem(*Tessel::TableManager::Ins().Row<ZavUroz::SpecialItemCfg>(202));
    const auto& bed = pack.battle.grid.Add(pack.battle.offers.MakeRole(pack.battle, item));
    pack.Steps(untilShown);
    using enum eng::Input::Finger;
    for (const auto what : {Down, Up}) pack.Touch(what, 1, *pack.field->PlaceOf(bed));
    EXPECT_TRUE(pack.field->IsLaying());
}

TEST(Backpack, WhoFoughtBeforeThereWereLessonsCanCarryHisBeds) {
    OpenBackpack pack;
    eng::ins<ZavUroz::CommonConfig>().isGuide = true;
    EXPECT_FALSE(pack.field->MayMoveBeds());
    MainGame::PlayerManager::Ins().PlayerData.ChallengeTimes = 1;
    EXPECT_TRUE(pack.field->MayMoveBeds());
}

// While beds are laid, nothing else can be lifted, and a lesson darkens the button that ends it.
TEST(Backpack, NoBedIsLaidWhileALessonAsksForThePurse) {
    OpenBackpack pack;
    const auto offer = [&pack](int special) -> const BagGrid::Piece& {
        const BagItem item = SpecialItem(*Tessel::TableManager::Ins().Row<ZavUroz::SpecialItemCfg>(special));
        return pack.battle.grid.Add(pack.battle.offers.MakeRole(pack.battle, item));
    };
    const auto& bed = offer(202);
    offer(101);
    auto& guide = MainGame::GuideManager::Ins();
    guide.Screen = std::make_unique<ZavUroz::GuideWindows>();
    MainGame::PlayerManager::Ins().PlayerData.ConditionGuideIds = {104, 109, 112};
    pack.Steps(untilShown);
    const auto tapBed = [&] {
        using enum eng::Input::Finger;
        for (const auto what : {Down, Up}) pack.Touch(what, 1, *pack.field->PlaceOf(bed));
    };
    eng::ins<ZavUroz::CommonConfig>().isGuide = true;
    tapBed();
    ASSERT_TRUE(pack.field->IsLaying()) << "he was quicker than the lesson";
    pack.Steps(100);
    EXPECT_EQ(guide.Shown(), 0);
    pack.Await<BagPresenter>().Perform("OnGuideSureClick");
    pack.Steps(100);
    EXPECT_EQ(guide.Shown(), 116);
    tapBed();
    EXPECT_FALSE(pack.field->IsLaying());
}

TEST(Backpack, NobodyIsToldToPlantAPurseWhereThereIsNoRoom) {
    OpenBackpack pack;
    auto& grid = pack.battle.grid;
    const BagItem item = SpecialItem(*Tessel::TableManager::Ins().Row<ZavUroz::SpecialItemCfg>(101));
    const auto& offer = grid.Add(pack.battle.offers.MakeRole(pack.battle, item));
    BagGrid::Piece* last{};
    while (const auto room = grid.RoomFor(offer)) last = &grid.Add(offer, BagGrid::Place::Grid, *room);
    EXPECT_EQ(pack.LessonFor({104, 105, 109, 112}), 0);
    pack.battle.bag.Sell(pack.battle, *last);
    EXPECT_EQ(pack.LessonFor({104, 105, 109, 112}), 116);
}

TEST(Backpack, NobodyIsToldToSellWhoHasNoHeroInHisBeds) {
    OpenBackpack pack;
    auto& grid = pack.battle.grid;
    const auto* offer = grid.In(BagGrid::Place::Row).front();
    pack.battle.waves.CurrentWaveIndex = 3;
    EXPECT_EQ(pack.LessonFor({104, 105, 109, 112, 114, 116}), 0);
    grid.Add(*offer, BagGrid::Place::Grid, *grid.RoomFor(*offer));
    EXPECT_EQ(pack.LessonFor({104, 105, 109, 112, 114, 116}), 115);
}

TEST(Backpack, OffersMakeRoomForWhoFallsBetweenThem) {
    OpenBackpack pack;
    const auto offers = pack.battle.grid.In(BagGrid::Place::Row);
    ASSERT_EQ(offers.size(), 3u);
    const auto place = [&](std::size_t offer) { return *pack.field->PlaceOf(*offers[offer]); };
    const auto gap = [&] { return place(2).x - place(1).x; };
    const float ofThree = gap();
    using enum eng::Input::Finger;
    pack.Touch(Down, 1, place(0));
    pack.Touch(Move, 1, *pack.field->RoomFor(*offers[0]));
    pack.Steps(60);
    EXPECT_GT(gap(), ofThree + 50) << "two of them have more room than three";
    const eng::Vec2 between = (place(1) + place(2)) * .5f;
    for (const auto what : {Move, Up}) pack.Touch(what, 1, between);
    pack.Steps(60);
    EXPECT_LT(place(1).x, place(0).x);
    EXPECT_LT(place(0).x, place(2).x);
    EXPECT_NEAR(place(2).x - place(0).x, ofThree, 1);
}

TEST(Backpack, WhoIsPushedOutLandsAmongTheCardsBelowHim) {
    OpenBackpack pack;
    auto& grid = pack.battle.grid;
    const auto offers = grid.In(BagGrid::Place::Row);
    ASSERT_EQ(offers.size(), 3u);
    const eng::Vec2 corner = *pack.field->RoomFor(*offers[2]);  // the left one of three beds
    RoleEntity grown = *offers[2];
    grown.Item.Star = 2;
    auto& other = grid.Add(grown, BagGrid::Place::Grid, *grid.RoomFor(*offers[2]));
    pack.Steps(untilShown);
    const eng::Vec2 below = corner + eng::Vec2{0, 60};  // he is carried above the finger
    using enum eng::Input::Finger;
    pack.Touch(Down, 1, *pack.field->PlaceOf(*offers[2]));
    for (const auto what : {Move, Up}) pack.Touch(what, 1, below);
    EXPECT_EQ(grid.In(BagGrid::Place::Row), (std::vector{offers[0], &other, offers[1]}));
}

struct OwedCards : WatchedBattle {
    explicit OwedCards(int count = 1) {
        BattlePrompts::Ins().ChooseCards = SkillSelectionPresenter::ChooseCards;
        Begin();
        battle.cards.owed = count;
    }
};

TEST(CardChoice, EachLevelGivesOneCardAndTheBattleWaits) {
    OwedCards watched{2};
    auto& window = watched.Await<SkillSelectionPresenter>();
    const auto stood = watched.battle.now;
    auto& cards = window.View().content->get<eng::ui::List>("list_skill");
    ASSERT_EQ(cards.itemCount(), 3);
    EXPECT_FALSE(window.View().content->get("medal/text_level").shown()) << "these were given without a level";

    watched.Steps(untilShown);
    auto* first = cards.item(0);
    first->fireClick();
    first->fireClick();  // a double tap
    watched.Steps(untilShown);
    EXPECT_EQ(Count(watched.battle.cards.Taken()), 1);
    EXPECT_EQ(UIManager::Ins().GetWindow<SkillSelectionPresenter>(), &window) << "one more choice is owed";
    EXPECT_EQ(watched.battle.now, stood);

    cards.item(1)->fireClick();
    ASSERT_TRUE(watched.IsGone<SkillSelectionPresenter>());
    EXPECT_EQ(Count(watched.battle.cards.Taken()), 2);
    watched.Steps(10);
    EXPECT_GT(watched.battle.now, stood);
}

TEST(CardChoice, OtherCardsComeAtTheFirstTouchButNotRightAfterAChoice) {
    OwedCards watched{2};
    auto& window = watched.Await<SkillSelectionPresenter>();
    auto& refresh = Part(window, "ways/btn_refresh");
    refresh.fireClick();
    EXPECT_FALSE(refresh.shown());

    watched.Steps(untilShown);
    window.View().content->get<eng::ui::List>("list_skill").item(0)->fireClick();
    watched.Steps(2);
    ASSERT_TRUE(refresh.shown());
    refresh.fireClick();
    EXPECT_TRUE(refresh.shown());
    watched.Steps(untilShown);
    refresh.fireClick();
    EXPECT_FALSE(refresh.shown());
}

TEST(CardChoice, ThreeAtOnceAreMarkedFirst) {
    OwedCards watched;
    constexpr int bookworms = 400119;  // a card of the day
    watched.battle.cards.DoSkillList(watched.battle, bookworms);
    auto& cards = watched.Await<SkillSelectionPresenter>().View().content->get<eng::ui::List>("list_skill");
    watched.Steps(untilShown);
    for (int place : {0, 1, 1, 2}) cards.item(place)->fireClick();
    watched.Steps(3);
    EXPECT_EQ(Count(watched.battle.cards.Taken()), 0) << "the second one was taken back";
    cards.item(1)->fireClick();
    ASSERT_TRUE(watched.IsGone<SkillSelectionPresenter>());
    EXPECT_EQ(Count(watched.battle.cards.Taken()), 3);
}

TEST(CardChoice, ForTwoPlayersIsOfTwoAndTheNextCardsComeWhenTheLastHaveLeft) {
    WatchedBattle watched;
    BattlePrompts::Ins().ChooseCards = XSkillSelectionPPresenter::ChooseCards;
    watched.battle.cards.kind = SkillSelectionManager::Offer::TwoPlayers;
    watched.Begin();
    watched.battle.cards.owed = 2;
    auto& cards = watched.Await<XSkillSelectionPPresenter>().View().content->get<eng::ui::List>("list_skill");
    for (const int taken : {2, 4}) {
        watched.Steps(untilShown);
        EXPECT_LT(cards.x, 100) << "they have come in";
        for (const int place : {0, 1, 2, 3}) cards.item(place)->fireClick();  // two more while they leave
        watched.Steps(1);
        EXPECT_EQ(Count(watched.battle.cards.Taken()), taken);
    }
    EXPECT_TRUE(watched.IsGone<XSkillSelectionPPresenter>());
}

TEST(CardChoice, ACardHasTheFaceThatItsRowNames) {
    OwedCards watched;
    auto& item = *watched.Await<SkillSelectionPresenter>().View().content->get<eng::ui::List>("list_skill").item(0);
    for (const auto& [face, page] : {std::pair{"skill_bg_04", 3}, {"skill_bg_02", 1}, {"", 1}}) {
        ZavUroz::SkillListCfg card;
        card.SkillStar = {"1", "3", "star_yellow", face};
        FillCard(item, {&card});
        EXPECT_EQ(item.pages("quality").page(), page) << face;
    }
}

TEST(Hud, ShowsTheWallsShieldAndOnlyBondsThatStillStand) {
    TestFolder folder;
    BattleGame game{folder.path};
    eng::ins<Skirmish>().order = {"10001x1", "506001:1", "506001:1", "506001:1"};
    BaseBattle& battle = game.Load(CombatType::Main, Skirmish::level);
    auto* window = UIManager::Ins().ShowWindow<XMainPresenter>();
    battle.Begin();
    ASSERT_TRUE(game.app.stepUntil([&] { return battle.InBattle() && window->IsLoadDone(); }));
    auto& hud = *window->View().content;
    const auto steps = [&] {
        for (int i = 0; i < 3; i++) game.app.step(BattleGame::frame);
    };
    Set(battle, *battle.fighters.Wall(), AttrType::ShieldHP, 300);
    steps();
    EXPECT_EQ(hud.get<eng::ui::Text>("wallBar/armorText").text, "300");
    EXPECT_TRUE(hud.get("wallBar/armorText").visible);
    auto& list = hud.get<eng::ui::List>("bonds_list");
    EXPECT_EQ(list.itemCount(), 1);

    battle.bonds[int(ECamp::Opponent)] = battle.bonds[int(ECamp::Player)];
    const BondsSkill& bond = battle.bonds[int(ECamp::Opponent)][0];
    battle.fighters.Get(bond.by)->attributes.SetValue(AttrType::AtkSpeed, 10000);
    BondBar{ECamp::Opponent}.Show(battle, list);
    const double left = eng::parseReal(list.item(0)->get<eng::ui::Text>("cooling/title").text, 0) * 1000;
    EXPECT_NEAR(left, bond.since + bond.skill->SkillCD / 2 - battle.now, 100) << "a rival twice as quick needs half";

    BondsSkillPopPresenter::ShowBondsSkillPop(1001, {540, 1200});
    steps();
    EXPECT_TRUE(UIManager::Ins().IsOnlyXMainView()) << "who has looked at a bond can't change the speed any more";

    for (Fighter* each : battle.fighters.All(Group::Heroes)) battle.fighters.Release(*each);
    steps();
    EXPECT_EQ(hud.get<eng::ui::List>("bonds_list").itemCount(), 0);
}

TEST(CardChoice, TheGardenerChoosesWhereTheBattleCannotWait) {
    OwedCards watched;
    watched.battle.BattleData.BattleType = CombatType::PastWars;
    watched.Await<SkillSelectionPresenter>();
    watched.Steps(int(14 / BattleGame::frame));
    EXPECT_EQ(Count(watched.battle.cards.Taken()), 0);
    ASSERT_TRUE(watched.IsGone<SkillSelectionPresenter>());
    EXPECT_EQ(Count(watched.battle.cards.Taken()), 1);
}

TEST(Relive, CostsOnceAndOnlyWhoCanPay) {
    WatchedBattle watched;
    BattlePrompts::Ins().Relive = XRelivePresenter::Ask;
    watched.Begin();
    auto& ledger = SimDataManager::Ins();
    ledger.Spend(ItemId::Diamond, ledger.GetResItemNum(ItemId::Diamond) - 19, "test");
    Fighter& wall = *watched.battle.fighters.Wall();
    Set(watched.battle, wall, AttrType::HP, 0);

    auto& window = watched.Await<XRelivePresenter>();
    auto& pay = Part(window, "ActMain/ways/btn_diamond");
    pay.fireClick();
    watched.Steps(3);
    EXPECT_EQ(UIManager::Ins().GetWindow<XRelivePresenter>(), &window);
    EXPECT_EQ(ledger.GetResItemNum(ItemId::Diamond), 19);

    ledger.Add(ItemId::Diamond, 51, {"test"});
    pay.fireClick();
    pay.fireClick();
    ASSERT_TRUE(watched.IsGone<XRelivePresenter>());
    EXPECT_EQ(ledger.GetResItemNum(ItemId::Diamond), 50);
    watched.Steps(3);
    EXPECT_FALSE(watched.battle.IsFinished());
    EXPECT_EQ(wall.Value(AttrType::HP), wall.Value(AttrType::MaxHP));
}

TEST(Settlement, OffersMoreGoldOnce) {
    WatchedBattle watched;
    BattlePrompts::Ins().Settlement = ZavUroz::SettlementPresenter::Settle;
    watched.Begin();
    Set(watched.battle, *watched.battle.fighters.Wall(), AttrType::HP, 0);
    auto& window = watched.Await<ZavUroz::SettlementPresenter>();
    const int gold = SimDataManager::Ins().GetResItemNum(ItemId::Gold);
    const int won = watched.battle.result.rewards[ItemId::Gold];
    ASSERT_GT(won, 0);

    auto& more = Part(window, "stage/rewards/btn_ad");
    more.fireClick();
    more.fireClick();
    watched.Steps(3);
    EXPECT_EQ(SimDataManager::Ins().GetResItemNum(ItemId::Gold), gold + 2 * won);
    EXPECT_FALSE(more.shown());
    EXPECT_FALSE(watched.battle.IsLeft());
    Part(window, "btn_exit").fireClick();
    EXPECT_TRUE(watched.game.app.stepUntil([&] { return watched.battle.IsLeft(); }));
}

TEST(Settlement, KeepsAllRewardsOnTheirSheetWhenGoldIsAdded) {
    TestFolder folder;
    BattleGame game{folder.path};
    auto& battle = game.Load();
    for (const int id : {ItemId::Gold, ItemId::Diamond, 100100, 100101, 100102, 505001, 505002, 505003})
        battle.result.rewards[id] = 1;
    for (const auto end : {EBattleState::Win, EBattleState::Lose}) {
        battle.BattleState = end;
        auto* window = UIManager::Ins().ShowWindow<ZavUroz::SettlementPresenter>();
        ASSERT_TRUE(window && game.app.stepUntil([&] { return window->IsLoadDone(); }));
        Part(*window, "stage/rewards/btn_ad").fireClick();
        game.app.step(BattleGame::frame);
        const auto& sheet = Part(*window, "stage/rewards");
        auto& list = dynamic_cast<eng::ui::List&>(Part(*window, "stage/rewards/reward_list"));
        ASSERT_EQ(list.count(), 9);
        const float left = list.toNode({0, 0}, sheet).x, right = list.toNode({list.width, 0}, sheet).x;
        EXPECT_GT(left, 0);
        EXPECT_NEAR(left, sheet.width - right, 1);
        window->Close();
    }
}

TEST(Settlement, CelebratesEachHeroAndWhatTheTableCallsGreat) {
    TestFolder folder;
    folder.Write("hotfix/Items.csv", "ID^FirstShow\n^\n100001^0\n100102^1\n");
    BattleGame game{folder.path};
    auto& won = game.Load().result.rewards;
    for (const auto& [id, count] : {std::pair{ItemId::Gold, 5}, {100102, 3}, {505001, 2}}) won[id] = count;
    std::vector<int> celebrated;
    ZavUroz::Displays::Ins().Reveal = [&celebrated](int id, bool) { celebrated.push_back(id); };
    for (const char* way : {"btn_exit", "stage/group_fail/btn_fail_hero", "stage/group_fail/btn_fail_talent"}) {
        auto* window = UIManager::Ins().ShowWindow<ZavUroz::SettlementPresenter>();
        ASSERT_TRUE(window && game.app.stepUntil([&] { return window->IsLoadDone(); }));
        Part(*window, way).fireClick();
        EXPECT_EQ(std::exchange(celebrated, {}), std::vector({100102, 505001, 505001})) << way;
        window->Close();
    }
}

// The bee that a first win pays leaves its cage before the rewards are shown.
TEST(Prize, IsFreedByTheFirstVictoryAlone) {
    struct Case {
        const char* what;
        int level;
        int newest;
        EBattleState end;
        bool isLastWave;
        float seconds;
    };
    for (const Case& each :
         {Case{"first win", 4, 4, EBattleState::Win, true, 1.77f}, Case{"once more", 4, 5, EBattleState::Win, true, 0},
          Case{"lost", 4, 4, EBattleState::Lose, true, 0}, Case{"no last wave", 4, 4, EBattleState::Win, false, 0},
          Case{"a hero alone", 3, 3, EBattleState::Win, true, 0}}) {
        TestFolder folder;
        BattleGame game{folder.path};
        SimDataManager::Ins().LevelDB.CurrentLevel = each.newest;
        BaseBattle& battle = game.Load(CombatType::Main, each.level);
        battle.waves.CurrentWaveIndex = each.isLastWave ? int(battle.waves.All.size()) - 1 : 0;
        battle.BattleState = each.end;
        bool isFree = false;
        game.app.tasks.start([](const BaseBattle& battle, bool& isFree) -> eng::Task<> {
            co_await FreePrize(battle);
            isFree = true;
        }(battle, isFree));
        float passed = 0;
        for (; !isFree && passed < 5; passed += BattleGame::frame) game.app.step(BattleGame::frame);
        EXPECT_NEAR(passed, each.seconds, .06f) << each.what;
    }
}

// Its button announces him, too.
TEST(PictorialBook, ShowsWhoOnlyComesInAFormation) {
    TestFolder folder;
    folder.Write("hotfix/XWave.csv", "ID^WaveID^Layer^CreatRate^FormationCreat\n^\n101^1^1^0;1;1600;8^2;3;1;0\n");
    BattleGame game{folder.path};
    game.Load();
    auto* window = UIManager::Ins().ShowWindow<XPictorialBookPresenter>();
    ASSERT_TRUE(window && game.app.stepUntil([&] { return window->IsLoadDone(); }));
    EXPECT_EQ(window->View().content->get<eng::ui::List>("ActMain/list").itemCount(), 2);
}

TEST(PictorialBook, IsAnnouncedForNobodyWhomItDoesNotShow) {
    WatchedBattle watched;
    auto& campaign = SimDataManager::Ins().LevelDB;
    campaign.PictorialPopNames = {"Monster_10001"};  // who comes first
    campaign.MaxLayer = int(watched.battle.waves.All.size());
    watched.Begin();
    UIManager::Ins().ShowWindow<XMainPresenter>();
    const auto& dot = Part(watched.Await<XMainPresenter>(), "btn_pictorial/isNew");
    constexpr int called = 10031, ofAWave = 10002;
    for (const int pest : {called, ofAWave}) {
        CreateMonster(watched.battle, pest, {0, 5}, {});
        watched.Steps(int(5 / BattleGame::frame));
        EXPECT_EQ(dot.visible, pest == ofAWave) << pest;
    }
}

TEST(MainLevel, BasketsWaitAtTheirWaves) {
    TestFolder folder;
    BattleGame game{folder.path};
    auto& campaign = SimDataManager::Ins().LevelDB;
    campaign.CurrentLevel = campaign.CurrentChapterLevel = 2;
    campaign.MaxLayer = 2;
    campaign.LevelBox = std::vector{1, 2, 3};
    auto* window = UIManager::Ins().ShowWindow<ZavUroz::MainLevelPresenter>();
    ASSERT_TRUE(window && game.app.stepUntil([&] { return window->IsLoadDone(); }));
    auto& boxes = window->View().content->get<eng::ui::List>("baskets/boxes");
    const auto state = [&](int place) { return boxes.item(place)->pages("state").page(); };
    ASSERT_EQ(boxes.itemCount(), 3);
    EXPECT_EQ(std::vector({state(0), state(1), state(2)}), std::vector({2, 3, 3}));

    const int gold = SimDataManager::Ins().GetResItemNum(ItemId::Gold);
    auto& basket = boxes.item(0)->get("n0");
    basket.fireClick();
    const int richer = SimDataManager::Ins().GetResItemNum(ItemId::Gold);
    EXPECT_GT(richer, gold);
    boxes.item(0)->get("n0").fireClick();  // now it only shows what was in it
    boxes.item(2)->get("n0").fireClick();
    EXPECT_EQ(SimDataManager::Ins().GetResItemNum(ItemId::Gold), richer);
    EXPECT_EQ(*campaign.LevelBox, std::vector({1, 2, 3, 4}));
}

TEST(MainLevel, AChapterThatATableHasLostShowsNoBasketOfAnother) {
    TestFolder folder;
    folder.Write("hotfix/XLevel.csv", "ID^PassReward\n\n1^1;1121\n");
    BattleGame game{folder.path};
    SimDataManager::Ins().LevelDB.CurrentLevel = 2;
    auto* window = UIManager::Ins().ShowWindow<ZavUroz::MainLevelPresenter>(1);
    ASSERT_TRUE(window && game.app.stepUntil([&] { return window->IsLoadDone(); }));
    const auto& boxes = window->View().content->get<eng::ui::List>("baskets/boxes");
    EXPECT_EQ(boxes.itemCount(), 1);
    Part(*window, "btn_right").fireClick();
    EXPECT_EQ(boxes.itemCount(), 0);
}
