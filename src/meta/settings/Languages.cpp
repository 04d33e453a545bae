#include "meta/settings/Languages.h"

#include "engine/assets.h"
#include "engine/device/device.h"

namespace MainGame {
using Tessel::LanguageEnum;

static constexpr LanguageInfo languages[] = {
    {"en", "en", "Font_English", "LANGUAGEWIN_ENGLISH", true},
    {"zh", "zh-Hant", "Font_Chinese", "LANGUAGEWIN_SIMPLIFIED_CHINESE"},
    {"ms", "ms", "Font_Malay", "LANGUAGEWIN_MALAY"},
    {"vi", "vi", "Font_Vietnamese", "LANGUAGEWIN_Vietnamese"},
    {"th", "th", "Font_Thai", "LANGUAGEWIN_THAI"},
    {"id", "in", "Font_Indonesian", "LANGUAGEWIN_INDONESIAN"},
};

const LanguageInfo& InfoOf(LanguageEnum language) { return languages[int(language)]; }

std::optional<LanguageEnum> LanguageOf(std::string_view device) {
    for (const auto& row : languages)
        if (device.starts_with(row.Device)) return LanguageEnum(&row - languages);
    return std::nullopt;
}

LanguageEnum GetSystemLanguage() {
    const auto language = LanguageOf(eng::ins<eng::Device>().language);
    return language && InfoOf(*language).IsComplete ? *language : LanguageEnum::English;
}

void SetLanguageFont(LanguageEnum language) { eng::ins<eng::Fonts>().standard = InfoOf(language).Font; }

}
