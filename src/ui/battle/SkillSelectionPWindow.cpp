#include "ui/battle/SkillSelectionPWindow.h"

#include "battle/scene/BattleCommands.h"
#include "framework/WindowExample.h"
#include "meta/settings/SoundManager.h"
#include "ui/battle/SkillSelectionWindow.h"
#include "ui/common/Moves.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace DAded {

WINDOW(XSkillSelectionP, "X_SkillSelectionPWin", UILayer::PopWin, CacheTime::Once, {.standstill = true})
EXAMPLE(XSkillSelectionP, Fought().cards.CalSelectableSkills(Fought(), SkillSelectionManager::Offer::TwoPlayers),
        eng::Answer<XSkillSelectionPPresenter::Choice>{}, 1)

namespace {
constexpr int wanted = 2, usualColumns = 3;
constexpr double beforeTaps = .6;  // seconds
}

eng::Task<XSkillSelectionPPresenter::Choice> XSkillSelectionPPresenter::ChooseCards(BaseBattle& battle, Offer offer) {
    const eng::Answer<Choice> answer;
    auto& windows = UIManager::Ins();
    if (auto* open = windows.GetWindow<XSkillSelectionPPresenter>(); open && open->IsLoadDone())
        open->view->tasks.start(open->AskAgain(std::move(offer), answer, battle.cards.owed));
    else
        windows.ShowWindow<XSkillSelectionPPresenter>(std::move(offer), answer, battle.cards.owed);
    co_return co_await answer.get();
}

void XSkillSelectionPPresenter::OnOpened(Offer offer, eng::Answer<Choice> answer, int owed) {
    view->content->transition("open").play();
    picks_ = owed;
    Ask(std::move(offer), std::move(answer), owed);
}

eng::Task<> XSkillSelectionPPresenter::AskAgain(Offer offer, eng::Answer<Choice> answer, int owed) {
    co_await SlideOut(*view->cards);
    Ask(std::move(offer), std::move(answer), owed);
}

void XSkillSelectionPPresenter::Ask(Offer offer, eng::Answer<Choice> answer, int owed) {
    offer_ = std::move(offer);
    answer_ = std::move(answer);
    marked_.clear();
    shownAt_ = eng::ins<eng::Time>().realNow;
    view->cards->setItems(offer_, [this](eng::ui::Component& card, const SelectableSkill& each, int place) {
        FillCard(card, each);
        OnTap(card, [this, place] { OnSkillClick(place); });
    });
    // In two lines; more cards than usual stand closer together.
    view->cards->columns = std::max(usualColumns, int(offer_.size() + 1) / 2);
    view->cards->scaleX = view->cards->scaleY = float(usualColumns) / float(view->cards->columns);
    SlideIn(*view->cards);
    SoundManager::Ins().PlayEft(SoundNameDefine::TurnAnim);
    view->times->setCount(picks_,
                          [now = picks_ - owed](eng::ui::Component& mark, int place) { mark.set("c1", place <= now); });
    view->times->visible = picks_ > 1;
    ShowChosen();
}

void XSkillSelectionPPresenter::ShowChosen() {
    view->chosen->text = fmt::format("{} :[color=#33ff00]{}[/color]/{}", Text("Fight_Group_11"), marked_.size(),
                                     std::min(wanted, int(offer_.size())));
    for (int i = 0; i < view->cards->itemCount(); i++)
        view->cards->item(i)->set("select", std::ranges::count(marked_, i) > 0);
}

void XSkillSelectionPPresenter::OnSkillClick(int place) {
    if (!answer_ || eng::ins<eng::Time>().realNow - shownAt_ < beforeTaps) return;
    if (std::erase(marked_, place) == 0) marked_.push_back(place);
    ShowChosen();
    if (std::ssize(marked_) < std::min(wanted, int(offer_.size()))) return;
    SoundManager::Ins().PlayEft(SoundNameDefine::TurnSelect);
    Choice cards;
    for (int marked : marked_) cards.push_back(offer_[std::size_t(marked)].card->ID);
    std::exchange(answer_, std::nullopt)->give(std::move(cards));
}

void XSkillSelectionPPresenter::OnUpdate(float) {
    const auto* battle = BattleManager::Ins().Battle();
    if (IsLoadDone() && (!battle || battle->IsFinished() || (!answer_ && !battle->cards.owed))) Close();
}

}
