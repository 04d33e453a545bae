#pragma once

#include "engine/tween.h"
#include "engine/ui/node.h"

namespace eng::ui {
class Scroll;

// The states of a component, one of which is on: "claimed", "sold out". The layout says what each looks like.
class Pages {
public:
    std::string name;
    int count{1};
    Signal<int> changed;

    int page() const { return page_; }
    void set(int);  // one out of range is clamped and logged

private:
    friend class Component;
    Component* owner_{};
    int page_{};
};

// A written movement of several nodes. Playing it again first brings it to its end.
class Transition {
public:
    std::string name;
    Clock clock{Clock::Real};

    Transition() = default;
    Transition(Component& owner, ElementPtr);
    ~Transition();
    bool isEndless() const;  // it runs while its component is seen, and nobody waits for it
    void play(std::function<void()> done = {});
    // −1 times = for ever; from: seconds left out at first
    void play(int times, std::function<void()> done = {}, float from = 0);
    void stop();  // both jump to the end state; only finish runs done
    void finish();
    Wait finished();  // ends with the play, for whatever reason
    bool playing() const;
    float seconds() const;

private:
    struct Play;

    Component* owner_{};
    ElementPtr element_;
    std::shared_ptr<Play> play_;
};

struct Setting {
    std::string_view path;
    Shown value;
};

// A node with others in it, the first drawn lowest. It owns them.
class Component : public Node {
public:
    bool opaque{true};  // false: empty places let touches through
    Scroll* scroll{};   // null unless the layout gives it one

    Component();
    ~Component() override;

    template <class T = Node>
    T* find(std::string_view path) const {  // "ActMain/btn_close", "list/2/icon"; null when absent
        return dynamic_cast<T*>(findNode(path));
    }
    template <class T = Node> T& get(std::string_view path) {  // absent: logged once, an inert T
        if (auto* found = find<T>(path)) return *found;
        return static_cast<T&>(
            inert(path, [](Node* known) -> Node* { return known ? dynamic_cast<T*>(known) : new T; }));
    }
    void set(std::string_view path, const Shown&);  // what the child shows
    void set(std::initializer_list<Setting>);
    Pages& pages(std::string_view path);            // absent: logged once, an inert one
    Transition& transition(std::string_view path);  // absent: an inert one that is done at once
    void settle();                                  // places and measures all that is in it now

    int count() const { return static_cast<int>(children_.size()); }
    Node* at(int) const;
    void add(Node&);            // on top; it leaves its parent
    void remove(Node&);         // it lives on until destroy() or the next add()
    void setIndex(Node&, int);  // later = on top; the index is clamped

    // From here on: for the toolkit's own classes.
    Colour* mainColour() override { return &box.fill; }
    bool read(std::string_view word, std::string_view value) override;
    void reset() override;
    void measure(Axis) override;
    void arrange(Axis) override;
    float need(Axis) override;
    void draw(Painter&) override;
    Node* hit(Vec2 local) override;
    void pressed(Touch&) override;
    bool takesDrag(Vec2 way) override;
    void dragged(Vec2 at) override;
    void dropped() override;
    bool wheel(float) override;
    void display(const Shown&) override;

    virtual float stop(Axis, float near) const { return near; }  // where snap="item" lets a scroll come to rest
    void ended() override;
    void check() const override;
    virtual Node* child(std::string_view name) const;  // one part of a path: a name or an index

    const std::vector<Node*>& children() const { return children_; }
    void place(Node& child, Axis);  // sizes and places it as its layout says

    Vec2 shift;    // where the origin of its children stands: a scroll moves it
    bool clips{};  // nothing of its children is seen or touched outside its opening, nor in its round corners
    Rect opening() const;
    Box box;       // drawn behind the children
    Place tip[2];  // of a speech bubble: where the layout lets it point
    enum class Flow { None, Down, Right } flow{};
    Vec2 gap, pad;  // between the children of a flow; around what is in it
    using Node::place;

private:
    friend class Node;
    friend class Pages;
    friend class Button;
    Node* findNode(std::string_view path) const;
    Pages* findPages(std::string_view path) const;
    Node& inert(std::string_view path, Node* (*fitting)(Node* known));  // null makes one
    void missing(std::string_view what, std::string_view path);
    void turned();  // one of its pages
    void resetChildren();
    bool flowsAlong(Axis a) const { return flow == (a == Axis::X ? Flow::Right : Flow::Down); }

    std::vector<Node*> children_;
    std::vector<std::unique_ptr<Pages>> pages_;
    std::vector<std::unique_ptr<Transition>> transitions_;
    std::unique_ptr<Scroll> scroll_;

    // What was asked for and is not there, so that its users need not ask.
    std::vector<std::pair<std::string, std::unique_ptr<Node>>> inert_;
    std::unique_ptr<Pages> inertPages_;
    std::unique_ptr<Transition> inertTransition_;
    bool isInert_{};
};

// Something to press. Its pages named "button" show 0 up, 1 pressed, 2 selected.
class Button : public Component {
public:
    bool selected{};
    std::string sound;

    void shake();  // no: what it stands for cannot be had now. A grey one does so by itself

    bool read(std::string_view word, std::string_view value) override;
    void reset() override;
    void measure(Axis) override;
    void arrange(Axis) override;
    float need(Axis) override;
    void draw(Painter&) override;
    bool hears() const override { return true; }
    void clickBegins() override;
    void clicked(Touch&) override;
    void held(bool on) override;
    void check() const override;

private:
    bool chosen() const;  // selected, or its page is on
    Box plainBox() const;
    void arrangePlain();

    float shaken() const;  // how far it is out of its place
    float sunk() const;    // how far it is pressed, in shares of its lip; below 0 while it springs back

    bool down_{};
    double upAt_{-1e9};  // when it was let go
    double noAt_{-1e9};  // when it began to shake
    Condition radio_;
};

// A bar that fills up.
class Progress : public Component {
public:
    double value{}, max{100};

    Tween to(double value, float seconds);

    bool read(std::string_view word, std::string_view value) override;
    void reset() override;
    void arrange(Axis) override;
    void display(const Shown&) override;
    void draw(Painter&) override;

private:
    bool up_{}, round_{};
};
}
