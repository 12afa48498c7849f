/*
 * The tests build small scenes from JSON, let the components on them change particles, materials
 * or positions, and then read the result from the same objects. Several of them show an object
 * twice, because hidden objects are reused and their components must then start from the original
 * values and not from changed ones. Tests of effects first show an effect through EffectManager,
 * step, and only then attach a particle system to its object. One step is 1/60 s here as well.
 */
#include "engine/base/registry.h"
#include "engine/trees/tasks.h"
#include "engine/trees/tree.h"
#include "game/battle/actors/role_direction_guid.h"
#include "game/battle/combat/effect_controls.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/fade_outs.h"
#include "game/battle/combat/skill_effects.h"
#include "game/battle/population/role_events.h"
#include "game/battle/register.h"
#include "game/core/enums/battles.h"
#include "game/run/components.h"
#include "game/unused/lock_control.h"
#include "game/unused/register.h"
#include "tests/game/battle/arena.h"

using namespace arena;
using engine::ParticleSystem;
using engine::SceneObject;
using engine::Vec3;

namespace {

struct ControlsTest : ArenaTest {
    ControlsTest()
    {
        // The registry is shared by the tests of one process, but the constructor runs for each
        // test. One component name stands for the whole set, so the set is not registered a second
        // time.
        if (!The<engine::Registry<engine::Component>>().Has("RoleDirectionGuid"))
            RegisterComponents(The<engine::Registry<engine::Component>>());
    }
    static SceneObject& Make(const char* text)
    {
        return The<engine::World>().Make(*engine::Template::Read("test", text));
    }
    static void ShowAgain(SceneObject& object) // as Entities does when it reuses an object
    {
        // Reset and BeginUse run while the object is inactive, so its components return to their
        // starting state before it is active again.
        object.SetActive(false);
        object.Reset();
        object.BeginUse();
        object.SetActive(true);
    }
    // The settings are read before the system joins the object, so it never runs with default
    // values. The object then owns the system, and the returned reference is valid only as long as
    // the object keeps it.
    static ParticleSystem& AddParticles(SceneObject& object, const char* json)
    {
        auto system = std::make_unique<ParticleSystem>();
        engine::ReadJson(json, system->Settings(), engine::FieldCheck::Known);
        return static_cast<ParticleSystem&>(object.Add(std::move(system)));
    }
};

TEST_F(ControlsTest, SharedEffectLeavesStainForEachCall)
{
    auto& effects = The<EffectManager>();
    const int sharedEntityId = effects.AddGameEffect(8, 1, {});
    Step();
    ParticleSystem& stains =
        AddParticles(effects.GetGameEffect(sharedEntityId)->Object(), R"({"burst": 2, "life": 9, "duration": 0.1})");
    // A burst leaves two stains that live for 9 s, so none disappears during the test. The two
    // calls below must add two each, which makes six. The stains at 0, 2 and 4 are the first of
    // each burst, and the old ones must stay in place when the shared object moves.
    Step(30);
    EXPECT_EQ(stains.Live().size(), 2u);
    effects.AddGameEffect(8, 1, {5, 0, 0}); // two calls in one step, each with its own position
    effects.AddGameEffect(8, 1, {9, 0, 0});
    Step(2);
    ASSERT_EQ(stains.Live().size(), 6u);
    for (const auto& [stain, x] : {std::pair{0, 0.f}, {2, 5.f}, {4, 9.f}})
        EXPECT_FLOAT_EQ(stains.Live()[size_t(stain)].Position.X, x);
}

TEST_F(ControlsTest, ResidualTimeEndsParticlesBeforeEffect)
{
    auto& effects = The<EffectManager>();
    const int first = effects.AddGameEffect(7, 2, {});
    Step();
    ParticleSystem& smoke =
        AddParticles(effects.GetGameEffect(first)->Object(), R"({"rate": 60, "loop": true, "life": 0.2})");
    effects.RemoveGameEffect(first);
    Step();
    auto data = std::make_shared<GameEffectData>(7);
    data->LifeTime = 2;
    data->ResidualTime = 0.5f;
    effects.AddGameEffect(data); // reuses the object of the effect that was removed above
    // Particles are emitted for the residual time of 0.5 s, counted from the start, so they stop
    // between steps 28 and 34. The last ones live 0.2 s longer and are gone by step 49, while the
    // effect itself lasts until 2 s.
    Step(28);
    EXPECT_TRUE(smoke.IsEmitting());
    Step(6);
    EXPECT_FALSE(smoke.IsEmitting());
    Step(15);
    EXPECT_TRUE(smoke.Live().empty());
    EXPECT_TRUE(effects.GetGameEffect(data->Id));
}

// When an effect is shown again, it reuses its object. Its particles must start again even if they had ended.
TEST_F(ControlsTest, SkillsSetTimingOfEffects)
{
    auto& effects = The<EffectManager>();
    // The pointer argument only tells the compiler the type T, since a lambda's template parameter
    // is awkward to name in a call. It is null and is never read. The two steps let the effect
    // appear before its object is fetched.
    const auto show = [&]<class T>(T*, float lifeTime, float playTime) -> SceneObject& {
        auto data = std::make_shared<GameEffectData>(7);
        data->LifeTime = lifeTime;
        data->PlayTime = playTime;
        const int id = effects.AddGameEffect<T>(data);
        Step(2);
        return effects.GetGameEffect(id)->Object();
    };
    constexpr Effect_30030_Skill_1* Spray = nullptr;
    ParticleSystem& drops = AddParticles(show(Spray, 1, 0.5f), R"({"rate": 60, "loop": true, "life": 0.1})");
    // The play time of 0.5 s ends at step 30. With the two steps inside `show`, the checks fall on
    // steps 22 and 37. The second round repeats them on the reused object, whose particles had
    // already stopped.
    for (int again = 0; again < 2; ++again) {
        Step(20);
        EXPECT_TRUE(drops.IsEmitting()) << again;
        Step(15);
        EXPECT_FALSE(drops.IsEmitting()) << again;
        Step(30); // the spray effect is hidden by now, because it lasts only 1 s
        EXPECT_EQ(&show(Spray, 1, 0.5f), &drops.Object());
    }

    constexpr Effect_ChangePlayTime* Aura = nullptr;
    // This first showing lasts only 0.1 s. It provides an object to which the parts can be added,
    // and the next call reuses it with the parts in place.
    SceneObject& first = show(Aura, 0.1f, 0);
    for (const char* tag : {"", Constant::OperationTime}) {
        SceneObject& part = The<engine::World>().Make("part", &first);
        part.SetTag(Name(tag));
        AddParticles(part, R"({"rate": 60, "duration": 9, "life": 2})");
    }
    Step(20);
    const auto parts = show(Aura, 4, 0).FindAllInChildren<ParticleSystem>(engine::Inactive::Include);
    ASSERT_EQ(parts.size(), 2u);
    // Only the part with the tag follows the effect: its duration becomes the life time of 4 s and
    // the life of its particles changes from 2 to 3. The part without a tag keeps its 9 s.
    EXPECT_EQ(parts[0]->Settings().Duration, 9);
    EXPECT_EQ(parts[1]->Settings().Duration, 4);
    EXPECT_EQ(parts[1]->Settings().Life.Min, 3);
}

TEST_F(ControlsTest, BothMaterialsFade)
{
    SceneObject& box = Make(R"({"name": "box", "has": [["EffectFadeOutEntity2", {"m_Renderer": "/Skin"}]],
        "in": [{"name": "Skin", "has": [["MeshRenderer", {}]]}]})");
    auto& renderer = *box.FindInChildren<engine::MeshRenderer>();
    for (const int slot : {0, 1}) {
        const engine::MaterialRef material = engine::Material::Make("Scenery");
        // The two materials start with different alpha values. The fade must scale each from its
        // own start, which keeps the second at half of the first, and Reset must give each its own
        // value back.
        material->Set("_Color", engine::Color{1, 0, 0, slot == 0 ? 1 : 0.5f});
        renderer.SetSharedMaterial(material, slot);
    }
    auto& fade = box.Need<EffectFadeOutEntity2>();
    const auto alpha = [&](int slot) { return renderer.OwnMaterial(slot).Get("_Color").Color().A; };
    fade.FadeOut(0.2f);
    Step(6);
    EXPECT_LT(alpha(0), 0.9f);
    EXPECT_FLOAT_EQ(alpha(1), alpha(0) / 2);
    fade.Reset(); // interrupts the fade
    EXPECT_EQ(alpha(0), 1);
    EXPECT_EQ(alpha(1), 0.5f);
}

TEST_F(ControlsTest, DistanceScalesParticleSpeedOnce)
{
    SceneObject& object = Make(R"({"name": "jet", "has": [
        ["ParticleSystem", {"rate": 60, "loop": true, "speed": 4, "gravity": 1}],
        ["EffectRangeControl", {"particles": ["/Drops"]}]],
        "in": [{"name": "Drops", "has": [["ParticleSystem", {"rate": 60, "loop": true, "speed": 2, "life": 9}]]}]})");
    object.Get<EffectRangeControl>()->multipleNum = 3;
    Step(2);
    auto& drops = *object.FindInChildren<ParticleSystem>()->Object().Find("Drops")->Get<ParticleSystem>();
    // Removes drops that may have been emitted before the speed was scaled. The newest drop then
    // has 2 * 3 = 6. If the factor were applied again in each step, the speed would keep growing.
    drops.Clear();
    Step(2);
    EXPECT_FLOAT_EQ(Length(drops.Live().back().Velocity), 6);
}

TEST_F(ControlsTest, ReusedJetKeepsSpeedAndSplash)
{
    SceneObject& object = Make(R"({"name": "jet", "has": [
        ["ParticleSystem", {"rate": 60, "loop": true}],
        ["EffectSpeedControl", {"speedModulus": 2, "particleList": ["/Drops", "/shuihua"]}]],
        "in": [{"name": "Drops", "has": [["ParticleSystem", {"rate": 60, "loop": true, "speed": 2}]]},
               {"name": "shuihua", "at": [1, 0, 4], "has": [["ParticleSystem", {"rate": 60, "loop": true, "speed": 2}]]}]})");
    // The factor of 2 doubles the speed of the drops and moves "shuihua" from z = 4 to z = 8.
    // Without a return to the original values, the second showing would give a factor of 4 and z =
    // 16.
    for (int showing = 0; showing < 2; ++showing) {
        Step(5);
        EXPECT_FLOAT_EQ(object.Find("Drops")->Get<ParticleSystem>()->Settings().Speed.Factor, 2);
        EXPECT_EQ(object.Find("shuihua")->LocalPosition(), (Vec3{1, 0, 8}));
        ShowAgain(object);
    }
}

TEST_F(ControlsTest, ReusedPingPongStartsAtOwnPosition)
{
    SceneObject& object = Make(R"({"name": "wave", "in": [
        {"name": "Box", "at": [1, 0, 0], "has": [["EffectPositionPingPong", {"m_Speed": 6, "m_MaxDistance": 3}]]}]})");
    const SceneObject& box = *object.Find("Box");
    for (int showing = 0; showing < 2; ++showing) {
        float highest = 0;
        // At speed 6 the box needs 30 steps to rise by 3. After 45 steps it is about halfway down
        // again, near 1.5, so both the turning point and the way back are covered.
        for (int i = 0; i < 45; ++i) {
            Step();
            highest = std::max(highest, box.LocalPosition().Y);
        }
        EXPECT_NEAR(highest, 3, 0.1f);
        EXPECT_LT(box.LocalPosition().Y, 2); // the box moves down again
        ShowAgain(object);
        EXPECT_EQ(box.LocalPosition(), (Vec3{1, 0, 0}));
    }
}

// InQuad squares the progress, so the slow box is at 0.25 when the even one is at 0.5. The test
// squares the measured height instead of a fixed 0.5, so that a small shift in time affects both
// sides alike.
TEST_F(ControlsTest, PingPongFollowsEaseCurve)
{
    const SceneObject& scene = Make(R"({"name": "waves", "in": [
        {"name": "Even", "has": [["EffectPositionPingPong", {}]]},
        {"name": "Slow", "has": [["EffectPositionPingPong", {"m_EaseCurve": "InQuad"}]]}]})");
    Step(30); // half of the way up
    const float height = scene.Find("Even")->LocalPosition().Y;
    EXPECT_NEAR(height, 0.5f, 0.05f);
    EXPECT_NEAR(scene.Find("Slow")->LocalPosition().Y, height * height, 1e-4f);
}

TEST_F(ControlsTest, FireRoadBurnsUntilStopped)
{
    SceneObject& object = Make(R"({"name": "road", "has": [["EffectFireRoad", {"ringBuffPs": ["/Flames"]}]],
        "in": [{"name": "Flames", "has": [["ParticleSystem", {"rate": 60, "loop": true, "life": 0.2}]]}]})");
    ParticleSystem& flames = *object.Find("Flames")->Get<ParticleSystem>();
    // With a life of 0.2 s and 60 flames per second, only about 12 would be alive at once. The
    // ring buffer keeps old ones burning, which is why more than 30 are expected. PsStop must end
    // this as well, or the flames would never go out.
    flames.Settings().IsRingBuffer = true;
    Step(60);
    const size_t burning = flames.Live().size();
    EXPECT_GT(burning, 30u); // all flames still burn
    object.Get<EffectFireRoad>()->PsStop();
    Step(30);
    EXPECT_TRUE(flames.Live().empty());
}

TEST_F(ControlsTest, SprayReachesAttackDistance)
{
    SceneObject& object = Make(R"({"name": "spray", "has": [
        ["ParticleSystem", {"rate": 60, "loop": true, "speed": [1, 2]}],
        ["SkillRangeControl", {"particles": ["/Drops"], "minDisDistance": 4, "maxDisDistance": 8, "gravity": 2, "maxRange": 30}]],
        "in": [{"name": "Drops", "has": [["ParticleSystem", {"rate": 60, "loop": true, "speed": [1, 2], "gravity": 1}]]}]})");
    const engine::ParticleSettings& drops = object.Find("Drops")->Get<ParticleSystem>()->Settings();
    // Speed and gravity are the configured values times a tenth of the distance: at 20 the speed
    // is 8 to 16 and the gravity 4, and the angle is 33 - 20 = 13. The shorter distance comes
    // second to show that the values are worked out anew and not from those set for 20.
    for (const int distance : {20, 5}) {
        object.Get<SkillRangeControl>()->atkDistance = distance;
        Step(2);
        EXPECT_EQ(drops.Speed.Min, 0.4f * float(distance));
        EXPECT_EQ(drops.Speed.Max, 0.8f * float(distance));
        EXPECT_EQ(drops.Gravity.Factor, 0.2f * float(distance));
        EXPECT_EQ(drops.Angle, 33 - float(distance));
    }
}

TEST_F(ControlsTest, ArrowPointsToTargetUntilClosed)
{
    SceneObject& scene = Make(R"({"name": "Guide", "has": [["RoleDirectionGuid", {"DirObj": "Arrow"}]],
        "in": [{"name": "Arrow"}]})");
    SceneObject &arrow = *scene.Find("Arrow"), &hero = The<engine::World>().Make("hero"),
                &exit = The<engine::World>().Make("exit");
    hero.SetPosition({1, 0, 0});
    exit.SetPosition({1, 0, 50});
    using enum BattleRoleForwardTipsEnum;
    // The guide hides its arrow by itself, before any event arrives.
    EXPECT_FALSE(arrow.IsActive());
    const auto send = [](const UIRoleMoveDirArgs& event) {
        engine::Fire(event);
        Step();
    };
    send({SHOW_DIR, &hero, {}});
    EXPECT_FALSE(arrow.IsActive()); // no target is set yet
    send({SET_DIR, {}, &exit});
    // A request to show the arrow is not remembered while there is no target, so it is sent again
    // after SET_DIR. The arrow then stands 3 units from the hero towards the exit: z = 3 on the
    // way to z = 50.
    send({SHOW_DIR, &hero, {}});
    EXPECT_TRUE(arrow.IsActive());
    EXPECT_EQ(arrow.Position(), (Vec3{1, 0, 3}));
    send({CLOSE_DIR, {}, {}});
    EXPECT_FALSE(arrow.IsActive());
}

TEST_F(ControlsTest, SearchSkipsFullLocks)
{
    auto& tasks = The<engine::Tasks>();
    // The tasks must be registered before the tree is read, because the tree refers to IsFindTag
    // by name.
    RegisterUnusedTasks(tasks);
    std::vector<SceneObject*> things;
    for (const float z : {5.f, 9.f, 7.f}) {
        things.push_back(&The<engine::World>().Make("thing"));
        things.back()->SetPosition({0, 0, z});
        things.back()->SetTag("Egg");
        things.back()->Add<LockControl>().MaxLockCount = 1;
    }
    Step();
    things[1]->Get<LockControl>()->LockCount = 1;
    auto& tree = The<engine::World>().Make("hero").Add<engine::Tree>();
    tree.Install(engine::ReadTree(R"({"variables": {"Found": null},
        "tree": {"IsFindTag": {"targetTag": "Egg", "Returntarget": "$Found"}}})"));
    tree.Start();
    const auto found = [&] {
        The<engine::Trees>().Step();
        return tree.Get<engine::Ref<SceneObject>>("Found")->Get();
    };
    // The search skips things[1], which has reached MaxLockCount, and then forgets the nearest object found before,
    // things[0]. So it finds things[2], although that is farther away.
    EXPECT_EQ(found(), things[2]);
    // A find counts as a lock. The first search filled things[2] and things[1] was full from the
    // start, so only things[0] is left. This find fills it too, and the next search meets only
    // full objects.
    EXPECT_EQ(found(), things[0]);
    // When all objects have reached MaxLockCount, the search returns a random one, but never the last in `things`.
    EXPECT_NE(found(), things[2]);
}

}
