#pragma once
#include "game/core/engine_names.h"
#include "game/core/enums/fighting.h"
#include "game/core/enums/modes.h"

#include <string>
#include <vector>

// Between enemies, triggers, enemy skills and who populates the battle.
namespace game {

class Enemy;
class EnemyData;
class SkillEnemy;
enum class BossExhibitEnum;

struct MonsterBornRelatedInfo { // one group that a trigger lets in
    std::string bornGroupName;
    EnemyBronType bornType = EnemyBronType::STANDOUT;
    std::string rallyPointName;
    EnemyRallyType rallyType = EnemyRallyType::WALK;
    // Stacked groups only
    game::ClusterType clusterType = game::ClusterType::NONE;
    Vec3 clusterPoint;
    float SeekDistance = 0;
    Vec3 GnawCorpsePoint; // zero: none
};

struct BattleEnemyTargetNumUpdateRequestEventArgs { // more to kill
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
    Ref<SkillEnemy> boss; // none for CHANGESTATE
};
struct BattleBossShowResponseEventArgs {
    BossExhibitEnum ExhibitType = {};
    game::BattleModeEnum BattleModeEnum = game::BattleModeEnum::CHAPTER;
};
struct BossStrengthen {}; // makes bosses nearly invincible; for developers
struct BattleEnemyClearByDirectionRequestEventArgs {
    Vec3 StartPoint;
    enum { Ahead, Behind, Left, Right }; // of StartPoint, which looks along z
    int ClearDirection = Ahead;
    enum { Vanish = 1, Die };
    int ClearType = 0; // how the enemies there are removed
};
struct BattleEnemyCreateRequestEventArgs {
    std::shared_ptr<game::EnemyData> EnemyData;
    bool IsAutoCreate = false; // placed by distance, not where its data says
    float After = 0;           // seconds from now; whoever asked may be gone by then
};

// Once for each life. The enemy may be hidden when this arrives, so what is counted comes along.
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
