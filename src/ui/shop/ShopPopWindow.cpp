#include "ui/shop/ShopPopWindow.h"

#include "framework/WindowExample.h"
#include "meta/common/Displays.h"
#include "meta/items/RewardTools.h"
#include "meta/settings/SoundManager.h"
#include "ui/common/Cells.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(ShopPop, "ShopPopWin", UILayer::PopWin, CacheTime::Once)

static OpenedBoxes Sample() {
    std::vector<RewardShow> heroes;
    for (int id : {506001, 501001, 507001, 502001, 505001, 503001, 504001, 501001, 508001, 506001})
        heroes.push_back(RewardTools::GetRewardShowById(id, 1));
    return {TreasureBoxType::S, heroes, {100127, 10}};
}
EXAMPLE(ShopPop, Sample(), false)

namespace {

constexpr int mostCards = 10;
constexpr std::pair<TreasureBoxType, const char*> names[]{{TreasureBoxType::Normal, "SHOP_NORMAL_BOX"},
                                                          {TreasureBoxType::Superior, "SHOP_HIGH_BOX"},
                                                          {TreasureBoxType::S, "SHOP_S_BOX"},
                                                          {TreasureBoxType::Fruit, "SHOP_FRUIT_BOX"}};

constexpr int rarest = 100;

}

void ShowOpenedBoxes(const OpenedBoxes& boxes) {
    auto* before = UIManager::Ins().GetWindow<ShopPopPresenter>();
    const bool isAgain = before && before->GiveWay();
    eng::App::current().tasks.start(UIManager::Ins().ShowInTurn<ShopPopPresenter>(boxes, isAgain));
}

void ShopPopPresenter::OnCreated() {
    NamePart("GetPetSuperBoxExitGuide", [this]() -> eng::ui::Node* { return &*view->mask; });
    Expose("PetSuperBoxExitClickGuide", [this] { Leave(); });
}

void ShopPopPresenter::OnOpened(OpenedBoxes boxes, bool isAgain) {
    boxes_ = std::move(boxes);
    isFinished_ = hasNext_ = false;
    const auto* name = std::ranges::find(names, boxes_.Type, &std::pair<TreasureBoxType, const char*>::first);
    if (name == std::end(names)) name = names;
    const bool isOne = boxes_.Drawn.size() == 1;
    view->box->set("type", int(name - names));
    view->content->set({{"text_title", isOne ? boxes_.Drawn[0].Name : Text(name->second)},
                        {"text_bonus", isOne ? "" : eng::fill(Text("SHOP_BOX_BUY_SUCCESS"), boxes_.Bonus.count)}});
    for (int i = 0; i <= mostCards; i++) view->content->get(fmt::format("card{}", i)).visible = false;
    for (int i = 0; i < std::min(int(boxes_.Drawn.size()), mostCards); i++) {
        const RewardShow& drawn = boxes_.Drawn[std::size_t(i)];
        auto& card = CardOf(i);
        card.visible = true;
        card.scaleX = card.scaleY = 0;
        card.set({{"ground/quality", drawn.Quality},
                  {"rare", drawn.Rarity == rarest},
                  {"light", 0},
                  {"icon", PictureOf(drawn)},
                  {"plate/title", drawn.Name}});
    }
    view->again->visible = false;
    view->content->get("text_title").visible = !isOne;
    view->content->get("text_exit").visible = false;
    view->content->get("light").alpha = 0;
    OnTap(*view->mask, [this] { Leave(); });
    view->tasks.start(Play(isAgain));
}

eng::ui::Component& ShopPopPresenter::CardOf(int drawn) {
    return view->content->get<eng::ui::Component>(fmt::format("card{}", boxes_.Drawn.size() == 1 ? 0 : drawn + 1));
}

eng::ui::Transition& ShopPopPresenter::Opening() {
    return view->content->transition(boxes_.Drawn.size() == 1 ? "open_once" : "open");
}

eng::Task<> ShopPopPresenter::Play(bool isAgain) {
    if (!isAgain) {
        auto& down = view->content->transition("down");
        down.play();
        co_await down.finished();
    }
    Opening().play();
    co_await Opening().finished();
    Finish();
}

void ShopPopPresenter::Finish() {
    isFinished_ = true;
    view->content->get("text_title").visible = true;
    for (int i = 0; i < std::min(int(boxes_.Drawn.size()), mostCards); i++)
        CardOf(i).set("light", std::max(boxes_.Drawn[std::size_t(i)].Quality - int(EQuality::Blue), 0));
    const int keys = ShopManager::GetBoxKeys(boxes_.Type);
    const bool isAgain = boxes_.Drawn.size() == 1 && keys > 0;
    Reveal();
    view->again->visible = isAgain;
    view->again->grey = !ShopManager::Ins().GetBoxTimes(boxes_.Type);
    view->content->get("text_exit").visible = !isAgain;
    if (!isAgain) return;
    ShowPrice(view->again->get<eng::ui::Component>("price"), ShopManager::GetCfgByBoxType(boxes_.Type)->OpenProp, 1,
              PriceStyle::HeldOfPrice);
    OnTap(*view->again, [this] {
        hasNext_ = ShopManager::Ins().BuyTreasureBox(boxes_.Type, 1);
        view->again->visible = !hasNext_;
    });
}

bool ShopPopPresenter::GiveWay() {
    if (hasNext_) Close();
    return hasNext_;
}

// Who is new steps out of his card.
void ShopPopPresenter::Reveal() {
    for (const auto& drawn : std::exchange(boxes_.Drawn, {}))
        if (const auto& reveal = Displays::Ins().Reveal) reveal(drawn.Id, false);
}

void ShopPopPresenter::Leave() {
    if (isFinished_) {
        SoundManager::Ins().PlayEft(SoundNameDefine::ClickOnOpenSpace);
        return Close();
    }
    if (!Opening().playing()) return;
    Opening().finish();
    eng::ins<eng::ui::Ui>().dropEcho();  // it would leave unseen what he has won, or open the next box
}

void ShopPopPresenter::OnClosed() { Reveal(); }

}
