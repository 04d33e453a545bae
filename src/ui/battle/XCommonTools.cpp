#include "ui/battle/XCommonTools.h"

#include "battle/scene/BaseBattle.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "meta/common/Numbers.h"
#include "meta/items/Define.h"
#include "meta/settings/LanguageManager.h"
#include "meta/shop/AdOffer.h"
#include "meta/tables/HeroTables.h"
#include "meta/tables/SkillTables.h"
#include "ui/battle/XDetailWindow.h"

#include <cmath>
#include <fmt/format.h>

namespace DAded::XCommonTools {
using CommonTools::FormatNum;

eng::Task<bool> GetForAd(EAdFor what, std::string textKey, std::function<void()> grant) {
    if (!CheckCombatAd()) {
        grant();
        co_return true;
    }
    const std::string text = textKey.empty() ? "" : LanguageManager::Ins().GetString(textKey);
    if (!co_await FGUI::ADTool::Ins().CheckOrShowAdConfirmDialog(text, std::move(grant))) co_return false;
    TASDK::Ins().Track(ta::AdPlaySuccess{.ad_type_id = int(what)});
    co_return true;
}

eng::Task<> GetAfterAd(EAdFor what, std::string textKey, std::function<void()> grant) {
    const auto isWaiting = std::make_shared<bool>(true);
    const eng::Defer over{[isWaiting] { *isWaiting = false; }};
    const auto late = [isWaiting, grant] {
        if (!*isWaiting) grant();
    };
    if (co_await GetForAd(what, std::move(textKey), late)) grant();
}

void FillCard(eng::ui::Component& icon, const SkillListCfg& card) {
    constexpr int lowest = 1;  // quality 2 is the first with a colour
    icon.set(
        {{"loader_icon", PathDF::Common + card.SkillIcon}, {"quality", std::clamp(card.SkillQuality - lowest, 0, 3)}});
}

void ShowCards(eng::ui::List& list, const Ints& cards) {
    list.setItems(cards, [](eng::ui::Component& row, int id) {
        if (const auto* card = TableManager::Ins().Row<SkillListCfg>(id))
            row.set({{"icon", PathDF::Common + card->SkillIcon}, {"title", CardText(*card)}});
    });
}

// A card without words of its own says what it adds: "Attack +15%".
std::string CardText(const SkillListCfg& card) {
    auto& texts = LanguageManager::Ins();
    if (!card.SkillText.empty()) return eng::fill(texts.GetString(card.SkillText), card.SkillTextPara / 100);
    const Ints added = card.AttributePara.empty() ? Ints{} : card.AttributePara[0];
    if (added.empty())
        eng::log(
            eng::Level::Error,
            fmt::format("检查SkillListCfg表中{}的NumEffect字段 (a card without words that adds nothing)", card.ID));
    const auto* attribute = added.size() < 3 ? nullptr : TableManager::Ins().Row<AttributeCfg>(added[0]);
    if (!attribute) return "";
    const bool isNumber = added[1] && attribute->Flag;
    return fmt::format("{} {:+}{}", texts.GetString(attribute->Text), isNumber ? added[2] : added[2] / 100,
                       isNumber ? "" : "%");
}

std::string CardText(const SkillListCfg& card, double attack) {
    if (card.SkillText.empty()) return CardText(card);
    const int damage = std::max(1, eng::toInt(std::floor(attack * card.SkillTextPara / 10000)));
    return eng::fill(LanguageManager::Ins().GetString(card.SkillText), damage,
                     fmt::format("{:.0f}%", card.SkillTextPara / 100.));
}

void ShowBond(eng::ui::Component& word, eng::Vec2 at, const HeroCfg& hero, int card) {
    const auto* row = TableManager::Ins().Row<SkillListCfg>(card);
    if (!row) return;
    constexpr int great = 5;  // quality
    constexpr float edge = 20, rise = 100;
    word.set(
        {{"bgType", hero.Quality > great},
         {"icon", PathDF::Common + row->SkillIcon},
         {"title", fmt::format("[color=#FFFFFF,#FFE86A]{}[/color]", LanguageManager::Ins().GetString("Hero_30"))}});
    word.get<eng::ui::Graph>("effect").play("Prefabs/Effects/LevelUp");
    eng::stopTweens(word);  // of the last one: it would take the word away too soon
    word.visible = true;
    word.x = std::clamp(at.x - word.width / 2, edge, word.parent()->width - word.width - edge);
    word.y = at.y - word.height;
    eng::moveTo(word, {word.x, word.y - rise}, 1).onDone([&word] { word.visible = false; });
}

HeroStatistics GetStatisticsData(const BattleResult& result) {
    HeroStatistics all{result.heroes};
    std::ranges::stable_sort(all.heroes, std::greater{}, [](auto& hero) { return std::pair(hero.damage, hero.heal); });
    for (const auto& hero : all.heroes) {
        all.damage += hero.damage;
        all.heal += hero.heal;
    }
    return all;
}

std::string HeroFigure(int hero, std::string_view mood) {
    const auto* row = TableManager::Ins().Row<HeroCfg>(hero);
    const auto* look = row ? TableManager::Ins().Row<HeroFightCfg>(row->HeroFightStarID) : nullptr;
    if (!look || look->HeroStarModel.empty()) return "";
    return fmt::format("{}@{}{}", look->HeroStarModel.front(), hero % 10,
                       mood);  // the last digit of a hero is his form
}

void ShowStatistics(eng::ui::List& list, const HeroStatistics& all) {
    list.setItems(all.heroes, [all](eng::ui::Component& row, const BattleResult::Hero& hero, int place) {
        const auto share = [](std::int64_t part, std::int64_t whole) { return whole ? part * 100 / whole : 0; };
        const auto* cfg = TableManager::Ins().Row<HeroCfg>(hero.id);
        row.set({{"bg", place == 0},
                 {"face/loader_icon", HeroFigure(hero.id)},
                 {"name", cfg ? LanguageManager::Ins().GetString(cfg->HeroName) : ""},
                 {"text_damage", FormatNum(hero.damage)},
                 {"text_heal", FormatNum(hero.heal)},
                 {"bar_damage", share(hero.damage, all.damage)},
                 {"bar_heal", share(hero.heal, all.heal)}});
        row.get("icon").visible = place % 2 == 0;
    });
}

std::vector<const XMonsterCfg*> Biters(const BattleResult& result) {
    std::vector<std::pair<std::int64_t, const XMonsterCfg*>> all;
    for (const auto& [id, bites] : result.bites)
        if (const auto* row = TableManager::Ins().Find<XMonsterCfg>(id); row && bites > 0) all.push_back({bites, row});
    std::ranges::stable_sort(all, std::greater{}, [](auto& each) { return each.first; });
    std::vector<const XMonsterCfg*> biters;
    for (const auto& each : all) biters.push_back(each.second);
    return biters;
}

std::string WorstBiter(const BattleResult& result) {
    const auto biters = Biters(result);
    auto& texts = LanguageManager::Ins();
    return biters.empty() ? "" : eng::fill(texts.GetString("Battle_Bites"), texts.GetString(biters[0]->MonsterName));
}

bool IsInDanger(const BaseBattle& battle) {
    constexpr int danger = 30;  // per cent
    const Fighter* wall = battle.fighters.Wall();
    return wall && wall->Value(AttrType::HP) * 100. < double(wall->Value(AttrType::MaxHP)) * danger;
}

void ShowDetail() {
    const auto* battle = BattleManager::Ins().Battle();
    const Fighter* hero = battle ? battle->fighters.Hero() : nullptr;
    if (hero) UIManager::Ins().ShowWindow<XDetailPresenter>(hero->attributes);
}

void FightForExample() {
    auto* battle = BattleManager::Ins().Battle();
    if (!battle || !battle->result.heroes.empty()) return;
    battle->result.heroes = {{501001, 5400}, {502001, 3900}, {506001, 2100}, {507001, 860}};
    for (auto [item, count] : {std::pair{ItemId::Gold, 160}, {ItemId::Diamond, 5}, {ItemId::Gene, 4}})
        battle->result.rewards[item] = count;
}

}
