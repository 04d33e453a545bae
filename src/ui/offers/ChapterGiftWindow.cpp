#include "ui/offers/ChapterGiftWindow.h"

#include "data/TableManager.h"
#include "framework/WindowExample.h"
#include "meta/items/RewardTools.h"
#include "meta/player/PlayerManager.h"
#include "meta/shop/GiftPackTool.h"
#include "ui/common/Cells.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/Text.h"
#include "ui/offers/FlyHome.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(ChapterAchievement, "ChapterAchievementWin", UILayer::PopWin, CacheTime::Once, {.waitsForOpen = 1})
EXAMPLE(ChapterAchievement, GiftPackTool::GetGiftCfg(int(EGiftType::ChapterGift), true, true).at(0).Id)

void ChapterAchievementPresenter::OnOpened(int pack) {
    const auto* row = TableManager::Ins().Row<ShopGiftPackCfg>(pack);
    if (!row) return Close();
    const auto price = GiftPackTool::PriceOf(*row);
    const bool isMoney = price.Kind == GiftPackTool::PackPrice::Money;
    const auto old = GiftPackTool::OldPriceText(*row);
    view->panel->set({{"title", Text(row->Name)},
                      {"text_title_discount",
                       row->Discount.empty() ? ""
                                             : eng::fill(Text("chapter_gift_value"),
                                                         fmt::format("[size=64]{}[/size]", Text(row->Discount)))}});
    view->rewards->setItems(RewardTools::CommonItemDict2RewardShowList(RewardTools::RollDrop(row->Reward).items),
                            FillGift);
    view->buy->set({{"money", isMoney ? GiftPackTool::MoneyText(price.Id) : ""}, {"old/title", old}});
    view->buy->get("old").visible = !old.empty();
    auto& item = view->buy->get<eng::ui::Component>("price");
    item.visible = !isMoney;
    if (!isMoney) ShowPrice(item, price.Id, price.Count);
    auto offered = *row;
    offered.LimitNum = 0;  // he may have bought the same one before
    OnTap(*view->buy, [this, offered, price]() -> eng::Task<> {
        const auto ext = fmt::format("{};{}", price.Id, offered.ID);
        if (co_await GiftPackTool::Buy(offered, ext, {"ChapterGift", Reason::ChapterReward}, [this] { Close(); }))
            Close();
    });
    const auto leave = [this]() -> eng::Task<> {  // there he finds it again
        co_await FlyIntoButton(*view->panel, PlayerSystemUnlock::Shop);
        Close();
    };
    OnTap(view->panel->get("btn_close"), leave);
    OnTap(view->content->get("btn_mask"), leave);
    PlayerManager::Ins().PlayerData.ChapterAchievement.Edit().push_back(pack);
}

}
