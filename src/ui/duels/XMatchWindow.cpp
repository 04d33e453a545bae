#include "ui/duels/XMatchWindow.h"

#include "framework/WindowExample.h"
#include "meta/settings/SoundManager.h"
#include "ui/battle/XCommonTools.h"
#include "ui/common/Cells.h"

#include <fmt/format.h>

namespace DAded {

WINDOW(XMatch, "X_MatchWin", UILayer::PopWin, CacheTime::Once, {.standstill = true})
EXAMPLE(XMatch, std::vector<Duelist>{{502003, 4}, {505003, 3}, {501002, 3}, {506002, 2}, {507001, 1}},
        OpponentData{.Username = "Rose"})

namespace {

// Each hero once, the strongest first.
void ShowTeam(eng::ui::Component& team, std::vector<Duelist> heroes) {
    constexpr std::size_t shown = 5;
    std::ranges::stable_sort(heroes, std::greater{}, &Duelist::Star);
    std::vector<int> known;
    for (const Duelist& each : heroes)
        if (!std::ranges::count(known, each.Hero)) known.push_back(each.Hero);
    for (std::size_t i = 0; i < shown; i++) {
        auto& picture = team.get(fmt::format("hero{}", i));
        picture.visible = i < known.size();
        if (i < known.size()) team.set(fmt::format("hero{}", i), XCommonTools::HeroFigure(known[i], "f"));
    }
}

void ShowSide(eng::ui::Component& plate, const OpponentData& who) {
    FillPortrait(plate.get<eng::ui::Component>("avatar"), who.Icon, who.Frame);
    plate.set({{"text_name", who.Username}, {"score/text_trophy", who.WinCount}, {"score/text_hp", who.Lives}});
}

}

// The round begins behind the window, which holds its time.
eng::Task<> XMatchPresenter::Meet(PVPBattle& battle) {
    std::vector<Duelist> own;
    for (const Fighter* hero : battle.fighters.All(Group::Heroes))
        if (hero->isActive) own.push_back({hero->role->Hero->ID, hero->role->Item.Star});
    UIManager::Ins().ShowWindow<XMatchPresenter>(std::move(own), battle.Myself);
    co_await eng::until([&battle] { return battle.IsRivalThere() || !UIManager::Ins().GetWindow<XMatchPresenter>(); });
}

void XMatchPresenter::OnOpened(std::vector<Duelist> own, OpponentData myself) {
    ShowTeam(view->content->get<eng::ui::Component>("team"), std::move(own));
    ShowSide(view->content->get<eng::ui::Component>("com_info_self"), myself);
    if (auto* battle = dynamic_cast<PVPBattle*>(BattleManager::Ins().Battle())) view->tasks.start(Search(*battle));
}

eng::Task<> XMatchPresenter::Search(PVPBattle& battle) {
    constexpr int second = 1000, longest = 5, versus = 2600;  // ms
    const int seconds = eng::ins<eng::LookRandom>().number(1, longest + 1);
    for (int passed = 0; passed < seconds;) {
        co_await eng::delay(second, eng::Clock::Real);
        view->seconds->text = std::to_string(++passed);
    }
    co_await battle.GetOpponentData();
    view->content->set("match", 1);
    view->content->transition("found").play();
    SoundManager::Ins().PlayEft(SoundNameDefine::BattleStartDrag);
    co_await eng::delay(second, eng::Clock::Real);

    ShowRival(battle);
    view->content->set("match", 2);
    view->content->transition("versus").play();
    co_await eng::delay(versus / 2, eng::Clock::Real);
    for (const char* team : {"team", "rivals"})  // they greet each other
        view->content->get<eng::ui::Component>(team).transition("hats").play();
    co_await eng::delay(versus / 2, eng::Clock::Real);
    Close();
}

void XMatchPresenter::ShowRival(const PVPBattle& battle) {
    if (!battle.Rival.Garden) return;  // a tester has ended the round already
    std::vector<Duelist> rivals;
    for (const Opponent& entry : battle.Rival.Garden->_opponents)
        if (entry.Type.value == EntityType::HERO) rivals.push_back({entry.HeroID, entry.Quality});
    ShowTeam(view->content->get<eng::ui::Component>("rivals"), std::move(rivals));
    ShowSide(view->content->get<eng::ui::Component>("com_info_opponent"), battle.Rival);
}

}
