#include "engine/events.h"
#include "engine/play/test.h"

#include <gtest/gtest.h>

using namespace eng;

TEST(Events, NumberedOnesRunTheNewestFirstNamedOnesTheOldest) {
    App app({.scene = ""});
    std::string trace;
    auto note = [&](std::string name) { return [&trace, name](const int* m) { trace += name + (m ? "+" : "-"); }; };

    Sub a = ins<Events>().on<int>(7, note("a")), b = ins<Events>().on<int>(7, note("b"));
    ins<Events>().send(7, 1);
    ins<Events>().send(8, 1);
    EXPECT_EQ(trace, "b+a+");

    Bus<std::string> named;
    Sub c = named.on<int>("spring", note("c")), d = named.on<int>("spring", note("d"));
    trace.clear();
    named.send("spring");
    EXPECT_EQ(trace, "c-d-");
}

TEST(Events, HandlersSubscribeUnsubscribeAndSend) {
    App app({.scene = ""});
    Bus<int> bus;
    std::string trace;
    Sub off, gone, added;
    Sub first = bus.on<int>(1, [&](const int* depth) {
        trace += "first ";
        if (*depth > 0) return;
        off.off();
        gone = {};
        added = bus.on<int>(1, [&](const int*) { trace += "added "; });
        bus.send(1, 1);
        trace += "| ";
    });
    off = bus.on<int>(1, [&](const int*) { trace += "off "; });
    gone = bus.on<int>(1, [&](const int*) { trace += "gone "; });
    bus.send(1, 0);
    EXPECT_EQ(trace, "first first added | off ") << "off() counts from the next send, a destroyed Sub at once";
}

TEST(Events, WhoExpectsAnotherMessageIsSkippedAndAFailureHarmsNobody) {
    App app({.scene = ""});
    Bus<int> bus;
    int heard = 0;
    Sub wrong = bus.on<float>(1, [&](const float*) { heard += 100; });
    Sub failing = bus.on<int>(1, [&](const int*) { throw std::runtime_error("no"); });
    Sub right = bus.on<int>(1, [&](const int* value) { heard += *value; });
    bus.send(1, 5);
    EXPECT_EQ(heard, 5);
    EXPECT_EQ(logged(Level::Error), std::vector<std::string>{"a handler expects float, not int"});
    EXPECT_EQ(logged(Level::Exception).size(), 1u);
}
