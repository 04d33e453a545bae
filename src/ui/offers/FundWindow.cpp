#include "ui/offers/FundWindow.h"

#include "data/sdk/TASDK.h"
#include "framework/UIManager.h"
#include "meta/common/GameRules.h"
#include "meta/common/SimTools.h"
#include "meta/items/RewardTools.h"
#include "meta/shop/FundTools.h"
#include "meta/shop/GiftPackTool.h"
#include "meta/shop/PayTool.h"
#include "ui/common/Cells.h"
#include "ui/common/CityEntry.h"
#include "ui/common/Moves.h"
#include "ui/common/Text.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(Fund, "FundWin", UILayer::PopWin, CacheTime::Once)

static const Listed entry{CityEntry{.System = PlayerSystemUnlock::Fund, .Side = ECityListType::Left, .Open = [] {
                                        UIManager::Ins().ShowWindow<FundPresenter>();
                                    }}};

// How much of the line beside a stage is full: it has come as far as he has, and each stage stands in the middle.
static float LineOf(const std::vector<const ActivityFundCfg*>& stages, int place) {
    const int level = stages[std::size_t(place)]->ID, past = CommonTools::GetCurPassLv() - level;
    const bool isFirst = past < 0 && place == 0;  // nothing is before it
    const auto next = std::size_t(past < 0 && !isFirst ? place - 1 : place + 1);
    if (next == stages.size()) return past < 0 ? 0 : 1;
    const int gap = std::max(std::abs(stages[next]->ID - level), 1) * (isFirst ? 2 : 1);
    return std::clamp(0.5f + float(past) / float(gap), 0.f, 1.f);
}

void FundPresenter::OnOpened() {
    view->money.ShowInsteadOfTickets(0);
    open_ = FundTools::GetUnlockConfigType();
    if (open_.empty()) return Close();
    std::vector<std::string> titles;
    for (const int fund : open_) titles.push_back(Text(fmt::format("fund_details_title{}", fund)));
    const auto first = std::ranges::find(open_, FundTools::GetOpenFundViewType()) - open_.begin();
    view->funds.Show(
        titles, [this](int tab) { SwitchType(open_[std::size_t(tab)]); }, int(first));
    for (int tab = 0; tab < std::ssize(open_); tab++)
        view->funds.SetIcon(tab, fmt::format("FundIcon{}", open_[std::size_t(tab)]));
}

void FundPresenter::SwitchType(int fund) {
    fund_ = fund;
    view->body->set({{"fund", (fund - 1) % 4},
                     {"guest/icon", fmt::format("FundIcon{}", fund)},
                     {"text_des", Text(fmt::format("fund_details_des{}", fund))}});
    RefreshView();
    view->stages->show(FundTools::GetFirstStage(fund), false, true);
    PopIn(*view->stages);
    TASDK::Ins().Track(ta::OpenWindow{fmt::format("fund_{}", fund)});
}

void FundPresenter::RefreshView() {
    for (int tab = 0; tab < std::ssize(open_); tab++)
        view->funds.SetRedDot(tab, FundTools::CheckReceiveReward(open_[std::size_t(tab)]));
    ShowPrice("second", FundLevel::FundBase);
    ShowPrice("third", FundLevel::FundPremium);
    const auto stages = FundTools::GetFundConfig(fund_);
    view->stages->setItems(stages, [this, stages](eng::ui::Component& row, const ActivityFundCfg* stage, int place) {
        row.set({{"state", stage->ID > CommonTools::GetCurPassLv()}, {"knob/text_level", stage->ID}});
        row.get("line_bar").height = row.height * LineOf(stages, place);
        FillCell(row.get<eng::ui::Component>("btn_0"), *stage, FundLevel::FundFree);
        FillCell(row.get<eng::ui::Component>("btn_1"), *stage, FundLevel::FundBase);
        FillCell(row.get<eng::ui::Component>("btn_2"), *stage, FundLevel::FundPremium);
    });
}

void FundPresenter::ShowPrice(const std::string& column, FundLevel level) {
    auto& button = view->body->get<eng::ui::Component>("table/btn_" + column);
    const bool isBought = FundTools::IsBought(fund_, level);
    const int price = FundTools::GetFundPriceId(fund_, level);
    button.visible = !isBought;
    view->body->get("table/text_" + column).visible = isBought;
    button.set("title", GiftPackTool::MoneyText(price));
    OnTap(button, [this, price, column]() -> eng::Task<> {
        if (!co_await PayTool::Ins().Pay(price, std::to_string(price))) co_return;
        view->body->transition("bought_" + column).play();
        RefreshView();
    });
}

void FundPresenter::FillCell(eng::ui::Component& cell, const ActivityFundCfg& stage, FundLevel level) {
    enum Page { Ready, NotBought, Ahead, Taken };
    const IdAndCount reward = FundTools::RewardOf(stage, level);
    if (!reward.id) return;
    const auto state = FundTools::StateOf(stage, level);
    const Page page = !FundTools::IsBought(stage.Type, level) ? NotBought
                      : state == FundState::CanReceive        ? Ready
                      : state == FundState::Received          ? Taken
                                                              : Ahead;
    auto show = RewardTools::GetRewardShowById(reward.id, reward.count);
    show.ShowMask = page == Taken;
    FillReward(cell.get<eng::ui::Component>("reward"), show);
    cell.set("state", page);
    OnTap(cell, [this, &cell, &stage, level, page] {
        const eng::Vec2 middle = cell.toRoot({cell.width / 2, cell.height / 2});
        if (page == NotBought) SimTools::Refuse("fund_tag2");
        if (page == Ahead) SimTools::Refuse("fund_tag3");
        if (page == Ready && FundTools::Receive(stage, level, {middle.x, middle.y, 0})) RefreshView();
    });
}

}
