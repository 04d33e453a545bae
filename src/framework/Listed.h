#pragma once

#include <vector>

namespace Tessel {

// A row that a feature adds to a list of the whole game. It stands as a constant in the feature's own file and is there
// before the game starts; nothing else has to know of it.
//
//   static const Tessel::Listed<CityEntry> mail{{.System = PlayerSystemUnlock::Mail, …}};
//
//   for (const auto* entry : Tessel::Listed<CityEntry>::All()) …
template <class Row> class Listed {
public:
    explicit Listed(Row row) : row_(row) { Rows().push_back(&row_); }
    Listed(const Listed&) = delete;

    static const std::vector<const Row*>& All() { return Rows(); }

private:
    static std::vector<const Row*>& Rows() {
        static std::vector<const Row*> rows;
        return rows;
    }

    const Row row_;
};

}
