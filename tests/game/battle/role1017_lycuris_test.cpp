#include "game/battle/actors/role1017_lycuris.h"

#include "tests/engine/base/base_test.h"
#include "tests/game/battle/hero_field.h"

using namespace hero_field;

namespace {
struct Lycuris : BaseTest, HeroField {
    static size_t Toys() { return The<engine::Entities>().InGroup("Bullet").size(); }
};
}

TEST_F(Lycuris, LeavesOneToyAtEachPlace)
{
    auto& hero = dynamic_cast<Role1017&>(Hero(1017, {}));
    Enemy& enemy = Target({0, 0, 6});
    Wait(6);
    EXPECT_EQ(Toys(), 1u); // Lycuris does not move: his position already has a toy
    hero.Bombs.push_back({0, hero.GetPutBoomPositions()[0].Position});
    const auto next = hero.SetBoomPutDowmPositionAndAngele();
    ASSERT_TRUE(next);
    EXPECT_EQ(next->Angle, 0); // angle of the second position, because the first one already has a toy
    const int hp = enemy.CurHp();
    EXPECT_EQ(hp, enemy.MaxHp());
    enemy.Object().SetPosition({0, 0, 1});
    Wait(0.6f);
    EXPECT_LT(enemy.CurHp(), hp);
}

TEST_F(Lycuris, SoldiersAndCakeSlicesHurtEnemies)
{
    RoleBase& hero = Hero(1017, {}, 30);
    Enemy& enemy = Target({0, 0, 7});
    const int attack = hero.GetRoleData().Attack();
    hero.Skills().ClearBigSkillCD();
    Step(2);
    EXPECT_TRUE(hero.IsUsingSkill());
    Wait(6);
    EXPECT_FALSE(hero.IsUsingSkill());
    const int hp = enemy.CurHp();
    EXPECT_LT(hp, enemy.MaxHp() - 3 * attack);

    hero.Skills().SetNextValidDisposeSkill(10174);
    Wait(3);
    for (int i = 0; i < 20; ++i) { // moves the enemy through the cake slices, which lie all around Lycuris
        enemy.Object().SetPosition({0, 0, 1.f + float(i) * 0.5f});
        Wait(0.2f);
    }
    EXPECT_LT(enemy.CurHp(), hp - attack);
}
