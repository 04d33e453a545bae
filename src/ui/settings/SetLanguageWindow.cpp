#include "ui/settings/SetLanguageWindow.h"

#include "framework/SceneManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/settings/SettingManager.h"

namespace ZavUroz {

WINDOW(SetLanguage, "SelectLangWin", UILayer::PopWin, CacheTime::Once, {.waitsForOpen = 1})

void SetLanguagePresenter::OnOpened() {
    marked_ = SettingManager::Ins().GetLanguageType();
    view->list->setCount(languageCount, [this](eng::ui::Component& row, int index) {
        const auto language = LanguageEnum(index);
        const auto& info = InfoOf(language);
        auto& name = row.get<eng::ui::Text>("title_lang");
        name.font = info.Font;
        name.text = LanguageManager::Ins().GetString(info.NameKey, language);
        row.set("status", language == marked_);
        row.click.set([this, language] {
            marked_ = language;
            view->list->redraw();
        });
    });
    OnTap(*view->submit, [this] {
        if (SettingManager::Ins().SetLanguageType(marked_)) SceneManager::Ins().ReloadScene();
    });
}

}
