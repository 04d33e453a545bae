#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"
#include "meta/common/Chance.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/hero/PeripheryAttr.h"
#include "meta/tables/DataManager.h"

#include <fmt/format.h>

#include <ranges>

namespace DAded {
namespace {
constexpr int common = 2;  // SkillListCfg.SkillType of cards that always belong to the draw
using enum CardKind;
using Aim = CardAim;

int At(const Ints& row, std::size_t place) { return place < row.size() ? row[place] : 0; }

const SkillListCfg* CardOf(int id) { return TableManager::Ins().Row<SkillListCfg>(id); }

// The cards that a hero brings along, as far as he has grown.
template <class F> void EachCardOf(const HeroData& hero, F run) {
    if (const auto* row = hero.Config())
        for (const auto& card : row->FightSkillID)
            if (card.size() >= 2 && row->Quality >= card[0]) run(card[1]);
}

// Whether a piece lies beside a hero of that type, or in one of its rows and columns.
bool IsNear(const BaseBattle& battle, const RoleEntity& role, int heroType, bool inLine) {
    for (const BagGrid::Piece* other : battle.grid.In(BagGrid::Place::Grid)) {
        if (!other->Hero || other->Hero->HeroType != heroType) continue;
        const auto around = inLine ? battle.grid.InLine(*other) : battle.grid.Around(*other);
        if (std::ranges::find(around, &role, [](auto* piece) -> const RoleEntity* { return piece; }) != around.end())
            return true;
    }
    return false;
}

// What helps those near somebody helps one family, but for some of its kinds.
bool IsOfFamily(const Ints& effect, const HeroCfg& hero) {
    return hero.CampType == At(effect, 3) &&
           std::ranges::find(effect | std::views::drop(4), hero.HeroType) == effect.end();
}

bool IsMeant(const BaseBattle& battle, const Ints& effect, const Fighter& fighter) {
    const auto aim = Aim(At(effect, 1));
    if (aim == Aim::AllMonsters)
        return fighter.IsMonster() || (fighter.type == EntityType::HERO && fighter.camp == ECamp::Opponent);
    if (aim == Aim::Wall) return fighter.type == EntityType::WALL && fighter.camp == ECamp::Player;
    if (fighter.type != EntityType::HERO || fighter.camp != ECamp::Player) return false;
    const auto& hero = *fighter.role->Hero;
    const bool inLine = aim == Aim::CampColumnAndRowHero;
    if (inLine || aim == Aim::CampAroundHero)
        return IsOfFamily(effect, hero) && IsNear(battle, *fighter.role, At(effect, 2), inLine);
    return IsForHero(effect, hero, fighter.role->Item.Star);
}

void Give(BaseBattle& battle, const SkillListCfg& card, const Ints& effect, Fighter& fighter, int count,
          bool isBonding = false) {
    const auto kind = CardKind(effect[0]);
    if (kind == AddsSkill) {
        for (int i = 0; i < count && !card.AttributePara.empty(); i++)
            for (int id : card.AttributePara[0])
                if (Skill* skill = AddSkill(battle, fighter, id, ESkillSourceType::Initiative, isBonding))
                    skill->isBonding = isBonding;
    } else if (kind == ChangeAttr || kind == ChangeAttrNow) {
        for (const auto& row : card.AttributePara)
            if (row.size() >= 3)
                AddValue(battle, fighter, {AttrType(row[0]), AttrParamFlag(row[1]), double(row[2]) * count});
    }
}

// Rows are [level, value]; level 0 stands for all others.
int OfLevel(GlobalConfig key, int level) {
    int value = 0;
    const auto rows = DataManager::GlobalCfgs(key).IntRows();
    for (const auto& row : rows) {
        if (row.size() < 2) {
            eng::log(eng::Level::Error,
                     fmt::format("技能权重加成的配置表错误 {} (a weight has no level)", eng::toJson(rows)));
            continue;
        }
        if (row[0] == level) return row[1];
        if (!row[0]) value = row[1];
    }
    return value;
}

int StarOf(const SkillListCfg& card) {
    return card.SkillStar.empty() ? 1 : eng::toInt(std::atof(card.SkillStar[0].c_str()));
}
}

bool IsOfUse(const BaseBattle& battle, const SkillListCfg& card) {
    if (battle.fighters.All(Group::Heroes).empty()) return true;  // anybody may still come
    bool isBrought = card.SkillType == common;
    for (const RoleEntity* role : battle.Heroes())
        EachCardOf(role->HeroData, [&](int id) { isBrought |= id == card.ID; });
    const auto helps = [&](const Ints& effect) {
        const auto kind = CardKind(At(effect, 0));
        const auto aim = Aim(At(effect, 1));
        const bool isForHeroes = (kind == ChangeAttrNow || kind == ChangeAttr || kind == AddsSkill) &&
                                 aim != Aim::AllMonsters && aim != Aim::Player && aim != Aim::Wall;
        return !isForHeroes || std::ranges::any_of(battle.fighters.All(Group::Heroes), [&](const Fighter* hero) {
            return !hero->isAssistant && IsMeant(battle, effect, *hero);
        });
    };
    return isBrought && std::ranges::any_of(card.SkillEffectType, helps);
}

int AutoSelect(const std::vector<SelectableSkill>& offer) {
    int best = 0;
    std::vector<int> places;
    for (int i = 0; i < std::ssize(offer); i++) {
        if (offer[i].Good) return i;
        const int quality = offer[i].card->SkillQuality;
        if (quality < best) continue;
        if (quality > best) places.clear();
        best = quality;
        places.push_back(i);
    }
    return places.empty() ? 0 : places[eng::ins<eng::Random>().number(0, int(places.size()))];
}

int CardsToChoose(const BaseBattle& battle, const std::vector<SelectableSkill>& offer) {
    const int count = battle.player.attributes.GetValue(AttrType::SelectSkillAll) == 1 ? 3 : 1;
    return std::min(count, int(offer.size()));
}

void SkillSelectionManager::InitSkillPool(BaseBattle& battle) {
    const auto times = DataManager::GlobalCfgs(GlobalConfig::XSelectSkillTimes);
    ResidueRefreshTimes = times.Int(0);
    ResidueGetAllTimes = times.Int(1);
    bonusInBag_ = OfLevel(GlobalConfig::WeightAddInBag,
                          battle.BattleData.BattleType == CombatType::Main ? battle.BattleData.BattleId : 0);
    isFirst_ = true;
    pool_.clear();
    for (const auto& card : TableManager::Ins().Rows<SkillListCfg>())
        if (card.SkillType == common && card.SkillWeigh >= 0) pool_[card.ID];
    for (const HeroData* hero : HeroRoleManager::Ins().GetAllHeroWithLocation())
        if (hero) AddPoolByHeroData(*hero);
    if (battle.Rules.LeftOutCards)
        for (int card : DataManager::GlobalCfgs(*battle.Rules.LeftOutCards).Ints()) pool_.erase(card);
}

void SkillSelectionManager::AddPoolByHeroData(const HeroData& hero) {
    EachCardOf(hero, [this](int card) { pool_[card]; });
}

void SkillSelectionManager::UpdateCorrectionByHeroData(const HeroData& hero, int rate) {
    corrected_.clear();
    EachCardOf(hero, [this](int card) { corrected_.push_back(card); });
    correction_ = rate;
}

std::vector<SelectableSkill> SkillSelectionManager::CalSelectableSkills(BaseBattle& battle, Offer kind) {
    std::vector<SelectableSkill> offer;
    if (kind == Offer::Guide) {
        for (int id : DataManager::GlobalCfgs(GlobalConfig::GuideSkills).Ints()) {
            if (!pool_.has(id)) return {};  // not in this battle: the lesson takes what was drawn
            if (const auto* card = CardOf(id)) offer.push_back({card});
        }
        isFirst_ = true;  // it stands in for the first one, which is still to come
        return offer;
    }

    std::vector<int> inBag;
    for (const RoleEntity* role : battle.Heroes()) EachCardOf(role->HeroData, [&](int card) { inBag.push_back(card); });
    std::vector<const SkillListCfg*> candidates;
    std::vector<int> weights;
    const auto taken = Taken();
    for (const auto& [id, count] : pool_) {
        const auto* card = CardOf(id);
        if (!card || (card->NumLimit && count >= card->NumLimit)) continue;
        if (card->PrerequisiteSkill && !taken.has(card->PrerequisiteSkill)) continue;
        double weight = card->SkillWeigh;
        if (std::ranges::find(inBag, id) != inBag.end()) weight = weight * (10000 + bonusInBag_) / 10000;
        if (std::ranges::find(corrected_, id) != corrected_.end()) weight = weight * (10000 + correction_) / 10000;
        candidates.push_back(card);
        weights.push_back(int(weight));
    }

    const int usual = kind == Offer::TwoPlayers ? 6 : 3;
    const int count = usual + battle.player.attributes.GetValue(AttrType::SelectSkillCount);
    if (std::ssize(candidates) < count)
        eng::log(eng::Level::Error, fmt::format("可选技能不足{0}个 (there are not {0} cards to offer)", count));
    while (std::ssize(offer) < count && !candidates.empty()) {
        const int place = CommonTools::WeightRandom(weights);
        offer.push_back({candidates[place]});
        candidates.erase(candidates.begin() + place);
        weights.erase(weights.begin() + place);
    }

    if (kind == Offer::LevelUp) {
        Ints ignored;  // nobody shall begin with these
        if (std::exchange(isFirst_, false)) ignored = DataManager::GlobalCfgs(GlobalConfig::FirstIgnore).Ints();
        SelectableSkill* best{};
        const auto worth = [](const SelectableSkill& each) {
            return std::pair(each.card->SkillQuality, StarOf(*each.card));
        };
        for (auto& each : offer)
            if (std::ranges::find(ignored, each.card->ID) == ignored.end() && (!best || worth(each) > worth(*best)))
                best = &each;
        if (best) best->Good = true;
    }
    eng::ins<eng::Random>().shuffle(offer);
    return offer;
}

eng::OrderedMap<int, int> SkillSelectionManager::Taken() const {
    eng::OrderedMap<int, int> taken;
    for (const auto& [card, count] : pool_)
        if (count) taken[card] = count;
    return taken;
}

void SkillSelectionManager::SelectSkillList(BaseBattle& battle, int card) {
    int* count = pool_.find(card);
    if (!count)
        return eng::log(eng::Level::Error, fmt::format("技能池未包含该技能 : {} (it is not in the draw)", card));
    ++*count;
    DoSkillList(battle, card);
}

void SkillSelectionManager::DoSkillList(BaseBattle& battle, int id, bool isBonding, bool isAssistant) {
    const auto* card = CardOf(id);
    if (!card) return;
    if (card->SkillEffectType.empty())
        return eng::log(eng::Level::Warning,
                        fmt::format("SkillList ID:{} SkillEffectType 参数错误 (it does nothing)", id));
    if (!isBonding) (isAssistant ? givenToFriend_ : given_)[card]++;
    for (const auto& effect : card->SkillEffectType) {
        const auto kind = CardKind(At(effect, 0));
        const bool isAlone =
            kind == ChangeHeroStarWeight || kind == EarnSliver || kind < ChangeAttrNow || kind > AddsSkill;
        if (effect.size() < (isAlone ? 1 : 2)) {
            eng::log(eng::Level::Error, fmt::format("SkillList ID:{} SkillEffectType 参数错误 (too few numbers)", id));
            continue;
        }
        switch (kind) {
        case ModifySkill: battle.skills.UpdateSkillModify(*card, effect[1], isAssistant); break;
        case ChangeHeroStarWeight: battle.offers.UpdateHeroStarWeights(card->AttributePara); break;
        case EarnSliver:
            if (!card->AttributePara.empty()) ChangeSilverCoin(battle, At(card->AttributePara[0], 0));
            break;
        case ChangeAttrNow:
        case ChangeAttr:
            if (Aim(effect[1]) == Aim::Player) battle.player.attributes.AddValues(card->AttributePara);
            [[fallthrough]];
        case AddsSkill:
            battle.fighters.Each([&](Fighter& each) {
                const bool isOfOther = each.type == EntityType::HERO && each.isAssistant != isAssistant;
                if (!isOfOther && IsMeant(battle, effect, each)) Give(battle, *card, effect, each, 1, isBonding);
            });
        }
    }
}

void SkillSelectionManager::GiveFriend(BaseBattle& battle, const HeroData& hero) {
    EachCardOf(hero, [&](int id) {
        const auto* card = CardOf(id);
        if (card && !givenToFriend_.has(card)) DoSkillList(battle, id, false, true);
    });
}

bool SkillSelectionManager::HelpsNearby(int heroType, const HeroCfg& other, bool inLine) const {
    const auto helps = [&, aim = inLine ? Aim::CampColumnAndRowHero : Aim::CampAroundHero](const Ints& effect) {
        return effect.size() > 3 && CardKind(effect[0]) == ChangeAttr && Aim(effect[1]) == aim &&
               effect[2] == heroType && IsOfFamily(effect, other);
    };
    return std::ranges::any_of(pool_, [&](const auto& each) {
        const auto* card = each.value ? CardOf(each.key) : nullptr;
        return card && std::ranges::any_of(card->SkillEffectType, helps);
    });
}

void SkillSelectionManager::Greet(BaseBattle& battle, Fighter& newcomer) {
    for (const auto& [card, count] : newcomer.isAssistant ? givenToFriend_ : given_)
        for (const auto& effect : card->SkillEffectType) {
            const bool isLasting = effect.size() >= 2 && CardKind(effect[0]) != ChangeAttrNow;
            if (isLasting && IsMeant(battle, effect, newcomer)) Give(battle, *card, effect, newcomer, count);
        }
}

}
