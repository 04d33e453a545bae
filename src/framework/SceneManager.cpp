#include "framework/SceneManager.h"

#include "engine/assets.h"
#include "engine/scene/scene.h"
#include "framework/Calls.h"
#include "framework/UIManager.h"

#include <fmt/format.h>

namespace Tessel {

eng::Task<> BaseScene::ShowTypeLoading(std::string) { co_await eng::nextFrame(); }
eng::Task<> BaseScene::OnLoading() { co_await eng::nextFrame(); }

static void Note(const char* hook, const BaseScene& scene) { Calls::Ins().Add(hook, scene.Name); }

void SceneManager::update(float) {
    if (!current_) return;
    Note("Update", *current_);
    current_->Update();
}

void SceneManager::Request(Make make) {
    next_ = std::move(make);
    if (!switching_) tasks_.start(SwitchAll());
}

eng::Task<> SceneManager::SwitchAll() {
    switching_ = true;
    eng::Defer done{[this] { switching_ = false; }};
    while (next_) {
        try {
            made_ = std::exchange(next_, nullptr);
            co_await Switch(made_);
        } catch (const std::exception& error) {
            eng::log(eng::Level::Exception, fmt::format("The switch of scenes failed: {}", error.what()));
            if (current_) current_->CloseTypeLoading();
        }
    }
}

std::string SceneManager::LeaveScene() {
    if (!current_) return {};
    UIManager::Ins().CleanAll();
    Note("OnExit", *current_);
    eng::guarded([this] { current_->OnExit(); });
    EventController::Ins().send(SceneEvent::Exit, SceneEvent{current_.get()});
    // One of its own calls may have asked for the switch, so it goes at the end of the frame.
    std::shared_ptr<BaseScene> left = std::move(current_);
    left->Tasks.cancel();
    eng::App::current().atFrameEnd([left] {});
    return left->Name;
}

eng::Task<> SceneManager::Switch(Make make) {
    std::string previous = LeaveScene();
    auto scene = make();
    Note("ShowTypeLoading", *scene);
    co_await scene->ShowTypeLoading(previous);
    eng::ins<eng::Time>().scale = 1;
    eng::unloadUnused();

    // The same scene again passes through an empty one, so that the old is gone before the new is built.
    auto& stage = eng::ins<eng::Scene>();
    if (previous == scene->Name) {
        auto transit = stage.load("Scenes/Loading");
        while (!transit->done) co_await eng::nextFrame();
    }
    auto loading = stage.load(scene->Path);
    while (!loading->done) {
        co_await eng::nextFrame();
        scene->SetLocalSceneLoadProgress(loading->progress);
    }

    current_ = std::move(scene);
    eng::Ref<BaseScene> entered(*current_);
    Note("OnEnter", *entered);
    entered->OnEnter();
    EventController::Ins().send(SceneEvent::Enter, SceneEvent{current_.get()});
    co_await eng::nextFrame();
    entered->MainCamera = stage.camera();
    Note("OnLoading", *entered);
    co_await entered->OnLoading();
    Note("OnLoadComplete", *entered);
    entered->CloseTypeLoading();
    entered->OnLoadComplete();
    if (entered->Name == "City") hasEnteredSim_ = true;
}

}
