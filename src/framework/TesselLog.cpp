#include "framework/TesselLog.h"

#include "engine/device/device.h"

namespace Tessel {
namespace {

bool Shown() { return eng::ins<LogSwitches>().IsShowLog; }

bool Heard(LogKey key) {
    LogKey enabled = eng::ins<LogSwitches>().EnabledKey;
    if (enabled == LogKey::NONE) return false;
    return enabled == LogKey::DEFAULT || key == LogKey::DEFAULT || key == enabled;
}

}

void TesselLog::Log(std::string_view text) {
    if (Shown()) eng::log(eng::Level::Log, text);
}

void TesselLog::LogWarning(std::string_view text) {
    if (Shown()) eng::log(eng::Level::Warning, text);
}

void TesselLog::LogError(std::string_view text) {
    if (Shown() || eng::ins<eng::Device>().editor) eng::log(eng::Level::Error, text);
}

void Debugger::Log(LogKey key, std::string_view text) {
    if (Heard(key)) TesselLog::Log(text);
}

void Debugger::LogError(LogKey key, std::string_view text) {
    if (Heard(key)) TesselLog::LogError(text);
}

}
