#include "ui/common/CityEntry.h"

#include "framework/UIManager.h"
#include "meta/player/PlayerManager.h"
#include "ui/city/MainTagWindow.h"
#include "ui/shop/ShopWindow.h"

namespace ZavUroz {
namespace {

const CityEntry* Find(PlayerSystemUnlock system) {
    for (auto* entry = Listed<CityEntry>::first; entry; entry = entry->next)
        if (entry->System == system) return entry;
    return nullptr;
}

}

bool GoTo(EMainBtnTag tag) {
    auto* bar = UIManager::Ins().GetWindow<MainTagPresenter>();
    return bar && bar->BottomTagChange(tag);
}

bool GoTo(EShopModule section) {
    if (!GoTo(EMainBtnTag::Shop)) return false;
    if (auto* shop = UIManager::Ins().GetWindow<ShopPresenter>()) shop->Lead(section);
    return true;
}

bool GoTo(PlayerSystemUnlock system) {
    const auto* entry = Find(system);
    if (const auto* tag = TabOf(system); tag && !entry) return GoTo(*tag);
    auto& player = PlayerManager::Ins();
    SystemUnlockStruct why;
    const bool isOpen = player.CheckSystemUnlock(system, &why, true);
    if (!isOpen)
        player.SystemUnlockHud(why, true, true);
    else if (entry)
        entry->Open();
    return isOpen;
}

bool CanGoTo(PlayerSystemUnlock system) { return TabOf(system) || Find(system); }

}
