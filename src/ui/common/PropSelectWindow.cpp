#include "ui/common/PropSelectWindow.h"

#include "data/sdk/TAEvents.h"
#include "data/TableManager.h"
#include "framework/WindowExample.h"
#include "meta/common/SimTools.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/RedDot.h"
#include "meta/tables/ItemTables.h"
#include "ui/common/Cells.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(PropSelect, "PropSelectWin", UILayer::RewardWin, CacheTime::Max)
EXAMPLE(PropSelect, 107001)
WINDOW(PropSelectInfo, "PropSelectWin", UILayer::RewardWin, CacheTime::Max)
EXAMPLE(PropSelectInfo, 107001)

void PropSelectPresenter::OnOpened(int chest) {
    chest_ = chest;
    props_.clear();
    auto& tables = TableManager::Ins();
    if (const auto* row = tables.Row<ItemsCfg>(chest))
        for (int drop : row->TypePar)
            if (const auto* content = tables.Row<DropCfg>(drop))
                for (const auto& [id, count] : content->FixDrop) props_.push_back({id, count});
    OnTap(*view->submit, [this] { Submit(); });
    Refresh();
}

int PropSelectPresenter::Chosen() const {
    int sum = 0;
    for (const auto& prop : props_) sum += prop.chests;
    return sum;
}

void PropSelectPresenter::Refresh() {
    const int held = SimDataManager::Ins().GetResItemNum(chest_);
    const auto show = RewardTools::GetRewardShowById(chest_, 0);
    FillReward(view->panel->get<eng::ui::Component>("main"), show);
    view->panel->set({{"choose", isToChoose_},
                      {"title", show.Name},
                      {"text_num", isToChoose_ ? fmt::format("{}/{}", Chosen(), held) : ""}});
    view->submit->grey = Chosen() == 0;
    view->props->setCount(int(props_.size()), [this, held](eng::ui::Component& cell, int index) {
        auto& prop = props_[std::size_t(index)];
        auto& item = cell.get<eng::ui::Component>("item");
        FillReward(item, RewardTools::GetRewardShowById(prop.id, prop.count));
        ExplainOnTap(item, prop.id);
        cell.set({{"choose", isToChoose_}, {"num", prop.chests}});
        OnTap(cell.get("plus"), [this, &prop, held] {
            if (Chosen() >= held) return;
            prop.chests++;
            Refresh();
        });
        OnTap(cell.get("minus"), [this, &prop] {
            if (!prop.chests) return;
            prop.chests--;
            Refresh();
        });
    });
}

void PropSelectPresenter::Submit() {
    const int chests = Chosen();
    if (!chests || !SimDataManager::Ins().Spend(chest_, chests, Reason::PropExchangeConsume)) return;
    ShowRewardStruct gift;
    for (const auto& prop : props_)
        if (prop.chests) gift.RewardDic[prop.id] += prop.count * prop.chests;
    gift.IsMerge = gift.IsAddRwd = true;
    Close();
    SimTools::ShowReward(gift, Reason::PropExchangeReceive);
    RedDots::Ins().Renew();
}

}
