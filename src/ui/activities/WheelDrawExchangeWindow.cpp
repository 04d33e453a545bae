#include "ui/activities/WheelDrawExchangeWindow.h"

#include "framework/WindowExample.h"
#include "meta/activities/LuckyWheel.h"
#include "meta/common/Numbers.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "ui/activities/ActivityWindow.h"
#include "ui/common/Cells.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/RewardPopWindow.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(WheelDrawExchange, "WheelDrawExchangeWin", UILayer::PopWin, CacheTime::Max)

static const Listed example{WindowExample{"WheelDrawExchange", [] {
                                              BeginExample(EActivityType::DragonTreasure);
                                              UIManager::Ins().ShowWindow<WheelDrawExchangePresenter>();
                                          }}};

std::string WheelDrawExchangePresenter::Package() const {
    return PackageOf(EActivityType::DragonTreasure, BasePersenter::Package(), "ExchangeWin");
}

void WheelDrawExchangePresenter::OnOpened() {
    const auto* round = LuckyWheel::Round();
    if (!round) return Close();
    const int ribbons = SimDataManager::Ins().GetResItemNum(round->ExchangeItem);
    view->act->set({{"held/icon", RewardTools::GetRewardShowById(round->ExchangeItem).Icon},
                    {"held/title", CommonTools::FormatNum(ribbons)}});
    view->prizes->setItems(
        LuckyWheel::GetPrizes(), [this](eng::ui::Component& row, const ActiveSecretTreasureExchangeCfg* prize) {
            const auto reward = RewardTools::GetRewardShowById(prize->Reward.id, prize->Reward.count);
            const int left = LuckyWheel::Ins().GetLeft(*prize);
            FillPrize(row.get<eng::ui::Component>("reward"), reward);
            row.set({{"button_gray", left < 1},
                     {"text_title", reward.Name},
                     {"text_remain_times", fmt::format("{}{}", Text("Common_LeftTime"),
                                                       left < 1 ? "[color=#FF0000]0[/color]" : std::to_string(left))}});
            ShowPrice(row.get<eng::ui::Component>("btn_sure/price"), prize->Consume.id, prize->Consume.count);
            OnTap(row.get("btn_sure"), [this, prize] {
                const auto got = LuckyWheel::Ins().Swap(*prize);
                if (got.empty()) return;
                ShowRewardPop(got, {}, Text("reward_tips"));
                OnOpened();
            });
        });
}

}
