/*
 * Turns a monster's table row into the data of one enemy, with attributes scaled by the current
 * difficulty and a map of its usable skills. The constructors pass through Scaled, which asks
 * GetCurrentDifficulty, and then fill the map through FindSkill. Battle mode and stage must
 * therefore be chosen before an enemy is constructed; later changes do not rescale it.
 */
#include "game/battle/enemies/enemy_data.h"

#include "engine/app/tables.h"
#include "game/battle/queries.h"
#include "game/core/chosen_battle.h"
#include "game/core/engine_names.h"
#include "game/core/test_component.h"
#include "game/data/rows/battles.h"
#include "game/data/rows/fighters.h"
#include "game/data/tables.h"
#include "game/save/views/attribute_view.h"

namespace game {

using enum AttributeTypeEnum;

const DRStageDifficulty& EnemyData::GetCurrentDifficulty()
{
    // In ROADOFTRIAL the difficulty comes from the trial, not from the chosen stage.
    if (CurrentBattleMode() == BattleModeEnum::ROADOFTRIAL) return GetDRStageDifficulty(TrialDifficultyId());
    return GetDRStageDifficulty(The<ChosenBattle>().CurrentBattleStageId());
}

namespace {
// The stage values are factors despite their names. With HpAdd 1.5, a maxHp of 200 and hp of 50
// become 300 and 75. MOVE_SPEED stays unscaled because the constructor stores its factor
// separately.
VOAttributeInfo Scaled(const DRMonsterBase& row, float maxHp, float hp)
{
    const DRStageDifficulty& stage = EnemyData::GetCurrentDifficulty();
    return {{ATTACK, stage.AttackAdd * float(row.Attack)},
            {ATTACK_SPEED, row.AttackSpeed * stage.AttackSpeedAdd},
            {MOVE_SPEED, row.MoveSpeed},
            {DEFENSE, stage.DefenseAdd * float(row.Defense)},
            {SHIELD, stage.ShieldAdd * float(row.Shield)},
            {CRIT_RATE, stage.CritRateAdd * float(row.CritRate)},
            {CRIT_BOOST, stage.CritBoostAdd * float(row.CritBoost)},
            {CRIT_RESIST, stage.CritResistAdd * float(row.CritResist)},
            {MAX_HP, std::max(stage.HpAdd * maxHp, 1.f)}, // an enemy without health could not be killed
            {HP, std::max(stage.HpAdd * hp, 1.f)}};
}

// Returns null and logs an error once if the row is missing or incomplete. The enemy then lacks this skill.
const DRMonsterSkill* FindSkill(int id)
{
    const DRMonsterSkill* row = engine::Rows<DRMonsterSkill>().Find(id);
    if (!row) {
        LogOnce(engine::Level::Error, DRMonsterSkill::Missing, id);
        return nullptr;
    }
    if (row->ReleaseDis.size() > 1 && row->SkillRange.size() > 1) return row;
    // If both columns are too short, only SkillRange is named.
    LogOnce(engine::Level::Error, "MonsterSkill {0}: {1} needs two values, skill ignored", id,
            row->SkillRange.size() > 1 ? "ReleaseDis" : "SkillRange");
    return nullptr;
}
}

EnemyData::EnemyData(int typeId) : EnemyData(typeId, GetDRMonsterBase(typeId).Hp, GetDRMonsterBase(typeId).Hp) {}

// Initializers look the row up again because m_BaseData is declared last and is not yet bound when
// they run. ClassName and m_BaseData are references, so the row must outlive this object.
EnemyData::EnemyData(int typeId, int maxHp, int hp)
    : TargetableObjectData(Scaled(GetDRMonsterBase(typeId), float(maxHp), float(hp)), typeId),
      EnemyType(GetDRMonsterBase(typeId).MonsterType), ClassName(GetDRMonsterBase(typeId).ClassName),
      IsCanKnockDown(GetDRMonsterBase(typeId).IsCanKnockDown), m_BaseData(GetDRMonsterBase(typeId))
{
    AssetName = m_BaseData.AssetName;
    Name = m_BaseData.AssetName;
    ShapeFactor = m_BaseData.ShapeFactor;
    Attributes.StrengthAttr.Set(MOVE_SPEED_MULTIPLE, GetCurrentDifficulty().MoveSpeedAdd);

    const auto& test = The<Test::TestComponent>();
    const bool isTest = IsOn(&Test::TestComponent::IsTestBossSkill) && !test.BossSkillIds.empty();
    // The test list replaces the row's skills for every enemy type, not only bosses. Ids of 0 or
    // less are skipped silently, and a repeated id keeps one entry.
    for (const int id : isTest ? test.BossSkillIds : m_BaseData.Skill) {
        if (const DRMonsterSkill* row = id > 0 ? FindSkill(id) : nullptr) m_SkillDatas[id] = row;
    }
}

// These getters return raw row values without the stage's factors.
float EnemyData::RunSpeed() const { return m_BaseData.MoveSpeed1; }
float EnemyData::AttackDistance() const { return m_BaseData.AttackDistance; }
float EnemyData::DamageDistance() const { return m_BaseData.DamageDistance; }
float EnemyData::SensingRange() const { return m_BaseData.SensingRange; }

}
