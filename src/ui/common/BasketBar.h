#pragma once

#include "framework/Window.h"
#include "meta/activities/Presents.h"

namespace ZavUroz {

// A bar that fills up, with baskets of rewards where they can be had. A tap on a full one takes it; any other shows
// what is in it. The layout has a Common/BasketBar.
//
//   BasketBar baskets{this, "ActMain/baskets"};
//   view->baskets.Take = [this](int place, eng::Vec3 from) { … };
//   view->baskets.Show({.Now = points, .Most = 100, .Baskets = {{20, TaskBoxState::Available, drop}, …}});
class BasketBar : public ChildBase {
public:
    struct Basket {
        int At{};  // the score that it asks for
        TaskDefine::TaskBoxState State{};
        int Drop{};             // what is in it
        std::string Picture{};  // of that, in place of a basket
        int Count{};            // and how many of it
        std::string Badge{};    // stands on its knob in place of the score
        std::string Name{};     // and stands below it
        bool Waits{};           // full, but those before it come first: a tap shows what is in it
    };
    struct Score {
        int Now{}, Most{1};
        int From{};                // where the bar begins, with the first basket
        float Part{};              // of the way from there to the next point
        std::vector<int> Knobs{};  // scores that the bar names; without them those of the baskets
        std::vector<Basket> Baskets{};
        bool IsEven{};             // they stand equally far apart, whatever they ask for
        std::string Box{"box05"};  // what a basket looks like: box05_close, box05_on, box05_open
        std::string LastBox{};     // the same of the last one, which shines; empty: it looks like all others
        bool IsOpen{};             // no basket: what is in it stands there itself
    };

    BasketBar(BaseView* view, const char* path) : ChildBase(view, path), view_(*view) {}
    void Bind(eng::ui::Component& content) override;
    void Show(const Score&, bool isGrowing = false);
    void Show(const Presents&, float part = 0);
    static float ShareOf(const Score&, int at);           // how much of the bar that score fills
    std::function<void(int place, eng::Vec3 from)> Take;  // from: the middle of the basket

private:
    void ShowKnobs(const Score&);
    void ShowBaskets(const Score&);
    void Open(int place, const Basket&);
    void ShowGifts(const Basket&, eng::ui::Node& place);

    BaseView& view_;
    eng::ui::Component *bar_{}, *gifts_{};
};

}
