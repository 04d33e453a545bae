#include "ui/campaign/SettlementWindow.h"

#include "data/sdk/TASDK.h"
#include "data/TableManager.h"
#include "meta/common/GameConfig.h"
#include "meta/common/Numbers.h"
#include "meta/guide/GuideManager.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/SoundManager.h"
#include "ui/battle/StatisticsWindow.h"
#include "ui/battle/XCommonTools.h"
#include "ui/common/Cells.h"
#include "ui/common/Moves.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace ZavUroz {
using DAded::BaseBattle, DAded::BattleManager, DAded::CombatType, DAded::EBattleState, Tessel::SDK::Analytics::TASDK;

WINDOW(Settlement, "X_SettlementWin", Tessel::UILayer::PopWin, Tessel::CacheTime::Once, {.standstill = true})

namespace {

constexpr int bonusPercent = 200;
constexpr int betweenRewards = 80;  // ms

std::string LevelTitle(const BaseBattle& battle) {
    const auto* level = battle.BattleData.BattleType == CombatType::Main
                            ? Tessel::TableManager::Ins().Find<XLevelCfg>(battle.BattleData.BattleId)
                            : nullptr;
    return level ? Text(level->Title) : "";
}

// The share of players who came less far. Nobody is told that he is the last.
std::string BeyondText(const BaseBattle& battle) {
    constexpr float spread = .02f, least = .01f;
    const float reached =
        float(battle.waves.CurrentWaveIndex) / float(std::max<std::size_t>(battle.waves.All.size(), 1));
    return fmt::format("{:.2f}", std::max((reached - eng::ins<eng::LookRandom>().real(0, spread)) * 100, least));
}

}

eng::Task<> SettlementPresenter::Settle(BaseBattle&) {
    return Tessel::UIManager::Ins().ShowWindowAsync<SettlementPresenter>();
}

void SettlementPresenter::OnOpened() {
    OnTap(*view->exit, [this] { Close(); });
    OnTap(*view->statistics, [] { Tessel::UIManager::Ins().ShowWindow<DAded::StatisticsPresenter>(); });
    OnTap(*view->ad, [this] { return OnAdBtnClick(); });
    OnTap(*view->hero, [this] { GoHeroClick(); });
    OnTap(*view->talent, [this] { GoTalentClick(); });

    const auto* battle = BattleManager::Ins().Battle();
    if (!battle) return;
    const bool isWon = battle->BattleState == EBattleState::Win;
    view->content->set("state", isWon);
    view->content->set(
        {{"stage/plate/text_level", LevelTitle(*battle)},
         {"stage/plate/text_layer", fmt::format("{}/{}", battle->result.WinWaveCount, battle->waves.All.size())}});
    if (battle->BattleData.BattleType == CombatType::Main)
        view->content->set("stage/title_layer_num",
                           eng::fill(Text("X_FINISHWIN_09"), "[color=#FFFF66]" + BeyondText(*battle) + "%[/color]"));
    ShowHeroes(*battle, isWon);
    ShowRewards(*battle);
    if (!isWon) ShowAdvice();
    view->content->transition("open").play();
}

void SettlementPresenter::ShowHeroes(const BaseBattle& battle, bool isWon) {
    auto heroes = DAded::XCommonTools::GetStatisticsData(battle.result).heroes;
    const auto fill = [isWon](eng::ui::Component& cell, const DAded::BattleResult::Hero& hero) {
        cell.set({{"icon", DAded::XCommonTools::HeroFigure(hero.id, isWon ? "" : "h")},
                  {"plate/text_damage", MainGame::CommonTools::FormatNum(hero.damage)}});
    };
    constexpr std::size_t steps = 3, tired = 4;
    if (!isWon) {
        heroes.resize(std::min(heroes.size(), tired));
        return view->content->get<eng::ui::List>("stage/list_tired").setItems(heroes, fill);
    }
    for (std::size_t place = 0; place < steps; place++) {
        auto& step = view->content->get<eng::ui::Component>(fmt::format("stage/step{}", place));
        step.visible = place < heroes.size();
        if (!step.visible) continue;
        fill(step, heroes[place]);
        step.set("number", place + 1);
    }
}

void SettlementPresenter::ShowRewards(const BaseBattle& battle) {
    shown_ = RewardTools::CommonItemDict2RewardShowList(battle.result.rewards);
    RewardTools::RewardShowSortBySortId(shown_);
    const auto* gold = battle.result.rewards.find(ItemId::Gold);
    goldBonus_ = gold ? eng::toInt(double(*gold) * bonusPercent / 100) : 0;
    view->ad->visible = goldBonus_ > 0;
    view->ad->set("title", fmt::format("+{}", MainGame::CommonTools::FormatNum(goldBonus_)));
    view->ad->get("ad").visible = DAded::CheckCombatAd();
    RefreshReward();
    PopIn(*view->rewards, {.FirstMs = 700, .BetweenMs = betweenRewards, .Sound = SoundNameDefine::RewardItem});
}

void SettlementPresenter::RefreshReward() { view->rewards->setItems(shown_, FillGift); }

// ---- More gold ----

eng::Task<> SettlementPresenter::OnAdBtnClick() {
    TASDK::Ins().Track(ta::ButtonClick{.button_function = "ad_click_result_coin"});
    const int bonus = goldBonus_;
    const auto grant = [bonus] { SimDataManager::Ins().Add(ItemId::Gold, bonus, {"FightEndAd"}); };
    if (!bonus || !co_await DAded::XCommonTools::GetForAd(DAded::XCommonTools::EAdFor::Gold, "AD_WATCH_Common", grant))
        co_return;
    goldBonus_ = 0;
    view->ad->visible = false;
    MainGame::SoundManager::Ins().PlayEft(SoundNameDefine::GetCoins);
    shown_.push_back(RewardTools::GetRewardShowById(ItemId::Gold, bonus));
    RefreshReward();
}

// ---- Stronger next time ----

void SettlementPresenter::ShowAdvice() {
    const auto& guide = MainGame::GuideManager::Ins();
    view->advice->visible = !guide.CheckSystemGuide() || guide.CheckGuideCombatComplete();
    view->talent->set("gray", !MainGame::PlayerManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::Power));
}

void SettlementPresenter::GoHeroClick() {
    eng::ins<CommonConfig>().OpenSimState = OpenSimState::Hero;
    Close();
}

void SettlementPresenter::GoTalentClick() {
    SystemUnlockStruct why;
    if (!MainGame::PlayerManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::Power, &why)) {
        MainGame::PlayerManager::Ins().SystemUnlockHud(why, true, true);
        return;
    }
    eng::ins<CommonConfig>().OpenSimState = OpenSimState::TechWin;
    Close();
}

}
