#include "meta/guide/StoryManager.h"

#include "data/LocalDataManager.h"
#include "data/TableManager.h"
#include "framework/GameFacade.h"
#include "framework/SceneManager.h"
#include "meta/common/SimTools.h"
#include "meta/guide/GuideManager.h"

#include <fmt/format.h>

using namespace ZavUroz;

namespace MainGame {
namespace {

bool Hangs(const StoryPointCfg& point, const StoryTriggered& on) {
    if (StoryTriggerType(point.Point) != on.Type || point.StoryNum.empty() || point.StoryNum[0] != on.Id) return false;
    return on.Type != StoryTriggerType::BUILDINGUPGRADE || (point.StoryNum.size() > 1 && point.StoryNum[1] == on.Lv);
}

const char* NameOf(StoryTriggerType type) {
    switch (type) {
    case StoryTriggerType::GUIDESTEP: return "新手引导";
    case StoryTriggerType::TASKSTEPBEGIN:
    case StoryTriggerType::TASKSTEPEND: return "任务";
    case StoryTriggerType::BATTLELVBEGIN:
    case StoryTriggerType::BATTLELVEND: return "关卡";
    default: return "建筑";
    }
}

}

StoryManager::StoryManager() : data_(LocalDataManager::Ins().GetData<StoryData>()) {}

void StoryManager::Init() {
    trigger_ =
        EventController::Ins().on(StoryTriggerEvent::StoryTrigger, [this](const auto& what) { OnStoryTrigger(what); });
}

void StoryManager::OnStoryTrigger(const StoryTriggered& what) {
    StoryTriggered on = what;
    if (on.Type >= StoryTriggerType::BUILDINGBEGIN) on.Id = SimTools::GetCidTag(on.Id);  // all buildings of a kind
    for (const auto& point : TableManager::Ins().Rows<StoryPointCfg>())
        if (Hangs(point, on)) return DoStory(point);
    eng::log(eng::Level::Log,
             fmt::format("未找到{}ID为{}的剧情触发表！ (no story hangs on this)", NameOf(what.Type), what.Id));
}

void StoryManager::DoStory(const StoryPointCfg& point) {
    const bool isTold = data_.RecordStory->has(point.ID);
    if (point.StoryPlay != 1 && (point.StoryPlay != 0 || isTold))
        return eng::log(eng::Level::Log, fmt::format("剧情ID = {} 无法播放！ (this story was told already)", point.ID));
    if (point.StoryText <= 0)
        return eng::log(eng::Level::Error, fmt::format("检查剧情id{} (a story without text)", point.StoryText));
    due_.push_back(&point);
    EnterStory();
}

// A new one has the first one begin anew.
void StoryManager::EnterStory() {
    telling_.cancel();
    telling_.start(Tell(*due_.front()));
}

eng::Task<> StoryManager::Tell(StoryPointCfg point) {
    const bool isTold = co_await GuideManager::Ins().Screen->TellStory(point.StoryText);
    due_.pop_front();
    const bool isMore = !due_.empty();
    if (isTold) {
        data_.RecordStory.Edit()[point.ID] = 1;
        EventController::Ins().send(StoryTriggerEvent::StoryEnd, {point.ID});
    } else {  // broken off, say by a change of scenes: it will come again, and the next one waits for the new place
        co_await eng::until([] { return !SceneManager::Ins().IsSwitchScene(); });
    }
    if (isMore) EnterStory();
}

}
