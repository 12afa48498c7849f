#include "engine/base/clock.h"
#include "engine/world/world.h"
#include "tests/allocations.h"
#include "tests/engine/trees/puppet.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace {

Tree& Plant(const Asset<TreeAsset>& asset, SceneObject& foe)
{
    SceneObject& object = The<World>().Make("actor");
    auto& who = object.Add<puppet::Puppet>();
    who.Foe = &foe;
    who.Near = 6;
    who.Played.reserve(1 << 16); // so that the record of clips allocates nothing during the measurement
    Tree& tree = object.Add<Tree>();
    tree.Install(asset);
    tree.Start();
    return tree;
}

void Step()
{
    The<Clock>().BeginFrame(1 / 60.f);
    while (The<Clock>().NextStep()) The<Trees>().Step();
}

// Measures a step of 300 fighters in which nothing changes. The benchmark CrowdAttacks includes the game's own tasks.
void TickCrowd(benchmark::State& state)
{
    puppet::Register(The<Tasks>());
    SceneObject& foe = The<World>().Make("foe");
    const auto lead = puppet::HeroTree("lead"), follow = puppet::HeroTree("follow");
    for (int i = 0; i < 300; ++i) Plant(i == 0 ? lead : follow, foe);
    for (int i = 0; i < 200; ++i) Step();
    const int64_t before = Allocations();
    for (auto _ : state) Step();
    state.counters["allocations"] = double(Allocations() - before);
    EndServices();
}
BENCHMARK(TickCrowd)->Unit(benchmark::kMicrosecond);

// Starts an actor's tree, runs its first tick and stops it.
void BeginAndEnd(benchmark::State& state)
{
    puppet::Register(The<Tasks>());
    SceneObject& foe = The<World>().Make("foe");
    Tree& tree = Plant(puppet::HeroTree("lead"), foe);
    for (auto _ : state) {
        tree.Start();
        The<Trees>().Step();
        tree.Stop();
    }
    EndServices();
}
BENCHMARK(BeginAndEnd)->Unit(benchmark::kMicrosecond);

}
