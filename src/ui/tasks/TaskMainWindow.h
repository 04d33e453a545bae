#pragma once

#include "ui/tasks/TaskRows.h"

namespace ZavUroz {

class TaskMainView : public BaseView {
public:
    Child<eng::ui::Component> panel{this, "ActMain"};
    TaskRows tasks{this, "ActMain/list_task"};
    Child<eng::ui::List> rewards{this, "ActMain/list_chapterReward"};
    Child<eng::ui::Button> chapter{this, "ActMain/btn_chapter"};
};

// The chapter of tasks that the player is in, and what he gets once all of them are claimed.
class TaskMainPresenter : public BasePersenter<TaskMainView> {
public:
    void OnCreated() override;
    void OnOpened();

private:
    void RefreshChapter();
    void ClickChapterComplete();
};

// The next task of the chapter, in the city: a tap claims it or leads to where it is done. The layout has a component
// "Com_MainTask".
class MainTaskBar : public ChildBase {
public:
    explicit MainTaskBar(BaseView* view) : ChildBase(view, "Com_MainTask") {}
    void Bind(eng::ui::Component& content) override;

private:
    void Refresh();
    void Tap(const TaskItem&);

    eng::ui::Component* bar_{};
    eng::Sub changed_;
};

}
