/*
 * Turns the XML text of a package into elements that share their children through pointers to
 * const. readLayout parses the text and gives the top node to a Reader, which first collects the
 * items by name and then reads each once, sooner if another item copies it. Attributes go into one
 * list from the weakest source to the strongest: defaults, the copied item, a named look, the
 * element's own words. Element::value searches that list from the back, so whatever is added later
 * wins, and the order of the appending steps must stay. Mistakes inside the XML are logged, and
 * reading goes on.
 */
#include "engine/ui/layout.h"

#include "engine/text.h"

#include <pugixml.hpp>

#include <array>
#include <map>

namespace eng::ui {
namespace {
constexpr int mostNodes = 20000;  // in one item; a copy of copies of copies grows fast
constexpr int deepest = 60;       // elements inside each other

constexpr std::array<std::string_view, 9> nodeKinds{"component", "button", "progress", "list", "text",
                                                    "input",     "pic",    "graph",    "group"};
constexpr std::array<std::string_view, 3> addressWords{"item", "src", "icon"};

bool holdsNodes(std::string_view kind) {
    // A list counts here because it may be an item and may have pages and transitions; element()
    // still refuses it children of its own.
    return kind == "component" || kind == "button" || kind == "progress" || kind == "group" || kind == "list";
}

// Empty parts are dropped, so dividers may be doubled or stand at either end: "a, b" split at " ,"
// gives "a" and "b". The parts are views into the text, which has to outlive them.
std::vector<std::string_view> split(std::string_view text, std::string_view dividers) {
    std::vector<std::string_view> parts;
    while (!text.empty()) {
        const auto end = std::min(text.find_first_of(dividers), text.size());
        if (end > 0) parts.push_back(text.substr(0, end));
        // The divider goes too, but after the last part there is none, hence the limit.
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return parts;
}

template <class T> void append(std::vector<T>& to, const std::vector<T>& from) {
    to.insert(to.end(), from.begin(), from.end());
}

// The look of a button or a progress bar without children of its own, to which the layout's own words are added. A
// button places its icon and title by itself.
struct PlainPart {
    std::string_view kind, name;
    std::vector<Attribute> attributes;
};
struct PlainLook {
    std::vector<Attribute> attributes;
    std::vector<PlainPart> parts;
};
// The values are only a base. makePlain puts them in front of all other attributes, so one written
// word replaces one default and leaves the rest.
PlainLook plainLook(std::string_view kind) {
    if (kind == "progress")
        return {{{"fill", "#2E2318,#4C3B29"}, {"radius", "100"}},
                {{"graph",
                  "bar",
                  {{"at", "5,5"},
                   {"size", "-10,-10"},
                   {"fill", "#B6EE6B,#4FA935"},
                   {"edge", "#FFFFFF80"},
                   {"radius", "100"}}}}};
    return {
        {{"fill", "#FFD35C,#F3952B"}, {"edge", "#FFFFFF90"}, {"shadow", "#00000050 10 0,6"}},
        {{"pic", "icon", {}},
         {"text", "title", {{"align", "center"}, {"valign", "middle"}, {"fit", "shrink"}, {"stroke", "#00000070 3"}}}}};
}

class Reader {
public:
    Reader(std::string_view xml, const std::string& package, const std::string& file, const Others& others)
        : package_(package), file_(file), others_(others) {
        // Offsets of the line ends, ascending, as place() needs them for its binary search.
        for (std::size_t i = 0; i < xml.size(); i++)
            if (xml[i] == '\n') lineEnds_.push_back(static_cast<std::ptrdiff_t>(i));
    }

    // Works once for each Reader, since the finished layout is moved out at the end.
    Layout read(const pugi::xml_node& top) {
        for (auto attribute : top.attributes()) {
            if (std::string_view(attribute.name()) != "uses") complain(top, "unknown word", attribute.name());
        }
        // Other packages are asked for before any item is read, because a copy or a look may need
        // their items at once.
        for (auto used : split(top.attribute("uses").value(), " ,")) others_.use(layout_.uses.emplace_back(used));
        // All names must be known before the first item is read, so that one item can copy another
        // that stands further down. Of two items with the same name the first is kept.
        for (auto item : top.children()) {
            const std::string name = item.attribute("name").value();
            if (name.empty())
                complain(item, "an item needs a name:", item.name());
            else if (!sources_.emplace(name, item).second)
                complain(item, "a second item named", name);
        }
        // An item already read as the source of a copy comes back from done_ and is not listed
        // twice. Copied items of this package thus stand in the layout before those that copy
        // them.
        for (auto item : top.children())
            if (const std::string name = item.attribute("name").value(); !name.empty()) this->item(name);
        return std::move(layout_);
    }

    std::string place(std::ptrdiff_t offset) const {
        const auto line = std::ranges::lower_bound(lineEnds_, offset) - lineEnds_.begin() + 1;
        return file_ + ":" + std::to_string(line);
    }

private:
    // Items are read when another one copies them, so they may stand in any order.
    ElementPtr item(const std::string& name) {
        // The pointer found may be null: the item is still being read, or it failed. A failed item
        // is not read a second time, but each copy of it is reported where it stands.
        if (auto known = done_.find(name); known != done_.end()) return known->second;
        const auto source = sources_.find(name);
        if (source == sources_.end()) return nullptr;
        done_[name] = nullptr;  // met again while it is being read: it contains itself
        // A look is only a bag of attributes. It joins the items all the same, so that it can be
        // found by name like them, and it may itself build on another look.
        if (std::string_view(source->second.name()) == "look") {
            auto look = std::make_shared<Element>();
            look->kind = "look";
            look->name = name;
            addWords(*look, source->second);
            done_[name] = look;
            return layout_.items.emplace_back(look);
        }
        if (!holdsNodes(source->second.name())) {
            complain(source->second, "cannot be an item:", source->second.name());
            return nullptr;
        }
        // Depth starts again at 0 for each item, so the limit applies to the nesting written
        // within one item, not to what its copies bring along.
        auto element = this->element(source->second, 0);
        done_[name] = element;
        if (element) layout_.items.push_back(element);
        return element;
    }

    ElementPtr copied(const pugi::xml_node& node, const std::string& url) {
        const std::string own = "ui://" + package_ + "/";
        auto found = url.starts_with(own) ? item(url.substr(own.size())) : others_.item(url);
        if (!found) complain(node, "no such item, or one that contains itself:", url);
        return found;
    }

    // The words of a named look count as if they stood here, before the element's own.
    void addLook(Element& own, const pugi::xml_node& node) {
        const std::string url = address(node.attribute("look").value());
        if (url.empty()) return;
        if (auto look = copied(node, url); look && look->kind == "look")
            append(own.attributes, look->attributes);
        else if (look)
            complain(node, "no look, but a", look->kind);
    }

    void addWords(Element& own, const pugi::xml_node& node) {
        // The look comes first so that a word written beside it wins.
        addLook(own, node);
        for (auto attribute : node.attributes())
            if (const std::string_view word = attribute.name(); word != "name" && word != "look")
                own.attributes.push_back(checked(node, attribute));
    }

    // Returns null for an element that cannot be used. The caller then leaves out that one with
    // all it holds and goes on with its neighbours.
    ElementPtr element(const pugi::xml_node& node, int depth) {
        Element own;
        own.kind = node.name();
        own.place = place(node.offset_debug());
        if (depth > deepest) return complain(node, "too many elements inside each other in", own.kind), nullptr;
        if (std::ranges::find(nodeKinds, own.kind) == nodeKinds.end())
            return complain(node, "unknown element", own.kind), nullptr;

        // Defaults of a group stand first, so a look, a copied item or a word of its own can still
        // replace them.
        if (own.kind == "group") own.attributes = {{"size", "-0,-0"}, {"opaque", "no"}};

        addLook(own, node);
        // On a list, "item" is an ordinary attribute that names what it is filled with. On the
        // other kinds that hold nodes it names the item to copy, and the copying waits until all
        // that stands beside it has been read.
        std::string copyOf;
        for (auto attribute : node.attributes()) {
            const std::string_view word = attribute.name();
            if (word == "name")
                own.name = attribute.value();
            else if (word == "when")
                own.when = Condition::read(attribute.value());
            else if (word == "item" && holdsNodes(own.kind) && own.kind != "list")
                copyOf = address(attribute.value());
            else if (word != "look")
                own.attributes.push_back(checked(node, attribute));
        }
        for (auto child : node.children()) {
            const std::string_view kind = child.name();
            if (kind == "on")
                own.changes.push_back(change(child));
            else if (kind == "pages" || kind == "transition") {
                if (!holdsNodes(own.kind))
                    complain(child, "does not belong here:", kind);
                else
                    (kind == "pages" ? own.pages : own.transitions).push_back(part(child));
            } else if (!holdsNodes(own.kind) || own.kind == "list")
                complain(child, "does not belong here:", kind);
            else if (auto element = this->element(child, depth + 1))
                own.children.push_back(element);
        }
        // Merging comes before the default look is considered. A button that copies one with
        // children must not get a second icon and title, whereas a button that copies an empty
        // component still gets them.
        if (!copyOf.empty())
            if (auto item = copied(node, copyOf); item && item->kind != "look") own = merged(*item, std::move(own));
        if (own.children.empty() && (own.kind == "button" || own.kind == "progress")) makePlain(own);
        // Copies count in full, although their elements are shared, because each becomes nodes of
        // its own. Ten copies of an item of 3 nodes make 31 with their parent; ten of those make
        // 311, then 3111, and the next step, 31111, is refused.
        for (auto& child : own.children) own.size += child->size;
        if (own.size > mostNodes) return complain(node, "too many nodes in", own.name), nullptr;
        return std::make_shared<const Element>(std::move(own));
    }

    static void makePlain(Element& own) {
        auto look = plainLook(own.kind);
        own.plain = true;
        // Put in front, behind nothing: even the attributes that came from a copied item override
        // the default look.
        own.attributes.insert(own.attributes.begin(), look.attributes.begin(), look.attributes.end());
        for (auto& from : look.parts) {
            auto part = std::make_shared<Element>();
            part->kind = from.kind;
            part->name = from.name;
            // The parts are written nowhere, so messages about them point to their owner.
            part->place = own.place;
            part->attributes = std::move(from.attributes);
            own.children.push_back(std::move(part));
        }
    }

    // What stands beside `item` comes after the item's own words, so it replaces them.
    static Element merged(const Element& item, Element own) {
        // Copies the lists of pointers, not the children, which stay shared with the item.
        Element all = item;
        // A plain "component" takes on the kind of what it copies, so one that copies a button is
        // a button. Any other kind is kept.
        if (own.kind != "component") all.kind = own.kind;
        // Name, place and conditions belong to the spot where the copy stands; those of the item
        // itself are dropped.
        all.name = own.name;
        all.place = own.place;
        all.when = own.when;
        // The item's own total would count its children twice, since element() adds up all
        // children after the merge.
        all.size = 1;
        append(all.attributes, own.attributes);
        append(all.changes, own.changes);
        append(all.children, own.children);
        append(all.pages, own.pages);
        append(all.transitions, own.transitions);
        return all;
    }

    // Pages, transitions and their steps: attributes only, and other elements of that sort inside.
    ElementPtr part(const pugi::xml_node& node) {
        Element own;
        own.kind = node.name();
        own.place = place(node.offset_debug());
        own.name = node.attribute("name").value();
        for (auto attribute : node.attributes())
            if (std::string_view(attribute.name()) != "name") own.attributes.push_back(read(attribute));
        for (auto child : node.children()) {
            // Only a transition may hold steps, and a step holds nothing, so this goes no deeper
            // than two levels.
            if (own.kind == "transition" && std::string_view(child.name()) == "step")
                own.children.push_back(part(child));
            else
                complain(child, "unknown element", child.name());
        }
        return std::make_shared<const Element>(std::move(own));
    }

    Change change(const pugi::xml_node& node) {
        // Only words listed here may depend on a page.
        constexpr std::array<std::string_view, 13> able{"at",   "size",  "scale", "turn", "alpha", "colour", "fill",
                                                        "text", "title", "icon",  "src",  "grey",  "touch"};
        Change result;
        for (auto attribute : node.attributes()) {
            const std::string_view word = attribute.name();
            if (word == "page")
                result.when = Condition::read(attribute.value());
            else if (std::ranges::find(able, word) != able.end())
                result.attributes.push_back(checked(node, attribute));
            else
                complain(node, "a page cannot change", word);
        }
        if (result.when.empty()) complain(node, "names no page:", "on");
        return result;
    }

    Attribute checked(const pugi::xml_node& node, const pugi::xml_attribute& attribute) const {
        // The value is checked after its address was made whole, so a message shows the full
        // address and not what was typed.
        auto result = read(attribute);
        if (!wellWritten(result)) complain(node, "not understood:", result.word + "=\"" + result.value + "\"");
        return result;
    }

    Attribute read(const pugi::xml_attribute& attribute) const {
        Attribute result{attribute.name(), attribute.value()};
        // "look" is missing among these words because addLook makes its address whole itself.
        if (std::ranges::find(addressWords, result.word) != addressWords.end()) result.value = address(result.value);
        return result;
    }

    std::string address(const std::string& value) const {
        if (value.empty() || value.starts_with("ui://")) return value;
        return "ui://" + (value.find('/') == value.npos ? package_ + "/" : "") + value;
    }

    void complain(const pugi::xml_node& node, std::string_view what, std::string_view which) const {
        log(Level::Warning, fill("{0}: {1} {2}", place(node.offset_debug()), std::string(what), std::string(which)));
    }

    // References, not copies: the strings and the Others given to the constructor must live as
    // long as the Reader.
    const std::string &package_, &file_;
    const Others& others_;
    std::vector<std::ptrdiff_t> lineEnds_;
    // These are handles into the parsed document, which must stay alive while items are read.
    std::map<std::string, pugi::xml_node> sources_;
    // Null marks an item that is being read or could not be read.
    std::map<std::string, ElementPtr> done_;
    Layout layout_;
};
}

bool Condition::holds(int page) const { return std::ranges::find(on, page) != on.end(); }

std::vector<Condition> Condition::read(std::string_view text) {
    std::vector<Condition> all;
    for (auto part : split(text, " \t\r\n")) {
        // "state=1,2" is cut at 5 into "state" and "=1,2", and the second split drops the sign
        // along with the comma. Without a sign the list of pages stays empty, and such a condition
        // never holds.
        const auto equals = std::min(part.find('='), part.size());
        Condition one{std::string(part.substr(0, equals)), {}};
        for (auto page : split(part.substr(equals), "=,")) one.on.push_back(parseInt(page));
        all.push_back(std::move(one));
    }
    return all;
}

std::string_view Element::value(std::string_view word) const {
    // The last one written wins. The result is a view into this element and is valid only as long
    // as the element lives.
    for (auto i = attributes.rbegin(); i != attributes.rend(); ++i)
        if (i->word == word) return i->value;
    return {};
}

ElementPtr Layout::item(std::string_view name) const {
    for (auto& item : items)
        if (item->name == name) return item;
    return nullptr;
}

std::optional<Layout> readLayout(std::string_view xml, const std::string& package, const std::string& file,
                                 const Others& others) {
    // Made before parsing, because its table of line ends is also needed to say where the parser
    // stopped.
    Reader reader(xml, package, file, others);
    pugi::xml_document document;
    // load_buffer works on a copy, so the caller's text stays as it is. With the encoding fixed to
    // UTF-8 nothing is converted, and offsets in the document fit the line ends counted in the
    // text.
    const auto result = document.load_buffer(xml.data(), xml.size(), pugi::parse_default, pugi::encoding_utf8);
    const auto top = document.child("package");
    if (!result || !top) {
        log(Level::Error, fill("{0}: {1}", reader.place(result.offset),
                               std::string(result ? "a layout begins with <package>" : result.description())));
        return std::nullopt;
    }
    return reader.read(top);
}
}
