#include "ui/city/ExitNotice.h"

#include "data/services/ServiceBase.h"
#include "framework/UIManager.h"
#include "meta/common/SimTools.h"
#include "meta/settings/LanguageManager.h"
#include "ui/city/VersionUpdateWindow.h"
#include "ui/common/ConfirmDialogWindow.h"

using namespace Tessel;

namespace ZavUroz {

ExitNotice::ExitNotice() {
    heard_ = eng::ins<eng::Events>().on(TesselEventConfig::ExitApplication, [this](const ExitAppEvent& event) {
        errorCode_ = event.ErrorCode;
        ShowInCity();
    });
}

void ExitNotice::ShowInCity() {
    if (errorCode_ && !tasks_.busy() && SimTools::IsInCity()) tasks_.start(Tell(*errorCode_));
}

eng::Task<> ExitNotice::Tell(int errorCode) {
    auto& texts = LanguageManager::Ins();
    if (errorCode == int(Service::EServerErrorCode::UpgradeVersion))
        co_await UIManager::Ins().ShowWindowAsync<VersionUpdatePresenter>();
    else
        co_await ShowConfirmDialog(texts.GetString("Notice_tips"), texts.GetString("GAME_RELOGIN_EXIT"));
    eng::App::current().quit();
}

}
