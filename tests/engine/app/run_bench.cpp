/*
 * Measures how long a frame takes with many events, with routines and timers, or with entities,
 * and how many allocations a step makes. Each benchmark hands Step a function that sets up the
 * load once, and optionally one that runs before each frame. Step warms up, then divides the rise
 * of Allocations by the number of measured iterations.
 */
#include "engine/app/app.h"
#include "engine/app/entity.h"
#include "engine/base/clock.h"
#include "tests/allocations.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace {

struct NumberEvent {
    int Value;
};
constexpr EntityKind Plain{"Plain", [](const std::string& name) -> const std::string& { return name; }, 50};
struct Walker : Entity {
    static constexpr const EntityKind& Kind = Plain;
    void OnUpdate(float elapsed, float) override { Walked += elapsed; }
    float Walked = 0;
};

// Measures frames of one step each, after `begin` has filled the scope. Counts the memory allocations per step, which
// should be 0 after some frames.
void Step(benchmark::State& state, const std::function<void(Scope&)>& begin, const std::function<void()>& each = {})
{
    App app({.HasWindow = false, .Seed = 1});
    Scope scope;
    begin(scope);
    const auto step = [&] {
        if (each) each();
        app.Frame(1 / 60.f);
    };
    // The first frames may allocate while entities appear and lists grow, so 20 of them run before
    // the count is read and do not enter the result.
    for (int i = 0; i < 20; ++i) step();
    const int64_t before = Allocations();
    for (auto _ : state) step();
    state.counters["allocations a step"] = double(Allocations() - before) / double(state.iterations());
}

void Events(benchmark::State& state)
{
    // Must outlive the scope inside Step, because the listeners hold it by reference.
    int64_t sum = 0;
    Step(
        state,
        [&](Scope& scope) {
            for (int i = 0; i < 10; ++i) scope.On<NumberEvent>([&](const NumberEvent& event) { sum += event.Value; });
        },
        [] {
            // With 10 listeners, one step makes 10000 * 10 = 100000 calls.
            for (int i = 0; i < 10000; ++i) Fire(NumberEvent{i});
        });
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(Events)->Unit(benchmark::kMicrosecond)->Name("Run/10000 events to 10 listeners");

void RoutinesAndTimers(benchmark::State& state)
{
    int64_t sum = 0;
    Step(state, [&](Scope& scope) {
        for (int i = 0; i < 1000; ++i) {
            scope.Every(1 / 60.f, [&] { ++sum; });
            scope.Run([&]() -> Routine {
                for (;;) {
                    co_await NextStep{};
                    ++sum;
                }
            });
        }
    });
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(RoutinesAndTimers)->Unit(benchmark::kMicrosecond)->Name("Run/1000 routines and 1000 timers");

void EntityUpdates(benchmark::State& state)
{
    Step(state, [](Scope&) {
        for (int i = 0; i < 1000; ++i) The<Entities>().Show<Walker>(std::make_shared<EntityData>());
    });
}
BENCHMARK(EntityUpdates)->Unit(benchmark::kMicrosecond)->Name("Run/1000 entities");

}
