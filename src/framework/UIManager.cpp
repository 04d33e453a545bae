#include "framework/UIManager.h"

#include "engine/play/play.h"

#include <fmt/format.h>

namespace Tessel {
namespace {

const WindowClass* Registered(auto holds) {
    for (auto* row = WindowClass::First(); row; row = row->next)
        if (holds(*row)) return row;
    return nullptr;
}

const WindowClass* Named(std::string_view name) {
    return Registered([name](const WindowClass& row) { return row.name == name; });
}

}

UIManager::UIManager() {
    eng::ins<eng::ui::Ui>().root().resized.add([this] {
        for (auto& [type, window] : windows_)
            if (window->View().content) window->View().KeepInSafeArea();
    });
    eng::ins<eng::Play>().window = [this](std::string_view name) -> eng::Play::Found {
        for (auto& [type, window] : windows_)
            if (window->Name() == name && window->View().parent())  // also while it still closes
                return {window->View().content, window->View().shown() && window->IsLoadDone() && !IsCovered(*window)};
        return {};
    };
    eng::ins<eng::Play>().windowNames = [] {
        std::vector<std::string> names;
        for (auto* row = WindowClass::First(); row; row = row->next) names.push_back(row->name);
        return names;
    };
}

UIManager::~UIManager() { CleanAll(); }

IUIPresenter* UIManager::Find(const std::type_info& type) {
    if (auto window = windows_.find(type); window != windows_.end()) return window->second.get();
    auto* row = Registered([&type](const WindowClass& row) { return *row.presenter.type == type; });
    if (!row) {
        eng::log(eng::Level::Error, fmt::format("{} is not registered as a window", eng::typeName(type)));
        return nullptr;
    }
    return (windows_[type] = row->Make()).get();
}

IUIPresenter* UIManager::OpenWindow(std::type_index type) const {
    auto window = windows_.find(type);
    if (window == windows_.end()) return nullptr;
    return std::ranges::count(open_, window->second.get()) ? window->second.get() : nullptr;
}

bool UIManager::Show(IUIPresenter& presenter, std::function<void()> open) {
    presenter.open_ = std::move(open);
    std::erase(open_, &presenter);
    open_.push_back(&presenter);  // before it is shown: who has waited for it goes on then, and must find it taken
    presenter.View().show();
    if (!presenter.View().content) {
        eng::log(eng::Level::Error,
                 fmt::format("Window {} can't be built: package {}", presenter.Name(), presenter.Package()));
        Destroy(*presenter.class_->presenter.type);
        return false;
    }
    Restack();
    eng::ins<eng::Events>().send(TesselEventConfig::OpenWindow, {&presenter});
    return true;
}

// The window shown last stands on top of all. Those that still close keep their place in their layer.
void UIManager::Restack() {
    auto& root = eng::ins<eng::ui::Ui>().root();
    std::vector<BaseView*> views;
    for (auto* node : root.children())
        if (auto* view = dynamic_cast<BaseView*>(node)) views.push_back(view);
    std::ranges::stable_sort(views, {}, &BaseView::Layer);
    for (int i = 0; auto* view : views) root.setIndex(*view, i++);
}

eng::Task<> UIManager::Closing(IUIPresenter* presenter) {
    auto closed = std::make_shared<eng::Answer<>>();
    if (presenter)
        presenter->waiters_.push_back(closed);
    else
        closed->give();
    return [](std::shared_ptr<eng::Answer<>> closed) -> eng::Task<> { co_await closed->get(); }(closed);
}

IUIPresenter* UIManager::ShowWindowWithName(std::string_view name) {
    auto* row = Named(name);
    if (!row || !row->presenter.openPlain) {
        eng::log(eng::Level::Error, fmt::format("There is no window {} that opens by its name alone", name));
        return nullptr;
    }
    auto* presenter = Find(*row->presenter.type);
    return Show(*presenter, [presenter, row] { row->presenter.openPlain(*presenter); }) ? presenter : nullptr;
}

IUIPresenter* UIManager::GetWindowWithName(std::string_view name) const {
    for (auto* window : open_)
        if (window->Name() == name) return window;
    return nullptr;
}

void UIManager::Hide(IUIPresenter* presenter) {
    if (!presenter || !std::erase(open_, presenter)) return;
    presenter->View().hide();
    eng::ins<eng::Events>().send(TesselEventConfig::CloseWindow, {presenter});
}

void UIManager::HideAll(UILayer layer) {
    for (auto* window : std::vector(open_))
        if (window->View().Layer() == layer) Hide(window);
}

// Something is loading, or a dialog asks: nothing below takes a touch.
bool UIManager::IsCovered(IUIPresenter& window) const {
    if (window.View().Layer() >= UILayer::LoadingWin) return false;
    return std::ranges::any_of(open_, [](auto* other) { return other->View().Layer() == UILayer::LoadingWin; });
}

bool UIManager::OnlyOpen(std::initializer_list<std::string_view> names, UILayer from) const {
    return std::ranges::all_of(open_, [names, from](auto* window) {
        return window->View().Layer() < from || std::ranges::count(names, window->Name()) > 0;
    });
}

bool UIManager::IsOnlyCityView(UILayer from) const {
    return OnlyOpen({"City", "MainLevel", "GM", "RewardAnim", "TipHud", "MainTag"}, from);
}

// The hint about a bond stays open, unseen, once its button was held.
bool UIManager::IsOnlyXMainView() const {
    return OnlyOpen({"XMain", "GM", "RewardAnim", "TipHud", "Guide", "BondsSkillPop"});
}

// A window may be destroyed by what one of its own buttons began, so the presenter goes at the end of the frame.
void UIManager::Destroy(std::type_index type) {
    auto window = windows_.extract(type);
    if (window.empty()) return;
    std::erase(open_, window.mapped().get());
    std::shared_ptr<IUIPresenter> presenter = std::move(window.mapped());
    presenter->Closed();
    presenter->View().destroy();
    presenter->OnDestroyed();
    eng::App::current().atFrameEnd([presenter] {});
}

void UIManager::CleanAll() {
    while (!windows_.empty()) Destroy(windows_.begin()->first);
    eng::ins<eng::ui::Ui>().removeAllPackages();
}

// The game is closed, not a window in it: nobody goes on as if the player had left it.
void UIManager::endAll() {
    for (auto& [type, window] : windows_) window->waiters_.clear();
    CleanAll();
}

void UIManager::update(float dt) {
    if ((untilSweep_ -= dt) > 0) return;
    untilSweep_ = 1;
    std::vector<std::type_index> unused;
    for (auto& [type, window] : windows_)
        if (window->View().Cache() == CacheTime::Once && !window->View().parent()) unused.push_back(type);
    for (auto type : unused) Destroy(type);
}

}
