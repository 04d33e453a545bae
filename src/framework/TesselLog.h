#pragma once

#include "engine/app.h"
#include "engine/fields.h"
#include "framework/Names.h"

namespace Tessel {

// Everybody logs with eng::log. In a game that is sold the switch is off, by IsShowLog in gameSettings.json: then only
// errors are written.
namespace TesselLog {
void SetShown(bool isShown);
inline void Log(std::string_view text) { eng::log(eng::Level::Log, text); }
inline void LogWarning(std::string_view text) { eng::log(eng::Level::Warning, text); }
inline void LogError(std::string_view text) { eng::log(eng::Level::Error, text); }
}

// Developers' channels. DEFAULT and the one that is switched on, by `do log DEV3`, reach the log. With DEFAULT switched
// on all do, with NONE nothing does.
enum class LogKey { NONE = -1, DEFAULT, DEV1, DEV2, DEV3, DEV4, DEV5 };
NAMES(LogKey, NONE, DEFAULT, DEV1, DEV2, DEV3, DEV4, DEV5)
struct LogChannel {  // one for the whole game
    LogKey EnabledKey{LogKey::DEFAULT};
};
namespace Debugger {
void Log(LogKey, std::string_view text);
void LogError(LogKey, std::string_view text);
}

}
