#pragma once

#include "framework/GameFacade.h"
#include "framework/Window.h"

#include <map>
#include <typeindex>

namespace Tessel {

// Opens, stacks, keeps and destroys all windows. There is at most one window of each class.
class UIManager : public eng::Module {
public:
    UIManager();
    ~UIManager() override;
    static UIManager& Ins() { return eng::ins<UIManager>(); }

    // Opens the window, or raises it when it is open already: it then keeps what it shows. Null when it can't be built.
    template <class P, class... A> P* ShowWindow(A... args) {
        auto* presenter = static_cast<P*>(Find(typeid(P)));
        if (!presenter) return nullptr;
        return Show(*presenter, [presenter, args...] { presenter->OnOpened(args...); }) ? presenter : nullptr;
    }
    // The same, and ends when that showing has ended.
    template <class P, class... A> eng::Task<> ShowWindowAsync(A... args) {
        return Closing(ShowWindow<P>(std::move(args)...));
    }
    // For what can only be shown one after another: waits until the window is free, and ends when it has closed again.
    template <class P, class... A> eng::Task<> ShowInTurn(A... args) {
        while (auto* window = GetWindow<P>()) co_await Closing(window);
        co_await ShowWindowAsync<P>(std::move(args)...);
    }
    template <class P> P* GetWindow() const { return static_cast<P*>(OpenWindow(typeid(P))); }
    template <class P> void HideWindow() { Hide(OpenWindow(typeid(P))); }

    // By registered name, "Mail" for MailPresenter: for data and play scripts. Null when unknown or not open.
    IUIPresenter* ShowWindowWithName(std::string_view name);
    IUIPresenter* GetWindowWithName(std::string_view name) const;
    void Hide(IUIPresenter*);
    void HideAll(UILayer);

    bool IsOnlyCityView(UILayer from = {}) const;  // nothing but the plain city screen is open, from that layer on
    bool IsOnlyXMainView() const;                  // nothing but the plain battle is open
    void CleanAll();                               // destroys all windows and removes all packages

    void update(float dt) override;
    void endAll() override;  // what windows wait for ends while all that it uses is still there

private:
    IUIPresenter* Find(const std::type_info&);  // open, kept or new; null when not registered
    IUIPresenter* OpenWindow(std::type_index) const;
    bool Show(IUIPresenter&, std::function<void()> open);
    static eng::Task<> Closing(IUIPresenter*);
    void Restack();
    bool IsCovered(IUIPresenter&) const;
    bool OnlyOpen(std::initializer_list<std::string_view> names, UILayer from = {}) const;
    void Destroy(std::type_index);

    std::map<std::type_index, std::unique_ptr<IUIPresenter>> windows_;  // open and kept
    std::vector<IUIPresenter*> open_;                                   // in the order in which they were last shown
    float untilSweep_{1};
};

}
