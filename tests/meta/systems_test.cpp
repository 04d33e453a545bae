#include "engine/play/test.h"
#include "framework/SystemEntity.h"

#include <gtest/gtest.h>

using namespace eng;
using namespace MainGame;

namespace {

std::string* trace;  // what the systems did, in order

struct Named : SystemBase {
    explicit Named(char name) : name(name) {}
    const char name;
    void Note(const char* what) const { *trace += std::string(" ") + name + what; }
    void OnInit() override { Note("init"); }
    void OnDestroy() override { Note("end"); }
    Task<> OnLoading() override {
        Note("load");
        co_await nextFrame();
        Note("ready");
    }
    virtual void OnWave(int number) { Note(std::to_string(number).c_str()); }
};
struct Map : Named {
    Map() : Named('m') {}
};
struct Waves : Named {
    Waves() : Named('w') {}
    void OnWave(int) override { throw std::runtime_error("no monsters"); }
};
struct ArenaWaves : Waves {};
struct Shop : Named {
    explicit Shop(int) : Named('s') {}
};
struct Silent : SystemBase {};

struct Battle : EntitySystemBase {
    ~Battle() override { End(); }
    std::string field{"a field long enough to have a place of its own"};
    void Wave(int number) { Each(&Named::OnWave, number); }
    using EntitySystemBase::Loading;
};

}

TEST(Systems, RunInTheOrderInWhichTheyWereAdded) {
    App app({.scene = ""});
    std::string did;
    trace = &did;
    Battle battle;
    battle.AddSystem<Shop>(5);
    battle.AddSystem<Silent>();
    battle.AddSystem<ArenaWaves>();
    battle.AddSystem<Map>();
    battle.Init();
    battle.Tasks.start(battle.Loading());
    app.stepUntil([&] { return !battle.Tasks.busy(); });
    EXPECT_EQ(did, " sinit winit minit sload sready wload wready mload mready");

    did.clear();
    battle.Wave(7);  // a system that fails does not stop the others
    EXPECT_EQ(did, " s7 m7");
    EXPECT_EQ(logged(Level::Exception).size(), 1u);

    did.clear();
    battle.Clear();
    battle.Init();
    EXPECT_EQ(did, " send wend mend");
}

TEST(Systems, AreFoundByTheirClass) {
    App app({.scene = ""});
    std::string did;
    trace = &did;
    Battle battle;
    auto& arena = battle.AddSystem<ArenaWaves>();
    EXPECT_EQ(battle.GetSystem<Waves>(), &arena);
    EXPECT_EQ(&battle.AddSystem<ArenaWaves>(), &arena);
    auto& waves = battle.AddSystem<Waves>();
    EXPECT_EQ(battle.GetSystem<Waves>(), &waves);
    EXPECT_EQ(waves.SysEntity, &battle);
    EXPECT_EQ(battle.GetSystem<Shop>(), nullptr);

    battle.RemoveSystem<Waves>();
    EXPECT_EQ(battle.GetSystem<Waves>(), &arena);
    EXPECT_EQ(did, " wend");
}

TEST(Systems, EndWhileTheirOwnerIsWhole) {
    App app({.scene = ""});
    struct Reaper : SystemBase {
        explicit Reaper(std::string& field) : field(field) {}
        void OnDestroy() override { field += ", mown"; }
        std::string& field;
    };
    {
        Battle battle;
        battle.AddSystem<Reaper>(battle.field);  // the checkers tell when that is gone
    }
    EXPECT_TRUE(logged(Level::Error).empty());
}

// What a system or the battle has begun never goes on without it.
TEST(Systems, EndTheirTasks) {
    App app({.scene = ""});
    int done = 0;
    auto work = [](int* done) -> Task<> {
        co_await delay(100);
        ++*done;
    };
    std::string did;
    trace = &did;
    {
        Battle battle;
        battle.AddSystem<Map>().Tasks.start(work(&done));
        battle.Tasks.start(work(&done));
        battle.Clear();
        app.stepUntil([&] { return done > 0; }, 1);
        EXPECT_EQ(done, 1);
        battle.Tasks.start(work(&done));
    }
    app.stepUntil([] { return false; }, 1);
    EXPECT_EQ(done, 1);
}
