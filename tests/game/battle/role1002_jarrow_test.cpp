/*
 * Tests the shots, the storm and the marks of hero 1002 against enemies that are kept in place.
 * The fixture shows an enemy, waits until it is active and remembers its position; StepInPlace
 * puts such enemies back after each step, so distances and sides stay as the test chose them.
 * Shots are told apart by the skill id in their damage. Tests that run several passes hide all
 * entities and start a new battle after each one.
 */
#include "game/battle/actors/role1002_jarrow.h"

#include "game/battle/combat/buffs.h"
#include "game/battle/combat/skill_manager.h"
#include "game/battle/combat/weapon.h"
#include "game/core/test_component.h"
#include "game/data/rows/fighters.h"
#include "game/data/rows/heroes.h"
#include "game/data/tables.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/hero_field.h"
#include "tests/game/data/put_rows.h"

using namespace hero_field;

namespace {

struct Jarrow : BaseTest, HeroField {
    static constexpr int CoinToss = 10021; // skill that can kill any target at once
    // Waits until the enemy is active and only then switches its agent off, so that it stays
    // passive. Other targets are held in place during the wait, while the new one joins the list
    // at the end.
    Enemy& Target(Vec3 position, int monster = 1101)
    {
        Enemy& enemy = Show(monster, position);
        The<BattleManager>().BattleEnemyManager().ActivationEnemyAll();
        SetHealth(enemy);
        while (!enemy.IsActive()) StepInPlace();
        enemy.EnableAgent(false);
        Positions.emplace_back(&enemy, position);
        return enemy;
    }
    std::vector<std::pair<Enemy*, Vec3>> Positions; // positions to restore after shots push enemies back
    // The positions are restored after the step, so a push lasts for one step at most and does not
    // add up.
    void StepInPlace()
    {
        Step();
        for (const auto& [enemy, position] : Positions) enemy->Object().SetPosition(position);
    }
    // Returns how many shots went to the left and to the right of the hero.
    std::pair<int, int> CountShotsBySide(const RoleBase& hero, float seconds)
    {
        // A shot is seen in many steps. Sets of ids count it only once.
        std::set<int> left, right;
        for (int i = 0; i < int(seconds * 60); ++i) {
            StepInPlace();
            for (const BulletEntity* shot : Shots()) {
                const auto& data = dynamic_cast<BulletNormalData&>(shot->GetSceneEntityData());
                const Vec3 offset = data.TargetPosition - hero.Object().Position();
                // Only shots with skill id 0 count. The side depends on where the shot is aimed,
                // not on which weapon fired it, and a target straight ahead counts as right.
                if (data.Damage->SkillId == 0) (offset.X < 0 ? left : right).insert(shot->Id());
            }
        }
        return {int(left.size()), int(right.size())};
    }
};

}

TEST_F(Jarrow, EachWeaponShootsAtItsOwnSide)
{
    RoleBase& hero = Hero(1002, {});
    ASSERT_TRUE(hero.MainWeapon() && hero.SecondaryWeapon());
    // The secondary weapon is on the left, the side with the smaller X, which is also where
    // CountShotsBySide counts as left.
    EXPECT_LT(hero.SecondaryWeapon()->Object().Position().X, hero.MainWeapon()->Object().Position().X);
    // The skill could kill a target at once and leave a weapon with nothing to shoot at.
    hero.Skills().RemoveSkill(CoinToss);
    Target({0, 0, 5.5f}); // Jarrow keeps this target
    // Gives him a second to choose the only enemy before those at the sides appear. The result is
    // not needed.
    CountShotsBySide(hero, 1);
    Target({-1.8f, 0, 4});
    Target({1.8f, 0, 4});
    const auto [left, right] = CountShotsBySide(hero, 8);
    EXPECT_GT(left, 4);
    EXPECT_GT(right, 4);
    // Attack speed is a time between shots here, as the seconds are divided by it. Both weapons
    // together must keep to this rate: at 0.5 s, for example, 8 s would give about 16 shots.
    EXPECT_NEAR(float(left + right), 8 / hero.GetRoleData().AttackSpeed(), 2);
}

// He sees farther than he shoots, keeps his target and prefers special enemies. He must not wait for any of them
// while he can shoot at another enemy.
TEST_F(Jarrow, ShootsWhileOthersAreOutOfRange)
{
    constexpr int Zombie = 1101, Flower = 2107;
    // The zombie tests that he does not cling to a target out of range, the flower that he does
    // not wait for an enemy he prefers.
    for (const int monster : {Zombie, Flower}) {
        RoleBase& hero = Hero(1002, {});
        hero.Skills().RemoveSkill(CoinToss);
        // At least 0.7 m beyond his range and on the left, so that any shot at it is counted as
        // left.
        Target({-1, 0, hero.AttackRange() + 0.7f}, monster);
        CountShotsBySide(hero, 1);
        Target({1, 0, 2});
        const auto [left, right] = CountShotsBySide(hero, 5);
        EXPECT_EQ(left, 0) << monster;
        // A normal rate of fire shows that he loses no time on the enemy he cannot reach.
        EXPECT_NEAR(float(right), 5 / hero.GetRoleData().AttackSpeed(), 2) << monster;
        // The list holds plain pointers, so it is emptied before the enemies are hidden.
        Positions.clear();
        The<engine::Entities>().HideAll();
        The<BattleManager>().InitBattle(std::make_unique<BattleModeBase>());
        Step();
    }
}

TEST_F(Jarrow, StormPiercesEnemiesAndEndsCleanly)
{
    for (const bool isKilled : {false, true}) {
        RoleBase& hero = Hero(1002, {}, 10);
        // Takes the buff from the skill's own row, so the test does not depend on its number.
        const int buff = GetDRRoleSkillNew(10022, 1)->SkillBuff.at(0);
        const BuffType storm = GetDRBuff(buff).BuffType;
        Enemy &near = Target({0, 0, 4}), &behind = Target({0, 0, 6});
        hero.Skills().ClearBigSkillCD();
        // Gives him up to 2 s to start the skill, and the check below stops the test if he does
        // not.
        for (int i = 0; i < 120 && !hero.IsUsingSkill(); ++i) Step();
        ASSERT_TRUE(hero.IsUsingSkill());
        std::set<int> shots;
        // A full storm gets 320 steps, or about 5.3 s. In the other pass he is killed after 2 s.
        for (int i = 0; i < (isKilled ? 120 : 320); ++i) {
            Step();
            for (const BulletEntity* shot : Shots()) {
                if (dynamic_cast<BulletNormalData&>(shot->GetSceneEntityData()).Damage->SkillId == 10022)
                    shots.insert(shot->Id());
            }
        }
        EXPECT_LT(near.CurHp(), near.MaxHp());
        // This enemy stands right behind the first one, so shots have to pass through that one to
        // hurt it.
        EXPECT_LT(behind.CurHp(), behind.MaxHp());
        if (isKilled) {
            hero.GetRoleData().EmtyHP();
            Step(3);
        } else {
            EXPECT_EQ(shots.size(), 40u);
        }
        // Whether the storm ran out or he died, neither the skill nor its buff may remain.
        EXPECT_FALSE(hero.IsUsingSkill() || hero.IsHaveBuff(storm));
        The<engine::Entities>().HideAll();
        The<BattleManager>().InitBattle(std::make_unique<BattleModeBase>());
        Step();
    }
}

TEST_F(Jarrow, StormFollowsEnemiesWhileHeWalks)
{
    const RoleBase& hero = Hero(1002, {}, 10);
    Enemy& enemy = Target({0, 0, 4});
    hero.Skills().ClearBigSkillCD();
    // Makes him walk along X. The offset below is therefore behind him and to one side.
    Steer({1, 0});
    for (int i = 0; i < 120 && !hero.IsUsingSkill(); ++i) Step();
    Wait(1);
    const Vec3 offset{-3, 0, -3}; // the enemy is behind him now
    for (int i = 0; i < 60; ++i) {
        // Moves the enemy along with him so that the direction stays the same. Step is used here
        // because StepInPlace would put the enemy back in its first place.
        enemy.Object().SetPosition(hero.Object().Position() + offset);
        Step();
    }
    // The angle says something only if he is still walking and the storm is still running.
    ASSERT_TRUE(hero.IsUsingSkill() && hero.IsMoving());
    EXPECT_LT(engine::Angle(hero.GetRoleAngleGameObj().Forward(), offset), 10);
}

TEST_F(Jarrow, GameCanEndDuringStorm)
{
    RoleBase& hero = Hero(1002, {}, 10);
    Target({0, 0, 4});
    hero.Skills().ClearBigSkillCD();
    for (int i = 0; i < 120 && !hero.IsUsingSkill(); ++i) Step();
    ASSERT_TRUE(hero.IsUsingSkill());
    // One second is well within the storm, which is still running after 2 s in the test above.
    Wait(1);
    // The skill's routine still runs here. It ends later, when the services are destroyed.
    The<engine::Entities>().End();
}

// Marks increase the damage of all of Jarrow's shots, also of those that add no mark, and of Mr. V's shots.
TEST_F(Jarrow, MarksIncreaseDamage)
{
    constexpr int Mark = 10202, Elite = 3101;
    for (const int id : {1002, 1006}) {
        float mean[2] = {};
        for (const int marks : {0, 3}) {
            // High attack without critical hits makes the damage of a shot steady, so the two
            // means can be compared closely.
            RoleBase& hero = Hero(id, {}, id == 1002 ? 15 : 1, [](RoleData& data) {
                data.Attributes.BaseAttr.Set(AttributeTypeEnum::ATTACK, 1000);
                data.Attributes.BaseAttr.Set(AttributeTypeEnum::CRIT_RATE, 0);
            });
            // Otherwise his own shots would add marks, and the pass with 0 marks would not stay at
            // 0.
            Edit(*GetDRRoleSkillNew(10023, 1)).SkillTriggerValue = 0; // shots add no marks
            Enemy& elite = Show(Elite, {0, 0, 5});
            The<BattleManager>().BattleEnemyManager().ActivationEnemyAll();
            SetHealth(elite);
            while (!elite.IsActive()) Step();
            elite.GetAttributes().BaseAttr.Set(AttributeTypeEnum::DEFENSE, 0);
            for (int i = 0; i < marks; ++i) elite.AddBuff(&hero, Mark);
            int shots = 0, lost = 0;
            for (int i = 0, hp = elite.CurHp(); i < 60 * 4; ++i) {
                elite.Object().SetPosition({0, 0, 5});
                Step();
                // The old health is swapped for the new one and the difference is what this step
                // cost. A step with a loss counts as one shot.
                const int now = std::exchange(hp, elite.CurHp()) - elite.CurHp();
                lost += now;
                shots += now > 0;
            }
            // Stops the test before the division below if hardly any shot has hit.
            ASSERT_GT(shots, 3) << id;
            // Index 0 holds the mean without marks and index 1 the mean with three.
            mean[marks > 0] = float(lost) / float(shots);
            The<engine::Entities>().HideAll();
            The<BattleManager>().InitBattle(std::make_unique<BattleModeBase>());
            Step();
        }
        EXPECT_NEAR(mean[1] / mean[0], 1 + 3 * 0.3f, 0.05f) << id; // 30 % more damage for each of three marks
    }
}
