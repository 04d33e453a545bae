#pragma once

#include "engine/tween.h"
#include "engine/ui_node.h"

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
    int page_{}, start_{};
};

// A written movement of several nodes. Playing it again first brings it to its end.
class Transition {
public:
    std::string name;
    Clock clock{Clock::Real};

    ~Transition();
    void play(std::function<void()> done = {});
    void play(int times, std::function<void()> done = {},
              float from = 0);  // −1 = for ever; from: seconds left out at first
    void stop();                // both jump to the end state; only finish runs done
    void finish();
    Wait finished();  // ends with the play, for whatever reason
    bool playing() const;
    float seconds() const;

private:
    friend class Component;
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
        auto inert = std::make_unique<T>();
        auto& node = *inert;
        keepInert(path, std::move(inert));
        return node;
    }
    void set(std::string_view path, const Shown&);  // what the child shows
    void set(std::initializer_list<Setting>);
    Pages& pages(std::string_view path);            // absent: logged once, an inert one
    Transition& transition(std::string_view path);  // absent: an inert one that is done at once
    void settle();                                  // places and measures all that is in it now

    int count() const { return static_cast<int>(children_.size()); }
    Node* at(int) const;
    void add(Node&);
    void remove(Node&);         // it lives on until destroy() or the next add()
    void setIndex(Node&, int);  // later = on top; the index is clamped

    // From here on: for the toolkit's own classes.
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

    const std::vector<Node*>& children() const { return children_; }

    Vec2 shift;    // where the origin of its children stands: a scroll moves it
    bool clips{};  // nothing of its children is seen or touched outside it
    Box box;       // drawn behind the children
    enum class Flow { None, Down, Right } flow{};
    Vec2 gap, pad;  // between the children of a flow; around what is in it

protected:
    Node* findNode(std::string_view path) const;

private:
    friend class Node;
    friend class Ui;
    friend class Pages;
    void keepInert(std::string_view path, std::unique_ptr<Node>);
    void turned(const Pages&, int from);

    std::vector<Node*> children_;
    std::vector<std::unique_ptr<Pages>> pages_;
    std::vector<std::unique_ptr<Transition>> transitions_;
    std::vector<std::pair<std::string, std::unique_ptr<Node>>> inert_;
    std::unique_ptr<Scroll> scroll_;
};

// Something to press. Its pages named "button" show 0 up, 1 pressed, 2 selected.
class Button : public Component {
public:
    bool selected{};
    std::string sound;

    bool read(std::string_view word, std::string_view value) override;
    void reset() override;
    void arrange(Axis) override;
    void draw(Painter&) override;
    void clicked(Touch&) override;
    void held(bool) override;

private:
    bool down_{};
    std::vector<Condition> radio_;
};

// A bar that fills up.
class Progress : public Component {
public:
    double value{}, max{100};

    Tween to(double value, float seconds);

    bool read(std::string_view word, std::string_view value) override;
    void reset() override;
    void arrange(Axis) override;
    void draw(Painter&) override;
    void display(const Shown&) override;

private:
    bool up_{};
};
}
