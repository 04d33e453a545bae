#include "ui/shop/PurchaseConfirmWindow.h"

#include "framework/WindowExample.h"
#include "meta/items/Define.h"
#include "meta/items/RewardTools.h"
#include "meta/settings/SoundManager.h"
#include "ui/common/Cells.h"
#include "ui/common/LiveTexts.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(PurchaseConfirm, "PurchaseConfirmWin", UILayer::PopWin, CacheTime::Once, {.waitsForOpen = 1})
EXAMPLE(PurchaseConfirm, RewardTools::GetRewardShowById(100127, 3), ItemPrice{ItemId::Gold, 750},
        std::make_shared<bool>())

eng::Task<bool> ConfirmPurchase(RewardShow goods, ItemPrice price) {
    const auto answer = std::make_shared<bool>();
    co_await UIManager::Ins().ShowInTurn<PurchaseConfirmPresenter>(std::move(goods), price, answer);
    co_return *answer;
}

void PurchaseConfirmPresenter::OnOpened(RewardShow goods, ItemPrice price, std::shared_ptr<bool> answer) {
    SoundManager::Ins().PlayEft(SoundNameDefine::ResourcesForSale);
    view->panel->set({{"title", goods.Name}, {"text_amount", fmt::format("X{}", std::exchange(goods.Number, 0))}});
    FillReward(view->panel->get<eng::ui::Component>("reward"), goods);
    ShowPrice(view->confirm->get<eng::ui::Component>("price"), price.Item, price.Count);
    OnTap(*view->confirm, [this, answer] {
        *answer = true;
        Close();
    });
}

}
