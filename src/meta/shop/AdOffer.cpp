#include "meta/shop/AdOffer.h"

#include "data/sdk/ISSDK.h"

namespace ZavUroz::FGUI {

eng::Task<bool> ADTool::CheckOrShowAdConfirmDialog(std::string info, std::function<void()> grant) {
    return tasks_.run(Offer(std::move(info), std::move(grant)));
}

eng::Task<bool> ADTool::Offer(std::string info, std::function<void()> grant) {
    if (Confirm && !info.empty() && co_await Confirm(std::move(info)) == EAdConfirmType::Cancel) co_return false;
    if (!co_await Tessel::SDK::Ads::ISSDK::Ins().ShowRewardedVideo()) co_return false;
    grant();
    co_return true;
}

}
