#pragma once

#include "battle/skills/Skill.h"
#include "meta/hero/HeroData.h"

namespace DAded {
// The player in one battle: level, coins, and the attributes that cards give him.
struct PlayerEntity {
    AttributeSet attributes{};
    int Lv{1}, Exp{}, SilverCoin{}, TotalSliverCoin{}, coinsOfKills{};
};
void ChangeUpgradeExp(BaseBattle&, int exp);  // with all the levels it is good for, and their cards
void ChangeSilverCoin(BaseBattle&, int coins);
bool Pay(BaseBattle&, int price);  // false: not enough, nothing is taken

// A card that is offered.
struct SelectableSkill {
    const SkillListCfg* card{};
    bool Good{};  // recommended
};
int AutoSelect(const std::vector<SelectableSkill>&);        // the place of the card that is taken when nobody chooses
bool IsOfUse(const BaseBattle&, const SkillListCfg& card);  // somebody who fights just now has something of it
int CardsToChoose(const BaseBattle&, const std::vector<SelectableSkill>&);  // one for each level, or three

// The cards of one battle: which can come, which were taken, and what they do.
class SkillSelectionManager {
public:
    enum class Offer { LevelUp, TwoPlayers, Guide };
    void InitSkillPool(BaseBattle&);
    void AddPoolByHeroData(const HeroData&);                     // the cards that he brings along
    void UpdateCorrectionByHeroData(const HeroData&, int rate);  // his cards come more often
    std::vector<SelectableSkill> CalSelectableSkills(BaseBattle&,
                                                     Offer = Offer::LevelUp);  // fewer when the pool runs dry
    void SelectSkillList(BaseBattle&, int card);
    void DoSkillList(BaseBattle&, int card, bool isBonding = false, bool isAssistant = false);  // what a card does
    void GiveFriend(BaseBattle&, const HeroData&);  // a friend's heroes have all cards of their own
    void Greet(BaseBattle&, Fighter& newcomer);     // he gets what all cards so far give to his like
    eng::OrderedMap<int, int> Taken() const;        // card, how often; as the draw has them
    // Whether taken cards let heroes of this type help one who lies beside them, or in their rows and columns
    bool HelpsNearby(int heroType, const HeroCfg& other, bool inLine) const;
    int owed{};                  // choices still to come: the battle asks as soon as it may
    Offer kind{Offer::LevelUp};  // of these choices
    int ResidueRefreshTimes{}, ResidueGetAllTimes{};

private:
    eng::OrderedMap<int, int> pool_;                                   // card, how often it was taken
    eng::OrderedMap<const SkillListCfg*, int> given_, givenToFriend_;  // all that is at work, and how often
    std::vector<int> corrected_;
    int correction_{}, bonusInBag_{};  // of 10,000
    bool isFirst_{true};
};
}
