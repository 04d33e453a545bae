#pragma once

#include "engine/base.h"

namespace eng::ui {
// One attribute as the layout file has it. Addresses of items and pictures are already whole: "ui://Common/close".
struct Attribute {
    std::string word, value;
};

// "state=1,2": holds while the nearest pages of that name stand on one of these.
struct Condition {
    std::string pages;
    std::vector<int> on;

    bool holds(int page) const;
    static std::vector<Condition> read(std::string_view text);  // several, divided by blanks
};

// `<on page="state=1" …/>`: the values that a node has only while these pages are on.
struct Change {
    std::vector<Condition> when;
    std::vector<Attribute> attributes;
};

// What a layout file says of one node and of everything in it. A node remembers its element as long as it lives, so
// that it can be put back to what the layout made of it. A copied item is already merged with what stands beside it.
struct Element {
    std::string kind, name;  // kind: "text", "button", …
    std::string place;       // "Common.xml:12", for messages
    std::vector<Attribute> attributes;
    std::vector<Condition> when;
    std::vector<Change> changes;
    std::vector<std::shared_ptr<const Element>> children, pages, transitions;

    int size{1};   // nodes in it, itself included
    bool plain{};  // its children are the default look of a button or a progress bar

    std::string_view value(std::string_view word) const;  // empty when it is not written there
};
using ElementPtr = std::shared_ptr<const Element>;

// A layout file: the items of one package, by name.
struct Layout {
    std::vector<std::string> uses;
    std::vector<ElementPtr> items;

    ElementPtr item(std::string_view name) const;
};

// How a layout reaches other packages.
struct Others {
    std::function<void(const std::string& package)> use;  // called for each that the layout names, before it is read
    std::function<ElementPtr(std::string_view url)> item;
};

// Reads a layout file. Mistakes are logged with file and line and left out; a file that is no XML gives no layout.
std::optional<Layout> readLayout(std::string_view xml, const std::string& package, const std::string& file,
                                 const Others&);

// How attribute values are written. An empty value always gives the default.
bool wellWritten(const Attribute&);                           // true for free words: texts, names
bool readYes(std::string_view value, bool otherwise);         // "yes", "no"
float readNumber(std::string_view value, float otherwise);    // "40"
Vec2 readPair(std::string_view value, Vec2 otherwise);        // "40,20"; one number stands for both
Colour readColour(std::string_view value, Colour otherwise);  // "#RRGGBB", "#RRGGBBAA"

// The words that a class of nodes understands, each with what it does. An empty value gives the default, so that
// reading all of them so makes a node as new.
template <class T> struct Word {
    std::string_view name;
    void (*read)(T&, std::string_view value);
};
template <class T, std::size_t N>
bool readWord(T& node, const Word<T> (&words)[N], std::string_view name, std::string_view value) {
    for (auto& word : words)
        if (word.name == name) return word.read(node, value), true;
    return false;
}
template <class T, std::size_t N> void clearWords(T& node, const Word<T> (&words)[N]) {
    for (auto& word : words) word.read(node, {});
}
}
