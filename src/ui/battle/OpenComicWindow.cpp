#include "ui/battle/OpenComicWindow.h"

#include "engine/draw/paint.h"
#include "framework/SceneManager.h"
#include "framework/UIManager.h"
#include "meta/settings/LanguageManager.h"
#include "ui/city/SwitchSceneWindow.h"

#include <fmt/format.h>

namespace DAded {

WINDOW(XOpenComic, "X_OpenComicWin", UILayer::GuideBg, CacheTime::Max)

namespace {
constexpr int pages = 4, cloudy = 1000;  // ms

// The clouds cover the screen: the comic makes room for the battle.
eng::Task<> Leave() {
    UIManager::Ins().HideWindow<XOpenComicPresenter>();
    co_await eng::delay(cloudy, eng::Clock::Real);
    UncoverScreen();
}
}

void XOpenComicPresenter::OnCreated() {
    OnTap(*view->tap, [this] { Skip(); });
}

void XOpenComicPresenter::OnOpened() {
    page_ = 0;
    eng::ins<eng::Painter>().takeTime();
    NextPage();
}

eng::ui::Transition& XOpenComicPresenter::Page() { return view->pages->transition(fmt::format("anim{}", page_)); }

void XOpenComicPresenter::NextPage() {
    if (++page_ > pages) {
        UIManager::Ins().ShowWindow<SwitchScenePresenter>([] {
            if (auto* scene = SceneManager::Ins().CurScene()) scene->Tasks.start(Leave());
        });
        return;
    }
    view->pages->set(fmt::format("n{}/caption/text", page_),
                     LanguageManager::Ins().GetString(fmt::format("StoryStart_{}", page_)));
    view->progress->value = 100. * page_ / pages;
    Page().play([this] { NextPage(); });
}

void XOpenComicPresenter::Skip() {
    if (!Page().playing()) return;
    Page().stop();
    NextPage();
}

}
