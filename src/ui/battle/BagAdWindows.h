#pragma once

#include "battle/scene/BaseBattle.h"
#include "framework/UIManager.h"
#include "ui/battle/XCommonTools.h"

namespace DAded {
using XCommonTools::EAdFor;

class BagAdRefreshView : public BaseView {
public:
    Child<eng::ui::Component> action{this, "ActMain"}, banner{this, "Banner"};
    Child<eng::ui::Button> close{this, "ActMain/btn_close"}, submit{this, "ActMain/btn_submit"},
        card{this, "Banner/btn_ad"};
};

// Asks whether a film is worth new offers, all of them paid for.
class BagAdRefreshPresenter : public BasePersenter<BagAdRefreshView> {
public:
    void OnOpened(BaseBattle*, std::shared_ptr<bool> isWanted);
};

class BagAdPopView : public BaseView {
public:
    Child<eng::ui::Component> shape{this, "ActMain/icon_award"};
    Child<eng::ui::Button> close{this, "ActMain/btn_close"}, submit{this, "ActMain/btn_submit"};
};

// Offers new cells of some shape for a film.
class BagAdPopPresenter : public BasePersenter<BagAdPopView> {
public:
    void OnOpened(BaseBattle*, int itemSize, std::function<void(bool isTaken)> answer);
};

// A reward for a film, as long as the battle lasts. Until films are offered at all it costs none. Without a text the
// player has said yes already.
eng::Task<bool> WatchInBattle(const BaseBattle&, EAdFor, std::string textKey, std::function<void()> grant);

}
