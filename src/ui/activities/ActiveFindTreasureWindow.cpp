#include "ui/activities/ActiveFindTreasureWindow.h"

#include "engine/device/device.h"
#include "framework/WindowExample.h"
#include "meta/activities/OperationActivityManager.h"
#include "meta/items/RewardTools.h"
#include "meta/settings/SoundManager.h"
#include "ui/activities/ActivityWindow.h"
#include "ui/common/Cells.h"
#include "ui/common/CommonRulesWindow.h"
#include "ui/common/LiveTexts.h"
#include "ui/common/RewardPopWindow.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(ActiveFindTreasure, "ActiveFindTreasureWin", UILayer::Active, CacheTime::Max)

namespace {

constexpr const char* skips = "SKIP_FINDTREASURE_ANIM";

const Listed window{ActivityWindow{EActivityType::ActiveFindTreasure, "ActiveFindTreasure"}};
const Listed example{WindowExample{"ActiveFindTreasure", [] {
                                       BeginExample(EActivityType::ActiveFindTreasure);
                                       UIManager::Ins().ShowWindow<ActiveFindTreasurePresenter>();
                                   }}};

TreasureHunt& Hunt() { return TreasureHunt::Ins(); }
bool IsSkipping() { return eng::ins<eng::Prefs>().number(skips) == 1; }

// A row of the lawn as it is seen: each single treasure has a place of its own, or where they are too many, each sort.
struct Spot {
    const Treasure* treasure{};
    bool isDug{};
    int left{};  // of a sort
};
std::vector<Spot> SpotsOf(const std::vector<Treasure>& row) {
    constexpr int room = 5;
    int all = 0;
    for (const auto& treasure : row) all += treasure.Config->LimitNum;
    std::vector<Spot> spots;
    for (const auto& treasure : row)
        if (all > room)
            spots.push_back({&treasure, !treasure.Left(), treasure.Left()});
        else
            for (int i = 0; i < treasure.Config->LimitNum; i++) spots.push_back({&treasure, i < treasure.Found});
    return spots;
}

}

std::string ActiveFindTreasurePresenter::Package() const {
    return PackageOf(EActivityType::ActiveFindTreasure, BasePersenter::Package());
}

void ActiveFindTreasurePresenter::OnCreated() {
    OnTap(*view->once, [this] { return Dig(1); });
    OnTap(*view->ten, [this] { return Dig(10); });
    OnTap(*view->skip, [this] {
        eng::ins<eng::Prefs>().set(skips, !IsSkipping());
        view->skip->set("state", IsSkipping());
    });
    OnTap(view->act->get("btn_return"), [this] { Close(); });
    view->presents.Take = [this](int place, eng::Vec3) {
        ShowRewardPop(Hunt().GetPresents().Take(place), {}, Text("reward_tips"));
        Refresh();
    };
}

void ActiveFindTreasurePresenter::OnOpened() {
    const auto* round = OperationActivityManager::Ins().GetRound(EActivityType::ActiveFindTreasure);
    if (!round || !TreasureHunt::Round()) return Close();
    view->content->set("tabs", HasTabs());
    view->mask->visible = view->light->visible = false;
    view->money.ShowInsteadOfTickets(TreasureHunt::GetPrice(1).id);
    view->act->set({{"title/title", Text(round->ActiveName)}, {"text_des", Text(round->ActiveDis)}});
    view->skip->set("state", IsSkipping());
    ShowRulesOnTap(view->act->get("btn_rule"), Text(round->ActiveRule));
    ShowTimeLeft(view->act->get("clock/text_time"), EActivityType::ActiveFindTreasure);
    Refresh();
}

void ActiveFindTreasurePresenter::Refresh() {
    const auto* round = TreasureHunt::Round();
    if (!round) return;
    const auto price = TreasureHunt::GetPrice(1), ofTen = TreasureHunt::GetPrice(10);
    view->once->set("free", price.count == 0);
    ShowPrice(view->once->get<eng::ui::Component>("price"), price.id, price.count);
    ShowPrice(view->ten->get<eng::ui::Component>("price"), ofTen.id, ofTen.count);
    const Lawn lawn = Hunt().GetLawn();
    ShowLawn(lawn, Hunt().Data.GameLoop);
    view->presents.Show(Hunt().GetPresents(), TreasureHunt::GetCurProgress(lawn));
}

// Its lowest row is the last one of the list.
void ActiveFindTreasurePresenter::ShowLawn(const Lawn& lawn, int loop) {
    view->act->set("lawn/text_round", eng::fill(Text("Active_05_05"), loop + 1));
    const int open = TreasureHunt::GetOpenRow(lawn);
    const int last = int(lawn.size()) - 1;
    view->rows->setItems(Lawn(lawn.rbegin(), lawn.rend()),
                         [open, last](eng::ui::Component& row, const std::vector<Treasure>& treasures, int place) {
                             enum State { DugUp, Open, Later };
                             const int number = last - place;
                             row.set("state", number < open || open < 0 ? DugUp : number == open ? Open : Later);
                             auto& spots = row.get<eng::ui::List>("list");
                             spots.setItems(SpotsOf(treasures), [](eng::ui::Component& cell, const Spot& spot) {
                                 const auto& config = *spot.treasure->Config;
                                 cell.set({{"state", spot.isDug},
                                           {"key", spot.treasure->IsKey},
                                           {"many", spot.left > 0},
                                           {"left/title", fmt::format("{}{}", Text("Common_LeftTime"), spot.left)}});
                                 FillGift(cell.get<eng::ui::Component>("reward"),
                                          RewardTools::GetRewardShowById(config.ItemsID, config.ItemsNum));
                             });
                             constexpr float sides = 28;
                             FitInto(row.width - sides, spots);
                         });
}

// ---- Digging ----

eng::Task<> ActiveFindTreasurePresenter::Dig(int times) {
    const auto patience = ResourcesBar::Wait();
    const auto finds = Hunt().Dig(times);
    if (finds.empty()) co_return;
    const auto tabs = LockTabs();
    view->mask->visible = true;
    constexpr int slowMs = 100, fastMs = 50;
    if (!IsSkipping())
        for (const auto& find : finds) co_await Play(find, times == 1 ? slowMs : fastMs);

    view->mask->visible = view->light->visible = false;
    std::vector<RewardShow> found;
    for (const auto& find : finds)
        for (const auto& reward : find.Rewards) RewardTools::RewardShowsMerge(found, reward);
    ShowRewardPop(found, {}, Text("reward_tips"));
    if (Hunt().Data.GameLoop > finds.front().Loop) SoundManager::Ins().PlayEft(SoundNameDefine::OrderCompleted);
    Refresh();
}

// A light jumps over all that is left in the row, and stops where the dog comes up.
eng::Task<> ActiveFindTreasurePresenter::Play(const TreasureFind& find, int stepMs) {
    ShowLawn(find.Before, find.Loop);
    view->rows->settle();
    const auto& treasures = find.Before[std::size_t(find.Row)];
    const auto spots = SpotsOf(treasures);
    auto& row = view->rows->item(int(find.Before.size()) - 1 - find.Row)->get<eng::ui::List>("list");
    std::vector<int> left;
    int target = 0;
    for (int i = 0; i < std::ssize(spots); i++) {
        if (spots[std::size_t(i)].isDug) continue;
        if (spots[std::size_t(i)].treasure == &treasures[std::size_t(find.Place)]) target = int(left.size());
        left.push_back(i);
    }

    view->stage->get("hole/dog/find").visible = false;
    view->light->visible = true;
    const int steps = int(left.size()) + target;
    for (int step = 0; step <= steps; step++) {
        const auto& place = *row.item(left[std::size_t(step) % left.size()]);
        const auto middle = place.toNode({place.width / 2, place.height / 2}, *view->board);
        view->light->x = middle.x - view->light->width / 2;
        view->light->y = middle.y - view->light->height / 2;
        SoundManager::Ins().PlayEft(SoundNameDefine::TurnAnim);
        co_await eng::delay(stepMs, eng::Clock::Real);
    }
    view->stage->set("hole/dog/find", find.Rewards.empty() ? "" : find.Rewards[0].Icon);
    view->stage->get("hole/dog/find").visible = true;
    SoundManager::Ins().PlayEft(SoundNameDefine::RewardItem);
    view->stage->transition("dig").play();

    // The key: all that is left hops out.
    const bool isKey = treasures[std::size_t(find.Place)].IsKey;
    for (int i = 0; i < std::ssize(left); i++) {
        if (!isKey && i != target) continue;
        auto& place = *row.item(left[std::size_t(i)]);
        place.centrePivot();
        eng::scaleTo(place, {1.25f, 1.25f}, 0.12f).repeat(2, true);
    }
    constexpr int restSteps = 6;
    co_await eng::delay(stepMs * restSteps, eng::Clock::Real);
}

}
