#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "meta/common/Displays.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/common/Times.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/settings/LanguageManager.h"
#include "meta/settings/SoundManager.h"
#include "meta/shop/AdOffer.h"
#include "meta/shop/Goods.h"
#include "meta/shop/ShopManager.h"

#include <fmt/format.h>

// The half of the shop that leaves things to luck.
namespace ZavUroz {
namespace {

constexpr const char* timePattern = "MM/dd/yyyy HH:mm:ss";
constexpr int hour = 3600, noFilm = -1;  // ShopBoxCfg.ADCD
constexpr int tenYears = 3652 * 24 * hour;
constexpr int patience = 10;  // draws that give nothing, one after another

std::string TimeText(std::int64_t time) { return eng::dateText(eng::toDate(time), timePattern); }

int BoxId(TreasureBoxType type, int times) {  // of analytics
    constexpr TreasureBoxType known[]{TreasureBoxType::Normal, TreasureBoxType::Superior, TreasureBoxType::S,
                                      TreasureBoxType::Fruit};
    const auto* found = std::ranges::find(known, type);
    if (found == std::end(known)) return times == 1 ? -1 : -10;
    return int(found - known) + (times == 1 ? 1 : 11);
}

bool IsCertain(const Ints& row) { return row.size() > 1; }  // a row of BoxRewardLast that says when and what

bool CanGive(int drop, int reward) {
    const auto all = RewardTools::GetAllRewardShowListByDrop(drop);
    return std::ranges::find(all, reward, &RewardShow::Id) != all.end();
}

void Tell(OpenedBoxes opened) {
    Displays::Ins().AfterSave([opened = std::move(opened)] {
        if (const auto& boxes = Displays::Ins().Boxes) boxes(opened);
    });
}

}

// What the save lacks: a box that is new in the tables, or one more thing that is certain.
void ShopManager::RepairBoxes() {
    const auto isTime = [](const auto& timing) { return eng::parseDate(timing.value, timePattern).has_value(); };
    if (!std::ranges::all_of(*data_.AdBoxTiming, isTime)) data_.AdBoxTiming = {};
    for (const auto& box : TableManager::Ins().Rows<ShopBoxCfg>()) {
        if (!data_.BoxTimes->has(box.BoxType)) data_.BoxTimes.Edit()[box.BoxType] = box.BuyTimes;
        if (!data_.AdBoxTiming->has(box.BoxType))  // other versions of the game go by the time alone
            data_.AdBoxTiming.Edit()[box.BoxType] =
                TimeText(box.ADCD == noFilm ? TimeManager::Ins().GetCurSeconds() + tenYears : 0);
        const auto* counters = data_.BoxMultiLeast->find(box.BoxType);
        if (!counters || counters->size() < box.BoxRewardLast.size())
            data_.BoxMultiLeast.Edit()[box.BoxType].resize(box.BoxRewardLast.size());
    }
}

std::vector<TreasureBoxType> ShopManager::GetBoxes() {
    std::vector<TreasureBoxType> boxes{TreasureBoxType::Normal, TreasureBoxType::Superior, TreasureBoxType::S};
    if (PlayerManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::DivineTree)) boxes.push_back(TreasureBoxType::Fruit);
    return boxes;
}

const ShopBoxCfg* ShopManager::GetCfgByBoxType(TreasureBoxType type) {
    const auto& rows = TableManager::Ins().Rows<ShopBoxCfg>();
    const auto found = std::ranges::find(rows, int(type), &ShopBoxCfg::BoxType);
    return found == rows.end() ? nullptr : &*found;
}

int ShopManager::GetBoxTimes(TreasureBoxType type) const {
    const int* times = data_.BoxTimes->find(int(type));
    return times ? std::max(*times, 0) : 0;
}

int ShopManager::GetBoxLeast(TreasureBoxType type, std::size_t row) const {
    const auto* box = GetCfgByBoxType(type);
    const auto* counters = data_.BoxMultiLeast->find(int(type));
    if (!box || !counters || row >= box->BoxRewardLast.size() || row >= counters->size()) return 1;
    return std::max(box->BoxRewardLast[row].at(0) - (*counters)[row], 1);
}

std::int64_t ShopManager::GetADBoxSeconds(TreasureBoxType type) const {
    const auto* box = GetCfgByBoxType(type);
    const auto* timing = data_.AdBoxTiming->find(int(type));
    if (!box || !timing || box->ADCD == noFilm) return -1;
    const auto date = eng::parseDate(*timing, timePattern);
    const std::int64_t next = date ? eng::toUnix(*date) : 0;
    if (CommonTools::IsAhead(next - std::int64_t{box->ADCD} * hour)) return 0;
    const int soonest = TimeManager::Ins().IsSet() ? 0 : 1;  // no box comes earlier by a clock that may be wrong
    return std::max<std::int64_t>(next - TimeManager::Ins().GetCurSeconds(), soonest);
}

int ShopManager::GetBoxKeys(TreasureBoxType type) {
    const auto* box = GetCfgByBoxType(type);
    return box ? SimDataManager::Ins().GetResItemNum(box->OpenProp) : 0;
}

// Keys only when there are enough for all of them.
ShopManager::BoxPrice ShopManager::GetBoxPrice(TreasureBoxType type, int times) {
    const auto* box = GetCfgByBoxType(type);
    if (!box) return {};
    if (GetBoxKeys(type) >= times) return {box->OpenProp, times, true};
    const Ints& price = times == 1 ? box->SinglePrice : box->TenPrice;
    if (price.size() < 2) return {};
    return {price[0] == 1 ? ItemId::Gold : ItemId::Diamond, price[1] * times};
}

bool ShopManager::CanOpen(const ShopBoxCfg& box) {
    const auto isFine = [](const Ints& row) { return IsCertain(row) && Goods::CanGiveDrop(row[1]); };
    const bool can = Goods::CanGiveDrop(box.BoxReward) && std::ranges::all_of(box.BoxRewardLast, isFine) &&
                     (box.NormalReward.empty() || Goods::CanGive(box.NormalReward));
    if (!can) eng::log(eng::Level::Error, fmt::format("The treasure box {} has goods that nobody can give", box.ID));
    return can;
}

bool ShopManager::BuyTreasureBox(TreasureBoxType type, int times, std::function<void()> left) {
    const auto* box = GetCfgByBoxType(type);
    const BoxPrice price = GetBoxPrice(type, times);
    if (!box || !price.Item || GetBoxTimes(type) < times || !CanOpen(*box)) return false;
    if (!SimTools::SpendOrExplain(price.Item, price.Count, Reason::ShopBoxConsume, std::move(left))) return false;
    Tell(OpenTreasureBox(type, times, price.IsKey ? BoxCost::Keys : BoxCost::Money));
    return true;
}

eng::Task<> ShopManager::OpenBoxByAd(TreasureBoxType type) { return Run(WatchAndOpen(type)); }

// It is opened behind the film, and seen after it.
eng::Task<> ShopManager::WatchAndOpen(TreasureBoxType type) {
    const auto* box = GetCfgByBoxType(type);
    if (!box || GetADBoxSeconds(type) != 0 || !CanOpen(*box)) co_return;
    const bool isNormal = type == TreasureBoxType::Normal;
    TASDK::Ins().Track(ta::ButtonClick{.button_function = isNormal ? "buy_normalbox_button" : "buy_highbox_button"});
    const auto opened = std::make_shared<OpenedBoxes>();
    co_await FGUI::ADTool::Ins().CheckOrShowAdConfirmDialog(
        LanguageManager::Ins().GetString("AD_WATCH_Chest"), [this, type, isNormal, opened] {
            *opened = OpenTreasureBox(type, 1, BoxCost::Film);
            constexpr int normalFilm = 4, superiorFilm = 5;  // ad_type_id
            TASDK::Ins().Track(ta::AdPlaySuccess{.ad_type_id = isNormal ? normalFilm : superiorFilm});
        });
    if (!opened->Drawn.empty()) Tell(*opened);
}

OpenedBoxes ShopManager::OpenTreasureBox(TreasureBoxType type, int times, BoxCost cost) {
    const auto* box = GetCfgByBoxType(type);
    if (!box) return {};
    const std::string reason = fmt::format("ShopBox_{}", eng::nameOf(type));
    SoundManager::Ins().PlayEft(SoundNameDefine::ShopBuy);
    for (const auto& [item, count] : box->NormalReward)
        SimDataManager::Ins().Add(item, count * times, {.reason = reason});

    OpenedBoxes opened;
    opened.Type = type;
    if (!box->NormalReward.empty()) opened.Bonus = {box->NormalReward[0].id, box->NormalReward[0].count * times};
    ta::ShopBox report{BoxId(type, times), int(cost), {}};
    for (int i = 0; i < times; i++) {
        const RewardShow drawn = Draw(*box, reason);
        if (!drawn.Id) continue;
        opened.Drawn.push_back(drawn);
        report.box_props_id.push_back(drawn.Id);
    }

    data_.BoxTimes.Edit()[int(type)] = std::max(GetBoxTimes(type) - times, 0);
    if (cost == BoxCost::Film)
        data_.AdBoxTiming.Edit()[int(type)] =
            TimeText(TimeManager::Ins().GetCurSeconds() + std::int64_t{box->ADCD} * hour);
    TASDK::Ins().Track(report);
    PlayerManager::Ins().UpdateOpenTreasureBox(int(type), times);
    eng::ins<eng::Events>().send(EventConfig::OnOpenTreasureBox, {int(type), times});
    RedDots::Ins().Renew();
    Changed();
    return opened;
}

// All that a drop holds is given; the first thing is what the player sees, and what ends the waiting for it.
RewardShow ShopManager::Draw(const ShopBoxCfg& box, std::string_view reason) {
    for (int i = 0; i < patience; i++) {
        const ItemCounts drawn = RewardTools::RollDrop(GetPool(box)).items;
        if (drawn.empty()) continue;
        RewardTools::ReceiveCommonItemDict(drawn, reason);
        UpdateLeast(box, drawn.begin()->key);
        return RewardTools::GetRewardShowById(drawn.begin()->key, drawn.begin()->value);
    }
    eng::log(eng::Level::Error, fmt::format("获取宝箱信息失败！boxType:{} (a treasure box gave nothing)", box.BoxType));
    return {};
}

// The best that is certain by now, or luck.
int ShopManager::GetPool(const ShopBoxCfg& box) const {
    const auto* counters = data_.BoxMultiLeast->find(box.BoxType);
    for (std::size_t i = std::min(counters ? counters->size() : 0, box.BoxRewardLast.size()); i-- > 0;)
        if (const Ints& row = box.BoxRewardLast[i]; IsCertain(row) && (*counters)[i] >= row[0] - 1) return row[1];
    return box.BoxReward;
}

// Who has drawn something good waits anew for that and for all that is less.
void ShopManager::UpdateLeast(const ShopBoxCfg& box, int drawn) {
    if (box.BoxRewardLast.empty()) return;
    auto& counters = data_.BoxMultiLeast.Edit()[box.BoxType];
    bool isHit = false;
    for (std::size_t i = std::min(counters.size(), box.BoxRewardLast.size()); i-- > 0;) {
        const Ints& row = box.BoxRewardLast[i];
        isHit = isHit || (IsCertain(row) && CanGive(row[1], drawn));
        counters[i] = isHit ? 0 : counters[i] + 1;
    }
}

std::map<int, BoxPoolShow> ShopManager::GetBoxPools(TreasureBoxType type) {
    constexpr int rarest = 100;
    std::map<int, BoxPoolShow> pools;
    const auto* box = GetCfgByBoxType(type);
    if (!box) return pools;
    for (const auto& reward : RewardTools::GetAllRewardShowListByDrop(box->BoxReward)) {
        const auto* hero = TableManager::Ins().Find<HeroCfg>(reward.Id);
        if (!hero) continue;
        const bool isS = reward.Rarity == rarest;
        auto& pool = pools[isS ? rarest : reward.Quality];
        if (pool.ShowList.empty()) {
            auto& language = LanguageManager::Ins();
            pool = {reward.Quality,
                    isS,
                    language.GetString(SimTools::GetQualityKey(reward.Quality)),
                    language.GetString("SHOP_BOX_SIGN_DISC"),
                    {}};
        }
        pool.ShowList.push_back(hero);
    }
    return pools;
}

}
