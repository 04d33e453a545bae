#pragma once

#include "framework/UIManager.h"
#include "meta/tables/LevelTables.h"

namespace DAded {

class XPictorialBookView : public BaseView {
public:
    Child<eng::ui::Component> book{this, "ActMain"};
    Child<eng::ui::List> list{this, "ActMain/list"};
    Child<eng::ui::Button> left{this, "ActMain/btn_left"};
    Child<eng::ui::Button> right{this, "ActMain/btn_right"};
    Child<eng::ui::Node> newMark{this, "ActMain/isNew"};
    Child<eng::ui::Button> close{this, "ActMain/btn_close"};
};

// The monsters that the player has met in this level, with a mark at those he has not read about. The first time, it
// flies into its button when it is closed, so that he finds it again.
class XPictorialBookPresenter : public BasePersenter<XPictorialBookView> {
public:
    void OnCreated() override;
    void OnOpened() { OnOpened(0); }
    void OnOpened(int monster);  // this one is looked up; 0: the first new one
    void OnClosed() override;
    static std::vector<const XMonsterCfg*> Known();  // whom it shows now

private:
    void OnClickIndex(int);
    eng::Task<> FlyAway();

    std::vector<const XMonsterCfg*> rows_;
    std::vector<std::string> seen_;
    int index_{};
    bool isFirstTime_{};
};

}
