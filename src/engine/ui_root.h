#pragma once

#include "engine/ui_component.h"

namespace eng::ui {
// Base of the game's windows.
class Window : public Component {
public:
    Component* content{};  // always as large as the root
    Scope tasks;           // one showing's work: hide() and close() cancel it, and a show() that overtakes a hide()

    void show();   // to the top of the root; that is all when it is shown. First time: load(), onInit(); each time:
                   // playShow()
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

    Node* hit(Vec2 local) override;

private:
    enum class State { Closed, Shown, Hiding } state_{};
    bool loaded_{};
};

// What all windows stand on: at least 1080 × 1920 units, growing in the direction that has room.
class Root : public Component {
public:
    Signal<> resized;

    Node* touched() const;  // under the pointer or a touch: null or the root = no window there
    Node* touched(Vec2 screen) const;
    float safeTop() const;  // height of the unsafe strips, UI units
    float safeBottom() const;
    Vec2 fromScreen(Vec2) const;
    Vec2 toScreen(Vec2) const;
    Vec2 fromWorld(Vec3) const;  // main camera, z = 0
    Vec3 toWorld(Vec2) const;
};

// The toolkit itself: packages, touches, layout and drawing of all windows.
class Ui : public Module {
public:
    std::function<std::string(std::string_view key)>
        translate;  // gives "@Key" texts; a language change rebuilds windows
    bool sounds{true};
    std::string clickSound;

    Ui();
    ~Ui() override;
    Root& root();
    bool loadPackage(std::string_view name,
                     std::string_view folder = {});  // at once; counted: each load needs its remove
    void removePackage(std::string_view);
    void removeAllPackages();
    Component* create(std::string_view url);   // "ui://Package/Item"; null when absent
    PicturePtr picture(std::string_view url);  // a package picture for sprites of the scene
    std::vector<std::string>
    check(std::string_view folder = {});  // opens every layout: all that is wrong, with file and line

private:
    struct Parts;
    std::unique_ptr<Parts> parts_;
};
}
