#pragma once

#include "engine/events.h"
#include "framework/Window.h"

namespace ZavUroz {

// Gold, diamonds and tickets at the top of a window, with the time until the next ticket. The layout has a
// Common/ResBar named "ResBar", and the window's view has this member; there is nothing else to do:
//
//   ResourcesBar money{this};
class ResourcesBar : public Tessel::ChildBase {
public:
    explicit ResourcesBar(Tessel::BaseView* view);
    void Bind(eng::ui::Component& content) override;
    eng::Vec2 IconPlace(int item) const;  // where what was won flies to, in root units

private:
    void Refresh();
    eng::Task<> ShowClock();

    eng::ui::Component* bar_{};
    std::vector<eng::Sub> subs_;
    eng::Scope clock_;
};

}
