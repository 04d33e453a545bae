#pragma once

#include "engine/task.h"
#include "engine/time.h"

#include <mutex>
#include <typeinfo>

namespace eng {
class Canvas;
class Painter;
struct Request;
struct Reply;

// Everything in which two runs can differ; tests fill it by hand.
struct Setup {
    bool window{};     // false: no display, no sound device
    bool realClock{};  // false: time passes only through step()
    int width{1080}, height{1920}, fps{60};
    std::string title{"Bramble Wall"};  // of the window
    Rect safeArea{};                    // pixels from the bottom left; empty = the whole screen
    std::string assets{"Assets/GameRes"}, data{"data"};
    std::string prefs{};  // the file of the preferences, which survive a wipe of data; "" = kept in memory only
    std::string scene{"Scenes/Boot"};  // loaded before the first frame; "" = none
    std::int64_t utc{};                // device clock at the start, Unix seconds; 0 = the real one
    std::uint64_t seed{1};
    std::function<Reply(const Request&)> server{};  // answers all HTTP requests in the process; none = the network
    float until{};                                  // run() ends at this second of the game clock; 0 = never
    std::string shot{};                             // and saves a picture here first

    // --headless --size WxH --unsafe TOP,BOTTOM --seed N --until SECONDS --shot FILE.png
    static Setup from(int argc, char** argv);
};

// One of a kind in its App. It owns arrays and loops over them: the fast path for thousands of alike things.
struct Module {
    virtual ~Module() = default;
    virtual void fixedStep(float) {}
    virtual void update(float) {}
    virtual void lateUpdate(float) {}
    virtual void draw(Canvas&) {}
    virtual void focus(bool) {}
    virtual void quit() {}
    virtual void endAll() {}  // once, when the App ends and all modules are still there
};

// The engine's own modules (scene, input, physics, UI, …) have a place in every other stage of a frame too. These hooks
// stand in the order in which App::step calls them; modules.cpp lists who they are.
struct EngineModule : Module {
    virtual void begin() {}                  //  0  once, before the first frame: the scene loads Setup::scene
    virtual void readInput() {}              //  2  focus changes, pointer, touches, wheel, keys
    virtual void uiInput() {}                //     handlers of the UI
    virtual void taps() {}                   //     onTap of the front-most object
    virtual void replies(bool /*wait*/) {}   //  3  after the posted calls; wait: until no request is under way any more
    virtual void startHooks() {}             //  4  and again in 6 and 10
    virtual void fixedBehaviours(float) {}   //  5  after the modules' fixedStep
    virtual void contacts() {}               //     at the end of each fixed step
    virtual void updateBehaviours(float) {}  //  7  after the modules' update
    virtual void motion(float /*game*/, float /*real*/) {}  //  9  tweens, clips, particles, transitions
    virtual void lateBehaviours(float) {}                   // 10  after the modules' lateUpdate
    virtual void windows(float) {}                          // 11  onUpdate of the windows, with the game step
    virtual void layout() {}                                // 12
    virtual void present() {}                               // 14  draws, when somebody looks
    virtual void paint(Painter&) {}                         //     its share of the picture: the world, then the windows
    virtual void endFrame() {}                              //     the preferences write what has changed
    virtual void saveShot(const std::string& /*png*/) {}    // for Setup::shot
};

class Worker;
class LogBook;

// The whole running game: its frames, its one-of-a-kind objects and all that would be a global elsewhere. A test makes
// one of its own, and nothing leaks into the next.
class App {
public:
    explicit App(Setup = {});
    ~App();  // destroys everything in reverse order of creation
    static App& current() { return *current_; }

    int run();                                                              // frames until quit(); returns its code
    void step(float seconds = 1 / 60.f);                                    // one frame
    bool stepUntil(const std::function<bool()>& done, float seconds = 60);  // false: time was up first
    void quit(int code = 0);           // quit hooks at the end of this frame, then the loop ends
    void post(std::function<void()>);  // from any thread: runs among the posted calls of the next frame
    void setFps(int);
    void sleep(double seconds);  // of the device, which wakes up then: its clocks have gone on, the game's has not
    Scope tasks;                 // for work that lives as long as the process

    // For the engine's own modules
    const Setup& setup() const { return setup_; }
    void changeFocus(bool);                  // the window was hidden or is back: calls the focus hooks now
    void atFrameEnd(std::function<void()>);  // stage 13, in order of these calls: destroy() leaves the freeing to it
    void drawModules(Canvas&);               // Module::draw of all
    void paint(Painter&);                    // EngineModule::paint of all
    Waits& waits() { return waits_; }
    Worker& worker();
    static LogBook* logBook();
    static void count(int change);  // of objects, nodes, tasks, tweens and subscriptions
    std::size_t alive() const { return static_cast<std::size_t>(alive_); }

private:
    template <class T> friend T& ins();
    template <class T> friend T* tryIns();
    template <class T, class... A> friend T& make(A&&...);
    template <class T> friend void drop();

    // Classes are numbered when the program starts. The number is the place of an App's one object of that class.
    inline static std::size_t places_{};
    template <class T> inline static const std::size_t placeOf = places_++;
    struct Owned {
        std::size_t place;
        void* object;
        void (*destroy)(void*);
        Module* module;
        EngineModule* engine;
    };
    // What `make` does alike for all classes.
    struct Making {
        Making(std::size_t place, std::size_t size, const std::type_info&);
        ~Making();  // gives the place back if the object's constructor has thrown
        void done(const Owned&);

        std::size_t place;
        void* room{};  // none: there is one already
    };
    void drop(std::size_t place);
    static void warnOfFirstUse(const std::type_info&);

    template <class M, class... A>
    void each(M* Owned::*kind, void (M::*hook)(A...), std::type_identity_t<A>... arguments);
    void runFixedSteps(Time&);
    void runDeletions();

    inline static App* current_{};

    Setup setup_;
    std::ptrdiff_t alive_{};
    std::vector<void*> objects_;    // by place
    std::vector<Owned> owned_;      // in order of creation
    std::size_t joined_{SIZE_MAX};  // so many of them take part in the stage
    std::vector<std::function<void()>> deletions_;
    Waits waits_;
    bool begun_{}, quitting_{}, ended_{};
    int code_{};

    std::mutex mutex_;
    std::vector<std::function<void()>> posted_;  // behind the mutex, and nothing else
    std::unique_ptr<LogBook> logBook_;
    std::unique_ptr<Worker> worker_;
};

// ---- One-of-a-kind objects ----

// The App's one T, or none.
template <class T> T* tryIns() { return static_cast<T*>(App::current().objects_[App::placeOf<T>]); }

// Makes the App's one T now. Modules run in the order in which they were made.
template <class T, class... A> T& make(A&&... arguments) {
    static_assert(alignof(T) <= __STDCPP_DEFAULT_NEW_ALIGNMENT__);
    App::Making making(App::placeOf<T>, sizeof(T), typeid(T));
    if (!making.room) return *tryIns<T>();
    T* object = new (making.room) T(std::forward<A>(arguments)...);
    App::Owned owned{making.place, object,
                     [](void* gone) {
                         std::destroy_at(static_cast<T*>(gone));
                         ::operator delete(gone);
                     },
                     nullptr, nullptr};
    if constexpr (std::is_base_of_v<Module, T>) owned.module = object;
    if constexpr (std::is_base_of_v<EngineModule, T>) owned.engine = object;
    making.done(owned);
    return *object;
}

// The App's one T; made on first use. A module of the game is better made by `make`, in its order.
template <class T> T& ins() {
    if (T* found = tryIns<T>()) return *found;
    if constexpr (!std::is_default_constructible_v<T>)
        throw std::logic_error("not made yet: " + typeName(typeid(T)));
    else {
        if (std::is_base_of_v<Module, T> && !std::is_base_of_v<EngineModule, T>) App::warnOfFirstUse(typeid(T));
        return make<T>();
    }
}

// From now on tryIns finds none; it is destroyed at the end of the frame.
template <class T> void drop() { App::current().drop(App::placeOf<T>); }
}
