#include "engine/play/play.h"

#include "engine/device/device.h"
#include "engine/play/fail.h"
#include "engine/play/test.h"

#include <filesystem>

namespace eng {
namespace {

std::string_view firstPart(std::string_view path) { return path.substr(0, path.find('/')); }

std::string_view behind(std::string_view part, std::string_view path) {
    return path.substr(std::min(path.size(), part.size() + 1));
}

// Where a path leads, or where it ends.
struct Way {
    ui::Node* node{};
    ui::Node* around{};  // the last that was there
    std::string_view missing;
};

ui::Node* shownItem(ui::Component& list, int index) {
    for (auto* item : list.children())
        if (item->shown() && index-- == 0) return item;
    return nullptr;
}

ui::Node* childOf(ui::Node& node, std::string_view part) {
    const auto bracket = part.find('[');
    auto* around = dynamic_cast<ui::Component*>(&node);
    auto* child = !around ? nullptr : bracket == 0 ? around : around->child(part.substr(0, bracket));
    if (bracket == part.npos) return child;
    auto* list = dynamic_cast<ui::Component*>(child);
    return list ? shownItem(*list, parseInt(part.substr(bracket + 1, part.find(']') - bracket - 1))) : nullptr;
}

Way follow(ui::Component& from, std::string_view path) {
    ui::Node* node = &from;
    while (!path.empty()) {
        const auto part = firstPart(path);
        auto* child = childOf(*node, part);
        if (!child) return {nullptr, node, part};
        node = child;
        path = behind(part, path);
    }
    return {node, node, {}};
}

// Paths leave out groups without a name.
void addParts(std::vector<std::string>& names, ui::Node& node) {
    auto* around = dynamic_cast<ui::Component*>(&node);
    if (!around) return;
    for (auto* child : around->children())
        if (child->name.empty())
            addParts(names, *child);
        else if (!std::ranges::count(names, child->name))
            names.push_back(child->name);
}

// "./…" begins anywhere in the topmost window that has it.
std::vector<ui::Component*> beginnings(const Play& play, std::string_view window) {
    if (window != ".") {
        const auto found = play.open(window);
        if (!found.content) fail("{} is not open", window);
        return {found.content};
    }
    std::vector<ui::Component*> all;
    auto& root = ins<ui::Ui>().root();
    for (int i = root.count(); i-- > 0;)
        if (auto* window = dynamic_cast<ui::Window*>(root.at(i)); window && window->shown() && window->content) {
            const std::size_t first = all.size();
            all.push_back(window->content);
            for (std::size_t next = first; next < all.size(); next++)
                for (auto* child : all[next]->children())
                    if (auto* around = dynamic_cast<ui::Component*>(child); around && around->shown())
                        all.push_back(around);
        }
    return all;
}

void write(std::string& tree, ui::Node& node, const std::string& name, int indent, int depth) {
    const Vec2 at = node.toRoot();
    auto kind = typeName(typeid(node));
    if (const auto colon = kind.rfind(':'); colon != kind.npos) kind.erase(0, colon + 1);
    tree += fmt::format("{:{}}{} {} {:.0f},{:.0f} {:.0f}x{:.0f}", "", indent * 2, name.empty() ? "-" : name, kind, at.x,
                        at.y, node.width, node.height);
    if (auto* text = dynamic_cast<ui::Text*>(&node)) tree += " \"" + text->plain() + '"';
    const bool seen = node.shown() && node.alpha > 0;
    tree += seen ? "\n" : " hidden\n";
    auto* around = dynamic_cast<ui::Component*>(&node);
    if (!around || !seen || depth <= 0) return;
    const bool isList = dynamic_cast<ui::List*>(around);
    for (int shown = 0; auto* child : around->children()) {
        if (isList && !child->shown()) continue;
        write(tree, *child, isList ? fmt::format("[{}]", shown++) : child->name, indent + 1, depth - 1);
    }
}

}

// As the game finds it, or else a plain window of that name.
Play::Found Play::open(std::string_view name) const {
    if (auto found = window ? window(name) : Found{}; found.content) return found;
    auto& root = ins<ui::Ui>().root();
    for (int i = root.count(); i-- > 0;)
        if (auto* window = dynamic_cast<ui::Window*>(root.at(i)); window && window->name == name)
            return {window->content, window->shown()};
    if (!windowNames) return {};
    const auto names = windowNames();
    if (!std::ranges::count(names, name)) fail("there is no window {}; {}", name, nearest(name, names));
    return {};
}

ui::Node* Play::find(std::string_view path) const {
    const auto window = firstPart(path);
    for (auto* content : beginnings(*this, window))
        if (auto* node = follow(*content, behind(window, path)).node) return node;
    return nullptr;
}

ui::Node& Play::get(std::string_view path) const {
    if (auto* node = find(path)) return *node;
    const auto window = firstPart(path);
    std::vector<std::string> names;  // where the way ends that leads furthest
    std::string_view missing = path;
    for (auto* content : beginnings(*this, window)) {
        const Way way = follow(*content, behind(window, path));
        if (way.missing.data() < missing.data()) continue;
        if (way.missing.data() > missing.data()) names.clear();
        missing = way.missing;
        const auto name = missing.substr(0, missing.find('['));
        auto* list = name == missing ? nullptr : dynamic_cast<ui::Component*>(childOf(*way.around, name));
        if (list)
            fail("there is no {}; only {} are shown", path, std::ranges::count_if(list->children(), &ui::Node::shown));
        addParts(names, *way.around);
    }
    fail("there is no {}; {}", path, nearest(missing.substr(0, missing.find('[')), std::move(names)));
}

std::string Play::text(std::string_view path) const {
    auto* node = &get(path);
    if (auto* around = dynamic_cast<ui::Component*>(node))
        if (auto* title = around->find<ui::Text>("title")) node = title;
    auto* text = dynamic_cast<ui::Text*>(node);
    if (!text) fail("{} shows no text", path);
    return text->plain();
}

bool Play::inSight(std::string_view path) const {
    auto* node = find(path);
    for (auto* around = node; around; around = around->parent())
        if (!around->shown() || around->alpha <= 0) return false;
    if (!node) return false;
    auto part = ui::inSight(*node);
    return part.width > 0 && part.height > 0;
}

Vec2 Play::touchable(std::string_view path) const {
    auto& node = get(path);
    for (auto* around = &node; around; around = around->parent())
        if (!around->shown() || around->alpha <= 0) fail("{} is hidden", path);
    Vec2 middle{node.width / 2, node.height / 2};
    if (!ui::inSight(node).has(middle)) ui::scrollTo(node);
    if (!ui::inSight(node).has(middle)) fail("{} lies outside the screen", path);

    // What takes no touches itself, such as a button's icon, lets them through to what it stands on.
    const auto isReached = [&node](const ui::Node* touched) {
        return touched && (touched->inside(node) || (!dynamic_cast<ui::Component*>(&node) && node.inside(*touched)));
    };
    auto& root = ins<ui::Ui>().root();
    const bool isShade = root.isFilledBy(node);
    ui::Node* touched = nullptr;
    for (const float y : isShade ? std::vector{300.f, node.height - 120, 60.f, middle.y} : std::vector{middle.y}) {
        const Vec2 at = root.toScreen(node.toRoot({middle.x, y}));
        touched = root.touched(at);
        if (isReached(touched)) return at;
    }
    std::string cover;
    for (auto* around = touched; around && around != &root; around = around->parent())
        if (!around->name.empty() && !dynamic_cast<ui::Window*>(around->parent()))
            cover = around->name + (cover.empty() ? "" : "/") + cover;
    fail("{} can't be touched: {} lies there", path, cover.empty() ? "nothing that takes touches" : cover);
}

std::string Play::tree(std::string_view path, int depth) const {
    std::string text;
    write(text, get(path), std::string(path), 0, depth);
    return text;
}

std::string Play::shot(const std::string& name) {
    auto path = std::filesystem::path(shots) / name;
    std::filesystem::create_directories(path.parent_path());
    screenshot(ins<Device>().screen).save(path);
    return path;
}
}
