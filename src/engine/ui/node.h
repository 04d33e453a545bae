#pragma once

#include "engine/draw/paint.h"
#include "engine/task.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "engine/ui/layout.h"

#include <cmath>

namespace eng::ui {
class Component;
class Node;
class Pages;
class Window;

// A press or a click on its way from the node it met to every node around it.
struct Touch {
    Vec2 at;       // root units
    Node* node{};  // the innermost node that it met; none once a handler has made something else of it
    bool stopped{};

    void stop() { stopped = true; }  // parents do not hear it and nothing scrolls
};

// What `set` can give a child to show: a text, a number, yes or no, an enumeration member.
struct Shown {
    std::string text;
    double value{};
    bool isText{}, isBool{};

    Shown(bool b) : text(b ? "yes" : "no"), value(b), isBool(true) {}
    template <class T> Shown(const T& t) {
        if constexpr (std::is_enum_v<T> || std::is_arithmetic_v<T>) {
            value = static_cast<double>(t);
            text = eng::number(value);
        } else {
            text = std::string(t);
            isText = true;
        }
    }
};

enum class Axis { X, Y };

// Where the layout wants a node along one axis. It writes the node's place and size only when its own result changes,
// so code and tweens can move the node in between.
struct Place {
    enum class At { Unsaid, Start, Centre, End } at{};   // "40", "c-20", "r40"
    enum class Size { Fixed, Less, Auto, Safe } size{};  // "300", "-80", "auto", "safe"
    float offset{}, extent{};                            // automatic: the most that it may have, 0 = any
    float givenAt{}, givenExtent{NAN};                   // what the layout wrote last

    void readAt(std::string_view);    // "40", "c-20", "r40"
    float pointIn(float room) const;  // the same for a point, which has no size
};

// Anything that stands in a window: a text, a picture, a box, or a component that holds others.
class Node : public Tracked {
public:
    std::string name;
    float x{}, y{}, width{}, height{};
    float scaleX{1}, scaleY{1}, turn{}, alpha{1};
    float largestFit{};  // above 0: it grows with what is around it, up to this scale
    Vec2 pivot;          // 0..1: centre of scale and turn
    bool anchored{};     // x and y are the pivot's place
    bool visible{true};
    bool touchable{true};              // false lets touches through to what lies below
    bool grey{};                       // only a look
    bool closes{};                     // a click on it closes its window
    bool isPrice{};                    // nobody pays it by tapping on
    Signal<Touch&> click, touchBegin;  // each rises to every parent unless stopped

    Node() { loose_.node = this; }
    ~Node() override;

    void fireClick();  // runs the handlers as a tap would: tutorial, tests
    Component* parent() const { return parent_; }
    Window* window();  // the one that it stands in, or is
    int index() const;
    bool inside(const Node&) const;  // a node is inside itself
    Vec2 toRoot(Vec2 local = {}) const;
    Vec2 fromRoot(Vec2) const;
    Vec2 toNode(Vec2 local, const Node&) const;
    void centrePivot();  // for scaling in place; the node does not move
    void destroy();      // with all that is in it, its tweens and hosted objects
    // Runs in each frame in which what is around the node is on the screen, until the node is used for something else:
    // clocks, prices. A second call replaces the first.
    void whileSeen(std::function<void()> renew);

    // From here on: for the toolkit's own classes.

    // Takes one attribute of the layout; an empty value means the default. False: no such word for this kind of node.
    virtual bool read(std::string_view word, std::string_view value);
    // Puts it back to what the layout made of it: looks, pages, children, without handlers and movement.
    virtual void reset();
    virtual void display(const Shown&);  // what `set` gives it; yes or no shows or hides it

    // Layout runs along X first, then along Y, each time in two walks. measure goes from the inside out and sets the
    // extent of what is sized by its own content; arrange goes from the outside in, knows its own extent, and sizes
    // and places what stands inside.
    virtual void measure(Axis);
    virtual void arrange(Axis) {}
    virtual float need(Axis) { return 0; }  // what its content takes: size="auto"

    // Draws it at 0,0 of its own units; place, scale, turn, alpha and grey are already set.
    virtual void draw(Painter&) {}

    // A press belongs to the innermost node around it that hears clicks. Lifted over the same node, it is a click,
    // which rises from the innermost node outwards.
    virtual Node* hit(Vec2 local);   // the innermost node there that takes touches
    virtual bool hears() const;      // does something when clicked
    virtual void pressed(Touch&) {}  // a finger came down on it or on something in it; after the handlers
    virtual void clickBegins() {}    // before the handlers, which may end it
    virtual void clicked(Touch&);    // after them
    virtual void held(bool) {}       // a press that can still become its click lies on it, or no longer

    // Once the finger has gone some way, the innermost node that takes the drag has the rest of the press: no click.
    virtual bool takesDrag(Vec2 way);
    virtual void dragged(Vec2 at);  // root units; every frame
    virtual void dropped() {}       // the finger was lifted, or the press was taken away
    virtual bool wheel(float);      // true = used

    virtual Colour* mainColour() { return nullptr; }  // that a transition changes
    virtual void ended();                             // destroy() has reached it: what it began ends at once

    virtual void check() const;  // logs mistakes of the layout that only show later: pages and nodes that are not there

    bool shown() const { return visible && onPage_; }  // by code and by the pages that it depends on
    const ElementPtr& element() const { return element_; }
    float& start(Axis a) { return a == Axis::X ? x : y; }
    float& extent(Axis a) { return a == Axis::X ? width : height; }
    Place& place(Axis a) { return places_[a == Axis::X ? 0 : 1]; }
    void give(Axis, float extent);  // a size from the layout: written when it is another one than before
    void fitInto(Vec2 room);        // when its scale is the room's business
    Vec2 corner() const;            // upper left one, before scale and turn
    Transform toParent() const;     // of the layout as it stands
    Transform toTop() const;        // to the outermost component around it
    void paint(Painter&);           // draw(), with place, looks and visibility
    void pagesTurned();             // writes what the pages around it ask for now
    std::string_view written(std::string_view word) const;  // by the pages that are on, or else by the layout

    Pages* pagesAround(std::string_view name, bool orOwn = false) const;  // of the nearest component that has such ones

private:
    friend class Component;
    friend class Ui;
    struct Loose : Link {  // nodes without a parent belong to the toolkit until somebody takes them
        Node* node{};
    };

    void rise(Touch&, Signal<Touch&> Node::*handlers, void (Node::*own)(Touch&), void (Node::*before)() = {});
    void settleAround() const;
    bool holds(const std::vector<Condition>&, bool isLook) const;  // otherwise: when there are no such pages

    Component* parent_{};
    ElementPtr element_;
    Place places_[2];
    int life_{};  // counts its uses
    Loose loose_;
    std::vector<bool> changesOn_;  // which of the element's changes hold
    Tween seen_;                   // of whileSeen
    bool onPage_{true};
};

// Letters. They wrap at the node's width, or shrink to fit it; a long text does both, but stays readable.
class Text : public Node {
public:
    std::string text, font;
    float fontSize{36};
    Colour colour, stroke{0, 0, 0, 0};
    std::optional<Colour> bottom;  // the letters fade to it from top to bottom
    float strokeWidth{2}, strokeDrop{};
    float alignX{}, alignY{};  // 0 left or top, 0.5 centre, 1 right or bottom
    bool markup{}, shrink{};

    Text();
    ~Text() override;
    void var(std::string_view name, std::string value);  // fills {NAME=default} in the text
    std::string plain() const;                           // the letters that are seen

    struct Lettering {
        Rect place;  // in its own units
        float size;  // of the smallest letters, on the screen when nothing moves
    };
    Lettering lettering();  // where its letters stand

    Colour* mainColour() override { return &colour; }
    bool read(std::string_view word, std::string_view value) override;
    void reset() override;
    void display(const Shown&) override;
    float need(Axis) override;
    void draw(Painter&) override;

protected:
    void drawText(Painter&, std::string_view text);  // another one than its own: a prompt
    virtual bool yields() const { return true; }     // to the room that it has, with all its lines

private:
    struct Set;
    const Set& set(std::string_view shown);
    float steadyScale() const;

    std::vector<std::pair<std::string, std::string>> vars_;
    std::unique_ptr<Set> set_;
    std::string shownText_;  // what set_ was made for, before its variables were filled in
};

// A picture, stretched to the node's size.
class Pic : public Node {
public:
    std::string url;
    Colour colour;
    float amount{1};  // share shown, 0..1
    bool stands{};    // at the bottom of its place, whatever its shape

    Colour* mainColour() override { return &colour; }
    bool read(std::string_view word, std::string_view value) override;
    void reset() override;
    void display(const Shown&) override;
    float need(Axis) override;
    void draw(Painter&) override;

private:
    const Picture* picture();

    PicturePtr picture_;
    std::string pictureUrl_;
};

// A drawn box, or the place of one scene object that is drawn in UI order.
class Graph : public Node {
public:
    Colour colour{0, 0, 0, 0}, line{0, 0, 0, 0};
    float radius{};

    void host(Object&);  // 1 unit = 1 UI unit, y up, from this node's origin
    Object* hosted() const { return hosted_.get(); }
    void clear();  // destroys it
    // Shows an object file, from its beginning, in the middle of the node. Files are made for the world: one of its
    // units is a hundred here.
    void play(std::string_view effect);

    Colour* mainColour() override { return &colour; }
    bool read(std::string_view word, std::string_view value) override;
    void reset() override;  // what it hosts stays
    void arrange(Axis) override;
    void draw(Painter&) override;
    Node* hit(Vec2 local) override;
    void ended() override;
    void check() const override;

private:
    std::optional<Rect> hole() const;
    void drawAround(Painter&, Rect hole);

    Box look_;  // what the layout says beyond the fields above
    std::string hole_, effect_;
    Ref<Object> hosted_;
};

// What a drawn box is made of: fill="#A,#B", radius, line="#A 4", edge, shadow="#A 20 0,6".
bool readBox(Box&, std::string_view word, std::string_view value);
}
