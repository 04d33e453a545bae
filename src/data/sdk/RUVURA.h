#pragma once

#include "engine/device/bridge.h"
#include "framework/Names.h"

#include <deque>
#include <set>

namespace Tessel::SDK {

enum class SDKStatusCode { Success, Failure, Close };

struct SDKError {
    int Code{};
    std::string Error;
};

namespace OrbikG {

struct LoginResult {
    std::string Uid{}, Token{};
    bool IsNew{};  // the account was just created
    std::optional<SDKError> Error{};
};

// A payment: its own answer, or a paid order that comes back later.
struct PayCallbackParams {
    SDKStatusCode Status{};
    double Price{};  // in the store's currency
    std::string Currency{};
    std::string SDKOrderId{}, CPOrderId{}, GOrderId{};  // the order's id in the SDK, in the game and in the store
    int Environment{};                                  // for analytics alone
    std::string ExtData{};                              // the text that was given to Pay
    std::optional<SDKError> Error{};
    bool IsLate{};  // it comes back
};

struct AccountCenterCallbackParams {
    SDKStatusCode Status{};
    std::string EventStr{};
    std::optional<SDKError> Error{};
};

// The maker's accounts and payments. The SDK itself decides how it asks the player; here are only its answers.
class RUVURA : public eng::Module {
public:
    static RUVURA& Ins() { return eng::ins<RUVURA>(); }

    eng::Task<std::optional<SDKError>> Init(std::string language);  // none: it worked
    eng::Task<LoginResult> Login();
    eng::Task<std::string> GetDeviceId();
    void SetLanguage(const std::string& language);

    // Always answers, with a failure when it cannot even ask.
    eng::Task<PayCallbackParams> Pay(std::string cpOrderId, std::string productId, std::string ext);

    // Paid orders that the game has not delivered reach the callback one by one, one a frame.
    void SetReplenishmentOrderCallback(std::function<void(PayCallbackParams)>);
    void ReplenishmentOrder();

    // Events like "EVENT_SWITCH_GOOGLE", also one a frame, until Close.
    void ShowAccountCenter(std::function<void(AccountCenterCallbackParams)>);

    void update(float) override;

private:
    bool CanAsk(const char* what) const;
    void Call(std::string_view method, std::vector<eng::Value> arguments);

    eng::ForeignPtr kit_;
    std::set<std::string> pending_;  // orders whose payment is under way
    std::deque<PayCallbackParams> lateOrders_;
    std::function<void(PayCallbackParams)> deliver_;
    std::deque<AccountCenterCallbackParams> accountEvents_;
    std::function<void(AccountCenterCallbackParams)> accountCenter_;
};

}
}
