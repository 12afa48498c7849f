#pragma once
#include "game/battle/actors/role_chips.h"
#include "game/core/enums/attributes.h"

namespace engine {
class Scope;
}

namespace game {

class RoleBase;
struct DamageInfo;

// What a hero gains on top of his own numbers: strength levels, relics, talents, chips, his weapon's own skill. Chips
// count per mille, talents are shares.
class RoleBonuses {
public:
    explicit RoleBonuses(RoleBase& role) : m_Role(role) {}
    void Begin(engine::Scope& showing);

    const RoleSkillChipManager& ChipManager() const { return m_ChipManager; }
    void SetChips(const RoleSkillChipManager& chips) { m_ChipManager = chips; }
    float Chip(int skillId, ChipType type) const { return m_ChipManager.GetChipValue(skillId, type); }
    void Chip_ChangeAttackSpeedMultiple(float percent) { AddChip(AttributeTypeEnum::ATTACK_SPEED_MULTIPLE, percent); }
    void Chip_Add_Damage_Multiple(float percent) { AddChip(AttributeTypeEnum::ADD_DAMAGE_MULTIPLE, -percent); }
    void Chip_AttackMultiplePercent(float percent) { AddChip(AttributeTypeEnum::ATTACK_MULTIPLE, percent); }
    void Chip_CritRatePercent(float percent) { AddChip(AttributeTypeEnum::CRIT_RATE, percent); }
    void Chip_CritBoostPercent(float percent) { AddChip(AttributeTypeEnum::CRIT_BOOST, percent); }
    void Chip_SetAttackRoundPercent(float percent) { m_AttackRoundPercent += percent * 0.001f; }
    float AttackRoundPercent() const { return m_AttackRoundPercent; } // how much farther he sees enemies
    void AddForAWhile(AttributeTypeEnum type, float value, float seconds = 3);

    void FollowMaxHp(); // after whatever changed the most that he can have
    void AddMaxHpPercent(float percent);
    void AddRoleDefPercent(float percent);
    void AddRoleCritRate(float percent);

    void AttrStrength(); // as his strength level has it
    void InitRelic();
    float GetRelicKillMonsterValue() const { return m_RelicKillMonsterPercent; } // a share of HP; below it they die

    // The weapon's own skill: attack and HP for good, damage while he is more than half healthy.
    void ProWeaponSkill2(), ProWeaponSkill3();
    void ProWeaponSkill4(DamageInfo& hit) const;

private:
    void AddChip(AttributeTypeEnum type, float value); // as its row has it
    void ChipsAtSkillStart(int skillId), ChipsAtSkillEnd(int skillId);
    int MoreHp() const;
    float WeaponSkillParam(int place) const; // its last three: attack, HP, damage while he is healthy

    RoleBase& m_Role;
    engine::Scope* m_Showing = nullptr;
    RoleSkillChipManager m_ChipManager;
    float m_AttackRoundPercent = 0, m_RelicKillMonsterPercent = 0;
    int m_MoreHp = 0; // beyond his own most, that he has
};

}
