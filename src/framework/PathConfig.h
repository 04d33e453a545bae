#pragma once

#include "framework/Names.h"

#include <string>
#include <vector>

namespace Tessel {

// Where the object files of battles and of the garden lie, without their ending.
namespace PathConfig {
inline constexpr const char* FlowerpotSpinePath = "Prefabs/Garden/Flowerpot";
inline constexpr const char* SeedSpinePath = "Prefabs/Garden/Seed";
inline constexpr const char* SeedlingSpinePath = "Prefabs/Garden/Seedling";
inline constexpr const char* GardenHeroSpinePath = "Prefabs/Garden/Heros/{0}";
inline constexpr const char* BeeSpinePath = "Prefabs/Garden/Bee";
inline constexpr const char* GardenBubblePath = "Prefabs/Garden/GardenBubble";

inline std::string GetBuiltGroupPath(const std::string& key) { return "Prefabs/X_Prefab/BulletGroup/" + key; }
inline std::string GetBulltPath(const std::string& key) { return "Prefabs/X_Prefab/Bullet/" + key; }
inline std::string GetHeroModelPath(const std::string& model) { return "Prefabs/X_Prefab/Heros/" + model; }
inline std::string GetMonsterPath(const std::string& model) { return "Prefabs/X_Prefab/Monsters/" + model; }
inline std::string GetFootprintPath() { return "Prefabs/X_Prefab/Others/Foots"; }

// Nothing lies here, and nothing asks for it today.
inline constexpr const char* CagePath = "Prefabs/Garden/Cage";
inline constexpr const char* FrozenTexName = "iceTex";
inline constexpr const char* PetrochemicalTexName = "petrifaction";
inline std::string GetWeaponPath(const std::string& name) { return "Prefabs/X_Prefab/Weapons/" + name; }
inline std::string GetPetPath(const std::string& name) { return "Prefabs/X_Prefab/Pets/" + name; }
inline std::string GetEventFlagPath() { return "Prefabs/X_Prefab/Others/EventFlag"; }
inline std::string GetStoryEventPath() { return "Prefabs/X_Prefab/Others/Bullet_StoryEvent"; }
inline std::string GetCicadaPupaPath() { return "Prefabs/X_Prefab/Monsters/Monster1009"; }
inline std::string GetSheepPath() { return "Prefabs/X_Prefab/ShapeShift/Sheep"; }
inline std::string GetSupplyTankPath() { return "Prefabs/X_Prefab/Supply/SupplyTank"; }
inline std::string GetSupplyTankImgPath(const std::vector<std::string>& closedAndOpen, bool isClose) {
    const std::size_t i = isClose ? 0 : 1;
    return i < closedAndOpen.size() ? "Texture/X_Texture/Supply/" + closedAndOpen[i] + ".png" : "";
}
inline std::string GetpetrifactionMaterialPath() { return "Texture/X_Texture/Battle/petrifaction.png"; }
inline std::string GetFrozenMaterialPath() { return "Texture/X_Texture/Battle/iceTex.png"; }
}

// Addresses of the pictures and cells of UI packages; the item's name follows.
namespace PathDF {
inline constexpr const char* Common = "ui://Common/";
inline constexpr const char* XCommon = "ui://XCommon/";
inline constexpr const char* ChapterInterludeWin = "ui://ChapterInterludeWin/";

// Nothing asks for these today.
inline constexpr const char* FontsRes = "FontsRes/TMP/";
inline constexpr const char* FguiPre = "ui://";
inline constexpr const char* City = "ui://CityWin/";
inline constexpr const char* PastWarsWin = "ui://PastWarsWin/";
inline constexpr const char* DivineTreeWin = "ui://DivineTreeWin/";
inline constexpr const char* DivineTreeDetailWin = "ui://DivineTreeDetailWin/";
inline constexpr const char* FeedbackWin = "ui://FeedbackWin/";
inline constexpr const char* FundWin = "ui://FundWin/";
inline constexpr const char* GiftPackPushWin = "ui://GiftPackPushWin/";
inline constexpr const char* HeroInfoWin = "ui://HeroInfoWin/";
inline constexpr const char* ShopWin = "ui://ShopWin/";
inline constexpr const char* XWaveSettlement = "ui://X_WaveSettlementWin/";
inline constexpr const char* XMainView = "ui://X_MainView/";
inline constexpr const char* BossTreasureWin = "ui://BossTreasureWin/";
inline constexpr const char* AdMonthCardWin = "ui://AdMonthCardWin/";
}
namespace PathConfig {
inline std::string GetCommonIconPath(const std::string& name) { return PathDF::Common + name; }
inline std::string GetXCommonIconPath(const std::string& name) { return PathDF::XCommon + name; }
}
namespace TableName {
inline constexpr const char* XEquip = "XEquip";
}

}
