#include "game/battle/enemies/actor_body.h"
#include "game/battle/shown_events.h"
#include "tests/game/battle/enemies/enemy_arena.h"

using namespace enemy_arena;
using engine::Ref;
using engine::Vec3;

namespace {

using EnemiesTest = EnemyArena;

TEST_F(EnemiesTest, AZombieRisesRunsAndStrikes)
{
    Straw& hero = Hero({0, 0, 0});
    Enemy& zombie = Show(1101, {0, 0, 12});
    Step(2);
    EXPECT_EQ(zombie.Body().Current(), "ZB001_Show_3");
    EXPECT_FALSE(zombie.IsActive());
    zombie.ApplyDamage(Blow(1000)); // asleep, so nothing happens
    Wait(1.2f);
    EXPECT_TRUE(zombie.IsActive());
    EXPECT_TRUE(zombie.Body().Current().starts_with("ZB001_Run_")) << zombie.Body().Current();
    Wait(1);
    EXPECT_NEAR(Length(zombie.Agent().Velocity()), 3, 0.3f);
    Wait(3);
    EXPECT_TRUE(zombie.Body().Current().starts_with("ZB001_Atk_")) << zombie.Body().Current();
    hero.Hits.clear();
    Wait(16);
    EXPECT_NEAR(float(hero.Hits.size()), 10, 1); // one each 1.6 s
    for (const int damage : hero.Hits) EXPECT_EQ(damage, 60);
    hero.Object().SetPosition({10, 0, 0}); // away: it follows
    Wait(2);
    EXPECT_LT(Distance(zombie.Object().Position(), hero.Object().Position()), 9);
}

}
