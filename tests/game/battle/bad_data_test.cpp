/*
 * Spoils a table row or a model, lets heroes and enemies fight, and checks that damage is still
 * dealt. Each test then claims its expected messages from the shared list Errors through
 * ExpectOne().
 */
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/weapon.h"
#include "game/data/rows/fighters.h"
#include "game/data/rows/heroes.h"
#include "game/data/tables.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/hero_field.h"
#include "tests/game/data/put_rows.h"

using namespace hero_field;

namespace {

// Each wrong row is reported once, and the fight continues without it.
struct BadDataTest : BaseTest, HeroField {
    // Erases the matching lines and demands exactly one, so both a missing and a repeated message
    // fail.
    void ExpectOne(const std::string& text)
    {
        EXPECT_EQ(std::erase_if(Errors, [&](const auto& line) { return line.find(text) != line.npos; }), 1u) << text;
    }
};

TEST_F(BadDataTest, ShotWithoutItsBuffStillHurts)
{
    // Two separate faults: 99999 has no row at all, while buff 6 exists but has lost its values.
    Edit(*GetDRRoleSkillNew(10073, 1)).SkillBuff = {99999, 6};
    Edit(GetDRBuff(6)).BuffFigureList.clear();
    Hero(1007, {}, 60);
    Enemy& zombie = Target({0, 0, 5});
    Wait(3);
    EXPECT_LT(zombie.CurHp(), zombie.MaxHp());
    ExpectOne("Buff表.xlsx中找不到id=99999的数据！");
    ExpectOne("Buff 6: BuffFigureList has no value 0");
}

TEST_F(BadDataTest, HeroWithoutHandHasNoWeapon)
{
    RoleBase& julia = Hero(1007, {1, 0, 0});
    // The renamed hand must outlast Hide(): the test counts on the next hero 1007 getting this
    // same object back.
    julia.Object().Find("WeaponR")->SetName("Hook");
    The<engine::Entities>().Hide(julia);
    Step(2);
    RoleBase& daric = Hero(1001, {});
    RoleBase& again = Hero(1007, {1, 0, 0});
    EXPECT_FALSE(again.MainWeapon());
    Enemy& zombie = Target({0, 0, 5});
    Wait(2);
    EXPECT_TRUE(daric.MainWeapon());
    EXPECT_LT(zombie.CurHp(), zombie.MaxHp());
    ExpectOne("武器挂点WeaponR为空！请检查！");
}

TEST_F(BadDataTest, EliteWithoutSkillRangeStillAttacks)
{
    Edit(GetDRMonsterSkill(31011)).SkillRange.clear();
    RoleBase& daric = Hero(1001, {});
    Show(3101, {0, 0, 3});
    Wait(12);
    EXPECT_LT(daric.CurHp(), daric.MaxHp());
    ExpectOne("MonsterSkill 31011: SkillRange needs two values");
}

}
