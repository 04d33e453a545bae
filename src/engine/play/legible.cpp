#include "engine/play/legible.h"

#include "engine/draw/letters.h"
#include "engine/ui/list.h"
#include "engine/ui/root.h"
#include "engine/ui/scroll.h"

#include <fmt/format.h>
#include <regex>

namespace eng {
namespace {
using ui::Axis;

constexpr float smallest = 22;  // units: so many pixels on a screen 1080 wide
constexpr float slack = 2;      // nobody sees so little

Rect moved(const Transform& by, Rect r) {
    const Vec2 a = by({r.x, r.y}), b = by({r.x + r.width, r.y + r.height});
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)};
}

// Emoji stand as pictures.
bool hasWords(std::string_view text) {
    for (std::size_t at = 0; at < text.size();)
        if (const auto code = nextGlyph(text, at).code;
            code > ' ' && code < 0x1F000 && (code < 0x2190 || code > 0x2BFF))
            return true;
    return false;
}

bool isGround(const ui::Component& node) { return node.box.fill.a > .2f || node.box.line.a > .2f; }

class Look {
public:
    Look(ui::Component& window, const std::string& name) {
        search(window, name, name, 1);
        compare();
    }

    std::vector<std::string> lines() const {
        std::vector<std::string> all;
        for (auto& [place, found] : worst_) all.push_back(found.line);
        return all;
    }

private:
    struct Seen {
        std::string path, kind, letters;
        Rect place;  // in root units
    };
    struct Found {
        float by{};
        std::string line;
    };

    void search(ui::Node& node, const std::string& path, const std::string& kind, float alpha) {
        alpha *= node.alpha;
        if (!node.shown() || alpha < .05f || node.scaleX == 0 || node.scaleY == 0) return;
        cover(node, alpha);
        if (auto* text = dynamic_cast<ui::Text*>(&node)) look(*text, path, kind);
        auto* around = dynamic_cast<ui::Component*>(&node);
        if (!around) return;
        const bool isList = dynamic_cast<ui::List*>(around);
        for (int shown = 0; auto* child : std::vector(around->children())) {
            if (isList && !child->shown()) continue;
            if (isList)
                search(*child, fmt::format("{}[{}]", path, shown++), kind + "[]", alpha);
            else
                search(*child, child->name.empty() ? path : path + '/' + child->name, kind + '/' + child->name, alpha);
        }
    }

    void note(const Seen& text, const std::string& what, float by, Vec2 needs, Vec2 has) {
        Found& worst = worst_[text.kind + what];
        if (by <= worst.by) return;
        worst = {by, fmt::format("text: {} {}: needs {:.0f}x{:.0f}, has {:.0f}x{:.0f}, \"{}\"", text.path, what,
                                 needs.x, needs.y, has.x, has.y, text.letters)};
    }

    void look(ui::Text& text, const std::string& path, const std::string& kind) {
        Seen seen{path, kind, text.plain(), {}};
        std::ranges::replace(seen.letters, '\n', '|');
        if (!hasWords(seen.letters)) return;
        const auto note = [&](const std::string& what, float by, Vec2 needs, Vec2 has) {
            this->note(seen, what, by, needs, has);
        };
        static const std::regex raw(R"(\{\w+\}|多语言Error|^@?[A-Za-z]+\w*_\w+$)");
        if (std::regex_search(seen.letters, raw)) note("is no text for players", 1, {}, {});

        const auto set = text.lettering();
        const Vec2 needs{set.place.width, set.place.height};
        if (set.size < smallest - .1f)
            note("too small", smallest - set.size, {smallest, smallest}, {set.size, set.size});

        // The letters fill about the middle three quarters of a line's height.
        const float spare = text.fontSize * .22f;
        if (needs.x > text.width + slack)
            note("wider than its room", needs.x - text.width, needs, {text.width, text.height});
        if (needs.y - 2 * spare > text.height + slack && text.height > 0)
            note("higher than its room", needs.y - text.height, needs, {text.width, text.height});

        Rect place{set.place.x, set.place.y + spare, set.place.width, std::max(1.f, set.place.height - 2 * spare)};
        bool open[2]{true, true}, onGround = false;  // whether it could leave what is around it along this axis
        const ui::Node* inner = &text;
        for (auto* around = text.parent(); around; inner = around, around = around->parent()) {
            place = moved(Transform::move(around->shift) * inner->toParent(), place);
            const bool isRoot = !around->parent();
            if (around->scroll) {
                open[0] &= !around->scroll->moves(Axis::X);
                open[1] &= !around->scroll->moves(Axis::Y);
            }
            const bool grounds = !onGround && isGround(*around) && around->width > 0;
            if (!around->clips && !isRoot && !grounds) continue;
            const Rect room = around->clips ? around->opening() : Rect{0, 0, around->width, around->height};
            const Vec2 middle{place.x + place.width / 2, place.y + place.height / 2};
            if (grounds && !around->clips && !room.has(middle)) continue;  // a badge or a label beside it
            onGround |= grounds;
            const float beyondX = std::max(room.x - place.x, place.x + place.width - room.x - room.width);
            const float above = around->clips || isRoot ? room.y - place.y : 0;  // a title may stand on the upper edge
            const float beyondY = std::max(above, place.y + place.height - room.y - room.height);
            const float beyond = std::max(open[0] ? beyondX : 0, open[1] ? beyondY : 0);
            const std::string name = around->name.empty() ? "what it stands on" : around->name;
            if (beyond > slack)
                note(isRoot          ? "outside the screen"
                     : around->clips ? "cut off by " + name
                                     : "reaches out of " + name,
                     beyond, {place.width, place.height}, {room.width, room.height});
        }
        seen.place = place;
        const Rect part = ui::inSight(text);
        if (part.width > 0 && part.height > 0) seen_.push_back(std::move(seen));
    }

    // What lies below a ground is not read now.
    void cover(const ui::Node& node, float alpha) {
        auto* graph = dynamic_cast<const ui::Graph*>(&node);
        auto* component = dynamic_cast<const ui::Component*>(&node);
        if (alpha * (graph ? graph->colour.a : component ? component->box.fill.a : 0) < .5f) return;
        const Rect ground = moved(node.toTop(), {0, 0, node.width, node.height});
        std::erase_if(seen_, [&](const Seen& text) {
            return ground.has({text.place.x + text.place.width / 2, text.place.y + text.place.height / 2});
        });
    }

    // Two texts that stand on each other.
    void compare() {
        for (std::size_t i = 0; i < seen_.size(); i++)
            for (std::size_t j = 0; j < i; j++) {
                const Rect &a = seen_[i].place, &b = seen_[j].place;
                const float x = std::min(a.x + a.width, b.x + b.width) - std::max(a.x, b.x);
                const float y = std::min(a.y + a.height, b.y + b.height) - std::max(a.y, b.y);
                if (x > slack && y > std::min(a.height, b.height) * .25f)
                    note(seen_[i], "runs into " + seen_[j].path + " \"" + seen_[j].letters + '"', std::min(x, y),
                         {a.width, a.height}, {a.width - x, a.height - y});
            }
    }

    std::vector<Seen> seen_;

    std::map<std::string, Found> worst_;  // by its place, without the numbers of items, and its fault
};

}

std::vector<std::string> illegible(ui::Component& window, const std::string& name) {
    return Look(window, name).lines();
}

std::vector<std::string> illegible() {
    std::vector<std::string> all;
    for (auto* node : ins<ui::Ui>().root().children())
        if (auto* window = dynamic_cast<ui::Window*>(node); window && window->shown() && window->content)
            for (auto& line : illegible(*window->content, window->name)) all.push_back(std::move(line));
    return all;
}

}
