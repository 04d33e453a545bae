#include "ui/duels/XWaveSettlementWindow.h"

#include "meta/tables/DataManager.h"
#include "ui/common/ConfirmDialogWindow.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace DAded {
using ZavUroz::GlobalConfig, ZavUroz::Text;

WINDOW(XWaveSettlement, "X_WaveSettlementWin", Tessel::UILayer::PopWin, Tessel::CacheTime::Once,
       {.standstill = true, .waitsForOpen = true})

static void Fill(eng::ui::List& list, GlobalConfig most, int shown, bool isLife) {
    list.setCount(MainGame::DataManager::GlobalCfgs(most).Int(), [=](eng::ui::Component& marker, int place) {
        marker.set({{"kind", isLife}, {"on", place < shown}});
    });
}

eng::Task<> XWaveSettlementPresenter::Tell(PVPBattle&) {
    return Tessel::UIManager::Ins().ShowWindowAsync<XWaveSettlementPresenter>();
}

// At first as it was before the round.
void XWaveSettlementPresenter::OnOpened() {
    OnTap(*view->next, [this] { Close(); });
    OnTap(*view->retreat, [this] { return Retreat(); });
    const auto* battle = dynamic_cast<PVPBattle*>(BattleManager::Ins().Battle());
    if (!battle) return;
    const bool isWon = battle->LastRound() == RoundEnd::Won;
    const std::string end = fmt::format("PvP_{}", eng::nameOf(battle->LastRound()));
    view->content->set({{"action/title", Text(end)}, {"action/text_why", Text(end + "_Why")}});
    const int won = battle->GetWinWave(), lives = battle->GetCurHp();
    Fill(*view->trophies, GlobalConfig::PVPWinningTimes, won - isWon, false);
    Fill(*view->lives, GlobalConfig::PVPDefaultTimes, lives + !isWon, true);
    view->tasks.start(Change(isWon, isWon ? won - 1 : lives));
}

eng::Task<> XWaveSettlementPresenter::Change(bool isWon, int place) {
    co_await eng::delay(500, eng::Clock::Real);
    if (auto* marker = (isWon ? view->trophies : view->lives)->item(place))
        marker->transition(isWon ? "win" : "lose").play();
}

eng::Task<> XWaveSettlementPresenter::Retreat() {
    const auto answer = co_await ZavUroz::ShowConfirmDialog(Text("X2_PAUSE_01"), Text("PVP_12"), false);
    if (!answer.Confirmed) co_return;
    if (auto* battle = BattleManager::Ins().Battle()) battle->GiveUp();
    Close();
}

}
