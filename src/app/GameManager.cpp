#include "app/GameManager.h"

#include "meta/model/DivineTreeManager.h"
#include "meta/model/HeroRoleManager.h"
#include "meta/model/SimDataManager.h"
#include "meta/model/TimeManager.h"
#include "meta/profile/PlayerManager.h"
#include "meta/services/DataManager.h"
#include "meta/services/GuideManager.h"
#include "meta/services/LanguageManager.h"
#include "meta/services/SettingManager.h"
#include "meta/services/SoundManager.h"
#include "meta/services/StoryManager.h"

namespace MainGame {

// By priority. Equal ones stay as they stand here.
GameManager::GameManager() {
    AddManager(DataManager::Ins());
    AddManager(PlayerManager::Ins());
    AddManager(SettingManager::Ins());
    AddManager(LanguageManager::Ins());
    AddManager(SoundManager::Ins());
    AddManager(GuideManager::Ins());
    AddManager(StoryManager::Ins());
    AddManager(ZavUroz::SimDataManager::Ins());
    AddManager(ZavUroz::HeroRoleManager::Ins());
    AddManager(ZavUroz::DivineTreeManager::Ins());
    AddManager(ZavUroz::TimeManager::Ins());
    Init();
}

}
