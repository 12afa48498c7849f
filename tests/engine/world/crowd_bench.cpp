/*
 * Measures the CPU cost of simulation steps in which 300 agents chase a hero who walks in a
 * circle. The first benchmark drives the Detour crowd directly and leaves its time in BareSeconds.
 * The second runs as many agents through the engine and divides by that time, so the first has to
 * run before it. The third adds colliders, triggers and falling bodies and counts memory
 * allocations. Warm-up steps keep the start of the battle out of the results.
 */
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/world/nav_mesh.h"
#include "engine/world/nav_mesh_inner.h"
#include "engine/world/navigation.h"
#include "engine/world/physics.h"
#include "engine/world/world.h"
#include "tests/allocations.h"

#include <benchmark/benchmark.h>
#include <DetourCrowd.h>

#include <ctime>

using namespace engine;

namespace {

constexpr int Enemies = 300, Bullets = 200, Volumes = 40, Pieces = 66;

std::shared_ptr<NavMesh> Street() // 60 × 60 m, with houses at the corners and cars on the road
{
    NavMeshSource source;
    const Vec3 a{-30, 0, -30}, b{30, 0, -30}, c{30, 0, 30}, d{-30, 0, 30};
    source.Ground = {a, b, c, a, c, d};
    // Width and depth are half sizes, measured from the centre: block(18, 18, 5, 6) covers x from
    // 13 to 23 and z from 12 to 24.
    const auto block = [&](float x, float z, float width, float depth) {
        source.Blocked.push_back(
            {{x - width, z - depth}, {x + width, z - depth}, {x + width, z + depth}, {x - width, z + depth}});
    };
    for (const float x : {-18.f, 18.f}) {
        for (const float z : {-18.f, 18.f}) block(x, z, 5, 6);
    }
    block(-8, 12, 1, 2);
    block(9, -11, 2, 1);
    block(12, 9, 1, 2);
    block(-11, -8, 2, 1);
    return NavMesh::Read("street", BakeNavMesh(source));
}

// Index i picks one of four groups, each 24 m from the centre on an axis and so between the
// houses. Callers divide the result to start closer: by 2 for groups at 12 m, by 3 for groups at 8
// m.
Vec3 SpawnPoint(Random& random, int i)
{
    static constexpr Vec3 groups[]{{0, 0, 24}, {24, 0, 0}, {-24, 0, 0}, {0, 0, -24}};
    const Vec2 offset = random.InCircle() * 4;
    return groups[i % 4] + Vec3{offset.X, 0, offset.Y};
}

Vec3 HeroPosition(int step) // the hero walks in a circle with a radius of 5 m
{
    // 0.8 radians a second on a radius of 5 m is 4 m/s, and a full circle takes about 471 steps.
    const float angle = float(step) / 60 * 0.8f;
    return {5 * std::sin(angle), 0, 5 * std::cos(angle)};
}

// The physics of a large battle: all enemies chase the hero, and in each step 30 of them set a new destination.
struct Battle {
    engine::World& World = The<engine::World>();
    std::vector<NavAgent*> Agents;
    std::vector<SceneObject*> Flying;
    NavAgent* Hero = nullptr;
    Random Dice;
    int Steps = 0;
    double AgentSeconds = 0, ContactSeconds = 0, QuerySeconds = 0;

    explicit Battle(bool hasColliders)
    {
        The<Navigation>().SetMesh(Street());
        SceneObject& hero = World.Make("hero");
        hero.SetPosition(HeroPosition(0));
        Hero = &hero.Add<NavAgent>();
        for (int i = 0; i < Enemies; ++i) {
            SceneObject& enemy = World.Make("enemy");
            enemy.SetLayer("Enemy");
            enemy.SetPosition(SpawnPoint(Dice, i));
            if (hasColliders) enemy.Add<CapsuleCollider>().SetRadius(0.35f);
            NavAgent& agent = enemy.Add<NavAgent>();
            agent.SetStoppingDistance(1);
            Agents.push_back(&agent);
        }
        if (!hasColliders) return;
        hero.SetLayer("Player");
        hero.Add<CapsuleCollider>();
        // The first 200 objects are bullets. The last 40 are larger volumes, which are not added
        // to Flying and so are not moved by Step.
        for (int i = 0; i < Bullets + Volumes; ++i) {
            SceneObject& object = World.Make("flying");
            object.SetLayer(i < Bullets ? "Bullet" : "Default");
            auto& sphere = object.Add<SphereCollider>();
            sphere.SetTrigger(true);
            sphere.SetRadius(i < Bullets ? 0.15f : 2);
            object.SetPosition(SpawnPoint(Dice, i) / 2);
            if (i < Bullets) Flying.push_back(&object);
        }
        SceneObject& ground = World.Make("ground");
        ground.Add<BoxCollider>().SetSize({60, 2, 60});
        ground.SetPosition({0, -1, 0});
        for (int i = 0; i < Pieces; ++i) {
            SceneObject& piece = World.Make("piece");
            piece.SetLayer("EnvRigidbody");
            piece.SetPosition(SpawnPoint(Dice, i) / 3 + Vec3{0, 2 + float(i % 9), 0});
            piece.Add<BoxCollider>().SetSize({0.3f, 0.3f, 0.3f});
            piece.Add<Body>();
        }
    }
    ~Battle() { EndServices(); }

    void Step()
    {
        The<Clock>().BeginFrame(Clock::StepSeconds);
        while (The<Clock>().NextStep()) {
            Hero->Warp(HeroPosition(Steps));
            // Spreads the new destinations over ten steps: step 3 serves agents 3, 13 and so on up
            // to 293, so each of the 300 gets a new one every tenth step.
            for (int i = Steps % 10; i < int(Agents.size()); i += 10)
                Agents[size_t(i)]->SetDestination(Hero->Object().Position());
            for (size_t i = 0; i < Flying.size(); ++i) {
                const Vec3 position = Flying[i]->Position();
                const bool isOut = std::abs(position.X) > 25 || std::abs(position.Z) > 25;
                if (isOut) Flying[i]->SetActive(false);
                // Bullet i flies a third of a metre in each step, in the direction of the angle i
                // in radians, until it starts again at the hero.
                Flying[i]->SetPosition(isOut ? HeroPosition(Steps)
                                             : position + Vec3{std::sin(float(i)) / 3, 0, std::cos(float(i)) / 3});
                Flying[i]->SetActive(true);
            }
            if (!Flying.empty()) { // one enemy dies and spawns again at another position
                // 7 and 300 have no common factor, so 300 steps in a row pick each enemy once:
                // step 42 picks 294 and step 43 picks 1.
                SceneObject& enemy = Agents[size_t(Steps * 7 % Enemies)]->Object();
                enemy.SetActive(false);
                enemy.SetPosition(SpawnPoint(Dice, Steps));
                enemy.SetActive(true);
            }
            World.StepPhysics(Clock::StepSeconds);
            World.Step(Clock::StepSeconds);
            World.LateStep(Clock::StepSeconds);
        }
        World.EndFrame();
        ++Steps;
    }
};

// Written by BareCrowd and read by AgentsAlone. It stays 0 when the bare crowd is filtered out,
// and the ratio is then reported as 0.
double BareSeconds = 0;

// The result is the total over all iterations, so two results can be compared only if both
// benchmarks run the same number of them, here 600.
template <class F>
double Measure(benchmark::State& state, F step) // returns CPU seconds
{
    const std::clock_t began = std::clock();
    for (auto _ : state) step();
    return double(std::clock() - began) / CLOCKS_PER_SEC;
}

// The crowd library alone, with the same mesh and figures, as a reference for the other benchmarks.
void BareCrowd(benchmark::State& state)
{
    const auto source = Street();
    const DetourMesh mesh = OpenNavMesh(*source);
    const LibraryPtr<dtCrowd, dtFreeCrowd> crowd(dtAllocCrowd());
    crowd->init(512, 0.3f, mesh.get());
    Random dice;
    dtCrowdAgentParams params{};
    params.radius = 0.3f;
    params.height = 1.8f;
    params.maxSpeed = 3.5f;
    params.maxAcceleration = 35;
    params.collisionQueryRange = 1.2f;
    params.pathOptimizationRange = 12;
    params.separationWeight = 4;
    params.updateFlags = DT_CROWD_OPTIMIZE_VIS | DT_CROWD_SEPARATION;
    for (int i = 0; i < Enemies; ++i) {
        const Vec3 position = SpawnPoint(dice, i);
        // Detour takes a position as three floats in a row, so X, Y and Z must stay adjacent and
        // in this order in Vec3.
        crowd->addAgent(&position.X, &params);
    }
    int steps = 0;
    const auto step = [&] {
        const Vec3 hero = HeroPosition(steps);
        const float half[3]{2, 4, 2};
        for (int i = steps++ % 10; i < Enemies; i += 10) {
            dtPolyRef polygon = 0;
            Vec3 position;
            crowd->getNavMeshQuery()->findNearestPoly(&hero.X, half, crowd->getFilter(0), &polygon, &position.X);
            // The loop index serves as the agent index, because an empty crowd hands out its slots
            // from 0 upwards.
            crowd->requestMoveTarget(i, polygon, &position.X);
        }
        crowd->update(Clock::StepSeconds, nullptr);
    };
    // A group 24 m away needs about 7 s at 3.5 m/s. 600 steps are 10 s at 60 steps a second,
    // enough to close in on the hero.
    for (int i = 0; i < 600; ++i) step();
    BareSeconds = Measure(state, step);
}
BENCHMARK(BareCrowd)->Name("Budget/bare crowd")->Unit(benchmark::kMillisecond)->Iterations(600);

void AgentsAlone(benchmark::State& state)
{
    Battle battle(false);
    for (int i = 0; i < 600; ++i) battle.Step();
    const double seconds = Measure(state, [&] { battle.Step(); });
    state.counters["to bare crowd"] = BareSeconds > 0 ? seconds / BareSeconds : 0;
}
BENCHMARK(AgentsAlone)
    ->Name("Budget/agents, at most 1.5 times the bare crowd")
    ->Unit(benchmark::kMillisecond)
    ->Iterations(600);

void WholeStep(benchmark::State& state)
{
    Battle battle(true);
    // 1200 steps take every enemy through four respawns, so memory that is needed just the first
    // time is not counted below.
    for (int i = 0; i < 1200; ++i) battle.Step();
    const int64_t before = Allocations();
    for (auto _ : state) battle.Step();
    // The divisor must equal the number of iterations set below, or the average per step is wrong.
    state.counters["allocations"] = double(Allocations() - before) / 600;
}
BENCHMARK(WholeStep)->Unit(benchmark::kMillisecond)->Iterations(600);

}
