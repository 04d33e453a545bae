#pragma once

#include "engine/app.h"
#include "engine/ui/component.h"

#include <map>
#include <set>

namespace eng::ui {
// Base of the game's windows.
class Window : public Component {
public:
    Component* content{};  // always as large as the root
    Scope tasks;           // one showing's work: hide() and close() cancel it, and a show() that overtakes a hide()

    // To the top of the root; that is all when it is shown. The first time load() and onInit(), each time playShow().
    void show();
    void hide();   // takes no touches from now on; playHide() must end in close()
    void close();  // leaves the root now
    bool shown() const { return state_ == State::Shown; }  // from show() to hide()

    virtual bool load() = 0;  // fills content; false = it stays empty, without onInit and playShow
    virtual void onInit() {}
    virtual void playShow() {}
    virtual void playHide() { close(); }
    virtual void onHidden() {}
    virtual void onUpdate(float) {}
    virtual void onCloseTap() { hide(); }  // a node with close="yes" was clicked

    Window();
    Node* child(std::string_view name) const override;  // of its content
    Node* hit(Vec2 local) override;
    void ended() override;
    void cover(Vec2 size);  // it and its content

private:
    enum class State { Closed, Shown, Hiding } state_{};
    bool loaded_{};
};

// What all windows stand on: at least 1080 × 1920 units, growing in the direction that has room.
class Root : public Component {
public:
    Signal<> resized;  // also when a phone covers other strips of it

    Root();
    Node* touched() const;  // under the pointer or a touch: null or the root = no window there
    Node* touched(Vec2 screen) const;
    float safeTop() const;  // height of the unsafe strips, UI units
    float safeBottom() const;
    bool isFilledBy(const Node& node) const { return node.width >= width && node.height >= height; }
    Vec2 fromScreen(Vec2) const;
    Vec2 toScreen(Vec2) const;
    Vec2 fromWorld(Vec3) const;  // main camera, z = 0
    Vec3 toWorld(Vec2) const;

    void fit(Int2 pixels, Rect safe);

private:
    Vec2 pixels_{1080, 1920};
    Rect safe_;       // pixels from the bottom left
    float scale_{1};  // pixels a unit
};

// The toolkit itself: packages, touches, layout and drawing of all windows.
class Ui : public EngineModule {
public:
    std::function<std::string(std::string_view)> translate;  // "@Key" texts; a language change rebuilds windows
    bool sounds{true};
    std::string clickSound;
    std::string currency;  // a text that begins with it is a price, too
    Ref<Button> tapped;    // what the last tap was for

    Ui();
    ~Ui() override;
    Root& root() { return *root_; }
    bool dropsPress() const { return press_.echoes; }  // the one that is under way reaches nothing
    void dropEcho();  // a second tap right after this one only leads back: it was not meant for what lies below
    bool loadPackage(std::string_view name, std::string_view folder = {});  // counted: each load needs its remove
    void removePackage(std::string_view name);
    void removeAllPackages();
    Component* create(std::string_view url);   // "ui://Package/Item"; null when absent
    PicturePtr picture(std::string_view url);  // a package picture for sprites of the scene
    std::vector<std::string> check();          // opens every layout there is: all mistakes, with file and line

    // For the toolkit's own classes
    Node* make(const ElementPtr&, Component* parent);
    void keep(Node& node) { node.loose_.enter(loose_); }  // it has no parent
    void bury(Node&);                                     // frees it at the end of the frame
    void complain(const Element&, std::string_view what, std::string_view which);
    void complain(const std::string& text);                  // each mistake once
    std::string translated(std::string_view written) const;  // "@Key", "@@" for "@"
    void playClick(const std::string& sound) const;
    void takePress(Node& dragger);  // ends the press that is under way for everybody else
    void paint(Painter&) override;

    void uiInput() override;
    void windows(float) override;
    void layout() override;

private:
    struct Package;
    struct Press {
        Vec2 from;
        Ref<Node> met, target, dragger;
        bool on{}, drags{}, echoes{};  // an echo reaches nothing, unless it becomes a swipe
    };
    struct Knock {
        double when{-1e9};
        Vec2 at;
        Ref<Window> window{};  // there a second tap counts; none: nowhere
        double last{when};     // his last press there
    };
    void pressed(Vec2 at);
    void beginPress();
    void moved(Vec2 at);
    void lifted(Vec2 at);
    bool isEcho();  // the press that has just begun
    bool isWayBack(const Node&) const;
    bool hasPrice(const Node&) const;  // or is one
    ElementPtr find(std::string_view url) const;

    std::map<std::string, Package, std::less<>> packages_;
    std::set<std::string> complaints_;
    Link loose_;
    std::unique_ptr<Root> root_;
    Press press_;
    Knock knock_;  // the last tap, whose echo is dropped elsewhere
};
}
