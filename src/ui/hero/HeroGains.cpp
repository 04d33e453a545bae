#include "ui/hero/HeroGains.h"

#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "meta/hero/HeroTool.h"
#include "meta/settings/LanguageManager.h"
#include "meta/tables/SkillTables.h"
#include "ui/battle/XCommonTools.h"

namespace ZavUroz {
namespace {

// The cards that only the later form has.
std::vector<int> NewCards(const HeroCfg& before, const HeroCfg& after) {
    const auto cardsOf = [](const HeroCfg& hero) {
        std::vector<int> cards = hero.SkilledText.size() > 1 ? hero.SkilledText[1] : Ints{};
        for (const auto& card : hero.FightSkillID)
            if (card.size() > 1 && hero.Quality >= card[0]) cards.push_back(card[1]);
        return cards;
    };
    const auto known = cardsOf(before);
    auto cards = cardsOf(after);
    std::erase_if(cards, [&known](int card) { return std::ranges::find(known, card) != known.end(); });
    return cards;
}

}

bool ShowHeroGains(eng::ui::Component& gains, const HeroCfg& before, const HeroCfg& after, int level) {
    const auto attack = [](const HeroCfg& hero, int lv) { return HeroTool::GetHpAndAtk(hero, lv).atk; };
    const auto growth = [&attack](const HeroCfg& hero) { return attack(hero, 2) - attack(hero, 1); };
    gains.set({{"attack/before", attack(before, level)},
               {"attack/after", attack(after, level)},
               {"growth/before", growth(before)},
               {"growth/after", growth(after)},
               {"level/before", before.HeroLv},
               {"level/after", after.HeroLv}});
    auto& texts = LanguageManager::Ins();
    std::string names, does;
    for (int id : NewCards(before, after)) {
        const auto* card = TableManager::Ins().Row<SkillListCfg>(id);
        if (!card) continue;
        if (names.empty()) gains.set("card/icon", PathDF::Common + card->SkillIcon);
        const char* between = names.empty() ? "" : ", ";
        names += between + texts.GetString(card->SkillName);
        does += between + DAded::XCommonTools::CardText(*card);
    }
    gains.get("card").visible = !names.empty();
    gains.set({{"card/title", eng::fill(texts.GetString("COM_UNLOCK"), names)}, {"card/text", does}});
    return !names.empty();
}

}
