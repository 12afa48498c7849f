/*
 * Plays battles in an App without a window and counts the frames that allocate memory. The Fight
 * service holds what the figures share: the hero, the random numbers and the totals. Zombies and
 * shots replace themselves by hiding their own entity and showing a new one of the same type, so
 * the benchmark fills the field once and then just runs frames. The hero must be set before the
 * first entity appears, because zombies and shots read its position.
 */
#include "engine/app/app.h"
#include "engine/app/entity.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/motion/animator.h"
#include "engine/motion/particles.h"
#include "engine/motion/tween.h"
#include "engine/sound/sounds.h"
#include "engine/world/navigation.h"
#include "engine/world/physics.h"
#include "engine/world/walk.h"
#include "engine/world/world.h"
#include "tests/allocations.h"

#include <benchmark/benchmark.h>
#include <malloc.h>

using namespace engine;

namespace {

// One hour of simple battles. Zombies walk to the hero and strike, and the hero shoots at the nearest one. Dead
// zombies sink into the ground and spawn again at the edge. Their number never changes, so no step should need new
// memory.

constexpr int Crowd = 60, Shots = 40;
constexpr EntityKind Plain{"Plain", [](const std::string& name) -> const std::string& { return name; }, 50};

struct Fight {
    SceneObject* Hero = nullptr;
    Random Dice;
    int Fallen = 0, Struck = 0;
};

void Sound(SceneObject& at, const char* name)
{
    static const std::string group = "Sound";
    The<Sounds>().Play(Name(FormatWithoutCopy("Assets/GameMain/Sounds/GameSound/{0}.ogg", name)).Text(), group,
                       {.Follow = &at, .Spatial = 1});
}

// OnInit builds the parts, and OnShow sets again what one life has changed: the hit points, the
// place, the animation and the timer that follows the hero.
struct Zombie : Entity {
    static constexpr const EntityKind& Kind = Plain;
    int Life = 0;
    bool IsStriking = false;

    void OnInit() override
    {
        Object().SetLayer("Enemy");
        Object().Add<CapsuleCollider>().SetRadius(0.35f);
        Object().Add<NavAgent>().SetStoppingDistance(1.2f);
        Object().Add<Animator>().SetModel("Role1001");
        auto& blood = Object().Add<ParticleSystem>().Settings();
        blood.PlaysOnAwake = false;
        blood.Burst = 12;
        blood.Speed = 3;
    }
    void OnShow(EntityData&) override
    {
        Life = 3;
        const float angle = The<Fight>().Dice.Float(0, 2 * Pi);
        Object().Get<NavAgent>()->Warp({20 * std::sin(angle), 0, 20 * std::cos(angle)});
        Object().Get<Animator>()->CrossFade("Run", 0.1f);
        m_Scope.Every(0.5f, [this] { Object().Get<NavAgent>()->SetDestination(The<Fight>().Hero->Position()); });
    }
    bool OnCall(Name, const CallValues&) override // called for each event in the animation clip
    {
        // Agents stop 1.2 m from their destination, so a zombie that has reached the hero is
        // within these 2 m.
        if (Distance(Object().Position(), The<Fight>().Hero->Position()) < 2) ++The<Fight>().Struck;
        return true;
    }
    void Hit()
    {
        // Life starts at 3, so the third hit reaches 0 and starts the death. A later hit makes
        // Life negative and returns here, so a zombie cannot fall twice in one life.
        if (--Life != 0) return;
        ++The<Fight>().Fallen;
        Object().Get<ParticleSystem>()->Play();
        Sound(Object(), "20901");
        MoveYTo(m_Scope, Object(), -1, 0.5f);
        // 0.6 s is longer than the 0.5 s of the sinking, so the zombie is down before it is
        // hidden.
        m_Scope.After(0.6f, [this] {
            The<Entities>().Hide(*this);
            The<Entities>().Show<Zombie>(MakePooled<EntityData>());
        });
    }
};

// Aims once, when it appears, and then flies straight on. It ends at the first living zombie it
// touches or after 1.5 s, which at 18 m/s is 27 m, more than the 20 m at which zombies appear.
struct Shot : Entity {
    static constexpr const EntityKind& Kind = Plain;
    Vec3 Way;

    void OnInit() override
    {
        Object().SetLayer("Bullet");
        auto& ball = Object().Add<SphereCollider>();
        ball.SetTrigger(true);
        ball.SetRadius(0.15f);
    }
    void OnShow(EntityData&) override
    {
        const Vec3 from = The<Fight>().Hero->Position();
        const Zombie* nearest = nullptr;
        for (const Zombie* zombie : The<World>().All<Zombie>()) {
            if (zombie->Life > 0 && (!nearest || DistanceSquared(zombie->Object().Position(), from) <
                                                     DistanceSquared(nearest->Object().Position(), from)))
                nearest = zombie;
        }
        Way = nearest ? Normalize(nearest->Object().Position() - from) : Vec3{0, 0, 1};
        Object().SetPosition(from + Vec3{0, 1, 0});
        m_Scope.After(1.5f, [this] { Again(); });
    }
    void OnUpdate(float elapsed, float) override { Object().SetPosition(Object().Position() + Way * (18 * elapsed)); }
    void OnEnter(Collider& other) override
    {
        auto* zombie = other.Object().Get<Zombie>();
        if (!zombie || zombie->Life < 1) return;
        zombie->Hit();
        Again();
    }
    void Again()
    {
        The<Entities>().Hide(*this);
        The<Entities>().Show<Shot>(MakePooled<EntityData>());
    }
};

void PlainFights(benchmark::State& state)
{
    App app({.HasWindow = false, .Seed = 1, .Content = {"build/assets"}});
    WalkSource ground;
    const Vec3 a{-30, 0, -30}, b{30, 0, -30}, c{30, 0, 30}, d{-30, 0, 30};
    ground.Ground = {a, b, c, a, c, d};
    The<Navigation>().SetMesh(WalkMesh::Read("ground", BakeWalk(ground)));
    The<Fight>().Hero = &The<World>().Make("hero");
    for (int i = 0; i < Crowd; ++i) The<Entities>().Show<Zombie>(MakePooled<EntityData>());
    int shots = 0;
    const auto minutes = [&](int count) {
        int64_t thrifty = 0; // steps without memory allocation
        for (int i = 0; i < count * 3600; ++i) {
            // Adds one shot every sixth frame, so the 40 shots are out after 235 frames and do not
            // all start at once. The count lives outside the lambda, so later calls add none.
            if (shots < Shots && i % 6 == 0) {
                ++shots;
                The<Entities>().Show<Shot>(MakePooled<EntityData>());
            }
            // Read after Show, so that the creation of a shot is not counted, just the frame.
            const int64_t before = Allocations();
            app.Frame(1 / 60.f);
            thrifty += Allocations() == before;
        }
        return count * 3600 - thrifty;
    };
    // Two minutes of play come before the baseline, so memory taken at the start does not look
    // like growth.
    minutes(2);
    const double atFirst = double(mallinfo2().uordblks);
    for (auto _ : state) state.counters["steps that take memory"] = double(minutes(int(state.range(0))));
    state.counters["bytes more at the end"] = double(mallinfo2().uordblks) - atFirst;
    // Both totals include the two minutes before the measurement.
    state.counters["fallen"] = The<Fight>().Fallen;
    state.counters["struck"] = The<Fight>().Struck;
}
BENCHMARK(PlainFights)->Name("PlainFights/minutes")->Arg(60)->Unit(benchmark::kSecond)->Iterations(1);

}
