#include "ui/hero/HeroInfoWindow.h"

#include "data/TableManager.h"
#include "engine/text.h"
#include "framework/PathConfig.h"
#include "framework/WindowExample.h"
#include "meta/common/GameRules.h"
#include "meta/common/Numbers.h"
#include "meta/common/SimTools.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/hero/HeroTool.h"
#include "meta/hero/PeripheryAttr.h"
#include "meta/items/RewardTools.h"
#include "meta/player/RedDot.h"
#include "meta/settings/SoundManager.h"
#include "meta/tables/BackpackTables.h"
#include "meta/tables/HeroTables.h"
#include "meta/tables/SkillTables.h"
#include "ui/battle/XCommonTools.h"
#include "ui/common/Cells.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/Text.h"
#include "ui/hero/HeroReturnWindow.h"
#include "ui/hero/HeroWindow.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(HeroInfo, "HeroInfoWin", UILayer::PopWin, CacheTime::Max, {.waitsForOpen = 1})
EXAMPLE(HeroInfo, HeroSystemData::Ins().SortHero(SortModeType::Level).at(0))

namespace {

const SkillListCfg* MainSkill(const HeroCfg& hero) {
    return hero.SkillID.empty() ? nullptr : TableManager::Ins().Row<SkillListCfg>(hero.SkillID[0]);
}

float FigureSizeOf(const HeroCfg& hero) {
    const auto* look = TableManager::Ins().Row<HeroFightCfg>(hero.HeroFightStarID);
    return look && !look->InfoModelScale.empty() ? float(eng::parseReal(look->InfoModelScale[0], 1)) : 1;
}

std::string CooldownOf(const HeroCfg& hero) {
    const auto* card = MainSkill(hero);
    const auto* skill =
        card && !card->SkillEffect.empty() ? TableManager::Ins().Row<SkillCfg>(card->SkillEffect[0]) : nullptr;
    return skill ? fmt::format("{:.1f}{}", skill->SkillCD / 1000., Text("Common_Second")) : "";
}

// In which form he learns a card
void TellWhen(int quality) {
    SimTools::RefuseWith(eng::fill(Text("Hero_21"), SimTools::GetQualityName(quality)), "Hero_21");
}

// All forms of a hero, from the first to the last.
std::vector<const HeroCfg*> FormsOf(const HeroCfg& hero) {
    const auto& recipes = TableManager::Ins().Rows<EquipSynthesisCfg>();
    const auto next = [&recipes](int id, int EquipSynthesisCfg::*from, int EquipSynthesisCfg::*to) -> const HeroCfg* {
        for (const auto& recipe : recipes)
            if (recipe.Type == "Hero" && recipe.*from == id) return TableManager::Ins().Row<HeroCfg>(recipe.*to);
        return nullptr;
    };
    constexpr std::size_t most = 5;
    std::vector<const HeroCfg*> forms{&hero};
    using Recipe = EquipSynthesisCfg;
    while (const auto* before = next(forms.front()->ID, &Recipe::TargetID, &Recipe::MainCostID)) {
        forms.insert(forms.begin(), before);
        if (forms.size() >= most) break;
    }
    while (const auto* after = next(forms.back()->ID, &Recipe::MainCostID, &Recipe::TargetID)) {
        forms.push_back(after);
        if (forms.size() >= most) break;
    }
    return forms;
}

}

void HeroInfoPresenter::OnCreated() {
    OnTap(*view->carry, [this] { OnHeroBtnClick(); });
    OnTap(*view->giveBack, [this] {
        Close();
        UIManager::Ins().ShowWindow<HeroReturnPresenter>(hero_.Uid);
    });
    OnTap(*view->train, [this] { OnTrained(HeroTraining::Train(hero_.Uid)); });
    OnTap(*view->trainFully, [this] { OnTrained(HeroTraining::TrainFully(hero_.Uid), true); });
    NamePart("GetGuideHeroBtn", [this] { return &*view->carry; });
    NamePart("GetOneKeyUpgrade", [this] { return &*view->train; });
    NamePart("GetGuideCloseBtn", [this] { return &view->panel->get("btn_close"); });
    Expose("OnGuideHeroBtnClick", [this] { view->carry->fireClick(); });
    Expose("OnOneKeyBtnClick", [this] { view->train->fireClick(); });
    Expose("OnGuideCloseBtnClick", [this] { Close(); });
}

void HeroInfoPresenter::OnOpened(HeroUid uid) {
    const auto* hero = HeroSystemData::Ins().GetHero(uid);
    if (!hero) {
        eng::log(eng::Level::Error, fmt::format("uid = {} 的英雄数据不存在！ (no such hero)", int(uid)));
        return Close();
    }
    hero_ = *hero;
    isOwn_ = true;
    Show();
}

void HeroInfoPresenter::OnOpened(HeroCid cid, int level) {
    HeroData hero;
    hero.Cid = cid;
    hero.Lv = level;
    OnOpened(std::move(hero));
}

void HeroInfoPresenter::OnOpened(HeroData hero) {
    hero_ = std::move(hero);
    isOwn_ = false;
    Show();
}

// What was new has been seen.
void HeroInfoPresenter::OnClosed() {
    auto* hero = isOwn_ ? HeroSystemData::Ins().EditHero(hero_.Uid) : nullptr;
    if (hero) hero->NewSkillIndexs.clear();
    if (auto* roster = UIManager::Ins().GetWindow<HeroPresenter>()) roster->RefreshView();
}

int HeroInfoPresenter::AttackOf(const HeroData& hero) const {
    return PeripheryAttr(hero, !isOwn_).GetValue(AttrType::BasicAtk);
}

void HeroInfoPresenter::Show() {
    const auto* hero = hero_.Config();
    if (!hero) return Close();
    const auto show = HeroShowOf(*hero, hero_.Lv);
    view->stage->set({{"family", hero->CampType},
                      {"rare", show.IsRare},
                      {"title/title", Text(hero->HeroName)},
                      {"says/text", Text(hero->HeroDes)},
                      {"figure/role/icon", show.Icon},
                      {"camp/family/type", hero->CampType},
                      {"camp/family/icon", CommonTools::GetFamilyIcon(hero->CampType)},
                      {"camp/title", Text(fmt::format("Hero_Family_{}", hero->CampType))},
                      {"size/shape/type", hero->GridType},
                      {"size/title", eng::fill(Text(hero->GridNumb == 1 ? "Hero_Cell" : "Hero_Cells"), hero->GridNumb)},
                      {"plate/title", fmt::format("Lv.{}/{}", hero_.Lv, hero->HeroLv)}});
    view->stage->get<eng::ui::List>("list_star").setCount(hero->QualityLv);
    auto& figure = view->stage->get("figure");
    figure.scaleX = figure.scaleY = FigureSizeOf(*hero);

    const bool isGrown = hero_.Lv >= hero->HeroLv;
    const int attack = AttackOf(hero_);
    auto better = hero_;
    better.Lv++;
    const int more = AttackOf(better) - attack;
    view->panel->set({{"atk/title_pro", attack},
                      {"atk/text_more", isOwn_ && !isGrown ? fmt::format("+{}", more) : ""},
                      {"cd/title_pro", CooldownOf(*hero)},
                      {"own", isOwn_},
                      {"btn_equip_hero/title", Text(hero_.IsDressed() ? "Hero_TakeOff" : "Hero_12")}});
    view->giveBack->visible = isOwn_ && (hero_.Lv > 1 || hero->QualityLv > 0);
    view->panel->get("text_maxtag").visible = isOwn_ && isGrown && hero_.IsDressed();
    view->train->grey = view->trainFully->grey = isGrown;
    ShowForms(*hero);
    ShowSkills(*hero);
    ShowCost(*hero);
}

void HeroInfoPresenter::ShowForms(const HeroCfg& hero) {
    view->forms->setItems(FormsOf(hero), [&hero](eng::ui::Component& form, const HeroCfg* each, int place) {
        const auto show = HeroShowOf(*each, 1);
        form.set({{"place", place},
                  {"ground/quality", show.Quality},
                  {"icon", show.Icon},
                  {"isSelected", each->ID == hero.ID},
                  {"locked", each->ID > hero.ID},
                  {"arrow", place > 0},
                  {"plate/title", eng::fill(Text("Hero_ToLevel"), each->HeroLv)}});
        form.get<eng::ui::List>("list_star").setCount(show.QualityLv);
    });
}

// What he throws, what else he can do, and the cards that he brings into battle once he is good enough.
void HeroInfoPresenter::ShowSkills(const HeroCfg& hero) {
    struct Row {
        const SkillListCfg* card;
        bool isActive, isBond;
        int quality;  // in which he learns it; 0: it grows with his form
    };
    std::vector<Row> rows;
    const auto add = [&rows](int id, bool isActive, bool isBond, int quality = 0) {
        const auto* card = TableManager::Ins().Row<SkillListCfg>(id);
        if (card) rows.push_back({card, isActive, isBond, quality});
    };
    if (!hero.SkillID.empty()) add(hero.SkillID[0], true, false);
    const auto& passive = hero.SkilledText;
    const std::size_t active = passive.size() > 1 ? passive[1].size() : 0;
    const int bond = hero.LinkSkilledID.Card;
    for (std::size_t i = 0; !passive.empty() && i < passive[0].size(); i++)
        add(passive[0][i], i < active, passive[0][i] == bond);
    for (const auto& card : hero.FightSkillID)
        if (card.size() > 1) add(card[1], hero.Quality >= card[0], false, card[0]);

    const auto needs =
        eng::fill(Text("Hero_31"), hero.LinkSkilledID.Heroes, hero.LinkSkilledID.Star, Text(hero.HeroName));
    view->skills->setItems(rows, [this, needs, attack = AttackOf(hero_)](eng::ui::Component& item, const Row& row) {
        const auto does = DAded::XCommonTools::CardText(*row.card, attack);
        item.set({{"icon", PathDF::Common + row.card->SkillIcon},
                  {"title", Text(row.card->SkillName)},
                  {"text_desc", row.isBond ? fmt::format("{} [color=#C9600A]{}[/color]", does, needs) : does},
                  {"lock", !row.isActive},
                  {"bond", row.isBond},
                  {"card", row.quality > 0}});
        OnTap(item, [quality = row.isActive ? 0 : row.quality] {
            if (quality) TellWhen(quality);
        });
    });
}

void HeroInfoPresenter::ShowCost(const HeroCfg& hero) {
    std::vector<std::pair<int, int>> cost;
    if (const auto next = isOwn_ ? HeroTool::GetHeroCost(hero, hero_.Lv) : std::nullopt)
        for (const auto& [item, count] : *next) cost.emplace_back(item, count);
    view->cost->setItems(cost, [this](eng::ui::Component& cell, const std::pair<int, int>& price) {
        const auto [item, count] = price;
        FillReward(cell, RewardTools::GetRewardShowById(item, count));
        cell.set("number", CommonTools::FormatNum(count));
        RedWhileShort(cell.get<eng::ui::Text>("number"), item, count);
        ExplainOnTap(cell, item, [this] { Close(); });
    });
}

void HeroInfoPresenter::OnHeroBtnClick() {
    Close();
    if (hero_.IsDressed())
        HeroRoleManager::Ins().UnloadHero(hero_.Uid);
    else if (auto* roster = UIManager::Ins().GetWindow<HeroPresenter>())
        roster->InfoHeroClick(hero_.Uid);
}

void HeroInfoPresenter::OnTrained(const HeroTraining::Result& result, bool isQuick) {
    if (!result.Levels) {
        SimTools::Refuse(std::string(result.TipKey));
        if (result.Item) SimTools::CheckResLackPop(result.Item, result.Missing, [this] { Close(); });
        return;
    }
    hero_ = *HeroSystemData::Ins().GetHero(hero_.Uid);
    Show();
    SoundManager::Ins().PlayEft(SoundNameDefine::EquipUpgrade);
    view->content->transition("upgrade").play();
    if (isQuick) SimTools::ShowStringTipHud("Tips_upgrade_1");
    RedDots::Ins().Renew();
}

}
