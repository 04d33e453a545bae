#include "meta/shop/AdOffer.h"

#include "data/sdk/ISSDK.h"
#include "data/ServerDataManager.h"
#include "meta/common/SimTools.h"
#include "meta/shop/MonthCardTool.h"

namespace ZavUroz::FGUI {

eng::Task<bool> ADTool::CheckOrShowAdConfirmDialog(std::string info, std::function<void()> grant) {
    return tasks_.run(Offer(std::move(info), std::move(grant)));
}

eng::Task<bool> ADTool::Offer(std::string info, std::function<void()> grant) {
    if (std::exchange(isUnderWay_, true)) {
        SimTools::Refuse("TIPS_FILM_UNDER_WAY");
        co_return false;
    }
    const eng::Defer over{[this] { isUnderWay_ = false; }};
    const bool mustAsk = Confirm && !info.empty() && !MonthCardTool::IsMonthCardValid(MonthCardType::AD);
    if (mustAsk && co_await Confirm(std::move(info)) == EAdConfirmType::Cancel) co_return false;
    auto& ads = SDK::Ads::ISSDK::Ins();
    const bool isEarned = co_await ads.ShowRewardedVideo([grant = std::move(grant)] {
        grant();
        ServerDataManager::Ins().SaveImmediately();
    });
    if (!isEarned && !ads.HadVideo()) SimTools::ShowStringTipHud("TIPS_NO_ADS_TO_LOOK");
    co_return isEarned;
}

}
