#pragma once

#include "battle/skills/Skill.h"
#include "meta/hero/HeroData.h"

namespace DAded {
// The player in one battle: level, coins, and the attributes that cards give him.
struct PlayerEntity {
    ZavUroz::AttributeSet attributes{};
    int Lv{1}, Exp{}, SilverCoin{}, TotalSliverCoin{}, coinsOfKills{};
};
void ChangeUpgradeExp(BaseBattle&, int exp);  // with all the levels it is good for, and their cards
void ChangeSilverCoin(BaseBattle&, int coins);
bool Pay(BaseBattle&, int price);  // false: not enough, nothing is taken

// The cards of one battle: which can come, which were taken, and what they do.
struct SelectableSkill {
    const ZavUroz::SkillListCfg* card{};
    bool Good{};
};  // Good: recommended
class SkillSelectionManager {
public:
    enum class Offer { LevelUp, TwoPlayers, Guide };
    void InitSkillPool(BaseBattle&);
    void UpdateCorrectionByHeroData(const ZavUroz::HeroData&, int rate);  // his cards come more often
    std::vector<SelectableSkill> CalSelectableSkills(BaseBattle&,
                                                     Offer = Offer::LevelUp);  // fewer when the pool runs dry
    void SelectSkillList(BaseBattle&, int card);
    void DoSkillList(BaseBattle&, int card, bool isBonding = false, bool isAssistant = false);  // what a card does
    void Greet(BaseBattle&, Fighter& newcomer);      // he gets what all cards so far give to his like
    const eng::OrderedMap<int, int>& Taken() const;  // card, how often
    int owed{};                                      // choices still to come: the battle asks as soon as it may
    int ResidueRefreshTimes{}, ResidueGetAllTimes{};
};
}
