#include "meta/common/Displays.h"

#include "data/LocalDataManager.h"

namespace ZavUroz {

void Displays::AfterSave(std::function<void()> show) {
    waiting_.push_back(std::move(show));
    if (waiting_.size() == 1) tasks_.start(SaveAndShow());
}

eng::Task<> Displays::SaveAndShow() {
    co_await eng::nextFrame();
    LocalDataManager::Ins().CheckSave();
    for (auto& show : std::exchange(waiting_, {})) eng::guarded(show);
}

}
