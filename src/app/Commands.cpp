#include "app/Commands.h"

#include "engine/play.h"
#include "framework/SceneManager.h"
#include "framework/UIManager.h"
#include "ui/common/GalleryWindow.h"

using Words = eng::Play::Words;

void RegisterCommands() {
    auto& play = eng::ins<eng::Play>();
    auto& windows = Tessel::UIManager::Ins();
    play.action("open", [&windows](const Words& words) { windows.ShowWindowWithName(words.at(0)); });
    play.action("close", [&windows](const Words& words) { windows.Hide(windows.GetWindowWithName(words.at(0))); });
    play.action("gallery", [&windows](const Words& words) {
        windows.ShowWindow<ZavUroz::GalleryPresenter>(words.empty() ? "buttons" : words[0]);
    });
    play.value("window",
               [&windows](const Words& words) { return windows.GetWindowWithName(words.at(0)) ? "open" : "closed"; });
    play.value("scene", [](const Words&) { return eng::ins<eng::Scene>().name(); });
}
