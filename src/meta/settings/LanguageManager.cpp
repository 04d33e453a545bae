#include "meta/settings/LanguageManager.h"

#include "data/TableManager.h"
#include "engine/ui/ui.h"
#include "meta/common/GameConfig.h"
#include "meta/settings/Languages.h"
#include "meta/settings/SettingManager.h"
#include "meta/tables/TextTables.h"

#include <fmt/format.h>

namespace MainGame {
using namespace ZavUroz;

LanguageManager::LanguageManager() {
    const auto forced = Language(eng::ins<CommonConfig>().InitLanguage);
    language_ = eng::nameOf(forced).empty() ? GetSystemLanguage() : forced;
    SetLanguageFont(language_);
    eng::ins<eng::ui::Ui>().translate = [this](std::string_view key) { return GetString(key); };
}

void LanguageManager::Init() {
    auto& settings = SettingManager::Ins();
    int forced = eng::ins<CommonConfig>().InitLanguage;
    if (forced >= 0) settings.SetLanguageType(Language(forced));
    language_ = settings.GetLanguageType();
}

void LanguageManager::EnterScene(BaseScene*) { language_ = SettingManager::Ins().GetLanguageType(); }

// Each language has the column of its name.
template <class Row> void LanguageManager::Read(Book& book) {
    const auto& rows = TableManager::Ins().Rows<Row>();
    book.reserve(rows.size());
    for (int language = 0; language < languageCount; language++)
        if (const auto* column = eng::findField(eng::fieldsOf<Row>(), eng::nameOf(Language(language))))
            for (const Row& row : rows)
                book[row.Key][std::size_t(language)] = *static_cast<const std::string*>(eng::memberOf(&row, *column));
}

template <class Row>
std::string LanguageManager::Find(Book& book, std::string_view key, Language language, bool isLogged) {
    if (book.empty()) Read<Row>(book);
    if (auto found = book.find(key); found != book.end()) return std::string(found->second[std::size_t(language)]);
    if (isLogged) eng::log(eng::Level::Error, fmt::format("Key = {} 的多语言表中未找到对应配置。 (no such text)", key));
    return std::string(key) + "多语言Error";
}

std::string LanguageManager::GetString(std::string_view key) {
    return Find<LanguageCfg>(texts_, key, language_, false);
}
std::string LanguageManager::GetString(std::string_view key, Language language) {
    return Find<LanguageCfg>(texts_, key, language);
}
std::string LanguageManager::GetTaskString(std::string_view key) {
    return Find<TaskLanguageCfg>(tasks_, key, language_);
}
std::string LanguageManager::GetGuideString(std::string_view key) {
    return Find<GuideLanguageCfg>(guide_, key, language_);
}
std::string LanguageManager::GetStoryString(std::string_view key) {
    return Find<StoryLanguageCfg>(stories_, key, language_);
}

}
