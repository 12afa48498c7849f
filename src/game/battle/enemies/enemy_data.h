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
    EnemyData(int typeId, int maxHp, int hp); // HP before multiplication by the difficulty

    const DRMonsterBase& BaseData() const { return m_BaseData; }
    const engine::PooledSorted<int, const DRMonsterSkill*>& SkillDatas() const { return m_SkillDatas; } // by skill id
    static const DRStageDifficulty& GetCurrentDifficulty();

    game::EnemyType EnemyType;
    const std::string& ClassName;
    bool IsCanKnockDown;
    float RunSpeed() const, AttackDistance() const, DamageDistance() const, SensingRange() const;

    // Set by the code that creates the enemy
    EnemyBronType BronType = EnemyBronType::STANDOUT;
    EnemyBeCreateType BeCreateType = EnemyBeCreateType::NATURE;
    int SplitCount = 2; // number of times that it can still split
    bool IsRebirth = false;
    int SoundType = 0; // its voice: 1 or 2; 0: silent
    std::string RallyPointName;
    EnemyRallyType RallyType = EnemyRallyType::WALK;
    game::ClusterType ClusterType = game::ClusterType::NONE;
    engine::Vec3 ClusterPoint; // centre of its cluster; (1, 1, 1): not set
    float SeekDistance = 0;    // distance in metres at which a hero activates its cluster; 0: default
    engine::Ref<TargetableObject> Creator;
    float WaitTime = 0;
    std::string PatrolPoint;
    engine::Vec3 GnawCorpse; // position of a corpse that it eats; zero: no corpse

private:
    const DRMonsterBase& m_BaseData;
    engine::PooledSorted<int, const DRMonsterSkill*> m_SkillDatas;
};

}
