#include "ui/battle/XMainWindow.h"

#include "data/TableManager.h"
#include "framework/SceneManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/tables/LevelTables.h"
#include "ui/city/SimScene.h"

namespace DAded {

WINDOW(XMain, "X_MainView", Tessel::UILayer::PopWin, Tessel::CacheTime::Max)

void XMainPresenter::OnOpened(CombatType kind, int level) {
    const auto* row = kind == CombatType::Main ? Tessel::TableManager::Ins().Find<ZavUroz::XLevelCfg>(level) : nullptr;
    const std::string title = row ? MainGame::LanguageManager::Ins().GetString(row->Title) : "";
    view->content->set({{"top/text_kind", eng::nameOf(kind)}, {"top/text_title", title}, {"top/text_level", level}});
    OnTap(*view->city, [] { Tessel::SceneManager::Ins().LoadScene<ZavUroz::SimScene>(); });
}

}
