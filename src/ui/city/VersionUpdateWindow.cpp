#include "ui/city/VersionUpdateWindow.h"

#include "engine/device/device.h"
#include "engine/text.h"
#include "framework/GameFacade.h"
#include "meta/common/GameConfig.h"
#include "meta/settings/LanguageManager.h"

namespace ZavUroz {

WINDOW(VersionUpdate, "VersionUpdateWin", UILayer::GMWin, CacheTime::Once)

void VersionUpdatePresenter::OnOpened() {
    const bool isDeveloper = eng::ins<CommonConfig>().GMOrderEnable;
    view->panel->set("com_text", eng::fill(LanguageManager::Ins().GetString("VersionUpdate_02"), "Google Store"));
    view->panel->get("btn_close").visible = isDeveloper;
    view->panel->get("text_closeTag").visible = isDeveloper;
    OnTap(*view->sure,
          [] { eng::ins<eng::Device>().openUrl("market://details?id=" + GameFacade::Ins().Settings.SDK.PackageName); });
}

}
