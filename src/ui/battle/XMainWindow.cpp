#include "ui/battle/XMainWindow.h"

#include "framework/SceneManager.h"
#include "ui/city/SimScene.h"

namespace DAded {

WINDOW(XMain, "X_MainView", Tessel::UILayer::PopWin, Tessel::CacheTime::Max)

void XMainPresenter::OnOpened(CombatType kind, int level) {
    view->content->set({{"top/text_kind", eng::nameOf(kind)}, {"top/text_level", level}});
    OnTap(*view->city, [] { Tessel::SceneManager::Ins().LoadScene<ZavUroz::SimScene>(); });
}

}
