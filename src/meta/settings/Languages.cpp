#include "meta/settings/Languages.h"

#include "engine/assets.h"
#include "engine/device/device.h"

namespace MainGame {

static constexpr LanguageInfo languages[] = {
    {"en", "en", "Font_English", "title", "LANGUAGEWIN_ENGLISH"},
    {"zh", "zh-Hant", "Font_Chinese", "title_Chinese", "LANGUAGEWIN_SIMPLIFIED_CHINESE"},
    {"ms", "ms", "Font_Malay", "title", "LANGUAGEWIN_MALAY"},
    {"vi", "vi", "Font_Vietnamese", "title_Vietnamese", "LANGUAGEWIN_Vietnamese"},
    {"th", "th", "Font_Thai", "title_Thai", "LANGUAGEWIN_THAI"},
    {"id", "in", "Font_Indonesian", "title", "LANGUAGEWIN_INDONESIAN"},
};
static_assert(std::size(languages) == languageCount);

const LanguageInfo& InfoOf(LanguageEnum language) { return languages[int(language)]; }

std::optional<LanguageEnum> LanguageOf(std::string_view device) {
    for (const auto& row : languages)
        if (device.starts_with(row.Device)) return LanguageEnum(&row - languages);
    return std::nullopt;
}

LanguageEnum GetSystemLanguage() {
    const std::string& device = eng::ins<eng::Device>().language;
    const auto language = LanguageOf(device).value_or(LanguageEnum::English);
    // Malay is written for Malaysia. Elsewhere the game begins in English.
    const bool isElsewhere = language == LanguageEnum::Malay && device != "ms" && device != "ms-MY";
    return isElsewhere ? LanguageEnum::English : language;
}

void SetLanguageFont(LanguageEnum language) {
    auto& fonts = eng::ins<eng::Fonts>();
    fonts.standard = InfoOf(language).Font;
    fonts.title = InfoOf(language).Title;
}

}
