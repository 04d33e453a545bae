#include "ui/city/CityWindow.h"

#include "framework/SceneManager.h"
#include "meta/model/SimDataManager.h"
#include "ui/battle/XScene.h"

namespace ZavUroz {

WINDOW(City, "CityWin", Tessel::UILayer::BaseWin, Tessel::CacheTime::Max)

void CityPresenter::OnOpened() {
    OnTap(*view->adventure, [] {
        Tessel::SceneManager::Ins().LoadScene<DAded::XScene>(DAded::CombatType::Main,
                                                             int(SimDataManager::Ins().LevelDB.CurrentLevel));
    });
}

}
