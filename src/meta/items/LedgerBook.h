#pragma once

#include "data/DataBlock.h"
#include "engine/app.h"

namespace ZavUroz {

// Keeps a second count of all that a player owns, from the lines of the ledger in the log alone, and saves it with the
// rest. Only while a play script plays: `check ledger = right` says whether both counts agree, item by item, since his
// first day.
class LedgerBook {
public:
    LedgerBook();
    static std::string Compare();

private:
    eng::Sub hears_;
};

}
