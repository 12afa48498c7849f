/*
 * Fires bullets, bombs, axes, missiles and blasts at standing fighters and checks who loses
 * health, and when. A test places fighters, calls Shoot, which fills in default data, shows the
 * projectile and makes one step, and then moves time on by steps of 1/60 s. Results are read from
 * the fighters' lost health and from the entities still loaded. Entities are shared by the whole
 * test, so loops hide them between passes.
 */
#include "game/battle/combat/blast.h"
#include "game/battle/combat/bombs.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/line_bullets.h"
#include "game/battle/combat/missile.h"
#include "game/battle/combat/residue.h"
#include "game/battle/control/battle_events.h"
#include "game/core/enums/buffs.h"
#include "game/core/enums/fighting.h"
#include "tests/game/battle/arena.h"

using namespace arena;
using engine::Vec3;

namespace {

// Projectiles, areas on the ground and explosions against fighters who do not move.
struct ProjectilesTest : ArenaTest {
    ProjectilesTest()
    {
        // The tests pick a pool by the number in its row. Row 7 is the one used below, both for a
        // pool made directly and for the one a missile leaves.
        Table("Residue", "\t7\t\t1\t2\t0.25\t0,1\t\t0\n"
                         "\t4001\t\t4\t2\t10\t0\t\t0\n");
    }
    static void Wait(float seconds) { Step(int(seconds * 60 + 0.5f)); }
    static int LostHp(const Fighter& fighter) { return fighter.MaxHp() - fighter.CurHp(); }

    // Makes a new hit for each call, so a test that changes its damage does not affect other
    // shots.
    static Hit NewHit(int damage = 100)
    {
        const Hit hit = MakeHit();
        hit->Damage = damage;
        hit->DamageType = DamageType::BOOM;
        return hit;
    }
    // The type_identity_t keeps the compiler from deducing Data from the last argument, so a plain
    // lambda can be passed. A shot that needs a larger data type has to name it explicitly.
    template <class T, class Data = BulletNormalData>
    static std::shared_ptr<Data> Shoot(Vec3 from, Vec3 to,
                                       const std::type_identity_t<std::function<void(Data&)>>& change = {})
    {
        auto shot = std::make_shared<Data>(100101);
        shot->Position = from;
        shot->TargetPosition = to;
        shot->Angle = engine::Yaw(to - from);
        shot->LifeTime = 10;
        shot->TargetMask = Constant::Layer::MonsterLayerMask;
        shot->Damage = NewHit();
        shot->BombRange = 2;
        // Runs after the defaults, so it can replace any of them, and before Show, so the
        // projectile starts with the final values.
        if (change) change(*shot);
        The<engine::Entities>().Show<T>(shot);
        // One step has already passed when Shoot returns. Step counts in the tests have to include
        // it.
        Step();
        return shot;
    }
    // Looks the shot up by its id. The shared data outlives the projectile, so this also works
    // after the projectile has gone.
    static bool IsLoaded(const std::shared_ptr<BulletNormalData>& shot)
    {
        return The<engine::Entities>().Find(shot->Id);
    }
    static int CountEntities(std::string_view group) { return int(The<engine::Entities>().InGroup(group).size()); }
};

TEST_F(ProjectilesTest, ShotHitsTargetsInOrderUntilUsedUp)
{
    for (const float speed : {0.2f, 3.f}) { // even a fast shot must not skip a target
        // The fighters are created out of order, so hitting them in order of creation would give a
        // different result from hitting them by distance.
        Fighter &behind = Show({0, 0, -1}), &far = Show({0, 0, 7}), &near = Show({0, 0, 3}), &last = Show({0, 0, 9}),
                &beside = Show({2, 0, 5});
        // The limit of 3 is used up by the fighters at -1, 3 and 7 m, so the one at 9 m stays
        // unhurt. The one beside the path is 2 m away from it. At 0.2 the shot still has to pass 7
        // m within a second, so the speed is not in metres per second.
        const auto shot = Shoot<BulletEntity>({}, {0, 0, 1}, [speed](BulletNormalData& data) {
            data.Speed = speed;
            data.PenetrateNumber = 3;
            data.BackwardReach = 1; // the muzzle is one metre in front of the body
        });
        Wait(1);
        EXPECT_TRUE(LostHp(behind) > 0 && LostHp(near) > 0 && LostHp(far) > 0) << speed;
        EXPECT_EQ(LostHp(last) + LostHp(beside), 0) << speed;
        // The third hit removes the shot, long before its 10 s are over.
        EXPECT_FALSE(IsLoaded(shot));
        // Fighters left from the first pass would stand in the way of the faster shot.
        The<engine::Entities>().HideAll();
    }
}

TEST_F(ProjectilesTest, PoolBuffsFightersInside)
{
    Fighter &inside = Show({1, 0, 0}), &outside = Show({4, 0, 0}), &dead = Show({0, 0, 1});
    // The dead fighter is as close to the centre as the living one, so only his death can keep the
    // buff away.
    dead.ConsumeHP(5000);
    ResidueBase::Create(7, {0, 1, 0}, &outside, Constant::Layer::MonsterLayerMask);
    // 14 steps are 0.23 s and 17 steps are 0.28 s, so the first buff must fall between the two.
    Step(14);
    EXPECT_FALSE(inside.IsHaveBuff(BuffType::COMMON_SLOW)); // the pool on the ground adds its first buff later
    Step(3);
    EXPECT_TRUE(inside.IsHaveBuff(BuffType::COMMON_SLOW));
    EXPECT_FALSE(outside.IsHaveBuff(BuffType::COMMON_SLOW) || dead.IsHaveBuff(BuffType::COMMON_SLOW));
    // Brings the total to 65 steps, or 1.08 s, by which time the pool must have gone.
    Wait(0.8f);
    EXPECT_EQ(CountEntities("Skill"), 0);
}

TEST_F(ProjectilesTest, MinesExplodeOnceAndCakesOnTheGround)
{
    const auto mine = Shoot<Bomb>({}, {0, 0, 1});
    // Nobody is near yet. The mine must lie there and wait instead of exploding by itself.
    Wait(1);
    EXPECT_TRUE(IsLoaded(mine));
    Fighter &first = Show({0.3f, 0, 0}), &second = Show({0, 0, 0.4f}), &far = Show({6, 0, 0});
    Step(10);
    EXPECT_EQ(LostHp(first), 0); // a mine explodes only 0.3 s after an enemy has touched it
    // Together with the ten steps before, this makes 0.33 s since the enemies appeared, just over
    // the delay.
    Step(10);
    EXPECT_FALSE(IsLoaded(mine));
    for (const Fighter* one : {&first, &second}) EXPECT_NEAR(LostHp(*one), 100, 6);

    const auto cake = Shoot<CakeBomb>({6, 1, -3}, {6, 0, 2}); // the cake lands on `far`
    Step(15);
    EXPECT_EQ(LostHp(far), 0);
    EXPECT_TRUE(IsLoaded(cake));
    Wait(3);
    EXPECT_NEAR(LostHp(far), 100, 6);
    EXPECT_FALSE(IsLoaded(cake));

    // No fighter is near this mine and its 10 s have hardly begun, so only the event can remove
    // it.
    const auto forgotten = Shoot<Bomb>({20, 0, 0}, {21, 0, 0});
    engine::Fire(ClearBattleEvent{});
    Step(2);
    EXPECT_FALSE(IsLoaded(forgotten));
}

TEST_F(ProjectilesTest, LargeCakeThrowsElevenSmallCakes)
{
    struct Cake : CakeBombThrow {
        void OnInit() override
        {
            // The child object is made before the base class initialises, so that it is already in
            // place for that code.
            The<engine::World>().Make("ReleaseTran", &Object());
            CakeBombThrow::OnInit();
        }
    };
    Shoot<Cake>({0, 1.3f, 0}, {0, 0, 4});
    // With the step inside Shoot, the counts are taken after 51 and 65 steps, about 0.85 s and
    // 1.08 s. The difference shows that the cakes are thrown over time, not all at once.
    Step(50);
    EXPECT_EQ(CountEntities("Bullet"), 9);
    Step(14);
    EXPECT_EQ(CountEntities("Bullet"), 11);
}

TEST_F(ProjectilesTest, AxeHurtsOnlyInFlight)
{
    Fighter &near = Show({0, 1.4f, 2}), &next = Show({0, 1.4f, 3.5f});
    auto& tent = The<engine::World>().Make("Tent");
    tent.SetPosition({0, 1, 1});
    // It stands between the thrower and both targets. An axe that it stopped could not hurt either
    // of them.
    tent.Add<engine::BoxCollider>().SetSize({4, 4, 0.2f}); // a wall, which thrown axes must ignore
    const auto axe = Shoot<FlyingAxe>({0, 1, 0}, {0, 1, 5}, [](BulletNormalData& data) {
        data.Speed = 5;
        data.LifeTime = 3;
    });
    Wait(2);
    EXPECT_TRUE(LostHp(near) > 0 && LostHp(next) > 0);
    // The next line uses the result of Find directly, so the test has to stop here if the axe has
    // gone.
    ASSERT_TRUE(IsLoaded(axe));
    // Puts a new fighter exactly where the axe is now. He must not be hurt, as its flight has
    // ended.
    Fighter& late = Show(The<engine::Entities>().Find(axe->Id)->Object().Position());
    Wait(0.5f);
    EXPECT_EQ(LostHp(late), 0);
    // About 3.5 s have passed now, more than the lifetime of 3 s.
    Wait(1);
    EXPECT_FALSE(IsLoaded(axe));
}

TEST_F(ProjectilesTest, MissileMarksSurvivors)
{
    struct Case {
        int Enemies, Rings, Pools; // expected: a ring for each of up to 3 enemies, and a pool if fewer than 3 are hit
    };
    // Five enemies exceed the limit of three, so there are three rings and no pool. Two enemies
    // give two rings, and the free place makes a pool.
    for (const Case& test : {Case{5, 3, 0}, {2, 2, 1}}) {
        for (int i = 0; i < test.Enemies; ++i) Show({float(i) * 0.3f, 0, 5});
        Shoot<BulletBomb, Bullet1011SuperlBombData>({}, {0, 0, 5}, [](Bullet1011SuperlBombData& data) {
            data.Speed = 0.4f;
            data.ResidueId = 7;
            data.MaxBombEnemy = 3;
            data.BombRadius = 2;
            data.BombDamadge = 50;
        });
        Step(20);
        // Rings and pools share the "Skill" group, so the type of the entity tells them apart.
        int rings = 0, pools = 0;
        for (const engine::Entity* entity : The<engine::Entities>().InGroup("Skill"))
            ++(dynamic_cast<const Role1011SuperBombResidue*>(entity) ? rings : pools);
        EXPECT_EQ(rings, test.Rings);
        EXPECT_EQ(pools, test.Pools);
        // Taken after the impact but before the rings do their damage, so the missile's own hit is
        // not counted. With five enemies the rings then take 50 * 3 * 5 = 750 health in total,
        // with two enemies 50 * 2 * 2 = 200.
        int before = 0, after = 0;
        for (const engine::Entity* entity : The<engine::Entities>().InGroup("Enemy"))
            before += LostHp(dynamic_cast<const Fighter&>(*entity));
        Wait(2);
        for (const engine::Entity* entity : The<engine::Entities>().InGroup("Enemy"))
            after += LostHp(dynamic_cast<const Fighter&>(*entity));
        // Every ring reaches all enemies.
        EXPECT_NEAR(after - before, 50 * test.Rings * test.Enemies, 6 * test.Rings * test.Enemies);
        The<engine::Entities>().HideAll();
    }
}

TEST_F(ProjectilesTest, LineShotsHitWhenTheyEnd)
{
    Fighter &first = Show({0, 0, 4}), &second = Show({0, 0, 6});
    const auto line = Shoot<BulletLinePenetrate>({}, {0, 0, 6}, [&](BulletNormalData& data) {
        data.LifeTime = 0.2f;
        data.TargetList = {&first, &second};
    });
    EXPECT_EQ(LostHp(first), 0);
    // After 14 steps, or 0.23 s, the lifetime of 0.2 s is over and the first target is hit. The
    // second follows within the next seven steps, so the line has to stay loaded until then.
    Step(13);
    EXPECT_TRUE(LostHp(first) > 0 && LostHp(second) == 0 && IsLoaded(line));
    Step(7);
    EXPECT_GT(LostHp(second), 0);

    const int before = LostHp(first);
    const auto beam = Shoot<BulletLineRender, BulletLineRenderData>(
        {}, {}, [&](BulletLineRenderData& data) { data.Target = &first; });
    // The beam would last 10 s. Hiding it early must still deliver its damage.
    The<engine::Entities>().Hide(beam->Id);
    EXPECT_GT(LostHp(first), before);
}

TEST_F(ProjectilesTest, HeavyBlastHurtsLessAtDistance)
{
    Fighter &near = Show({1, 0, 0}), &far = Show({0, 0, 4}), &outside = Show({0, 0, 9});
    const Hit hit = NewHit();
    // At 4 m the far fighter is inside the range of 5 m and takes the reduced share, 100 * 0.5 =
    // 50. At 9 m nothing arrives.
    TriggerBlast({.Centre = {}, .Range = 5, .Hit = hit, .Effect = 101702, .IsHeavy = true, .FarDamageShare = 0.5f});
    EXPECT_NEAR(LostHp(near), 100, 6);
    EXPECT_NEAR(LostHp(far), 50, 6);
    EXPECT_EQ(LostHp(outside), 0);
    // The caller still holds this hit, so the blast must not write the reduced damage back into
    // it.
    EXPECT_EQ(hit->Damage, 100);
}

}
