#pragma once

#include "framework/Window.h"
#include "meta/common/Records.h"
#include "meta/player/Define.h"
#include "ui/common/TabBar.h"

namespace ZavUroz {

// Something that is sold for a while, in one box or in several to choose from.
struct OfferShow {
    struct Box {
        std::string Line{};  // what it is
        std::vector<RewardShow> Rewards{};
        std::string Money{};     // "$1.99"; empty: it costs an item
        IdAndCount Price{};      // that item
        std::string OldPrice{};  // before
    };
    std::string Title{}, Line{}, Picture{}, Worth{};
    std::vector<Box> Boxes{};
    std::function<std::int64_t()> Left{};              // seconds
    std::function<std::string(std::int64_t)> Words{};  // for them, as for any countdown
    std::function<eng::Task<bool>(int box)> Buy{};     // yes: it is his, and the window closes
    std::optional<PlayerSystemUnlock> Button{};        // in the city, where he finds it again
    std::function<bool()> IsGone{};                    // also bought with a payment that took long: the window closes
};

class OfferView : public BaseView {
public:
    Child<eng::ui::Component> body{this, "action"};
    Child<eng::ui::List> contents{this, "action/shelf/list_box"};  // of each box
    Child<eng::ui::Component> buy{this, "action/btn_buy"};
    TabBar boxes{this, "action/boxes"};
};

class OfferPresenter : public BasePersenter<OfferView> {
public:
    void OnOpened(OfferShow);

private:
    void ShowBox(const OfferShow&, int box);
};

}
