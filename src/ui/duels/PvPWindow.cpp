#include "ui/duels/PvPWindow.h"

#include "data/sdk/TABattleParams.h"
#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "framework/SceneManager.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/common/Times.h"
#include "meta/items/RewardTools.h"
#include "meta/modes/PvPManager.h"
#include "meta/settings/SoundManager.h"
#include "ui/battle/XScene.h"
#include "ui/challenges/BuyTriesWindow.h"
#include "ui/challenges/ChallengeCard.h"
#include "ui/challenges/RankRewardWindow.h"
#include "ui/challenges/RankSettlementWindow.h"
#include "ui/common/CityEntry.h"
#include "ui/common/CommonRulesWindow.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace ZavUroz {
using CommonTools::GetRemainFormatTime, PathDF::Common;

WINDOW(PvP, "PvPWin", UILayer::PopWin, CacheTime::Max)

namespace {

PvPManager& Duels() { return PvPManager::Ins(); }

std::string LeftOf(std::int64_t seconds) {
    return seconds ? Text("ArenaMain_01") + GetRemainFormatTime(seconds) : Text("ArenaTip_06");
}

std::int64_t SeasonLeft() {
    const auto* season = PvPManager::FindCurrentPvPSeasonCfg();
    return season ? Until(PvPManager::EndOf(*season))() : 0;
}

std::string NameOf(const PvPRankCfg& rank) {  // in its colour
    return fmt::format("[color={}]{}[/color]", rank.RankColor, Text(rank.NameKey));
}

// A season that has ended pays before the next one is shown.
eng::Task<> Enter() {
    const auto end = Duels().OnPvPViewOpen();
    UIManager::Ins().ShowWindow<PvPPresenter>();
    if (!end) co_return;
    const auto* season = TableManager::Ins().Find<PvPSeasonCfg>(end->Season);
    const auto& rank = PvPManager::FindRankCfgByTrophies(end->Trophies);
    co_await UIManager::Ins().ShowWindowAsync<RankSettlementPresenter>(
        RankSettlement{.Title = season ? Text(season->NameKey) : "",
                       .Label = Text("ArenaSettlement_07"),
                       .Icon = Common + rank.RankIcon,
                       .Name = NameOf(rank),
                       .Mail = Text("ArenaSettlement_08")});
    ShowRewardStruct gift;
    gift.RewardDic = RewardTools::RewardShowList2CommonItemDict(end->Rewards);
    SimTools::ShowReward(gift, "");
}

const Listed card{ChallengeCard{.View = ChallengeView::Pvp,
                                .Tries = [] { return TriesLeft(Duels().Data.Tries.Left()); },
                                .Clock = [] { return Countdown{.Left = SeasonLeft, .Words = LeftOf}; },
                                .Open = [] { eng::App::current().tasks.start(Enter()); }}};
const Listed way{CityEntry{.System = PlayerSystemUnlock::PVP, .Open = [] { EnterChallenge(ChallengeView::Pvp); }}};

// The best rank first.
void ShowSeasonRewards() {
    RankRewardTable table{.Title = Text("PVP_06"), .Text = Text("PVP_07"), .Label = Text("ArenaReward_06")};
    for (const auto& rank : TableManager::Ins().Rows<PvPRankCfg>())
        table.Rows.insert(table.Rows.begin(), {.Icon = Common + rank.RankIcon,
                                               .Gifts = RewardTools::GetAllRewardShowListByDrop(rank.SeasonReward),
                                               .IsOwn = rank.ID == Duels().GetRank().ID});
    UIManager::Ins().ShowWindow<RankRewardPresenter>(std::move(table));
}

}

void ShowDuelRank(eng::ui::Component& panel, int trophies) {
    const auto& rank = PvPManager::FindRankCfgByTrophies(trophies);
    panel.set({{"loader_icon_middle", Common + rank.RankIcon}, {"text_level_name", NameOf(rank)}});
}

void ShowDuelTrophies(eng::ui::Component& panel, int trophies, float seconds) {
    const auto& rank = PvPManager::FindRankCfgByTrophies(trophies);
    const int inRank = trophies - PvPManager::GetFirstTrophy(rank.ID), all = rank.StartNumb;  // 0: it has no end
    panel.set("progress_bar/text_trophy_num", all ? fmt::format("{}/{}", inRank, all) : std::to_string(inRank));
    panel.get<eng::ui::Progress>("progress_bar").to(all ? inRank * 100 / all : 0, seconds);
}

void PvPPresenter::OnCreated() {
    view->challenge->get("lab/icon").visible = false;  // tries cost nothing
    OnTap(*view->challenge, [this] { Challenge(); });
    OnTap(*view->rewards, ShowSeasonRewards);
    ShowRulesOnTap(*view->rules, Text("PVP_02"));
    view->baskets.Take = [this](int place, eng::Vec3) {
        int found = 0;
        for (const auto& rank : TableManager::Ins().Rows<PvPRankCfg>())
            if (rank.RankReward > 0 && found++ == place) Duels().ReceiveBox(rank);
        SoundManager::Ins().PlayEft(SoundNameDefine::OrderCompleted);
        Refresh();
    };
    newDay_ = eng::ins<eng::Events>().on(EventConfig::DailyChange, [this] {
        if (IsLoadDone()) Refresh();  // it brings new tries
    });
}

void PvPPresenter::OnOpened() {
    const auto* season = PvPManager::FindCloseAreanaSeasonCfg();
    view->panel->set("text_title", season ? Text(season->NameKey) : "");
    Countdown clock{.Left = Until(season ? PvPManager::EndOf(*season) : 0), .Words = LeftOf};
    if (season) clock.Over = [this] { Close(); };
    CountDown(view->panel->get("text_season_time"), std::move(clock));
    Refresh();
}

void PvPPresenter::Refresh() {
    const int trophies = Duels().Data.TrophyNum;
    ShowDuelRank(*view->panel, trophies);
    ShowDuelTrophies(*view->panel, trophies);
    BasketBar::Score score{.Now = trophies, .IsEven = true, .Box = "box03"};
    for (const auto& rank : TableManager::Ins().Rows<PvPRankCfg>())
        if (rank.RankReward > 0)
            score.Baskets.push_back({.At = PvPManager::GetFirstTrophy(rank.ID),
                                     .State = Duels().GetBoxState(rank),
                                     .Drop = rank.RankReward,
                                     .Badge = Common + rank.RankIcon,
                                     .Name = Text("PVP_05") + Text(rank.NameKey)});
    view->baskets.Show(score);

    const bool isOn = PvPManager::FindCurrentPvPSeasonCfg() != nullptr;
    view->challenge->grey = !isOn;
    view->challenge->touchable = isOn;
    view->challenge->set({{"title", Text(isOn ? "ArenaMain_05" : "Common_End")},
                          {"lab/title", isOn ? TriesLeft(Duels().Data.Tries.Left()) : ""}});
}

void PvPPresenter::Challenge() {
    if (!CheckFormation()) return Close();
    const auto bought = [this] {
        TASDK::Ins().Track(
            ta::PvPTimeBuy{.pvp_buy_num = Duels().Data.Tries.Bought(), .pvp_rank = Duels().GetRank().ID});
        Refresh();
    };
    if (!CheckTries(Duels().Data.Tries, Reason::PVPBuyChallengeTimes, bought, [this] { Close(); })) return;
    Duels().Begin();
    SoundManager::Ins().PlayEft(SoundNameDefine::BattleStartDrag);
    SceneManager::Ins().LoadScene<DAded::XScene>(DAded::CombatType::PVP);
}

}
