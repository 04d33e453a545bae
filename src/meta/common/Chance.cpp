#include "meta/common/Chance.h"

#include "engine/app.h"

#include <numeric>

namespace MainGame::CommonTools {

int WeightRandom(const std::vector<int>& weights) {
    std::int64_t total = 0;
    for (int weight : weights) total += std::max(weight, 0);
    int left = eng::ins<eng::Random>().number(0, static_cast<int>(std::min<std::int64_t>(total, INT_MAX)));
    for (int i = 0; i < std::ssize(weights); i++) {
        left -= std::max(weights[i], 0);
        if (left < 0) return i;
    }
    return std::max<int>(std::ssize(weights) - 1, 0);
}

bool RandomTrigger(float chance) { return eng::ins<eng::Random>().real(0, 1) < chance; }

std::vector<int> GenerateRandomNumbers(int min, int max, int count) {
    std::vector<int> numbers(std::max(max - min, 0));
    std::iota(numbers.begin(), numbers.end(), min);
    eng::ins<eng::Random>().shuffle(numbers);
    if (count < std::ssize(numbers)) numbers.resize(std::max(count, 0));
    return numbers;
}

}
