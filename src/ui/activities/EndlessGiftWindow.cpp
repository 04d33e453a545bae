#include "ui/activities/EndlessGiftWindow.h"

#include "framework/WindowExample.h"
#include "meta/activities/GiftChainManager.h"
#include "meta/activities/OperationActivityManager.h"
#include "meta/items/RewardTools.h"
#include "meta/player/RedDot.h"
#include "meta/shop/GiftPackTool.h"
#include "ui/activities/ActivityWindow.h"
#include "ui/common/Cells.h"
#include "ui/common/CommonRulesWindow.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(EndlessGift, "EndlessGiftWin", UILayer::PopWin, CacheTime::Once)

namespace {

const Listed window{ActivityWindow{EActivityType::EndlessGift, "EndlessGift"}};
const Listed example{WindowExample{"EndlessGift", [] {
                                       BeginExample(EActivityType::EndlessGift);
                                       UIManager::Ins().ShowWindow<EndlessGiftPresenter>();
                                   }}};

GiftChainManager& Chain() { return GiftChainManager::Ins(); }

// The first line runs to the right, the second one back, and so on. None: an empty place.
std::vector<const ShopGiftPackCfg*> PathOf(std::vector<const ShopGiftPackCfg*> gifts) {
    if (gifts.size() % 4 == 3) gifts.push_back(nullptr);
    for (std::size_t i = 2; i + 1 < gifts.size(); i += 4) std::swap(gifts[i], gifts[i + 1]);
    return gifts;
}

}

std::string EndlessGiftPresenter::Package() const {
    return PackageOf(EActivityType::EndlessGift, BasePersenter::Package());
}

void EndlessGiftPresenter::OnCreated() {
    changed_ = RedDots::Ins().Changed.on([this] {
        if (IsLoadDone()) Refresh();
    });
}

void EndlessGiftPresenter::OnOpened() {
    const auto* round = OperationActivityManager::Ins().GetRound(EActivityType::EndlessGift);
    if (!round) return Close();
    view->act->set({{"title/title", Text(round->ActiveName)}, {"text_des", Text(round->ActiveDis)}});
    ShowRulesOnTap(view->act->get("btn_rule"), Text(round->ActiveRule));
    ShowTimeLeft(view->act->get("clock/text_time"), EActivityType::EndlessGift, false);
    Refresh();
    view->gifts->show(std::min(view->gifts->itemCount() - 1, int(Chain().Data.Stall)));
}

void EndlessGiftPresenter::Refresh() {
    const auto gifts = GiftChainManager::GetGifts();
    const auto* last = gifts.empty() ? nullptr : gifts.back();
    view->gifts->setItems(PathOf(gifts),
                          [this, last](eng::ui::Component& cell, const ShopGiftPackCfg* gift, int place) {
                              cell.alpha = gift ? 1 : 0;
                              cell.touchable = gift;
                              if (!gift) return;
                              enum Arrow { Right, Down, Left, None };
                              constexpr Arrow arrows[] = {Right, Down, Down, Left};
                              cell.set("arrow", gift == last ? None : arrows[place % 4]);
                              FillGift(cell, *gift);
                          });
}

void EndlessGiftPresenter::FillGift(eng::ui::Component& cell, const ShopGiftPackCfg& gift) {
    enum State { Later, Now, Taken };
    const int now = Chain().Data.Stall;
    const State state = gift.Stall < now ? Taken : gift.Stall == now ? Now : Later;
    const auto price = GiftChainManager::PriceOf(gift);
    constexpr int taken = 3;
    cell.set({{"state", state},
              {"btn/state", state == Taken ? taken : int(price)},
              {"btn/lock", state == Later},
              {"btn/text_price", price == GiftChainManager::Money  ? GiftPackTool::MoneyText(gift.Price.at(1))
                                 : price == GiftChainManager::Film ? "🎬 " + Text("Common_Free")
                                                                   : Text("Common_Free")}});
    const auto rewards = RewardTools::GetAllRewardShowListByDrop(gift.Reward);
    constexpr std::size_t most = 4;
    if (rewards.size() > most)
        eng::log(
            eng::Level::Error,
            fmt::format("检查无尽礼包 dropId = {} 奖励数量超过4个 (no room for more than four rewards)", gift.Reward));
    constexpr float room = 390;
    auto& list = cell.get<eng::ui::List>("rewards");
    list.setItems(rewards, [](eng::ui::Component& place, const RewardShow& reward) {
        ZavUroz::FillGift(place.get<eng::ui::Component>("cell"), reward);
    });
    FitInto(room, list);
    OnTap(cell.get("btn"), [this, &gift]() -> eng::Task<> {
        if (co_await Chain().Take(gift)) Refresh();
    });
}

}
