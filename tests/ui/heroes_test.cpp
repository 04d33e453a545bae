#include "data/LocalDataManager.h"
#include "data/sdk/TASDK.h"
#include "engine/play/test.h"
#include "framework/SceneManager.h"
#include "framework/UIManager.h"
#include "meta/common/Displays.h"
#include "meta/hero/DivineTreeManager.h"
#include "meta/hero/HeroCompose.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/tables/SkillTables.h"
#include "TestFolder.h"
#include "ui/battle/XCommonTools.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/PopUpWindow.h"
#include "ui/common/PropSelectWindow.h"
#include "ui/common/ProsperityUpgradeWindow.h"

#include <fmt/format.h>

using namespace ZavUroz;

namespace {

struct Heroes : testing::Test {
    TestFolder folder;
    eng::App app{{.data = folder.path + "/data", .scene = "", .utc = 1'800'000'000}};
    HeroSystemData* roster{};

    Heroes() {
        Tessel::SDK::Analytics::TASDK::Ins().Init();
        eng::make<Tessel::LocalDataManager>();
        eng::make<Tessel::UIManager>();
        eng::make<Tessel::SceneManager>();
        roster = &HeroSystemData::Ins();
        HeroRoleManager::Ins().Init();
    }
    Tessel::IUIPresenter& Wait(const char* name) {
        for (int frame = 0; frame < 60; frame++) app.step(.02f);
        auto* window = Tessel::UIManager::Ins().GetWindowWithName(name);
        if (!window) throw std::runtime_error(std::string(name) + " is not open");
        return *window;
    }
};

// Two trees; on the first one each of six pears is of another kind.
struct Pears : Heroes {
    Pears() {
        folder.Write("data/hotfix/DivineTree.csv", "ID^SkillUnlock^SkillID\n\n1^^\n2^^\n");
        std::string pears = "ID^Quality^TreeID^SkillType^Influence\n\n1000021^2^2^1^506001\n";
        for (int kind = 1; kind <= 6; kind++) pears += fmt::format("100001{0}^2^1^{0}^1;3\n", kind);
        folder.Write("data/hotfix/DivineTreeFruit.csv", pears);
        auto& trees = DivineTreeManager::Ins();
        for (int pear : {1000011, 1000012, 1000013, 1000014, 1000015, 1000016, 1000021}) trees.AddFruit(pear, 1);
        for (int place = 0; place < DivineTree::Positions; place++) trees.AttachFruit(1, 1000011 + place, place);
        Tessel::UIManager::Ins().ShowWindowWithName("DivineTree");
        Tap("DivineTree", "list_tree", 0);
    }
    Tessel::BaseView& View(const char* window) { return Wait(window).View(); }
    void Tap(const char* window, const char* part) {
        View(window).get(part).fireClick();
        for (int frame = 0; frame < 60; frame++) app.step(.02f);
    }
    void Tap(const char* window, const char* list, int place) {
        View(window).get<eng::ui::List>(list).item(place)->fireClick();
        for (int frame = 0; frame < 60; frame++) app.step(.02f);
    }
};

}

// The tutorial knows the parts of these windows by name.
TEST_F(Heroes, AreTrainedByTheTutorial) {
    SimDataManager::Ins().Add(ItemId::Gold, 1000, {});
    SimDataManager::Ins().Add(100127, 5, {});
    Tessel::UIManager::Ins().ShowWindowWithName("Hero");
    auto& beds = Wait("Hero");
    EXPECT_TRUE(beds.FindPart("GetWearHero"));
    EXPECT_TRUE(beds.Perform("OnWearHeroClick"));
    auto& page = Wait("HeroInfo");
    EXPECT_TRUE(page.FindPart("GetOneKeyUpgrade"));
    EXPECT_TRUE(page.Perform("OnOneKeyBtnClick"));
    EXPECT_EQ(roster->GetHero(HeroUid{1})->Lv, 2);
    EXPECT_TRUE(page.Perform("OnGuideHeroBtnClick"));
    EXPECT_FALSE(roster->GetHero(HeroUid{1})->IsDressed());
    EXPECT_TRUE(Wait("Hero").FindPart("GetGuideHeroItem"));
    ShowLevelUp(2, {});
    EXPECT_TRUE(Wait("ProsperityUpgrade").FindPart("GetExitBtn"));
    EXPECT_TRUE(Wait("ProsperityUpgrade").Perform("OnExitBtnClick"));
}

TEST_F(Heroes, LearnTheirFirstTechnologyInTheTutorial) {
    MainGame::PlayerManager::Ins().PlayerData.Lv = 2;
    Tessel::UIManager::Ins().ShowWindowWithName("Technology");
    auto& shed = Wait("Technology");
    EXPECT_TRUE(shed.FindPart("GetGuideLeftFirstBtn"));
    EXPECT_TRUE(shed.Perform("GuideOnClickLeftFirstBtn"));
    EXPECT_TRUE(Wait("TechnologyPop").Perform("OnGuideUnlockBtnClick"));
    EXPECT_EQ(SimDataManager::Ins().GetResItemNum(ItemId::Gold), 500);

    // Who was quicker than the tutorial is shown the next one.
    MainGame::PlayerManager::Ins().PlayerData.Lv = 3;
    SimDataManager::Ins().Add(ItemId::Gold, 500, {});
    EXPECT_TRUE(Wait("Technology").Perform("GuideOnClickLeftFirstBtn"));
    EXPECT_TRUE(Wait("TechnologyPop").Perform("OnGuideUnlockBtnClick"));
    EXPECT_EQ(SimDataManager::Ins().GetResItemNum(ItemId::Gold), 0);
}

// The vine for heroes winds upwards through tiers of three; what is over stands at its root.
TEST_F(Heroes, ClimbTheTreeOfTechnologies) {
    std::string techs = "ID^Sequence^Type^Resource^UnlockLevel\n\n";
    for (int id = 1; id <= 7; id++) techs += fmt::format("{0}^{0}^1^100001;5^{1}\n", id, id == 1 ? 2 : id <= 4 ? 3 : 5);
    folder.Write("data/hotfix/Technology.csv", techs + "1001^1^2^100001;5^3\n");
    MainGame::PlayerManager::Ins().PlayerData.Lv = 4;
    Tessel::UIManager::Ins().ShowWindowWithName("Technology");
    auto& rows = Wait("Technology").View().get<eng::ui::List>("list");
    ASSERT_EQ(rows.itemCount(), 3);
    const auto page = [&rows](int row, const char* name) { return rows.item(row)->pages(name).page(); };
    const auto vine = [&page](int row) {
        std::string lit;
        for (const char* part : {"normal_bottom", "normal_h1", "normal_h2", "normal_top", "special_bottom"})
            lit += page(row, part) ? '+' : '-';
        return lit;
    };
    const auto grow = [&](int row, const char* leaf) {
        rows.item(row)->get(leaf).fireClick();
        Wait("TechnologyPop").Perform("OnGuideUnlockBtnClick");
        Wait("Technology");
        return vine(row);
    };
    for (int row = 0; row < 3; row++) EXPECT_EQ(vine(row), "-----");
    EXPECT_EQ(grow(2, "btn_small1"), "+----");
    EXPECT_EQ(grow(1, "btn_small3"), "+----");
    EXPECT_EQ(vine(2), "++++-");
    EXPECT_EQ(grow(1, "btn_small2"), "++---");
    EXPECT_EQ(grow(1, "btn_small1"), "+++--");
    EXPECT_EQ(grow(1, "btn_big"), "+++-+");
    EXPECT_EQ(grow(0, "btn_small1"), "-----");  // level 5 is needed

    // What level 4 reaches, the line above that, and the tier with a special technology
    for (int row = 0; row < 3; row++) {
        EXPECT_EQ(page(row, "reached"), row > 0) << row;
        EXPECT_EQ(page(row, "line"), row == 1) << row;
        EXPECT_EQ(page(row, "status"), row == 1 ? 2 : 1) << row;
    }
    EXPECT_FALSE(rows.item(2)->get("btn_small2").shown());
}

TEST_F(Pears, MakeRoomWhenTheTreeIsFull) {
    const auto& tree = *DivineTreeManager::Ins().GetTreeByCid(1);
    Tap("DivineTreeDetail", "paper/list_fruit", 0);
    EXPECT_EQ(View("DivineFruitDetail").get<eng::ui::List>("action/helps/list").itemCount(), 2);
    Tap("DivineFruitDetail", "action/buttons/btn_attach");
    EXPECT_FALSE(tree.IsFruitAttached(1000016));
    Tap("DivineFruitDetail", "action/list_place", 2);
    EXPECT_EQ(tree.PositionOf(1000016), 2);
    EXPECT_FALSE(tree.IsFruitAttached(1000013));
}

// What is new on another tree is still new after a look at this one.
TEST_F(Pears, HangOnSeveralTrees) {
    auto& view = View("DivineTreeDetail");
    EXPECT_FALSE(view.get("btn_left").visible);
    EXPECT_TRUE(view.get("btn_right/reddot").visible);
    Tap("DivineTreeDetail", "btn_right");
    EXPECT_FALSE(DivineTreeManager::Ins().GetFruitByCid(1000011)->New);
    EXPECT_TRUE(DivineTreeManager::Ins().GetFruitByCid(1000021)->New);
    Tap("DivineTreeDetail", "paper/list_fruit", 0);
    Tap("DivineFruitDetail", "action/buttons/btn_attach");
    EXPECT_TRUE(DivineTreeManager::Ins().GetTreeByCid(2)->IsFruitAttached(1000021));
    EXPECT_FALSE(view.get("btn_right").visible);
    Tap("DivineTreeDetail", "btn_left");
    EXPECT_TRUE(view.get("btn_right").visible);

    // In the orchard, each has the stars of its own pears, and nothing there is new any more.
    Tap("DivineTreeDetail", "paper/btn_back");
    EXPECT_FALSE(Tessel::UIManager::Ins().GetWindowWithName("DivineTreeDetail"));
    const auto& trees = View("DivineTree").get<eng::ui::List>("list_tree");
    ASSERT_EQ(trees.itemCount(), 2);
    for (const int place : {0, 1}) {
        auto& tree = *trees.item(place);
        EXPECT_EQ(tree.pages("stars/star0/quality").page(), 2);
        EXPECT_EQ(tree.pages("stars/star1/quality").page(), place ? 0 : 2);
        EXPECT_EQ(tree.pages("reddot").page(), 0);
    }
}

// At 200 attack, a skill of 150 % does 300. A card without words of its own says what it adds.
TEST_F(Heroes, KnowWhatTheirCardsDo) {
    using DAded::XCommonTools::CardText;
    SkillListCfg card;
    card.SkillText = "PASSMAIN_UNLOCK_SYSTEM";
    card.SkillTextPara = 15000;
    EXPECT_EQ(CardText(card, 200), "Win chapter 300 to open");
    card.SkillText.clear();
    card.AttributePara = {{17, 0, 1550}};
    EXPECT_EQ(CardText(card, 200), "Attack +15%");
    card.AttributePara = {{3, 1, 50}};
    EXPECT_EQ(CardText(card), "Health +50");
    card.AttributePara.clear();
    EXPECT_EQ(CardText(card), "");
    EXPECT_EQ(eng::logged(eng::Level::Error).size(), 1u) << "it says nothing";
}

// Whoever grows takes the bed of the one who went into the pot, and what that one's levels had cost comes back.
TEST_F(Heroes, GrowAllAtOnceAndKeepTheBed) {
    SimDataManager::Ins().Add(506001, 2, {});
    roster->EditHero(HeroUid{1})->Lv = 3;
    roster->EditHero(HeroUid{5})->Lv = 4;  // so he comes first, and the one in the bed is used up
    const int gold = SimDataManager::Ins().GetResItemNum(ItemId::Gold);
    const auto grown = HeroCompose::ComposeAll();
    EXPECT_EQ(grown.Heroes, std::vector{HeroUid{5}});
    EXPECT_FALSE(roster->GetHero(HeroUid{1}));
    EXPECT_EQ(roster->GetHero(HeroUid{5})->Cid, HeroCid{506002});
    EXPECT_EQ(roster->GetHero(HeroUid{5})->DressedIndex, 0);
    EXPECT_EQ(roster->GetHero(HeroUid{5})->NewSkillIndexs, std::vector{2});  // a card that only this form has
    EXPECT_GT(SimDataManager::Ins().GetResItemNum(ItemId::Gold), gold);
    EXPECT_TRUE(HeroCompose::ComposeAll().Heroes.empty());
}

TEST_F(Heroes, SeeWhatIsBroughtWhileTheirWindowIsOpen) {
    Tessel::UIManager::Ins().ShowWindowWithName("Hero");
    const auto& shelves = Wait("Hero").View().get<eng::ui::List>("list");
    const int before = shelves.itemCount();
    SimDataManager::Ins().Add(102101, 1, {});
    Wait("Hero");
    EXPECT_GT(shelves.itemCount(), before);
}

// Whoever chooses from a chest can look into another one that lies in it, and goes on choosing.
TEST_F(Heroes, MayWaitInAChestWithinAChest) {
    folder.Write("data/hotfix/Drop.csv", "ID^FixDrop\n\n1201^107001;1\n1202^\n1203^\n1204^\n1205^\n1206^\n");
    Displays::Ins().Explain = ShowPopUp;
    Tessel::UIManager::Ins().ShowWindow<PropSelectPresenter>(107001);
    for (const char* name : {"PropSelect", "PropSelectInfo", "PropSelectInfo"}) {
        auto& chest = Wait(name).View();
        EXPECT_EQ(chest.get<eng::ui::Component>("action").pages("choose").page(),
                  std::string_view(name) == "PropSelect");
        chest.get<eng::ui::List>("action/list_item").item(0)->get("item").fireClick();
    }
}

// Luck may leave a pack empty: that one isn't sold.
TEST_F(Heroes, BuyOnlyWhatTheNeighboursHave) {
    folder.Write("data/hotfix/Drop.csv", "ID^FixDrop^RandomType^RandomDropItem\n\n1^^0^100127;1;0\n2^100127;1^^\n");
    folder.Write("data/hotfix/ShopGiftPack.csv", "ID^Part^Price^Reward\n\n1^8^101001;1^1\n2^8^101001;1^2\n");
    SimDataManager::Ins().Add(101001, 1, {});
    Tessel::UIManager::Ins().ShowWindowWithName("TeamShop");
    const auto& goods = Wait("TeamShop").View().get<eng::ui::List>("com_act/list_shop");
    ASSERT_EQ(goods.itemCount(), 1);
    goods.item(0)->fireClick();
    Wait("PurchaseConfirm");
}

// The same button asks for something else as soon as there is none of the first.
TEST_F(Heroes, PricesAreOnlyRedWhileTheyAreTooHigh) {
    auto& ui = eng::ins<eng::ui::Ui>();
    ASSERT_TRUE(ui.loadPackage("Common"));
    auto& price = *ui.create("ui://Common/Price");
    const auto& number = price.get<eng::ui::Text>("title");
    const auto usual = number.colour;
    ShowPrice(price, ItemId::Diamond, 5000);
    EXPECT_NE(number.colour, usual);
    SimDataManager::Ins().Add(ItemId::Gold, 5, {});
    ShowPrice(price, ItemId::Gold, 5);
    EXPECT_EQ(number.colour, usual);
}
