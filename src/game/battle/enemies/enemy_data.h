#pragma once
#include "game/battle/actors/targetable_object.h"
#include "game/core/enums/fighting.h"

#include <map>

namespace game {

struct DRMonsterBase;
struct DRMonsterSkill;
struct DRStageDifficulty;

// With what an enemy is shown: its row, its skills, its numbers at the stage's difficulty, and where it comes in.
class EnemyData : public TargetableObjectData {
public:
    explicit EnemyData(int typeId);
    EnemyData(int typeId, int maxHp, int hp); // before the difficulty

    const DRMonsterBase& BaseData() const { return m_BaseData; }
    const engine::PooledSorted<int, const DRMonsterSkill*>& SkillDatas() const { return m_SkillDatas; } // by id
    static const DRStageDifficulty& GetCurrentDifficulty();

    game::EnemyType EnemyType;
    const std::string& ClassName;
    bool IsCanKnockDown;
    float RunSpeed() const, AttackDistance() const, DamageDistance() const, SensingRange() const;

    // Set by who lets it in
    EnemyBronType BronType = EnemyBronType::STANDOUT;
    EnemyBeCreateType BeCreateType = EnemyBeCreateType::NATURE;
    int SplitCount = 2; // how often it may still split
    bool IsRebirth = false;
    int SoundType = 0; // its voice: 1 or 2; 0 has none
    std::string RallyPointName;
    EnemyRallyType RallyType = EnemyRallyType::WALK;
    game::ClusterType ClusterType = game::ClusterType::NONE;
    engine::Vec3 ClusterPoint; // (1, 1, 1): none
    float SeekDistance = 0;    // of its cluster
    engine::Ref<TargetableObject> Creator;
    float WaitTime = 0;
    std::string PatrolPoint;
    engine::Vec3 GnawCorpse; // zero: none

private:
    const DRMonsterBase& m_BaseData;
    engine::PooledSorted<int, const DRMonsterSkill*> m_SkillDatas;
};

}
