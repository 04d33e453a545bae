#include "meta/hero/PeripheryAttr.h"

#include "data/LocalDataManager.h"
#include "data/TableManager.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/hero/HeroTool.h"
#include "meta/hero/TechnologyData.h"
#include "meta/tables/HeroTables.h"
#include "meta/tables/SkillTables.h"

namespace ZavUroz {

namespace {

bool Holds(const Ints& effect, const HeroCfg& hero) {
    return effect.size() >= 2 && CardKind(effect[0]) == CardKind::ChangeAttr && IsForHero(effect, hero, hero.QualityLv);
}

// The cards of the formation: those of the best hero of each kind.
Ints FormationCards() {
    std::vector<const HeroCfg*> best;
    for (const auto* hero : HeroRoleManager::Ins().GetAllHeroWithLocation()) {
        if (!hero) continue;
        const auto* row = hero->Config();
        const auto other = std::ranges::find(best, row->HeroType, &HeroCfg::HeroType);
        if (other == best.end())
            best.push_back(row);
        else if (std::pair(row->Quality, row->QualityLv) > std::pair((*other)->Quality, (*other)->QualityLv))
            *other = row;
    }
    Ints cards;
    for (const auto* row : best) cards.insert(cards.end(), row->SkilledProp.begin(), row->SkilledProp.end());
    return cards;
}

void AddTechnologies(AttributeSet& attributes, int size) {
    const auto& technologies = LocalDataManager::Ins().GetData<TechnologyData>();
    if (const auto* found = technologies.HeroSizeValues->find(size))
        for (const auto& row : found->AttrValues)
            if (row.size() >= 2) attributes.AddValue({AttrType(row[0]), AttrParamFlag::Value, double(row[1])});
}

}

bool IsForHero(const Ints& effect, const HeroCfg& hero, int stars) {
    const auto at = [&](std::size_t place) { return place < effect.size() ? effect[place] : 0; };
    const int first = at(2), second = at(3);
    switch (CardAim(at(1))) {
    case CardAim::AllHeros: return true;
    case CardAim::CampType: return hero.CampType == first;
    case CardAim::HeroStar: return stars == first;
    case CardAim::HeroType: return hero.HeroType == first;
    case CardAim::SizeAndCamp: return (!first || hero.GridNumb == first) && (!second || hero.CampType == second);
    default: return false;
    }
}

AttributeSet PeripheryAttr(const HeroData& hero, bool isAssistant) {
    AttributeSet attributes;
    const auto* row = hero.Config();
    if (!row) return attributes;

    for (const auto& value : HeroTool::GetAttributeAfterCalLv(*row, hero.Lv)) attributes.AddValue(value);
    if (!isAssistant) AddTechnologies(attributes, row->GridNumb);
    attributes.UpdateAllCur2BaseAttr();

    // Outside the formation a hero has only those of its own cards that are meant for its kind.
    if (!hero.IsDressed() && isAssistant) return attributes;
    for (int id : hero.IsDressed() ? FormationCards() : row->SkilledProp) {
        const auto* card = TableManager::Ins().Row<SkillListCfg>(id);
        if (card && std::ranges::any_of(card->SkillEffectType, [&](const Ints& effect) {
                return Holds(effect, *row) && (hero.IsDressed() || CardAim(effect[1]) == CardAim::HeroType);
            }))
            attributes.AddValues(card->AttributePara);
    }
    return attributes;
}

int GetHeroMaxRateOfFightToGridCount() {
    int most = 0;
    for (const auto* hero : HeroRoleManager::Ins().GetAllHeroWithLocation())
        if (hero && hero->Config()->GridNumb)
            most = std::max(most, PeripheryAttr(*hero).GetValue(AttrType::BasicAtk) / hero->Config()->GridNumb);
    return most;
}

}
