#include "meta/activities/OperationActivityManager.h"

#include "data/LocalDataManager.h"
#include "data/sdk/TAEvents.h"
#include "data/TableManager.h"
#include "engine/time.h"
#include "framework/SceneManager.h"
#include "meta/common/GameConfig.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"

#include <algorithm>
#include <fmt/format.h>

namespace ZavUroz {

namespace {

constexpr std::int64_t day = 86400;

const Activity* RulesOf(EActivityType type) {
    for (auto* rules = Listed<Activity>::first; rules; rules = rules->next)
        if (rules->Type == type) return rules;
    return nullptr;
}

const ActiveCenterCfg* FindRow(int id) { return TableManager::Ins().Find<ActiveCenterCfg>(id); }
EActivityType TypeOf(const ActiveCenterCfg& round) { return EActivityType(round.ActiveType); }

// None: it never begins, or there is a slip in the table.
std::optional<eng::Date> TimeOf(const ActiveCenterCfg& round) { return eng::parseDate(round.Time, "yyyyMMddHHmm"); }
std::int64_t StartOf(const ActiveCenterCfg& round) {
    constexpr std::int64_t utc8 = 28800;
    return eng::toUnix(TimeOf(round).value()) - utc8;
}
std::int64_t EndOf(const ActiveCenterCfg& round) { return StartOf(round) + round.Duration * day; }

// Who reaches the level or the day later joins a round that is under way, and it ends for him as for all.
std::int64_t StartForHim(const ActiveCenterCfg& round) {
    if (round.RegisterDuration < 1) return StartOf(round);
    return std::max(StartOf(round), PlayerManager::Ins().GetRegistTimestamp() + round.RegisterDuration * day);
}
bool IsUnderWay(const ActiveCenterCfg& round) {
    if (!TimeOf(round)) return false;
    const std::int64_t now = TimeManager::Ins().GetCurSeconds();
    return StartForHim(round) <= now && now < EndOf(round);
}
bool IsOpen(const ActiveCenterCfg& round) {
    return PlayerManager::Ins().GetLv() >= round.NeedLevel && IsUnderWay(round);
}

// A slip in the table ends nothing before its time.
bool IsReadable(const ActiveCenterCfg* round) { return round && TimeOf(*round) && round->Duration > 0; }

void TakeItemsOf(const ActiveCenterCfg& round) {
    auto& ledger = SimDataManager::Ins();
    for (const int item : round.EndDeleteItem)
        if (const int count = ledger.GetResItemNum(item); count > 0)
            ledger.Spend(item, count, Reason::ActivityItemReset);
}

int NumberIn(const Texts& cells, std::size_t place) {
    return place < cells.size() ? std::atoi(cells[place].c_str()) : 0;
}

}

int GroupOf(const ActiveCenterCfg& round) { return NumberIn(round.GroupPara, 0); }
int PlaceInGroup(const ActiveCenterCfg& round) { return NumberIn(round.GroupPara, 1); }

OperationActivityManager::OperationActivityManager() : Data(LocalDataManager::Ins().GetData<OperationActivityData>()) {}

void OperationActivityManager::EnterScene(BaseScene* scene) {
    if (scene->Name != SceneConfig::SimSceneName) return;
    TimeManager::Ins().WhenSet([this] {
        if (SimTools::IsInCity()) UpdateAllOperationActivites();
    });
}

// Whatever ends does so before anything begins: the next round of a kind finds its block empty.
void OperationActivityManager::UpdateAllOperationActivites() {
    std::vector<EActivityType> over;
    for (const auto& [type, running] : *Data.ActivityDatas) {
        const auto* round = GetRound(EActivityType(type));
        const bool isOver = running.EndTimestamp <= TimeManager::Ins().GetCurSeconds();
        if (IsReadable(round) ? !IsOpen(*round) : isOver || IsDue(EActivityType(type)))
            over.push_back(EActivityType(type));
    }
    for (const auto type : over) Close(type);

    shows_.clear();
    eng::OrderedMap<int, const ActiveCenterCfg*> open;  // by kind, in the order of the table
    for (const auto& round : TableManager::Ins().Rows<ActiveCenterCfg>()) {
        if (!RulesOf(TypeOf(round))) continue;
        if (!round.Time.empty() && !TimeOf(round))
            eng::log(eng::Level::Error, fmt::format("event {} has no such start: {}", round.ID, round.Time));
        auto& current = open[round.ActiveType];
        if (!IsOpen(round)) continue;
        if (current)
            eng::log(eng::Level::Error, fmt::format("{}和{}活动时间重叠，请检查活动配置 (two rounds of a kind overlap)",
                                                    round.ID, current->ID));
        else
            current = &round;
    }
    for (const auto& [type, found] : open) {
        const auto* running = GetRound(EActivityType(type));
        if (IsActivityOpen(EActivityType(type)) && !IsReadable(running)) {
            eng::log(eng::Level::Error,
                     fmt::format("活动id{}注册时间和开始时间都没配 检查 (a running event without a start)",
                                 Data.ActivityDatas->find(type)->ActivityId));
            continue;
        }
        const auto* round = running ? running : found;
        if (!round) continue;
        if (!running) Open(*round);
        Data.ActivityDatas.Edit()[type].EndTimestamp = EndOf(*round);  // the table may have moved it
        AddShow(*round);
    }
    for (auto& show : shows_)
        std::ranges::stable_sort(show.ActivityTypes, {},
                                 [this](EActivityType type) { return PlaceInGroup(*GetRound(type)); });
    RedDots::Ins().Renew();
}

void OperationActivityManager::Open(const ActiveCenterCfg& round) {
    Data.ActivityDatas.Edit()[round.ActiveType] = {round.ID, EndOf(round)};
    if (const auto* rules = RulesOf(TypeOf(round)); rules->Begin) rules->Begin(round);
}

void OperationActivityManager::Close(EActivityType type) {
    const auto* rules = RulesOf(type);
    if (const auto* round = GetRound(type)) {
        ShowRewardStruct left;
        if (rules && rules->TakeLeft) left.RewardDic = RewardTools::RewardShowList2CommonItemDict(rules->TakeLeft());
        if (!left.RewardDic.empty()) SimTools::ShowReward(left, "");
        TakeItemsOf(*round);
    }
    Data.ActivityDatas.Edit().erase(int(type));
    if (rules && rules->End) rules->End();
}

void OperationActivityManager::AddShow(const ActiveCenterCfg& round) {
    const auto& group = round.GroupPara;
    const int id = GroupOf(round);
    if (!round.RoundID)
        eng::log(eng::Level::Error,
                 fmt::format("检查ActiveCenterCfg表 id{} 的RoundID字段 (a round without a RoundID)", round.ID));
    if (id && group.size() < 3)
        eng::log(eng::Level::Error,
                 fmt::format("检查activecener id{} GroupPara字段 (a group without a picture)", round.ID));
    const auto same = std::ranges::find(shows_, id ? id : round.ID, &ActivityShow::GroupId);
    if (same != shows_.end()) return same->ActivityTypes.push_back(TypeOf(round));
    ActivityShow show{.GroupId = round.ID,
                      .GroupRule = round.ActiveRule,
                      .GroupSumTitle = round.ActiveName,
                      .GroupOpenTitle = round.ActiveName,
                      .GroupShow = round.ActiveIcon,
                      .IsShowCount = round.CountDown == 1,
                      .Position = ActivePosition(round.Position),
                      .ActivityTypes = {TypeOf(round)}};
    if (id) {
        const auto cell = [&](std::size_t place) { return place < group.size() ? group[place] : std::string(); };
        show.IsGroup = true;
        show.GroupId = id;
        show.GroupShow = cell(2);
        show.GroupOpenTitle = cell(3);
        show.GroupUI = cell(4);
        show.GroupSumTitle = cell(5);
        show.GroupRule = cell(6);
    }
    shows_.push_back(std::move(show));
}

// ---- What runs ----

bool OperationActivityManager::IsActivityOpen(EActivityType type) const {
    return Data.ActivityDatas->find(int(type)) != nullptr;
}

const ActiveCenterCfg* OperationActivityManager::GetRound(EActivityType type) const {
    const auto* running = Data.ActivityDatas->find(int(type));
    const auto* row = running ? FindRow(running->ActivityId) : nullptr;
    return row && TypeOf(*row) == type ? row : nullptr;  // a newer table may have given its number to another event
}

int OperationActivityManager::GetMissingLevel(EActivityType type) const {
    for (const auto& round : TableManager::Ins().Rows<ActiveCenterCfg>())
        if (TypeOf(round) == type && IsUnderWay(round) && !IsOpen(round)) return round.NeedLevel;
    return 0;
}

std::int64_t OperationActivityManager::GetActivityEndTime(EActivityType type) const {
    const auto* running = Data.ActivityDatas->find(int(type));
    return running ? running->EndTimestamp : 0;
}

std::int64_t OperationActivityManager::GetSecondsLeft(EActivityType type) const {
    return std::max<std::int64_t>(GetActivityEndTime(type) - TimeManager::Ins().GetCurSeconds(), 0);
}

std::int64_t OperationActivityManager::GetSecondsIn(EActivityType type) const {
    const auto* round = GetRound(type);
    return IsReadable(round) ? TimeManager::Ins().GetCurSeconds() - StartOf(*round) : 0;
}
int OperationActivityManager::GetDayInActivity(EActivityType type) const { return int(GetSecondsIn(type) / day); }

bool OperationActivityManager::IsDue(EActivityType type) const {
    return std::ranges::any_of(TableManager::Ins().Rows<ActiveCenterCfg>(),
                               [type](const auto& round) { return TypeOf(round) == type && IsOpen(round); });
}

std::optional<int> OperationActivityManager::GetDaysToNext(EActivityType type) const {
    std::optional<int> days;
    const std::int64_t now = TimeManager::Ins().GetCurSeconds();
    for (const auto& round : TableManager::Ins().Rows<ActiveCenterCfg>()) {
        if (TypeOf(round) != type) continue;
        if (!TimeOf(round)) {
            if (!days) days = 0;
        } else if (const auto start = StartForHim(round); start > now && start < EndOf(round)) {
            const int left = int((start - now + day - 1) / day);
            if (!days || !*days || left < *days) days = left;
        }
    }
    return days;
}

BtnState OperationActivityManager::GetBtnState(EActivityType type) const {
    const auto* rules = RulesOf(type);
    if (!rules || !IsActivityOpen(type)) return BtnState::Lock;
    bool hasNews = false;
    if (rules->HasNews) eng::guarded([&] { hasNews = rules->HasNews(); });  // a slip in its table is its own affair
    return hasNews ? BtnState::ShowRedPonit : BtnState::HideRedPoint;
}

// ---- Buttons ----

const ActivityShow* OperationActivityManager::FindShow(int groupId) const {
    const auto show = std::ranges::find(shows_, groupId, &ActivityShow::GroupId);
    return show == shows_.end() ? nullptr : &*show;
}

std::int64_t OperationActivityManager::GetEndTime(const ActivityShow& show) const {
    std::int64_t last = 0;
    for (const auto type : show.ActivityTypes) last = std::max(last, GetActivityEndTime(type));
    return last;
}

BtnState OperationActivityManager::GetBtnState(const ActivityShow& show) const {
    const bool hasNews = std::ranges::any_of(
        show.ActivityTypes, [this](EActivityType type) { return GetBtnState(type) == BtnState::ShowRedPonit; });
    return hasNews ? BtnState::ShowRedPonit : BtnState::HideRedPoint;
}

}
