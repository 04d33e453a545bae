#include "ui/common/GMWindow.h"

#include "engine/text.h"
#include "framework/SceneManager.h"
#include "framework/UIManager.h"
#include "meta/common/Displays.h"
#include "meta/common/GameConfig.h"
#include "meta/common/GMCommand.h"

#include <fmt/format.h>

namespace ZavUroz {

WINDOW(GM, "GMWin", UILayer::GMWin, CacheTime::Max)

namespace {

constexpr double doubleTap = 0.5;  // seconds

// Testers find a command by its colour.
int ColourOf(const GMCommand& command) {
    enum { City, Battle, Services, Loss, Typed };
    constexpr int services = 19, loss = 23;  // places
    if (command.IsTyped) return Typed;
    if (command.Scene && command.Scene == std::string_view(SceneConfig::CombatSceneName)) return Battle;
    return command.Place < services ? City : command.Place < loss ? Services : Loss;
}

void Fill(eng::ui::Component& button, const GMCommand* command) {
    std::string label = command->Label;
    if (const std::string state = command->State ? command->State() : ""; !state.empty())
        label += fmt::format("<br>当前：[color=#FF0000]{}[/color]", state);
    button.set({{"title", label}, {"state", ColourOf(*command)}});
}

}

void GMPresenter::OnCreated() {
    OnTap(*view->handle, [this] {
        const double now = eng::ins<eng::Time>().realNow;
        if (now - std::exchange(lastTap_, now) >= doubleTap) return;
        view->body->visible = !view->body->visible;
        view->list->redraw();  // what it shows may have changed meanwhile
    });
    OnTap(view->body->get("btn_close"), [this] { view->body->visible = false; });

    std::vector<const GMCommand*> commands;
    for (auto* row = Listed<GMCommand>::first; row; row = row->next) commands.push_back(row);
    std::ranges::sort(commands, {}, &GMCommand::Place);
    view->list->setItems(commands, [this](eng::ui::Component& button, const GMCommand* command) {
        Fill(button, command);
        button.click.set([this, command] {
            Run(*command);
            view->list->redraw();
        });
    });
}

void GMPresenter::Run(const GMCommand& command) {
    const auto* scene = SceneManager::Ins().CurScene();
    if (command.Scene && (!scene || scene->Name != command.Scene)) return;
    Tip tip;
    try {
        command.Run(view->typed->text);
        if (command.IsLast) view->body->visible = false;
        if (command.Done) tip.Content = eng::fill(command.Done, view->typed->text, command.Whom ? command.Whom() : "");
    } catch (const std::runtime_error& error) {
        tip.Content = error.what();
    }
    if (!tip.Content.empty()) Displays::Ins().ShowTip(tip);
}

// A change of scenes may take the panel away meanwhile, and nobody shall lose his reward by that.
eng::Task<> GMPresenter::OpenGMSkipAd() {
    auto& picture = view->content->transition("openAd");
    picture.play();
    co_await eng::delay(int(picture.seconds() * 1000), eng::Clock::Real);
}

void ShowDeveloperPanel() {
    if (eng::ins<CommonConfig>().GMOrderEnable) UIManager::Ins().ShowWindow<GMPresenter>();
}

}
