#include "battle/projectiles/Paths.h"

#include <cmath>

// Flies straight, now faster, now slower, and keeps its speed after so many waves.
namespace DAded {
namespace {
struct SpeedWave {
    bool ScaleToSpeed{};
    eng::Curve WaveForm{{{0, 0}, {1, 1}}};
    int WaveAccent{5}, Cycles{1}, frequency{};
};
FIELDS(SpeedWave, ScaleToSpeed, WaveForm, WaveAccent, Cycles, frequency)

void Wave(BaseBattle& battle, Shot& shot, float dt) {
    const auto& own = Own<SpeedWave>(shot);
    auto& [original, way, unused, free] = shot.memory;
    if (way < 2 * float(own.Cycles)) {  // up and down again is one cycle
        way += (own.ScaleToSpeed ? dt / 25 * original : dt) * float(own.frequency);
        const float turn = std::fmod(way, 2.f);
        const float at = std::clamp(own.WaveForm.at(turn <= 1 ? turn : 2 - turn), 0.f, 1.f);
        const float accent = original / float(std::max(own.WaveAccent, 1)), low = original - accent;
        shot.speed = low + (accent + .001f - low) * at * at * (3 - 2 * at);
    }
    Fly(battle, shot, dt);
}
const Listed kind{ShotKind{.name = "ShotSpeedWave",
                           .read = ReadOwn<SpeedWave>,
                           .launch = [](BaseBattle&, Shot& shot) { shot.memory[0] = shot.speed; },
                           .move = Wave}};
}
}
