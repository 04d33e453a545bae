#include "framework/Calls.h"

#include <fmt/format.h>

namespace Tessel {

void Calls::Start(bool eachFrame) {
    text_.clear();
    hook_.clear();
    frame_ = -1;
    isWriting_ = true;
    eachFrame_ = eachFrame;
}

std::string Calls::Stop() {
    isWriting_ = false;
    return std::exchange(text_, {});
}

void Calls::Add(std::string_view hook, std::string_view who) {
    if (!isWriting_ || (!eachFrame_ && hook.ends_with("Update"))) return;
    const long frame = eng::ins<eng::Time>().frame;
    if (eachFrame_ && std::exchange(frame_, frame) != frame) {
        text_ += "\n  frame";
        hook_.clear();
    }
    if (std::exchange(hook_, hook) != hook) text_ += fmt::format("\n    {}:", hook);
    text_ += fmt::format(" {}", who);
}

}
