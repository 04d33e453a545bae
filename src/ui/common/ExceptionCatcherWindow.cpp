#include "ui/common/ExceptionCatcherWindow.h"

#include "engine/device/input.h"
#include "framework/SceneManager.h"
#include "framework/UIManager.h"
#include "framework/WindowExample.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(ExceptionCatcher, "ExceptionCatcherWin", UILayer::GMWin, CacheTime::Max)
static const Listed failed{WindowExample{"ExceptionCatcher", [] {
                                             ExceptionCatcher::Ins().AppException =
                                                 "No such row: HeroCfg 506009\n"
                                                 "TableManager::Row\nHeroRoleManager::AddHero\nMailPresenter::Take";
                                             UIManager::Ins().ShowWindow<ExceptionCatcherPresenter>();
                                         }}};

ExceptionCatcher::ExceptionCatcher() {
    logged_ = eng::onLog([this](eng::Level level, std::string_view text, std::string_view stack) {
        if (level != eng::Level::Exception) return;
        AppException = fmt::format("{}\n{}", text, stack);
        eng::App::current().post([this] { Show(); });  // whatever has failed is still at work
    });
    // The change of scenes has closed it with all other windows.
    sceneEntered_ = EventController::Ins().on(SceneEvent::Enter, [this] { Show(); });
}

void ExceptionCatcher::Show() const {
    if (!AppException.empty()) UIManager::Ins().ShowWindow<ExceptionCatcherPresenter>();
}

void ExceptionCatcherPresenter::OnCreated() {
    view->handle->touchBegin.add([this](eng::ui::Touch& touch) {
        grip_ = eng::Vec2{view->box->x, view->box->y} - touch.at;
    });
    OnTap(*view->confirm, [this] {
        ExceptionCatcher::Ins().AppException.clear();
        Close();
    });
}

void ExceptionCatcherPresenter::OnUpdate(float) {
    view->message->text = ExceptionCatcher::Ins().AppException;
    const auto& input = eng::ins<eng::Input>();
    if (!input.held) grip_.reset();
    if (!grip_) return;
    const eng::Vec2 corner = eng::ins<eng::ui::Ui>().root().fromScreen(input.at) + *grip_;
    view->box->x = corner.x;
    view->box->y = corner.y;
}

}
