/*
 * Puts hero 1019 into a small field with targets or hurt teammates, steps the battle and compares
 * HP and shields before and after. The tests steer which skill comes next by clearing a cooldown
 * or naming skill 10195, then wait long enough for its effect to show.
 */
#include "game/battle/actors/role1019_jessyca.h"

#include "game/battle/combat/shields.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/hero_field.h"

using namespace hero_field;

namespace {
struct Jessyca : BaseTest, HeroField {};
}

TEST_F(Jessyca, BeamJumpsToOtherEnemies)
{
    Hero(1019, {});
    const Enemy &enemy = Target({0, 0, 4}), &other = Target({2, 0, 6}), &behind = Target({0, 0, -6});
    Wait(1.5f);
    EXPECT_LT(enemy.CurHp(), enemy.MaxHp());
    for (int i = 0; i < 60 * 20 && other.CurHp() == other.MaxHp(); ++i) Step();
    EXPECT_LT(other.CurHp(), other.MaxHp());
    EXPECT_EQ(behind.CurHp(), behind.MaxHp());
}

TEST_F(Jessyca, HealsWeakestHeroesAndShieldsTeam)
{
    RoleBase &daric = Hero(1001, {-2, 0, 0}), &julia = Hero(1007, {2, 0, 0}), &hero = Hero(1019, {}, 40);
    Target({0, 0, 7});
    // Daric drops to 0.4 of his maximum and Julia to 0.5, so passing 0.6 and 0.7 below takes a
    // heal of more than 0.2 each.
    daric.GetRoleData().ConsumeHP(0.6f * float(daric.MaxHp()));
    julia.GetRoleData().ConsumeHP(0.5f * float(julia.MaxHp()));
    hero.GetRoleData().ConsumeHP(0.1f * float(hero.MaxHp()));
    hero.Skills().ClearBigSkillCD();
    Wait(2);
    EXPECT_GT(daric.HpRatio(), 0.6f);
    EXPECT_GT(julia.HpRatio(), 0.7f);
    EXPECT_NEAR(hero.HpRatio(), 0.9f, 0.01f);

    hero.Skills().SetNextValidDisposeSkill(10195);
    Wait(1.5f);
    const ShieldData* shield = daric.Shields().GetShield(ShieldTypeEnum::JESSYCA);
    ASSERT_TRUE(shield);
    const int hp = daric.CurHp();
    // The hit exceeds the shield by 200, so without a heal HP would end at hp - 200; anything
    // higher came from healing.
    daric.ApplyDamage(NewHit(shield->number + 200)); // breaks the shield
    Step(2);
    EXPECT_FALSE(daric.Shields().GetShield(ShieldTypeEnum::JESSYCA));
    EXPECT_GT(daric.CurHp(), hp - 200);
}

TEST_F(Jessyca, HealsOnlyWhenAHeroIsHurt)
{
    RoleBase &daric = Hero(1001, {-2, 0, 0}), &hero = Hero(1019, {}, 40);
    Target({0, 0, 7});
    hero.Skills().ClearBigSkillCD();
    hero.Skills().SetNextValidDisposeSkill(10195);
    Wait(2);
    EXPECT_TRUE(daric.Shields().GetShield(ShieldTypeEnum::JESSYCA)); // her other skills do not wait
    EXPECT_TRUE(hero.Skills().IsCanUsedSkill(10192));
    daric.GetRoleData().ConsumeHP(0.1f * float(daric.MaxHp()));
    Wait(2);
    EXPECT_EQ(daric.CurHp(), daric.MaxHp());
    EXPECT_FALSE(hero.Skills().IsCanUsedSkill(10192));
}
