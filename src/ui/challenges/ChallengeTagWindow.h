#pragma once

#include "framework/UIManager.h"
#include "ui/challenges/ChallengeCard.h"
#include "ui/common/ResourcesBar.h"

namespace ZavUroz {

class ChallengeTagView : public BaseView {
public:
    Child<eng::ui::Component> cards{this, "board/content"};
    ResourcesBar money{this};
};

// The board of challenges: a card for each way to fight beside the campaign, with what it pays, what is left of it
// today, and the way there.
class ChallengeTagPresenter : public BasePersenter<ChallengeTagView> {
public:
    void OnCreated() override;
    void OnOpened();
    void Enter(ChallengeView);

private:
    void Refresh();
    std::vector<eng::Sub> subs_;
};

}
