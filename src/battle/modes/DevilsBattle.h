#pragma once

#include "battle/scene/BaseBattle.h"
#include "meta/tables/ModeTables.h"

namespace ZavUroz {
class RankedBossManager;
}

namespace DAded {

// The night of the imps: no backpack and no pause. While the pests come, the player buys heroes for a row of beds,
// carries them about, pushes equal ones together and digs up whom he doesn't want, and whoever falls pays for it. Only
// the points count. The very first night begins after a few lessons.
class DevilsBattle : public BaseBattle {
public:
    struct Bed {
        Vec2 at{};                 // where its hero stands
        const RoleEntity* role{};  // null: it is free
        FighterId hero{};
    };
    // The map is that of a level of an old war. event: whose points they are, and how strong the pests
    DevilsBattle(const FightPastChallengeCfg& war, std::size_t level, RankedBossManager& event);

    int HeroPrice() const;
    int CardPrice() const;
    std::span<const Bed> Beds() const { return beds_; }
    const Bed* BedAt(Vec2) const;  // null: there is none
    enum Drop { Back, Moves, Merges };
    Drop Try(const Bed& from, const Bed& to) const;
    std::pair<const Bed*, const Bed*> Pair() const;  // the first two who merge; null: there are none

    // What the player does, at any time. The answer is the text that says why not; null: it is done, or he knows why
    const char* BuyHero();
    const char* BuyCard();
    const char* Move(const Bed& from, const Bed& to);  // two who merge become anybody of the formation, one star higher
    const char* Dig(const Bed&);                       // for some of the coins

    // The same with his finger. Who is carried doesn't fight.
    enum class Tool { None, Hero, Shovel };
    struct Hand {
        Tool tool{};
        const Bed *from{}, *over{};
    };
    const Hand& InHand() const { return hand_; }
    bool Lift(Vec2 at);  // the hero who stands there; false: there is none
    void TakeShovel();
    void Carry(Vec2 at);
    const char* LetGo();  // where it was carried last
    void PutBack();

    eng::Task<> Load() override;
    std::vector<const RoleEntity*> Heroes() const override;
    double AttackFactor(const RoleEntity&) const override;  // a large hero has one bed, too
    int ReportedWave() const override { return 1; }         // for reports the night is one
    void OnKilled(Fighter&) override;
    void OnEnd(EBattleState) override;
    ItemCounts DrawRewards() override;
    BattleSummary Summary() const override;

protected:
    eng::Task<> Play() override;

private:
    void LayBeds();
    eng::Task<> Dusk();
    Bed& Own(const Bed& bed) { return beds_[std::size_t(&bed - beds_.data())]; }
    const HeroData* Anybody() const;  // of the formation; null: it is empty
    bool Plant(Bed&, const HeroData&, int star);
    void Clear(Bed&);  // its hero goes
    void Stand(const Bed&);
    void Earn(Vec2 at, int coins);
    void GoOn();
    eng::Task<> AskForHelp();

    std::vector<Bed> beds_;         // where they are stays
    std::deque<RoleEntity> roles_;  // of all who have ever stood here
    RankedBossManager& event_;
    Hand hand_;
    int heroesBought_{}, cardsBought_{};
    std::int64_t begunAt_{};    // ms
    std::int64_t allPoints_{};  // of the event, with those of this night
};

}
