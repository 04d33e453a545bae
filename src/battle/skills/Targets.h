#pragma once

#include "battle/skills/Skill.h"

#include <deque>

namespace DAded {
// Who can be aimed at, kept in order: the nearest to the wall first, and the one with most life first. In a duel the
// foes are the other side's heroes, and every choice is by chance.
class TargetFactory {
public:
    struct From {
        Vec2 at{};
        bool isFromWall{true}, tappedFirst{true};  // isFromWall: only the height counts
        std::span<const FighterId> except{};
    };
    static constexpr float sight = 6.4f;  // who stands higher is still behind the bars at the top: nobody aims at him
    FighterId ManualOperationTarget;      // the monster that the player has tapped
    bool IsDuel{};
    void UpdateTargetSource(BaseBattle&);  // once a second, and when all whom it knew are gone
    void GetAttackTargets(BaseBattle&, const Cast&, FighterIds& out,
                          bool tappedFirst = true);  // as the skill's row says
    void SelectTargets(BaseBattle&, const Blow&, const From&, FighterIds& out);
    void SelectRangTargets(BaseBattle&, Vec2 centre, float range, FighterIds& out);  // monsters, but no bosses
    enum class Sight { Nearest, Weakest, Random };
    void SelectInSight(BaseBattle&, const Blow&, Sight, FighterIds& out);         // whom no obstacle hides
    void GetTarget(BaseBattle&, const Blow&, FighterId struck, FighterIds& out);  // who gets the skill's buffs
    void GetPositions(BaseBattle&, const Blow&, int type, int count, std::vector<Vec2>& out);

private:
    friend class Chosen;
    std::deque<FighterIds> lists_;
    std::size_t lent_{};
    struct Place {
        double order{};
        FighterId id{};
    };
    void SelectHeroes(BaseBattle&, const Blow&, const Fighter& owner, FighterIds& out);
    std::vector<Place> byDistance_, byHP_;
};

// A list of fighters for one moment, never over a wait. Its memory is used again and again.
class Chosen {
public:
    explicit Chosen(TargetFactory& from) : from_(from) {
        if (from.lent_ == from.lists_.size()) from.lists_.emplace_back();
        ids = &from.lists_[from.lent_++];
        ids->clear();
    }
    Chosen(const Chosen&) = delete;
    ~Chosen() { from_.lent_--; }
    FighterIds& operator*() const { return *ids; }

private:
    TargetFactory& from_;
    FighterIds* ids;
};
}
