#include "ui/tasks/TaskWays.h"

#include "framework/UIManager.h"
#include "meta/common/SimTools.h"
#include "meta/player/PlayerManager.h"
#include "ui/activities/ActivityWindow.h"
#include "ui/common/CityEntry.h"

namespace ZavUroz {

namespace {

constexpr const char* campaign = "MainLevel";

}

bool HasWay(const TaskKind& kind) {
    if (kind.Event) return HasWindow(*kind.Event);
    return kind.IsFought ? UIManager::IsRegistered(campaign) : kind.Way && CanGoTo(*kind.Way);
}

bool Follow(const TaskKind& kind) {
    auto& player = PlayerManager::Ins();
    SystemUnlockStruct why;
    if (kind.System && !player.CheckSystemUnlock(*kind.System, &why, true)) {
        player.SystemUnlockHud(why, true, true);
        return false;
    }
    if (kind.Event) {
        const bool isOpen = EnterActivity(*kind.Event);
        if (!isOpen) SimTools::Refuse("Event_Later");
        return isOpen;
    }
    if (kind.IsFought) return UIManager::Ins().ShowWindowWithName(campaign);
    if (kind.Section) return GoTo(*kind.Section);
    return kind.Way && GoTo(*kind.Way);
}

}
