#pragma once

#include "meta/settings/LanguageManager.h"

namespace ZavUroz {

// What a key of the table Language says in the player's language.
inline std::string Text(std::string_view key) { return LanguageManager::Ins().GetString(key); }

}
