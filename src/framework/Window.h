#pragma once

#include "engine/ui/ui.h"
#include "framework/Names.h"

#include <typeinfo>

namespace Tessel {
class BaseView;
class IUIPresenter;

// Lowest first. Windows of one layer lie in the order in which they were last shown.
enum class UILayer {
    BaseWin = 0,
    MainTagWin = 50,
    ActiveSum = 100,
    Active = 150,
    ActiveTag = 200,
    PopWin = 300,
    GuideWin = 400,
    TopWin = 500,
    GuideBg = 700,
    LoadingWin = 800,
    GMWin = 900,
    RewardWin = 900,
    SeniorRewardWin = 901,
};

// Once: a closed window is destroyed within a second. Max: it stays until the scene is left.
enum class CacheTime { Once, Max };

// What a window says of itself where it is registered.
struct WindowTraits {
    bool standstill{};   // the battle stands still while it is shown
    int waitsForOpen{};  // taps count only after so many times the length of the transition "Open"
    float deafFor{};     // seconds: touches until then were meant for what lay there
};

struct WindowClass {
    struct Presenter {
        const std::type_info* type;
        std::unique_ptr<IUIPresenter> (*make)();
        void (*openPlain)(IUIPresenter&);  // OnOpened without arguments; null when the window needs some
    };
    template <class P> static Presenter Of();

    WindowClass(const char* name, Presenter presenter, const char* package, UILayer layer, CacheTime cache,
                WindowTraits traits = {});

    const char* name;  // "Mail" for MailPresenter
    Presenter presenter;
    const char* package;
    UILayer layer;
    CacheTime cache;
    WindowTraits traits;
    const WindowClass* next;  // all of them hang in one list, made before main()

    static const WindowClass* First();
    std::unique_ptr<IUIPresenter> Make() const;  // with its view, which loads its package when it is first shown
};

#define WINDOW(Name, ...)                                                                                              \
    static const Tessel::WindowClass Name##WindowClass{#Name, Tessel::WindowClass::Of<Name##Presenter>(), __VA_ARGS__};

// A part of a window's layout that its presenter works with, bound by its path when the window is built. One that the
// layout lacks is logged and replaced by an inert one.
class ChildBase {
public:
    ChildBase(BaseView* view, const char* path);
    ChildBase(const ChildBase&) = delete;
    virtual ~ChildBase() = default;
    virtual void Bind(eng::ui::Component& content) = 0;
    const char* const Path;
};

template <class T> class Child : public ChildBase {
public:
    using ChildBase::ChildBase;
    void Bind(eng::ui::Component& content) override { node_ = &content.get<T>(Path); }
    T* operator->() const { return node_; }
    T& operator*() const { return *node_; }

private:
    T* node_{};
};

// What a window looks like: its package, its place among the others, and the parts that the presenter works with.
class BaseView : public eng::ui::Window {
public:
    BaseView();

    UILayer Layer() const { return class_->layer; }
    CacheTime Cache() const { return class_->cache; }
    const std::vector<ChildBase*>& Children() const { return children_; }

    bool load() override;
    void onInit() override;
    void playShow() override;
    void playHide() override;
    eng::ui::Node* hit(eng::Vec2 local) override;
    void onHidden() override;
    void onUpdate(float dt) override;
    void onCloseTap() override;
    void ended() override;

private:
    friend class ChildBase;
    friend class IUIPresenter;
    friend class UIManager;
    friend struct WindowClass;
    eng::Task<> Opening();
    eng::Task<> Closing();
    bool IsRewarded() const;
    void KeepInSafeArea();

    const WindowClass* class_{};
    IUIPresenter* presenter_{};
    std::vector<ChildBase*> children_;
    std::string package_;  // loaded; empty before
    eng::Sub standstill_;
    eng::Scope closing_;
    bool isOld_{};  // shown again while it closed: what it showed then stays until its new content is there
};

// What a window does. The hooks run in this order: OnCreated once; OnOpened, which each presenter declares with the
// arguments of its window, a frame after each showing; OnUpdate each frame; OnClosed a frame after each closing.
class IUIPresenter : public eng::Tracked {
public:
    virtual BaseView& View() = 0;
    virtual std::string Package() const { return class_->package; }  // windows of timed activities ask their activity
    virtual void OnCreated() {}
    virtual void OnClosed() {}
    virtual void OnDestroyed() {}
    virtual void OnUpdate(float) {}

    const char* Name() const { return class_->name; }
    bool IsLoadDone() const { return loadDone_; }  // open, its opened hook has run
    void Close();                                  // from inside: hides this window

    // Actions that data (the tutorial's tables) may ask for by name. Nothing else can be reached that way.
    void Expose(std::string action, std::function<void()> run) { actions_[std::move(action)] = std::move(run); }
    bool Perform(std::string_view action);  // false: no such action; logged
    // Parts that data may point at by name, where no path leads: the button of the last row that is shown.
    void NamePart(std::string name, std::function<eng::ui::Node*()> find) { parts_[std::move(name)] = std::move(find); }
    eng::ui::Node* FindPart(std::string_view nameOrPath);
    void NameButton(eng::ui::Node& button, std::string part, std::string tap) {  // both for one that is always there
        NamePart(std::move(part), [&button] { return &button; });
        Expose(std::move(tap), [&button] { button.fireClick(); });
    }

protected:
    // The button is deaf until what the tap began has ended, so nothing is claimed twice. Ends with the showing.
    template <class F> void OnTap(eng::ui::Node& node, F run) {
        if constexpr (std::is_same_v<std::invoke_result_t<F>, eng::Task<>>)
            OnTapRun(node, run);
        else
            node.click.set(run);
    }

private:
    friend class BaseView;
    friend class UIManager;
    friend struct WindowClass;
    void OnTapRun(eng::ui::Node& node, std::function<eng::Task<>()> run);
    void Closed();

    const WindowClass* class_{};
    std::function<void()> open_;                           // OnOpened with the arguments of the last showing
    std::vector<std::shared_ptr<eng::Answer<>>> waiters_;  // who waits until this showing has ended
    eng::OrderedMap<std::string, std::function<void()>> actions_;
    eng::OrderedMap<std::string, std::function<eng::ui::Node*()>> parts_;
    bool loadDone_{}, opened_{};
};

template <class ViewT = BaseView> class BasePersenter : public IUIPresenter {
public:
    BaseView& View() override { return *view; }

protected:
    ViewT* const view{new ViewT};  // a node of the UI: the window manager destroys it with the window
};

template <class P> WindowClass::Presenter WindowClass::Of() {
    void (*plain)(IUIPresenter&) = nullptr;
    if constexpr (requires(P & p) { p.OnOpened(); }) plain = [](IUIPresenter& p) { static_cast<P&>(p).OnOpened(); };
    return {&typeid(P), []() -> std::unique_ptr<IUIPresenter> { return std::make_unique<P>(); }, plain};
}

}
