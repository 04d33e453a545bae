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
#include "ui/common/Moves.h"
#include "ui/common/RewardPopWindow.h"
#include "ui/common/Text.h"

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
        const auto got = Hunt().GetPresents().Take(place);
        if (!got.empty()) ShowRewardPop(got, {}, Text("reward_tips"));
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
    ShowLawn(Hunt().GetLawn(), Hunt().Data.GameLoop);
}

// Its lowest row is the last one of the list.
void ActiveFindTreasurePresenter::ShowLawn(const Lawn& lawn, int loop) {
    loop_ = loop;
    view->act->set("lawn/text_round", eng::fill(Text("Active_05_05"), loop + 1));
    Presents presents = Hunt().GetPresents();
    presents.Reached = loop;
    const auto isOneKind = [](const Ints& row) {
        return RewardTools::GetAllRewardShowListByDrop(row.at(1)).size() == 1;
    };
    if (std::ranges::all_of(presents.Rows, isOneKind))
        view->presents.Show(presents, TreasureHunt::GetCurProgress(lawn));
    else
        eng::log(eng::Level::Error, "阶段奖励类型数量不为1 (a present of the hunt is not of one kind)");
    const int open = TreasureHunt::GetOpenRow(lawn);
    const int last = int(lawn.size()) - 1;
    view->rows->setItems(Lawn(lawn.rbegin(), lawn.rend()),
                         [open, last](eng::ui::Component& row, const std::vector<Treasure>& treasures, int place) {
                             enum State { DugUp, Open, Later };
                             const int number = last - place;
                             row.set("state", number < open || open < 0 ? DugUp : number == open ? Open : Later);
                             auto& places = row.get<eng::ui::List>("list");
                             places.setItems(treasures, [](eng::ui::Component& cell, const Treasure& treasure) {
                                 const auto& config = *treasure.Config;
                                 cell.set({{"state", treasure.Left() < 1},
                                           {"key", treasure.IsKey},
                                           {"left/title", Text("Common_LeftTime") + std::to_string(treasure.Left())}});
                                 FillGift(cell.get<eng::ui::Component>("reward"),
                                          RewardTools::GetRewardShowById(config.ItemsID, config.ItemsNum));
                             });
                             constexpr float sides = 28;
                             FitInto(row.width - sides, places);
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
    for (const auto& find : finds) co_await Play(find, times == 1 ? slowMs : fastMs);
    co_await ComeTo(Hunt().GetLawn(), Hunt().Data.GameLoop);

    view->mask->visible = view->light->visible = false;
    std::vector<RewardShow> found;
    for (const auto& find : finds)
        for (const auto& reward : find.Rewards) RewardTools::RewardShowsMerge(found, reward);
    ShowRewardPop(found, {}, Text("reward_tips"));
    Refresh();
}

// Once a lawn is done, it leaves, and the next one comes.
eng::Task<> ActiveFindTreasurePresenter::ComeTo(const Lawn& lawn, int loop) {
    const bool isNext = loop > loop_;
    if (isNext) {
        SoundManager::Ins().PlayEft(SoundNameDefine::OrderCompleted);
        view->light->visible = false;
        co_await SlideOut(*view->rows);
    }
    ShowLawn(lawn, loop);
    if (isNext) co_await SlideIn(*view->rows).finished();
}

// A light jumps over all that is left in the row, and stops where the dog comes up.
eng::Task<> ActiveFindTreasurePresenter::Play(const TreasureFind& find, int stepMs) {
    constexpr int keyMs = 400, foundMs = 600, skippedMs = 100;
    co_await ComeTo(find.Before, find.Loop);
    view->rows->settle();
    const auto& treasures = find.Before[std::size_t(find.Row)];
    auto& row = view->rows->item(int(find.Before.size()) - 1 - find.Row)->get<eng::ui::List>("list");
    std::vector<int> left;
    for (int i = 0; i < std::ssize(treasures); i++)
        if (treasures[std::size_t(i)].Left()) left.push_back(i);

    for (std::size_t step = 0; step < 2 * left.size(); step++) {
        if (!IsSkipping()) co_await eng::delay(stepMs, eng::Clock::Real);
        const int at = left[step % left.size()];
        const auto& place = *row.item(at);
        const auto middle = place.toNode({place.width / 2, place.height / 2}, *view->board);
        view->light->x = middle.x - view->light->width / 2;
        view->light->y = middle.y - view->light->height / 2;
        view->light->visible = true;
        if (step >= left.size() && at == find.Place) break;
        if (!IsSkipping()) SoundManager::Ins().PlayEft(SoundNameDefine::TurnAnim);
    }
    SoundManager::Ins().PlayEft(SoundNameDefine::RewardItem);
    if (!IsSkipping()) {
        view->stage->set("hole/dog/find", find.Rewards.empty() ? "" : find.Rewards[0].Icon);
        view->stage->transition("dig").play();
    }

    // The key: all that is left hops out.
    const bool isKey = treasures[std::size_t(find.Place)].IsKey;
    for (const int i : left) {
        if (!isKey && i != find.Place) continue;
        auto& place = *row.item(i);
        place.centrePivot();
        eng::scaleTo(place, {1.25f, 1.25f}, 0.12f).repeat(2, true);
    }
    if (isKey) co_await eng::delay(keyMs, eng::Clock::Real);
    co_await eng::delay(IsSkipping() ? skippedMs : foundMs, eng::Clock::Real);
    ShowLawn(find.After, find.Loop);
}

}
