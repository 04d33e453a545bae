#include "engine/play/test.h"
#include "engine/scene/objectfile.h"

#include <filesystem>
#include <fmt/format.h>
#include <fstream>
#include <gtest/gtest.h>

using namespace eng;

namespace {
struct Lamp : Behaviour {
    float power{1};
    Vec2 reach;
    PicturePtr picture;
    TemplatePtr spark;
    Ref<Object> bulb, holder;
    std::vector<Ref<Object>> wires;
    bool wired{};

    void onCreate() override { wired = bulb && wires.size() == 2 && wires[1] && bulb->get<Lamp>(); }
};
BEHAVIOUR(Lamp, power, reach, picture, spark, bulb, holder, wires)

// An asset folder of its own, filled by each test.
class AssetsTest : public testing::Test {
protected:
    AssetsTest() { std::filesystem::remove_all(root_); }
    ~AssetsTest() override { std::filesystem::remove_all(root_); }

    void write(const std::string& file, std::string_view text) {
        std::filesystem::create_directories((root_ / file).parent_path());
        std::ofstream(root_ / file) << text;
    }
    eng::Setup setup(std::string scene = "") { return {.assets = root_, .scene = std::move(scene)}; }

private:
    std::filesystem::path root_ = testing::TempDir() + "assets_" + std::to_string(getpid());
};

bool hasLine(const std::vector<std::string>& lines, std::string_view part) {
    return std::ranges::any_of(lines, [&](const std::string& line) { return line.find(part) != line.npos; });
}
}

TEST_F(AssetsTest, AreFoundByLocation) {
    write("Table/Items.csv", "1^2");
    write("Monsters/_any.xml", R"(<object name="{name}"/>)");
    write("Monsters/Slug.xml", R"(<object name="Slow"/>)");
    App app(setup());
    EXPECT_EQ(*load<std::string>("Table/Items.csv"), "1^2");
    EXPECT_EQ(load<Template>("Monsters/Slug.prefab")->root.name, "Slow");
    EXPECT_EQ(load<Template>("Monsters/Ant")->root.name, "Ant");
    EXPECT_EQ(load<Template>("Monsters/Ant"), load<Template>("Monsters/Ant"));
    EXPECT_TRUE(load<Picture>("Monsters/Slug.png")->drawn);
    EXPECT_EQ(load<Picture>("Monsters/Slug.png")->name, "Slug");
    EXPECT_TRUE(logged(Level::Error).empty());

    for (int i = 0; i < 2; i++) {
        EXPECT_EQ(load<Template>("Heroes/Carrot"), nullptr);
        EXPECT_EQ(load<Sound>("Sound/click"), nullptr);
        for (const char* outside : {"../secret.txt", "/etc/passwd", "Table/../../secret.txt", "..\\secret.txt", ""})
            EXPECT_EQ(load<std::string>(outside), nullptr) << outside;
    }
    EXPECT_EQ(logged(Level::Error).size(), 7u) << "each is named once";
}

TEST_F(AssetsTest, ProjectNamesTheLayers) {
    write("project.xml", R"(<project><sorting layers="Low High"/>
        <collision layers="Shot Slug Wall Air">
            <meet layer="Shot" with="Slug Wall"/>
            <meet layer="Shot" with="Moon"/>
        </collision></project>)");
    App app(setup());
    const auto& project = ins<Project>();
    EXPECT_EQ(project.sorting, (std::vector<std::string>{"Low", "High"}));
    EXPECT_EQ(project.meets, (std::vector<std::uint32_t>{0b110, 0b001, 0b001, 0}));
    EXPECT_TRUE(hasLine(logged(Level::Error), "project.xml:4: no such collision layer: Moon"));
}

TEST_F(AssetsTest, AnObjectFileBuildsATree) {
    write("Street/Lamp.xml", R"(
        <object name="Lamp" tag="Light" at="1,2,3" scale="2" turn="45" active="no">
          <Lamp power="2.5" reach="3,4" picture="Street/glow" spark="Street/Spark" bulb="Bulb" holder="." wires="Bulb|Bulb/Wire"/>
          <object name="Bulb" scale="1,-1"><Lamp enabled="no"/><object name="Wire"/></object>
        </object>)");
    write("Street/Spark.xml", "<object/>");
    write("Street/Row.xml",
          R"(<object><object file="Street/Lamp" name="First" active="yes"><object name="Sign"/></object></object>)");
    App app(setup());
    auto& scene = ins<Scene>();
    Object& lamp = scene.spawn(load<Template>("Street/Lamp"));
    EXPECT_EQ(lamp.name + lamp.tag, "Lamp(Clone)Light");
    EXPECT_EQ(lamp.at, Vec3(1, 2, 3));
    EXPECT_EQ(lamp.scale, (Vec2{2, 2}));
    EXPECT_FALSE(lamp.active());
    auto& light = *lamp.get<Lamp>();
    EXPECT_EQ(light.power, 2.5f);
    EXPECT_EQ(light.reach, (Vec2{3, 4}));
    EXPECT_EQ(light.picture->name, "glow");
    EXPECT_EQ(light.spark->name, "Spark");
    EXPECT_EQ(light.holder, Ref<Object>(lamp));
    EXPECT_TRUE(light.wired) << "references are set before the first hook";
    EXPECT_FALSE(lamp.child("Bulb")->get<Lamp>()->enabled());

    Object& row = scene.spawn(load<Template>("Street/Row"));
    EXPECT_TRUE(row.child("First")->activeInTree());
    EXPECT_TRUE(row.child("First")->get<Lamp>()->wired) << "paths begin at the top of the file that names them";
    EXPECT_TRUE(row.child("First/Sign"));
    EXPECT_TRUE(logged(Level::Error).empty());
}

TEST_F(AssetsTest, MistakesAreNamedWithTheirLine) {
    write("Broken.xml", "<object>\n<object>\n</object");
    write("Wrong.xml",
          "<object size=\"3\">\n<Lamp power=\"much\" height=\"3\"/>\n<Lantern/>\n<object layer=\"Air\"/></object>");
    write("Round.xml", R"(<object><object file="Round"/></object>)");
    App app(setup());
    auto& scene = ins<Scene>();
    Object& broken = scene.spawn(load<Template>("Broken"));
    EXPECT_EQ(broken.name, "Broken(Clone)");
    EXPECT_TRUE(broken.children().empty());
    EXPECT_TRUE(scene.spawn(load<Template>("Wrong")).get<Lamp>());
    scene.spawn(load<Template>("Round"));
    auto errors = logged(Level::Error);
    for (const char* part : {"Broken.xml:3: ", "Wrong.xml:1: an object has no size", "Wrong.xml:2: power=\"much\"",
                             "Wrong.xml:2: Lamp has no height", "Wrong.xml:3: no such behaviour: Lantern",
                             "Wrong.xml:4: layer", "Round.xml:1: file"})
        EXPECT_TRUE(hasLine(errors, part)) << part;
}

TEST_F(AssetsTest, FiftyScenesLaterNothingIsLeft) {
    for (const char* name : {"City", "Field"})
        write(fmt::format("Scenes/{}.xml", name),
              fmt::format(R"(<scene><object name="{}"><Lamp picture="{}"/><object file="Part"/></object></scene>)",
                          name, name));
    write("Part.xml", "<object><Lamp/></object>");
    App app(setup("Scenes/City"));
    app.step();
    auto& scene = ins<Scene>();
    EXPECT_EQ(scene.name(), "City");
    Object& kept = scene.create("kept");
    scene.keep(kept);
    std::size_t after2 = 0;
    for (int i = 1; i <= 50; i++) {
        auto loading = scene.load(i % 2 ? "Scenes/Field" : "Scenes/City");
        ASSERT_TRUE(app.stepUntil([&] { return loading->done; }, 1));
        app.step();
        ASSERT_TRUE(scene.find(i % 2 ? "Field" : "City"));
        ASSERT_FALSE(scene.find(i % 2 ? "City" : "Field"));
        if (i == 2) after2 = alive();
    }
    EXPECT_EQ(alive(), after2);
    EXPECT_EQ(ins<Assets>().pictures.size(), 1u);
    EXPECT_EQ(scene.find("kept"), &kept);
}
