#pragma once

#include "battle/modes/Opponent.h"
#include "battle/scene/BaseBattle.h"
#include "meta/tables/ModeTables.h"

namespace DAded {
// One side of a duel, as the other one sees it.
struct OpponentData {
    std::string Username{};
    int Icon{1107}, Frame{2101};       // PlayerIconCfg
    int CP{};                          // how strong he is
    int WinCount{}, AllWaveCount{};    // rounds
    int Lives{};                       // that are left
    std::optional<Oppoents> Garden{};  // none of one's own
};

// Why a round is over: a wall has fallen, or the clock has run out, which only the player loses.
enum class RoundEnd { None, Won, Fallen, TimeUp };
NAMES(RoundEnd, None, Won, Fallen, TimeUp)

// Two gardens, one meadow. In each round the player meets the garden that somebody else has packed for the same round,
// or his own one in a mirror when nobody is there. Heroes feel nothing: what strikes them wears down their wall. Lost
// rounds cost lives, won ones bring trophies at once, so whoever leaves keeps them.
class PVPBattle : public BaseBattle {
public:
    explicit PVPBattle(const PvPLevelCfg&);
    ~PVPBattle() override { tasks_.cancel(); }  // they use the members of this class

    OpponentData Myself, Rival;
    int Round() const { return waves.CurrentWaveIndex; }  // from 0
    int GetWinWave() const { return won_; }
    int GetCurHp() const;                              // lives
    bool IsDecided() const;                            // none is left, or he has won often enough
    RoundEnd LastRound() const { return lastRound_; }  // None: he has given up
    bool IsRivalThere() const;                         // the one of this round stands
    eng::Task<> GetOpponentData();                     // until he does
    void GiveUp() override;                            // what he has won stays his, and he sees it

    eng::Task<> Load() override;
    double GetWallHPRate() const override;
    const IntRows& GetHeroTypeWeigh() const override { return row_.HeroTypeWeigh; }
    const IntRows& GetHeroStarWeight() const override { return row_.HeroStarWeight; }
    BattleSummary Summary() const override;
    void OnLifeChanged(Fighter&, double change) override;
    void OnEnd(EBattleState) override { result.WinWaveCount = won_; }

protected:
    eng::Task<> Play() override;
    void ReportTime() const override {}
    void Report() const override;

private:
    eng::Task<> Ask();
    void Mirror();
    void PlaceRivals();
    eng::Task<> PowerUp();
    double Raise(ECamp) const;  // the wall, for a round; what it had before
    void EndRound(RoundEnd, std::int64_t ms);
    void Upload(bool isWon, int lives) const;

    const PvPLevelCfg& row_;
    const std::string id_;
    int won_{}, decided_{}, powerUp_{};  // powerUp_: by which all heroes strike harder now, of 10,000
    RoundEnd lastRound_{};
    int lastWall_{};  // life of the player's in the last round, with what his heroes gave it
    bool isAsking_{};
    std::optional<ECamp> fallen_{};  // whose wall was the first in this round
};

// What a duel asks besides. Without windows it goes straight on.
struct DuelPrompts {
    static DuelPrompts& Ins() { return eng::ins<DuelPrompts>(); }
    std::function<eng::Task<>(PVPBattle&)> Meet{};       // until the rival that is looked for stands there
    std::function<eng::Task<>(PVPBattle&)> RoundOver{};  // until the player goes on
};
}
