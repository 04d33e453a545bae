#pragma once

#include "battle/skills/Skill.h"

#include <map>

namespace DAded {
// Something that is seen or heard once: in the scene, or as a notice over it.
struct Cue {
    static constexpr float coinSeconds = .6f;  // from where a coin was won to its counter
    enum Kind {
        Effect,  // id: EffectCfg. With `who` it follows him; `to` for bolts and throws
        Number,
        Word,  // over somebody; Number: id is an EHurtType, below 0 it is a loss. Word: a text key
        Flash,
        Shake,
        Sound,
        Music,  // id: a SoundNameDefine
        CoinFlight,
        BossComing,
        EliteComing,
        MonsterFrenzy,
        Accrual,  // interest on coins
        BondReleased,
        BondFormed,  // id: its card; who: completes it
        Dissolve,    // who: he goes up into nothing, and stands there again when it is over
    } kind{};
    int id{};
    FighterId who{};
    Vec2 at{}, to{};
    double number{};
    float height{};           // of the arc of a throw
    float turn{};             // of an effect, in degrees
    float size{1};            // of an effect, in its own; of a sound, how loud it is
    std::string_view text{};  // from a table's row, or a constant: a key, a sound, a node of the figure
};

// Where something will strike. It lasts as long as its wind-up or its flight, and goes with its caster.
struct Warning {
    int effect{};  // EffectCfg
    FighterId caster{}, target{};
    Vec2 from{}, at{}, size{};      // from: where its caster stood when he began
    std::int64_t since{}, until{};  // ms of the battle's clock
};

// Rules write here what only a player notices, and never read it. The scene and the HUD read it at the end of the
// frame; when nobody does, it is gone. What lasts is never written: who is frozen looks frozen because his attributes
// say so.
class EffectManager {
public:
    void Show(const Cue&);
    void Announce(int boss);              // XMonsterCfg: a band across the screen, and his sound
    void FlyCoins(Vec2 from, int coins);  // to their counter, and they clink
    void Thud();                          // somebody great has come down: the ground shakes
    void Warn(const Warning&);
    void ShowEffect(BaseBattle&, int effect, Vec2 at,
                    const Blow* = nullptr);  // strikes too when a shot file has its name
    std::span<const Cue> OfThisFrame() const;
    std::span<const Warning> Warnings(const BaseBattle&);

private:
    std::vector<Cue> cues_;
    std::vector<Warning> warnings_;
    long frame_{-1};                      // of the cues
    std::map<int, std::string> strikes_;  // the shot files of effects that were shown; "": it has none
};
}
