/*
 * Measures the time and memory allocations of one simulation step for animated heroes, a large
 * crowd and many tweens. Each benchmark fills a Stage with objects and passes it to Run, which
 * warms up before it measures.
 */
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/world/world.h"
#include "game/battle/enemies/troupemesh.h"
#include "pack/figures.h"
#include "tests/allocations.h"
#include "tests/pack/folder.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace {

struct Stage {
    TestFolder Folder;
    Scope Running;
    Stage() { The<Clock>().BeginFrame(Clock::StepSeconds); }
    // Ends the running tweens before the services. The folder is a member, so it outlives both.
    ~Stage()
    {
        Running.End();
        EndServices();
    }
    void Step()
    {
        // Uses up any steps left from the last frame, so that each call simulates exactly one
        // step.
        while (The<Clock>().NextStep()) {}
        The<Clock>().BeginFrame(Clock::StepSeconds);
        The<Clock>().NextStep();
        The<Tweens>().Step();
        The<Animators>().Step();
    }
};

// Measures steps after 120 steps of preparation, and counts their memory allocations.
void Run(benchmark::State& state, Stage& stage)
{
    for (int i = 0; i < 120; ++i) stage.Step();
    const int64_t before = Allocations();
    for (auto _ : state) stage.Step();
    // Divided by the number of iterations: 50 allocations in 100 steps show as 0.5.
    state.counters["allocations"] =
        benchmark::Counter(double(Allocations() - before), benchmark::Counter::kAvgIterations);
}

void Heroes(benchmark::State& state)
{
    Stage stage;
    pack::figures::FigureDesign figure;
    figure.motion = "archer";
    stage.Folder.Write(
        "Assets/GameMain/Models/Hero.model",
        WriteModel(pack::figures::BuildFigure("Hero", figure, pack::figures::Scripts::Read("content"))));
    The<Assets>().Mount(stage.Folder.Path.string());
    for (int i = 0; i < state.range(0); ++i) {
        auto& animator = The<World>().Make("Hero").Add<Animator>();
        animator.SetModel("Hero");
        // The last argument runs from 0 to 29 / 40 = 0.725, so the heroes do not all play alike.
        animator.Play("Run", 0, float(i) / 40);
    }
    Run(state, stage);
}
BENCHMARK(Heroes)->Arg(30)->Unit(benchmark::kMicrosecond);

void Crowd(benchmark::State& state)
{
    Stage stage;
    pack::figures::FigureDesign figure;
    figure.motion = "shamble";
    figure.crowd = true;
    const auto baked =
        game::BakeClips(pack::figures::BuildFigure("ZB", figure, pack::figures::Scripts::Read("content")), "ZB");
    for (int i = 0; i < state.range(0); ++i) {
        auto& body = The<World>().Make("Zombie").Add<game::Troupemesh>();
        body.SetClips(&baked.Clips);
        // Odd bodies walk and even ones run, 500 of each for an argument of 1000.
        body.CrossFade(i % 2 ? "ZB001_Walk_1" : "ZB001_Run_4", 0.2f);
    }
    Run(state, stage);
}
BENCHMARK(Crowd)->Arg(1000)->Unit(benchmark::kMicrosecond);

void ManyTweens(benchmark::State& state)
{
    Stage stage;
    for (int i = 0; i < state.range(0); ++i)
        MoveTo(stage.Running, The<World>().Make("Thing"), {1, 2, 3}, 0.5f).Loop(Yoyo);
    Run(state, stage);
}
BENCHMARK(ManyTweens)->Arg(500)->Unit(benchmark::kMicrosecond);

}
