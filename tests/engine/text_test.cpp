#include "engine/text.h"

#include <gtest/gtest.h>

using namespace eng;

TEST(Fill, Formats) {
    struct Case {
        std::string result, expected;
    };
    const Case cases[] = {
        {fill("{0} of {1}", 3, "ten"), "3 of ten"},
        {fill("{1}{0}{1}", 1, 2), "212"},
        {fill("{0:D2}:{1:00}", 5, 123), "05:123"},
        {fill("{0:D2}", -5), "-05"},
        {fill("{0:D2}", std::int64_t{9007199254740993}), "9007199254740993"},
        {fill("{0:F2} {0:F0} {0:0.00}", 2.675), "2.68 3 2.68"},
        {fill("{0:F1}", 9.96), "10.0"},
        {fill("{0:F1}", -0.04), "0.0"},
        {fill("{0:0.##} {1:0.##} {2:0.##}", 1.5, 2, 0.126), "1.5 2 0.13"},
        {fill("{0} day|days, {1} day|days left", 1, 21), "1 day, 21 days left"},
        {fill("{0} this|", 1), "1 this"},
        {fill("{0:0.0#}", 3), "3.0"},
        {fill("{0:P0} {1:P1} {2:P0}", 0.5, 0.1235, 0.35f), "50 % 12.4 % 35 %"},
        {fill("{0} {1} {2} {3}", 0.8f, 4.99, 1e15, 16777216.f), "0.8 4.99 1000000000000000 16777216"},
        {fill("{0} {1} { {NAME=x} {0", 7), "7 {1} { {NAME=x} {0"},
        {fill("{{0}} {-1} {99999999999}", 7), "{7} {-1} {99999999999}"},
        {fill("{0}", "{0}"), "{0}"},
        {fill("{0:D999999999} {0:X} {0:}", 7), "7 7 7"},
    };
    for (const auto& [result, expected] : cases) EXPECT_EQ(result, expected);
}

TEST(Number, ReadAndWritten) {
    EXPECT_EQ(number(4.99), "4.99");
    EXPECT_EQ(number(-5), "-5");
    EXPECT_EQ(number(0), "0");
    EXPECT_EQ(number(1e-7), "0.0000001");
    EXPECT_EQ(number(12.5, 2), "12.50");
    EXPECT_EQ(number(0.999, 2), "1.00");
    EXPECT_EQ(parseInt(" +12 "), 12);
    EXPECT_EQ(parseInt("12a", 7), 7);
    EXPECT_EQ(parseInt("4000000000", 7), 7);
    EXPECT_EQ(parseReal("-2.5"), -2.5);
    EXPECT_EQ(parseReal("nan", 7), 7);
}
