#include "ui/activities/ActiveTagWindow.h"

#include "framework/PathConfig.h"
#include "meta/player/RedDot.h"
#include "ui/activities/ActivityWindow.h"
#include "ui/common/Text.h"

namespace ZavUroz {

WINDOW(ActiveTag, "ActiveTag_GroupWin", UILayer::ActiveTag, CacheTime::Once)

static const ActivityShow* Group() {
    const auto& events = OperationActivityManager::Ins();
    return events.FindShow(events.ClickGroupId);
}

std::string ActiveTagPresenter::Package() const {
    const auto* group = Group();
    return group ? group->GroupUI + "Win" : BasePersenter::Package();
}

void ActiveTagPresenter::OnCreated() {
    changed_ = RedDots::Ins().Changed.on([this] { ShowRedDots(); });
    view->tabs.Again = [this] { EnterActivity(events_[std::size_t(view->tabs.Chosen())]); };  // he may have closed it
}

void ActiveTagPresenter::OnOpened() {
    events_.clear();
    std::vector<std::string> titles;
    const auto& events = OperationActivityManager::Ins();
    if (const auto* group = Group())
        for (const auto type : group->ActivityTypes)
            if (HasWindow(type) && events.GetSecondsLeft(type)) {
                events_.push_back(type);
                titles.push_back(Text(events.GetRound(type)->ActiveName));
            }
    if (events_.empty()) return Close();
    view->tabs.Show(titles, [this](int tab) { EnterActivity(events_[std::size_t(tab)]); });
    for (int i = 0; i < std::ssize(events_); i++)
        view->tabs.SetIcon(i, PathDF::Common + events.GetRound(events_[std::size_t(i)])->ActiveIcon);
    ShowRedDots();
}

// Only what stands between the tabs: one of its tasks may have led to another event.
void ActiveTagPresenter::OnClosed() {
    for (const auto type : events_) CloseActivity(type);
}

void ActiveTagPresenter::ShowRedDots() {
    for (int i = 0; i < std::ssize(events_); i++) {
        const auto state = OperationActivityManager::Ins().GetBtnState(events_[std::size_t(i)]);
        view->tabs.SetRedDot(i, state == BtnState::ShowRedPonit);
    }
}

}
