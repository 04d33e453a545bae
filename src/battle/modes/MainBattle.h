#pragma once

#include "battle/scene/BaseBattle.h"

namespace DAded {
// A level of the campaign. Who wins his newest one comes to the next.
class MainBattle : public BaseBattle {
public:
    explicit MainBattle(const XLevelCfg&);
    bool IsMainLastLV() const;  // the player's newest level
    double MonsterHpCorrection() const override { return monsterHp_; }
    eng::Task<> Load() override;
    BattleSummary Summary() const override;
    void OnWaveWon() override;
    void OnEnd(EBattleState) override;

private:
    double monsterHp_{1};
};
}
