/*
 * Shows the item entities among a ring of zombies and counts the deaths that follow. Crowd()
 * places the zombies and keeps them from walking, so distances stay as the test chose them.
 */
#include "game/battle/combat/battle_items.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/hero_field.h"

using namespace hero_field;

namespace {

struct BattleItems : BaseTest, HeroField {
    std::vector<Enemy*> Crowd(int count, float radius)
    {
        std::vector<Enemy*> crowd;
        for (int i = 0; i < count; ++i) {
            // Spreads the zombies evenly on a circle around the origin: three of them stand at 0,
            // 120 and 240 degrees, with radius 8.5 about 14.7 apart.
            Enemy& enemy = Zombie(engine::Euler(0, 360.f / float(count) * float(i), 0) * Vec3{0, 0, radius});
            enemy.EnableAgent(false);
            crowd.push_back(&enemy);
        }
        Wait(2); // until the zombies have risen
        return crowd;
    }
};

TEST_F(BattleItems, FrostKillsOrdinaryEnemiesButNoElites)
{
    Hero(1001, {});
    Enemy& ram = Show(3101, {0, 0, 14});
    Crowd(15, 12);
    The<BattleManager>().BattleEnemyManager().ActivationEnemyAll();
    Wait(1);
    const int hp = ram.CurHp();
    The<engine::Entities>().Show<SupperFrozenEntity>(std::make_shared<SupperFrozenData>());
    Step(5);
    EXPECT_GT(ram.CurHp(), hp - 1000);
    Wait(6);
    // Exactly the 15 zombies of the crowd, so the elite is not among the dead.
    EXPECT_EQ(Deaths.size(), 15u);
}

TEST_F(BattleItems, ThreeLargeBombsHitThreeTargets)
{
    Hero(1001, {});
    const auto crowd = Crowd(3, 8.5f); // farther from each other than a bomb reaches
    The<engine::Entities>().Show<UseItem::SupperBoomEntity>(std::make_shared<UseItem::SupperBoomData>());
    Wait(2);
    EXPECT_EQ(std::count_if(crowd.begin(), crowd.end(), [](const Enemy* enemy) { return enemy->IsDead(); }), 2);
    Wait(2);
    EXPECT_EQ(Deaths.size(), 3u);
}

}
