/*
 * Checks the beam of hero 1010, which passes through enemies in a line, and the healing that she
 * starts by herself. The second test hurts and poisons a teammate first, then follows his health
 * through two rounds of healing.
 */
#include "game/battle/actors/role1010_rosalia.h"

#include "game/battle/combat/buffs.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/hero_field.h"

using namespace hero_field;

namespace {
struct Rosalia : BaseTest, HeroField {};
}

TEST_F(Rosalia, BeamHurtsAllEnemiesInLine)
{
    Hero(1010, {});
    // The second enemy is only 0.2 off the line, the third stands 4 to the side and must stay
    // unhurt.
    const Enemy &near = Target({0, 0, 3}), &behindHim = Target({0.2f, 0, 5}), &aside = Target({4, 0, 3});
    Wait(2);
    EXPECT_LT(near.CurHp(), near.MaxHp());
    EXPECT_LT(behindHim.CurHp(), behindHim.MaxHp());
    EXPECT_EQ(aside.CurHp(), aside.MaxHp());
}

TEST_F(Rosalia, HealsPoisonedHeroesAutomatically)
{
    RoleBase& daric = Hero(1001, {-2, 0, 0});
    RoleBase& hero = Hero(1010, {}, 45);
    daric.AddBuff(nullptr, 6); // poison
    daric.GetRoleData().ConsumeHP(float(daric.MaxHp()) * 0.5f);
    ASSERT_TRUE(daric.IsHaveBuff(BuffType::POISON));
    hero.Skills().ClearBigSkillCD();
    Wait(1);
    EXPECT_FALSE(daric.IsHaveBuff(BuffType::POISON) || hero.IsUsingSkill());
    EXPECT_FALSE(hero.Skills().IsCanUsedSkill(10102));
    // Read after the first healing, so the gain below must come from a later one.
    const int hp = daric.CurHp();
    Wait(16); // longer than the interval at which Rosalia heals
    EXPECT_GT(daric.CurHp(), hp);
}
