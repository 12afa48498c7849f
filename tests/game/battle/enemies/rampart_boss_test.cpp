#include "engine/world/world.h"
#include "game/battle/combat/damage_control.h"
#include "game/data/tables.h"
#include "tests/game/battle/battle_game.h"
#include "tests/game/data/put_rows.h"

using namespace battles;

namespace {

// Enemies with skills must attack the barricade too, instead of walking past it. When they are dead, the battle must
// be won.
TEST(RampartBoss, EnemiesWithSkillsAttackBarricade)
{
    constexpr int Rampart = 300001;
    for (const int id : {2101, 3101, 4105}) {
        SCOPED_TRACE(id);
        BattleGame game;
        auto& gun = Edit(GetDRBattleBaseMiniGun(Rampart));
        gun.NaturalRefresh = {{0, 1, 1, 0, 0, 0}};
        gun.NaturalRefreshLibElite = {{{id, 100}}};
        game.Fight(Rampart);
        const auto* barricade = The<engine::World>().First<DamageControl>();
        const float whole = barricade->Hp();
        EXPECT_TRUE(game.RunUntil([&] { return barricade->Hp() < whole; }, 60));
        game.KillAll(60);
        EXPECT_EQ(game.Result(), BattleFinishResultEnum::MISSION_SUCESS);
    }
}

}
