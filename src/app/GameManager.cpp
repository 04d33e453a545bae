#include "app/GameManager.h"

#include "battle/scene/BaseBattle.h"
#include "meta/activities/ActivityTaskManager.h"
#include "meta/activities/GiftChainManager.h"
#include "meta/activities/OperationActivityManager.h"
#include "meta/activities/RankedBoss.h"
#include "meta/activities/SeasonPassManager.h"
#include "meta/common/TimeManager.h"
#include "meta/garden/GardenManager.h"
#include "meta/guide/GuideManager.h"
#include "meta/guide/StoryManager.h"
#include "meta/hero/DivineTreeManager.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/items/SimDataManager.h"
#include "meta/items/TicketClock.h"
#include "meta/modes/ArenaManager.h"
#include "meta/modes/DailyChallengeManager.h"
#include "meta/modes/PastWarsManager.h"
#include "meta/modes/PvPManager.h"
#include "meta/modes/TeamUpManager.h"
#include "meta/people/FriendManager.h"
#include "meta/people/MailManager.h"
#include "meta/player/FuncPushManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/settings/SettingManager.h"
#include "meta/settings/SoundManager.h"
#include "meta/shop/ShopManager.h"
#include "meta/tables/DataManager.h"
#include "meta/tasks/TaskManager.h"

namespace MainGame {

// They are called in this order.
GameManager::GameManager() {
    AddManager(DataManager::Ins());
    AddManager(PlayerManager::Ins());
    AddManager(ZavUroz::ShopManager::Ins());
    AddManager(SettingManager::Ins());
    AddManager(LanguageManager::Ins());
    AddManager(ZavUroz::FuncPushManager::Ins());
    AddManager(SoundManager::Ins());
    AddManager(ZavUroz::DailyChallengeManager::Ins());
    AddManager(GuideManager::Ins());
    AddManager(StoryManager::Ins());
    AddManager(ZavUroz::TeamUpManager::Ins());
    AddManager(ZavUroz::SimDataManager::Ins());
    AddManager(ZavUroz::TaskManager::Ins());
    AddManager(ZavUroz::PastWarsManager::Ins());
    AddManager(ZavUroz::OperationActivityManager::Ins());
    AddManager(ZavUroz::GiftChainManager::Ins());
    AddManager(ZavUroz::SeasonPassManager::Ins());
    AddManager(ZavUroz::ActivityTaskManager::Ins());
    AddManager(ZavUroz::HeroRoleManager::Ins());
    AddManager(ZavUroz::MailManager::Ins());
    AddManager(ZavUroz::ArenaManager::Ins());
    AddManager(ZavUroz::PvPManager::Ins());
    AddManager(ZavUroz::DivineTreeManager::Ins());
    AddManager(ZavUroz::ActiveDevilManager::Ins());
    AddManager(ZavUroz::ActiveMixManager::Ins());
    AddManager(ZavUroz::FriendManager::Ins());
    AddManager(ZavUroz::TimeManager::Ins());
    AddManager(ZavUroz::TicketClock::Ins());
    AddManager(ZavUroz::GardenManager::Ins());
    AddManager(DAded::BattleManager::Ins());
    Init();
}

}
