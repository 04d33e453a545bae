#include "CityGame.h"
#include "engine/device/sim_sdk.h"
#include "meta/hero/HeroCompose.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/hero/HeroTool.h"
#include "meta/hero/HeroTraining.h"
#include "meta/hero/PeripheryAttr.h"
#include "meta/hero/TechnologyData.h"
#include "meta/tables/HeroTables.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

using namespace ZavUroz;

namespace {

constexpr HeroCid Pea{500001}, PeaStar{500002}, Pod{500003}, Bean{500011}, Lentil{500021}, LentilStar{500022};

// A garden of its own: peas and beans are of family 1, lentils of family 2, and beans are rare.
struct HeroGame : CityGame {
    HeroGame() {
        folder.Write("data/hotfix/Hero.csv",
                     "ID^HeroType^CampType^GridNumb^Quality^QualityLv^HeroLv^UpID^Attribute^SkilledProp^Rarity\n\n"
                     "500001^1^1^1^2^0^5^1^3;100;10|17;20;2^1;2^1\n"
                     "500002^1^1^1^2^1^5^1^3;100;10|17;30;2^1;2^1\n"
                     "500003^1^1^1^3^0^5^1^3;100;10|17;40;2^1;2^1\n"
                     "500011^2^1^2^2^0^5^1^3;100;10|17;50;0^3^100\n"
                     "500012^2^1^2^3^0^5^1^3;100;10|17;60;0^3^100\n"
                     "500021^3^2^1^2^0^5^1^3;100;10|17;70;0^^1\n"
                     "500022^3^2^1^2^1^5^1^3;100;10|17;80;0^^1\n");
        folder.Write("data/hotfix/EquipSynthesis.csv",
                     "ID^Type^TargetID^MainCostID^CostID\n\n"
                     "1^Hero^500002^500001^1;500001;1|2;1;2;0;1\n"  // a pea and anyone of family 1
                     "2^Hero^500003^500002^2;1;2;0;2\n"
                     "3^Hero^500012^500011^2;1;2;100;1\n"  // a rare one
                     "4^Hero^500022^500021^2;2;2;0;1\n"
                     "5^Hero^500021^500022^1;500021;1\n"    // lentils go round in a ring
                     "6^Hero^500999^500012^1;500012;1\n");  // into somebody whom nobody knows
        folder.Write("data/hotfix/EquipLv.csv",
                     "ID^UpID^Level^UpUse\n\n"
                     "1^1^1^100001;100\n2^1^2^100001;200|100127;1\n3^1^3^100001;300\n4^1^4^\n");
        folder.Write("data/hotfix/SkillList.csv", "ID^SkillEffectType^AttributePara\n\n"
                                                  "1^2;4;1^17;0;1000\n"       // family 1: a tenth of the base
                                                  "2^2;6;1|2;9;1;2^17;1;7\n"  // peas, and small ones of family 2
                                                  "3^2;5;1^17;0;10000\n");    // those with a star
        folder.Write("data/hotfix/Global.csv", "ID^Key^Num\n\n1^StartHero^500001;500011\n");
        Again();
    }

    void Again() {
        Tessel::LocalDataManager::Ins().CheckSave();
        Start(morning);
        HeroRoleManager::Ins().Init();
    }

    static HeroSystemData& Roster() { return HeroSystemData::Ins(); }
    static HeroRoleManager& Formation() { return HeroRoleManager::Ins(); }
    static HeroUid Grow(HeroCid cid, int lv = 1) {
        const auto uid = Roster().CreateHero(cid);
        Roster().EditHero(uid)->Lv = lv;
        return uid;
    }
    static std::string Show() {  // uid: form level@location
        std::string text;
        for (const auto& [uid, hero] : *Roster().AllHeros)
            text += fmt::format("{}:{} {}@{}  ", int(uid), int(hero.Cid), hero.Lv, hero.DressedIndex);
        return text;
    }
    static bool ComposeByItself(HeroUid uid) {
        const auto list = HeroCompose::CalComposeableList(SortModeType::Quality);
        const auto main = std::ranges::find(list, uid, &HeroMixInfo::Uid);
        HeroMixList materials;
        for (int i : HeroCompose::GetMaterials(list, *main)) materials.push_back(list[i]);
        return HeroCompose::Compose(uid, materials);
    }
};

}

TEST_F(HeroGame, LastsOverARestart) {
    EXPECT_EQ(Show(), "1:500001 1@0  2:500011 1@1  ");  // what a new player has
    Ledger().Add(500021, 2, {"test"});
    Roster().RemoveHero(HeroUid{4});
    Roster().EditHero(HeroUid{3})->NewSkillIndexs = {1};
    EXPECT_TRUE(Formation().EquipHero(HeroUid{3}, 3));
    const auto json = Roster().ToJSON();
    EXPECT_TRUE(json.ends_with(R"("3":{"Uid":3,"Cid":500021,"Lv":1,"DressedIndex":3,"NewSkillIndexs":[1],"Attack":0}},)"
                               R"("HeroId":4})"))
        << json;
    Again();
    EXPECT_EQ(Roster().ToJSON(), json);
    EXPECT_EQ(Grow(Pea), HeroUid{5});  // a number is never given twice
}

TEST_F(HeroGame, StandAtOneLocationEach) {
    const auto pea = HeroUid{1}, bean = HeroUid{2}, lentil = Grow(Lentil, 3);
    const struct {
        HeroUid uid;
        int location;
        bool isPlaced;
        const char* after;
    } cases[] = {
        {lentil, 1, true, "500001 1 500021 3"},  // the bean makes room
        {pea, 2, true, "500021 3 500001 1"},     // and the pea leaves its old place
        {bean, 5, false, "500021 3 500001 1"},   // not open yet
        {bean, 8, false, "500021 3 500001 1"},  {HeroUid{99}, 0, false, "500021 3 500001 1"},
    };
    for (const auto& [uid, location, isPlaced, after] : cases) {
        EXPECT_EQ(Formation().EquipHero(uid, location), isPlaced) << location;
        EXPECT_EQ(fmt::format("{}", fmt::join(Formation().GetHeroCidAndLvList(), " ")), after);
    }
    EXPECT_EQ(eng::logged(eng::Level::Error).size(), 2u);
    EXPECT_TRUE(Formation().CheckHasEmptyLocation());
    Formation().UnloadHero(pea);
    EXPECT_EQ(Show(), "1:500001 1@-1  2:500011 1@-1  3:500021 3@1  ");

    // A damaged save: two at one place, and one far outside.
    Roster().EditHero(pea)->DressedIndex = 1;
    Roster().EditHero(bean)->DressedIndex = 70;
    Again();
    EXPECT_EQ(Show(), "1:500001 1@1  2:500011 1@-1  3:500021 3@-1  ");
    EXPECT_EQ(eng::logged(eng::Level::Error).size(), 2u);
}

// Two of four places are free. A better form of somebody there is no reason to wait for him.
TEST_F(HeroGame, MoveInWhereThereIsRoom) {
    Grow(PeaStar);
    EXPECT_FALSE(Formation().CouldSomebodyMoveIn());
    Grow(Lentil);
    const auto best = Grow(LentilStar);
    EXPECT_TRUE(Formation().CouldSomebodyMoveIn());
    Formation().CarryHero(best);
    EXPECT_FALSE(Formation().CouldSomebodyMoveIn());
    EXPECT_EQ(Show(), "1:500001 1@0  2:500011 1@1  3:500002 1@-1  4:500021 1@-1  5:500022 1@2  ");
}

// As far as the purse reaches; the last level is a present.
TEST_F(HeroGame, Train) {
    const auto pea = HeroUid{1};
    Ledger().Spend(ItemId::Gold, Ledger().GetResItemNum(ItemId::Gold), "test");
    Ledger().Add(ItemId::Gold, 350, {"test"});
    EXPECT_EQ(HeroTraining::TrainFully(pea).Levels, 2);
    const auto refused = HeroTraining::TrainFully(pea);
    EXPECT_EQ(std::tuple(refused.Levels, refused.Item, refused.Missing), std::tuple(0, ItemId::Gold, 250));
    Ledger().Add(ItemId::Gold, 250, {"test"});
    EXPECT_EQ(HeroTraining::TrainFully(pea).Levels, 2);
    EXPECT_EQ(HeroTraining::Train(pea).TipKey, "PART_FULL_LEVEL");
    EXPECT_EQ(Show(), "1:500001 5@0  2:500011 1@1  ");
}

TEST_F(HeroGame, Compose) {
    const auto pea = HeroUid{1}, bean = HeroUid{2};
    EXPECT_FALSE(ComposeByItself(pea));  // the bean alone is not enough
    const auto other = Grow(Pea, 3);
    Formation().EquipHero(other, 2);
    Roster().EditHero(pea)->Lv = 4;
    const int gold = Ledger().GetResItemNum(ItemId::Gold);

    EXPECT_TRUE(ComposeByItself(pea));
    EXPECT_EQ(Show(), "1:500002 4@0  ");                          // as old as before, and where it was
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Gold), gold + 300);  // what the other pea had cost
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Gene), 2);
    EXPECT_FALSE(HeroCompose::Compose(bean, {}));  // gone

    // One item stands for one hero. Of a stack as many are offered as a recipe can use.
    Ledger().Add(102101, 3, {"test"});
    EXPECT_EQ(HeroCompose::CalComposeableList(SortModeType::Quality).size(), 1u + 2u);
    EXPECT_TRUE(ComposeByItself(pea));
    EXPECT_EQ(Show(), "1:500003 4@0  ");
    EXPECT_EQ(Ledger().GetResItemNum(102101), 1);
}

TEST_F(HeroGame, ComposeOnlyWithWhatIsThere) {
    const auto pea = HeroUid{1}, bean = HeroUid{2};
    const auto& rows = HeroCompose::CalComposeableList(SortModeType::Quality);
    const auto entry = [&](HeroUid uid) { return *std::ranges::find(rows, uid, &HeroMixInfo::Uid); };
    Ledger().Add(102101, 1, {"test"});
    const HeroMixInfo item = HeroCompose::CalComposeableList(SortModeType::Quality).back();
    ASSERT_TRUE(item.Item);

    EXPECT_FALSE(HeroCompose::Compose(pea, {entry(bean)}));
    EXPECT_FALSE(HeroCompose::Compose(pea, {entry(bean), entry(bean)}));
    EXPECT_FALSE(HeroCompose::Compose(pea, {entry(bean), entry(pea)}));
    EXPECT_FALSE(HeroCompose::Compose(pea, {item, item}));
    EXPECT_FALSE(HeroCompose::Compose(HeroUid{99}, {entry(bean), item}));
    EXPECT_EQ(Show(), "1:500001 1@0  2:500011 1@1  ");
    EXPECT_EQ(Ledger().GetResItemNum(102101), 1);
}

// Heroes come before items, in whatever order they went into the pot.
TEST_F(HeroGame, ReportWhatTheyGrewBy) {
    SignIn();
    const auto other = Grow(Pea, 3);
    Ledger().Add(102101, 1, {"test"});
    const auto list = HeroCompose::CalComposeableList(SortModeType::Quality);
    EXPECT_TRUE(HeroCompose::Compose(HeroUid{1}, {list.back(), *std::ranges::find(list, other, &HeroMixInfo::Uid)}));

    std::string report;
    for (const auto& call : eng::ins<eng::SimSdk>().calls)
        if (call.method == "track" && std::get<std::string>(call.arguments.at(0)) == "hero_synthesis")
            report = std::get<std::string>(call.arguments.at(1));
    const auto json = eng::Json::parse(report);
    EXPECT_EQ(json["hero_quality"], 21);
    EXPECT_EQ(json["main_cost_id"], int(Pea));
    std::string used;
    for (const auto& each : json["cost_materials"])
        used += fmt::format("{} {} {}, ", each["cost_materials_type"].get<std::string>(),
                            each["cost_materials_id"].get<int>(), each["cost_materials_level"].get<int>());
    EXPECT_EQ(used, "hero 500001 3, item 102101 0, ");
}

// Who fits where: exact heroes, families without stars, rare ones.
TEST_F(HeroGame, ChooseMaterials) {
    Grow(PeaStar);
    Grow(Pea);
    Grow(Lentil);
    Grow(Bean);
    const auto list = HeroCompose::CalComposeableList(SortModeType::Quality);
    const auto id = [&](int uid) { return std::ranges::find(list, HeroUid{uid}, &HeroMixInfo::Uid)->Id; };
    std::string ready;
    for (const auto& entry : list) ready += fmt::format("{}{} ", int(entry.Uid), entry.HasMaterial ? "!" : "");
    // What can be composed comes first, then the best. The second pea is not ready: anyone of its family will do for
    // its last material, the first pea is taken for that, and none is left where it must be one.
    EXPECT_EQ(ready, "3! 2! 6! 1! 4 5 ");

    const auto tags = HeroCompose::GetHeroComposeTags(Pea).Tags;
    ASSERT_EQ(tags.size(), 2u);
    const auto first = HeroCompose::GetSelectableIdxs(list, tags, {});
    EXPECT_EQ(first.Selectable, (std::vector{id(2), id(6), id(1), id(4)}));
    const auto second = HeroCompose::GetSelectableIdxs(list, tags, {id(4)});
    EXPECT_EQ(second.Filled, (std::vector{id(4), -1}));
    EXPECT_EQ(second.Selectable.size(), 4u);
    EXPECT_TRUE(HeroCompose::GetSelectableIdxs(list, tags, {id(4), id(2)}).Selectable.empty());
}

TEST_F(HeroGame, Return) {
    const auto star = Grow(PeaStar, 3);
    Formation().EquipHero(star, 0);
    const int gold = Ledger().GetResItemNum(ItemId::Gold);
    EXPECT_EQ(HeroCompose::ReturnHero(star), HeroUid{5});
    // Its pea and an item for the other material come back, with all that its levels had cost.
    EXPECT_EQ(Show(), "1:500001 1@-1  2:500011 1@1  4:500001 1@-1  5:500001 1@0  ");
    EXPECT_EQ(Ledger().GetResItemNum(102101), 1);
    EXPECT_EQ(Ledger().GetResItemNum(ItemId::Gold), gold + 300);

    const auto pod = HeroCompose::GetHeroReturnResource(Pod);  // a higher quality is never taken back
    EXPECT_EQ(pod.Hero->ID, int(Pod));
    EXPECT_TRUE(pod.Refund.empty());
    EXPECT_EQ(HeroCompose::GetHeroReturnResource(LentilStar).Hero->ID, int(Lentil));  // the ring ends
}

TEST_F(HeroGame, CallForAttention) {
    auto& roster = Roster();
    EXPECT_TRUE(HeroTool::HasCanUpgradeHero());
    Ledger().Spend(ItemId::Gold, Ledger().GetResItemNum(ItemId::Gold), "test");
    EXPECT_FALSE(HeroTool::HasCanUpgradeHero());
    EXPECT_EQ(HeroTool::CheckHeroBtnState(), BtnState::HideRedPoint);

    const auto pea = Grow(Pea), star = Grow(PeaStar), lentil = Grow(Lentil);
    EXPECT_FALSE(HeroTool::CheckHeroReddot(*roster.GetHero(pea)));  // as good as the one that is there
    EXPECT_TRUE(HeroTool::CheckHeroReddot(*roster.GetHero(star)));
    EXPECT_TRUE(HeroTool::CheckHeroReddot(*roster.GetHero(lentil)));  // a new kind, and there is room
    for (int location : {2, 3, 4}) Formation().EquipHero(Grow(Bean), location);
    EXPECT_FALSE(HeroTool::CheckHeroReddot(*roster.GetHero(lentil)));
    EXPECT_EQ(HeroTool::CheckHeroBtnState(), BtnState::ShowRedPonit);
}

TEST_F(HeroGame, StandAsTheyWereSorted) {
    Grow(LentilStar, 3);
    Grow(Pod);
    Roster().EditHero(HeroUid{2})->Lv = 2;
    const auto sorted = [](SortModeType mode) {
        std::vector<HeroCid> forms;
        for (const auto uid : Roster().SortHero(mode)) forms.push_back(Roster().GetHero(uid)->Cid);
        return forms;
    };
    using Forms = std::vector<HeroCid>;
    EXPECT_EQ(sorted(SortModeType::Quality), Forms({Pod, LentilStar, Bean, Pea}));
    EXPECT_EQ(sorted(SortModeType::Type), Forms({Bean, Pod, Pea, LentilStar}));
    EXPECT_EQ(sorted(SortModeType::Level), Forms({LentilStar, Bean, Pod, Pea}));
    EXPECT_EQ(sorted(SortModeType::Rarity), Forms({Bean, Pod, LentilStar, Pea}));
    EXPECT_EQ(Roster().SortHero(SortModeType::Quality, true).size(), 2u) << "those outside the formation";
}

// A table without a hero's row must not cost the player anything else.
TEST_F(HeroGame, SurviveTheLossOfTheirRow) {
    const auto lost = Grow(HeroCid{500999});
    Roster().EditHero(lost)->DressedIndex = 2;
    EXPECT_EQ(Roster().SortHero(SortModeType::Level).size(), 2u);
    EXPECT_EQ(Formation().GetHeroCidAndLvList().size(), 4u);
    EXPECT_EQ(HeroCompose::CalComposeableList(SortModeType::Type).size(), 2u);
    EXPECT_EQ(PeripheryAttr(*Roster().GetHero(lost)).GetValue(AttrType::BasicAtk), 0);
    HeroTool::CheckHeroBtnState();
    EXPECT_TRUE(Formation().EquipHero(Grow(Lentil), 2));
    EXPECT_EQ(Roster().GetHero(lost)->DressedIndex, -1);
    for (int i = 0; i < 2; i++) Grow(HeroCid{500012});
    EXPECT_TRUE(HeroCompose::ComposeAll().Heroes.empty());
    EXPECT_EQ(eng::logged(eng::Level::Error).size(), 1u);
}

TEST_F(HeroGame, Attributes) {
    const auto attack = [](HeroUid uid, bool isAssistant = false) {
        return PeripheryAttr(*Roster().GetHero(uid), isAssistant).GetValueF(AttrType::BasicAtk);
    };
    // 20 and 2 a level; a tenth for family 1, and 7 for peas
    Roster().EditHero(HeroUid{1})->Lv = 6;
    EXPECT_DOUBLE_EQ(attack(HeroUid{1}), 30 + 3 + 7);
    EXPECT_DOUBLE_EQ(attack(HeroUid{2}), 50 + 5);
    EXPECT_DOUBLE_EQ(attack(Grow(Lentil)), 70);  // outside the formation
    const auto pea = Grow(Pea);
    EXPECT_DOUBLE_EQ(attack(pea), 20 + 7);  // only what its own cards do for its kind
    EXPECT_DOUBLE_EQ(attack(pea, true), 20);

    // The first technology adds 3 to heroes of one cell, and not to those of friends.
    Ledger().Add(ItemId::Gold, 1000, {"test"});
    MainGame::PlayerManager::Ins().PlayerData.Lv = 2;
    EXPECT_TRUE(Tessel::LocalDataManager::Ins().GetData<TechnologyData>().UnlockTech(1));
    EXPECT_DOUBLE_EQ(attack(HeroUid{1}), 33 + 3.3 + 7);
    EXPECT_DOUBLE_EQ(attack(HeroUid{1}, true), 30 + 3 + 7);
    EXPECT_DOUBLE_EQ(attack(HeroUid{2}), 50 + 5);

    // Of two peas the better one brings its cards, and only once.
    const auto star = Grow(PeaStar);
    Formation().EquipHero(star, 2);
    EXPECT_DOUBLE_EQ(attack(star), 33 + 3.3 + 7 + 33);
    EXPECT_EQ(PeripheryAttr(*Roster().GetHero(star)).GetValue(AttrType::MaxHP), 100);
    EXPECT_EQ(PeripheryAttr(*Roster().GetHero(star)).GetValue(AttrType::CritDmg), 5000);  // what everybody has
    EXPECT_EQ(HeroTool::GetHpAndAtk(*Roster().GetHero(star)->Config(), 5).hp, 140);
}
