#include "meta/model/LevelData.h"

#include <numeric>

namespace ZavUroz {

// Before there were chests, their rewards came with the chapters: those of all chapters before this one are taken.
bool LevelData::OnCompatible(const eng::Json&, int) {
    if (!LevelBox->empty()) return true;
    auto& taken = LevelBox.Edit();
    taken.resize(static_cast<std::size_t>(std::max(0, CurrentChapterLevel * 3 - 3)));
    std::iota(taken.begin(), taken.end(), 1);
    return true;
}

}
