#include "engine/events.h"
#include "engine/play/test.h"

#include <gtest/gtest.h>

using namespace eng;

namespace {
constexpr Event<int> rain{7};
constexpr TextEvent<> spring{"spring"};

template <class... M>
concept CarriedByRain = requires(Events& events, M... message) {
    events.send(rain, message...);
};
static_assert(CarriedByRain<int> && !CarriedByRain<std::string> && !CarriedByRain<>, "a wrong one does not compile");
}

TEST(Events, NumberedOnesRunTheNewestFirstNamedOnesTheOldest) {
    App app({.scene = ""});
    std::string trace;
    Sub a = ins<Events>().on(rain, [&](int drops) { trace += "a" + std::to_string(drops); });
    Sub b = ins<Events>().on(rain, [&] { trace += "b "; });
    ins<Events>().send(rain, 3);
    ins<Events>().send(Event<int>{8}, 1);
    EXPECT_EQ(trace, "b a3");

    Bus<std::string> named;
    Sub c = named.on(spring, [&] { trace += "c "; }), d = named.on(spring, [&] { trace += "d "; });
    trace.clear();
    named.send(spring);
    EXPECT_EQ(trace, "c d ");
}

TEST(Events, HandlersSubscribeUnsubscribeAndSend) {
    App app({.scene = ""});
    Bus<int> bus;
    std::string trace;
    Sub off, gone, added;
    Sub first = bus.on(rain, [&](int depth) {
        trace += "first ";
        if (depth > 0) return;
        off.off();
        gone = {};
        added = bus.on(rain, [&] { trace += "added "; });
        bus.send(rain, 1);
        trace += "| ";
    });
    off = bus.on(rain, [&] { trace += "off "; });
    gone = bus.on(rain, [&] { trace += "gone "; });
    bus.send(rain, 0);
    EXPECT_EQ(trace, "first first added | off ") << "off() counts from the next send, a destroyed Sub at once";
}

TEST(Events, TwoWithOneNumberAreToldAndAFailureHarmsNobody) {
    App app({.scene = ""});
    Bus<int> bus;
    int heard = 0;
    Sub wrong = bus.on(Event<float>{7}, [&] { heard += 100; });
    Sub failing = bus.on(rain, [&] { throw std::runtime_error("no"); });
    Sub right = bus.on(rain, [&](int drops) { heard += drops; });
    bus.send(rain, 5);
    EXPECT_EQ(heard, 5);
    EXPECT_EQ(logged(Level::Error), std::vector<std::string>{"a handler expects float, not int"});
    EXPECT_EQ(logged(Level::Exception).size(), 1u);
}
