#include "ui/hero/TechnologyPopWindow.h"

#include "data/LocalDataManager.h"
#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "framework/WindowExample.h"
#include "meta/common/SimTools.h"
#include "meta/hero/TechnologyData.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/settings/SoundManager.h"
#include "meta/tables/GrowthTables.h"
#include "ui/common/Bubble.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/Text.h"

namespace ZavUroz {

WINDOW(TechnologyPop, "TechnologyPopWin", UILayer::PopWin, CacheTime::Once, {.waitsForOpen = 1})
EXAMPLE(TechnologyPop, &TableManager::Ins().Rows<TechnologyCfg>().at(0), eng::Vec2{540, 960}, [] {})

namespace {

// "": nothing is in its way.
std::string Refusal(const TechnologyData& data, const TechnologyCfg& tech) {
    if (PlayerManager::Ins().GetLv() < tech.UnlockLevel) return eng::fill(Text("Talent_03"), tech.UnlockLevel);
    const int next = tech.Type == 1 ? data.GetNormalReddotId() : data.GetSpecialReddotId();
    const auto* first = TableManager::Ins().Find<TechnologyCfg>(next);  // null: all have grown
    if (first && next != tech.ID) return eng::fill(Text("Talent_02"), Text(first->Name));
    return data.CheckCanUnlock(tech.ID) ? "" : Text("Tips_item_error_1");
}

}

std::string GainOf(const TechnologyCfg& tech) {
    std::vector<eng::Arg> values;
    for (int value : tech.DescriptionParam) values.push_back(eng::toArg(value));
    return eng::fillArgs(Text(tech.Description), values);
}

void TechnologyPopPresenter::OnOpened(const TechnologyCfg* tech, eng::Vec2 place, std::function<void()> unlocked) {
    auto& data = LocalDataManager::Ins().GetData<TechnologyData>();
    const auto [item, price] = tech->Resource;
    const auto refusal = Refusal(data, *tech);
    view->bubble->set({{"status", data.IsUnlocked(tech->ID)},
                       {"showNotice", !refusal.empty()},
                       {"icon", PathDF::Common + tech->Icon},
                       {"title_name", Text(tech->Name)},
                       {"title_desc", GainOf(*tech)},
                       {"title_disable", refusal}});
    view->unlock->grey = !refusal.empty();
    ShowPrice(view->unlock->get<eng::ui::Component>("res"), item, price);
    PlaceAbove(*view->bubble, place);
    NamePart("GetGuideUnlockBtn", [this] { return &*view->unlock; });
    Expose("OnGuideUnlockBtnClick", [this] { view->unlock->fireClick(); });
    OnTap(*view->unlock, [=, this, &data] {
        if (data.UnlockTech(tech->ID)) {
            SoundManager::Ins().PlayEft(SoundNameDefine::EquipUpgrade);
            RedDots::Ins().Renew();
            Close();
            return unlocked();
        }
        const int missing = SimTools::SubResCheck(item, price);
        if (!missing) return Close();
        SimTools::CheckResLackPop(item, missing, [this] { Close(); });
    });
}

}
