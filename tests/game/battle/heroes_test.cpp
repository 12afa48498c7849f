/*
 * Plays short battles on a test field and checks how heroes walk, shoot, cast skills, share
 * damage, die, return and merge. A test usually places heroes and enemies, fixes the attributes or
 * skill rows that matter, moves game time on with Step or Wait, and then compares positions,
 * health or recorded events with expected numbers. Changed rows live in the shared tables, so a
 * value has to be set before the code that reads it runs. Event handlers are likewise connected
 * before the actors act, or early events would be lost. Where the moment matters, a loop advances
 * one step at a time, 60 to the second, and notes the step.
 */
#include "engine/base/clock.h"
#include "engine/motion/animator.h"
#include "game/battle/actors/role1001_daric.h"
#include "game/battle/actors/role1007_julia.h"
#include "game/battle/combat/blast.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/bullet.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/shields.h"
#include "game/battle/combat/weapon.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/battle/hud_events.h"
#include "game/battle/population/role_events.h"
#include "game/battle/register.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/battle/skills/hero/super_crossbow.h"
#include "game/core/queries.h"
#include "game/core/test_component.h"
#include "game/data/rows/fighters.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/weapons.h"
#include "game/data/tables.h"
#include "game/meta/heroes/role_formula.h"
#include "game/save/views/role_view.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/hero_field.h"
#include "tests/game/data/put_rows.h"

using namespace hero_field;

namespace {

struct HeroArena : BaseTest, HeroField {};

// Returns a skill's row, which the test may change. The change lasts until the tables are read again.
DRNewRoleSkill& Row(int skill) { return Edit(*GetDRRoleSkillNew(skill, 1)); }

struct Casts { // skills that began and ended: id, game time in seconds
    std::vector<std::pair<int, double>> Begun, Ended;
    // The handlers capture this object by pointer. A copy would receive no events, and after a
    // move they would still write to the old object.
    explicit Casts(engine::Scope& scope)
    {
        scope.On<BattleRoleStartUseSkill2EventArgs>(
            [this](const auto& event) { Begun.emplace_back(event.SkillId, The<engine::Clock>().GameTime()); });
        scope.On<BattleRoleEndUseSkill2EventArgs>(
            [this](const auto& event) { Ended.emplace_back(event.SkillId, The<engine::Clock>().GameTime()); });
    }
};

}

// The hero created first is the leader and obeys the stick, while the other one walks to a place
// relative to him. Halfway, Julia takes over and the same checks run with the parts exchanged.
TEST_F(HeroArena, LeaderFollowsStickAndOthersKeepFormation)
{
    RoleBase& daric = Hero(1001, {});
    RoleBase& julia = Hero(1007, {1, 0, 0});
    ASSERT_TRUE(daric.IsMainRole && !julia.IsMainRole);
    Steer({1, 0});
    Wait(2);
    // After 2 seconds the distance must be twice the speed per second, so the leader may lose
    // hardly any time when he starts to walk.
    EXPECT_NEAR(daric.Object().Position().X, 2 * daric.GetRoleData().MoveSpeed(), 0.3f);
    // Only the child object that holds the view direction turns, here to 90 degrees for a walk
    // along +X. The hero's root object keeps its default rotation, as the next check shows.
    EXPECT_NEAR(engine::Yaw(daric.GetRoleAngleGameObj().Forward()), 90, 2);
    EXPECT_EQ(daric.Object().Rotation(), Quat{});
    Steer({});
    Wait(2);
    EXPECT_LT(Distance(julia.Object().Position(), julia.GetRoleResetPosition()), 0.5f);
    EXPECT_FALSE(daric.IsMoving() || julia.IsMoving());

    Fire(BattleRoleChangeMainRequestEventArgs{1007, julia.Id()});
    Step(2);
    // Julia has walked with the formation before, so her distance is measured from here and not
    // from the origin.
    const float start = julia.Object().Position().Z;
    Steer({0, 1});
    Wait(2);
    EXPECT_NEAR(julia.Object().Position().Z - start, 2 * julia.GetRoleData().MoveSpeed(), 0.3f);
    Steer({});
    Wait(3);
    EXPECT_LT(Distance(daric.Object().Position(), daric.GetRoleResetPosition()), 0.5f);
}

// A hit, ice or an obstacle can stop a hero for a moment, while the leader moves on and stops again.
TEST_F(HeroArena, DelayedHeroCatchesUp)
{
    RoleBase& daric = Hero(1001, {});
    RoleBase& julia = Hero(1007, {1, 0, 0});
    Wait(0.5f);
    // Without her agent Julia cannot follow while the leader is moved 12 units away. She gets it
    // back a second after he has arrived, and must then find her place although he no longer
    // moves.
    julia.EnableNavMeshAgent(false);
    daric.EnableNavMeshAgent(false);
    daric.Object().SetPosition({12, 0, 0});
    daric.EnableNavMeshAgent(true);
    Wait(1);
    julia.EnableNavMeshAgent(true);
    Wait(8);
    EXPECT_LT(Distance(julia.Object().Position(), julia.GetRoleResetPosition()), 2);
}

// If no path reaches the leader, his follower walks as near as possible and waits there until a path exists.
TEST_F(HeroArena, FollowerWaitsIfNoPathExists)
{
    RoleBase& daric = Hero(1001, {});
    RoleBase& julia = Hero(1007, {1, 0, 0});
    // Leaves the agent disabled, so Daric stays exactly where he is put, even at a point that no
    // path reaches.
    const auto put = [&](Vec3 position) {
        daric.EnableNavMeshAgent(false);
        daric.Object().SetPosition(position);
    };
    put({70, 0, 0});
    Wait(25);
    // The distance shows that she could not reach her place. The next check shows that she stands
    // still there and does not keep running against the edge.
    EXPECT_GT(Distance(julia.Object().Position(), julia.GetRoleResetPosition()), 3);
    EXPECT_FALSE(julia.IsMoving());
    put({5, 0, 0});
    Wait(15);
    EXPECT_LT(Distance(julia.Object().Position(), julia.GetRoleResetPosition()), 1);
}

TEST_F(HeroArena, HeroesNeitherOverlapNorRunInPlace)
{
    std::vector<RoleBase*> line;
    // The size is read before the new hero is added, so the three begin at X = 0, 0.05 and 0.1,
    // almost on one spot. Two of them share the id 1007, so they also differ only as objects.
    for (const int id : {1001, 1007, 1007}) line.push_back(&Hero(id, {float(line.size()) * 0.05f, 0, 0}));
    // Compares each hero with each other one and skips the pair of a hero with himself, whose
    // distance is 0. The text names the walk after which a check failed.
    const auto check = [&line](const std::string& when) {
        for (const RoleBase* hero : line) {
            EXPECT_FALSE(hero->IsMoving()) << when;
            for (const RoleBase* other : line)
                EXPECT_TRUE(hero == other || Distance(hero->Object().Position(), other->Object().Position()) > 0.6f)
                    << when;
        }
    };
    Wait(2);
    check("begun on one spot");
    // The short taps of 0.07 to 0.2 seconds shift the places in the formation only a little. This
    // is where followers could push each other or run without getting anywhere.
    const std::pair<Vec2, float> walks[] = {
        {{1, 0}, 0.07f}, {{-1, 0}, 0.2f}, {{0, 1}, 0.1f}, {{1, 0}, 12}, {{0, 1}, 0.2f}};
    for (const auto& [direction, seconds] : walks) { // the fourth walk is long enough to reach the edge of the field
        Steer(direction);
        Wait(seconds);
        Steer({});
        Wait(2);
        check(Format("{0} s to {1}, {2}", seconds, direction.X, direction.Y));
    }
}

TEST_F(HeroArena, FollowerWalksAroundWall)
{
    // The ground is a square of 40 × 40 made of two triangles. The blocked rectangle reaches from
    // X = −6 to 6 and from Z = −0.5 to 0.5, right between the heroes at Z = 2 and Z = −2, so Julia
    // must walk around one of its ends.
    engine::NavMeshSource source;
    source.Ground = {{-20, 0, -20}, {20, 0, -20}, {20, 0, 20}, {-20, 0, -20}, {20, 0, 20}, {-20, 0, 20}};
    source.Blocked = {{{-6, -0.5f}, {-6, 0.5f}, {6, 0.5f}, {6, -0.5f}}};
    // The mesh is exchanged before the heroes are created, so their agents begin on the ground
    // with the wall.
    The<engine::Navigation>().SetMesh(engine::NavMesh::Read("wall", engine::BakeNavMesh(source)));
    const RoleBase &daric = Hero(1001, {0, 0, 2}), &julia = Hero(1007, {0, 0, -2});
    Wait(7);
    EXPECT_LT(Distance(daric.Object().Position(), julia.Object().Position()), 1.5f);
}

TEST_F(HeroArena, AimsThenShootsOncePerInterval)
{
    RoleBase& daric = Hero(1001, {});
    Enemy& zombie = Zombie({0, 0, 6});
    SetHealth(zombie);
    while (!zombie.IsActive()) Step();
    // Without its agent the zombie does not walk, so the distance and the flight time of the bolts
    // stay nearly constant.
    zombie.EnableAgent(false);
    daric.PlayIdle(); // lowers the bow
    int aimed = 0;
    std::vector<float> hits;
    std::map<int, int> shots; // step in which each shot was fired; key: entity id, lowest for the newest shot
    for (int i = 0, hp = zombie.CurHp(); i < 60 * 14; ++i) {
        zombie.Object().SetPosition({0, 0, 6}); // put the zombie back in its position: each bolt pushes it away
        Step();
        // Keeps the first step in which Daric was seen attacking; 0 means that this has not
        // happened yet.
        if (aimed == 0 && daric.IsAttacking()) aimed = i;
        // A bolt is in the air for several steps and is found in each of them. emplace ignores an
        // id that is already present, so the step in which the bolt was first seen remains.
        for (const BulletEntity* shot : Shots()) shots.emplace(shot->Id(), i);
        // exchange stores the new health and returns the old one, so a step in which health
        // changed is noted once as a hit.
        if (std::exchange(hp, zombie.CurHp()) != zombie.CurHp()) hits.push_back(float(i) / 60);
    }
    ASSERT_GT(shots.size(), 15u);
    EXPECT_EQ(shots.size(), hits.size());
    // Newer shots have lower ids, so the last entry of the map is the first shot and the first
    // entry is the last shot.
    const int first = shots.rbegin()->second, last = shots.begin()->second;
    // About 30 steps, half a second, pass between the start of the attack and the first bolt,
    // because the bow was lowered before.
    EXPECT_NEAR(first - aimed, 30, 2);
    // A number of shots has one gap fewer. For example, 16 shots whose first and last are 600
    // steps apart give 600 / 60 / 15 = 0.667 seconds per shot.
    EXPECT_NEAR(float(last - first) / 60 / float(shots.size() - 1), daric.GetRoleData().AttackSpeed(), 0.02f);
}

TEST_F(HeroArena, RunningDoesNotShortenAttackInterval)
{
    RoleBase &daric = Hero(1001, {}), &julia = Hero(1007, {1, 0, 0});
    Enemy& zombie = Zombie({0, 0, 5});
    SetHealth(zombie);
    std::map<const TargetableObject*, std::vector<int>> shots; // by target: steps in which shots were fired
    std::set<int> seen;
    for (int i = 0; i < 60 * 12; ++i) {
        // The stick changes every 50 steps: left at step 0, released at 50, right at 100, released
        // at 150, then again from the start. The heroes thus start and stop many times between
        // shots.
        if (i % 50 == 0) Steer(i % 100 ? Vec2{} : Vec2{i % 200 ? 1.f : -1.f, 0});
        zombie.Object().SetPosition({0, 0, 5}); // far enough for a shot to be seen
        Step();
        for (const BulletEntity* shot : Shots()) {
            const Hit& hit = dynamic_cast<BulletNormalData&>(shot->GetSceneEntityData()).Damage;
            // The key is the attacker named in the hit, so the steps can be looked up by hero
            // below. insert reports true only for an id not seen before, so each shot counts once.
            if (seen.insert(shot->Id()).second) shots[hit->AttackObject()].push_back(i);
        }
    }
    for (RoleBase* hero : {&daric, &julia}) {
        const std::vector<int>& steps = shots[hero];
        ASSERT_GT(steps.size(), 15u);
        // Only a lower limit is checked, because running may delay a shot but must not bring it
        // forward. The added step allows for times that are known only to a whole step: a gap of
        // 29 steps passes for an interval of 30 / 60 = 0.5 seconds.
        for (size_t i = 1; i < steps.size(); ++i)
            EXPECT_GE(float(steps[i] - steps[i - 1] + 1) / 60, hero->GetRoleData().AttackSpeed())
                << hero->Object().Name() << " at step " << steps[i];
    }
}

TEST_F(HeroArena, HeroesFaceAndShootNearbyEnemy)
{
    RoleBase *daric = &Hero(1001, {}), *julia = &Hero(1007, {1, 0, 0});
    Enemy& zombie = Zombie({-5, 0, -2});
    SetHealth(zombie);
    zombie.EnableAgent(false);
    while (!zombie.IsActive()) Step();
    std::set<const TargetableObject*> shooters;
    for (int i = 0; i < 60 * 2; ++i) {
        Step();
        for (const BulletEntity* shot : Shots())
            shooters.insert(dynamic_cast<BulletNormalData&>(shot->GetSceneEntityData()).Damage->AttackObject());
    }
    // A set keeps each shooter once, so equality means that both heroes fired within the two
    // seconds and nobody else did.
    EXPECT_EQ(shooters, (std::set<const TargetableObject*>{daric, julia}));
    for (const RoleBase* hero : {daric, julia}) {
        // Each hero has his own direction to the zombie, since they stand apart. The difference in
        // height is left out below, because only the turn to the side counts.
        const Vec3 offset = zombie.Object().Position() - hero->Object().Position();
        EXPECT_LT(engine::Angle(hero->GetRoleAngleGameObj().Forward(), offset.Horizontal()), 3);
    }
}

// Ice delays the death of an enemy without health. Heroes must not shoot at it.
TEST_F(HeroArena, FrozenDeadEnemiesAreNoTargets)
{
    constexpr int Ice = 2; // id of a buff that freezes for 2 seconds
    RoleBase& hero = Hero(1001, {}, 10);
    Enemy &near = Target({0, 0, 3}), &far = Target({1, 0, 5});
    near.AddBuff(&hero, Ice);
    // The buff must already be on the enemy at this point, since the ice is what holds the death
    // back.
    near.EnemyDie();
    const int before = far.CurHp();
    // 1.7 seconds end before the ice does. The near enemy is therefore still standing in front,
    // and a hero who chose by distance alone would shoot at it instead of the far one.
    Wait(1.7f);
    EXPECT_FALSE(near.IsDeaded());
    EXPECT_LT(far.CurHp(), before);
}

// The muzzle of a long gun can be behind a very near enemy. The shot must still hit this enemy.
TEST_F(HeroArena, VeryCloseEnemiesAreHit)
{
    for (const int id : {1001, 1002, 1004, 1005, 1006, 1007, 1008, 1009, 1010, 1011, 1018, 1019}) {
        for (const float angle : {0, 90, 200, 290}) {
            // Puts the enemy 0.8 from the hero in the given direction, so the hero may have to
            // turn before he shoots.
            Enemy& enemy = Target(engine::AngleAxis(angle, engine::Up) * Vec3{0, 0, 0.8f});
            RoleBase& hero = Hero(id, {});
            // Waits 4 seconds at most and stops at the first loss of health, which keeps the many
            // combinations quick.
            for (int i = 0; i < 40 && enemy.HpRatio() == 1; ++i) Wait(0.1f);
            EXPECT_LT(enemy.HpRatio(), 1) << id << ", at " << angle << " degrees";
            // Both leave the field before the next round. Otherwise an old hero could hurt the new
            // enemy, or an old enemy could draw the fire.
            The<engine::Entities>().Hide(hero);
            The<engine::Entities>().Hide(enemy);
            Step(2);
        }
    }
}

TEST_F(HeroArena, SpeedEffectTurnsWhenHeroStepsBack)
{
    RoleBase& daric = Hero(1001, {});
    // The returned id identifies the effect, so that it can be looked up again in each round
    // below.
    const int wake = BuffUtility::AddBuffEffect(BuffEffectEnum::MOVE_SPEED_UP, 1, daric);
    Enemy& zombie = Zombie({0, 0, 4});
    SetHealth(zombie);
    zombie.EnableAgent(false);
    while (!zombie.IsActive()) Step();
    // Daric keeps looking at the zombie at +Z. With the stick at 0.3 he walks toward it and the
    // effect points the way he looks; at −1 he steps back and the effect must be turned by 180
    // degrees. The third pair checks that it turns back again.
    for (const auto& [stick, turn] : {std::pair{0.3f, 0.f}, {-1.f, 180.f}, {0.3f, 0.f}}) {
        Steer({0, stick});
        Wait(0.7f);
        const engine::SceneObject& object = The<EffectManager>().GetGameEffect(wake)->Object();
        EXPECT_NEAR(engine::Angle(object.Forward(), daric.GetRoleAngleGameObj().Forward()), turn, 0.1f) << stick;
    }
}

TEST_F(HeroArena, VolleysHitEachEnemy)
{
    // The second parameter is the skill's Interval. Both are fixed here, so the length of the cast
    // checked below does not depend on the tables.
    Row(10012).OtherParams = {"5", "0.2"};
    Row(10012).SkillRange = 1;
    const Casts casts(Events);
    RoleBase& daric = Hero(1001, {}, 10);
    // Normal shots are held back during the cast, so the health that the zombies lose comes from
    // the skill.
    The<game::Test::TestComponent>().RoleStopFire = true;
    std::vector<Enemy*> zombies;
    // One zombie stands ahead and one on each side, so shots in a single direction could not hurt
    // all three.
    for (const Vec3 position : {Vec3{0, 0, 6}, {6, 0, 0}, {-6, 0, 0}})
        SetHealth(*zombies.emplace_back(&Zombie(position)));
    for (Enemy* zombie : zombies) zombie->EnableAgent(false);
    // Ends the waiting time of the big skill. The hero then casts by himself as soon as he can; no
    // test here presses a button for it.
    daric.Skills().ClearBigSkillCD();
    Wait(6);
    The<game::Test::TestComponent>().RoleStopFire = false;
    ASSERT_EQ(casts.Ended.size(), 1u);
    EXPECT_NEAR(casts.Ended[0].second - casts.Begun[0].second, 3.05, 0.07);
    for (const Enemy* zombie : zombies) EXPECT_LT(zombie->CurHp(), zombie->MaxHp());
    EXPECT_FALSE(daric.IsUsingSkill());
    // The cast has started the waiting time again, so the skill cannot be used at once.
    EXPECT_FALSE(daric.Skills().IsCanUsedSkill(10012));
}

TEST_F(HeroArena, LockedShotsGetStronger)
{
    // Five shots, each 20 percent stronger than the one before.
    Row(10072).OtherParams = {"5", "20", "100"};
    // The skill value is a percentage of the attack. With an attack of 100, set below, the first
    // shot does exactly 100 damage.
    Row(10072).SkillValue = {"100"};
    RoleBase& julia = Hero(1007, {}, 10);
    julia.GetAttributes().BaseAttr.Set(AttributeTypeEnum::ATTACK, 100);
    Enemy& zombie = Zombie({0, 0, 9});
    SetHealth(zombie);
    zombie.EnableAgent(false);
    while (!zombie.IsActive()) Step();
    julia.Skills().ClearBigSkillCD();
    std::map<int, int> shots; // damage of each shot, oldest first; key: entity id × −1, because newer ids are lower
    for (int i = 0; i < 60 * 4; ++i) {
        Step();
        for (const BulletEntity* shot : Shots()) {
            const Hit& hit = dynamic_cast<BulletNormalData&>(shot->GetSceneEntityData()).Damage;
            // Julia's normal shots are in the air too and are left out by their skill id. Writing
            // the same shot again in later steps changes nothing.
            if (hit->SkillId == 10072) shots[-shot->Id()] = hit->Damage;
        }
    }
    std::vector<int> damages;
    for (const auto& [id, damage] : shots) damages.push_back(damage);
    // The fraction is dropped before the next increase: 144 × 1.2 = 172.8 becomes 172, and 172 ×
    // 1.2 = 206.4 becomes 206. With the fraction kept, the last shot would do 207.
    EXPECT_EQ(damages, (std::vector{100, 120, 144, 172, 206}));
    EXPECT_FALSE(julia.IsUsingSkill() || julia.IsLockingTarget());
}

TEST_F(HeroArena, JuliaStopsCastingWithoutTargets)
{
    // With 20 shots instead of 5 the cast is long, so an end soon after the zombie has vanished is
    // due to the missing target.
    Row(10072).OtherParams = {"20", "20", "100"};
    RoleBase& julia = Hero(1007, {}, 10);
    Enemy& zombie = Target({0, 0, 9});
    julia.Skills().ClearBigSkillCD();
    // The limit of 300 steps turns a lock that never comes into a failed check instead of an
    // endless loop.
    for (int i = 0; i < 300 && !julia.IsLockingTarget(); ++i) Step();
    ASSERT_TRUE(julia.IsLockingTarget());
    zombie.HideSelf(true);
    Wait(2);
    EXPECT_FALSE(julia.IsUsingSkill() || julia.IsLockingTarget());
}

TEST_F(HeroArena, NewLeaderFinishesSkill)
{
    const Casts casts(Events);
    std::vector<int> dead;
    Events.On<BattleRoleDeadResponseEventArgs>([&](const auto& event) { dead.push_back(event.RoleId); });
    RoleBase& daric = Hero(1001, {});
    RoleBase& julia = Hero(1007, {1, 0, 0}, 10);
    Enemy& zombie = Zombie({0, 0, 5});
    SetHealth(zombie);
    zombie.EnableAgent(false);
    while (!zombie.IsActive()) Step();
    julia.Skills().ClearBigSkillCD();
    while (!julia.IsUsingSkill()) Step();
    Wait(1);
    // The leader dies while Julia is casting. She becomes the main hero in the middle of her
    // skill, and this change must not cut it short.
    daric.GetRoleData().EmtyHP();
    Step(3);
    EXPECT_TRUE(julia.IsMainRole);
    EXPECT_TRUE(julia.IsUsingSkill());
    Wait(5);
    EXPECT_EQ(dead, std::vector{1001});
    ASSERT_EQ(casts.Ended.size(), 1u);
    // Measured after the cast has ended: a further loss of health proves that Julia has gone back
    // to shooting.
    const int hp = zombie.CurHp();
    Wait(2);
    EXPECT_LT(zombie.CurHp(), hp);
}

TEST_F(HeroArena, DeathEndsSkillOnceAndRemovesEffects)
{
    const Casts casts(Events);
    // Sums the changes reported to the display: 1 while Daric is poisoned, and 0 again once his
    // death has taken the poison back.
    int poisoned = 0;
    Events.On<BattleUIRolePoisoningUpdateRequestEventArgs>(
        [&](const auto& event) { poisoned += event.ChangeNumber; });
    RoleBase& daric = Hero(1001, {}, 10);
    Enemy& zombie = Zombie({0, 0, 8});
    SetHealth(zombie);
    while (!zombie.IsActive()) Step();
    daric.Skills().ClearBigSkillCD();
    while (!daric.IsUsingSkill()) Step();
    // The poison, the shield and the strength each leave something on Daric that his death has to
    // remove.
    daric.AddBuff(&zombie, 6);
    daric.AddShield({.type = ShieldTypeEnum::FROST, .number = 30});
    daric.RoleStrength();
    Wait(2); // until the ring that shows Daric's strength has appeared
    EXPECT_EQ(poisoned, 1);
    daric.GetRoleData().EmtyHP();
    Wait(1);
    // The check concerns effects attached to Daric whose life time is negative. Effects with a
    // time of their own may still be playing one second after the death.
    for (engine::Entity* entity : The<engine::Entities>().InGroup("Effect"))
        EXPECT_FALSE(entity->Parent() == &daric && dynamic_cast<GameEffect&>(*entity).LifeTime() < 0)
            << entity->Object().Name();
    EXPECT_EQ(casts.Ended.size(), 1u);
    EXPECT_EQ(poisoned, 0);
    EXPECT_FALSE(daric.IsUsingSkill() || daric.NavMeshAgent().IsEnabled() || daric.IsMoving());
    // Healing must not bring a dead hero back to life.
    daric.AddHP(500);
    EXPECT_TRUE(daric.IsDead());
}

TEST_F(HeroArena, TheDirectionArrowIsRemovedWithItsHero)
{
    using enum BattleRoleForwardTipsEnum;
    // The first value is one that neither check expects, so a check can pass only if an event has
    // arrived.
    auto last = SET_DIR;
    Events.On<UIRoleMoveDirArgs>([&](const UIRoleMoveDirArgs& event) { last = event.eventType; });
    RoleBase& hero = Hero(1001, {});
    Wait(4);
    EXPECT_EQ(last, SHOW_DIR);
    The<engine::Entities>().Hide(hero); // a merge hides heroes like this
    Step();
    EXPECT_EQ(last, CLOSE_DIR);
}

// After a victory in the runaway mode, the heroes leave the scene. A hero still on the way to the leader must stay
// invincible on the way.
TEST_F(HeroArena, HeroLeavingSceneStaysInvincible)
{
    Hero(1001, {});
    // The last argument changes the role data of the new hero, here to mark her as rescued.
    RoleBase& late = Hero(1007, {0, 0, 8}, 1, [](RoleData& data) { data.CreateType = RoleCreateType::Rescue; });
    late.MoveToDestination({}, 5);
    Wait(3);
    // She began 8 units away, so this shows that she is really on her way when her protection is
    // checked.
    EXPECT_LT(Length(late.Object().Position()), 3);
    EXPECT_TRUE(late.IsInvincible());
}

TEST_F(HeroArena, BadSkillRowIsReportedOnce)
{
    // The second parameter, the Interval, is missing on purpose.
    Row(10012).OtherParams = {"5"};
    RoleBase& daric = Hero(1001, {}, 10);
    Enemy& zombie = Zombie({0, 0, 6});
    SetHealth(zombie);
    while (!zombie.IsActive()) Step();
    daric.Skills().ClearBigSkillCD();
    Wait(3);
    // Daric must go on fighting in spite of the bad row.
    EXPECT_LT(zombie.CurHp(), zombie.MaxHp());
    // Removes the expected message and returns how often it was there, so that only unexpected
    // errors remain in the list.
    const auto named = std::erase_if(Errors, [](const std::string& line) {
        return line.find("NewRoleSkill 1001201: there is no Interval") != line.npos;
    });
    EXPECT_EQ(named, 1u);
}

TEST_F(HeroArena, ShieldsLetRealDamageAndOneHpThrough)
{
    RoleBase& julia = Hero(1007, {});
    // Without defense the full damage of a hit arrives, so the numbers below show the effect of
    // the shield alone.
    julia.GetAttributes().BaseAttr.Set(AttributeTypeEnum::DEFENSE, 0);
    ShieldData shield;
    shield.number = shield.numberMax = 50;
    // Returns the health lost by one hit. What the shield absorbs does not count.
    const auto lost = [&](int damage, DamageType type) {
        const int hp = julia.CurHp();
        julia.ApplyDamage(NewHit(damage, type));
        return hp - julia.CurHp();
    };
    julia.AddShield(shield);
    // Real damage ignores the shield of 50 completely.
    EXPECT_EQ(lost(100, DamageType::REAL), 100);
    // The shield could absorb all 30, but a normal hit still costs 1 health. A hit without damage
    // costs nothing, as the next check shows.
    EXPECT_EQ(lost(30, DamageType::NORMAL), 1);
    EXPECT_EQ(lost(0, DamageType::NORMAL), 0);
    // The status lasts as long as this variable exists. It stops even real damage.
    const StatusHold invincible = julia.Hold(StatusEffect::Invincible);
    EXPECT_EQ(lost(100, DamageType::REAL), 0);
}

namespace {
struct LowHpHero : Role1001 { // a hero whose attack grows when his health is low
    DRNewRoleSkill Passive;
    void OnShow(engine::EntityData& data) override
    {
        Role1001::OnShow(data);
        Passive.SkillGroup = 10015;
        Passive.SkillTriggerValue = 30;
        // Together these values give 10 percent at once, 5 more for each full 10 percent of health
        // lost below half, and at most 20 more.
        Passive.OtherParams = {"10", "10", "5", "20"};
        Init50PerSkill(Passive, AttributeTypeEnum::ATTACK_MULTIPLE, 0.2f);
    }
};
}

TEST_F(HeroArena, OnlyLivingHeroesHaveRing)
{
    for (int use = 0; use < 2; ++use) { // the second hero reuses the object of the first
        RoleBase& hero = Hero(1001, {});
        const SceneObject& ring = *hero.Object().Find("Friend");
        // In the second round this shows that the ring, switched off by the first death, is on
        // again.
        EXPECT_TRUE(ring.IsActive());
        hero.ApplyDamage(NewHit(1000000, DamageType::NORMAL, nullptr));
        Step();
        EXPECT_TRUE(hero.IsDeaded() && !ring.IsActive());
        The<engine::Entities>().Hide(hero);
        Step(2);
    }
}

TEST_F(HeroArena, PassiveBonusGrowsWithLostHealth)
{
    // The second round proves that a hero who is shown again does not inherit the bonus of the
    // first life.
    for (int life = 0; life < 2; ++life) {
        auto& hero = Hero<LowHpHero>(1001, {});
        // With a maximum of 100, each health value below is also a percentage.
        SetHealth(hero, 100);
        // Brings the health to the given value and returns the bonus after one step. The
        // difference is negative when health has to rise, as from 1 to 80, and then heals.
        const auto gain = [&hero](float hp) {
            hero.GetRoleData().ConsumeHP(float(hero.CurHp()) - hp);
            Step();
            return hero.GetAttributes().BuffAttr.Get(AttributeTypeEnum::ATTACK_MULTIPLE);
        };
        EXPECT_FLOAT_EQ(gain(100), 0);
        EXPECT_FLOAT_EQ(gain(50), 0); // half health starts the effect, but gives no bonus yet
        EXPECT_FLOAT_EQ(gain(49), 0.1f);
        // From 50 down to 18 are 32 points, which hold three full tenths: 0.1 + 3 × 0.05 = 0.25.
        EXPECT_FLOAT_EQ(gain(18), 0.25f); // 0.1, plus 0.05 for each full 10 % of health lost below half
        EXPECT_FLOAT_EQ(gain(1), 0.3f);   // maximum attack bonus: 0.1, plus 0.2 for the health lost below half
        EXPECT_FLOAT_EQ(gain(80), 0.3f);  // healing does not reduce the bonus
        The<engine::Entities>().Hide(hero);
        Step();
    }
}

namespace {
// Stands in for a hero who protects others: below 100 percent he takes a share of the hit, at 100
// all of it. He only adds up the damage handed to him, so the amounts can be compared exactly.
template <int Percent>
struct ProtectingHero : Role1007 {
    int Taken = 0;
    Protection ProtectionKind() const override { return Percent < 100 ? Protection::Share : Protection::All; }
    float BearDamagePercent() override { return Percent; }
    bool BearDamage(RoleBase&, const Hit& hit) override
    {
        Taken += hit->Damage;
        return true;
    }
};
}

TEST_F(HeroArena, OtherHeroesTakePartOrAllOfHit)
{
    RoleBase& daric = Hero(1001, {});
    const auto lost = [&daric](int damage) {
        const Hit hit = NewHit(damage, DamageType::REAL);
        // The hit also carries a buff, which shows whether Daric was really reached by it.
        hit->BuffList.push_back({1, {}, 0});
        const int hp = daric.CurHp();
        daric.ApplyDamage(hit);
        return hp - daric.CurHp();
    };
    auto& some = Hero<ProtectingHero<30>>(1007, {2, 0, 0});
    // 30 percent of 99 are 29.7. The helper takes 29 and the remaining 70 reach Daric.
    EXPECT_EQ(lost(99), 70);
    EXPECT_EQ(some.Taken, 29);
    EXPECT_TRUE(daric.IsHaveBuff(BuffType::FROZEN_SLOW));
    daric.Buffs().Clear();
    auto& all = Hero<ProtectingHero<100>>(1007, {-2, 0, 0});
    // The first helper again takes 29 and the second one the remaining 70. As nothing is left for
    // Daric, the buff of the hit does not reach him either.
    EXPECT_EQ(lost(99), 0);
    EXPECT_EQ(all.Taken, 70);
    EXPECT_FALSE(daric.IsHaveBuff(BuffType::FROZEN_SLOW));

    // A hit that misses costs neither other heroes nor shields anything.
    ShieldData shield;
    shield.number = 50;
    daric.AddShield(shield);
    some.Taken = all.Taken = 0;
    for (const StatusEffect safe : {StatusEffect::Invincible, StatusEffect::CannotBeHurt}) {
        // The hold ends with each round, so the two states are tested separately.
        const StatusHold held = daric.Hold(safe);
        daric.ApplyDamage(NewHit(99));
        EXPECT_EQ(some.Taken + all.Taken, 0);
        EXPECT_EQ(daric.Shields().GetShield(), 50);
    }
}

TEST_F(HeroArena, RelicsKillWeakEnemiesButShotsSpareElites)
{
    // Within this test the constant hides the helper function of the same name, so enemies are
    // created with Show.
    constexpr int Zombie = 1101, Elite = 3101;
    // Replaces the answer to the talent query for this test: 500 for type 40001 and 0 for others.
    // With a maximum health of 1000, an enemy with 400 is then weak enough to be killed at once,
    // one with 600 is not.
    GetRoleRelicTalentAddition.SetHandler(Events, [](int, int type) { return type == 40001 ? 500 : 0; });
    RoleBase& daric = Hero(1001, {});
    for (const auto& [monster, hp, dieByShot, dieByStrike] :
         std::vector<std::tuple<int, int, bool, bool>>{{Zombie, 600, false, false},
                                                       {Zombie, 400, true, true},
                                                       {Elite, 600, false, false},
                                                       {Elite, 400, false, true}}) {
        for (const bool isShot : {true, false}) {
            Enemy& enemy = Show(monster, {0, 0, 30}); // out of Daric's reach
            while (!enemy.IsActive()) Step();
            SetHealth(enemy, 1000);
            enemy.ConsumeHP(1000 - hp);
            const Hit hit = MakeHit(&daric);
            // One point of damage could not kill an enemy with 400 health, so a death comes from
            // the relic.
            hit->Damage = 1;
            isShot ? HitAsShot(enemy, hit, 1) : HitWithRelic(enemy, hit);
            EXPECT_EQ(enemy.IsDead(), isShot ? dieByShot : dieByStrike)
                << monster << " with " << hp << " HP, " << isShot;
            enemy.HideSelf(true);
        }
    }
}

TEST_F(HeroArena, ExcessHealingBecomesDaricsShield)
{
    RoleBase& daric = Hero(1001, {}, 25);
    Row(10014).SkillTriggerValue = 30;
    // The shield may grow to 30 percent of the maximum health, with the fraction dropped.
    const int max = int(float(daric.MaxHp()) * 0.3f);
    daric.AddHpOverflow(100);
    EXPECT_EQ(daric.Shields().GetShield(), 100);
    // Together with the 100 from before this exceeds the limit, so the shield stops at max.
    daric.AddHpOverflow(max);
    EXPECT_EQ(daric.Shields().GetShield(), max);
    ShieldData fromJessyca;
    fromJessyca.type = ShieldTypeEnum::JESSYCA;
    fromJessyca.number = 1;
    // The second shield expires during the wait below. Its end must not take away the buff that
    // belongs to Daric's own shield.
    fromJessyca.lifeDuration = 0.1f;
    daric.AddShield(fromJessyca);
    Wait(0.2f);
    EXPECT_FALSE(daric.Shields().GetShield(ShieldTypeEnum::JESSYCA));
    EXPECT_TRUE(daric.Buffs().HasBuff(GetDRBuff(Row(10014).SkillBuff.at(0)).BuffType));
    // Three times the limit is at most 90 percent of Daric's health, so the hit breaks the shield
    // without killing him. The buff must then end with the shield.
    daric.ApplyDamage(NewHit(max * 3));
    Step(3);
    EXPECT_EQ(daric.Shields().GetShield(), 0);
    EXPECT_FALSE(daric.Buffs().HasBuff(GetDRBuff(Row(10014).SkillBuff.at(0)).BuffType));
}

TEST_F(HeroArena, CollectedHeavyBoltPiercesEnemies)
{
    auto& daric = dynamic_cast<Role1001&>(Hero(1001, {}, 15));
    SuperCrossbow::Show({5, 0, 0});
    Wait(4);
    ASSERT_TRUE(daric.IsMaxSuperCrossbow());
    std::vector<Enemy*> row;
    // The zombies appear after the bolt has been collected, so it is not spent earlier. They stand
    // in one line, and a single bolt has to pass through all three.
    for (const float z : {4.f, 5.5f, 7.f}) SetHealth(*row.emplace_back(&Zombie({0, 0, z})));
    Wait(3);
    EXPECT_FALSE(daric.IsMaxSuperCrossbow());
    // The bolt hits with three times Daric's attack.
    for (const Enemy* enemy : row) EXPECT_LT(enemy->CurHp(), enemy->MaxHp() - 200);
}

TEST_F(HeroArena, FollowingShotsTurnToNearTarget)
{
    // The zombie stands to the side of the line along Z, so a shot that flies straight on misses
    // it. No hero is on the field, so only the shot can hurt it.
    Enemy& zombie = Zombie({3, 0, 12});
    SetHealth(zombie);
    zombie.EnableAgent(false);
    while (!zombie.IsActive()) Step();
    // The same shot is fired twice. With a follow distance of 0 it must miss although it has a
    // target; with 10 it must turn and hit.
    for (const float follow : {0.f, 10.f}) {
        const auto shot = std::make_shared<BulletNormalData>(100101);
        shot->Position = {0, 1, 0};
        shot->LifeTime = 3;
        shot->Speed = 0.15f;
        shot->TargetMask = Constant::Layer::MonsterLayerMask;
        shot->FollowDistance = follow;
        shot->Target = &zombie;
        shot->Damage = NewHit(50);
        const int hp = zombie.CurHp();
        The<engine::Entities>().Show<BulletEntity>(shot);
        Wait(3);
        EXPECT_EQ(zombie.CurHp() < hp, follow > 0);
    }
}

TEST_F(HeroArena, LineShotHurtsWhenItEnds)
{
    RoleBase& julia = Hero(1007, {});
    Enemy& enemy = Target({0, 0, 20}); // out of Julia's sight
    dynamic_cast<Weapon10070&>(*julia.MainWeapon()).ShowLineBullet(enemy, julia.MakeShotHit(100));
    // The first check falls into the flight and the second after its end, so damage done at the
    // moment of firing would be noticed.
    Wait(0.4f);
    EXPECT_EQ(enemy.CurHp(), enemy.MaxHp());
    Wait(0.4f);
    EXPECT_LT(enemy.CurHp(), enemy.MaxHp());
}

TEST_F(HeroArena, DoubleOfJuliaAttractsEnemies)
{
    RoleBase& julia = Hero(1007, {}, 40);
    The<game::Test::TestComponent>().RoleStopFire = true;
    Enemy &first = Zombie({0, 0, 6}), &second = Zombie({1, 0, 7});
    for (Enemy* enemy : {&first, &second}) SetHealth(*enemy);
    Casts casts(Events);
    // Both zombies must be attracted at the same moment, not one after the other.
    const auto isCharmed = [&] { return first.IsCharm && second.IsCharm; };
    for (int i = 0; i < 3000 && !isCharmed(); ++i) Step();
    ASSERT_TRUE(isCharmed());
    EXPECT_LT(first.CurHp(), first.MaxHp()); // hurt by Julia's bomb; her mirage appears where the bomb explodes
    Wait(1);
    EXPECT_FALSE(julia.IsUsingSkill());
    Wait(4);
    EXPECT_FALSE(first.IsCharm || second.IsCharm);
    const auto is10074 = [](const auto& cast) { return cast.first == 10074; };
    // Other skills are recorded as well, so only casts of 10074 are counted. Their number may
    // vary, but each one that began must have ended.
    EXPECT_EQ(std::count_if(casts.Begun.begin(), casts.Begun.end(), is10074),
              std::count_if(casts.Ended.begin(), casts.Ended.end(), is10074));
}

TEST_F(HeroArena, RevivedHeroIsInvincibleUntilBackInTeam)
{
    const RoleBase& daric = Hero(1001, {});
    // She returns 8 units from the leader, so she still has to walk back to the team after
    // landing.
    RoleBase& julia = Hero(1007, {8, 0, 0}, 1, [](RoleData& data) { data.CreateType = RoleCreateType::Revive; });
    EXPECT_FALSE(julia.IsActive());
    // The return is followed in stages: high in the air after 2.2 seconds, near the ground after
    // 3.4, and active after 4.
    Wait(2.2f);
    EXPECT_GT(julia.Object().Position().Y, 5);
    Wait(1.2f);
    EXPECT_NEAR(julia.Object().Position().Y, 0.1f, 0.05f);
    Wait(0.6f);
    // She is active before she has reached the team, and her protection must cover this walk.
    EXPECT_TRUE(julia.IsActive() && julia.IsInvincible());
    Wait(4);
    EXPECT_LT(Distance(julia.Object().Position(), daric.Object().Position()), 3);
    EXPECT_FALSE(julia.IsInvincible() || !julia.IsCanAttack() || !julia.IsCanSelected());
}

TEST_F(HeroArena, MergedHeroKeepsSkillCharge)
{
    RoleBase& old = Hero(1001, {}, 10);
    old.Skills().GetSkillDataByID(10012)->Number = 7;
    // Copies the skills and chips of the old hero, with the charge of 7 set above. Both merged
    // heroes below receive this same data.
    const auto carried = std::make_shared<RoleComposeSkillData>(
        RoleComposeSkillData{SkillManager(old.Skills()), old.Bonuses().ChipManager()});
    const auto merge = [&carried](RoleData& data) {
        data.CreateType = RoleCreateType::Compose;
        data.ComposeLevel = 2;
        data.ComposeSkillData = carried;
    };
    // The second round shows that the first merged hero, who has lived and died, did not change
    // the carried data.
    for (int i = 0; i < 2; ++i) {
        RoleBase& merged = Hero(1001, {2, 0, 0}, 10, merge);
        EXPECT_NEAR(merged.Skills().GetSkillDataByID(10012)->Number, 7, 0.1f);
        EXPECT_EQ(merged.GetRoleData().RoleAttrStrengthLevel, 2);
        EXPECT_GT(merged.GetRoleData().Attack(), old.GetRoleData().Attack());
        merged.GetRoleData().EmtyHP();
        Step(3);
    }
}

TEST_F(HeroArena, MementoRestoresHealthAndStrength)
{
    const auto info = std::make_shared<VONewRoleInfo>(1001, 1, 1, 1, 0, 1);
    // The lost health is 1000 − 600 = 400. The strength level of the memento arrives as the merge
    // level of the new data.
    const RoleData data(info, BattleRoleMemento{.RoleId = 1001, .CurHp = 600, .MaxHp = 1000, .AttrStrengthLv = 2});
    EXPECT_EQ(data.LostHp, 400);
    EXPECT_EQ(data.ComposeLevel, 2);
}

TEST_F(HeroArena, EndedCastReleasesOnlyItsOwnHolds)
{
    const Casts casts(Events);
    RoleBase& daric = Hero(1001, {}, 10);
    Enemy& zombie = Zombie({0, 0, 15});
    const StatusHold other = daric.Hold(StatusEffect::UsingSkill); // held by the test, not by the cast
    std::string given;
    {
        // The cast does not report its start, so only its end is recorded below.
        Cast cast(daric, 10012, nullptr, {.ReportsStart = false});
        cast.Hold(zombie, StatusEffect::CannotBeSelected);
        cast.AtEnd([&] { given += "first"; });
        cast.AtEnd([&] { given += "last "; });
        // The move hands over the holds and callbacks. The End call on the old variable therefore
        // releases nothing; that happens when the new variable leaves the block.
        const Cast sword = std::move(cast); // a flying projectile keeps the cast like this until it lands
        cast.End();
        EXPECT_FALSE(zombie.IsCanSelected());
        EXPECT_EQ(given, "");
    }
    EXPECT_TRUE(zombie.IsCanSelected());
    // The callbacks run in reverse order, so the one added last comes first.
    EXPECT_EQ(given, "last first");
    EXPECT_FALSE(daric.Skills().IsCanUsedSkill(10012));
    // The hold taken by the test is still there. A cast that simply cleared the state would end it
    // too.
    EXPECT_TRUE(daric.IsUsingSkill());
    Step();
    EXPECT_TRUE(casts.Begun.empty());
    EXPECT_EQ(casts.Ended.size(), 1u);
}

TEST_F(HeroArena, TeamFollowsRulesOfMode)
{
    struct Rescuers : BattleModeBase {
        void InitLogic() override
        {
            m_BattleRoleGroup.Init(
                {std::make_shared<VONewRoleInfo>(1001, 1, 1, 1, 0, 1)},
                {.CanRevive = false, .CreateType = RoleCreateType::Rescue, .HasSuccession = false});
        }
    };
    // The mode must be in place before the heroes are requested, since its group applies the rules
    // to them.
    The<BattleManager>().InitBattle(std::make_unique<Rescuers>());
    const auto& team = The<BattleManager>().BattleRoleGroup();
    for (const int id : {1001, 1007})
        Fire(BattleRoleCreateRequestEventArgs{std::make_shared<VONewRoleInfo>(id, 1, 1, 1, 0, 1), {}, 1, 2});
    Step(3);
    ASSERT_EQ(team.GetAliveRoleCount(), 2);
    RoleBase& leader = *team.GetMainRole();
    // The type comes from the settings of the mode and applies to heroes who are requested later.
    EXPECT_EQ(leader.GetRoleData().CreateType, RoleCreateType::Rescue);
    EXPECT_EQ(leader.GetRoleData().ComposeLevel, 2); // the merge level that the request contains
    EXPECT_EQ(leader.GetRoleData().RoleAttrStrengthLevel, 2);
    leader.GetRoleData().EmtyHP();
    Step(3);
    EXPECT_EQ(team.GetMainRole(), &leader); // no hero replaces the leader
    // The mode does not permit revival, so the request has no effect and only the other hero is
    // alive.
    Fire(BattleRoleReviveRequestEventArgs{1001, {}});
    Step(3);
    EXPECT_EQ(team.GetAliveRoleCount(), 1);
}

TEST_F(HeroArena, IcePausesHeroAndSkill)
{
    RoleBase& daric = Hero(1001, {}, 10);
    Enemy& zombie = Zombie({0, 0, 6});
    SetHealth(zombie);
    while (!zombie.IsActive()) Step();
    daric.Skills().ClearBigSkillCD();
    while (!daric.IsUsingSkill()) Step();
    {
        // Two states stop the hero at once, and the hero must continue after both have ended.
        const StatusHold ice = daric.Hold(StatusEffect::Frozen), stop = daric.Hold(StatusEffect::TimeStopped);
        // Without the pause the cast would be over by now; after the release, 4 seconds are enough
        // for the rest of it.
        Wait(6);
        EXPECT_TRUE(daric.IsUsingSkill());
        EXPECT_EQ(daric.AnimController().Animator()->Speed(), 0);
    }
    Wait(4);
    EXPECT_FALSE(daric.IsUsingSkill());
}

TEST_F(HeroArena, AttributesAddLevelAndWeapon)
{
    const auto whole = [](int attack, float speed, auto& row) {
        row.Attack = attack;
        row.AttackSpeed = speed;
    };
    // The attack is multiplied by the star factor and loses its fraction: 101 × 1.5 = 151.5 gives
    // 151, and 21 × 1.1 = 23.1 gives 23. The speed is only added: 0.5 + 0.1 = 0.6.
    whole(101, 0.5f, Edit(GetDRRoleLevelByRoleNew(1001, 1)));
    whole(21, 0.1f, Edit(GetDRWeaponLevelNew(10010, 1)));
    Edit(GetDRRoleStarByRoleNew(1001, 1, 0)).RoleStarFactor = 1.5f;
    Edit(GetDRWeaponStarByRoleNew(10010, 0, 0)).WeaponStarFactor = 1.1f;
    const VOAttributeInfo total = RoleFormula::GetRoleTotalAttributeInfo(VONewRoleInfo(1001, 1, 1, 1, 0, 1));
    EXPECT_EQ(total.GetValue(AttributeTypeEnum::ATTACK), 151 + 23);
    EXPECT_FLOAT_EQ(total.GetValue(AttributeTypeEnum::ATTACK_SPEED), 0.6f);
}

TEST_F(HeroArena, WeaponExistsOnlyWithHero)
{
    RoleBase& daric = Hero(1001, {});
    for (int i = 0; i < 3; ++i) {
        ASSERT_EQ(The<engine::Entities>().InGroup("Weapon").size(), 1u);
        EXPECT_EQ(The<engine::Entities>().InGroup("Weapon").front(), daric.MainWeapon());
        The<engine::Entities>().Hide(daric);
        // No step lies between, so the weapon must go in the same call as its hero.
        EXPECT_TRUE(The<engine::Entities>().InGroup("Weapon").empty());
        // The new hero reuses the hidden object, so the reference from above is valid for the next
        // round.
        Hero(1001, {});
    }
}

TEST_F(HeroArena, TreeTaskReadsHeroSkill)
{
    Row(10042).SkillRange = 2.5f;
    Row(10042).SkillValue = {"150"};
    Row(10042).OtherParams = {"4"};
    RoleBase& daisy = Hero(1004, {}, 30);
    daisy.GetAttributes().BaseAttr.Set(AttributeTypeEnum::ATTACK, 1234);
    // Without a buff only the base attack of 1234 counts.
    daisy.GetAttributes().BuffAttr.Set(AttributeTypeEnum::ATTACK, 0);
    auto& tree = daisy.Object().Need<engine::Tree>();
    // The names with a dollar sign are tree variables, into which the task writes the values that
    // it gets from the hero's skill.
    tree.Install(engine::ReadTree(R"({
        "variables": { "Number": 0, "Damage": 0, "Range": 0, "Sight": 0.0 },
        "tree": { "SetSkillGrenadeByRole": { "SkillID": 10042, "TargetNumber": "$Number", "AttackDamage": "$Damage",
                                             "BombRange": "$Range", "FindRadius": "$Sight" } } })"));
    Step(2);
    EXPECT_EQ(*tree.Get<int>("Number"), 4);
    // 150 percent of 1234 are 1851.
    EXPECT_EQ(*tree.Get<int>("Damage"), 1851);
    // The variable holds whole numbers, so the range of 2.5 becomes 2.
    EXPECT_EQ(*tree.Get<int>("Range"), 2);
    EXPECT_EQ(*tree.Get<float>("Sight"), 6);
}
