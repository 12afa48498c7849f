#pragma once
#include "game/core/engine_names.h"
#include "game/core/enums/fighting.h"
#include "game/core/enums/modes.h"

#include <string>
#include <vector>

// Events between enemies, triggers, enemy skills and the code that creates enemies.
namespace game {

class Enemy;
class EnemyData;
class SkillEnemy;
enum class BossExhibitEnum;

struct MonsterBornRelatedInfo { // a group of enemies that a trigger creates
    std::string bornGroupName;
    EnemyBronType bornType = EnemyBronType::STANDOUT;
    std::string rallyPointName;
    EnemyRallyType rallyType = EnemyRallyType::WALK;
    // Only BattleEnemyTriggerStackCreateRequestEventArgs uses clusterType and the members after it.
    game::ClusterType clusterType = game::ClusterType::NONE;
    Vec3 clusterPoint;
    float SeekDistance = 0;
    Vec3 GnawCorpsePoint; // position of a corpse that the enemies eat; zero: no corpse
};

struct BattleEnemyTargetNumUpdateRequestEventArgs { // raises the number of enemies to kill
    int ChangeNumber = 0;
};
struct BattleEnemyTriggerCreateRequestEventArgs {
    std::string TriggerPoint;
    std::vector<MonsterBornRelatedInfo> BornInfoList;
};
struct BattleEnemyTriggerStackCreateRequestEventArgs {
    std::string TriggerPoint;
    std::vector<MonsterBornRelatedInfo> BornInfoList;
};
struct BattleBossShowRequestEventArgs {
    BossExhibitEnum ExhibitType = {};
    Ref<SkillEnemy> boss; // null if ExhibitType is CHANGESTATE
};
struct BattleBossShowResponseEventArgs {
    BossExhibitEnum ExhibitType = {};
    game::BattleModeEnum BattleModeEnum = game::BattleModeEnum::CHAPTER;
};
struct BossStrengthen {}; // makes bosses nearly invincible; for developers
struct BattleEnemyClearByDirectionRequestEventArgs {
    Vec3 StartPoint;
    enum { Ahead, Behind, Left, Right }; // sides of StartPoint, as seen when facing +z
    int ClearDirection = Ahead;
    enum { Vanish = 1, Die };
    int ClearType = 0; // how enemies on the side ClearDirection are removed: Vanish or Die
};
struct BattleEnemyCreateRequestEventArgs {
    std::shared_ptr<game::EnemyData> EnemyData;
    bool IsAutoCreate = false; // true: the battle chooses the position
    float Delay = 0;           // seconds until the enemy is created; the sender may be destroyed earlier
};

// Sent once for each death. The enemy may be hidden when handlers run, so the event has copies of its data.
struct BattleEnemyDeadResponseEventArgs {
    Ref<game::Enemy> Enemy;
    int Type = 0; // see DeathType
    int EntityId = 0, MonsterId = 0;
    game::EnemyType EnemyType = {};
    EnemyBeCreateType BeCreateType = EnemyBeCreateType::NATURE;
    Vec3 Position;
};
struct StatisticsEnemyEvent {
    OrderedMap<EnemyType, int> KillEnemyDic;
};

}
