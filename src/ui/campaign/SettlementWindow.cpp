#include "ui/campaign/SettlementWindow.h"

#include "data/sdk/TASDK.h"
#include "framework/PathConfig.h"
#include "framework/WindowExample.h"
#include "meta/common/Displays.h"
#include "meta/common/GameConfig.h"
#include "meta/common/GameRules.h"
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
using DAded::BaseBattle, DAded::BattleManager;

WINDOW(Settlement, "X_SettlementWin", UILayer::PopWin, CacheTime::Once, {.standstill = true, .deafFor = 1.1f})

namespace {

constexpr int bonusPercent = 200;
constexpr int firstReward = 700, betweenRewards = 80;  // ms

const Listed sample{WindowExample{"Settlement", [] {
                                      DAded::XCommonTools::FightForExample();
                                      UIManager::Ins().ShowWindow<SettlementPresenter>();
                                  }}};

}

eng::Task<> SettlementPresenter::Settle(BaseBattle&) { return UIManager::Ins().ShowWindowAsync<SettlementPresenter>(); }

void SettlementPresenter::OnOpened() {
    OnTap(*view->exit, [this] {
        if (!Celebrate()) Close();
    });
    OnTap(*view->statistics, [] { UIManager::Ins().ShowWindow<DAded::StatisticsPresenter>(); });
    OnTap(*view->ad, [this] { return OnAdBtnClick(); });
    OnTap(*view->hero, [this] {
        if (!Celebrate()) GoHeroClick();
    });
    OnTap(*view->talent, [this] {
        if (!Celebrate()) GoTalentClick();
    });

    const auto* battle = BattleManager::Ins().Battle();
    if (!battle) return;
    const auto summary = battle->Summary();
    const bool isHome = battle->Rules.Afterwards == OpenSimState::Default;
    const bool isEmpty = battle->result.rewards.empty();
    view->content->set({{"state", summary.isWon},
                        {"empty", isEmpty},
                        {"stage/plate/text_level", summary.title},
                        {"stage/plate/text_layer", summary.count},
                        {"stage/title_layer_num", summary.line},
                        {"stage/rewards/text_none", isEmpty ? summary.instead : ""},
                        {"btn_exit/title", Text(isHome ? "Battle_To_City" : "Battle_Go_On")}});
    view->content->get("stage/plate/text_layer").visible = !summary.count.empty();
    ShowHeroes(*battle, summary.isWon);
    ShowRewards(*battle, summary.hasGoldBonus);
    if (!summary.isWon) {
        ShowPests(battle->result, summary.line);
        ShowAdvice();
    }
    if (battle->result.piggyBank.Full) tasks_.start(ShowPiggyView(battle->result.piggyBank));
    view->content->transition("open").play();
}

void SettlementPresenter::ShowHeroes(const BaseBattle& battle, bool isWon) {
    auto heroes = DAded::XCommonTools::GetStatisticsData(battle.result).heroes;
    const auto fill = [isWon](eng::ui::Component& cell, const DAded::BattleResult::Hero& hero) {
        cell.set({{"icon", DAded::XCommonTools::HeroFigure(hero.id, isWon ? "" : "h")},
                  {"plate/text_damage", CommonTools::FormatNum(hero.damage)}});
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

// Those who have bitten the wall down carry the harvest away.
void SettlementPresenter::ShowPests(const DAded::BattleResult& result, const std::string& line) {
    const auto biters = DAded::XCommonTools::Biters(result);
    if (biters.empty()) return;
    view->content->set("stage/title_layer_num",
                       DAded::XCommonTools::WorstBiter(result) + (line.empty() ? "" : "<br>" + line));
    const auto& thieves = view->content->get<eng::ui::Component>("stage/thieves").children();
    for (std::size_t i = 0; i < thieves.size(); i++)
        dynamic_cast<eng::ui::Component&>(*thieves[i])
            .set("icon", PathDF::XCommon + biters[i % biters.size()]->HeadIcon);
}

void SettlementPresenter::ShowRewards(const BaseBattle& battle, bool hasGoldBonus) {
    shown_ = RewardTools::CommonItemDict2RewardShowList(battle.result.rewards);
    RewardTools::RewardShowSortBySortId(shown_);
    news_.clear();
    for (const RewardShow& reward : shown_)
        if (CommonTools::GetFirstShowTypeById(reward.Id) != SeniorRewardShowType::None)
            news_.insert(news_.end(), reward.Type == RewardType::Hero ? std::size_t(reward.Number) : 1, reward.Id);
    const auto* gold = hasGoldBonus ? battle.result.rewards.find(ItemId::Gold) : nullptr;
    goldBonus_ = gold ? eng::toInt(double(*gold) * bonusPercent / 100) : 0;
    view->content->set("film", goldBonus_ > 0);
    view->ad->set("text_add", fmt::format("+{}%", bonusPercent));
    view->ad->get("ad").visible = DAded::CheckCombatAd();
    RefreshReward();
    PopIn(*view->rewards, {.FirstMs = firstReward, .BetweenMs = betweenRewards, .Sound = SoundNameDefine::RewardItem});
    view->tasks.start([](SettlementPresenter& self) -> eng::Task<> {
        co_await eng::delay(firstReward + betweenRewards * (int(self.shown_.size()) + 2), eng::Clock::Real);
        self.Celebrate();
    }(*this));
}

// Many of them are smaller, so that all are seen, and few are larger where the sheet is theirs alone.
void SettlementPresenter::RefreshReward() {
    constexpr float cell = 160, besideFilm = 630, alone = 940, large = 1.3f;
    view->content->settle();  // the sheet may just have changed
    auto& list = *view->rewards;
    const bool isWon = view->content->pages("state").page(), hasFilm = view->content->pages("film").page();
    const float room = hasFilm && !isWon ? besideFilm : alone;
    const float needed = std::max(cell, float(shown_.size()) * (cell + list.gap.x) - list.gap.x);
    list.scaleX = list.scaleY = std::min(room / needed, isWon && !hasFilm ? large : 1);
    const float width = room / list.scaleX;
    list.x -= (width - std::exchange(list.width, width)) / 2;  // the middle stays
    list.setItems(shown_, FillGift);
}

// Who joins, and what is great, is celebrated once, also when the player is in a hurry. False: all of that has been
bool SettlementPresenter::Celebrate() {
    const auto news = std::exchange(news_, {});
    if (const auto& reveal = Displays::Ins().Reveal)
        for (const int won : news) reveal(won, false);
    return !news.empty();
}

// ---- More gold ----

eng::Task<> SettlementPresenter::OnAdBtnClick() {
    TASDK::Ins().Track(ta::ButtonClick{.button_function = "ad_click_result_coin"});
    const int bonus = goldBonus_;
    const auto grant = [bonus] { SimDataManager::Ins().Add(ItemId::Gold, bonus, {Reason::FightEndAd}); };
    if (!bonus || !co_await DAded::XCommonTools::GetForAd(DAded::XCommonTools::EAdFor::Gold, "AD_WATCH_Common", grant))
        co_return;
    goldBonus_ = 0;
    view->content->set("film", false);
    SoundManager::Ins().PlayEft(SoundNameDefine::GetCoins);
    shown_.push_back(RewardTools::GetRewardShowById(ItemId::Gold, bonus));
    RefreshReward();
}

// Once the rewards are there, the diamonds of this battle fall into the piggy bank.
eng::Task<> SettlementPresenter::ShowPiggyView(PiggyBank::Share share) {
    constexpr int afterRewardsMs = 2000;
    constexpr float fillSeconds = 0.4f;
    const auto filled = [share](int diamonds) {
        return share.Full > share.Base ? (diamonds - share.Base) * 100. / (share.Full - share.Base) : 100;
    };
    co_await eng::delay(afterRewardsMs, eng::Clock::Real);
    auto& pig = *view->pig;
    pig.visible = true;
    auto& bar = pig.get<eng::ui::Progress>("bar_value");
    bar.value = filled(share.From);
    if (share.To > share.From) {
        pig.transition("drop").play();
        co_await pig.transition("drop").finished();
        bar.to(filled(share.To), fillSeconds);
        pig.set("text_num", fmt::format("+{}", share.To - share.From));
        pig.transition("addText").play();
    }
    pig.set("isFull", share.To >= share.Full);
}

// ---- Stronger next time ----

void SettlementPresenter::ShowAdvice() {
    const auto& guide = GuideManager::Ins();
    view->advice->visible = !guide.CheckSystemGuide() || guide.CheckGuideCombatComplete();
    view->talent->set("gray", !PlayerManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::Power));
}

void SettlementPresenter::GoHeroClick() {
    eng::ins<CommonConfig>().OpenSimState = OpenSimState::Hero;
    Close();
}

void SettlementPresenter::GoTalentClick() {
    SystemUnlockStruct why;
    if (!PlayerManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::Power, &why)) {
        PlayerManager::Ins().SystemUnlockHud(why, true, true);
        return;
    }
    eng::ins<CommonConfig>().OpenSimState = OpenSimState::TechWin;
    Close();
}

}
