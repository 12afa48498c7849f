/*
 * Runs the game's enemies on a simulated field and checks which clips they play, where they go and
 * what damage they deal and take. The enemy tests get a fresh EnemyField from their fixture, show
 * heroes and enemies, move time on with Step, Wait or Clips, and then read positions, hit lists
 * and recorded deaths. Simulation time passes only inside these helpers, so a hit list that is
 * cleared before a Wait holds just the hits of that span. Many waits depend on speeds, clip
 * lengths and table rows, so a change of that data can move an event out of its window. The last
 * test needs a display instead and counts draw calls.
 */
#include "engine/draw/camera.h"
#include "engine/draw/drawing.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/skill_manager.h"
#include "game/battle/enemies/actor_body.h"
#include "game/battle/enemies/agent_link_mover.h"
#include "game/battle/enemies/skill_effect_control.h"
#include "game/battle/enemies/skill_enemy.h"
#include "game/battle/enemies/troupemesh.h"
#include "game/battle/hud_events.h"
#include "game/data/rows/battles.h"
#include "game/data/rows/fighters.h"
#include "game/data/tables.h"
#include "tests/engine/base/base_test.h"
#include "tests/engine/draw/display.h"
#include "tests/game/battle/enemies/enemy_field.h"
#include "tests/game/data/put_rows.h"

using namespace enemy_arena;
using engine::Ref;
using engine::Vec3;

namespace {

// BaseTest is the first base, so the field is built after it and destroyed before it.
struct EnemiesTest : BaseTest, EnemyField {};

TEST_F(EnemiesTest, ZombieRisesRunsAndAttacks)
{
    DummyHero& hero = Hero({0, 0, 0});
    Enemy& zombie = Show(1101, {0, 0, 12});
    Step(2);
    EXPECT_EQ(zombie.Body().CurrentClip(), "ZB001_Show_3");
    EXPECT_FALSE(zombie.IsActive());
    zombie.ApplyDamage(NewHit(1000)); // the zombie is not active yet and ignores damage
    Wait(1.2f);
    EXPECT_TRUE(zombie.IsActive());
    EXPECT_TRUE(zombie.Body().CurrentClip().starts_with("ZB001_Run_")) << zombie.Body().CurrentClip();
    Wait(1);
    EXPECT_NEAR(Length(zombie.Agent().Velocity()), 3, 0.3f);
    // By the end of this wait the zombie has run for about 4 s at speed 3, which covers the 12
    // units to the hero.
    Wait(3);
    EXPECT_TRUE(zombie.Body().CurrentClip().starts_with("ZB001_Atk_")) << zombie.Body().CurrentClip();
    // Drops the hits from the approach, so that the count below covers exactly the next 16 s.
    hero.Hits.clear();
    Wait(16);
    // 16 / 1.6 = 10. The tolerance of one is needed because the window can begin at any point of
    // an attack.
    EXPECT_NEAR(float(hero.Hits.size()), 10, 1); // one hit every 1.6 s
    for (const int damage : hero.Hits) EXPECT_EQ(damage, int(GetDRMonsterBase(1101).Attack));
    hero.Object().SetPosition({10, 0, 0}); // the zombie must follow the hero
    Wait(2);
    // The hero moved 10 away. In 2 s the zombie can cover about 6, so a distance below 9 shows
    // that it set off, without requiring that it has arrived.
    EXPECT_LT(Distance(zombie.Object().Position(), hero.Object().Position()), 9);
}

TEST_F(EnemiesTest, EnemyCanBeKilledAtAnyDifficulty)
{
    // The row must change before Show, because Show builds the enemy's data. However small the
    // factor is, the enemy must keep 1 health, or it could not lose any and die.
    Edit(EnemyData::GetCurrentDifficulty()).HpAdd = 0.0001f;
    Enemy& zombie = Show(1101, {0, 0, 12});
    EXPECT_EQ(zombie.MaxHp(), 1);
    // Damage is ignored until the zombie has risen, so the hit has to wait for that.
    Wait(1.5f);
    zombie.ApplyDamage(NewHit(1));
    Wait(1);
    EXPECT_EQ(Deaths.size(), 1u);
}

TEST_F(EnemiesTest, ZombieReactsToHitsAndLures)
{
    DummyHero& hero = Hero({0, 0, 0});
    Enemy& zombie = Show(1101, {0, 0, 12});
    // The test deals many hits to the same zombie, and none of them may kill it.
    SetHealth(zombie);
    EXPECT_EQ(Clips(zombie, 1.5f), "Show Run");
    zombie.ApplyDamage(NewHit(1, DamageType::NORMAL, &hero)); // the zombie flinches while it runs
    EXPECT_EQ(Clips(zombie, 0.5f), "Hit Run");
    zombie.ApplyDamage(NewHit(1, DamageType::BOOM));
    EXPECT_EQ(Clips(zombie, 2), "KO Up Run");
    // Each pass runs int(0.1 * 60) = 6 steps. The loop ends with the first window that shows
    // nothing but the attack clip, so the shot below falls into an attack.
    while (Clips(zombie, 0.1f) != "Atk") {}
    zombie.ApplyDamage(NewHit(1, DamageType::NORMAL, &hero)); // a shot does not interrupt the zombie's attack
    EXPECT_EQ(Clips(zombie, 0.3f), "Atk");
    hero.Hits.clear();
    Wait(0.5f);
    // Exactly one hit proves that the attack went on to its end and was not started anew by the
    // shot.
    EXPECT_EQ(hero.Hits.size(), 1u);

    // The hit throws the zombie into the air. It stays there until `hold` ends, and then falls.
    const Hit up = NewHit(1, DamageType::FLOATING);
    up->UpDis = 2;
    zombie.ApplyDamage(up);
    StatusHold hold = zombie.Hold(StatusEffect::InAir);
    Wait(1);
    EXPECT_NEAR(zombie.Object().Position().Y, 2, 0.1f);
    // The agent would keep the zombie on the navigation mesh, so it is off in the air and has to
    // come back after the landing.
    EXPECT_FALSE(zombie.Agent().IsEnabled());
    hold.End();
    // Only the beginning is compared, since the clip after getting up depends on how far the hero
    // is.
    EXPECT_TRUE(Clips(zombie, 1.5f).starts_with("KO Up"));
    EXPECT_FALSE(zombie.IsInAir());
    EXPECT_TRUE(zombie.Agent().IsEnabled());
    // The comparison is exact on purpose: the landing must restore the ground height, not merely
    // come close to it.
    EXPECT_EQ(zombie.Object().Position().Y, 0);

    // A corpse attracts the zombie, which stays there until a hero taunts it. Then the zombie attacks that hero.
    engine::SceneObject& corpse = The<engine::World>().Make("corpse");
    // The first hero still stands at the origin, less than 6 away, so an idle zombie here shows
    // that the lure outranks a near hero.
    corpse.SetPosition({4, 0, 4});
    zombie.CharmEnemy(&corpse);
    Wait(5);
    EXPECT_EQ(Clips(zombie, 1), "Idle");
    EXPECT_LT(Distance(zombie.Object().Position(), corpse.Position()), 1.5f);
    // This hero is about 10 from the corpse. At speed 3 the zombie needs some 3.5 s to get there,
    // which leaves most of the 12 s for attacks.
    DummyHero& loud = Hero({-6, 0, 6});
    zombie.RidiculeEnemy(&loud.Object());
    Wait(12);
    EXPECT_GT(loud.Hits.size(), 1u);
    // A null target ends the taunt. The nearest hero is then the one at the origin, about 8.5
    // away, so the zombie should still be running after 2 s.
    zombie.RidiculeEnemy(nullptr);
    loud.Object().SetPosition({-30, 0, 6});
    Wait(2);
    EXPECT_EQ(Clips(zombie, 0.2f), "Run");
}

// Enemies that patrol or wait at a rally point continue to do so until a hero comes near.
TEST_F(EnemiesTest, WaitingZombiesStayUntilHeroIsNear)
{
    using engine::SceneObject;
    DummyHero& hero = Hero({0, 0, 0});
    int remaining = 999; // enemies left; if there were few, they would search for heroes at once
    // The handler reads the variable by reference, so the later change of `remaining` reaches the
    // game without a new handler.
    TargetEnemyNumber.SetHandler(Events, [&] { return remaining; });
    SceneObject& way = The<engine::World>().Make("way");
    // The patrol points are the children of "way". The enemy's data refers to the parent by its
    // name, so the objects have to exist before the enemy is shown.
    for (const Vec3 point : {Vec3{20, 0, 20}, Vec3{28, 0, 20}})
        The<engine::World>().Make("point", &way).SetPosition(point);
    SceneObject& rally = The<engine::World>().Make("rally");
    rally.SetPosition({-20, 0, 20});
    const auto make = [](Vec3 position) {
        const auto data = std::make_shared<EnemyData>(1101);
        data->Position = position;
        return data;
    };
    const auto patrol = make({22, 0, 24}), gathers = make({-20, 0, 30});
    patrol->PatrolPoint = "way";
    gathers->RallyPointName = "rally";
    gathers->RallyType = EnemyRallyType::RUN;
    Enemy &walker = Show(patrol), &runner = Show(gathers);
    Wait(1.2f);
    EXPECT_EQ(Clips(runner, 0.5f), "Run");
    // Both start values lie outside the patrol's range, so the checks can pass only if the walker
    // really reached both ends.
    float east = 0, west = 99;
    for (int i = 0; i < 30; ++i) {
        Wait(1);
        east = std::max(east, walker.Object().Position().X);
        west = std::min(west, walker.Object().Position().X);
    }
    // The points are at 20 and 28. The limits leave room for a walker that turns shortly before a
    // point, and for the positions being read only once a second.
    EXPECT_GT(east, 27);
    EXPECT_LT(west, 21.5f);
    EXPECT_EQ(Clips(runner, 0.5f), "Idle");
    EXPECT_LT(Distance(runner.Object().Position(), rally.Position()), 2.5f);

    // The hero is now 8 from the nearer patrol point but about 41 from the rally point, so only
    // the patrol may react.
    hero.Object().SetPosition({20, 0, 12});
    Wait(8);
    EXPECT_GT(hero.Hits.size(), 0u); // the patrol attacks the hero
    EXPECT_LT(Distance(runner.Object().Position(), rally.Position()), 2.5f);
    // With one enemy left the runner must give up its rally point, although no hero has come near
    // it.
    remaining = 1;
    Wait(4);
    EXPECT_GT(Distance(runner.Object().Position(), rally.Position()), 2.5f);
}

// Takes damage through IBeInjure, not as a TargetableObject, and adds it up so that the test can
// see whether the fence was attacked.
struct Barricade : engine::Component, IBeInjure {
    float Taken = 0;
    void BeInjure(float damageValue) override { Taken += damageValue; }
};

TEST_F(EnemiesTest, SomeEnemiesAttackCarOrBarricade)
{
    DummyHero &hero = Hero({15, 0, 0}), &car = Hero({0, 0, 0});
    // The car was created last, so this removes it from the list that answers the game's hero
    // queries. It stays in the world and still records hits, but the enemies can no longer find it
    // as a hero.
    Heroes.pop_back();
    car.Object().SetTag(Name(Constant::GuardAttackTarget));
    engine::SceneObject& fence = The<engine::World>().Make("fence");
    fence.SetPosition({-15, 0, 0});
    fence.SetTag(Name(Constant::Obstructions));
    auto& barricade = fence.Add<Barricade>();
    // The two enemies start 9 in front of the car and the fence. The hero is 15 to the side, and
    // as long as he stays there he must not be hit.
    Show(1111, {0, 0, 9});
    Show(1122, {-15, 0, 9});
    Wait(8);
    EXPECT_GT(car.Hits.size(), 1u);
    EXPECT_GT(barricade.Taken, 50);
    EXPECT_TRUE(hero.Hits.empty());
    // The hero is now 3 from the car, within easy reach of the enemy that is fighting there.
    hero.Object().SetPosition({0, 0, 3}); // the hero is between car and barricade
    Wait(4);
    EXPECT_FALSE(hero.Hits.empty());
}

TEST_F(EnemiesTest, EnemyMovesWhenLastHoldEnds)
{
    Hero({0, 0, 0});
    Enemy& zombie = Show(1101, {0, 0, 30});
    Wait(2);
    // Lets half a second pass and returns the distance covered in it. A zombie that runs at speed
    // 3 gives about 1.5, so more than 1 means running and less than 0.01 means standing.
    const auto walked = [&] {
        const Vec3 before = zombie.Object().Position();
        Wait(0.5f);
        return Distance(before, zombie.Object().Position());
    };
    EXPECT_GT(walked(), 1);
    zombie.AddBuff(nullptr, 2); // buff 2 freezes the zombie for 2 seconds
    engine::Ref<TargetableObject> target = &zombie;
    // This hold overlaps the ice, and each of them stops the zombie by itself. The end of one must
    // not release what the other still holds.
    StatusHold stop = zombie.Hold(StatusEffect::TimeStopped);
    EXPECT_LT(walked(), 0.01f);
    EXPECT_TRUE(zombie.Body().IsPaused());
    // Together with the half second measured above this makes 2.5 s, more than the 2 s of the ice.
    Wait(2);
    EXPECT_LT(walked(), 0.01f); // the ice has ended, but time is still stopped
    stop.End();
    Wait(0.3f);
    EXPECT_GT(walked(), 1);
    EXPECT_FALSE(zombie.Body().IsPaused());
}

TEST_F(EnemiesTest, ArmourPipBreaksAfterTenHitsOrOneBlast)
{
    Hero({0, 0, 0});
    Enemy& zombie = Show(1101, {0, 0, 30});
    Wait(2);
    zombie.SetDefenseDurability(2);
    const int hp = zombie.CurHp();
    // The ten hits use up one of the two pips. They add up to 200 damage, yet the health must not
    // change while a pip is left.
    for (int i = 0; i < 10; ++i) zombie.ApplyDamage(NewHit(20));
    EXPECT_EQ(zombie.DefenseDurability, 1);
    zombie.ApplyDamage(NewHit(20, DamageType::BOOM));
    EXPECT_EQ(zombie.DefenseDurability, 0);
    EXPECT_EQ(zombie.CurHp(), hp);
    // With no pips left the damage reaches the health, and the full 20 of this type must arrive.
    zombie.ApplyDamage(NewHit(20, DamageType::REAL));
    EXPECT_EQ(zombie.CurHp(), hp - 20);
}

// The Ram appears with its banner, runs, strikes and blasts the ground around it one second after its warning.
TEST_F(EnemiesTest, EliteWarnsBeforeBlast)
{
    std::vector<UIShowBossWarningFormEventArgs> banners;
    std::vector<FlyTextEventArgs> numbers;
    int bars = 0;
    // The handlers are set before the Ram is shown, because the health bar and the banner are
    // requested while it appears.
    Events.On<HeadBarRequestEventArgs>([&](const auto&) { ++bars; });
    Events.On<UIShowBossWarningFormEventArgs>([&](const auto& e) { banners.push_back(e); });
    Events.On<FlyTextEventArgs>([&](const auto& e) { numbers.push_back(e); });
    DummyHero& hero = Hero({0, 0, 0});
    Enemy& ram = Show(3101, {0, 0, 9});
    Wait(2.4f);
    EXPECT_TRUE(ram.IsActive());
    EXPECT_EQ(bars, 1);
    ASSERT_EQ(banners.size(), 1u);
    EXPECT_EQ(banners[0].MonsterId, 3101);
    // Buff 2 freezes an ordinary zombie, but an elite must not accept it.
    ram.AddBuff(nullptr, 2);
    EXPECT_FALSE(ram.IsHaveBuff(BuffType::FROZEN));

    float waited = 0;
    // Looks every 0.1 s for at most about 9 s, so the clip has been running for no more than about
    // 0.1 s when the loop ends. The check below reports a skill that never came.
    for (; ram.Body().CurrentClip() != "Skill_1" && waited < 9; waited += 0.1f) Wait(0.1f);
    EXPECT_EQ(ram.Body().CurrentClip(), "Skill_1");
    EXPECT_FALSE(The<engine::Entities>().InGroup("Skill").empty()); // the skill's warning is on the ground
    hero.Hits.clear();
    // With the delay of up to 0.1 s from the loop this ends at most 0.9 s into the skill, before
    // the blast. The next wait ends at 1.1 s or later, after it.
    Wait(0.8f);
    EXPECT_TRUE(hero.Hits.empty());
    Wait(0.3f);
    ASSERT_EQ(hero.Hits.size(), 1u);
    EXPECT_EQ(hero.Hits[0], 260); // 650 % of the attack, which is 40
    EXPECT_TRUE(The<engine::Entities>().InGroup("Skill").empty());
    Wait(4);
    EXPECT_GE(hero.Hits.size(), 2u); // the Ram uses ordinary attacks until its skill is ready again
    EXPECT_EQ(hero.Hits[1], 40);

    ram.ApplyDamage(NewHit(100, DamageType::NORMAL, &hero));
    Step(2);
    // The Ram's hits on the hero have produced no numbers, since DummyHero handles its damage
    // itself. The only entry belongs to the hit on the Ram.
    ASSERT_EQ(numbers.size(), 1u);
    EXPECT_NEAR(numbers[0].Number, -88, 3); // 100 damage, reduced by the Ram's defence of 14
    ram.ApplyDamage(NewHit(99999, DamageType::BOOM));
    // Leaves time for the death and for the body's removal, after which the enemy group has to be
    // empty.
    Wait(6);
    EXPECT_EQ(Deaths.size(), 1u);
    EXPECT_TRUE(The<engine::Entities>().InGroup("Enemy").empty());
}

TEST_F(EnemiesTest, ObjectSetsSizeAndEffectPositions)
{
    Enemy& ram = Show(3101, {0, 0, 9});
    EXPECT_FLOAT_EQ(ram.Object().Scale().X, 1.7f);
    // The Ram faces +X, so the offset of 2 forward moves the first effect from (0, 0, 9) to (2, 0,
    // 9).
    ram.Object().SetForward({1, 0, 0});
    // Only two of these may appear. The third entry needs a burning Ram, and Skill_3, which is
    // also played below, has no entry at all.
    ram.Object().Need<SkillEffectControl>().SkillEfffectMappingList = {
        {.SkillClipName = "Skill_1", .EffecID = 30001, .Offset = {0, 0, 2}},
        {.SkillClipName = "Skill_2", .EffecID = 30004, .IsAttached = true},
        {.SkillClipName = "Skill_2", .EffecID = 30001, .WhileBuff = int(BuffType::BLAZING_FIRE)}};
    ram.EnableBTree(false); // so that the Ram itself shows no effects
    for (const char* clip : {"Skill_1", "Skill_2", "Skill_3"}) ram.PlayEffect_Event(clip);
    Step(2);
    // The Ram moves after its effects have appeared. This separates the free effect, which stays
    // behind, from the attached one.
    ram.Object().SetPosition({5, 0, 5});
    std::vector<engine::Vec3> positions;
    for (engine::Entity* effect : The<engine::Entities>().InGroup("Effect"))
        positions.push_back(effect->Object().Position());
    ASSERT_EQ(positions.size(), 2u);
    EXPECT_LT(Distance(positions[0], {2, 0, 9}), 0.1f);
    EXPECT_LT(Distance(positions[1], {5, 0, 5}), 0.1f); // an attached effect moves with the enemy
}

TEST_F(EnemiesTest, BossWaitsForEntranceAndHitsTwice)
{
    Ref<SkillEnemy> asked;
    int numbers = 0;
    Events.On<FlyTextEventArgs>([&](const auto&) { ++numbers; });
    // The handler only notes who asked and does not answer, so the boss has to stay inactive until
    // the test sends the response itself.
    Events.On<BattleBossShowRequestEventArgs>([&](const auto& e) { asked = e.boss; });
    DummyHero& hero = Hero({0, 0, 0});
    Enemy& samurai = Show(4102, {0, 0, 3});
    Wait(2);
    ASSERT_TRUE(asked);
    EXPECT_FALSE(samurai.IsActive());
    samurai.ShowRenderer(true);
    // Takes away the other skills, so that the next cast is skill 1001, whose damage is computed
    // below.
    for (const int other : {1000, 1002, 1003, 1004, 1005}) samurai.Skills().RemoveSkill(other);
    samurai.EnemyToBeBorn(); // a second call has no effect
    engine::Fire(BattleBossShowResponseEventArgs{BossExhibitEnum::ENTER});
    for (float waited = 0; samurai.Body().CurrentClip() != "Skill_2" && waited < 9; waited += 0.1f) Wait(0.1f);
    EXPECT_EQ(samurai.Body().CurrentClip(), "Skill_2");
    hero.Hits.clear();
    Wait(2);
    ASSERT_GE(hero.Hits.size(), 2u);
    const float attack = GetDRMonsterBase(4102).Attack;
    // The skill's value is a percentage of the attack. The result is cut to a whole number, as the
    // damage of a hit is an int.
    const int chop = int(attack * float(GetDRMonsterSkill(1001).SkillApplyValue) / 100);
    EXPECT_EQ(hero.Hits[0], chop); // the skill hits twice with this damage
    EXPECT_EQ(hero.Hits[1], chop);
    Wait(3);
    EXPECT_EQ(hero.Hits.back(), int(attack)); // the last hit is an ordinary attack
    samurai.AddBuff(nullptr, 2);
    EXPECT_FALSE(samurai.IsHaveBuff(BuffType::FROZEN));
    samurai.ApplyDamage(NewHit(100, DamageType::NORMAL, &hero));
    Step(2);
    EXPECT_EQ(numbers, 1);
}

// A zombie crosses a link from a ledge of 3 m in an arc. Stopped time holds it in the air, and it can die there.
TEST_F(EnemiesTest, LinksAreCrossedInArc)
{
    engine::NavMeshSource source;
    // Adds a level rectangle, 20 wide and reaching from `near` to `far`, as the two triangles a b
    // c and a c d.
    const auto plate = [&](float near, float far, float height) {
        const Vec3 a{-10, height, near}, b{10, height, near}, c{10, height, far}, d{-10, height, far};
        source.Ground.insert(source.Ground.end(), {a, b, c, a, c, d});
    };
    plate(-20, 10, 0);
    // The two plates meet at Z 10 but differ in height by 3, so the link is the only way down.
    plate(10, 25, 3);
    source.Links = {{{0, 3, 11}, {0, 0, 8}, false}};
    // Replaces the flat mesh of the field, and must do so before the fighters are placed on it.
    The<engine::Navigation>().SetMesh(engine::NavMesh::Read("ledge", engine::BakeNavMesh(source)));
    Hero({0, 0, 0});
    for (const bool isKilled : {false, true}) {
        Enemy& zombie = Show(1101, {0, 3, 16});
        // A killed enemy goes away during the test. This reference then becomes empty, whereas
        // `zombie` may no longer be used.
        const Ref<Enemy> kept = &zombie;
        // Limits the walk to the link to 600 steps, which are 10 s.
        int steps = 0;
        while (!zombie.IsOffLink() && ++steps < 600) Step();
        ASSERT_TRUE(zombie.IsOffLink());
        Wait(0.3f);
        EXPECT_EQ(zombie.Body().CurrentClip(), "ZB001_Drop_1");
        const float height = zombie.Object().Position().Y;
        EXPECT_GT(height, 1);
        StatusHold stop = zombie.Hold(StatusEffect::TimeStopped);
        Wait(0.5f);
        EXPECT_EQ(zombie.Object().Position().Y, height);
        stop.End();
        if (isKilled) zombie.ApplyDamage(NewHit(999));
        Wait(1);
        if (!isKilled) {
            EXPECT_NEAR(zombie.Object().Position().Y, 0, 0.05f);
            Wait(2);
            // The link ends at Z 8. A Z below 4 shows that the zombie walked on towards the hero
            // after landing.
            EXPECT_LT(zombie.Object().Position().Z, 4);
            zombie.HideSelf(true);
        } else {
            Wait(6);
            EXPECT_FALSE(kept);
            // One death for both rounds: hiding the first zombie does not count as one.
            EXPECT_EQ(Deaths.size(), 1u);
        }
    }
}

// Fights with the same seed end in the same state, even if later fights reuse the hidden enemies of the first.
TEST_F(EnemiesTest, SameSeedGivesSameFight)
{
    const auto fight = [&] {
        // The seed has to be set before anything appears, so that each fight draws the same random
        // numbers from its beginning.
        The<engine::Random>().Seed(7);
        // The hero of the previous fight has been hidden, so its pointer must not answer hero
        // queries any more.
        Heroes.clear();
        DummyHero& hero = Hero({0, 0, 0});
        std::vector<Ref<Enemy>> all;
        for (int i = 0; i < 30; ++i)
            all.push_back(&Show(i == 0 ? 3101 : 1101 + i % 3, {float(i % 6) * 2 - 5, 0, 10 + float(i / 6) * 2}));
        for (int i = 0; i < 100; ++i) {
            Wait(0.1f);
            // 7 and 30 share no factor, so 30 hits in a row go to 30 different enemies: 0, 7, 14,
            // 21, 28, 5 and so on. Enemies that have died are skipped.
            const Ref<Enemy>& target = all[size_t(i * 7 % 30)];
            if (target) target->ApplyDamage(NewHit(60, i % 5 ? DamageType::NORMAL : DamageType::BOOM, &hero));
        }
        // The end state is written as text: the hero's health, then health and position of each
        // survivor. A single different step in a fight would usually show up here.
        std::string end = std::to_string(hero.CurHp());
        for (const Ref<Enemy>& enemy : all) {
            if (!enemy) continue;
            const Vec3 position = enemy->Object().Position();
            end += engine::Format(" {0}:{1},{2}", enemy->CurHp(), position.X, position.Z);
        }
        The<engine::Entities>().HideAll();
        Step(2);
        return end;
    };
    const std::string first = fight();
    // Makes sure that enough enemies are still alive, as the comparison would prove little if the
    // text held only the hero's health.
    EXPECT_GT(first.size(), 100u);
    EXPECT_EQ(fight(), first);
    EXPECT_EQ(fight(), first);
}

using EnemiesPictureTest = DisplayTest;

// The number of draw calls does not depend on the number of enemies.
TEST_F(EnemiesPictureTest, CrowdOfOneKindNeedsOneDrawCall)
{
    // Nothing reads the field directly. It is built because its constructor loads the assets and
    // clips that the figures need.
    const EnemyField field;
    engine::SceneObject& eye = The<engine::World>().Make("eye");
    eye.SetPosition({0, 40, 0});
    // Turned by 90 degrees, the camera looks straight down. From a height of 40 with a field of
    // view of 60 it sees about 23 to each side, and the figures stay within 8.
    eye.SetRotation(engine::Euler(90, 0, 0));
    eye.Add<engine::Camera>().SetFov(60);
    const auto callsWith = [&](int count) {
        for (int i = 0; i < count; ++i) {
            engine::SceneObject& figure = The<engine::World>().Make("figure");
            // Places 32 figures in a row, half a unit apart. Figure 33, for example, stands at
            // (-7.5, 0, -7.5).
            figure.SetPosition({float(i % 32) / 2 - 8, 0, float(i / 32) / 2 - 8});
            auto& body = figure.Add<Troupemesh>();
            body.SetPrototype("ZB_Shambler");
            body.PlayAnimation("ZB001_Run_1");
        }
        EnemyField::Step();
        The<engine::Drawing>().Draw();
        const int calls = engine::DrawCalls();
        engine::ShowFrame();
        return calls;
    };
    // The figures of earlier calls remain, and the calls run from left to right, so the third one
    // draws 10 + 990 = 1000 figures.
    const int none = callsWith(0), ten = callsWith(10), thousand = callsWith(990);
    // Without this check the test would also pass if no figure were drawn at all.
    EXPECT_GT(ten, none);
    EXPECT_EQ(thousand, ten);
}

}
