#include "data/DataBlock.h"

#include <nlohmann/json.hpp>

namespace Tessel {

DataBlock::DataBlock(std::string name, int compatibleVer)
    : Name(std::move(name)), CompatibleVer(compatibleVer), ver_(std::max(compatibleVer, 0)) {}

std::string DataBlock::ToJSON() const {
    std::string json = "{\"Name\":" + eng::toJson(Name) + ",\"CompatibleVer\":" + std::to_string(CompatibleVer) +
                       ",\"Ver\":" + std::to_string(ver_);
    for (const auto& member : members_) {
        json += ',' + eng::toJson(member.name) + ':';
        eng::writeJson(json, member.value, member.type);
    }
    return json += '}';
}

// A member that is missing or cannot be read keeps its value, and costs nothing but itself.
void DataBlock::Read(const eng::Json& stored, int ver) {
    for (const auto& member : members_)
        if (const auto value = stored.find(member.name); value != stored.end())
            eng::readJson(*value, member.value, member.type);
    ver_ = ver;
    if (ver_ >= CompatibleVer) return;
    if (OnCompatible(stored, ver_))
        ver_ = CompatibleVer;
    else
        eng::log(eng::Level::Warning,
                 "兼容老数据失败 OnCompatible Value:" + stored.dump() + " (it keeps its old layout)");
}

}
