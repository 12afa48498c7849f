/*
 * Checks how a particle system emits, moves, collides and ends, by stepping a test world and
 * looking at the live particles. Make reads settings from JSON, gives the system to an object and
 * runs one step, so the counts below include that first step. Sixty steps are one second, and the
 * rates, lives and durations in the JSON turn into step counts on that scale.
 */
#include "engine/motion/particles.h"

#include "engine/base/fields.h"
#include "engine/world/physics.h"
#include "tests/engine/world/world_test.h"

using namespace engine;

namespace {

struct ParticleTest : WorldTest {
    SceneObject& Effect = World.Make("effect");
    ParticleSystem& Make(const char* json, SceneObject* object = nullptr)
    {
        auto system = std::make_unique<ParticleSystem>();
        ReadJson(json, system->Settings(), FieldCheck::Known);
        auto& added = static_cast<ParticleSystem&>((object ? *object : Effect).Add(std::move(system)));
        Step(); // the particle system is active from the next step on
        return added;
    }
};

TEST_F(ParticleTest, BurstsEmitsAndEnds)
{
    auto& sparks = Make(R"({"burst": 6, "rate": 60, "duration": 0.5, "life": [0.2, 0.3], "speed": 2})");
    // The burst gives 6 particles, and a rate of 60 per second adds 1 in the first step.
    EXPECT_EQ(sparks.Live().size(), 7u);
    Step(28);
    EXPECT_TRUE(sparks.IsEmitting());
    // 29 steps have emitted one particle each, but a life of 0.2 to 0.3 s is 12 to 18 steps, so
    // about that many are left.
    EXPECT_GT(sparks.Live().size(), 10u);
    EXPECT_LT(sparks.Live().size(), 20u); // the particles of the burst have ended
    Step(6);
    EXPECT_FALSE(sparks.IsEmitting());
    EXPECT_TRUE(sparks.IsPlaying());
    Step(20);
    EXPECT_FALSE(sparks.IsPlaying());

    sparks.Play();
    // At speed 0 even the burst waits, and it must not get lost: the first step at speed 1 gives 7
    // particles again.
    sparks.SetSpeed(0);
    Step(60);
    EXPECT_TRUE(sparks.Live().empty());
    sparks.SetSpeed(1);
    Step();
    EXPECT_EQ(sparks.Live().size(), 7u);
    Effect.SetActive(false);
    EXPECT_FALSE(sparks.IsPlaying());
}

TEST_F(ParticleTest, GravityLocalParticlesAndRingBufferWork)
{
    Effect.SetPosition({0, 100, 0});
    auto& thrown = Make(R"({"burst": 1, "life": 9, "speed": 5, "shape": "cone", "angle": 0, "gravity": 1})");
    Step(59);
    EXPECT_NEAR(thrown.Live()[0].Position.Z, 5, 0.2f);
    EXPECT_NEAR(thrown.Live()[0].Velocity.Y, -9.81f, 0.4f);

    SceneObject& owner = World.Make("owner");
    auto& aura = Make(R"({"burst": 1, "life": 9, "radius": 1, "shape": "ring", "local": true})", &owner);
    const Vec3 before = aura.Live()[0].Position;
    owner.SetPosition({10, 0, 0});
    owner.SetRotation(Euler(0, 90, 0));
    Step();
    EXPECT_LT(Distance(aura.Live()[0].Position, owner.ToWorld().TransformPoint(before)), 0.01f);

    auto& road =
        Make(R"({"rate": 60, "loop": true, "life": 0.1, "most": 20, "ringBuffer": true})", &World.Make("road"));
    Step(60);
    // A life of 0.1 s alone would leave about 6 particles. In the ring buffer they outlive it, and
    // "most" limits their number.
    EXPECT_EQ(road.Live().size(), 20u);
    road.Stop();
    Step(60);
    EXPECT_EQ(road.Live().size(), 20u);
    road.Settings().IsRingBuffer = false;
    Step();
    EXPECT_EQ(road.Live().size(), 20u); // ring buffer off: particles expire, but only a few steps later
    Step(4);
    EXPECT_TRUE(road.Live().empty());
}

TEST_F(ParticleTest, EachParticleReportsItsFirstCollision)
{
    struct Hearer : Component {
        int Count = 0;
        void OnParticle(Collider&) override { ++Count; }
    };
    World.Make("wall").Add<SphereCollider>().SetRadius(2);
    auto& hearer = Effect.Add<Hearer>();
    Make(R"({"burst": 3, "life": 1, "speed": 1, "collides": true})");
    Step(30);
    // Thirty steps leave time for repeated contacts, so 3 means one report per particle.
    EXPECT_EQ(hearer.Count, 3);
    hearer.SetEnabled(false);
    Effect.Get<ParticleSystem>()->Emit(2);
    Step(5);
    EXPECT_EQ(hearer.Count, 3);
}

}
