#pragma once

#include "engine/events.h"
#include "framework/Window.h"

namespace ZavUroz {

// Gold, diamonds and tickets at the top of a window, with the time until the next ticket. The layout has a
// Common/ResBar named "ResBar", and the window's view has this member; there is nothing else to do:
//
//   ResourcesBar money{this};
//
// What was won is counted up, once the player has closed the window that shows it.
class ResourcesBar : public ChildBase {
public:
    explicit ResourcesBar(BaseView* view);
    void Bind(eng::ui::Component& content) override;
    void ShowInsteadOfTickets(int item);               // what is spent in this window; 0: nothing
    std::optional<eng::Vec2> PlaceOf(int item) const;  // of its picture, in root units; none: it is not shown here

    // What is won now is still to be shown: while somebody holds this, no bar counts it, also in the windows below.
    [[nodiscard]] static eng::Defer Wait();

private:
    struct Box {
        int item;
        eng::ui::Component* node;
        int shown;  // the count that the player reads now
        eng::Tween counting;
    };
    void Refresh();
    void Show(Box&, int count);
    eng::Task<> CountUp();

    eng::ui::Component* bar_{};
    std::vector<Box> boxes_;
    std::vector<eng::Sub> subs_;
    eng::Scope counting_;
};

}
