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

enum class Condition { Always = 1, CampType = 4, QualityLv = 5, HeroType = 6, Size = 9 };

bool Holds(const Ints& effect, const HeroCfg& hero) {
    if (effect.size() < 2 || CardKind(effect[0]) != CardKind::ChangeAttr) return false;
    const auto parameter = [&](std::size_t i) { return effect.size() > i ? effect[i] : 0; };
    switch (Condition(effect[1])) {
    case Condition::Always: return true;
    case Condition::CampType: return parameter(2) == hero.CampType;
    case Condition::QualityLv: return parameter(2) == hero.QualityLv;
    case Condition::HeroType: return parameter(2) == hero.HeroType;
    case Condition::Size:
        return (parameter(2) == 0 || parameter(2) == hero.GridNumb) &&
               (parameter(3) == 0 || parameter(3) == hero.CampType);
    }
    return false;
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
                return Holds(effect, *row) && (hero.IsDressed() || Condition(effect[1]) == Condition::HeroType);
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
