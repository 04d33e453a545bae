#include "engine/device/audio.h"
#include "engine/device/device.h"
#include "engine/device/input.h"
#include "engine/ui/input.h"
#include "engine/ui/list.h"
#include "engine/ui/root.h"

#include <filesystem>

namespace eng::ui {
namespace {
constexpr std::string_view packageFolder = "FGUIPackages/";
constexpr float dragBegins = 20;  // units: less is a finger that trembles

// "ui://Package/Item"
std::optional<std::pair<std::string_view, std::string_view>> splitUrl(std::string_view url) {
    constexpr std::string_view scheme = "ui://";
    const auto slash = url.find('/', scheme.size());
    if (!url.starts_with(scheme) || slash == url.npos) return {};
    return std::pair{url.substr(scheme.size(), slash - scheme.size()), url.substr(slash + 1)};
}
}

struct Ui::Package {
    std::string folder;
    int loads{1};
    bool reading{true}, broken{};
    Layout layout;
};

Ui::Ui() : root_(std::make_unique<Root>()) {}

Ui::~Ui() {
    root_.reset();
    while (!loose_.alone()) delete static_cast<Node::Loose*>(loose_.after)->node;
}

// ---- Packages ----

bool Ui::loadPackage(std::string_view name, std::string_view folder) {
    if (auto known = packages_.find(name); known != packages_.end()) {
        if (known->second.reading)
            log(Level::Error, fill("the package {0} uses itself", std::string(name)));
        else
            known->second.loads++;
        return !known->second.reading;
    }
    const std::string package(name);
    const auto place = folder.empty() ? std::string(packageFolder) + package : std::string(folder);
    const auto file = package + ".xml";
    const auto xml = load<std::string>(place + "/" + file);
    if (!xml) return false;

    auto& entry = packages_[package];  // others that it uses join the map, which moves nothing
    entry.folder = place;
    auto layout = readLayout(
        *xml, package, file,
        {[this](const std::string& used) { loadPackage(used); }, [this](std::string_view url) { return find(url); }});
    entry.broken = !layout;
    entry.reading = false;
    if (layout) entry.layout = std::move(*layout);
    return true;
}

void Ui::removePackage(std::string_view name) {
    const auto known = packages_.find(name);
    if (known == packages_.end() || --known->second.loads > 0) return;
    const auto uses = known->second.layout.uses;
    packages_.erase(known);
    for (auto& used : uses) removePackage(used);
}

void Ui::removeAllPackages() { packages_.clear(); }

ElementPtr Ui::find(std::string_view url) const {
    const auto parts = splitUrl(url);
    const auto package = parts ? packages_.find(parts->first) : packages_.end();
    return package == packages_.end() ? nullptr : package->second.layout.item(parts->second);
}

Component* Ui::create(std::string_view url) {
    if (auto element = find(url)) return static_cast<Component*>(make(element, nullptr));
    const auto parts = splitUrl(url);
    const auto package = parts ? packages_.find(parts->first) : packages_.end();
    if (package != packages_.end() && package->second.broken) {  // that has been logged: the game goes on without it
        auto* empty = new Component;
        keep(*empty);
        return empty;
    }
    log(Level::Warning, fill("no such item: {0}", std::string(url)));
    return nullptr;
}

Node* Ui::make(const ElementPtr& element, Component* parent) {
    constexpr std::pair<std::string_view, Node* (*)()> kinds[]{
        {"text", []() -> Node* { return new Text; }},         {"pic", []() -> Node* { return new Pic; }},
        {"graph", []() -> Node* { return new Graph; }},       {"button", []() -> Node* { return new Button; }},
        {"progress", []() -> Node* { return new Progress; }}, {"list", []() -> Node* { return new List; }},
        {"input", []() -> Node* { return new TextInput; }},
    };
    const auto kind = std::ranges::find(kinds, element->kind, &std::pair<std::string_view, Node* (*)()>::first);
    Node* node = kind == std::end(kinds) ? new Component : kind->second();
    node->element_ = element;
    node->parent_ = parent;
    if (!parent) keep(*node);
    node->reset();
    return node;
}

PicturePtr Ui::picture(std::string_view url) {
    const auto parts = splitUrl(url);
    if (!parts) return load<Picture>(url);
    const auto package = packages_.find(parts->first);
    const auto folder =
        package == packages_.end() ? std::string(packageFolder) + std::string(parts->first) : package->second.folder;
    return load<Picture>(folder + "/" + std::string(parts->second));
}

std::string Ui::translated(std::string_view written) const {
    if (!written.starts_with('@')) return std::string(written);
    written.remove_prefix(1);
    return translate && !written.starts_with('@') ? translate(written) : std::string(written);
}

void Ui::complain(const Element& element, std::string_view what, std::string_view which) {
    complain(fill("{0}: {1} {2}", element.place, std::string(what), std::string(which)));
}

void Ui::complain(const std::string& text) {
    if (complaints_.insert(text).second) log(Level::Error, text);
}

std::vector<std::string> Ui::check() {
    std::vector<std::string> mistakes;
    const auto listen = onLog([&](Level, std::string_view text, std::string_view) { mistakes.emplace_back(text); });
    const auto loaded = std::exchange(packages_, {});  // their mistakes have been logged when they were read
    complaints_.clear();
    std::set<std::string> names;
    std::error_code none;
    for (auto& entry :
         std::filesystem::directory_iterator(App::current().setup().assets + "/" + std::string(packageFolder), none))
        if (entry.is_directory()) names.insert(entry.path().filename());
    for (auto& name : names) {
        if (!loadPackage(name)) continue;
        for (auto& item : std::vector(packages_.find(name)->second.layout.items)) {
            if (item->kind == "look") continue;
            auto* node = static_cast<Component*>(make(item, nullptr));
            node->settle();
            node->check();
            node->destroy();
        }
        removePackage(name);
    }
    packages_ = loaded;
    return mistakes;
}

void Ui::bury(Node& node) {
    node.loose_.leave();
    App::current().atFrameEnd([&node] { delete &node; });
}

// ---- One frame ----

void Ui::uiInput() {
    auto& input = ins<Input>();
    const Vec2 at = root_->fromScreen(input.at);
    if (input.pressed) pressed(at);
    if (press_.on) moved(at);
    if (input.released) lifted(at);
    if (input.wheel == 0) return;
    for (Node* node = root_->hit(at); node; node = node->parent())
        if (node->wheel(input.wheel)) return;
}

void Ui::dropEcho() { knock_ = {ins<Time>().realNow, root_->fromScreen(ins<Input>().at), {}}; }

bool Ui::isWayBack(const Node& node) const { return node.closes && !root_->isFilledBy(node); }

bool Ui::hasPrice(const Node& node) const {
    if (!node.shown() || node.isPrice) return node.shown();
    if (const auto* text = dynamic_cast<const Text*>(&node))
        return !currency.empty() && text->text.starts_with(currency);
    const auto* around = dynamic_cast<const Component*>(&node);
    return around && std::ranges::any_of(around->children(), [this](const Node* part) { return hasPrice(*part); });
}

// Who taps on must not pay for what has come below his finger: he must have paused before.
bool Ui::isEcho() {
    constexpr float near = 100;               // units
    constexpr double soon = .3, pause = .67;  // seconds: slower taps are meant
    const double now = ins<Time>().realNow;
    if (press_.met == press_.met->window()) {  // it still opens: this was meant for what had lain there
        knock_ = {knock_.when, press_.from, {}, now};
        return true;
    }
    if ((press_.from - knock_.at).length() >= near) return false;
    const double before = std::exchange(knock_.last, now);
    const auto* target = press_.target.get();
    const bool isMeant = knock_.window && press_.met->window() == knock_.window;
    if (isMeant || (target && isWayBack(*target))) return false;
    return now < (target && hasPrice(*target) ? before + pause : knock_.when + soon);
}

void Ui::pressed(Vec2 at) {
    if (press_.on) lifted({-1, -1});
    press_ = {.from = at, .met = root_->hit(at), .target = {}, .dragger = {}, .on = true};
    if (!press_.met) return;

    for (Node* node = press_.met.get(); node && !press_.target; node = node->parent())
        if (node->hears()) press_.target = node;
    press_.echoes = isEcho();
    if (press_.echoes) return void(press_.target = {});
    if (press_.target) press_.target->held(true);
    beginPress();
}

void Ui::beginPress() {
    Touch touch{press_.from, press_.met.get()};
    press_.met->rise(touch, &Node::touchBegin, &Node::pressed);
    press_.drags = !touch.stopped;
}

void Ui::takePress(Node& dragger) {
    if (!press_.on) return;
    if (press_.target) press_.target->held(false);
    press_.target = {};
    if (auto before = std::exchange(press_.dragger, dragger); before && before != press_.dragger) before->dropped();
}

void Ui::moved(Vec2 at) {
    const Vec2 way = at - press_.from;
    // Nobody swipes by knocking twice: he means it.
    if (press_.echoes && press_.met && way.length() > dragBegins) {
        press_.echoes = false;
        beginPress();
    }
    if (!press_.dragger && press_.drags && way.length() > dragBegins) {
        for (Node* node = press_.met.get(); node && !press_.dragger; node = node->parent())
            if (node->takesDrag(way)) takePress(*node);
    }
    if (press_.dragger)
        press_.dragger->dragged(at);
    else if (press_.target) {
        auto* under = root_->hit(at);
        press_.target->held(under && under->inside(*press_.target));
    }
}

void Ui::lifted(Vec2 at) {
    const auto press = std::exchange(press_, {});
    if (press.dragger) return press.dragger->dropped();
    if (!press.target) return;
    press.target->held(false);
    auto* under = root_->hit(at);
    if (!press.met || !under || !under->inside(*press.target)) return;
    const Ref<Window> window = press.target->window();
    const bool wasOpen = window && window->shown();
    // Whoever knocks twice must not buy what has opened under his finger, nor what lies below, but may go back twice.
    if (wasOpen) knock_ = {ins<Time>().realNow, at, window};
    Touch touch{at, press.met.get()};
    press.met->rise(touch, &Node::click, &Node::clicked, &Node::clickBegins);
    if (wasOpen && (!window || !window->shown())) dropEcho();
}

void Ui::playClick(const std::string& sound) const {
    const auto& played = sound.empty() ? clickSound : sound;
    if (sounds && !played.empty() && played != "none") ins<Audio>().play(Channel::Effects, played);
}

void Ui::windows(float seconds) {
    std::vector<Ref<Window>> open;
    for (auto* child : root_->children())
        if (auto* window = dynamic_cast<Window*>(child)) open.emplace_back(window);
    for (auto& window : open)
        if (window && window->parent()) guarded([&] { window->onUpdate(seconds); });
}

void Ui::layout() {
    auto& device = ins<Device>();
    root_->fit(device.screen, device.safeArea);
    root_->settle();
}

void Ui::paint(Painter& painter) {
    const auto before = painter.state;
    const auto size = painter.size();
    const float scale = std::min(static_cast<float>(size.x) / root_->width, static_cast<float>(size.y) / root_->height);
    painter.state.transform = before.transform * Transform::scale({scale, scale});
    root_->paint(painter);
    painter.state = before;
}
}
