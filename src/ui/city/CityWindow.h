#pragma once

#include "framework/UIManager.h"
#include "meta/activities/Define.h"
#include "meta/player/Define.h"
#include "ui/common/CityEntry.h"
#include "ui/common/ResourcesBar.h"
#include "ui/tasks/TaskMainWindow.h"

namespace ZavUroz {

class CityView : public BaseView {
public:
    ResourcesBar money{this};
    MainTaskBar task{this};
    Child<eng::ui::List> left{this, "list_left_btn_system"};
    Child<eng::ui::List> right{this, "list_right_btn_system"};
    Child<eng::ui::List> rightTop{this, "list_rightTop_btn_system"};
    Child<eng::ui::List> up{this, "list_up_btn_system"};
    Child<eng::ui::Component> avatar{this, "com_avator"};
    Child<eng::ui::Button> adventure{this, "AdventureCom"};
    Child<eng::ui::Component> sky{this, "sky"};
};

// A button over the garden, as it shows just now.
struct CityButton {
    std::string Name;  // PlayerSystemUnlock; of events ActiveBtn_ and their group
    std::string Icon, Title;
    BtnState State{};
    std::function<std::int64_t()> SecondsLeft;  // counts down under it; it goes at 0
    bool IsTimed{};
    bool IsLively{};
    std::function<void()> Open;
};

// What lies over the garden: who the player is, what he owns, and the ways into all parts of the game (CityEntry) and
// into the events that run.
class CityPresenter : public BasePersenter<CityView> {
public:
    void OnCreated() override;
    void OnOpened();

    void RefreshAllBtn();
    eng::ui::Component* GetBtnByName(std::string_view);        // null: it does not show
    std::optional<eng::Vec2> PlaceOf(int item);                // where it is counted, in root units
    eng::Task<> FlyLight(eng::Vec2 from, PlayerSystemUnlock);  // to a button that is new; touches wait for it

private:
    struct Column {
        ActivePosition side;
        eng::ui::List* list;
        std::vector<std::string> shown;  // names
    };
    void RefreshList(Column&);
    void SetPlayerInfo();
    void RefreshLevel();

    std::vector<Column> columns_;
    std::vector<eng::Sub> subs_;
};

}
