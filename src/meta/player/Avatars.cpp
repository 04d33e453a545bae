#include "data/TableManager.h"
#include "framework/GameFacade.h"
#include "framework/TesselLog.h"
#include "meta/common/GameRules.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/tables/ItemTables.h"

// The face that the player shows to others: his name, an avatar and a frame around it.
using namespace ZavUroz;

namespace MainGame {
namespace {

enum class AvatarUnlockType { Default, HeroGet, StagePass, ItemGet };  // PlayerIconCfg.LockWay

bool IsWon(const PlayerIconCfg& icon) {
    const int wanted = icon.WayParameter;
    switch (AvatarUnlockType(icon.LockWay)) {
    case AvatarUnlockType::Default: return true;
    case AvatarUnlockType::HeroGet:
        return std::ranges::any_of(*HeroSystemData::Ins().AllHeros,
                                   [wanted](const auto& hero) { return hero.value.Cid == HeroCid{wanted}; });
    case AvatarUnlockType::StagePass: return wanted <= CommonTools::GetCurPassLv();
    case AvatarUnlockType::ItemGet: return SimDataManager::Ins().GetResItemNum(wanted) > 0;
    }
    return false;
}

}

std::string PlayerManager::GetPlayerName() {
    constexpr std::size_t shown = 6;  // letters
    if (!PlayerData.NickName->empty()) return PlayerData.NickName;
    std::string id = GameFacade::Ins().UID;
    if (id.empty()) {
        id = std::to_string(eng::ins<eng::Random>().number(100000, 100000000));
        TesselLog::LogError("uid为空，使用随机数作为uid (no account: a name by chance)");
    }
    if (id.size() > shown) id.erase(0, id.size() - shown);
    PlayerData.NickName = "Player" + id;
    return PlayerData.NickName;
}

void PlayerManager::UpdateAvatorUnlockState() {
    for (const auto& icon : TableManager::Ins().Rows<PlayerIconCfg>()) {
        if (PlayerData.UnlockAvatarList->has(icon.ID) || !IsWon(icon)) continue;
        PlayerData.UnlockAvatarList.Edit()[icon.ID] = true;
        if (icon.LockWay != int(AvatarUnlockType::Default)) PlayerData.NewUnlockAvatarList.Edit()[icon.ID] = true;
    }
}

const PlayerIconCfg* PlayerManager::GetIconCfgOrDefault(int id, PlayerIconType type) {
    auto& tables = TableManager::Ins();
    if (const auto* icon = id ? tables.Find<PlayerIconCfg>(id) : nullptr) return icon;
    for (const auto& icon : tables.Rows<PlayerIconCfg>())
        if (icon.Type == int(type) && icon.LockWay == int(AvatarUnlockType::Default)) return &icon;
    return nullptr;
}

const PlayerIconCfg* PlayerManager::Chosen(Prop<int>& id, PlayerIconType type) {
    if (id != 0) return TableManager::Ins().Row<PlayerIconCfg>(id);
    const auto* icon = GetIconCfgOrDefault(0, type);
    if (icon) id = icon->ID;
    return icon;
}

void PlayerManager::UseIcon(const PlayerIconCfg& icon) {
    if (!PlayerData.UnlockAvatarList->has(icon.ID)) return;
    auto& used = icon.Type == int(PlayerIconType::Avatar) ? PlayerData.AvatarID : PlayerData.AvatarFrameID;
    used = icon.ID;
    FaceChanged();
}

bool PlayerManager::HasIconOf(int item) {
    return std::ranges::any_of(TableManager::Ins().Rows<PlayerIconCfg>(), [item](const PlayerIconCfg& icon) {
        return icon.LockWay == int(AvatarUnlockType::ItemGet) && icon.WayParameter == item && IsWon(icon);
    });
}

int PlayerManager::RenamePrice() const {
    return PlayerData.ChangeNameTimes ? GameConfig::PlayerConfig::ChangeNameDiamond : 0;
}

void PlayerManager::Rename(std::string name) {
    PlayerData.ChangeNameTimes += 1;
    PlayerData.NickName = std::move(name);
    FaceChanged();
}

const PlayerIconCfg* PlayerManager::GetPlayerAvatar() { return Chosen(PlayerData.AvatarID, PlayerIconType::Avatar); }
const PlayerIconCfg* PlayerManager::GetPlayerAvatarFrame() {
    return Chosen(PlayerData.AvatarFrameID, PlayerIconType::Frame);
}

}
