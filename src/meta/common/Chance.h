#pragma once

#include "engine/base.h"

// Draws by chance, all from the one generator that decides.
namespace MainGame::CommonTools {

// The place of one weight, as likely as its share of all. Weights of 0 or less are never drawn, unless there is no
// other: then it is the last.
int WeightRandom(const std::vector<int>& weights);
bool RandomTrigger(float chance);  // 0..1

// So many different numbers from `min` up to, but without, `max`, or all there are.
std::vector<int> GenerateRandomNumbers(int min, int max, int count);

}
