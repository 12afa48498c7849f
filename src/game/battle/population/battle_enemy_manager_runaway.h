#pragma once
#include "game/battle/population/battle_enemy_manager.h"

namespace game {

struct DRBattleBaseRunaway;
struct MonsterBornRelatedInfo;

// On the road out of the town only triggers of the scene spawn enemies: groups that attack, as in other modes, and
// clusters that stand and wait. Clusters do not raise the number of enemies to kill, so that number can fall below 0.
class BattleEnemyManagerRunaway : public BattleEnemyManagerBase {
public:
    BattleEnemyManagerRunaway(BattleModeBase& battle, const DRBattleBaseRunaway& row);

    void Init(EnemyPlan plan = {}) override;
    static EnemyPlan PlanOf(const DRBattleBaseRunaway& row); // returns the plan for the attacking groups
    std::set<int> Monsters() const;                          // every monster that can spawn

private:
    void CreateTriggerStackEnemyAll(const std::string& triggerPointName,
                                    const std::vector<MonsterBornRelatedInfo>& bornInfoList);
    Routine CreateTriggerStackEnemy(int count, const IntLists& library, MonsterBornRelatedInfo born);
    Vec3 GetStackBornPos(const std::string& bornGroupName, int index) const;

    const DRBattleBaseRunaway& m_Row;
};

}
