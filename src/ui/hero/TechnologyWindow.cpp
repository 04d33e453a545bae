#include "ui/hero/TechnologyWindow.h"

#include "data/LocalDataManager.h"
#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "meta/common/Numbers.h"
#include "meta/hero/TechnologyData.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/settings/LanguageManager.h"
#include "meta/tables/GrowthTables.h"
#include "ui/common/Cells.h"
#include "ui/common/CityEntry.h"
#include "ui/hero/TechnologyPopWindow.h"

#include <fmt/format.h>
#include <set>

namespace ZavUroz {

WINDOW(Technology, "TechnologyWin", UILayer::BaseWin, CacheTime::Max)

namespace {

TechnologyData& Technologies() { return LocalDataManager::Ins().GetData<TechnologyData>(); }

const Listed technologyDot{RedDot{PlayerSystemUnlock::Power, [] {
                                      const auto& data = Technologies();
                                      return data.HasCanUnLockNormalTech() || data.HasCanUnLockSpecialTech();
                                  }}};

constexpr int places = 3;   // for heroes, in each tier
constexpr int through = 4;  // more than all of a tier: the vine has grown on above it

bool CanGrow(const TechnologyCfg& tech) {
    return Technologies().IsNext(tech.ID) && Technologies().CheckCanUnlock(tech.ID);
}

}

void TechnologyPresenter::OnCreated() {
    OnTap(*view->back, [] { GoTo(EMainBtnTag::Combat); });

    const auto& all = TableManager::Ins().Rows<TechnologyCfg>();
    std::vector<const TechnologyCfg*> normal;
    for (const auto& tech : all)
        if (tech.Type == 1) normal.push_back(&tech);
    std::ranges::sort(normal, std::greater{}, [](auto* tech) { return std::pair(tech->UnlockLevel, tech->Sequence); });
    // Cut from the top: the lowest tier may have fewer. Every second one runs from the right to the left.
    for (int i = 0, count = int(normal.size()); i < count; i++) {
        const int row = i / places, lowest = std::min((row + 1) * places, count) - 1, place = lowest - i;
        if (i == row * places) levels_.push_back(normal[std::size_t(lowest)]->UnlockLevel);
        const int button = row % 2 ? places - place : 1 + place;
        items_.push_back({normal[std::size_t(i)], false, row, fmt::format("btn_small{}", button)});
    }
    for (const auto& tech : all)
        if (const auto tier = std::ranges::find(levels_, tech.UnlockLevel); tech.Type != 1 && tier != levels_.end())
            items_.push_back({&tech, true, int(tier - levels_.begin()), "btn_big"});
    std::ranges::stable_sort(items_, {}, &TechItem::Row);

    // The tutorial points at the leaf of a vine that comes next: he may have raised the lowest one by himself.
    const auto heroes = [this] { return LeafOf(Technologies().GetNormalReddotId()); };
    const auto wall = [this] { return LeafOf(Technologies().GetSpecialReddotId()); };
    NamePart("GetGuideLeftFirstBtn", heroes);
    NamePart("GetGuideRightBtn", wall);
    Expose("GuideOnClickLeftFirstBtn", [heroes] {
        if (auto* leaf = heroes()) leaf->fireClick();
    });
    Expose("GuideOnClickRightBtn", [wall] {
        if (auto* leaf = wall()) leaf->fireClick();
    });
}

// The list opens where something can grow, or else where the vine for heroes ends, with the tier above that.
void TechnologyPresenter::OnOpened() {
    UpdateTechList();
    auto place = std::ranges::find_if(items_, [](const TechItem& item) { return CanGrow(*item.Config); });
    if (place == items_.end())
        place = std::ranges::find_if(
            items_, [](const TechItem& item) { return !item.IsSpecial && Technologies().IsUnlocked(item.Config->ID); });
    const int row = place == items_.end() ? int(levels_.size()) - 1 : place->Row;
    if (row > 1)
        view->tiers->show(row - 1, false, true);
    else
        view->tiers->scroll->moveTo({});  // above the highest tier is room for what its leaves bring
}

int TechnologyPresenter::Grown(int row, bool isSpecial) const {
    int leaves = 0;
    for (const auto& item : items_) {
        if (item.IsSpecial != isSpecial || !Technologies().IsUnlocked(item.Config->ID)) continue;
        if (item.Row < row) return through;
        leaves += item.Row == row;
    }
    return leaves;
}

eng::ui::Node* TechnologyPresenter::LeafOf(int id) const {
    const auto item = std::ranges::find_if(items_, [id](const TechItem& item) { return item.Config->ID == id; });
    return item == items_.end() ? nullptr : &view->tiers->item(item->Row)->get(item->Button);
}

// Besides gold, which the purse shows: sap, and the materials that technologies cost.
void TechnologyPresenter::RefreshView() {
    const auto show = [](eng::ui::Component& cell, int item) {
        cell.set({{"icon", RewardTools::GetRewardShowById(item).Icon},
                  {"title", CommonTools::FormatNum(SimDataManager::Ins().GetResItemNum(item))}});
        ExplainOnTap(cell, item, [] {});
    };
    std::set<int> materials;
    for (const auto& tech : TableManager::Ins().Rows<TechnologyCfg>()) materials.insert(tech.Resource.id);
    materials.erase(ItemId::Gold);
    materials.erase(ItemId::Gene);
    view->held->setItems(std::vector(materials.begin(), materials.end()), show);
    show(*view->gene, ItemId::Gene);
}

void TechnologyPresenter::UpdateTechList() {
    RefreshView();
    view->tiers->setCount(int(levels_.size()), [this](eng::ui::Component& row, int index) { ShowTier(row, index); });
}

void TechnologyPresenter::ShowTier(eng::ui::Component& row, int index) {
    const int level = PlayerManager::Ins().GetLv(), needed = levels_[std::size_t(index)];
    const int heroes = Grown(index, false), wall = Grown(index, true);
    row.set({{"title_layer/title", fmt::format("Lv.{}", needed)},
             {"progress_pos", index % 2 == 0},
             {"top", index == 0},
             {"reached", needed <= level},
             {"line", needed <= level && (index == 0 || levels_[std::size_t(index) - 1] > level)},
             {"normal_bottom", heroes > 0},
             {"normal_h1", heroes > 1},
             {"normal_h2", heroes > 2},
             {"normal_top", heroes == through},
             {"special_bottom", wall > 0},
             {"special_top", wall == through}});
    row.set("line/title", eng::fill(LanguageManager::Ins().GetString("Talent_Here"), level));
    for (const auto& item : items_) {
        if (item.Row != index) continue;
        if (item.IsSpecial) row.set("status", 2);
        ShowTech(row.get<eng::ui::Component>(item.Button), *item.Config);
    }
}

void TechnologyPresenter::ShowTech(eng::ui::Component& button, const TechnologyCfg& tech) {
    button.visible = true;
    button.set({{"icon", PathDF::Common + tech.Icon},
                {"title", LanguageManager::Ins().GetString(tech.Name)},
                {"status", Technologies().IsUnlocked(tech.ID)},
                {"reddot", CanGrow(tech)}});
    const auto celebrate = [this, &tech, &button] {
        UpdateTechList();
        button.set("gain/title", GainOf(tech));
        button.transition("grown").play();
    };
    OnTap(button, [&tech, &button, celebrate] {
        UIManager::Ins().ShowWindow<TechnologyPopPresenter>(&tech, button.toRoot({button.width / 2, 0}),
                                                            std::function<void()>(celebrate));
    });
}

}
