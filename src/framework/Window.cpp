#include "framework/Window.h"

#include "framework/Calls.h"
#include "framework/UIManager.h"

#include <fmt/format.h>

namespace Tessel {
namespace {

// Made before main() by the windows' own files, and only read from then on.
const WindowClass* firstWindowClass;

void Try(const IUIPresenter& presenter, const char* hook, const std::function<void()>& call) {
    Calls::Ins().Add(hook, presenter.Name());
    try {
        call();
    } catch (const std::exception& error) {
        eng::log(eng::Level::Exception,
                 fmt::format("Window {} failed in {}: {}", presenter.Name(), hook, error.what()));
    }
}

// A bar below the screen's lower edge strip reaches this much above it.
constexpr float bottomBarHeight = 176;

constexpr float shadeComes = .15f;  // seconds at the beginning of "Open"

// How many windows have been shown, but will only be seen in the next frame.
auto Unseen() {
    return std::ranges::count_if(eng::ins<eng::ui::Ui>().root().children(), [](const eng::ui::Node* node) {
        const auto* view = dynamic_cast<const BaseView*>(node);
        return view && view->shown() && !view->content->visible;
    });
}

}

WindowClass::WindowClass(const char* name, Presenter presenter, const char* package, UILayer layer, CacheTime cache,
                         WindowTraits traits)
    : name(name),
      presenter(presenter),
      package(package),
      layer(layer),
      cache(cache),
      traits(traits),
      next(firstWindowClass) {
    firstWindowClass = this;
}

const WindowClass* WindowClass::First() { return firstWindowClass; }

std::unique_ptr<IUIPresenter> WindowClass::Make() const {
    auto made = presenter.make();
    BaseView& view = made->View();
    view.name = name;
    view.class_ = made->class_ = this;
    view.presenter_ = made.get();
    return made;
}

ChildBase::ChildBase(BaseView* view, const char* path) : Path(path) { view->children_.push_back(this); }

BaseView::BaseView() = default;

// At once, and not when the view is freed: the next window may load the same package in between.
void BaseView::ended() {
    Window::ended();
    if (!package_.empty()) eng::ins<eng::ui::Ui>().removePackage(std::exchange(package_, {}));
}

bool BaseView::load() {
    auto& ui = eng::ins<eng::ui::Ui>();
    std::string package = presenter_->Package();
    if (!ui.loadPackage(package)) return false;
    package_ = package;
    content = ui.create(fmt::format("ui://{}/Main", package));
    return content;
}

void BaseView::onInit() {
    for (auto* child : children_) {
        if (!content->find(child->Path))
            eng::log(eng::Level::Error, fmt::format("Window {} has no part \"{}\"", presenter_->Name(), child->Path));
        eng::guarded([&] { child->Bind(*content); });  // the others are there all the same
    }
    KeepInSafeArea();
    Try(*presenter_, "OnCreated", [this] { presenter_->OnCreated(); });
}

void BaseView::KeepInSafeArea() {
    auto& root = eng::ins<eng::ui::Ui>().root();
    if (auto* bar = content->find("ResBar"))
        bar->y = root.safeTop() > 0 ? root.safeTop() : bar->place(eng::ui::Axis::Y).offset;
    if (auto* bar = content->find("BottomBar")) bar->give(eng::ui::Axis::Y, root.safeBottom() + bottomBarHeight);
}

void BaseView::playShow() {
    content->visible = isOld_ = closing_.busy();
    closing_.cancel();
    presenter_->Closed();
    if (class_->traits.standstill) standstill_ = eng::ins<eng::Time>().pause();
    tasks.start(Opening());
}

eng::Task<> BaseView::Opening() {
    co_await eng::nextFrame();
    content->transition("Close").stop();  // or it would fade away while it is shown again
    presenter_->opened_ = true;
    const auto onOpened = std::exchange(presenter_->open_, nullptr);  // it may show this window again, or close it
    Try(*presenter_, "OnOpened", onOpened);
    if (!shown()) co_return;
    content->visible = true;
    content->settle();  // what moves in begins beside its place, not on it
    auto& open = content->transition("Open");
    open.play(1, {}, std::exchange(isOld_, false) ? shadeComes : 0);  // its shade may still be there
    const auto& traits = class_->traits;
    const float deafFor = std::max(traits.deafFor, float(traits.waitsForOpen) * open.seconds());
    if (deafFor > 0) co_await eng::delay(int(deafFor * 1000), eng::Clock::Real);
    presenter_->loadDone_ = true;
}

void BaseView::playHide() {
    standstill_.off();
    closing_.start(Closing());
}

eng::Task<> BaseView::Closing() {
    auto& transition = content->transition("Close");
    if (transition.seconds() > 0) {
        transition.play();
        co_await transition.finished();
    } else {
        co_await eng::nextFrame();
    }
    // Whoever has waited for this may show the next window, which is seen a frame later. Until then this one stays, or
    // all that lies below them would flash up in between.
    const auto before = Unseen();
    const bool isAwaited = !presenter_->waiters_.empty();  // what he buys now is shown in the next frame
    presenter_->Closed();
    if (shown()) co_return;
    if (!IsRewarded() && (isAwaited || Unseen() > before)) co_await eng::nextFrame();
    if (IsRewarded()) {  // it fades as their shade comes, or there would be two of them for a moment
        const float alpha = content->alpha;
        const eng::Defer back{[this, alpha] { content->alpha = alpha; }};
        for (float left = shadeComes; left > 0; left -= eng::ins<eng::Time>().realDt) {
            content->alpha = alpha * left / shadeComes;
            co_await eng::nextFrame();
        }
    }
    close();
}

// What he has got for it opens above. Until its shade is there, all that lies below them would flash up.
bool BaseView::IsRewarded() const {
    return std::ranges::any_of(eng::ins<eng::ui::Ui>().root().children(), [this](const eng::ui::Node* node) {
        const auto* view = dynamic_cast<const BaseView*>(node);
        return view && view->shown() && view->Layer() >= UILayer::RewardWin && view->Layer() > Layer() &&
               view->class_->traits.waitsForOpen && !view->presenter_->IsLoadDone();
    });
}

// Before taps count, touches end here already: the second tap of who opens it would buy what lies below.
eng::ui::Node* BaseView::hit(eng::Vec2 local) {
    if (shown() && (!presenter_->IsLoadDone() || !content->visible)) return content->hit(local) ? this : nullptr;
    return Window::hit(local);
}

void BaseView::onHidden() {
    standstill_.off();
    presenter_->Closed();
}

void BaseView::onUpdate(float dt) {
    Calls::Ins().Add("OnUpdate", presenter_->Name());
    presenter_->OnUpdate(dt);
}

void BaseView::onCloseTap() { presenter_->Close(); }

void IUIPresenter::Close() { UIManager::Ins().Hide(this); }

void IUIPresenter::Closed() {
    loadDone_ = false;
    if (std::exchange(opened_, false)) Try(*this, "OnClosed", [this] { OnClosed(); });
    for (auto& waiter : std::exchange(waiters_, {})) waiter->give();
}

bool IUIPresenter::Perform(std::string_view action) {
    auto* run = actions_.find(std::string(action));
    if (!run) {
        eng::log(eng::Level::Error,
                 fmt::format("检查方法名--注意使用public (window {} has no action \"{}\")", Name(), action));
        return false;
    }
    (*run)();
    return true;
}

eng::ui::Node* IUIPresenter::FindPart(std::string_view nameOrPath) {
    const auto* find = parts_.find(std::string(nameOrPath));
    return find ? (*find)() : View().content->find(nameOrPath);
}

namespace {
eng::Task<> Once(std::shared_ptr<bool> busy, std::function<eng::Task<>()> run) {
    *busy = true;
    eng::Defer free{[busy] { *busy = false; }};
    co_await run();
}
}

void IUIPresenter::OnTapRun(eng::ui::Node& node, std::function<eng::Task<>()> run) {
    node.click.set([this, busy = std::make_shared<bool>(), run = std::move(run)] {
        if (!*busy) View().tasks.start(Once(busy, run));
    });
}

}
