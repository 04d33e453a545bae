#include "ui/city/VersionUpdateWindow.h"

#include "engine/device/device.h"
#include "framework/GameFacade.h"
#include "meta/common/GameConfig.h"
#include "meta/settings/LanguageManager.h"

namespace ZavUroz {

WINDOW(VersionUpdate, "VersionUpdateWin", UILayer::GMWin, CacheTime::Once)

void VersionUpdatePresenter::OnOpened() {
    const bool isDeveloper = eng::ins<CommonConfig>().GMOrderEnable;
    view->panel->set("com_text", LanguageManager::Ins().GetString("VersionUpdate_02"));
    view->panel->get("btn_close").visible = isDeveloper;
    view->panel->get("text_closeTag").visible = isDeveloper;
    OnTap(*view->sure,
          [] { eng::ins<eng::Device>().openUrl("market://details?id=" + GameFacade::Ins().Settings.SDK.PackageName); });
}

}
