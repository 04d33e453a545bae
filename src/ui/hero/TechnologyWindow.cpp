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

// How far a vine has grown where a row is: not yet, up to its leaf, or through.
enum class Vine { Bare, Half, Green };
Vine VineAt(int row, int grown) { return row > grown ? Vine::Green : row == grown ? Vine::Half : Vine::Bare; }

bool CanGrow(const TechnologyCfg* tech) {
    return tech && Technologies().IsNext(tech->ID) && Technologies().CheckCanUnlock(tech->ID);
}

}

void TechnologyPresenter::OnCreated() {
    OnTap(*view->back, [] { GoTo(EMainBtnTag::Combat); });
    std::map<std::pair<int, int>, Row, std::greater<>> rows;  // level, and place within it
    for (const auto& tech : TableManager::Ins().Rows<TechnologyCfg>()) {
        const auto vine = tech.Type == 1 ? &Row::normal : &Row::special;
        int place = 0;
        while (rows[{tech.UnlockLevel, place}].*vine) place++;
        auto& row = rows[{tech.UnlockLevel, place}];
        row.level = tech.UnlockLevel;
        row.*vine = &tech;
    }
    for (const auto& [place, row] : rows) rows_.push_back(row);

    // The tutorial points at the leaf of a vine that can grow now: he may have raised the lowest one by himself.
    const auto next = [this](const TechnologyCfg* Row::*vine, const char* button) -> eng::ui::Node* {
        eng::ui::Node* lowest = nullptr;
        for (int row = int(rows_.size()) - 1; row >= 0; row--) {
            const auto* tech = rows_[std::size_t(row)].*vine;
            auto* item = tech ? view->levels->item(row) : nullptr;
            if (item && CanGrow(tech)) return &item->get(button);
            if (item && !lowest) lowest = &item->get(button);
        }
        return lowest;
    };
    NamePart("GetGuideLeftFirstBtn", [next] { return next(&Row::normal, "btn_small"); });
    NamePart("GetGuideRightBtn", [next] { return next(&Row::special, "btn_big"); });
    Expose("GuideOnClickLeftFirstBtn", [next] {
        if (auto* leaf = next(&Row::normal, "btn_small")) leaf->fireClick();
    });
    Expose("GuideOnClickRightBtn", [next] {
        if (auto* leaf = next(&Row::special, "btn_big")) leaf->fireClick();
    });
}

void TechnologyPresenter::OnOpened() {
    UpdateTechList();
    constexpr int above = 2;  // rows over the one in the middle
    const int level = PlayerManager::Ins().GetLv();
    const auto own = std::ranges::find_if(rows_, [level](const Row& row) { return row.level <= level; });
    const auto ripe =
        std::ranges::find_if(rows_, [](const Row& row) { return CanGrow(row.normal) || CanGrow(row.special); });
    view->levels->show(std::max(int((ripe == rows_.end() ? own : ripe) - rows_.begin()) - above, 0), false, true);
}

int TechnologyPresenter::GrownTo(const TechnologyCfg* Row::*vine) const {
    const auto last = std::ranges::find_if(
        rows_, [vine](const Row& row) { return row.*vine && Technologies().IsUnlocked((row.*vine)->ID); });
    return int(last - rows_.begin());
}

// The materials that technologies cost. The purse shows the gold.
void TechnologyPresenter::ShowHeld() {
    std::set<int> materials;
    for (const auto& tech : TableManager::Ins().Rows<TechnologyCfg>())
        if (tech.Resource.id != ItemId::Gold) materials.insert(tech.Resource.id);
    view->held->setItems(std::vector(materials.begin(), materials.end()), [](eng::ui::Component& cell, int item) {
        cell.set({{"icon", RewardTools::GetRewardShowById(item).Icon},
                  {"title", CommonTools::FormatNum(SimDataManager::Ins().GetResItemNum(item))}});
        ExplainOnTap(cell, item, [] {});
    });
}

void TechnologyPresenter::UpdateTechList() {
    ShowHeld();
    const int level = PlayerManager::Ins().GetLv();
    const int heroes = GrownTo(&Row::normal), wall = GrownTo(&Row::special);
    view->levels->setItems(rows_, [=, this](eng::ui::Component& item, const Row& row, int index) {
        const bool isReached = row.level <= level;
        const bool isNext =
            !isReached && (index + 1 == std::ssize(rows_) || rows_[std::size_t(index) + 1].level <= level);
        item.set({{"title_layer/title", fmt::format("Lv.{}", row.level)},
                  {"reached", isReached},
                  {"line", isNext},
                  {"normal", VineAt(index, heroes)},
                  {"special", VineAt(index, wall)}});
        item.set("here/title", eng::fill(LanguageManager::Ins().GetString("Talent_Here"), level));
        ShowTech(item.get<eng::ui::Component>("btn_small"), row.normal);
        ShowTech(item.get<eng::ui::Component>("btn_big"), row.special);
    });
}

void TechnologyPresenter::ShowTech(eng::ui::Component& button, const TechnologyCfg* tech) {
    button.visible = tech != nullptr;
    if (!tech) return;
    const auto& data = Technologies();
    button.set({{"icon", PathDF::Common + tech->Icon},
                {"title", LanguageManager::Ins().GetString(tech->Name)},
                {"status", data.IsUnlocked(tech->ID)},
                {"reddot", CanGrow(tech)}});
    const auto celebrate = [this, tech, &button] {
        UpdateTechList();
        button.set("gain/title", GainOf(*tech));
        button.transition("grown").play();
    };
    OnTap(button, [tech, &button, celebrate] {
        UIManager::Ins().ShowWindow<TechnologyPopPresenter>(tech, button.toRoot({button.width / 2, 0}),
                                                            std::function<void()>(celebrate));
    });
}

}
