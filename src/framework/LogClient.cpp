#include "framework/LogClient.h"

#include "engine/device/device.h"
#include "engine/fields.h"
#include "engine/http.h"

#include <fmt/format.h>

namespace Tessel {
namespace {

struct LogContent {
    std::string Device, LogInfo, StackTrace, LogType;
};
FIELDS(LogContent, Device, LogInfo, StackTrace, LogType)

constexpr const char* levels[] = {"Error", "Assert", "Warning", "Log", "Exception"};
constexpr const char* kinds[] = {"Unknown", "Handheld", "Console", "Desktop"};

// A line that can't be sent is lost: telling the log about it would only make more lines.
eng::Task<> Send(eng::Request request) { co_await eng::send(std::move(request)); }

}

void LogClient::Init(std::string url, bool isSend) {
    auto& device = eng::ins<eng::Device>();
    url_ = std::move(url);
    if (device_.empty()) device_ = fmt::format("{}_{}_{}", device.model, device.name, kinds[int(device.kind)]);
    lines_.off();
    if (!isSend || device.kind == eng::DeviceKind::Handheld) return;
    lines_ = eng::onLog([this](eng::Level level, std::string_view text, std::string_view stack) {
        // Requests can be logged, by their address without its query, and this would go on for ever.
        if (text.starts_with(url_.substr(0, url_.find('?')))) return;
        if (level == eng::Level::Exception) stack = {};  // who caught it is no news
        LogContent line{device_, std::string(text), std::string(stack), levels[int(level)]};
        eng::Request request{.url = url_, .method = "POST", .body = eng::toJson(line)};
        request.type = "application/json; charset=utf8";
        request.timeout = 5;
        request.retries = 0;
        sending_.start(Send(std::move(request)));
    });
}

void LogClient::OnDestory() {
    lines_.off();
    sending_.cancel();
}

}
