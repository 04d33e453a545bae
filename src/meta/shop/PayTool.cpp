#include "meta/shop/PayTool.h"

#include "data/LocalDataManager.h"
#include "data/Prompts.h"
#include "data/sdk/Reports.h"
#include "data/sdk/TASDK.h"
#include "data/ServerDataManager.h"
#include "data/TableManager.h"
#include "engine/events.h"
#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/player/PlayerManager.h"

#include <fmt/format.h>

namespace Main::Utility::Tool {
using eng::Task, eng::ins;
using SDK::SDKError, SDK::SDKStatusCode, SDK::OrbikG::RUVURA;
using ZavUroz::MoneyTemplateCfg;
namespace {

constexpr int paymentPending = -117;
constexpr int diskFullPauseMs = 1000;

// Prices are floats: 4.99 is 499 cents and not 498.
int cents(const MoneyTemplateCfg& row) { return static_cast<int>(row.Price * 100 + 0.9f); }

void reportFailure(const MoneyTemplateCfg& row, const std::string& orderId, const SDKError& error) {
    const std::string id = std::to_string(row.ID);
    TASDK::Ins().Track(ta::RechargeFail{orderId, id, row.GoogleID, error.Code, error.Error});
    if (error.Code == paymentPending) TASDK::Ins().Track(ta::RechargePending{orderId, id, row.GoogleID, row.Name});
}

// Not every store numbers its orders, but we do.
const std::string& IdOf(const std::string& ofStore, const std::string& ours) {
    return ofStore.empty() ? ours : ofStore;
}

// Together with the goods: see ShippedOrdersData.
void Remember(const PayTool::Order& order, const MoneyTemplateCfg& row) {
    auto& orders = LocalDataManager::Ins().GetData<ShippedOrdersData>().Unreported;
    const auto isSame = [&](const auto& known) {  // two phones may number their orders alike
        return IdOf(known.transaction_id, known.cp_order_id) == IdOf(order.SDKOrderId, order.CPOrderId);
    };
    if (std::ranges::any_of(*orders, isSame)) return;
    orders.Edit().push_back({order.SDKOrderId, order.CPOrderId, order.GOrderId, std::to_string(row.ID), order.Price,
                             order.Currency, "google", row.GoogleID, row.Name, order.Environment});
}

}

void PayTool::OnPaid(ZavUroz::PurchaseType type, Delivery delivery, bool onlyInCity) {
    deliveries_[type] = {std::move(delivery), onlyInCity};
}

Task<bool> PayTool::Pay(int moneyTemplateCfgId, std::string ext) {
    return tasks_.run(Charge(moneyTemplateCfgId, std::move(ext)));
}

Task<bool> PayTool::Charge(int moneyTemplateCfgId, std::string ext) {
    const auto* row = TableManager::Ins().Row<MoneyTemplateCfg>(moneyTemplateCfgId);
    if (!row) co_return false;
    if (!ZavUroz::TimeManager::Ins().IsSet()) {  // what runs for days would begin at a wrong time
        Prompts::Ins().Tip("NETWORK_PROMPT_NET_ERROR");
        co_return false;
    }
    const auto cover = Prompts::Ins().Cover();

    const std::int64_t now = ZavUroz::TimeManager::Ins().GetCurSeconds() * 1000 + ins<eng::Time>().utcMs() % 1000;
    lastOrderId_ = std::max(lastOrderId_ + 1, now);
    const std::string orderId = std::to_string(lastOrderId_), goodsId = std::to_string(row->ID);
    TASDK::Ins().Track(ta::RechargeGetCpOrderId{orderId, goodsId, row->GoogleID, row->Name});
    const std::string extData = eng::toJson(OrderExtData{row->ID, std::move(ext)});
    Order order = co_await RUVURA::Ins().Pay(orderId, row->GoogleID, extData);
    order.ExtData = extData;  // not every store repeats it at once
    if (order.Status == SDKStatusCode::Failure) reportFailure(*row, orderId, order.Error.value_or(SDKError{}));
    if (order.Status != SDKStatusCode::Success) co_return false;
    TASDK::Ins().Track(ta::Recharge{order.SDKOrderId, orderId, order.GOrderId, goodsId, order.Price, order.Currency,
                                    "google", row->GoogleID, row->Name, order.Environment});
    co_return co_await Deliver(order);
}

Task<bool> PayTool::Deliver(Order order) {
    OrderExtData ext;
    eng::fromJson(order.ExtData, ext);
    const auto* row = TableManager::Ins().Row<MoneyTemplateCfg>(ext.FuncId);
    const auto delivery = row ? deliveries_.find(ZavUroz::PurchaseType(row->ForPart)) : deliveries_.end();
    if (delivery == deliveries_.end()) {
        eng::log(eng::Level::Error,
                 fmt::format("Nobody delivers the order {} of price {}", order.CPOrderId, ext.FuncId));
        co_return false;
    }
    const auto& [deliver, onlyInCity] = delivery->second;
    if (onlyInCity) co_await eng::until(ZavUroz::SimTools::IsInCity);
    if (IsDelivered(IdOf(order.SDKOrderId, order.CPOrderId))) {  // the service has yet to hear of it
        Remember(order, *row);
        tasks_.start(ReportShipped());
        co_return true;
    }
    const std::optional<Show> show = deliver(order, ext);
    if (!show) {
        eng::log(eng::Level::Error,
                 fmt::format("The order {} of price {} cannot be delivered now", order.CPOrderId, ext.FuncId));
        co_return false;
    }
    LocalDataManager::Ins().GetData<DeliveredOrdersData>().Ids.Edit().push_back(
        IdOf(order.SDKOrderId, order.CPOrderId));
    ins<eng::Events>().send(ZavUroz::EventConfig::OnRecharge, {cents(*row)});
    MainGame::PlayerManager::Ins().CountRecharge(cents(*row));
    Remember(order, *row);
    while (!LocalDataManager::Ins().CheckSave()) co_await eng::delay(diskFullPauseMs, eng::Clock::Real);
    ServerDataManager::Ins().SaveImmediately();
    tasks_.start(ReportShipped());
    SDK::Social::FBSDK::Ins().LogPurchase(order.Price, order.Currency, 1, row->GoogleID);
    if (*show) (*show)();
    co_return true;
}

bool PayTool::IsDelivered(const std::string& order) const {
    const auto& ids = *LocalDataManager::Ins().GetData<DeliveredOrdersData>().Ids;
    return std::ranges::find(ids, order) != ids.end();
}

// What was delivered into a save that another one has replaced will come again, and must not be reported.
void PayTool::ForgetOfOtherSaves() {
    auto& orders = LocalDataManager::Ins().GetData<ShippedOrdersData>().Unreported;
    const auto isGone = [this](const auto& order) {
        return !IsDelivered(IdOf(order.transaction_id, order.cp_order_id));
    };
    if (std::ranges::any_of(*orders, isGone)) std::erase_if(orders.Edit(), isGone);
}

eng::Task<> PayTool::ReportShipped() {
    auto& orders = LocalDataManager::Ins().GetData<ShippedOrdersData>().Unreported;
    if (orders->empty()) co_return;
    co_await eng::until([] { return LocalDataManager::Ins().IsSaved() && ServerDataManager::Ins().IsSaved(); });
    for (const auto& order : *orders) TASDK::Ins().Track(order);
    orders.Edit().clear();
}

void PayTool::AskForLateOrders() { tasks_.start(ReceiveLateOrders()); }

// What runs for days begins with its delivery, so nothing is delivered by a clock that may be wrong.
eng::Task<> PayTool::ReceiveLateOrders() {
    co_await eng::until([] { return ZavUroz::TimeManager::Ins().IsSet(); });
    ForgetOfOtherSaves();
    tasks_.start(ReportShipped());
    RUVURA::Ins().SetReplenishmentOrderCallback([this](Order order) {
        const auto deliver = [](PayTool& self, Order order) -> Task<> { co_await self.Deliver(std::move(order)); };
        tasks_.start(deliver(*this, std::move(order)));
    });
    RUVURA::Ins().ReplenishmentOrder();
}

}
