/*
 * Runs the game frame by frame and owns its one-of-a-kind objects. run paces the frames, and step
 * takes each through fixed stages, calling hook after hook on the modules in owned_ in order of
 * creation. Objects enter through Making and leave through drop, which only schedules the freeing
 * for the end of the frame. Calls from other threads wait in posted_ behind the mutex. quit merely
 * sets a flag; the frame that sees it runs the quit hooks and ends the loop.
 */
#include "engine/app.h"

#include "engine/device/device.h"
#include "engine/log.h"
#include "engine/modules.h"
#include "engine/worker.h"

#include <cinttypes>
#include <cstdio>
#include <ctime>
#include <thread>

namespace eng {
namespace {
constexpr int mostFixedSteps = 5;  // in one frame
// Summed frame times can fall a hair short of a whole fixed step; this tolerance lets the step run
// now rather than a frame later.
constexpr double roundingSeconds = 1e-6;

// Seconds since the machine was started; it runs on while the device sleeps.
double bootSeconds() {
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}
}

Setup Setup::from(int argc, char** argv) {
    Setup setup{.window = true, .realClock = true, .prefs = "prefs.json"};
    int top = 0, bottom = 0;
    for (int i = 1; i < argc; i++) {
        std::string_view name = argv[i];
        if (name == "--headless") {
            setup.window = setup.realClock = false;
            continue;
        }
        const char* value = i + 1 < argc ? argv[++i] : "";
        if (Int2 size;
            name == "--size" && std::sscanf(value, "%dx%d", &size.x, &size.y) == 2 && size.x > 0 && size.y > 0) {
            setup.width = size.x;
            setup.height = size.y;
            continue;
        }
        if (name == "--unsafe" && std::sscanf(value, "%d,%d", &top, &bottom) == 2) continue;
        if (name == "--seed" && std::sscanf(value, "%" SCNu64, &setup.seed) == 1) continue;
        if (name == "--until" && std::sscanf(value, "%f", &setup.until) == 1) continue;
        if (name == "--shot" && *value) {
            setup.shot = value;
            continue;
        }
        throw std::invalid_argument("not understood: " + std::string(name) + " " + value);
    }
    // Computed after the loop because --size may follow --unsafe.
    setup.safeArea = safeBetween({setup.width, setup.height}, top, bottom);
    return setup;
}

App::App(Setup setup) : setup_(std::move(setup)), objects_(places_) {
    if (current_) throw std::logic_error("there is an App already");
    // make and ins look up the App through current_, so it is set before the first module is made.
    current_ = this;
    logBook_ = std::make_unique<LogBook>(*this, !setup_.realClock);
    make<Time>().start(setup_.utc, setup_.realClock);
    make<Random>().seed(setup_.seed);
    make<LookRandom>().seed(setup_.seed);
    makeEngineModules();
}

App::~App() {
    each(&Owned::module, &Module::endAll);
    worker_.reset();
    tasks.cancel();
    runDeletions();
    while (!owned_.empty()) {
        Owned last = owned_.back();
        // The destructor can still find its own object, since the place is cleared afterwards. It
        // may also make or drop others, so the entry is then removed by its object and not simply
        // as the last one.
        last.destroy(last.object);
        objects_[last.place] = nullptr;
        std::erase_if(owned_, [&](const Owned& owned) { return owned.object == last.object; });
        runDeletions();
    }
    current_ = nullptr;
}

LogBook* App::logBook() { return current_ ? current_->logBook_.get() : nullptr; }

void App::count(int change) {
    if (current_) current_->alive_ += change;
}

Worker& App::worker() {
    if (!worker_) worker_ = std::make_unique<Worker>(*this);
    return *worker_;
}

// The object's parts may already ask for it while they are built.
App::Making::Making(std::size_t place, std::size_t size, const std::type_info& type) : place(place) {
    void*& object = current().objects_[place];
    if (object)
        log(Level::Error, "there is one already: " + typeName(type));
    else
        object = room = ::operator new(size);
}

App::Making::~Making() {
    if (!room) return;
    current().objects_[place] = nullptr;
    ::operator delete(room);
}

void App::Making::done(const Owned& owned) {
    current().owned_.push_back(owned);
    room = nullptr;
}

void App::warnOfFirstUse(const std::type_info& type) {
    log(Level::Warning, "a module made by its first use runs in no chosen order: " + typeName(type));
}

void App::drop(std::size_t place) {
    // An emptied entry has place 0 and no object; without the second test it would be taken for
    // the class numbered 0.
    auto owned = std::ranges::find_if(owned_, [&](const Owned& o) { return o.place == place && o.object; });
    if (owned == owned_.end()) return;
    objects_[place] = nullptr;
    // The entry is emptied and not erased, so the indices of a running each stay valid;
    // runDeletions removes it later.
    atFrameEnd([gone = *owned] { gone.destroy(gone.object); });
    *owned = {};
}

template <class M, class... A>
void App::each(M* Owned::*kind, void (M::*hook)(A...), std::type_identity_t<A>... arguments) {
    // By index, and not beyond those of now: hooks make and drop modules.
    for (std::size_t i = 0, count = std::min(owned_.size(), joined_); i < count; i++)
        if (M* module = owned_[i].*kind) guarded([&] { (module->*hook)(arguments...); });
}

void App::step(float seconds) {
    constexpr auto module = &Owned::module;
    constexpr auto engine = &Owned::engine;
    Time& time = ins<Time>();
    if (!std::exchange(begun_, true)) each(engine, &EngineModule::begin);  // 0: the numbers are those in app.h

    time.advance(seconds);  // 1
    waits_.beginFrame(time.now, time.realNow);
    if (worker_ && !setup_.realClock) worker_->finish();
    std::vector<std::function<void()>> posted;
    {
        std::lock_guard lock(mutex_);
        // Swapping lets the calls run without the lock: one that posts again does not deadlock,
        // and its new call waits for the next frame.
        posted.swap(posted_);
    }

    each(engine, &EngineModule::readInput);  // 2
    each(engine, &EngineModule::uiInput);
    each(engine, &EngineModule::taps);

    for (auto& call : posted) guarded(call);  // 3
    each(engine, &EngineModule::replies, !setup_.realClock);

    each(engine, &EngineModule::startHooks);  // 4
    runFixedSteps(time);                      // 5
    each(engine, &EngineModule::startHooks);  // 6

    each(module, &Module::update, time.dt);  // 7
    each(engine, &EngineModule::updateBehaviours, time.dt);
    waits_.step(time);                                          // 8
    each(engine, &EngineModule::motion, time.dt, time.realDt);  // 9

    each(engine, &EngineModule::startHooks);  // 10
    each(module, &Module::lateUpdate, time.dt);
    each(engine, &EngineModule::lateBehaviours, time.dt);

    each(engine, &EngineModule::windows, time.dt);  // 11
    each(engine, &EngineModule::layout);            // 12
    runDeletions();                                 // 13
    each(engine, &EngineModule::present);           // 14

    // The hooks run once, and endFrame follows them, so preferences they change are still written.
    if (quitting_ && !std::exchange(ended_, true)) each(module, &Module::quit);
    each(engine, &EngineModule::endFrame);
}

// While the steps run, dt and now describe the step and not the frame; both are put back at the
// end. Were fixedDt 0.02, with 0.05 due at second 10, the steps would see 9.97 and 9.99 and leave
// 0.01 in fixedDue_. The same happens to what exceeds mostFixedSteps.
void App::runFixedSteps(Time& time) {
    const float frameStep = std::exchange(time.dt, Time::fixedDt);
    const double frameNow = time.now;
    joined_ = owned_.size();  // who comes to life in one of the steps has none before the next frame
    // What a pause holds back follows after it.
    for (int i = 0; i < mostFixedSteps && !time.paused() && time.fixedDue_ > Time::fixedDt - roundingSeconds; i++) {
        time.fixedDue_ -= Time::fixedDt;
        time.fixedMs += 20;
        // The tolerance can push fixedDue_ just below zero; without max the step would then lie
        // after the frame.
        time.now = frameNow - std::max(time.fixedDue_, 0.);  // each step has a moment of its own
        each(&Owned::module, &Module::fixedStep, Time::fixedDt);
        each(&Owned::engine, &EngineModule::fixedBehaviours, Time::fixedDt);
        each(&Owned::engine, &EngineModule::contacts);
    }
    joined_ = SIZE_MAX;
    time.dt = frameStep;
    time.now = frameNow;
}

// Each call is moved out before it runs, because it may add another, and the growing vector would
// otherwise relocate the function that is running.
void App::runDeletions() {
    // What a deletion destroys in turn is freed with it.
    for (std::size_t i = 0; i < deletions_.size(); i++) guarded(std::exchange(deletions_[i], nullptr));
    deletions_.clear();
    std::erase_if(owned_, [](const Owned& owned) { return !owned.object; });
}

bool App::stepUntil(const std::function<bool()>& done, float seconds) {
    constexpr float frame = 1 / 60.f;
    // done is asked before each frame, so nothing runs if it holds already. With a limit of 0.04
    // seconds three frames run, at about 0, 0.017 and 0.033 passed; at 0.05 it gives up.
    for (double passed = 0; !done(); passed += frame) {
        if (passed >= seconds || ended_) return false;
        step(frame);
    }
    return true;
}

int App::run() {
    double last = bootSeconds(), due = last;
    while (!ended_) {
        double frame = 1.0 / setup_.fps;
        if (setup_.realClock) {
            // Pacing counts from the planned moment, not from the waking: at 50 fps, planned for
            // 10.00 and woken at 10.003, the next frame is due at 10.02. If that one starts only
            // at 10.05, the next is due at 10.05 and not at 10.04.
            due = std::max(due + frame, last);  // a late frame is not made up for
            double early = due - bootSeconds();
            if (early > 0) std::this_thread::sleep_for(std::chrono::duration<double>(early));
            double now = bootSeconds();
            step(static_cast<float>(now - last));
            last = now;
        } else {
            step(static_cast<float>(frame));
        }
        // The picture is saved before quit, and the test of quitting_ keeps both from happening
        // again after the last frame.
        if (setup_.until > 0 && ins<Time>().now >= setup_.until && !quitting_) {
            if (!setup_.shot.empty()) each(&Owned::engine, &EngineModule::saveShot, setup_.shot);
            quit();
        }
    }
    return code_;
}

void App::quit(int code) {
    if (!std::exchange(quitting_, true)) code_ = code;
}

void App::post(std::function<void()> call) {
    std::lock_guard lock(mutex_);
    posted_.push_back(std::move(call));
}

// run divides by fps, so it must not become 0.
void App::setFps(int fps) { setup_.fps = std::max(fps, 1); }
void App::changeFocus(bool focus) { each(&Owned::module, &Module::focus, focus); }
void App::sleep(double seconds) {
    changeFocus(false);
    ins<Time>().sleep(seconds);
    changeFocus(true);
}
void App::atFrameEnd(std::function<void()> call) { deletions_.push_back(std::move(call)); }
void App::paint(Painter& painter) { each<EngineModule, Painter&>(&Owned::engine, &EngineModule::paint, painter); }
void App::drawModules(Canvas& canvas) { each<Module, Canvas&>(&Owned::module, &Module::draw, canvas); }
}
