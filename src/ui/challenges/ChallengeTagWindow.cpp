#include "ui/challenges/ChallengeTagWindow.h"

#include "data/TableManager.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/items/RewardTools.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/RedDot.h"
#include "meta/tables/DataManager.h"
#include "meta/tables/ModeTables.h"
#include "ui/city/MainTagWindow.h"
#include "ui/common/Cells.h"
#include "ui/common/CityEntry.h"
#include "ui/common/Text.h"

namespace ZavUroz {

WINDOW(ChallengeTag, "ChallengeTagWin", UILayer::BaseWin, CacheTime::Max, {.waitsForOpen = 1})

namespace {

struct Place {
    ChallengeView view;
    PlayerSystemUnlock system;
    const char* card;
    std::optional<GlobalConfig> preview;  // none: that of the team-up boss
};
constexpr Place places[]{
    {ChallengeView::FightDay, PlayerSystemUnlock::FightDay, "com_challenge", GlobalConfig::DailyFightReward},
    {ChallengeView::PastWars, PlayerSystemUnlock::FightPastChallenge, "com_pastwars", GlobalConfig::PastWarsReward},
    {ChallengeView::TeamUp, PlayerSystemUnlock::TeamUp, "com_teamUp", {}},
    {ChallengeView::Arena, PlayerSystemUnlock::Arena, "com_arena", GlobalConfig::ArenaReward},
    {ChallengeView::Pvp, PlayerSystemUnlock::PVP, "com_pvp", GlobalConfig::PVPReward},
};

const ChallengeCard* CardOf(ChallengeView view) {
    for (auto* card = Listed<ChallengeCard>::first; card; card = card->next)
        if (card->View == view) return card;
    return nullptr;
}

std::vector<RewardShow> PreviewOf(const Place& place) {
    std::vector<RewardShow> rewards;
    if (place.preview) {
        for (const Ints& row : DataManager::GlobalCfgs(*place.preview).IntRows())
            if (row.size() >= 2) rewards.push_back(RewardTools::GetRewardShowById(row[0], row[1]));
    } else if (const auto& bosses = TableManager::Ins().Rows<FightGroupCfg>(); !bosses.empty()) {
        for (int item : bosses[0].RewardShowTitle) rewards.push_back(RewardTools::GetRewardShowById(item));
    }
    return rewards;
}

std::string LockOf(const Place& place) {
    SystemUnlockStruct why;
    PlayerManager::Ins().CheckSystemUnlock(place.system, &why, true);
    return PlayerManager::Ins().SystemUnlockHud(why, false, false);
}

}

void ChallengeTagPresenter::OnCreated() {
    for (const Place& place : places) {
        auto& card = view->cards->get<eng::ui::Component>(place.card);
        for (const char* button : {"btn_enter", "btn_lock"})
            OnTap(card.get(button), [this, asked = place.view] { Enter(asked); });
        card.set("btn_lock/plate/text_lock", LockOf(place));
    }
    NameButton(view->cards->get("com_challenge/btn_enter"), "GetDailyBtnGuide", "OnDailyBtnClickGuide");
    NameButton(view->cards->get("com_pastwars/btn_enter"), "GetPastWarBtnGuide", "OnPastWarBtnClickGuide");
    const auto renew = [this] {
        if (IsLoadDone()) Refresh();
    };
    subs_.push_back(RedDots::Ins().Changed.on(renew));
    subs_.push_back(eng::ins<eng::Events>().on(EventConfig::DailyChange, renew));
}

void ChallengeTagPresenter::OnOpened() {
    for (const Place& place : places) {
        auto& card = view->cards->get<eng::ui::Component>(place.card);
        card.get<eng::ui::List>("reward_list").setItems(PreviewOf(place), FillGift);
    }
    Refresh();
}

void ChallengeTagPresenter::Refresh() {
    for (const Place& place : places) {
        auto& card = view->cards->get<eng::ui::Component>(place.card);
        const auto* known = CardOf(place.view);
        const BtnState state = known ? Badge(place.system) : BtnState::Lock;
        card.set("state", state);
        auto& hop = card.transition("hop");  // whoever has something for the player wants to be seen
        if (state != BtnState::ShowRedPonit)
            hop.stop();
        else if (!hop.playing())
            hop.play(-1);
        const bool hasClock = state != BtnState::Lock && known->Clock;
        card.get("clock").visible = hasClock;
        if (hasClock) CountDown(card.get("clock/text_time"), known->Clock());
        if (state != BtnState::Lock && known->Tries) card.set("text_challengeTimes", known->Tries());
    }
}

void ChallengeTagPresenter::Enter(ChallengeView asked) {
    const auto* place = std::ranges::find(places, asked, &Place::view);
    if (place == std::end(places)) return;
    SystemUnlockStruct why;
    const auto* card = CardOf(asked);
    if (PlayerManager::Ins().CheckSystemUnlock(place->system, &why, true) && card)
        card->Open();
    else
        PlayerManager::Ins().SystemUnlockHud(why, true, true);
}

std::string TriesLeft(int tries) { return Text("Common_LeftTime") + std::to_string(tries); }

void EnterChallenge(ChallengeView asked) {
    if (!GoTo(EMainBtnTag::Test)) return;
    if (auto* board = UIManager::Ins().GetWindow<ChallengeTagPresenter>()) board->Enter(asked);
}

bool CheckFormation() {
    if (!HeroRoleManager::Ins().CouldSomebodyMoveIn()) return true;
    SimTools::Refuse("Hero_20");
    if (auto* tabs = UIManager::Ins().GetWindow<MainTagPresenter>()) tabs->ShowHeroHandAnim();
    return false;
}

}
