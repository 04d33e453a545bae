#include "framework/TesselLog.h"

#include "engine/log.h"

namespace Tessel {
namespace {

bool Heard(LogKey key) {
    const LogKey enabled = eng::ins<LogChannel>().EnabledKey;
    if (enabled == LogKey::NONE) return false;
    return enabled == LogKey::DEFAULT || key == LogKey::DEFAULT || key == enabled;
}

}

void TesselLog::SetShown(bool isShown) { eng::App::logBook()->onlyErrors = !isShown; }

void Debugger::Log(LogKey key, std::string_view text) {
    if (Heard(key)) TesselLog::Log(text);
}

void Debugger::LogError(LogKey key, std::string_view text) {
    if (Heard(key)) TesselLog::LogError(text);
}

}
