#include "ui/city/CityStay.h"

#include "data/sdk/TABattleParams.h"
#include "data/sdk/TASDK.h"
#include "engine/device/device.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"

namespace ZavUroz {
namespace {

constexpr const char* noted = "sim_scene_time";  // seconds, kept while the game is not running
constexpr const char* battles = "fight_num";

}

void CityStay::Begin() { since_ = TimeManager::Ins().GetCurSeconds(); }

void CityStay::Note() {
    auto& prefs = eng::ins<eng::Prefs>();
    if (since_) prefs.set(noted, prefs.number(noted) + int(TimeManager::Ins().GetCurSeconds() - *since_));
    since_.reset();
}

void CityStay::focus(bool hasFocus) {
    if (!hasFocus)
        Note();
    else if (SimTools::IsInCity())
        Begin();
}

void CityStay::Report() {
    Note();
    auto& prefs = eng::ins<eng::Prefs>();
    const int battle = prefs.number(battles) + 1;
    TASDK::Ins().Track(ta::HomeResidenceTime{.residence_time = prefs.number(noted), .fight_num = battle});
    prefs.set(battles, battle);
    prefs.set(noted, 0);
}

}
