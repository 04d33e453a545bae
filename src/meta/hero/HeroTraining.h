#pragma once

#include "meta/hero/HeroData.h"

#include <string_view>

// Heroes rise by levels that are paid for in items, up to the highest of their form.
namespace ZavUroz::HeroTraining {

struct Result {
    int Levels{};  // gained; 0: nothing has happened, and the rest says why
    std::string_view TipKey{};
    int Item{}, Missing{};  // the first item of which there are too few
};

Result Train(HeroUid);       // one level
Result TrainFully(HeroUid);  // as many as can be paid

}
