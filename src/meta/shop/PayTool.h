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
class ShippedOrdersData : public Tessel::DataBlock {
public:
    ShippedOrdersData() : DataBlock("ShippedOrders") { isLocal_ = true; }
    Tessel::Prop<std::vector<ta::RechargeOrderShipped>> Unreported{this, "Unreported"};
};

// Every purchase for real money. A feature registers once how its goods are delivered, and its windows pay:
//
//   PayTool::Ins().OnPaid(PurchaseType::PigBank, [this](const Order&, const OrderExtData& ext) { … });
//   if (co_await PayTool::Ins().Pay(row.PriceId, ext)) …
//
// An order takes one road, whether its payment is answered at once or after a restart: its delivery grants, all of that
// is on disk, and then it is shown.
class PayTool {
public:
    using Order = Tessel::SDK::OrbikG::PayCallbackParams;
    using Show = std::function<void()>;
    using Delivery =
        std::function<Show(const Order&, const OrderExtData&)>;  // grants at once; what it returns shows it

    static PayTool& Ins() { return eng::ins<PayTool>(); }

    void OnPaid(ZavUroz::PurchaseType, Delivery);

    // Yes: paid and delivered. The payment is finished even when whoever waits for it goes away.
    eng::Task<bool> Pay(int moneyTemplateCfgId, std::string ext);

    // Orders that were paid but not delivered come from now on. To be called when there is a city to show them in.
    void AskForLateOrders();

private:
    eng::Task<bool> Charge(int moneyTemplateCfgId, std::string ext);
    eng::Task<bool> Deliver(Order);
    void ReportShipped();

    std::map<ZavUroz::PurchaseType, Delivery> deliveries_;
    std::int64_t lastOrderId_{};
    eng::Scope tasks_;
};

}
