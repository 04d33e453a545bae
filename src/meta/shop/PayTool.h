#pragma once

#include "data/DataBlock.h"
#include "data/sdk/RUVURA.h"
#include "data/sdk/TAParams.h"
#include "meta/shop/Define.h"
#include "meta/tables/ShopTables.h"

#include <map>

namespace Main::Utility::Tool {

// What a purchase is for. It travels with the order and comes back unchanged.
struct OrderExtData {
    int FuncId{};     // MoneyTemplateCfg
    std::string Ext;  // the feature's own text
};
FIELDS(OrderExtData, FuncId, Ext)

// Deliveries that the payment service has yet to hear of. They are saved together with the goods, so a game that dies
// in between reports them at its next start, and the service does not send the order again.
class ShippedOrdersData : public DataBlock {
public:
    ShippedOrdersData() : DataBlock("ShippedOrders") { isLocal_ = true; }
    Prop<std::vector<ta::RechargeOrderShipped>> Unreported{this, "Unreported"};
};

// The orders whose goods are in this save. It travels to the cloud with them, so an order that comes again is granted
// only where the save lacks it.
class DeliveredOrdersData : public DataBlock {
public:
    DeliveredOrdersData() : DataBlock("DeliveredOrders") {}
    Prop<std::vector<std::string>> Ids{this, "Ids"};  // of the SDK
};

// Every purchase for real money. A feature registers once how its goods are delivered, and its windows pay:
//
//   PayTool::Ins().OnPaid(PurchaseType::PigBank, [this](const Order&, const OrderExtData& ext) { … });
//   if (co_await PayTool::Ins().Pay(row.PriceId, ext)) …
//
// An order takes one road, whether its payment is answered at once or after a restart: its delivery grants, all of that
// is on disk, and then it is shown. The payment service hears of it once the cloud has the save with the goods.
class PayTool {
public:
    using Order = SDK::OrbikG::PayCallbackParams;
    using Show = std::function<void()>;
    // Grants at once; what it returns shows it. None: it cannot deliver (Goods.h knows), has granted nothing, and the
    // order comes again at the next start.
    using Delivery = std::function<std::optional<Show>(const Order&, const OrderExtData&)>;

    static PayTool& Ins() { return eng::ins<PayTool>(); }

    void OnPaid(ZavUroz::PurchaseType, Delivery, bool onlyInCity = false);  // a late order then waits for the city

    // Yes: paid and delivered. The payment is finished even when whoever waits for it goes away.
    eng::Task<bool> Pay(int moneyTemplateCfgId, std::string ext);

    // Orders that were paid but not delivered come from now on, as soon as the server has told the time. To be called
    // when there is a city to show them in.
    void AskForLateOrders();

private:
    eng::Task<bool> Charge(int moneyTemplateCfgId, std::string ext);
    eng::Task<bool> Deliver(Order);
    bool IsDelivered(const std::string& order) const;
    eng::Task<> ReceiveLateOrders();
    void ForgetOfOtherSaves();
    eng::Task<> ReportShipped();

    std::map<ZavUroz::PurchaseType, std::pair<Delivery, bool>> deliveries_;  // yes: only in the city
    std::int64_t lastOrderId_{};
    eng::Scope tasks_;
};

}

namespace ZavUroz {
using Main::Utility::Tool::OrderExtData, Main::Utility::Tool::PayTool;
}
