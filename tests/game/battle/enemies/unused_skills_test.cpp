/*
 * Drives enemy skills, tree tasks and clip events directly instead of waiting for an enemy to
 * choose them. A test fills a data object or shows an enemy, lets simulated time pass with Wait or
 * Step, and then looks at hits, deaths, tree variables or the entities left in a group. The waits
 * within a test add up, so changing one of them shifts the later checks against the lifetimes set
 * in the data.
 */
#include "engine/draw/renderer.h"
#include "engine/sound/sounds.h"
#include "game/battle/combat/effects.h"
#include "game/battle/skills/enemy/skill_ray.h"
#include "game/battle/skills/enemy/whirlwind.h"
#include "game/battle/tree_tasks.h"
#include "game/core/sounds.h"
#include "game/unused/damage_test.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/enemies/enemy_field.h"

using namespace enemy_arena;
using engine::Vec3;

namespace {

// Enemy skills and functions that no stage uses yet.
struct SeldomTest : BaseTest, EnemyField {
    static size_t CountSkillObjects() { return The<engine::Entities>().InGroup("Skill").size(); }
};

TEST_F(SeldomTest, WhirlwindTurnsToNearbyHero)
{
    DummyHero& hero = Hero({0, 0, -3});
    const auto wind = std::make_shared<SkillWhirlwindData>();
    wind->AttackDamage = NewHit(7);
    wind->AttackRange = 1.5f;
    wind->AttackRate = 0.5f;
    wind->SeekRange = 8;
    wind->Time = 4;
    The<engine::Entities>().Show<SkillScorpionWhirlwind>(wind);
    Wait(1.2f);
    EXPECT_TRUE(hero.Hits.empty()); // the whirlwind began facing away from the hero and has to turn first
    Wait(2);
    EXPECT_GE(hero.Hits.size(), 1u);
    // By the next check 1.2 + 2 + 1 = 4.2 seconds have passed, just more than Time = 4, so the
    // whirlwind must have removed itself.
    Wait(1);
    EXPECT_EQ(CountSkillObjects(), 0u);
}

TEST_F(SeldomTest, BeamShowsEffectForEachHit)
{
    DummyHero& hero = Hero({0, 0, 6});
    const auto beam = std::make_shared<SkillRaySweepingObjData>(200304);
    beam->Position = {0, 0, 2};
    beam->StartObj = beam->TargetObj = &hero.Object();
    beam->Damage = NewHit(5);
    beam->Move_Speed = 8;
    beam->Time = 2;
    beam->BoomEffectID = 200303;
    The<engine::Entities>().Show<SkillRaySweepingObj>(beam);
    // Stops 0.1 seconds before the beam's Time of 2 ends, while it can still hit and show effects.
    // The wait of 0.3 seconds below then passes that end.
    Wait(1.9f);
    EXPECT_GE(hero.Hits.size(), 3u);
    EXPECT_FALSE(The<engine::Entities>().InGroup("Effect").empty());
    Wait(0.3f);
    EXPECT_EQ(CountSkillObjects(), 0u);
}

TEST_F(SeldomTest, UnloadedClipsStillPlay)
{
    Enemy& zombie = Show(1101, {});
    auto& clips = The<AnimGPUComponent>();
    // The result tells whether there was data to unload, so the second call with the same name
    // must return false.
    EXPECT_TRUE(clips.UnloadAnimData("ZB_Shambler"));
    EXPECT_FALSE(clips.UnloadAnimData("ZB_Shambler"));
    EXPECT_EQ(clips.GetAnimData("ZB_Shambler"), nullptr);
    EXPECT_GE(clips.FindAnimationTextureIndex("ZB_Shambler"), 0);
    zombie.Body().Play("ZB001_Run_1");
    Wait(0.2f);
    EXPECT_GT(zombie.Body().Progress(), 0);
}

TEST_F(SeldomTest, GrenadeTaskSetsTreeVariables)
{
    Enemy& tank = Show(3104, {});
    tank.EnableBTree(false);
    // The variables begin as null or 0, so the values checked below can only have been written by
    // the task, through its "$" references.
    tank.BTree().Install(engine::ReadTree(R"({
        "variables": {"Start": null, "Radius": 0, "Targets": 0, "Damage": 0, "Range": 0},
        "tree": [{"SetSkillGrenadeByEnemy": {"StartPoint": "$Start", "FindRadius": "$Radius", "TargetNumber": "$Targets",
            "AttackDamage": "$Damage", "BombRange": "$Range"}}, {"wait": 99}]})"));
    tank.BTree().Start();
    Step(2);
    EXPECT_EQ(tank.BTree().Get<Target>("Start")->Get(), tank.Object().Find("Bip001"));
    EXPECT_FLOAT_EQ(*tank.BTree().Get<float>("Radius"), 10);
    EXPECT_EQ(*tank.BTree().Get<int>("Damage"), 100);
    EXPECT_EQ(*tank.BTree().Get<int>("Range"), 6);
}

TEST_F(SeldomTest, SpecialDeathsKeepBody)
{
    DummyHero& hero = Hero({0, 0, -9});
    for (const bool isSpecial : {false, true}) {
        Enemy& zombie = Show(1101, {});
        Wait(2);
        zombie.IsSpecialDead = isSpecial;
        // The Ref turns null when the enemy is removed. An ordinary death removes the body within
        // the 8 seconds; a special death leaves it, so the test has to hide it.
        const engine::Ref<Enemy> body = &zombie;
        zombie.ApplyDamage(NewHit(99999, DamageType::REAL, &hero));
        Wait(8);
        EXPECT_EQ(bool(body), isSpecial);
        if (body) body->HideSelf(true);
    }
    EXPECT_EQ(Deaths.size(), 2u);
}

TEST_F(SeldomTest, ClipEventsShowSpiderAndArmBomb)
{
    Enemy& spider = Show(32010, {5, 0, 6});
    auto& skin = *spider.Object().FindInChildren<engine::SkinnedRenderer>();
    // Switched off by hand, so that only the ModelShow event can make the spider visible again.
    skin.SetEnabled(false);
    EXPECT_TRUE(spider.OnCall("ModelShow", {}));
    EXPECT_TRUE(skin.IsEnabled());

    constexpr int FootEffect = 400120;
    const auto isArmed = [] {
        const auto effects = The<engine::Entities>().InGroup("Effect");
        return std::any_of(effects.begin(), effects.end(), [](engine::Entity* effect) {
            // The cast to a reference throws if an entity in this group is not a GameEffect.
            return dynamic_cast<GameEffect&>(*effect).EffectData().TypeId == FootEffect;
        });
    };
    Hero({});
    Enemy& bomb = Show(2109, {0, 0, 9});
    SetHealth(bomb);
    Wait(1);
    EXPECT_FALSE(isArmed());
    EXPECT_TRUE(bomb.OnCall("FootEffect_1", {}));
    Step();
    EXPECT_TRUE(isArmed());
    Wait(16);
    EXPECT_FALSE(isArmed()); // the last seconds before the explosion have their own effect

    // Sounds get consecutive numbers, so the sound that the event starts next is before + 1. No
    // other sound may start between these two calls.
    const int before = PlayGameSound(10001);
    EXPECT_TRUE(bomb.OnCall("FindTargetSound", {}));
    EXPECT_TRUE(The<engine::Sounds>().IsPlaying(before + 1));
    // Hiding the bomb must also stop the sound that its event began.
    bomb.HideSelf();
    EXPECT_FALSE(The<engine::Sounds>().IsPlaying(before + 1));
}

TEST_F(SeldomTest, TestRangeSpawnsFourZombies)
{
    auto& range = The<engine::World>().Make("Range");
    range.Add<DamageTest>();
    range.Call("SpawnEnemy", {});
    Step(2);
    EXPECT_EQ(The<engine::Entities>().InGroup("Enemy").size(), 4u);
}

}
