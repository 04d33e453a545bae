#pragma once

#include "framework/GameFacade.h"

#include <optional>

namespace MainGame {

// What goes with a language.
struct LanguageInfo {
    const char* Device;   // how the language of a device that speaks it begins
    const char* Code;     // for servers and the device SDK
    const char* Font;     // of project.xml
    const char* Title;    // the font of its titles
    const char* NameKey;  // text key
};
const LanguageInfo& InfoOf(LanguageEnum);
std::optional<LanguageEnum> LanguageOf(std::string_view device);  // "th", "zh-Hant", "ms-MY"

LanguageEnum GetSystemLanguage();    // the device's, else English
void SetLanguageFont(LanguageEnum);  // for titles, and for all texts without a font of their own

}
