#include "ui/duels/XWaveSettlementWindow.h"

#include "engine/tween.h"
#include "framework/WindowExample.h"
#include "meta/settings/SoundManager.h"
#include "meta/tables/DataManager.h"
#include "ui/battle/XCommonTools.h"
#include "ui/common/ConfirmDialogWindow.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace DAded {

WINDOW(XWaveSettlement, "X_WaveSettlementWin", UILayer::PopWin, CacheTime::Once, {.standstill = true, .deafFor = 1})
EXAMPLE(XWaveSettlement, DuelRound{.End = RoundEnd::Fallen, .Won = 2, .Lives = 2, .Best = 502002})

static void Fill(eng::ui::List& list, GlobalConfig most, int shown, bool isLife) {
    list.setCount(DataManager::GlobalCfgs(most).Int(), [=](eng::ui::Component& marker, int place) {
        marker.set({{"kind", isLife}, {"on", place < shown}});
    });
}

eng::Task<> XWaveSettlementPresenter::Tell(PVPBattle& battle) {
    const auto heroes = XCommonTools::GetStatisticsData(battle.result).heroes;
    return UIManager::Ins().ShowWindowAsync<XWaveSettlementPresenter>(
        DuelRound{.End = battle.LastRound(),
                  .Won = battle.GetWinWave(),
                  .Lives = battle.GetCurHp(),
                  .Best = heroes.empty() ? 0 : heroes.front().id});
}

// At first as it was before the round.
void XWaveSettlementPresenter::OnOpened(DuelRound round) {
    OnTap(*view->next, [this] { Close(); });
    OnTap(*view->retreat, [this] { return Retreat(); });
    const bool isWon = round.End == RoundEnd::Won;
    view->content->set("action/text_why", Text(fmt::format("PvP_{}_Why", eng::nameOf(round.End))));
    view->hero->visible = round.Best > 0;
    if (round.Best) view->hero->set("icon", XCommonTools::HeroFigure(round.Best, isWon ? "w" : "h"));
    Fill(*view->trophies, GlobalConfig::PVPWinningTimes, round.Won - isWon, false);
    Fill(*view->lives, GlobalConfig::PVPDefaultTimes, round.Lives + !isWon, true);
    view->tasks.start(Change(isWon, isWon ? round.Won - 1 : round.Lives));
}

eng::Task<> XWaveSettlementPresenter::Change(bool isWon, int place) {
    co_await eng::delay(500, eng::Clock::Real);
    auto* marker = (isWon ? view->trophies : view->lives)->item(place);
    if (!marker) co_return;
    if (!isWon) co_return marker->transition("lose").play();
    constexpr float flight = .5f, inPlace = .35f;  // seconds; its size there
    auto& trophy = *view->trophy;
    trophy.visible = true;
    auto& anim = trophy.transition("anim");
    anim.play();
    co_await anim.finished();
    const eng::Vec2 to = marker->toRoot({marker->width / 2, marker->height / 2});
    eng::scaleTo(trophy, {inPlace, inPlace}, flight).clock(eng::Clock::Real);
    co_await eng::moveTo(trophy, {to.x - trophy.width / 2, to.y - trophy.height / 2}, flight)
        .clock(eng::Clock::Real)
        .finished();
    trophy.visible = false;
    marker->set("on", true);
    SoundManager::Ins().PlayEft(SoundNameDefine::OrderCompleted);
}

eng::Task<> XWaveSettlementPresenter::Retreat() {
    SoundManager::Ins().PauseBgm();
    const eng::Defer goOn{[] { SoundManager::Ins().UnPauseBgm(); }};
    const auto answer =
        co_await ShowConfirmDialog(Text("X2_PAUSE_01"), Text("PVP_12"), Text("X2_PAUSE_03"), Text("X2_PAUSE_04"));
    if (!answer.Confirmed) co_return;
    if (auto* battle = BattleManager::Ins().Battle()) battle->GiveUp();
    Close();
}

}
