#pragma once

#include "engine/app.h"

#include <fmt/format.h>

namespace Tessel {

// Developers' channels. The one that is switched on, and DEFAULT, reach the log; NONE silences all.
enum class LogKey { NONE = -1, DEFAULT, DEV1, DEV2, DEV3, DEV4, DEV5 };

struct LogSwitches {  // one for the whole game
    bool IsShowLog{true};
    LogKey EnabledKey{LogKey::DEFAULT};
};

// What developers read. An error is written in a developer's run even when the log is switched off.
namespace TesselLog {
void Log(std::string_view text);
void LogWarning(std::string_view text);
void LogError(std::string_view text);
}

namespace Debugger {
void Log(LogKey, std::string_view text);
void LogError(LogKey, std::string_view text);
}

}
