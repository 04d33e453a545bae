#include "../Allocations.h"
#include "engine/scene/physics.h"

#include <benchmark/benchmark.h>

using namespace eng;

namespace {
// 300 slugs stand in three rows of a hundred, as objects of a battlefield.
struct Battlefield {
    App app{{.scene = ""}};
    Physics& physics = ins<Physics>();
    Battlefield() {
        Object& field = ins<Scene>().create("field");
        for (int i = 0; i < 300; i++) {
            Object& slug = ins<Scene>().create("slug", &field);
            slug.at = {float(i % 100) - 50, float(i / 100) * 4};
            slug.add<Collider>().size = {.9f, 1.1f};
        }
        app.step();
    }
};
}

// Aim: 1.5 ms, and no allocation.
void hitsOf5000Shots(benchmark::State& state) {
    Battlefield field;
    std::vector<Probe> probes;
    for (int i = 0; i < 5000; i++) {  // each crosses two or three of a row
        Vec2 from{ins<Random>().real(-50, 47), float(ins<Random>().number(0, 3)) * 4};
        probes.push_back({from, from + Vec2{2, 0}, .1f});
    }
    std::vector<Hit> hits;
    field.physics.hits(probes, hits);
    long made = 0;
    for (auto _ : state) {
        long before = allocations;
        field.physics.hits(probes, hits);
        made += allocations - before;
    }
    state.counters["hits a shot"] = double(hits.size()) / double(probes.size());
    state.counters["allocations"] = double(made);
}
BENCHMARK(hitsOf5000Shots)->Unit(benchmark::kMillisecond);

// Aim of both: 10 µs.
void oneProbe(benchmark::State& state) {
    Battlefield field;
    for (auto _ : state) benchmark::DoNotOptimize(field.physics.hits({{-3, 0}, {3, 8}, .1f}));
}
BENCHMARK(oneProbe)->Unit(benchmark::kMicrosecond);

void onePoint(benchmark::State& state) {
    Battlefield field;
    for (auto _ : state) benchmark::DoNotOptimize(field.physics.atPoint({0, 4}));
}
BENCHMARK(onePoint)->Unit(benchmark::kMicrosecond);

void contactsOf300(benchmark::State& state) {
    Battlefield field;
    ins<Project>().meets = {1};
    for (auto _ : state) field.physics.contacts();
}
BENCHMARK(contactsOf300)->Unit(benchmark::kMicrosecond);

// 5,000 shots as objects, which meet slugs but not each other. Every second frame they jump on, so that all contacts
// change.
void contactsOf5000Shots(benchmark::State& state) {
    Battlefield field;
    ins<Project>().meets = {2, 1};
    Object& shots = ins<Scene>().create("shots");
    for (int i = 0; i < 5000; i++) {
        Object& shot = ins<Scene>().create("shot", &shots);
        shot.layer = 1;
        shot.at = {ins<Random>().real(-50, 50), float(ins<Random>().number(0, 3)) * 4};
        shot.add<Collider>().radius = .1f;
    }
    field.app.step();
    for (auto _ : state) {
        shots.at.x = shots.at.x > 0 ? 0 : .5f;
        field.physics.contacts();
    }
}
BENCHMARK(contactsOf5000Shots)->Unit(benchmark::kMillisecond);
