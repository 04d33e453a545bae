#include "ui/duels/XPVPSettlementWindow.h"

#include "framework/WindowExample.h"
#include "meta/modes/PvPManager.h"
#include "meta/settings/SoundManager.h"
#include "ui/battle/StatisticsWindow.h"
#include "ui/battle/XCommonTools.h"
#include "ui/common/Text.h"
#include "ui/duels/PvPWindow.h"

#include <fmt/format.h>

namespace DAded {

WINDOW(XPVPSettlement, "X_PVPSettlementWin", UILayer::PopWin, CacheTime::Once, {.standstill = true, .deafFor = 1.1f})
static const Listed sample{WindowExample{"XPVPSettlement", [] {
                                             XCommonTools::FightForExample();
                                             UIManager::Ins().ShowWindow<XPVPSettlementPresenter>();
                                         }}};

eng::Task<> XPVPSettlementPresenter::Settle(BaseBattle&) {
    return UIManager::Ins().ShowWindowAsync<XPVPSettlementPresenter>();
}

void XPVPSettlementPresenter::OnOpened() {
    OnTap(*view->exit, [this] {
        if (!isRising_) Close();
    });
    OnTap(*view->statistics, [] { UIManager::Ins().ShowWindow<StatisticsPresenter>(); });
    const auto* battle = BattleManager::Ins().Battle();
    if (!battle) return;
    const bool isWon = battle->BattleState == EBattleState::Win;
    view->content->set("state", isWon);
    if (const auto* duel = dynamic_cast<const PVPBattle*>(battle); duel && duel->LastRound() != RoundEnd::None)
        view->content->set("text_why", Text(fmt::format("PvP_{}_Why", eng::nameOf(duel->LastRound()))));
    view->result->set("text_win_num", battle->result.WinWaveCount);
    constexpr std::size_t shown = 5;
    auto heroes = XCommonTools::GetStatisticsData(battle->result).heroes;
    heroes.resize(std::min(heroes.size(), shown));
    view->heroes->setItems(heroes, [isWon](eng::ui::Component& cell, const BattleResult::Hero& hero) {
        cell.set("icon", XCommonTools::HeroFigure(hero.id, isWon ? "w" : "h"));
    });
    const auto& duels = PvPManager::Ins().Data;
    ShowDuelRank(*view->result, duels.InitalTrophy);
    ShowDuelTrophies(*view->result, duels.InitalTrophy);
    view->tasks.start(Rise(duels.InitalTrophy, duels.TrophyNum));
}

// The bar fills to the end of the rank that he leaves, and begins anew in the next.
eng::Task<> XPVPSettlementPresenter::Rise(int from, int to) {
    constexpr int step = 500;
    constexpr float fill = .5f;
    isRising_ = true;
    co_await eng::delay(step, eng::Clock::Real);
    const auto& before = PvPManager::FindRankCfgByTrophies(from);
    if (before.ID != PvPManager::FindRankCfgByTrophies(to).ID) {
        auto& bar = view->result->get<eng::ui::Progress>("progress_bar");
        bar.to(100, fill);
        bar.set("text_trophy_num", fmt::format("{0}/{0}", before.StartNumb));
        co_await eng::delay(step, eng::Clock::Real);
        view->result->transition("up").play();
        SoundManager::Ins().PlayEft(SoundNameDefine::LevelUp);
        ShowDuelRank(*view->result, to);
        co_await eng::delay(step, eng::Clock::Real);
        ShowDuelTrophies(*view->result, to);
        bar.to(0, 0);
    }
    if (from != to) {
        co_await eng::delay(step, eng::Clock::Real);
        ShowDuelTrophies(*view->result, to, fill);
        co_await eng::delay(step, eng::Clock::Real);
    }
    isRising_ = false;
}

}
