#include "ui/duels/XPVPMainWindow.h"

#include "ui/common/Cells.h"

#include <fmt/format.h>

namespace DAded {

WINDOW(XPVPMain, "X_PVPMainWin", UILayer::PopWin, CacheTime::Max)

void XPVPMainPresenter::OnOpened() {
    score_ = {-1, -1};
    isFight_ = false;
    bonds_.Forget();
}

void XPVPMainPresenter::OnUpdate(float) {
    const auto* battle = dynamic_cast<const PVPBattle*>(BattleManager::Ins().Battle());
    if (!battle) return;
    const bool isFight = !battle->fighters.All(Group::OpponentHeroes).empty();
    if (std::exchange(isFight_, isFight) != isFight) ShowPlayers(*battle);
    if (!isFight) return ShowScore(*battle);  // a round counts here once the player has gone on
    constexpr float aboveBar = 34;
    const Fighter &own = *battle->fighters.Wall(), &other = *battle->fighters.Wall(ECamp::Opponent);
    view->self->y = eng::ins<eng::ui::Ui>().root().fromWorld({own.at.x, own.at.y, 0}).y - aboveBar;
    own_.Show(own, view->self->get<eng::ui::Progress>("bar_hp"));
    other_.Show(other, view->opponent->get<eng::ui::Progress>("bar_hp"));
    bonds_.Show(*battle, *view->bonds);
    for (const Cue& cue : battle->effects.OfThisFrame()) bonds_.Notice(*battle, *view->bonds, cue);
}

void XPVPMainPresenter::ShowScore(const PVPBattle& battle) {
    const std::pair score{battle.GetWinWave(), battle.GetCurHp()};
    if (std::exchange(score_, score) != score)
        view->score->set(
            {{"lab_trophy", fmt::format("X{}", score.first)}, {"lab_hp", fmt::format("X{}", score.second)}});
}

void XPVPMainPresenter::ShowPlayers(const PVPBattle& battle) {
    view->self->visible = view->opponent->visible = view->bonds->visible = isFight_;
    for (const auto& [panel, who] : {std::pair{&*view->self, &battle.Myself}, {&*view->opponent, &battle.Rival}}) {
        FillPortrait(panel->get<eng::ui::Component>("avatar"), who->Icon, who->Frame);
        panel->set("text_name", who->Username);
    }
}

}
