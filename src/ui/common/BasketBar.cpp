#include "ui/common/BasketBar.h"

#include "framework/PathConfig.h"
#include "meta/common/Numbers.h"
#include "meta/common/SimTools.h"
#include "meta/items/RewardTools.h"
#include "ui/common/Bubble.h"
#include "ui/common/Cells.h"
#include "ui/common/PopUpWindow.h"

#include <cmath>

namespace ZavUroz {
using TaskDefine::TaskBoxState;

namespace {

constexpr float knobWidth = 64;

std::string PictureOf(const std::string& box, TaskBoxState state) {
    const char* look = state == TaskBoxState::Opened ? "_open" : state == TaskBoxState::Available ? "_on" : "_close";
    return PathDF::Common + box + look;
}

// Even ones stand in the middle of their share of the bar, but a great last one closes it.
bool IsCentred(const BasketBar::Score& score) { return score.IsEven && score.LastBox.empty(); }

}

float BasketBar::ShareOf(const Score& score, int at) {
    if (!score.IsEven) return float(std::max(at - score.From, 0)) / float(std::max(score.Most - score.From, 1));
    const float step = 1 / float(std::max<std::size_t>(score.Baskets.size(), 1));
    float share = 0, before = 0, next = IsCentred(score) ? step / 2 : step;
    for (const auto& basket : score.Baskets) {
        const float here = float(basket.At);
        if (float(at) <= here) return share + (next - share) * (float(at) - before) / std::max(here - before, 1.f);
        before = here;
        share = std::exchange(next, next + step);
    }
    return 1;
}

void BasketBar::Bind(eng::ui::Component& content) {
    bar_ = &content.get<eng::ui::Component>(Path);
    gifts_ = eng::ins<eng::ui::Ui>().create("ui://Common/Gifts");  // over everything in the window
    content.add(*gifts_);
    gifts_->visible = false;
}

// The last one stands at the end of the bar, and the first at its beginning if it begins there.
static float PlaceOf(int at, const BasketBar::Score& score, float width) {
    const float share = BasketBar::ShareOf(score, at), aside = IsCentred(score) ? 0 : knobWidth / 2;
    return width * share - aside * (score.From ? 2 * share - 1 : 1);
}

void BasketBar::Show(const Score& score, bool isGrowing) {
    constexpr float growSeconds = 0.5f;
    auto& bar = bar_->get<eng::ui::Progress>("bar");
    const float share = std::lerp(ShareOf(score, score.Now), ShareOf(score, score.Now + 1), score.Part);
    const double filled = std::min(double(share) * 100, 100.);
    isGrowing ? void(bar.to(filled, growSeconds).ease(eng::Ease::QuadIn)) : bar.display(filled);
    ShowKnobs(score);
    ShowBaskets(score);
}

void BasketBar::ShowKnobs(const Score& score) {
    struct Knob {
        int at{};
        std::string badge{}, name{};
    };
    std::vector<Knob> knobs;
    for (const int at : score.Knobs) knobs.push_back({at});
    if (knobs.empty())
        for (const auto& basket : score.Baskets) knobs.push_back({basket.At, basket.Badge, basket.Name});
    const auto fill = [score, width = bar_->width](eng::ui::Component& cell, const Knob& knob) {
        cell.set({{"title", knob.badge.empty() ? std::to_string(knob.at) : ""},
                  {"badge", knob.badge},
                  {"name", knob.name},
                  {"reached", score.Now >= knob.at}});
        cell.x = PlaceOf(knob.at, score, width) - knobWidth / 2;
    };
    bar_->get<eng::ui::List>("knobs").setItems(std::move(knobs), fill);
}

void BasketBar::ShowBaskets(const Score& score) {
    const auto next = std::ranges::find(score.Baskets, TaskBoxState::Deficiency, &Basket::State);
    const int nextPlace = int(next - score.Baskets.begin()), count = int(score.Baskets.size());
    const float width = bar_->width, room = score.IsEven ? width / float(std::max(count, 1)) : width;  // for each
    const auto fill = [=, this](eng::ui::Component& cell, const Basket& basket, int place) {
        enum Shown { Closed, Picture, Gift };
        const bool isGreatest = !score.LastBox.empty() && place == count - 1;
        const auto gifts =
            score.IsOpen ? RewardTools::GetAllRewardShowListByDrop(basket.Drop) : std::vector<RewardShow>();
        cell.set({{"state", basket.State},
                  {"next", place == nextPlace},
                  {"last", isGreatest},
                  {"shown", !gifts.empty()            ? Gift
                            : !basket.Picture.empty() ? Picture
                                                      : Closed},
                  {"n0/icon", basket.Picture.empty() ? PictureOf(isGreatest ? score.LastBox : score.Box, basket.State)
                                                     : basket.Picture},
                  {"n0/title", basket.Count > 1 ? CommonTools::FormatNum(basket.Count) : ""}});
        if (!gifts.empty())
            cell.set({{"n0/icon", gifts[0].Icon},
                      {"n0/ground", SimTools::GetFloorQualityBgIcon(gifts[0].Quality)},
                      {"n0/title", CommonTools::FormatNum(gifts[0].Number)}});
        cell.x = PlaceOf(basket.At, score, width) - cell.width / 2;
        cell.scaleX = cell.scaleY = std::min(1.f, room / cell.width);
        if (basket.State == TaskBoxState::Available) cell.transition("n0/shake").play(-1);
        cell.get("n0").click.set([this, place, basket] { Open(place, basket); });
    };
    bar_->get<eng::ui::List>("boxes").setItems(score.Baskets, fill);
}

void BasketBar::Show(const Presents& presents, float part) {
    Score score{.Now = presents.Reached, .Part = part, .IsEven = true, .IsOpen = true};
    for (int place = 0; place < std::ssize(presents.Rows); place++) {
        const auto& present = presents.Rows[std::size_t(place)];
        score.Most = present.at(0);
        const auto gifts = RewardTools::GetAllRewardShowListByDrop(present.at(1));
        score.Baskets.push_back({.At = present.at(0),
                                 .State = presents.StateOf(place),
                                 .Drop = present.at(1),
                                 .Picture = gifts.size() == 1 ? gifts[0].Icon : ""});
    }
    Show(score);
}

void BasketBar::Open(int place, const Basket& basket) {
    auto& cell = *bar_->get<eng::ui::List>("boxes").item(place);
    if (basket.State != TaskBoxState::Available || basket.Waits) return ShowGifts(basket, cell);
    const auto middle = cell.toRoot({cell.width / 2, cell.height / 2});
    if (Take) Take(place, {middle.x, middle.y, 0});
}

void BasketBar::ShowGifts(const Basket& basket, eng::ui::Node& place) {
    constexpr float cell = 130, sides = 20;
    const auto gifts = RewardTools::GetAllRewardShowListByDrop(basket.Drop);
    if (!basket.Picture.empty() && !gifts.empty())  // he sees already what is in it, and asks what that is
        return ShowPrize(gifts[0].Id, place);
    const bool isTaken = basket.State == TaskBoxState::Opened;
    gifts_->width = cell * float(gifts.size()) + sides;
    gifts_->get<eng::ui::List>("list_box_reward")
        .setItems(gifts, [isTaken](eng::ui::Component& item, const RewardShow& gift) {
            item.set({{"loader_icon", PictureOf(gift)},
                      {"loader_quality", SimTools::GetFloorQualityBgIcon(gift.Quality)},
                      {"text_num", CommonTools::FormatNum(gift.Number)}});
            item.get("n3").visible = isTaken;
        });
    PlaceBubble(*gifts_, place.toRoot({place.width / 2, 0}));
    ShowUntilPress(view_, *gifts_);
}

}
