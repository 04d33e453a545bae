#include "meta/hero/HeroCompose.h"

#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/hero/HeroSystemData.h"
#include "meta/hero/HeroTool.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/tables/HeroTables.h"
#include "meta/tables/ItemTables.h"

#include <algorithm>
#include <fmt/format.h>
#include <set>
#include <unordered_map>

namespace ZavUroz::HeroCompose {
namespace {

const EquipSynthesisCfg* FindRecipe(int EquipSynthesisCfg::*side, int cid) {
    for (const auto& row : TableManager::Ins().Rows<EquipSynthesisCfg>())
        if (row.*side == cid && row.Type == "Hero") return &row;
    return nullptr;
}

bool Fits(const HeroMixInfo& entry, const HeroMixTag& tag) {
    if (tag.Cid != HeroCid::None) return entry.Hero && HeroCid{entry.Hero->ID} == tag.Cid;
    const auto matches = [&](int camp, int quality, int rarity) {
        return camp == tag.CampType && quality == tag.Quality &&
               (tag.Rarity == EMixRarity::All || rarity == int(tag.Rarity));
    };
    if (entry.Hero)
        return entry.Hero->QualityLv == 0 && matches(entry.Hero->CampType, entry.Hero->Quality, entry.Hero->Rarity);
    return !entry.Item->TypePar.empty() && matches(entry.Item->TypePar[0], entry.Item->Quality, entry.Item->Rarity);
}

// For each material of a recipe the places of the entries that fit, in the order of the list.
using Candidates = std::vector<std::vector<int>>;

Candidates FindCandidates(const HeroMixList& list, const std::vector<HeroMixTag>& tags) {
    Candidates candidates(tags.size());
    for (std::size_t tag = 0; tag < tags.size(); tag++)
        for (std::size_t i = 0; i < list.size(); i++)
            if (Fits(list[i], tags[tag])) candidates[tag].push_back(i);
    return candidates;
}

// The last material is looked for first, and takes the first entry that fits: a choice that players can foresee, even
// where another one would have served both.
std::vector<int> Choose(const HeroMixList& list, const Candidates& candidates, const HeroMixInfo& main) {
    std::vector<int> chosen;
    for (auto tag = candidates.rbegin(); tag != candidates.rend(); ++tag) {
        const auto free = std::ranges::find_if(*tag, [&](int i) {
            return list[i].Id != main.Id && !list[i].IsMaterial && std::ranges::find(chosen, i) == chosen.end();
        });
        if (free != tag->end()) chosen.push_back(*free);
    }
    return chosen;
}

// Heroes of one form share a recipe, so the list is searched once for each form.
class MaterialSearch {
public:
    explicit MaterialSearch(const HeroMixList& list) : list_(list) {}

    bool IsComplete(const HeroMixInfo& main) {
        auto [place, isNew] = byForm_.try_emplace(main.Hero->ID);
        auto& candidates = place->second;
        if (isNew) candidates = FindCandidates(list_, GetHeroComposeTags(HeroCid{main.Hero->ID}).Tags);
        return !candidates.empty() && Choose(list_, candidates, main).size() == candidates.size();
    }

private:
    const HeroMixList& list_;
    std::unordered_map<int, Candidates> byForm_;
};

bool IsOffered(int card, const HeroCfg& hero) {
    return std::ranges::any_of(hero.FightSkillID, [&](const Ints& offer) {
        return offer.size() > 1 && offer[0] <= hero.Quality && offer[1] == card;
    });
}

// Heroes in their last form are neither composed nor used up. An item that stacks stands there once, or as often as a
// single recipe may ask for it.
HeroMixList BuildList() {
    std::set<int> growing;
    int ofStack = 1, ofOthers = 99;
    for (const auto& row : TableManager::Ins().Rows<EquipSynthesisCfg>()) {
        if (row.Type != "Hero") continue;
        growing.insert(row.MainCostID);
        int items = 0;
        for (const auto& cost : row.CostID)
            if (cost.size() == 5) items += cost.back();
        ofStack = std::clamp(items, ofStack, ofOthers);
    }

    HeroMixList list;
    for (const auto& [uid, hero] : *HeroSystemData::Ins().AllHeros)
        if (const auto* row = growing.contains(int(hero.Cid)) ? hero.Config() : nullptr)
            list.push_back({.Id = int(list.size()), .Uid = uid, .Hero = row, .Lv = hero.Lv});
    for (const auto& item : TableManager::Ins().Rows<ItemsCfg>()) {
        if (item.Type != int(ResourceType::HeroCompose)) continue;
        const int most = item.Overlay ? ofStack : ofOthers;
        for (int i = std::min(SimDataManager::Ins().GetResItemNum(item.ID), most); i > 0; i--)
            list.push_back({.Id = int(list.size()), .Item = &item});
    }
    return list;
}

// Heroes first, and those before the others that can be composed now; items by quality.
auto OrderOf(const HeroMixInfo& entry, SortModeType mode) {
    if (!entry.Hero) return std::tuple(2, HeroRank{-entry.Item->Quality}, entry.Id);
    auto rank = RankOf(*entry.Hero, entry.Lv, mode);
    rank.back() = -rank.back();
    return std::tuple(entry.HasMaterial ? 0 : 1, rank, entry.Id);
}

}

HeroRecipe GetHeroComposeTags(HeroCid cid) {
    const auto* recipe = FindRecipe(&EquipSynthesisCfg::MainCostID, int(cid));
    HeroRecipe result{recipe ? TableManager::Ins().Row<HeroCfg>(recipe->TargetID) : nullptr, {}};
    if (!result.Target) return {};  // nobody can grow into him
    for (const auto& cost : recipe->CostID) {
        HeroMixTag tag;
        if (cost.size() == 3 && cost[0] == 1) tag.Cid = HeroCid{cost[1]};
        if (cost.size() == 5 && cost[0] == 2)
            tag = {.CampType = cost[1], .Quality = cost[2], .Rarity = EMixRarity(cost[3])};
        result.Tags.insert(result.Tags.end(), cost.empty() ? 0 : std::max(cost.back(), 0), tag);
    }
    return result;
}

HeroMixList CalComposeableList(SortModeType mode) {
    auto list = BuildList();
    MaterialSearch search(list);
    for (auto& entry : list) entry.HasMaterial = entry.Hero && search.IsComplete(entry);
    std::ranges::sort(list, {}, [mode](const HeroMixInfo& entry) { return OrderOf(entry, mode); });
    return list;
}

bool HasComposeableHero() {
    const auto list = BuildList();
    MaterialSearch search(list);
    return std::ranges::any_of(list, [&](const auto& entry) { return entry.Hero && search.IsComplete(entry); });
}

std::vector<int> GetMaterials(const HeroMixList& list, const HeroMixInfo& main) {
    return Choose(list, FindCandidates(list, GetHeroComposeTags(HeroCid{main.Hero->ID}).Tags), main);
}

HeroMixChoice GetSelectableIdxs(const HeroMixList& list, const std::vector<HeroMixTag>& tags,
                                const std::vector<int>& chosen) {
    HeroMixChoice choice{std::vector(tags.size(), -1), {}};
    const auto openTag = [&](const HeroMixInfo& entry) {
        for (std::size_t i = 0; i < tags.size(); i++)
            if (choice.Filled[i] == -1 && Fits(entry, tags[i])) return int(i);
        return -1;
    };
    for (int id : chosen) {
        const auto entry = std::ranges::find(list, id, &HeroMixInfo::Id);
        if (const int tag = entry == list.end() ? -1 : openTag(*entry); tag != -1) choice.Filled[tag] = id;
    }
    for (const auto& entry : list)
        if (openTag(entry) != -1) choice.Selectable.push_back(entry.Id);
    return choice;
}

bool Compose(HeroUid mainUid, const HeroMixList& materials) {
    auto& roster = HeroSystemData::Ins();
    const auto* main = roster.GetHero(mainUid);
    if (!main) return false;
    const auto recipe = GetHeroComposeTags(main->Cid);
    if (!recipe.Target || materials.size() < recipe.Tags.size()) return false;

    std::set<HeroUid> heroes;
    ItemCounts items, refund;
    ta::HeroSynthesis report{.hero_synthesis_id = recipe.Target->ID,
                             .hero_quality = recipe.Target->Quality * 10 + recipe.Target->QualityLv,
                             .hero_type = recipe.Target->CampType,
                             .main_cost_id = int(main->Cid),
                             .cost_materials = {}};
    for (const auto& material : materials) {
        if (material.Item) {
            items[material.Item->ID]++;
            continue;
        }
        const auto* hero = roster.GetHero(material.Uid);
        if (!hero || hero == main || !heroes.insert(hero->Uid).second) return false;
        report.cost_materials.push_back({"hero", int(hero->Cid), hero->Lv, 1});
        for (const auto& [item, count] : HeroTool::GetHeroUpgradeResource(*hero)) refund[item] += count;
    }
    if (!SimDataManager::Ins().Spend(items, Reason::HeroComposeConsume)) return false;
    for (const auto& [item, count] : items)
        report.cost_materials.insert(report.cost_materials.end(), std::size_t(count), {"item", item, 0, 1});

    for (const HeroUid uid : heroes) roster.RemoveHero(uid);
    auto& grown = *roster.EditHero(mainUid);
    const auto& before = *grown.Config();
    grown.Cid = HeroCid{recipe.Target->ID};
    for (int i = 0; const auto& card : recipe.Target->FightSkillID) {
        if (card.size() > 1 && card[0] <= recipe.Target->Quality && !IsOffered(card[1], before))
            grown.NewSkillIndexs.push_back(i);
        i++;
    }
    for (const auto& [item, count] : refund) SimDataManager::Ins().Add(item, count, {Reason::HeroComposeConsume});
    HeroRoleManager::Ins().Changed();
    TASDK::Ins().Track(report);
    ItemCounts made;
    made[recipe.Target->ID] = 1;
    PlayerManager::Ins().UpdateHeroComposeTimes(made);
    eng::ins<eng::Events>().send(EventConfig::OnHeroCompose, OnHeroCompose{made});
    return true;
}

namespace {

// The place of the first of them who fights goes to the one who grows.
void ComposeInPlace(const HeroMixInfo& main, const HeroMixList& materials) {
    const auto placeOf = [](HeroUid uid) {
        const auto* hero = HeroSystemData::Ins().GetHero(uid);
        return hero ? hero->DressedIndex : -1;
    };
    int location = placeOf(main.Uid);
    for (const auto& material : materials)
        if (location == -1) location = placeOf(material.Uid);
    if (Compose(main.Uid, materials) && location != placeOf(main.Uid))
        HeroRoleManager::Ins().EquipHero(main.Uid, location);
}

}

AllComposed ComposeAll() {
    AllComposed result;
    while (true) {
        auto list = CalComposeableList(SortModeType::Quality);
        std::vector<std::pair<HeroMixInfo, HeroMixList>> groups;
        for (auto& main : list) {
            if (!main.HasMaterial || main.IsMaterial) continue;
            const auto places = GetMaterials(list, main);
            if (places.size() < GetHeroComposeTags(HeroCid{main.Hero->ID}).Tags.size()) continue;
            HeroMixList materials;
            main.IsMaterial = true;
            for (int place : places) {
                list[std::size_t(place)].IsMaterial = true;
                materials.push_back(list[std::size_t(place)]);
            }
            if (main.Hero->Quality > int(EQuality::Blue))
                result.HasPrecious = true;
            else
                groups.emplace_back(main, std::move(materials));
        }
        if (groups.empty()) break;
        for (const auto& [main, materials] : groups) {
            ComposeInPlace(main, materials);
            if (std::ranges::find(result.Heroes, main.Uid) == result.Heroes.end()) result.Heroes.push_back(main.Uid);
        }
    }
    std::erase_if(result.Heroes, [](HeroUid uid) { return !HeroSystemData::Ins().GetHero(uid); });
    return result;
}

const ItemsCfg* StandIn(int camp, int quality) {
    const auto* item = SimDataManager::GetItemsByTypeAndTypeParAndQuality(ResourceType::HeroCompose, camp, quality);
    if (!item) eng::log(eng::Level::Error, fmt::format("no compose item for family {}, quality {}", camp, quality));
    return item;
}

HeroReturn GetHeroReturnResource(HeroCid cid) {
    HeroReturn result{TableManager::Ins().Row<HeroCfg>(cid), {}};
    if (!result.Hero) return result;
    const int quality = result.Hero->Quality;
    std::set<int> seen{result.Hero->ID};
    while (const auto* recipe = FindRecipe(&EquipSynthesisCfg::TargetID, result.Hero->ID)) {
        const auto* before = TableManager::Ins().Row<HeroCfg>(recipe->MainCostID);
        if (!before || before->Quality < quality || !seen.insert(before->ID).second) break;
        for (const auto& cost : recipe->CostID) {
            if (cost.size() == 3 && cost[0] == 1) result.Refund[cost[1]] += cost[2];
            if (cost.size() == 5)
                if (const auto* item = StandIn(cost[1], cost[2])) result.Refund[item->ID] += cost[4];
        }
        result.Hero = before;
    }
    return result;
}

HeroUid ReturnHero(HeroUid uid) {
    auto& roster = HeroSystemData::Ins();
    const auto* hero = roster.GetHero(uid);
    if (!hero) return HeroUid::None;
    auto [form, refund] = GetHeroReturnResource(hero->Cid);
    if (!form) return HeroUid::None;
    for (const auto& [item, count] : HeroTool::GetHeroUpgradeResource(*hero)) refund[item] += count;

    const int location = hero->DressedIndex;
    roster.RemoveHero(uid);
    for (const auto& [id, count] : refund) {
        const bool isHero = TableManager::Ins().Find<HeroCfg>(id);
        for (int i = 0; isHero && i < count; i++) roster.CreateHero(HeroCid{id});  // they are no news
        if (!isHero) SimDataManager::Ins().Add(id, count, {.reason = Reason::HeroDecomposeGet});
    }
    const auto successor = roster.CreateHero(HeroCid{form->ID});
    if (location != -1) HeroRoleManager::Ins().EquipHero(successor, location);
    return successor;
}

}
