/*
 * Checks the missiles of hero 1011, the targets of his salvo, and the meals that heal him when his
 * health drops. Damage is compared with multiples of his attack value, so the tests do not depend
 * on exact numbers.
 */
#include "game/battle/actors/role1011_talon.h"

#include "game/core/test_component.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/hero_field.h"

using namespace hero_field;

namespace {
struct Talon : BaseTest, HeroField {};
}

TEST_F(Talon, MissilesHurtNeighbours)
{
    RoleBase& hero = Hero(1011, {}, 30);
    const Enemy &enemy = Target({0, 0, 6}), &besideHim = Target({1, 0, 6.3f});
    Wait(3);
    EXPECT_LT(enemy.CurHp(), enemy.MaxHp());
    EXPECT_LT(besideHim.CurHp(), besideHim.MaxHp());
    const int hp = enemy.CurHp();
    hero.Skills().ClearBigSkillCD();
    Wait(1);
    EXPECT_TRUE(hero.IsUsingSkill());
    Wait(4);
    EXPECT_FALSE(hero.IsUsingSkill());
    EXPECT_LT(enemy.CurHp(), hp - 6 * hero.GetRoleData().Attack());
}

TEST_F(Talon, SalvoSparesFrozenDeadEnemies)
{
    constexpr int Ice = 2;
    RoleBase& hero = Hero(1011, {}, 30);
    const Enemy& alive = Target({-5, 0, 4});
    for (const float x : {-1.f, 0.f, 1.f}) {
        Enemy& dead = Target({x, 0, 6});
        dead.AddBuff(&hero, Ice, 20);
        dead.EnemyDie();
    }
    // Without ordinary fire, the damage below must come from the salvo.
    The<game::Test::TestComponent>().RoleStopFire = true;
    Wait(2); // until earlier missiles are gone
    const int hp = alive.CurHp();
    hero.Skills().ClearBigSkillCD();
    Wait(5);
    // Missiles wasted on the three dead enemies would leave this one with too small a loss.
    EXPECT_LT(alive.CurHp(), hp - 6 * hero.GetRoleData().Attack());
}

TEST_F(Talon, EatsSandwichAtEachHealthStep)
{
    RoleBase& hero = Hero(1011, {}, 15);
    // Health is first lowered to one point above the share, then a real hit takes the last point,
    // so the drop ends in ApplyDamage. With 1000 HP and a share of 0.7, 299 are consumed, 701
    // remain and the hit leaves 700. The returned ratio already includes any healing.
    const auto fallTo = [&hero](float share) {
        hero.GetRoleData().ConsumeHP(float(hero.CurHp()) - share * float(hero.MaxHp()) - 1);
        hero.ApplyDamage(NewHit(1, DamageType::REAL));
        return hero.HpRatio();
    };
    EXPECT_NEAR(fallTo(0.7f), 0.7f, 0.01f);
    // The fall to 50 percent brings back 15 percent of his full health.
    EXPECT_NEAR(fallTo(0.5f), 0.65f, 0.01f);
    EXPECT_NEAR(fallTo(0.5f), 0.5f, 0.01f); // the health is still too high for Talon's second sandwich
    EXPECT_NEAR(fallTo(0.3f), 0.45f, 0.01f);
    EXPECT_NEAR(fallTo(0.1f), 0.1f, 0.01f); // no healing: Talon eats a third sandwich only from skill level 3 on
}
