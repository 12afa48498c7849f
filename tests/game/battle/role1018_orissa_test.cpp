/*
 * Checks how hero 1018 fights with her hammer and protects her teammates. The first tests follow
 * sweeps and whirls through the damage of enemies who are held in place, and through the
 * animation, size and collider of the hammer. The last one follows a hit that she shares with a
 * teammate, and then the hits that make her strike back.
 */
#include "game/battle/actors/role1018_orissa.h"

#include "engine/motion/animator.h"
#include "game/battle/combat/shields.h"
#include "game/battle/combat/weapon.h"
#include "game/battle/combat/weapon1018_orissa_control.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/hero_field.h"

using namespace hero_field;

namespace {
struct Orissa : BaseTest, HeroField {};
}

TEST_F(Orissa, SweepsThenWhirls)
{
    Hero(1018, {});
    Enemy &ahead = Target({0, 0, 2}), &aside = Target({2.2f, 0, 1}), &behind = Target({0, 0, -2.5f});
    const auto stepInPlace = [&] { // moves the enemies back after Orissa's sweeps have pushed them
        ahead.Object().SetPosition({0, 0, 2});
        aside.Object().SetPosition({2.2f, 0, 1});
        behind.Object().SetPosition({0, 0, -2.5f});
        Step();
    };
    for (int i = 0; i < 60 * 3; ++i) stepInPlace();
    EXPECT_LT(ahead.CurHp(), ahead.MaxHp());
    EXPECT_LT(aside.CurHp(), aside.MaxHp());
    // The sweeps reach enemies ahead and aside only. The enemy behind her stays unhurt until she
    // whirls, for which the next loop allows 12 seconds.
    EXPECT_EQ(behind.CurHp(), behind.MaxHp());
    for (int i = 0; i < 60 * 12 && behind.CurHp() == behind.MaxHp(); ++i) stepInPlace();
    EXPECT_LT(behind.CurHp(), behind.MaxHp());
}

TEST_F(Orissa, HammerGrowsDuringAttack)
{
    const RoleBase& hero = Hero(1018, {});
    Enemy& zombie = Target({0, 0, 2});
    const auto& hammer = hero.SecondaryWeapon()->Object().Need<engine::Animator>();
    // The length of the X axis of the first skin matrix is the scale of the hammer in that
    // direction, so 1 is its normal size.
    const auto size = [&hammer] { return engine::Length(hammer.SkinMatrices().front().X); };
    std::set<std::string> states;
    // The extremes start at 0 and at the normal speed of 1, so the slowest value can only fall.
    float largest = 0, slowest = 1;
    for (int i = 0; i < 60 * 15; ++i) {
        zombie.Object().SetPosition({0, 0, 2});
        Step();
        states.insert(hammer.State().Text());
        largest = std::max(largest, size());
        slowest = std::min(slowest, hammer.Speed());
    }
    // The sets must be equal, so an unexpected animation fails the test just as a missing one
    // does.
    EXPECT_EQ(states, (std::set<std::string>{"Attack", "Idle", "SpecilAttack"}));
    EXPECT_GT(largest, 1.6f);
    EXPECT_FLOAT_EQ(slowest, 0.2f);
    // Her target may die in the middle of a blow, and the hammer must still return to its normal
    // state, size and speed.
    zombie.EnemyDie();
    Wait(3);
    EXPECT_EQ(hammer.State().Text(), "Idle");
    EXPECT_NEAR(size(), 1, 0.01f);
    EXPECT_EQ(hammer.Speed(), 1);
}

TEST_F(Orissa, HammerOnlyCollidesDuringItsOwnAttack)
{
    engine::SceneObject& hammer = Hero(1018, {}).SecondaryWeapon()->Object();
    const auto& collider = hammer.Need<engine::Collider>();
    EXPECT_FALSE(collider.IsEnabled());
    // There is no enemy in this test and the attack is started directly, so it alone can switch
    // the collider on.
    Events.Run([&hammer] { return hammer.Need<Weapon1018Control>().Attack(); });
    Wait(0.2f);
    EXPECT_TRUE(collider.IsEnabled());
    Wait(1.5f);
    EXPECT_FALSE(collider.IsEnabled());
}

TEST_F(Orissa, TakesDamageForOthersAndStrikesBack)
{
    const RoleBase& daric = Hero(1001, {-3, 0, 0});
    RoleBase& hero = Hero(1018, {}, 30);
    Enemy& zombie = Target({0, 0, 6});
    SetHealth(hero);
    // Both values are read before the hit, because its damage is split between the two heroes.
    int hp = daric.CurHp(), hers = hero.CurHp();
    const_cast<RoleBase&>(daric).ApplyDamage(NewHit(100, DamageType::REAL));
    const int taken = hers - hero.CurHp();
    EXPECT_GT(taken, 20);
    // Nothing is lost or added in the split: if Orissa takes 30 of the 100 points, Daric must lose
    // 70.
    EXPECT_EQ(hp - daric.CurHp(), 100 - taken);

    // Twelve hits of one point cost her little health, yet they must be enough to start the skill
    // within two steps.
    for (int i = 0; i < 12; ++i) hero.ApplyDamage(NewHit(1, DamageType::REAL));
    Step(2);
    EXPECT_TRUE(hero.IsUsingSkill());
    hp = zombie.CurHp();
    Wait(4.5f);
    EXPECT_LT(zombie.CurHp(), hp - taken);
    EXPECT_FALSE(hero.IsUsingSkill());

    for (int i = 0; i < 12; ++i) hero.ApplyDamage(NewHit(1, DamageType::REAL));
    Wait(2);
    // Two seconds after the second series of hits the strike must not have begun yet.
    EXPECT_EQ(hero.AnimController().Animator()->State().Text(), "Skill3"); // she still holds up her shield
}
