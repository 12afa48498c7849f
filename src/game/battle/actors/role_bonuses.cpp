#include "engine/base/clock.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/effects.h"
#include "game/battle/skills/hero/skill_parameters.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/drops.h"
#include "game/data/rows/heroes.h"
#include "game/data/tables.h"
#include "game/save/views/role_view.h"

// What a hero gains on top of his own numbers: strength levels, relics, talents, his weapon's skill, chips.
namespace game {

namespace {
// Rows count per mille. Numbers are shares, but luck counts in percent.
float FromRow(AttributeTypeEnum type, float value)
{
    const bool isLuck = type == AttributeTypeEnum::CRIT_RATE || type == AttributeTypeEnum::CRIT_BOOST;
    return value * (isLuck ? 0.1f : 0.001f);
}
}

void RoleBase::RoleStrength()
{
    game::RoleData& data = GetRoleData();
    data.RoleAttrStrengthLevel =
        std::clamp(data.RoleAttrStrengthLevel + 1, 0, GameConfig().BATTLE_ATTR_STRENGTH_MAX_LEVEL);
    AttrStrength();
    ShowStrength(10100, 1.5f);
}

void RoleBase::SetComposeLevel(int level)
{
    game::RoleData& data = GetRoleData();
    data.ComposeLevel = level;
    data.RoleAttrStrengthLevel = std::min(level, GameConfig().BATTLE_ATTR_STRENGTH_MAX_LEVEL);
    AttrStrength();
    ShowStrength(10100, 0.5f);
}

void RoleBase::AttrStrength()
{
    using enum AttributeTypeEnum;
    const DRRoleComposeLevel& row = GetDRRoleComposeLevel(GetRoleData().TypeId, GetRoleData().RoleAttrStrengthLevel);
    AttributeData& strength = Numbers().StrengthAttr;
    strength.Set(ATTACK_MULTIPLE, row.AttackAdd);
    strength.Set(MAX_HP_MULTIPLE, row.HpAdd);
    strength.Set(ATTACK_SPEED_MULTIPLE, row.AttackSpeedAdd);
    strength.Set(DEFENSE_MULTIPLE, row.DefenseAdd);
    strength.Set(SHIELD, Shield() * row.ShieldAdd);
    strength.Set(CRIT_RATE, row.CritRateAdd);
    strength.Set(CRIT_BOOST, row.CritBoostAdd);
    strength.Set(CRIT_RESIST, row.CritResistAdd);
    strength.Set(MOVE_SPEED_MULTIPLE, row.MoveSpeedAdd);
}

// A flash for the new level, if any, and the mark at his feet a little later. Levels 1 to 3 have them.
void RoleBase::ShowStrength(int firstEffectId, float footMarkDelay)
{
    const auto looks = [this] { return std::min(GetRoleData().RoleAttrStrengthLevel, 4) % 4; };
    if (firstEffectId > 0 && looks() > 0) AddGameEffect(firstEffectId + looks(), 3);
    m_Scope.After(footMarkDelay, [this, looks] {
        if (m_Now.StrengthFootMarkEffectId != 0)
            The<EffectManager>().RemoveGameEffect(m_Now.StrengthFootMarkEffectId);
        m_Now.StrengthFootMarkEffectId =
            looks() > 0 && !IsDeaded() ? AddGameEffect(10103 + looks(), GameEffectData::Endless) : 0;
    });
}

void RoleBase::InitRelic()
{
    using enum AttributeTypeEnum;
    const int id = GetRoleData().TypeId;
    m_Now.RelicKillMonsterPercent = float(GetRoleRelicTalentAddition(id, 40001)) * 0.001f;
    constexpr AttributeTypeEnum kinds[] = {
        ATTACK_MULTIPLE, ATTACK_SPEED_MULTIPLE, MAX_HP_MULTIPLE, DEFENSE_MULTIPLE, CRIT_RATE, CRIT_BOOST};
    for (const auto& [kind, value] : GetRelicPropertyAddition(id)) {
        if (kind < 1 || kind > 6) continue;
        const AttributeTypeEnum type = kinds[kind - 1];
        Numbers().RelicAttr.AddAttr(type, FromRow(type, float(value)));
    }
    Numbers().TalentAttr.AddAttr(ATTACK_MULTIPLE, float(GetRoleRelicTalentAddition(id, 40002)) * 0.001f);
}

void RoleBase::AddMaxHpPercent(float percent)
{
    Numbers().TalentAttr.AddAttr(AttributeTypeEnum::MAX_HP_MULTIPLE, percent);
    AddHP(Numbers().BaseAttr.Get(AttributeTypeEnum::MAX_HP) *
          Numbers().TalentAttr.Get(AttributeTypeEnum::MAX_HP_MULTIPLE));
}

void RoleBase::AddRoleDefPercent(float percent)
{
    Numbers().TalentAttr.AddAttr(AttributeTypeEnum::DEFENSE_MULTIPLE, percent);
}

void RoleBase::AddRoleCritRate(float percent)
{
    Numbers().TalentAttr.AddAttr(AttributeTypeEnum::CRIT_RATE, percent * 100);
}

float RoleBase::WeaponSkillParam(int place) const
{
    return OtherParam(*weaponSkill, size_t(m_Traits->WeaponSkillParam + place));
}

void RoleBase::ProWeaponSkill2()
{
    const float percent = WeaponSkillParam(0);
    Numbers().BuffAttr.AddAttr(AttributeTypeEnum::ATTACK,
                               percent * Numbers().BaseAttr.Get(AttributeTypeEnum::ATTACK) * 0.01f);
}

void RoleBase::ProWeaponSkill3()
{
    const float percent = WeaponSkillParam(1);
    Numbers().BuffAttr.AddAttr(AttributeTypeEnum::HP,
                               percent * Numbers().BaseAttr.Get(AttributeTypeEnum::ATTACK) * 0.01f);
}

void RoleBase::ProWeaponSkill4(DamageInfo& hit) const
{
    if (float(CurHp()) / float(MaxHp()) > 0.5f) hit.Damage += int(WeaponSkillParam(2) * float(hit.Damage) * 0.01f);
}

void RoleBase::ChipsAtSkillStart(int skillId)
{
    const auto* chips = IsDead() ? nullptr : m_ChipManager.GetSkillChips(skillId);
    if (!chips) return;
    for (const auto& [type, value] : *chips) {
        if (type == ChipType::Common_RevetHpPercent)
            AddHP(Numbers().BaseAttr.Get(AttributeTypeEnum::MAX_HP) * value * 0.001f);
        else if (type == ChipType::Common_SkillReduceDefencePercent)
            AddForAWhile(AttributeTypeEnum::ADD_DAMAGE_MULTIPLE, -value * 0.001f);
        else if (type == ChipType::Common_SkillInvincibleTime) {
            m_Scope.Run([this, seconds = value]() -> Routine {
                const HeldState invincible = Hold(Held::Invincible);
                co_await Seconds(seconds);
            });
            AddGameEffect(101005, value);
        }
    }
}

void RoleBase::ChipsAtSkillEnd(int skillId)
{
    using enum AttributeTypeEnum;
    const auto* chips = IsDead() ? nullptr : m_ChipManager.GetSkillChips(skillId);
    if (!chips) return;
    constexpr AttributeTypeEnum gains[] = {ATTACK_MULTIPLE, DEFENSE_MULTIPLE, ATTACK_SPEED_MULTIPLE, CRIT_RATE,
                                           CRIT_BOOST};
    for (const auto& [type, value] : *chips) {
        const int place = int(type) - int(ChipType::Common_SkillOverWithIn3s_AddDamagePercent);
        if (place < 0 || place > 4) continue;
        AddForAWhile(gains[place], FromRow(gains[place], value));
    }
}

void RoleBase::AddChip(AttributeTypeEnum type, float value)
{
    Numbers().ChipAttr.AddAttr(type, FromRow(type, value));
}

void RoleBase::AddForAWhile(AttributeTypeEnum type, float value)
{
    m_Scope.Run([this, type, value]() -> Routine {
        const AttributeChange gain(Numbers(), &Attributes::ChipAttr, {{type, value}});
        co_await Seconds(3);
    });
}

}
