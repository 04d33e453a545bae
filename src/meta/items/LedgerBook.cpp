#include "meta/items/LedgerBook.h"

#include "data/LocalDataManager.h"
#include "engine/play/play.h"
#include "meta/items/SimDataManager.h"

#include <cstdio>
#include <fmt/format.h>

namespace ZavUroz {
namespace {

class LedgerSums : public DataBlock {
public:
    LedgerSums() : DataBlock("LedgerSums") {}
    Prop<eng::OrderedMap<int, std::int64_t>> Sums{this, "Sums"};
    Prop<std::string> Unexplained{this, "Unexplained"};  // the last line that does not say why
};

LedgerSums& Sums() { return LocalDataManager::Ins().GetData<LedgerSums>(); }
const auto& Owned() { return *LocalDataManager::Ins().GetData<ItemsData>().ItemsDic; }

void Read(std::string_view line) {
    int item = 0;
    long long more = 0;
    if (std::sscanf(std::string(line).c_str(), "ledger: item %d %lld", &item, &more) != 2) return;
    if (line.ends_with("()")) Sums().Unexplained = std::string(line);
    auto& sums = Sums().Sums;
    if (sums->empty())
        sums = Owned();  // what a new player begins with, and this first line
    else
        sums.Edit()[item] += more;
}

}

LedgerBook::LedgerBook() {
    hears_ = eng::onLog([](eng::Level level, std::string_view text, std::string_view) {
        if (level == eng::Level::Log && text.starts_with("ledger: ")) Read(text);
    });
    eng::ins<eng::Play>().value("ledger", [](const eng::Play::Words&) { return Compare(); });
}

std::string LedgerBook::Compare() {
    const auto& sums = *Sums().Sums;
    std::string wrong = Sums().Unexplained;
    const auto compare = [&](int item, std::int64_t owned) {
        const auto* sum = sums.find(item);
        if (const auto said = sum ? *sum : 0; said != owned)
            wrong +=
                fmt::format("{}item {}: he has {}, the ledger says {}", wrong.empty() ? "" : "; ", item, owned, said);
    };
    for (const auto& [item, count] : Owned()) compare(item, count);
    for (const auto& [item, sum] : sums)
        if (!Owned().find(item)) compare(item, 0);
    return sums.empty() ? "without a line" : wrong.empty() ? "right" : wrong;
}

}
