#include "meta/modes/DayTries.h"

#include "meta/common/SimTools.h"
#include "meta/common/TimeManager.h"
#include "meta/common/Times.h"
#include "meta/items/Define.h"

namespace ZavUroz {

namespace {
enum Place : std::size_t { Free, EachPurchase, Purchases, FirstPrice, Step };
}

DayTries::DayTries(DataBlock* block, Names names, Rules rules)
    : rules_(rules), used_(block, std::move(names.Used)), date_(block, std::move(names.Date)) {
    if (!names.Bought.empty()) bought_.emplace(block, std::move(names.Bought));
}

int DayTries::Rule(std::size_t place) const {
    const auto rules = rules_();
    return place < rules.size() ? rules[place] : 0;
}

int DayTries::Left() const { return Rule(Free) + Extra + Bought() * Rule(EachPurchase) - used_; }

void DayTries::Use() {
    const auto begun = std::exchange(begunOn_, {});
    if (begun.empty() || date_ == begun) used_ += 1;
}

bool DayTries::Renew() {
    if (!TimeManager::Ins().IsSet()) return false;
    const std::string today = CommonTools::GetTodayDateStr();
    if (date_ == today) return false;
    date_ = today;
    used_ = 0;
    if (bought_) *bought_ = 0;
    return true;
}

bool DayTries::IsOnSale() const { return bought_ && Bought() < Rule(Purchases); }
int DayTries::Price() const { return Rule(FirstPrice) + Bought() * Rule(Step); }

bool DayTries::Buy(std::string_view reason) {
    if (!IsOnSale() || !SimTools::SpendOrRefuse(ItemId::Diamond, Price(), reason, "TIPS_PURCHASE_FAIL")) return false;
    *bought_ += 1;
    return true;
}

}
