#pragma once
#include "game/battle/actors/targetable_object.h"
#include "game/core/enums/fighting.h"

#include <map>

namespace game {

struct DRMonsterBase;
struct DRMonsterSkill;
struct DRStageDifficulty;

// Everything needed to show an enemy: its table row, skills, attributes at the stage's difficulty, and how it enters.
class EnemyData : public TargetableObjectData {
public:
    explicit EnemyData(int typeId);
    EnemyData(int typeId, int maxHp, int hp); // HP are not yet multiplied by the stage's difficulty

    const DRMonsterBase& BaseData() const { return m_BaseData; }
    const engine::PooledSortedMap<int, const DRMonsterSkill*>& SkillDatas() const { return m_SkillDatas; } // key: id
    static const DRStageDifficulty& GetCurrentDifficulty();

    game::EnemyType EnemyType;
    const std::string& ClassName;
    bool IsCanKnockDown;
    float RunSpeed() const;
    float AttackDistance() const;
    float DamageDistance() const;
    float SensingRange() const;

    // The code that creates the enemy sets the members from BronType to GnawCorpse.
    EnemyBronType BronType = EnemyBronType::STANDOUT;
    EnemyBeCreateType BeCreateType = EnemyBeCreateType::NATURE;
    int SplitCount = 2; // number of times that the enemy can still split
    bool IsRebirth = false;
    int SoundType = 0; // voice of the enemy: 1 or 2; 0: silent
    std::string RallyPointName;
    EnemyRallyType RallyType = EnemyRallyType::WALK;
    game::ClusterType ClusterType = game::ClusterType::NONE;
    engine::Vec3 ClusterPoint; // centre of the enemy's cluster; (1, 1, 1): not set
    float SeekDistance = 0;    // metres at which a hero activates the cluster; 0: ClusterDis of the behaviour tree
    engine::Ref<TargetableObject> Creator;
    float WaitTime = 0;
    std::string PatrolPoint;
    engine::Vec3 GnawCorpse; // position of a corpse that the enemy eats; zero: no corpse

private:
    const DRMonsterBase& m_BaseData;
    engine::PooledSortedMap<int, const DRMonsterSkill*> m_SkillDatas;
};

}
