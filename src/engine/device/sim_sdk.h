#pragma once

#include "engine/device/bridge.h"

namespace eng {

// A paid order. It is offered again after each restart until the game has reported the goods as shipped.
struct SimOrder {
    std::string orderId{}, cpOrderId{}, storeOrderId{}, ext{}, currency{};
    double price{};
    bool offered{};  // in this run
};

// What the simulated SDK remembers.
struct SimState {
    std::string uid;
    bool knownPlayer{};
    int lastOrder{};
    std::vector<SimOrder> orders;
};

// The device SDK of every desktop build: accounts, payment, ads and analytics that answer by themselves, as its fields
// say. It keeps its state beside the preferences, so a paid order arrives even when the game died before it heard of
// it.
class SimSdk : public EngineModule {
public:
    enum class Pay {
        Succeeds,
        Fails,
        Late,  // paid, but reported as pending: only replenishmentOrder delivers it
    };
    enum class Ad { Rewards, Closed, Fails, Silent, Late };
    struct Call {
        std::string type, method;
        std::vector<Value> arguments;
    };

    int failInit{}, failLogin{};  // so many failures first
    Pay pay{};
    std::function<double(std::string_view product)> priceOf;  // without it the store takes 0.99 for anything
    std::string currency{"USD"};
    Ad ad{};
    bool adReady{true};
    std::string uid;           // "local"
    std::string deviceId;      // "": the device's own
    std::string appLink;       // the advertisement that brought the player
    std::string accountEvent;  // what the player does in the account centre next, "EVENT_SWITCH_GOOGLE"
    std::vector<Call> calls;   // what the game asked, in order; tests read them, a game that is played keeps none
    bool dialogs;              // it asks the player, where there is a window; else it answers at once

    SimSdk();
    ForeignPtr type(std::string_view className);  // null when it has none of that name
    void signIn(std::string uid);                 // somebody else plays from the next start on
    void focus(bool) override;
    std::size_t undelivered() const;  // paid orders that the game has not reported as shipped

private:
    struct Type;

    Value answer(const Call&);
    std::string device() const;
    Task<> announceUpdate();
    void initialise(const Call&);
    void login(const Call&);
    Task<> takePayment(Call);
    void offerLateOrders();
    Task<> showAccountCentre(Call);
    Task<> showAd(Call);
    Task<int> choose(std::string text, std::vector<std::string> choices);  // the first without a dialog
    void ship(const std::string& report);
    void save();

    SimState state_;
    ForeignPtr lateOrders_, activityLife_;
    Scope tasks_;
};

}
