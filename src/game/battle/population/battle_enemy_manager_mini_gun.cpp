#include "game/battle/population/battle_enemy_manager_mini_gun.h"

#include "engine/base/random.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/battle/enemies/enemy_data.h"

namespace game {

Vec3 BattleEnemyManagerMiniGun::GetAutoCreatePoint(const EnemyData& enemyData)
{
    enum { Head, Left, Right };
    auto& random = The<engine::Random>();
    int side = Head; // elites and bosses always come from ahead: at the sides they would be half outside the screen
    if (!IsEliteOrBoss(enemyData.EnemyType)) {
        const int drawn = random.Int(0, 101);
        side = drawn < 16 ? Right : drawn <= 30 ? Left : Head;
    }
    const std::string& group = m_Battle.CommonInfo().bornInfoList.at(size_t(side)).bornGroupName;
    const std::vector<Vec3>* points = m_SpawnPoints.Group(group);
    if (!points) engine::Fail("born group {0} not found", group);
    return random.OneOf(*points);
}

}
