#include "ui/common/ChapterInterludeWindow.h"

#include "framework/PathConfig.h"
#include "framework/SceneManager.h"
#include "framework/UIManager.h"
#include "meta/common/GameConfig.h"
#include "meta/settings/LanguageManager.h"
#include "meta/settings/SoundManager.h"
#include "meta/tables/ActivityTables.h"
#include "meta/tasks/TaskManager.h"

namespace ZavUroz {

WINDOW(ChapterInterlude, "ChapterInterludeWin", UILayer::TopWin, CacheTime::Once, {.waitsForOpen = 1})

void ChapterInterludePresenter::OnCreated() {
    view->content->click.set([this] { Close(); });
}

void ChapterInterludePresenter::OnOpened() {
    SoundManager::Ins().PlayBgm(SoundNameDefine::StorySound, true);
    const auto* chapter = TaskManager::Ins().GetChapter();
    if (!chapter) return Close();
    const auto text = [](std::string_view key) { return LanguageManager::Ins().GetTaskString(key); };
    view->content->set({{"card/plate/title", text(chapter->SortLanguage)},
                        {"card/text_title", text(chapter->NameLanguage)},
                        {"card/text_story", text(chapter->StoryLanguage)}});
    if (auto* picture = eng::ins<eng::ui::Ui>().create(PathDF::ChapterInterludeWin + chapter->Picture))
        view->content->get<eng::ui::Component>("card/loader_mask").add(*picture);
}

void ChapterInterludePresenter::OnClosed() {
    const auto* scene = SceneManager::Ins().CurScene();
    if (!scene) return;
    const bool isCity = scene->Name == SceneConfig::SimSceneName;
    if (isCity || scene->Name == SceneConfig::CombatSceneName)
        SoundManager::Ins().PlayBgm(isCity ? SoundNameDefine::BackgroundMusic : SoundNameDefine::BattleBackgroundMusic,
                                    true);
}

eng::Task<bool> ShowChapter() {
    if (!TaskManager::Ins().GetChapter()) co_return false;
    co_await UIManager::Ins().ShowWindowAsync<ChapterInterludePresenter>();
    co_return true;
}

}
