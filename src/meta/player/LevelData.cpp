#include "meta/player/LevelData.h"

#include <numeric>

namespace ZavUroz {

void LevelData::BeginNext() {
    CurrentLevel += 1;
    CurrentChapterLevel += 1;
    MaxLayer = 0;
    MainFailTimes = 0;
}

void LevelData::ResetPatrolTimes() {
    PatrolTimes = 0;
    AFKAdTimes = 0;
}

void LevelData::UpdateLevelBox(int id) {
    if (!std::ranges::count(*LevelBox, id)) LevelBox.Edit().push_back(id);
}

bool LevelData::CheckPotatoState(const std::string& part) const {
    const bool* isSeen = PotatoStoryData->find(part);
    return isSeen && *isSeen;
}

// A part that was put aside stays so.
void LevelData::SetPotatoState(const std::string& part) {
    if (!PotatoStoryData->has(part)) PotatoStoryData.Edit()[part] = true;
}

// Before there were chests, their rewards came with the chapters: those of all chapters before this one are taken.
bool LevelData::OnCompatible(const eng::Json&, int) {
    if (!LevelBox->empty()) return true;
    auto& taken = LevelBox.Edit();
    taken.resize(static_cast<std::size_t>(std::max(0, CurrentChapterLevel * 3 - 3)));
    std::iota(taken.begin(), taken.end(), 1);
    return true;
}

}
