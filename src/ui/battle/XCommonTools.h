#pragma once

#include "battle/scene/BattlePrompts.h"
#include "engine/ui/ui.h"

// What the windows of a battle share.
namespace DAded::XCommonTools {

// Gives something for a video, or for nothing as long as none are offered. Yes: `grant` has run. Without a text the
// player has said yes already.
enum class EAdFor { Refresh = 8, Backpack, Cells, Relive = 6, Gold = 11, AllCards = 13 };  // as reports know them
eng::Task<bool> GetForAd(EAdFor, std::string textKey, std::function<void()> grant);
// The same for what shall not go on behind the film, like a fight: `grant` runs when that has closed. A film that began
// when nobody waited for it any more pays at once.
eng::Task<> GetAfterAd(EAdFor, std::string textKey, std::function<void()> grant);

void FillCard(eng::ui::Component& icon, const SkillListCfg&);  // an XCommon/CardIcon
void ShowCards(eng::ui::List&, const Ints& cards);             // a row each: its picture, and what it does
std::string CardText(const SkillListCfg&);
std::string CardText(const SkillListCfg&, double attack);  // of a hero's own skill: what it does at so much attack
// Above a hero who completes a bond, whose card that is. It is an XCommon/BondWord.
void ShowBond(eng::ui::Component& word, eng::Vec2 at, const HeroCfg&, int card);

// What the heroes have done so far, the best first.
struct HeroStatistics {
    std::vector<BattleResult::Hero> heroes{};
    std::int64_t damage{}, heal{};  // of all together
};
HeroStatistics GetStatisticsData(const BattleResult&);
std::string HeroFigure(int hero, std::string_view mood = "");  // as he stands in battle: "f" fights, "h" is hurt
void ShowStatistics(eng::ui::List&, const HeroStatistics&);    // of XCommon/HeroDeeds

// Who has bitten the wall in this wave, the worst first
std::vector<const XMonsterCfg*> Biters(const BattleResult&);
std::string WorstBiter(const BattleResult&);  // a line that names him; "": nobody has

bool IsInDanger(const BaseBattle&);  // not much is left of the player's wall

void ShowDetail();  // what the first hero is like just now

void FightForExample();  // who opens the window of an end without a battle sees one where somebody has fought

}
