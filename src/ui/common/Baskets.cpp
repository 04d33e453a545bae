#include "ui/common/Baskets.h"

#include "framework/PathConfig.h"
#include "meta/common/Numbers.h"
#include "meta/common/SimTools.h"
#include "meta/items/RewardTools.h"
#include "ui/common/Bubble.h"

namespace ZavUroz {
using TaskDefine::TaskBoxState;

namespace {

constexpr float knobWidth = 64;

}

void FillBasket(eng::ui::Component& basket, TaskBoxState state, float part) {
    const char* picture = state == TaskBoxState::Opened      ? "box05_open"
                          : state == TaskBoxState::Available ? "box05_on"
                                                             : "box05_close";
    basket.set({{"state", state}, {"n0/icon", Tessel::PathDF::Common + std::string(picture)}});
    basket.x = basket.parent()->width * part - (knobWidth + basket.width) / 2;
    auto& shake = basket.transition("n0/shake");
    state == TaskBoxState::Available ? shake.play(-1) : shake.stop();
}

void FillKnob(eng::ui::Component& knob, int number, bool isReached, float part) {
    knob.set({{"title", number}, {"reached", isReached}});
    knob.x = knob.parent()->width * part - knobWidth;
}

void ShowGifts(eng::ui::Window& window, eng::ui::Component& bubble, eng::ui::Node& basket, int drop, bool isTaken) {
    constexpr float cell = 130, sides = 20;
    const auto gifts = RewardTools::GetAllRewardShowListByDrop(drop);
    bubble.width = cell * float(gifts.size()) + sides;
    bubble.get<eng::ui::List>("list_box_reward")
        .setItems(gifts, [isTaken](eng::ui::Component& item, const RewardShow& gift) {
            item.set({{"loader_icon", gift.Icon},
                      {"loader_quality", SimTools::GetFloorQualityBgIcon(gift.Quality)},
                      {"text_num", MainGame::CommonTools::FormatNum(gift.Number)}});
            item.get("n3").visible = isTaken;
        });
    PlaceBubble(bubble, basket.toRoot({basket.width / 2, 0}));
    ShowUntilPress(window, bubble);
}

}
