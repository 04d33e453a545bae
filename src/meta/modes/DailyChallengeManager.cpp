#include "meta/modes/DailyChallengeManager.h"

#include "data/LocalDataManager.h"
#include "data/sdk/TABattleParams.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/settings/LanguageManager.h"
#include "meta/shop/AdOffer.h"
#include "meta/shop/Goods.h"
#include "meta/tables/LevelTables.h"

#include <numeric>

namespace ZavUroz {
using namespace GameConfig::DailyChallengeConfig;
using TaskDefine::TaskBoxState;

namespace {

constexpr int normal = 1;                                     // FightDayCfg.Difficulty
constexpr int onDailyChallenges = 3, film = 0, diamonds = 1;  // tili_comsume_way, fight_day_buy_type

const Listed dot{RedDot{PlayerSystemUnlock::FightDay, [] { return DailyChallengeManager::Ins().HasSomethingToDo(); }}};

template <class T> const T& AnyOf(const std::vector<T>& list) {
    return list[std::size_t(eng::ins<eng::Random>().number(0, int(list.size())))];
}

// One more that is not in the list yet, and that nothing in it excludes. Where nobody is left the list stays shorter.
void Draw(Ints& list, Ints from, const IntRows& clashes = {}) {
    std::erase_if(from, [&](int candidate) {
        return std::ranges::any_of(list, [&](int drawn) {
            return drawn == candidate || std::ranges::any_of(clashes, [&](const Ints& group) {
                       return std::ranges::count(group, drawn) && std::ranges::count(group, candidate);
                   });
        });
    });
    if (!from.empty()) list.push_back(AnyOf(from));
}

}

DailyChallengeManager::DailyChallengeManager() : Data(LocalDataManager::Ins().GetData<DailyChallengeData>()) {}

void DailyChallengeManager::Init() {
    TimeManager::Ins().OnNewDay(NewDayStep::DailyChallenge, [this](bool isNewWeek) { ResetData(isNewWeek); });
    if (!Data.IsChallenged) RandomBuff();
}

const FightDayCfg& DailyChallengeManager::GetCurDifficultyCfg() const {
    static const FightDayCfg none{};
    const auto& rows = TableManager::Ins().Rows<FightDayCfg>();
    const auto row = std::ranges::find(rows, normal, &FightDayCfg::Difficulty);
    return row == rows.end() ? none : *row;
}

// ---- What a day is made of ----

void DailyChallengeManager::RandomBuff() {
    if (!Data.IsChallenged) {
        Data.BuffList = Ints(FirstBuffList.begin(), FirstBuffList.end());
        Data.IsChallenged = 1;
        return;
    }
    const auto& row = GetCurDifficultyCfg();
    Ints cards;
    Draw(cards, row.BuffGood);
    for (const auto& each : TableManager::Ins().Rows<FightDayCfg>()) Draw(cards, each.BuffBad, row.ClashSkill);
    Data.BuffList = cards;
}

void DailyChallengeManager::CheckContent() {
    const auto& row = GetCurDifficultyCfg();
    const auto& maps = TableManager::Ins().Rows<MapTitleCfg>();
    if (!Data.BossList->empty() || row.Monster.empty() || maps.empty()) return;
    Data.MonsterList = AnyOf(row.Monster);
    Ints bosses;
    for (const Ints& candidates : row.Boss) Draw(bosses, candidates);
    Data.BossList = bosses;
    Data.MapLevelID = maps[std::size_t(eng::ins<eng::Random>().number(0, int(std::ssize(maps))))].ID;
    Data.ChallengeLevel = *SimDataManager::Ins().LevelDB.CurrentLevel;
}

void DailyChallengeManager::ResetData(bool isNewWeek) {
    if (isNewWeek) Data.MaxLayerWeekly = 0;
    Data.Score = Data.MaxLayerDaily = Data.BuyTimes = Data.ChallengeLevel = 0;
    Data.ChallengeTimes = FreeDailyChallengTimes;
    Data.MapLevelID = 1;
    Data.MonsterList = Data.BossList = Ints{};
    Data.BoxRewardList = Ints(GetCurDifficultyCfg().RewardWave.size());
    if (PlayerManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::FightDay, nullptr, true)) RandomBuff();
}

// ---- Tries ----

int DailyChallengeManager::CalScoreByWave(int wave) const {
    const Ints& score = GetCurDifficultyCfg().Score;
    return std::accumulate(score.begin(), score.begin() + std::clamp(wave, 0, int(score.size())), 0);
}

DailyChallengeState DailyChallengeManager::GetState() const {
    if (Data.ChallengeTimes >= 1) return DailyChallengeState::Challengeable;
    return Data.BuyTimes < ExtraDailyChallengTimes ? DailyChallengeState::Purchasable
                                                   : DailyChallengeState::UnChallengeable;
}

bool DailyChallengeManager::Challenge(Way way) {
    CheckContent();
    if (Data.ChallengeTimes < 1 ||
        !SimDataManager::Ins().Spend(ItemId::Ticket, TicketCost, Reason::DailyChallengeConsume))
        return false;
    PlayerManager::Ins().PlayerData.DailyChallengeTimes += 1;
    Data.ChallengeTimes -= 1;
    eng::ins<eng::Events>().send(EventConfig::OnDailyChallenge);
    TASDK::Ins().Track(ta::TiliConsume{.tili_consume_num = TicketCost, .tili_comsume_way = onDailyChallenges});
    TASDK::Ins().Track(
        ta::FightDayStart{.fight_day_difficulty = normal,
                          .fight_day_buff = Data.BuffList,
                          .fight_day_monster = Data.MonsterList,
                          .hero_combination = HeroRoleManager::Ins().GetHeroCidAndLvList(),
                          .fight_day_times = FreeDailyChallengTimes + Data.BuyTimes - Data.ChallengeTimes,
                          .fight_day_way = int(way),
                          .fight_day_mainlevel = Data.ChallengeLevel,
                          .fight_day_highwave = Data.MaxLayerDaily});
    return true;
}

bool DailyChallengeManager::Sweep() {
    const auto* level = TableManager::Ins().Row<XLevelCfg>(SimDataManager::Ins().LevelDB.CurrentLevel);
    if (Data.MaxLayerWeekly < 1 || !level || !Goods::CanGiveDrop(level->WaveReward)) return false;
    if (!Challenge(Way::Sweep)) return false;
    Data.Score += CalScoreByWave(Data.MaxLayerWeekly);
    ShowRewardStruct finds;
    for (int wave = 0; wave < Data.MaxLayerWeekly; wave++)
        RewardTools::MergeIntDic(finds.RewardDic, RewardTools::RollDrop(level->WaveReward).items);
    finds.IsMerge = finds.IsAddRwd = true;
    if (!finds.RewardDic.empty()) SimTools::ShowReward(finds, "Sweep_DailyChallenge");
    return true;
}

void DailyChallengeManager::AddResult(int waves) {
    Data.Score += CalScoreByWave(waves);
    Data.MaxLayerWeekly = std::max({*Data.MaxLayerWeekly, waves, 1});
}

bool DailyChallengeManager::BuyTry() {
    if (GetState() != DailyChallengeState::Purchasable) return false;
    if (SimTools::RefuseLack(ExtraCostId, ExtraCostCount, "TIPS_PURCHASE_FAIL")) return false;
    SimDataManager::Ins().Spend(ExtraCostId, ExtraCostCount, Reason::DailyChallengeBuyChallengeTimes);
    Data.ChallengeTimes += 1;
    Data.BuyTimes += 1;
    TASDK::Ins().Track(ta::FightDayBuy{.fight_day_buy_type = diamonds});
    return true;
}

eng::Task<bool> DailyChallengeManager::WatchForTry() {
    return FGUI::ADTool::Ins().CheckOrShowAdConfirmDialog(
        LanguageManager::Ins().GetString("AD_WATCH_DailyChallenge"), [this] {
            Data.ChallengeTimes += 1;
            Data.BuyTimes += 1;
            TASDK::Ins().Track(ta::FightDayBuy{.fight_day_buy_type = film});
        });
}

// ---- Boxes ----

TaskBoxState DailyChallengeManager::GetBoxState(int box) const {
    const std::size_t place = std::size_t(box);
    if (place < Data.BoxRewardList->size() && (*Data.BoxRewardList)[place]) return TaskBoxState::Opened;
    const Ints& points = GetCurDifficultyCfg().RewardWave;
    return place < points.size() && Data.Score >= points[place] ? TaskBoxState::Available : TaskBoxState::Deficiency;
}

bool DailyChallengeManager::ReceiveBox(int box, eng::Vec3 from) {
    const auto& row = GetCurDifficultyCfg();
    const std::size_t place = std::size_t(box);
    if (GetBoxState(box) != TaskBoxState::Available || place >= row.Reward.size()) return false;
    if (!Goods::CanGiveDrop(row.Reward[place])) return false;  // it waits for its table
    auto& taken = Data.BoxRewardList.Edit();
    if (taken.size() <= place) taken.resize(place + 1);
    taken[place] = 1;
    ShowRewardStruct gift;
    gift.Type = ShowRewardType::FlyAnim;
    gift.RewardDic = RewardTools::RollDrop(row.Reward[place]).items;
    gift.PosList.assign(gift.RewardDic.size(), from);
    gift.IsFly = gift.IsUpSpring = gift.IsAddRwd = true;
    SimTools::ShowReward(gift, Reason::DailyChallengeBoxReceive);
    return true;
}

bool DailyChallengeManager::HasSomethingToDo() const {
    const auto& row = GetCurDifficultyCfg();
    if (Data.ChallengeTimes == FreeDailyChallengTimes || !row.ID) return true;
    for (int box = 0; box < std::ssize(row.RewardWave); box++)
        if (GetBoxState(box) == TaskBoxState::Available) return true;
    return false;
}

}
