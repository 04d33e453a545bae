#pragma once

#include "meta/common/Define.h"

#include <array>

// Fixed numbers and names of the rules, grouped by feature. What is balanced stands in the config tables instead.
namespace ZavUroz {

namespace ItemId {
inline constexpr int Gold = 100001;
inline constexpr int Diamond = 100002;
inline constexpr int Ticket = 100003;
inline constexpr int Exp = 100004;
inline constexpr int DailyActivity = 100005;
inline constexpr int WeeklyActivity = 100006;
inline constexpr int SevenDayActivity = 100007;
inline constexpr int ArenaTicket = 100008;
inline constexpr int Wood = 100100;
inline constexpr int Food = 100101;
inline constexpr int Stone = 100102;
inline constexpr int Gene = 100127;
inline constexpr int HouseDrawings = 100133;
inline constexpr int CarnivalItems = 103001;
inline constexpr int RichActivity = 103101;
inline constexpr int RichDice = 103102;
inline constexpr int RichMiracleDice = 103103;
inline constexpr int VipWeekCard = 103302;
inline constexpr int VipMonthCard = 103303;
inline constexpr int VipSeasonCard = 103304;
inline constexpr int VipForeverCard = 103305;
inline constexpr int ActivityExp = 104002;
inline constexpr int CombatCoin = 109999;
}

// What the app was started with. The boot sequence fills it; it lasts as long as the app.
struct CommonConfig {
    bool isGuide{true};                    // the tutorial runs
    bool GMOrderEnable{};                  // the developer panel is there
    int InitLanguage{-1};                  // a forced language; below 0: the player's own
    ZavUroz::OpenSimState OpenSimState{};  // what the city opens when it is entered next
};
namespace SceneConfig {
inline constexpr const char* SimSceneName = "City";
inline constexpr const char* CombatSceneName = "XScene";
}

namespace GameConfig {
inline constexpr float PERCENT_B = 100;
inline constexpr float PERCENT_W = 10000;

struct IdAndCount {
    int id;
    int count;
};
inline constexpr IdAndCount WarehouseInitRes[] = {  // what a new player has; 0 of everything else
    {ItemId::Gold, 1000}, {ItemId::Diamond, 100}, {ItemId::Ticket, 30}, {100129, 1}, {100106, 1}, {ItemId::Gene, 1}};

struct Speed {
    float shown;
    float timeScale;
};
inline constexpr Speed CombatSpeed[] = {{1, 1.2f}, {2, 1.8f}};

// A reward is an id and a count; the range tells what it is.
namespace IdArea {
inline constexpr int ItemsMin = 100000, ItemsMax = 199999;
inline constexpr int HeroMin = 500000, HeroMax = 599999;
inline constexpr int FruitMin = 1000000, FruitMax = 9999999;
}

namespace Input {
inline constexpr float LongPressTime = 0.3f;  // seconds
}

// Campaign, city and player
namespace Level {
inline constexpr int RefreshTime = 1200;  // seconds until the next ticket
inline constexpr int TicketLimit = 30;
}
namespace PlayerConfig {
inline constexpr int NameMaxLength = 12;
inline constexpr int ChangeNameDiamond = 100;
inline constexpr int ReStartTime = 300;  // seconds
}
namespace CityScene2 {  // the city's camera
inline constexpr float MinSize = 4, MaxSize = 9, DefaultSize = 6;
inline constexpr float SpeedCoeffient = 0.1f;
inline constexpr std::array<float, 4> MinSizeBound{15.36f, -15.51f, -28.97f, 31.01f};
inline constexpr std::array<float, 4> MaxSizeBound{10.36f, -7.5f, -10.45f, 28.17f};
}
namespace AddResAnim {  // flying icons
inline constexpr float Radius = 2;
inline constexpr float Fluctuation = 0.5f;
inline constexpr int Interval = 1;
inline constexpr int Delay = 200;  // ms
inline constexpr float FlyTime = 1;
inline constexpr float FlayInterval = 50;
inline constexpr eng::Vec2 IconSize{70, 70};
}
namespace TaskConfig {
inline constexpr float ArrowTime = 3;
inline constexpr int MinLv = 1, MaxLv = 500, ChapterLv = 2;
inline constexpr float NoOpsTime = 5, ClickInterval = 0.6f;
inline constexpr float ReceiveAnim = 0.2f, UpAnim = 0.2f, ResizeAnim = 0.1f;
}
namespace Community {
inline constexpr int FacebookAward = 300, FeedbackAward = 200;  // diamonds
}
namespace RewardLv {
inline constexpr int SettingFacebook = 10000, Email = 4;
}
namespace OldUser {  // the notice for players of the first releases
inline constexpr int RewardDropId = 10109;
inline constexpr const char* AnnouncementLanguageKey_Google = "Notice_text_Google";
inline constexpr const char* AnnouncementLanguageKey_Apple = "Notice_text_Apple";
inline constexpr const char* AnnouncementTitle = "Notice_title";
inline constexpr const char* AnnouncementBtnCaption = "Notice_obtain";
inline constexpr const char* Announcement = "Notice_tips";
inline constexpr int AnnouncementDalyTime = 1000;  // ms
}
namespace GMcode {  // the developer panel
inline constexpr int AddedDiamondNum = 10000;
inline constexpr int AddedGoldNum = 100000000;
inline constexpr IdAndCount ResList[] = {{ItemId::Ticket, 3000},
                                         {ItemId::ArenaTicket, 1},
                                         {ItemId::Food, 20000},
                                         {ItemId::Stone, 20000},
                                         {100103, 2000},
                                         {100104, 2000},
                                         {100105, 2000},
                                         {100106, 2000},
                                         {100107, 2000},
                                         {100108, 2000},
                                         {ItemId::Gene, 100},
                                         {102101, 100},
                                         {102102, 100},
                                         {102103, 100},
                                         {102104, 100},
                                         {102105, 100},
                                         {102106, 100},
                                         {100129, 10},
                                         {100130, 10},
                                         {100131, 10},
                                         {105101, 1},
                                         {105102, 1},
                                         {105103, 1},
                                         {ItemId::HouseDrawings, 1000},
                                         {100134, 1000},
                                         {107001, 10},
                                         {104010, 1000}};
}

// Shop and offers
namespace Purchase {
inline constexpr const char* CurrencySymbol = "$";
inline constexpr int MonthCardBaseId = 2, MonthCardHighId = 3;
inline constexpr int FundBaseMoneyId = 4, FundPremiumMoneyId = 5;
inline constexpr int SeasonPassBaseId = 15, SeasonPassHighId = 16;
}
namespace Ads {  // times a day, and what one gives
inline constexpr int FreeDimondTimes = 1, AdDiamondTimes = 2, FreeGoldTimes = 1, AdGoldTimes = 3, AdTicketTimes = 3;
inline constexpr int AdDiamondCombatCoin = 30, AdGoldRewarded = 5000, AdTicket = 5, DiamondTicket = 15;
inline constexpr int AdNormalBox = 1, AdSuperiorBox = 1, AdPetBox = 1;
inline constexpr int TrialSweepAdTimes = 1, DiamondBuyTicketTimes = 3, AFKADTimes = 1;
}
namespace PiggyBank {
inline constexpr int ConsumeDiamonds = 2000;
}
namespace SeasonPass {
inline constexpr int SeasonDays = 28;
inline constexpr int BuyExpPrice = 100;
inline constexpr int DailyTaskExp = 10, WeeklyTaskExp = 20;
inline constexpr std::int64_t StartDateTime = 1711324800;  // 2024-03-25 00:00 UTC
}
namespace ActivitySwitch {  // days
inline constexpr int CarnivalDuration = 30, CarnivalTaskDuration = 27, RelicDuration = 30;
}
namespace Turntable {  // the wheel's lights; seconds and times
inline constexpr int TurnStartFlashNum = 5;
inline constexpr float TurnStartFlashShowTime = 0.12f, TurnStartFlashHideTime = 0.12f;
inline constexpr int TurnStartRotateNum = 1;
inline constexpr float TurnStartMoveTime = 0.005f, TurnStartStayTime = 0.05f;
inline constexpr int IdleTurnFlashNum = 1;
inline constexpr float SelectingMoveTime = 0.005f, SelectingStayTime = 0.08f, SelectedStayTime = 0.5f;
inline constexpr int SelectedIdleNum = 1;
inline constexpr float FlyTime = 0.5f, FlyTimeDur = 0.1f;
inline constexpr float TurnResultIntervalTime = 0.3f, TurnResultShowTime = 0.3f;
}

// Battles
namespace Combat {  // a struck monster lights up
inline constexpr float flashTime = 0.2f, flashAlpha = 1, flashPower = 2;
}
namespace Skill {
inline constexpr int NeedUseLastSkillWhenDead = 9005040;
}
namespace SkillDmgIncConfig {
inline constexpr int IncValue = 1000;  // of 10,000
}
namespace PVPConfig {
inline constexpr int PVPCommonLevelId = 1001;
}
namespace DailyChallengeConfig {
inline constexpr int TicketCost = 5;
inline constexpr int FreeDailyChallengTimes = 2, ExtraDailyChallengTimes = 1;
inline constexpr int ExtraCostId = ItemId::Diamond, ExtraCostCount = 100;
inline constexpr int RewardAddLayer = 5, RewardAddNum = 0;
inline constexpr std::array FirstBuffList{400108, 400201, 400204, 400207};  // SkillListCfg, on the first day
}
namespace PotatoStory {  // the battle that is a story
inline constexpr int PotatoPlotLevel = 3;
inline constexpr int PotatoHeroCID = 511999;
inline constexpr int StoryId1 = 10001, StoryId2 = 20001, StoryId3 = 30001, StoryId4 = 60001, StoryId5 = 50001;
inline constexpr int PreWave = 3;
inline constexpr int LeastCount = 2;
inline constexpr int SkillRate = 12000;
inline constexpr int StoryPotatoSkill = 10020, StoryPotatoEffectId = 8, StoryPotatoBornEffectId = 54;
inline constexpr float StoryLastBossBloodHp = 0.2f;
inline constexpr std::array StoryXWaveConfig{0, 4, 500, 1};  // an entry of XWaveCfg.CreatRate
}

// The tutorial: its steps, and what its first battles offer
namespace Guide {
inline constexpr int Guide101 = 101, Guide102 = 102, Guide103 = 103, Guide104 = 104, Guide105 = 105;
inline constexpr int Guide106 = 106, Guide107 = 107, Guide108 = 108, Guide109 = 109, Guide110 = 110;
inline constexpr int Guide111 = 111, Guide112 = 112, Guide113 = 113, Guide114 = 114, Guide115 = 115;
inline constexpr int ShopGuideId = 10001, ChallengeGuideId = 20001, TowerBoxGuideId = 40001, PastWarGuideId = 50001;
inline constexpr int GardenGuideId = 30001, GardenEndGuideId = 30008;
inline constexpr int HeroGuideId = 60001, TalentGuideId = 80001;
inline constexpr int DevilGuideStartId = 90001, DevilGuide90005 = 90005, DevilGuide90006 = 90006,
                     DevilGuideEndId = 90007;
inline constexpr float Delay = 0.7f;  // seconds before a tap counts
inline constexpr int MonsterGuideLv = 2;
inline constexpr std::array AddCoinWithLayer{10, 0, 0};

struct Offer {  // kind of backpack item (1 purse, 2 cell, 10 hero) and its id
    int type;
    int id;
};
inline constexpr Offer RefreshRole[][3] = {
    {{10, 506001}, {10, 501001}, {10, 502001}},
    {{10, 506001}, {10, 507001}, {1, 101}},
    {{2, 203}, {10, 506001}, {1, 101}},
    {{10, 501001}, {10, 506001}, {1, 101}},
};
}
}
}
