#pragma once
#include "game/battle/population/battle_enemy_manager.h"

namespace game {

struct DRBattleBaseRunaway;
struct MonsterBornRelatedInfo;

// Along a road nobody comes by the clock: triggers of the scene call streams, as everywhere, and clusters that stand
// and wait. Clusters never raised the count of those who are left, so it may fall below 0.
class BattleEnemyManagerRunaway : public BattleEnemyManagerBase {
public:
    BattleEnemyManagerRunaway(BattleModeBase& battle, const DRBattleBaseRunaway& row);

    void Init(EnemyPlan plan = {}) override;
    static EnemyPlan PlanOf(const DRBattleBaseRunaway& row); // its streams
    std::set<int> Monsters() const;                          // all who can come

private:
    void CreateTriggerStackEnemyAll(const std::string& triggerPointName,
                                    const std::vector<MonsterBornRelatedInfo>& bornInfoList);
    Routine CreateTriggerStackEnemy(int count, const IntLists& library, MonsterBornRelatedInfo born);
    Vec3 GetStackBornPos(const std::string& bornGroupName, int index) const;

    const DRBattleBaseRunaway& m_Row;
};

}
