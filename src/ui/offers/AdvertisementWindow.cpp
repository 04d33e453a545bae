#include "ui/offers/AdvertisementWindow.h"

#include "framework/UIManager.h"
#include "framework/WindowExample.h"
#include "meta/shop/MonthCardTool.h"
#include "ui/offers/MonthCardWindow.h"

namespace ZavUroz {
using FGUI::EAdConfirmType;

WINDOW(Advertisement, "ADWin", UILayer::TopWin, CacheTime::Max)
EXAMPLE(Advertisement, "Five tickets for a film", std::make_shared<EAdConfirmType>())

void AdvertisementPresenter::OnOpened(std::string info, std::shared_ptr<EAdConfirmType> answer) {
    view->content->set({{"ActMain/text_info", info},
                        {"Banner/btn_ad/title", PriceOfCard(MonthCardType::AD, MonthCardDurationType::Week)}});
    const auto leave = [this, answer](EAdConfirmType type) {
        *answer = type;
        Close();
    };
    OnTap(*view->watch, [leave] { leave(EAdConfirmType::WatchAd); });
    OnTap(*view->cancel, [leave] { leave(EAdConfirmType::Cancel); });
    OnTap(*view->card, [leave] { leave(EAdConfirmType::BuyCard); });
}

void AskBeforeFilms() {
    FGUI::ADTool::Ins().Confirm = [](std::string info) -> eng::Task<EAdConfirmType> {
        auto answer = std::make_shared<EAdConfirmType>(EAdConfirmType::Cancel);
        co_await UIManager::Ins().ShowInTurn<AdvertisementPresenter>(std::move(info), answer);
        if (*answer != EAdConfirmType::BuyCard) co_return *answer;
        co_await UIManager::Ins().ShowInTurn<AdMonthCardPresenter>();
        co_return MonthCardTool::IsMonthCardValid(MonthCardType::AD) ? EAdConfirmType::BuyCard : EAdConfirmType::Cancel;
    };
}

}
