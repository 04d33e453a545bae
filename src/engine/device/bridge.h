#pragma once

#include "engine/app.h"

#include <map>
#include <span>
#include <variant>

namespace eng {

struct Foreign;
using ForeignPtr = std::shared_ptr<Foreign>;
using Value = std::variant<std::monostate, bool, std::int64_t, double, std::string, ForeignPtr>;

// An object that lives on the device's side: a class with its static methods, an instance, or a listener of ours.
struct Foreign {
    virtual ~Foreign() = default;
    virtual Value call(std::string_view method, std::span<const Value>) = 0;
};

// The way to the device's own classes. Answers reach the main thread in the third stage of a frame, in order,
// whatever thread the device used. On a desktop the classes are those of SimSdk; a phone build replaces this class
// alone.
class Bridge {
public:
    using Heard = std::function<void(std::string_view method, std::span<const Value>)>;

    ForeignPtr type(std::string_view className);  // its static methods; null when absent
    Value callStatic(std::string_view className, std::string_view method, std::vector<Value> = {});
    ForeignPtr instance(std::string_view className);  // the only one of a class; null when absent
    ForeignPtr activity();                            // the first argument of most calls
    ForeignPtr listener(std::string_view interfaceName, Heard);
    void provide(std::string className, ForeignPtr);

private:
    std::map<std::string, ForeignPtr, std::less<>> types_;
    ForeignPtr activity_;
};

template <class T> T valueOr(std::span<const Value> arguments, std::size_t index, T otherwise = {}) {
    const T* value = index < arguments.size() ? std::get_if<T>(&arguments[index]) : nullptr;
    return value ? *value : otherwise;
}

}
