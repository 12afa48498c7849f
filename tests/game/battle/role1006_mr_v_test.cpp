/*
 * Checks the time stop of hero 1006, the help he gives his team, his healing fairies and his
 * choice of a new target. The tests make a skill ready or switch firing on and off through a
 * shared flag, then compare the state of enemies and teammates before and after.
 */
#include "game/battle/actors/role1006_mr_v.h"

#include "game/core/test_component.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/hero_field.h"

using namespace hero_field;

namespace {
struct MrV : BaseTest, HeroField {};
}

TEST_F(MrV, StopsEnemiesAndSpeedsUpTeam)
{
    RoleBase &daric = Hero(1001, {-2, 0, 0}, 10), &hero = Hero(1006, {}, 30);
    const Enemy& enemy = Target({0, 0, 3});
    Wait(2.5f);
    EXPECT_LT(enemy.CurHp(), enemy.MaxHp());
    hero.Skills().ClearBigSkillCD();
    Wait(1);
    EXPECT_TRUE(enemy.IsBeStopTime());
    EXPECT_FALSE(hero.IsBeStopTime());
    EXPECT_GT(daric.GetRoleData().MoveSpeedMultiple(), 1.1f);
    Wait(5);
    EXPECT_FALSE(enemy.IsBeStopTime());

    // Starting from a known low value, only a real increase can bring the number above 3 within
    // half a second.
    daric.Skills().GetSkillDataByID(10012)->Number = 1;
    hero.Skills().SetNextValidDisposeSkill(10064);
    Wait(0.5f);
    EXPECT_GT(daric.Skills().GetSkillDataByID(10012)->Number, 3);
}

TEST_F(MrV, FairyHealsHeroWhoLosesHealth)
{
    const auto fairies = [] { return The<engine::Entities>().InGroup("Skill").size(); };
    RoleBase& daric = Hero(1001, {-4, 0, 0}, 10);
    Hero(1006, {}, 30);
    Wait(17);
    EXPECT_EQ(fairies(), 2u);
    // From full health Daric falls to 60 percent. Shortly afterwards he must be back at 79 percent
    // or more, and the fairy that healed him must be used up.
    daric.GetRoleData().ConsumeHP(0.4f * float(daric.MaxHp()));
    Wait(0.2f);
    EXPECT_NEAR(daric.HpRatio(), 0.9f, 0.11f);
    EXPECT_GT(daric.HpRatio(), 0.7f);
    Wait(2);
    EXPECT_LT(fairies(), 2u);
}

// Mr. V raises his hand before he shoots. If his target dies in the meantime, the spark flies at another enemy.
TEST_F(MrV, ShootsAnotherEnemyIfTargetDies)
{
    constexpr int Ice = 2; // the dead enemy stays visible inside the ice
    RoleBase& hero = Hero(1006, {});
    Enemy &first = Target({0, 0, 3}), &other = Target({2.5f, 0, 2});
    // This is a reference to the shared flag, so each assignment takes effect in the battle.
    // Firing is allowed only around the one call of Fire, which leaves a single shot to observe.
    bool& isHolding = The<game::Test::TestComponent>().RoleStopFire;
    isHolding = true;
    Wait(2); // until his earlier shots are gone
    isHolding = false;
    ASSERT_TRUE(hero.Fire(first));
    isHolding = true;
    // The ice has to come before the death, so that the enemy is already frozen when he dies.
    first.AddBuff(&hero, Ice);
    first.EnemyDie();
    const int hp = other.CurHp();
    Wait(1);
    EXPECT_LT(other.CurHp(), hp);
}
