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
    const auto cards = NewCards(before, after);
    const auto* card = cards.empty() ? nullptr : TableManager::Ins().Row<SkillListCfg>(cards[0]);
    gains.get("card").visible = card != nullptr;
    if (!card) return false;
    auto& texts = LanguageManager::Ins();
    gains.set({{"card/icon", PathDF::Common + card->SkillIcon},
               {"card/title", eng::fill(texts.GetString("COM_UNLOCK"), texts.GetString(card->SkillName))},
               {"card/text", DAded::XCommonTools::CardText(*card)}});
    return true;
}

}
