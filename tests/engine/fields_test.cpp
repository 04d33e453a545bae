#include "engine/fields.h"
#include "engine/play/test.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

using namespace eng;

namespace {
// Seconds in memory, milliseconds in files.
struct Delay {
    double seconds{};
};
}
template <> inline constexpr Type eng::typeFor<Delay>{
    .kind = Type::Own,
    .readJson =
        [](void* delay, const Json& json) {
            if (json.is_number()) static_cast<Delay*>(delay)->seconds = json.get<double>() / 1000;
            return json.is_number();
        },
    .writeJson =
        [](const void* delay, std::string& json) {
            json += std::to_string(int(static_cast<const Delay*>(delay)->seconds * 1000));
        }};

namespace {
enum class Quality { White, Green, Blue };
NAMES(Quality, White, Green, Blue)
enum class Unnamed : std::uint8_t { A, B = 7 };

struct Item {
    int id{};
    std::int64_t count{1};
    bool operator==(const Item&) const = default;
};
FIELDS(Item, id, count)

struct Everything {
    bool yes{};
    int whole{};
    std::uint8_t small{};
    std::int64_t large{};
    std::uint64_t huge{};
    float real{};
    double exact{};
    std::string text{};
    Quality quality{};
    Unnamed unnamed{};
    Vec2 place{};
    Colour colour{};
    std::vector<int> list{};
    std::vector<bool> claimed{};
    std::vector<std::vector<int>> groups{};
    std::array<float, 2> pair{};
    std::vector<Item> items{};
    OrderedMap<int, Item> byId{};
    std::map<std::string, std::vector<int>> byName{};
    Item single{};
};
FIELDS(Everything, yes, whole, small, large, huge, real, exact, text, quality, unnamed, place, colour, list, claimed,
       groups, pair, items, byId, byName, single)

Everything sample() {
    Everything all{
        .yes = true, .whole = -5, .small = 200, .large = -(1ll << 60), .huge = ~0ull, .real = 0.8f, .exact = 0.1};
    all.text = "a\"b\\c\n\x01 ü";
    all.quality = Quality::Blue;
    all.unnamed = Unnamed::B;
    all.place = {1, 2.5f};
    all.colour = {1, 0, 0, 1};
    all.list = {3, 5, 7};
    all.claimed = {true, false, true};
    all.groups = {{1, 2}, {}, {3}};
    all.pair = {1.5f, -2};
    all.items = {{1, 10}, {2, 20}};
    all.byId[9] = {9, 90};
    all.byId[-4] = {4, 40};
    all.byName["b"] = {1};
    all.byName["a"] = {};
    all.single = {8, 80};
    return all;
}

TEST(Json, EveryKindOfMemberComesBack) {
    const auto json = toJson(sample());
    EXPECT_EQ(json,
              R"({"yes":true,"whole":-5,"small":200,"large":-1152921504606846976,"huge":18446744073709551615,)"
              R"("real":0.8,"exact":0.1,"text":"a\"b\\c\n\u0001 ü","quality":2,"unnamed":7,"place":{"x":1,"y":2.5},)"
              R"("colour":{"r":1,"g":0,"b":0,"a":1},"list":[3,5,7],"claimed":[true,false,true],)"
              R"("groups":[[1,2],[],[3]],"pair":[1.5,-2],"items":[{"id":1,"count":10},{"id":2,"count":20}],)"
              R"("byId":{"9":{"id":9,"count":90},"-4":{"id":4,"count":40}},"byName":{"a":[],"b":[1]},)"
              R"("single":{"id":8,"count":80}})");
    Everything back;
    ASSERT_TRUE(fromJson(json, back, true));
    EXPECT_EQ(toJson(back), json);
    EXPECT_EQ(back.real, 0.8f);
}

TEST(Json, ATypeMayHaveAFormOfItsOwn) {
    std::vector<Delay> delays{{1.5}, {2}};
    EXPECT_EQ(toJson(delays), "[1500,2000]");
    ASSERT_TRUE(fromJson("[250,\"x\"]", delays));
    EXPECT_EQ(delays[0].seconds, 0.25);
    EXPECT_EQ(delays[1].seconds, 0);
}

TEST(Json, WhatCannotBeReadCostsOnlyItself) {
    App app({.scene = ""});
    Everything all = sample();
    const auto json =
        R"({"yes":1,"whole":3000000000,"small":-1,"text":5,"real":null,"list":[1,"x",3],"unknown":{"a":[]},)"
        R"("items":[{"id":4},{"id":"x","count":6},7],"byId":{"x":{},"5":{"id":5}},"exact":2})";
    ASSERT_TRUE(fromJson(json, all));
    EXPECT_TRUE(all.yes);
    EXPECT_EQ(all.whole, -5);
    EXPECT_EQ(all.small, 200);
    EXPECT_EQ(all.real, 0.8f);
    EXPECT_EQ(all.exact, 2);
    EXPECT_EQ(all.list, (std::vector{1, 0, 3}));
    EXPECT_EQ(all.items, (std::vector<Item>{{4, 1}, {0, 6}, {}}));
    EXPECT_EQ(all.byId.size(), 1u);
    const auto lines = logged(Level::Warning);
    EXPECT_EQ(lines.size(), 8u);
    EXPECT_NE(std::ranges::find_if(lines, [](auto& line) { return line.find("items/1/id") != line.npos; }),
              lines.end());

    EXPECT_FALSE(fromJson(json, all, true));
}

TEST(Json, NoJsonChangesNothing) {
    Item item{1, 2};
    for (const std::string text : {"", "{", "[]", "nonsense", R"({"id":5,"count":})", R"({"id":5} x)"})
        EXPECT_FALSE(fromJson(text, item)) << text;
    EXPECT_FALSE(fromJson(R"({"id":5,"a":)" + std::string(100000, '['), item));
    EXPECT_EQ(item, (Item{1, 2}));
}

TEST(Json, BrokenLettersAreReplaced) {
    std::string name = "Ra\xC3", back;
    EXPECT_EQ(toJson(name), "\"Ra\xEF\xBF\xBD\"");
    EXPECT_TRUE(fromJson("\"Ra\xC3\"", back));
    EXPECT_EQ(back, "Ra\xEF\xBF\xBD");
}

TEST(Json, AHugeMapIsReadInOrderAndAtOnce) {
    OrderedMap<int, int> many, back;
    for (int i = 0; i < 200000; i++) many[i * 7919 % 200003] = i;
    ASSERT_TRUE(fromJson(toJson(many), back));
    EXPECT_EQ(toJson(back), toJson(many));
}

// A member is written as text and read again; the text names what was understood.
template <class T> std::string again(std::string_view text) {
    T member{};
    const bool good = setText(&member, typeOf<T>(), text);
    return getText(&member, typeOf<T>()) + (good ? "" : " bad");
}

TEST(Text, Cells) {
    using Ints = std::vector<int>;
    EXPECT_EQ(again<int>(" -12 "), "-12");
    EXPECT_EQ(again<int>("abc"), "0 bad");
    EXPECT_EQ(again<int>("3000000000"), "0 bad");
    EXPECT_EQ(again<float>("0.80"), "0.8");
    EXPECT_EQ(again<float>("inf"), "0 bad");
    EXPECT_EQ(again<bool>("1"), "yes");
    EXPECT_EQ(again<Quality>("Green"), "Green");
    EXPECT_EQ(again<Quality>("2"), "Blue");
    EXPECT_EQ(again<Unnamed>("7"), "7");
    EXPECT_EQ(again<Ints>("3;5;7"), "3;5;7");
    EXPECT_EQ(again<Ints>("3;;7"), " bad");
    EXPECT_EQ(again<Ints>(""), "");
    EXPECT_EQ(again<std::vector<Ints>>("1;2|3"), "1;2|3");
    EXPECT_EQ(again<std::vector<std::vector<std::string>>>("a, b;c|d"), "a, b;c|d");
    EXPECT_EQ(again<Item>("4"), "4;1");
    EXPECT_EQ(again<std::vector<Item>>("1;100|2"), "1;100|2;1");
    EXPECT_EQ((again<OrderedMap<int, Item>>("7;1;100|5;2")), "7;1;100|5;2;1");
    EXPECT_EQ(again<Vec2>("1,2.5"), "1,2.5");
    EXPECT_EQ(again<Vec2>("1,2,3"), "0,0 bad");
    EXPECT_EQ(again<std::vector<Vec2>>("1,2;3"), "1,2;3,0");
    EXPECT_EQ(again<Curve>("0,1;0.5,2"), "0,1;0.5,2");
    EXPECT_EQ(again<Colour>("#ff8000"), "#FF8000");
    EXPECT_EQ(again<Colour>("#FF800080"), "#FF800080");
    EXPECT_EQ(again<Colour>("red"), "#00000000 bad");
}

TEST(Text, LinesOfCells) {
    using Lines = std::vector<std::vector<std::string>>;
    EXPECT_EQ(readCells("", '^'), Lines{});
    EXPECT_EQ(readCells("a^b\n1^\n", '^'), (Lines{{"a", "b"}, {"1", ""}}));
    EXPECT_EQ(readCells("a^\"b^\"\"x\"\"\n\"^ \"c\"\n\nlast", '^'), (Lines{{"a", "b^\"x\"\n", "c"}, {""}, {"last"}}));
    EXPECT_EQ(readCells("a^\"b\nc^d", '^'), (Lines{{"a", "\"b"}, {"c", "d"}})) << "a quote that is never closed";
}

TEST(Names, OfEnumerations) {
    EXPECT_EQ(nameOf(Quality::Green), "Green");
    EXPECT_EQ(named<Quality>("Blue"), Quality::Blue);
    EXPECT_FALSE(named<Quality>("Purple"));
}
}
