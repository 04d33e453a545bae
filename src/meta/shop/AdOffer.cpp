#include "meta/shop/AdOffer.h"

#include "data/LocalDataManager.h"
#include "data/sdk/ISSDK.h"
#include "meta/common/SimTools.h"
#include "meta/shop/MonthCardTool.h"

namespace ZavUroz::FGUI {

eng::Task<bool> ADTool::CheckOrShowAdConfirmDialog(std::string info, std::function<void()> grant) {
    return tasks_.run(Offer(std::move(info), std::move(grant)));
}

eng::Task<bool> ADTool::Offer(std::string info, std::function<void()> grant) {
    auto& ads = Tessel::SDK::Ads::ISSDK::Ins();
    const bool mustAsk = Confirm && !info.empty() && !MonthCardTool::IsMonthCardValid(MonthCardType::AD);
    if (mustAsk && co_await Confirm(std::move(info)) == EAdConfirmType::Cancel) co_return false;
    if (!co_await ads.ShowRewardedVideo()) {
        if (!ads.HadVideo()) SimTools::ShowStringTipHud("TIPS_NO_ADS_TO_LOOK");
        co_return false;
    }
    grant();
    Tessel::LocalDataManager::Ins().CheckSave();
    co_return true;
}

}
