#pragma once
#include "game/battle/actors/role_chips.h"
#include "game/core/enums/attributes.h"

namespace engine {
class Scope;
}

namespace game {

class RoleBase;
struct DamageInfo;

// Bonuses on top of a hero's own attributes: strength levels, relics, talents, chips and his weapon's skill. Values
// of chips are per mille, values of talents are shares.
class RoleBonuses {
public:
    explicit RoleBonuses(RoleBase& role) : m_Role(role) {}
    void Begin(engine::Scope& shownScope);

    const RoleSkillChipManager& ChipManager() const { return m_ChipManager; }
    void SetChips(const RoleSkillChipManager& chips) { m_ChipManager = chips; }
    float ChipValue(int skillId, ChipType type) const { return m_ChipManager.GetChipValue(skillId, type); }
    void Chip_ChangeAttackSpeedMultiple(float percent) { AddChip(AttributeTypeEnum::ATTACK_SPEED_MULTIPLE, percent); }
    void Chip_Add_Damage_Multiple(float percent) { AddChip(AttributeTypeEnum::ADD_DAMAGE_MULTIPLE, -percent); }
    void Chip_AttackMultiplePercent(float percent) { AddChip(AttributeTypeEnum::ATTACK_MULTIPLE, percent); }
    void Chip_CritRatePercent(float percent) { AddChip(AttributeTypeEnum::CRIT_RATE, percent); }
    void Chip_CritBoostPercent(float percent) { AddChip(AttributeTypeEnum::CRIT_BOOST, percent); }
    void Chip_SetAttackRoundPercent(float percent) { m_AttackRoundPercent += percent * 0.001f; }
    float AttackRoundPercent() const { return m_AttackRoundPercent; } // 0.1: the hero finds targets 10 % farther away
    void AddTemporarily(AttributeTypeEnum type, float value, float seconds = 3);

    void AdjustHpToMaximum();            // call after any change of the hero's maximum HP
    void AddMaxHpPercent(float percent); // also heals the hero by the sum of all these shares
    void AddRoleDefPercent(float percent);
    void AddRoleCritRate(float percent);

    void AttrStrength(); // applies the hero's strength level
    void InitRelic();
    // Returns the share of a target's HP up to which the hero's hits can kill it at once. 0: no such effect.
    float GetRelicKillMonsterValue() const { return m_RelicKillMonsterPercent; }

    // Apply the weapon's skill: permanent attack and HP, and more damage while the hero has more than half of his HP.
    void ProWeaponSkill2();
    void ProWeaponSkill3();
    void ProWeaponSkill4(DamageInfo& hit) const;

private:
    void AddChip(AttributeTypeEnum type, float value); // `value`: as in the chip's table row
    void ApplyChipsAtSkillStart(int skillId);
    void ApplyChipsAtSkillEnd(int skillId);
    int ExtraMaxHp() const;
    int TakeMaxHpGrowth();                   // returns by how much the maximum HP have grown since the last call
    float WeaponSkillParam(int index) const; // index 0: attack, 1: HP, 2: damage while the hero's HP are above half

    RoleBase& m_Role;
    engine::Scope* m_ShownScope = nullptr;
    RoleSkillChipManager m_ChipManager;
    float m_AttackRoundPercent = 0, m_RelicKillMonsterPercent = 0;
    int m_ExtraMaxHp = 0; // current maximum HP minus base maximum HP
};

}
