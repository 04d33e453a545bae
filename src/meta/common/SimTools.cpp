#include "meta/common/SimTools.h"

#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "framework/SceneManager.h"
#include "meta/city/Define.h"
#include "meta/common/Displays.h"
#include "meta/common/GameConfig.h"
#include "meta/common/GameRules.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/tables/ItemTables.h"
#include "meta/tables/LevelTables.h"

#include <cmath>
#include <fmt/format.h>

namespace ZavUroz::SimTools {
namespace {

void GrantFlying(const ShowRewardStruct& show, std::string_view reason) {
    std::size_t i = 0;
    for (const auto& [id, count] : show.RewardDic) {
        Grant grant{.reason = reason, .spring = show.IsUpSpring};
        grant.reveal = RewardTools::GetRewardTypeById(id) == RewardType::Item;
        if (i < show.PosList.size()) {
            grant.fly = show.IsFly;
            grant.from = show.PosList[i];
        }
        i++;
        SimDataManager::Ins().Add(id, count, grant);
    }
}

bool Stacks(int id) {
    const auto* item = TableManager::Ins().Find<ItemsCfg>(id);
    return item && item->Overlay != 0;
}

}

std::vector<RewardShow> ShowReward(const ShowRewardStruct& show, std::string_view reason, bool revealAlways) {
    if (show.Type == ShowRewardType::FlyAnim) {
        if (show.IsAddRwd) GrantFlying(show, reason);
        return {};
    }
    std::vector<RewardShow> rewards = GetRandomizedReward(show.RewardDic, show.IsMerge);
    if (show.IsAddRwd) RewardTools::ReceiveCommonItemDict(RewardTools::RewardShowList2CommonItemDict(rewards), reason);

    Displays::Ins().AfterSave([rewards, closed = show.Callback, title = show.Title, revealAlways] {
        ShowGranted(rewards, title, revealAlways, closed);
    });
    return rewards;
}

void ShowGranted(const std::vector<RewardShow>& rewards, const std::string& title, bool revealAlways,
                 const std::function<void()>& closed) {
    const auto& displays = Displays::Ins();
    if (displays.Rewards)
        displays.Rewards(rewards, closed, title);
    else if (closed)
        closed();
    for (const auto& reward : rewards) {
        const auto shown = CommonTools::GetFirstShowTypeById(reward.Id);
        if (displays.Reveal && shown != SeniorRewardShowType::None)
            displays.Reveal(reward.Id, revealAlways && shown == SeniorRewardShowType::Once);
    }
}

eng::Task<> ShowRewardAsync(ShowRewardStruct show, std::string reason, bool revealAlways) {
    eng::Answer<> seen;
    show.Callback = [seen, callback = std::move(show.Callback)] {
        if (callback) callback();
        seen.give();
    };
    ShowReward(show, reason, revealAlways);
    if (show.Type == ShowRewardType::PopWin) co_await seen.get();
}

std::vector<RewardShow> GetRandomizedReward(const ItemCounts& rewards, bool isMerge) {
    eng::OrderedMap<int, std::vector<int>> found;  // counts of each record
    const auto add = [&](int id, int count) {
        auto& counts = found[id];
        if (counts.empty() || !(isMerge || Stacks(id)))
            counts.push_back(count);
        else
            counts[0] += count;
    };
    for (const auto& [id, count] : rewards) {
        const auto* item = TableManager::Ins().Find<ItemsCfg>(id);
        if (!item || item->Type != int(ResourceType::RandomDrop) || item->TypePar.empty()) {
            add(id, count);
            continue;
        }
        for (int i = 0; i < count; i++)
            for (const auto& [drawn, number] : RewardTools::RollDrop(item->TypePar[0]).items) add(drawn, number);
    }
    std::vector<RewardShow> shows;
    for (const auto& [id, counts] : found)
        for (int count : counts) shows.push_back(RewardTools::GetRewardShowById(id, count));
    return shows;
}

int SubResCheck(int item, int count) { return std::max(0, count - SimDataManager::Ins().GetResItemNum(item)); }

bool CheckResLackPop(int item, int missing, std::function<void()> left) {
    const auto& displays = Displays::Ins();
    if (!displays.Lack || !TableManager::Ins().Find<ItemsGoCfg>(item)) return false;
    displays.Lack(item, missing, std::move(left));
    return true;
}

bool ExplainLack(int item, int count, std::function<void()> left) {
    const int missing = SubResCheck(item, count);
    if (!missing) return false;
    if (!CheckResLackPop(item, missing, std::move(left))) Refuse("Tips_item_error_1");
    return true;
}

bool RefuseLack(int item, int count, const std::string& textKey, std::function<void()> left) {
    const int missing = SubResCheck(item, count);
    if (!missing) return false;
    Refuse(textKey);
    CheckResLackPop(item, missing, std::move(left));
    return true;
}

bool SpendOrExplain(int item, int count, std::string_view reason, std::function<void()> left) {
    return !ExplainLack(item, count, std::move(left)) && SimDataManager::Ins().Spend(item, count, reason);
}

bool SpendOrRefuse(int item, int count, std::string_view reason, const std::string& textKey) {
    if (SimDataManager::Ins().Spend(item, count, reason)) return true;
    Refuse(textKey);
    return false;
}

static void Say(std::string text, const std::string& textKey, bool isRefusal) {
    Tip tip;
    tip.Content = std::move(text);
    tip.LanguageId = textKey;
    tip.IsRefusal = isRefusal;
    if (Displays::Ins().ShowTip) Displays::Ins().ShowTip(std::move(tip));
}

void ShowStringTipHud(const std::string& textKey) { Say(LanguageManager::Ins().GetString(textKey), textKey, false); }
void Refuse(const std::string& textKey) { Say(LanguageManager::Ins().GetString(textKey), textKey, true); }
void RefuseWith(std::string text, const std::string& textKey) { Say(std::move(text), textKey, true); }

bool IsInCity() {
    const auto* scene = SceneManager::Ins().CurScene();
    return scene && scene->Name == SceneConfig::SimSceneName;
}

int GetCidTag(int id) {
    if (id < 100) {
        eng::log(eng::Level::Error, "cid＜3位 (an id of fewer than three digits)");
        return 0;
    }
    while (id > 999) id /= 10;
    return id;
}

std::string GetQualityKey(int quality) { return fmt::format("item_quality_{}", quality); }

static std::string Frame(int quality, std::string QualityIconCfg::*shape) {
    const auto* row = TableManager::Ins().Row<QualityIconCfg>(std::max(quality, 1));
    return row ? PathDF::Common + row->*shape : "";
}

std::string GetFloorQualityBgIcon(int quality) { return Frame(quality, &QualityIconCfg::TypeIcon); }
std::string GetCircleQualityBgIcon(int quality) { return Frame(quality, &QualityIconCfg::TypeBgIcon); }

const char* GetQualityTextColor(int quality) {
    constexpr const char* colours[] = {"f9e3c6", "8cff65", "33ccff", "fb49fb", "ffba00", "ff5353"};
    return quality >= 1 && quality <= 6 ? colours[quality - 1] : "FFFFFF";
}

std::string GetQualityName(int quality) {
    return fmt::format("[color=#{}]{}[/color]", GetQualityTextColor(quality),
                       LanguageManager::Ins().GetString(GetQualityKey(quality)));
}

ChapterLevel GetBoxChapterLevel(int level) {
    for (const auto& chapter : TableManager::Ins().Rows<MapTitleCfg>()) {
        const auto found = std::ranges::find(chapter.leveltype, level);
        if (found != chapter.leveltype.end()) return {chapter.ID, int(found - chapter.leveltype.begin()) + 1};
    }
    return {};
}

eng::Vec3 OnCheckCameraEdge(eng::Vec3 camera, float cameraSize) {
    using namespace GameConfig::CityScene2;
    const float part = (cameraSize - MinSize) / (MaxSize - MinSize);
    const auto bound = [part](std::size_t i) { return std::lerp(MinSizeBound[i], MaxSizeBound[i], part); };
    const float top = bound(0), bottom = bound(1), left = bound(2), right = bound(3);
    return {std::max(left, std::min(right, camera.x)), std::max(bottom, std::min(top, camera.y)), camera.z};
}

}
