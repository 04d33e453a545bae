#pragma once

#include "framework/Window.h"

namespace ZavUroz {

class ChapterAchievementView : public BaseView {
public:
    Child<eng::ui::Component> panel{this, "com_act"};
    Child<eng::ui::List> rewards{this, "com_act/reward_list"};
    Child<eng::ui::Button> buy{this, "com_act/btn_buy"};
};

// One pack for whoever has come so far. The shop has the same ones.
class ChapterAchievementPresenter : public BasePersenter<ChapterAchievementView> {
public:
    void OnOpened(int pack);
};

}
