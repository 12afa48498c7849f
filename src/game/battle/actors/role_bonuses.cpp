/*
 * Writes a hero's bonuses into separate attribute groups for strength, relics, talents, chips and
 * buffs, and keeps his current HP in step with his maximum HP. Begin stores the scope that runs
 * timed bonuses and subscribes to the skill events, so it has to come before AddTemporarily. HP
 * changes are measured against m_ExtraMaxHp, which InitRelic sets and TakeMaxHpGrowth moves
 * forward, so that each growth is paid out once.
 */
#include "game/battle/actors/role_bonuses.h"

#include "engine/base/clock.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/population/role_events.h"
#include "game/core/asset_ids.h"
#include "game/core/enums/heroes.h"
#include "game/core/exact_share.h"
#include "game/core/queries.h"
#include "game/data/rows/drops.h"
#include "game/data/rows/heroes.h"
#include "game/data/tables.h"
#include "game/save/views/role_view.h"

namespace game {

namespace {
// Converts per mille from a table row into a share, or into percent for critical hits.
float FromRow(AttributeTypeEnum type, float value)
{
    // A row value of 50 becomes 0.05 for attack but 5 for the critical rate.
    const bool isCritical = type == AttributeTypeEnum::CRIT_RATE || type == AttributeTypeEnum::CRIT_BOOST;
    return value * (isCritical ? 0.1f : 0.001f);
}
}

// Clears the two percentages, so InitRelic and Chip_SetAttackRoundPercent must come afterwards.
// The chips and m_ExtraMaxHp are kept.
void RoleBonuses::Begin(engine::Scope& shownScope)
{
    m_ShownScope = &shownScope;
    m_AttackRoundPercent = m_RelicKillMonsterPercent = 0;
    shownScope.On<BattleRoleStartUseSkill2EventArgs>(
        [this](const auto& event) { ApplyChipsAtSkillStart(event.SkillId); });
    shownScope.On<BattleRoleEndUseSkill2EventArgs>(
        [this](const auto& event) { ApplyChipsAtSkillEnd(event.SkillId); });
}

void RoleBonuses::AttrStrength()
{
    using enum AttributeTypeEnum;
    const game::RoleData& data = m_Role.GetRoleData();
    const DRRoleComposeLevel& row = GetDRRoleComposeLevel(data.TypeId, data.RoleAttrStrengthLevel);
    AttributeData& strength = m_Role.GetAttributes().StrengthAttr;
    strength.Set(ATTACK_MULTIPLE, row.AttackAdd);
    strength.Set(MAX_HP_MULTIPLE, row.HpAdd);
    strength.Set(ATTACK_SPEED_MULTIPLE, row.AttackSpeedAdd);
    strength.Set(DEFENSE_MULTIPLE, row.DefenseAdd);
    strength.Set(SHIELD, m_Role.Shield() * row.ShieldAdd);
    strength.Set(CRIT_RATE, row.CritRateAdd);
    strength.Set(CRIT_BOOST, row.CritBoostAdd);
    strength.Set(CRIT_RESIST, row.CritResistAdd);
    strength.Set(MOVE_SPEED_MULTIPLE, row.MoveSpeedAdd);
    AdjustHpToMaximum();
}

int RoleBonuses::ExtraMaxHp() const
{
    return m_Role.MaxHp() - int(m_Role.GetAttributes().BaseAttr.Get(AttributeTypeEnum::MAX_HP));
}

int RoleBonuses::TakeMaxHpGrowth()
{
    const int now = ExtraMaxHp();
    // With 200 stored and 260 now, returns 60 and stores 260; a second call then returns 0.
    return now - std::exchange(m_ExtraMaxHp, now);
}

// When the maximum HP have changed, changes the current HP by the same number, but leaves at least 1.
void RoleBonuses::AdjustHpToMaximum()
{
    const int growth = TakeMaxHpGrowth();
    // Calls the base class directly, because RoleBase::AddHP would show the growth as a healing
    // text.
    if (growth > 0) m_Role.TargetableObject::AddHP(growth);
    if (growth < 0) m_Role.ConsumeHP(std::min(-growth, m_Role.CurHp() - 1));
}

void RoleBonuses::InitRelic()
{
    using enum AttributeTypeEnum;
    const int id = m_Role.GetRoleData().TypeId;
    m_ExtraMaxHp = ExtraMaxHp(); // AdjustHpToMaximum compares later values with this one
    m_RelicKillMonsterPercent = float(GetRoleRelicTalentAddition(id, int(RelicTalentTypeEnum::KillMonster))) * 0.001f;
    constexpr AttributeTypeEnum kinds[] = {
        ATTACK_MULTIPLE, ATTACK_SPEED_MULTIPLE, MAX_HP_MULTIPLE, DEFENSE_MULTIPLE, CRIT_RATE, CRIT_BOOST};
    for (const auto& [kind, value] : GetRelicPropertyAddition(id)) {
        // Kinds count from 1 in the order of the array: kind 3 with value 50 adds 0.05 to
        // MAX_HP_MULTIPLE. Other kinds are skipped.
        if (kind < 1 || kind > 6) continue;
        const AttributeTypeEnum type = kinds[kind - 1];
        m_Role.GetAttributes().RelicAttr.AddAttr(type, FromRow(type, float(value)));
    }
    m_Role.GetAttributes().TalentAttr.AddAttr(
        ATTACK_MULTIPLE, float(GetRoleRelicTalentAddition(id, int(RelicTalentTypeEnum::AddAttackValue))) * 0.001f);
    AdjustHpToMaximum();
}

void RoleBonuses::AddMaxHpPercent(float percent)
{
    using enum AttributeTypeEnum;
    Attributes& attributes = m_Role.GetAttributes();
    attributes.TalentAttr.AddAttr(MAX_HP_MULTIPLE, percent);
    const int heal = ShareOf(attributes.TalentAttr.Get(MAX_HP_MULTIPLE), attributes.BaseAttr.Get(MAX_HP));
    // With 1000 base HP and an earlier share of 0.1, adding 0.1 heals 200, not just the new 100.
    // Taking the growth here also keeps the next AdjustHpToMaximum from paying it again.
    m_Role.AddHP(std::max(heal, TakeMaxHpGrowth()));
}

void RoleBonuses::AddRoleDefPercent(float percent)
{
    m_Role.GetAttributes().TalentAttr.AddAttr(AttributeTypeEnum::DEFENSE_MULTIPLE, percent);
}

void RoleBonuses::AddRoleCritRate(float percent)
{
    m_Role.GetAttributes().TalentAttr.AddAttr(AttributeTypeEnum::CRIT_RATE, percent * 100);
}

float RoleBonuses::WeaponSkillParam(int index) const
{
    const Texts& parameters = m_Role.VORoleInfo().WeaponInfo.SkillInfo.DRRoleSkill->OtherParams;
    // Counts from the end: of five parameters, index 0 reads the third. The row needs at least
    // three.
    return engine::ToFloat(parameters.at(parameters.size() - 3 + size_t(index)));
}

void RoleBonuses::ProWeaponSkill2()
{
    const float percent = WeaponSkillParam(0);
    m_Role.GetAttributes().BuffAttr.AddAttr(
        AttributeTypeEnum::ATTACK, percent * m_Role.GetAttributes().BaseAttr.Get(AttributeTypeEnum::ATTACK) * 0.01f);
}

void RoleBonuses::ProWeaponSkill3()
{
    // This HP gain is also measured by base attack: 40 percent of 500 attack gives 200 HP.
    const float percent = WeaponSkillParam(1);
    m_Role.GetAttributes().ChangeHP(percent * m_Role.GetAttributes().BaseAttr.Get(AttributeTypeEnum::ATTACK) * 0.01f,
                                    &Attributes::BuffAttr);
}

void RoleBonuses::ProWeaponSkill4(DamageInfo& hit) const
{
    // Exactly half of the HP is not enough. At 30 percent, a hit of 200 becomes 260.
    if (float(m_Role.CurHp()) / float(m_Role.MaxHp()) > 0.5f)
        hit.Damage += ShareOf(WeaponSkillParam(2) * 0.01, hit.Damage);
}

void RoleBonuses::ApplyChipsAtSkillStart(int skillId)
{
    // A dead hero gets null here, so a skill event after his death gives him nothing.
    const auto* chips = m_Role.IsDead() ? nullptr : m_ChipManager.GetSkillChips(skillId);
    if (!chips) return;
    for (const auto& [type, value] : *chips) {
        if (type == ChipType::Common_RevetHpPercent)
            m_Role.AddHP(ShareOf(value * 0.001, m_Role.GetAttributes().BaseAttr.Get(AttributeTypeEnum::MAX_HP)));
        else if (type == ChipType::Common_SkillReduceDefencePercent)
            AddTemporarily(AttributeTypeEnum::ADD_DAMAGE_MULTIPLE, -value * 0.001f);
        else if (type == ChipType::Common_SkillInvincibleTime) {
            // The value is in seconds here, not per mille. The hold lives in the routine, so the
            // invincibility ends when the wait does or when the scope stops the routine.
            m_ShownScope->Run([this, seconds = value]() -> Routine {
                const StatusHold invincible = m_Role.Hold(StatusEffect::Invincible);
                co_await Seconds(seconds);
            });
            m_Role.AddGameEffect(GameEffects::Invincible, value);
        }
    }
}

void RoleBonuses::ApplyChipsAtSkillEnd(int skillId)
{
    using enum AttributeTypeEnum;
    const auto* chips = m_Role.IsDead() ? nullptr : m_ChipManager.GetSkillChips(skillId);
    if (!chips) return;
    // The order must match five consecutive ChipType values from
    // Common_SkillOverWithIn3s_AddDamagePercent on, because the difference is the index: the third
    // one gives attack speed.
    constexpr AttributeTypeEnum gains[] = {ATTACK_MULTIPLE, DEFENSE_MULTIPLE, ATTACK_SPEED_MULTIPLE, CRIT_RATE,
                                           CRIT_BOOST};
    for (const auto& [type, value] : *chips) {
        const int index = int(type) - int(ChipType::Common_SkillOverWithIn3s_AddDamagePercent);
        if (index < 0 || index > 4) continue;
        AddTemporarily(gains[index], FromRow(gains[index], value));
    }
}

void RoleBonuses::AddChip(AttributeTypeEnum type, float value)
{
    m_Role.GetAttributes().ChipAttr.AddAttr(type, FromRow(type, value));
}

void RoleBonuses::AddTemporarily(AttributeTypeEnum type, float value, float seconds)
{
    m_ShownScope->Run([this, type, value, seconds]() -> Routine {
        // Lives as long as the routine, so the gain ends after the wait. Each call has its own
        // gain, so overlapping ones add up.
        const AttributeChange gain(m_Role.GetAttributes(), &Attributes::ChipAttr, {{type, value}});
        co_await Seconds(seconds);
    });
}

}
