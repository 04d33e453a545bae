#include "engine/physics.h"

namespace eng {
int layerNamed(std::string_view name) {
    const auto& layers = ins<Project>().collision;
    auto found = std::ranges::find(layers, name);
    return found == layers.end() ? -1 : int(found - layers.begin());
}

std::uint32_t meets(int layer) {
    const auto& table = ins<Project>().meets;
    return layer >= 0 && std::size_t(layer) < table.size() ? table[layer] : 0;
}
}
