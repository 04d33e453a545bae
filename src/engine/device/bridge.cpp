#include "engine/device/bridge.h"

#include "engine/device/sim_sdk.h"

#include <fmt/format.h>

namespace eng {
namespace {

struct Activity : Foreign {
    Value call(std::string_view, std::span<const Value>) override { return {}; }
};

struct Listener : Foreign {
    explicit Listener(Bridge::Heard heard) : heard(std::make_shared<Bridge::Heard>(std::move(heard))) {}

    Value call(std::string_view method, std::span<const Value> arguments) override {
        App::current().post(
            [heard = heard, method = std::string(method),
             arguments = std::vector<Value>(arguments.begin(), arguments.end())] { (*heard)(method, arguments); });
        return {};
    }

    std::shared_ptr<Bridge::Heard> heard;
};

}

ForeignPtr Bridge::type(std::string_view className) {
    if (auto found = types_.find(className); found != types_.end()) return found->second;
    return ins<SimSdk>().type(className);
}

Value Bridge::callStatic(std::string_view className, std::string_view method, std::vector<Value> arguments) {
    if (auto found = type(className)) return found->call(method, arguments);
    log(Level::Error, fmt::format("The device has no class {}", className));
    return {};
}

ForeignPtr Bridge::instance(std::string_view className) {
    const Value found = callStatic(className, "getInstance");
    return valueOr<ForeignPtr>({&found, 1}, 0);
}

ForeignPtr Bridge::activity() {
    if (!activity_) activity_ = std::make_shared<Activity>();
    return activity_;
}

ForeignPtr Bridge::listener(std::string_view, Heard heard) { return std::make_shared<Listener>(std::move(heard)); }

void Bridge::provide(std::string className, ForeignPtr type) { types_[std::move(className)] = std::move(type); }

}
