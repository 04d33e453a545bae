#include "ui/battle/XMainWindow.h"

#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"
#include "meta/settings/SoundManager.h"

#include <fmt/format.h>

namespace DAded {
using MainGame::SoundManager;

WINDOW(XMain, "X_MainView", Tessel::UILayer::PopWin, Tessel::CacheTime::Max)

void XMainPresenter::OnOpened() {
    OnTap(*view->city, [] {
        if (BaseBattle* battle = BattleManager::Ins().Battle()) battle->Leave();
    });
}

void XMainPresenter::OnUpdate(float) {
    const BaseBattle* battle = BattleManager::Ins().Battle();
    if (!battle) return;
    const auto& waves = battle->waves;
    view->wave->text =
        fmt::format("{}/{}", std::min<int>(waves.CurrentWaveIndex + 1, int(waves.All.size())), waves.All.size());
    view->time->text = fmt::format("{:02}:{:02}", battle->TimeLeft() / 60, battle->TimeLeft() % 60);
    view->coins->text = std::to_string(battle->player.SilverCoin);

    const auto* next = Tessel::TableManager::Ins().Find<ZavUroz::FightLvCfg>(battle->player.Lv);
    view->level->max = next ? float(next->Exp) : 1;
    view->level->value = float(battle->player.Exp);
    view->levelText->text = std::to_string(battle->player.Lv);
    if (const Fighter* wall = battle->fighters.Wall()) {
        view->wall->max = float(wall->Value(AttrType::MaxHP));
        view->wall->value = float(wall->Value(AttrType::HP));
        view->wallText->text = std::to_string(wall->Value(AttrType::HP));
    }
    for (const Cue& cue : battle->effects.OfThisFrame())
        if (cue.kind == Cue::Music) {
            const auto music = ZavUroz::SoundNameDefine(cue.id);
            SoundManager::Ins().PlayBgm(music, music == ZavUroz::SoundNameDefine::BattleBackgroundMusic);
        }
}

}
