#include "engine/app.h"
#include "engine/fields.h"
#include "engine/ui/root.h"

#include <array>

namespace eng::ui {
namespace {
// x and y are counted from where the node stands.
enum class Motion { X, Y, Scale, ScaleX, ScaleY, Turn, Alpha, Width, Height, Colour };
constexpr std::array<std::string_view, 10> motions{"x",    "y",     "scale", "scalex", "scaley",
                                                   "turn", "alpha", "width", "height", "colour"};

struct Ready {
    std::string_view name, motion, value, start, time, ease, times;
};
constexpr Ready readyOnes[]{
    {"pop", "scale", "0.8>1", "", "0.25", "BackOut", ""},
    {"pop", "alpha", "0>1", "", "0.12", "", ""},
    {"fade", "alpha", "0>1", "", "0.25", "", ""},
    {"rise", "y", "120>0", "", "0.3", "CubicOut", ""},
    {"rise", "alpha", "0>1", "", "0.2", "", ""},
    {"shake", "x", "0>14", "", "0.05", "SineOut", "2"},
    {"shake", "x", "0>-12", "0.1", "0.05", "SineOut", "2"},
    {"shake", "x", "0>7", "0.2", "0.05", "SineOut", "2"},
    {"flash", "alpha", "1>0.25", "", "0.12", "", "4"},
    {"pulse", "scale", "1>1.1", "", "0.3", "SineInOut", "2"},
};

constexpr float shortest = .001f;  // seconds; what is shorter is over at once

// Numbers are kept in the red channel.
struct Step {
    Colour from{}, to{};
    bool runs{};  // from one value to another; else it is set at its start
    float start{}, time{};
    Ease ease{Ease::QuadOut};
    int times{1};  // −1 = for ever
    bool back{};

    float end() const { return times < 0 ? INFINITY : start + time * static_cast<float>(times); }

    Colour at(float now) const {
        if (!runs) return to;
        float part = time > 0 ? std::max(now - start, 0.f) / time : 1;
        const float last = times < 0 ? (back ? 2 : 1) : static_cast<float>(times);
        if (now >= end()) part = last;
        float run = std::floor(part);
        part -= run;
        if (run > 0 && part == 0 && now >= end()) run--, part = 1;
        if (back && static_cast<long>(run) % 2 == 1) part = 1 - part;
        return mixed(from, to, eng::ease(ease, part));
    }
};

// All steps that move one thing of one node.
struct Channel {
    Ref<Node> node;
    Motion motion;
    std::vector<Step> steps;  // by their start
    float last{};             // how far x or y has been moved so far,
    float left{};             // and where that has left the node
    bool waits{true};         // before its first step it is where that begins

    void show(float now) {
        if (!node) return;
        const Step* step = nullptr;
        for (auto& next : steps)
            if (next.start <= now) step = &next;
        if (!step && waits && steps.front().runs) step = &steps.front();
        if (step) write(*node, step->at(now));
    }

    // Whoever has placed the node anew since the last step is right: it is moved on from there.
    void move(float& at, float way) {
        if (at != left) last = 0;
        left = at += way - std::exchange(last, way);
    }
    void takeBack() {
        if (node && motion == Motion::X) move(node->x, 0);
        if (node && motion == Motion::Y) move(node->y, 0);
    }

    void write(Node& n, const Colour& value) {
        const float v = value.r;
        switch (motion) {
        case Motion::X: move(n.x, v); break;
        case Motion::Y: move(n.y, v); break;
        case Motion::Scale: n.scaleX = n.scaleY = v; break;
        case Motion::ScaleX: n.scaleX = v; break;
        case Motion::ScaleY: n.scaleY = v; break;
        case Motion::Turn: n.turn = v; break;
        case Motion::Alpha: n.alpha = v; break;
        case Motion::Width: n.width = v; break;
        case Motion::Height: n.height = v; break;
        case Motion::Colour:
            if (auto* colour = n.mainColour()) *colour = value;
        }
    }
};

// What happens once at a moment of a transition.
struct Happening {
    float start{};
    std::function<void()> run;
};
constexpr std::array<std::string_view, 4> happeningWords{"show", "page", "sound", "effect"};

std::vector<Happening> readHappenings(Component& owner, const Element& element) {
    std::vector<Happening> all;
    for (auto& child : element.children) {
        Ref<Node> node(owner.find(child->value("node")));
        auto add = [&](std::string_view word, std::function<void()> run) {
            if (!child->value(word).empty()) all.push_back({readNumber(child->value("start"), 0), std::move(run)});
        };
        add("show", [node, shown = readYes(child->value("show"), true)] {
            if (node) node->visible = shown;
        });
        add("page", [owner = Ref<Node>(owner), page = Condition::read(child->value("page"))] {
            auto* component = dynamic_cast<Component*>(owner.get());
            for (auto& one : page)
                if (component && !one.on.empty()) component->pages(one.pages).set(one.on.front());
        });
        add("sound", [sound = std::string(child->value("sound"))] { ins<Ui>().playClick(sound); });
        add("effect", [node, effect = std::string(child->value("effect"))] {
            if (auto* graph = dynamic_cast<Graph*>(node.get())) graph->play(effect);
        });
    }
    std::ranges::stable_sort(all, {}, &Happening::start);
    return all;
}

std::vector<Channel> readChannels(Component& owner, const Element& element) {
    std::vector<Channel> channels;
    auto add = [&](Node& node, std::string_view word, std::string_view value, Step step) {
        const auto known = std::ranges::find(motions, word);
        if (known == motions.end()) return false;
        const auto motion = static_cast<Motion>(known - motions.begin());
        auto read = [&](std::string_view text) {
            return motion == Motion::Colour ? readColour(text, {}) : Colour{readNumber(text, 0), 0, 0, 0};
        };
        const auto arrow = value.find('>');
        step.runs = arrow != value.npos;
        step.from = read(value.substr(0, arrow));
        step.to = step.runs ? read(value.substr(arrow + 1)) : step.from;
        if (!step.runs) step.time = 0;
        auto same =
            std::ranges::find_if(channels, [&](auto& c) { return c.node.get() == &node && c.motion == motion; });
        if (same == channels.end()) same = channels.insert(same, {node, motion, {}});
        auto& steps = same->steps;
        steps.insert(std::ranges::upper_bound(steps, step.start, {}, &Step::start), step);
        return true;
    };

    if (const auto like = element.value("like"); !like.empty()) {
        auto* node = owner.find(element.value("node"));
        bool known = false;
        for (auto& ready : readyOnes) {
            if (ready.name != like) continue;
            known = true;
            if (!node) continue;
            if (ready.motion == "scale" && node->pivot == Vec2{}) node->centrePivot();
            const int times = parseInt(ready.times, 1);
            add(*node, ready.motion, ready.value,
                {.start = readNumber(ready.start, 0),
                 .time = readNumber(ready.time, 0),
                 .ease = named<Ease>(ready.ease).value_or(Ease::QuadOut),
                 .times = times,
                 .back = times > 1});
        }
        if (!known)
            ins<Ui>().complain(element, "no ready transition is called", like);
        else if (!node)
            ins<Ui>().complain(element, "no node", element.value("node"));
    }
    for (auto& child : element.children) {
        if (child->value("node").empty() && !(child->value("page").empty() && child->value("sound").empty())) continue;
        auto* node = owner.find(child->value("node"));
        if (!node) {
            ins<Ui>().complain(*child, "no node", child->value("node"));
            continue;
        }
        const Step step{.start = readNumber(child->value("start"), 0),
                        .time = readNumber(child->value("time"), 0),
                        .ease = named<Ease>(child->value("ease")).value_or(Ease::QuadOut),
                        .times = parseInt(child->value("times"), 1),
                        .back = readYes(child->value("back"), false)};
        for (auto& [word, value] : child->attributes) {
            constexpr std::array<std::string_view, 6> others{"node", "start", "time", "ease", "times", "back"};
            if (!add(*node, word, value, step) && std::ranges::find(others, word) == others.end() &&
                std::ranges::find(happeningWords, word) == happeningWords.end())
                ins<Ui>().complain(*child, "unknown word", word);
        }
    }
    // "scale" moves what "scalex" and "scaley" do: who comes later leaves it alone until then.
    for (auto& first : channels)
        for (auto& later : channels)
            if (first.node.get() == later.node.get() && first.motion == Motion::Scale &&
                (later.motion == Motion::ScaleX || later.motion == Motion::ScaleY) &&
                first.steps.front().start < later.steps.front().start)
                later.waits = false;
    return channels;
}

float lengthOf(const std::vector<Channel>& channels) {
    float seconds = 0;
    for (auto& channel : channels)
        for (auto& step : channel.steps) seconds = std::max(seconds, step.end());
    return seconds;
}
}

// Owns its own ticks, so that stopping a node's tweens does not leave a transition half way.
struct Transition::Play : Tracked, std::enable_shared_from_this<Play> {
    std::vector<Channel> channels;
    float length{}, now{};
    int times{1};
    std::vector<Happening> happenings;  // by their start
    std::size_t next{};
    std::function<void()> done;
    Tween ticks;
    Waiters waiters;
    bool over{};

    void show() {
        for (auto& channel : channels) channel.show(now);
    }

    void happen(float until) {
        while (next < happenings.size() && happenings[next].start <= until) guarded(happenings[next++].run);
    }

    void advance(float seconds) {
        now += seconds;
        happen(now);
        while (now >= length && !over) {
            if (length < shortest || (times > 0 && --times == 0)) return end(true, true);
            now -= length;
            next = 0;
        }
        show();
    }

    void end(bool toEnd, bool callDone) {
        if (over) return;
        auto self = shared_from_this();
        over = true;
        ticks.stop();
        if (toEnd) {
            now = length;
            happen(INFINITY);
            show();
        }
        waiters.resume();
        if (callDone && done) guarded(done);
    }
};

Transition::Transition(Component& owner, ElementPtr element)
    : name(element->name),
      clock(element->value("clock") == "game" ? Clock::Game : Clock::Real),
      owner_(&owner),
      element_(std::move(element)) {}

Transition::~Transition() {
    if (play_) play_->end(false, false);
}

bool Transition::isEndless() const { return element_ && readYes(element_->value("endless"), false); }

bool Transition::playing() const { return play_ && !play_->over; }

float Transition::seconds() const { return owner_ ? lengthOf(readChannels(*owner_, *element_)) : 0; }

void Transition::play(std::function<void()> done) { play(1, std::move(done)); }

void Transition::play(int times, std::function<void()> done, float from) {
    finish();
    if (!owner_) {
        if (done) guarded(done);
        return;
    }
    if (play_)  // once more from where the nodes stood the first time
        for (auto& channel : play_->channels) channel.takeBack();
    auto play = play_ = std::make_shared<Play>();
    play->channels = readChannels(*owner_, *element_);
    play->happenings = readHappenings(*owner_, *element_);
    play->length = lengthOf(play->channels);
    play->times = times;
    play->done = std::move(done);
    play->ticks = tween(*play, 1, [play = play.get(), clock = clock](float) {
        auto& time = ins<Time>();
        play->advance(clock == Clock::Game ? time.dt : time.realDt);
    });
    play->ticks.clock(clock).repeat(-1);
    play->advance(from);
}

void Transition::stop() {
    if (const auto play = play_) play->end(true, false);
}

void Transition::finish() {
    if (const auto play = play_) play->end(true, true);
}

Wait Transition::finished() { return playing() ? play_->waiters.wait() : Wait(); }
}
