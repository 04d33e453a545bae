#pragma once

#include "engine/fields.h"

namespace Main::Module::Services {

// Some of one item, as the server writes it.
struct Item {
    int item_id{};
    int item_num{};
};
FIELDS(Item, item_id, item_num)

}
