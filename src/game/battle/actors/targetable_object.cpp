/*
 * Runs a fighter's life from show to death or hiding, and routes buffs, shields, skills and damage
 * to the managers created for that life. Status effects are counted: Hold adds one, the returned
 * StatusHold takes it away, and only the first and last holder switch the effect. Death and hiding
 * both end m_UntilDeath, whose callback clears the managers and releases all effects.
 */
#include "game/battle/actors/targetable_object.h"

#include "game/battle/combat/buffs.h"
#include "game/battle/combat/shields.h"
#include "game/battle/combat/skill_manager.h"
#include "game/battle/hud_events.h"
#include "game/core/exact_share.h"
#include "game/data/rows/fighters.h"
#include "game/data/tables.h"

#include <cmath>

namespace game {

TargetableObjectData::TargetableObjectData(const VOAttributeInfo& attributes, int typeId)
    : SceneEntityData(typeId), Attributes(attributes)
{}

StatusHold& StatusHold::operator=(StatusHold&& other) noexcept
{
    if (this == &other) return *this;
    // The old hold must end before its fields are overwritten, or its count would never go down.
    End();
    m_Fighter = std::exchange(other.m_Fighter, {});
    m_Effect = other.m_Effect;
    m_Version = other.m_Version;
    return *this;
}

void StatusHold::End()
{
    const engine::Ref<TargetableObject> fighter = std::exchange(m_Fighter, {});
    // A hold from before ReleaseAll or a new show has an outdated version. Its count is already
    // gone, so lowering it again would take away someone else's hold.
    if (!fighter || fighter->m_HoldVersion != m_Version) return;
    // With two holders the count goes from 2 to 1 silently; only the step to 0 ends the effect.
    if (--fighter->m_EffectCounts[size_t(m_Effect)] == 0) fighter->NotifyEffectChange(m_Effect, false);
}

TargetableObject::TargetableObject() = default;
TargetableObject::~TargetableObject() = default;

StatusHold TargetableObject::Hold(StatusEffect effect)
{
    // Read before the notification: if that releases all effects, the new hold is already outdated
    // and cannot disturb later counts.
    const int version = m_HoldVersion;
    if (++m_EffectCounts[size_t(effect)] == 1) NotifyEffectChange(effect, true);
    return StatusHold(this, effect, version);
}

void TargetableObject::NotifyEffectChange(StatusEffect effect, bool hasBegun)
{
    switch (effect) {
    case StatusEffect::ActionStopped: return hasBegun ? StopAction() : ResumeAction();
    case StatusEffect::MovementStopped: return hasBegun ? StopMove() : ResumeMove();
    case StatusEffect::TimeStopped: return StopTime(hasBegun);
    case StatusEffect::Frozen: return Frozen(hasBegun);
    case StatusEffect::Slowed: return FrozenReduceSpeed(hasBegun);
    case StatusEffect::Dizzy: return Dizziness(hasBegun);
    case StatusEffect::Paralysed: return Paralysis(hasBegun);
    case StatusEffect::BiochemicalMark: return SymbolTarget(hasBegun);
    case StatusEffect::NoAgent:
    case StatusEffect::NoCollider: return UpdateAgentAndCollider();
    default: return;
    }
}

void TargetableObject::ReleaseAll()
{
    // Invalidates all existing holds first. The counts are then emptied before any notification,
    // so the handlers already see every effect as ended.
    ++m_HoldVersion;
    const auto effectCounts = std::exchange(m_EffectCounts, {});
    for (size_t i = 0; i < effectCounts.size(); ++i) {
        if (effectCounts[i] > 0) NotifyEffectChange(StatusEffect(i), false);
    }
}

void TargetableObject::MarkDead()
{
    // Set before the callbacks run, so that they see the fighter as dead.
    m_IsDeaded = true;
    m_UntilDeath.End();
}

void TargetableObject::OnShow(engine::EntityData& data)
{
    SceneEntity::OnShow(data);
    m_Data = &dynamic_cast<TargetableObjectData&>(data);
    // Holds that survived from an earlier life must not touch the new counts.
    ++m_HoldVersion;
    m_EffectCounts = {};
    m_IsDeaded = false;
    m_BattleBuffManager = std::make_unique<BattleBuffManager>(*this);
    m_ShieldManager = std::make_unique<ShieldManager>(*this);
    m_SkillManager = std::make_unique<SkillManager>(*this);
    m_UntilDeath.Begin();
    m_UntilDeath.AtEnd([this] {
        m_BattleBuffManager->Clear();
        m_ShieldManager->Clear();
        m_SkillManager->ClearSkill();
        // Comes last, to end the effects still held after the managers are cleared.
        ReleaseAll();
    });
}

// OnShow creates a new manager, so skills must be adopted after it or they are replaced.
void TargetableObject::AdoptSkills(std::unique_ptr<SkillManager> skills) { m_SkillManager = std::move(skills); }

void TargetableObject::OnUpdate(float elapsed, float realElapsed)
{
    SceneEntity::OnUpdate(elapsed, realElapsed);
    m_BattleBuffManager->Update(elapsed);
    // Buffs run even for an inactive fighter, but skills and shields do not.
    if (!IsActive()) return;
    m_SkillManager->Update(elapsed);
    m_ShieldManager->Update(elapsed);
}

void TargetableObject::OnHide(bool isShutdown)
{
    SceneEntity::OnHide(isShutdown);
    // Gives a fighter who is hidden alive the same cleanup as a dead one.
    m_UntilDeath.End();
}

bool TargetableObject::ApplyDefense(DamageInfo& hit) const
{
    bool isCrit = false;
    hit.Damage = DamageFormula::GetDamage(hit.Damage, hit.GetCritRate(), hit.GetCritBoost(), m_Data->Defense(),
                                          m_Data->CritResist(), isCrit);
    return isCrit;
}

void TargetableObject::ScaleDamage(DamageInfo& hit) const
{
    // Rounds up, so a share of 2.5 becomes 3 and a positive share never drops to 0.
    hit.Damage = int(std::ceil(ExactShareOf(m_Data->AddDamageMultiple(), hit.Damage)));
}

int TargetableObject::ConsumeShield(int damage) { return m_ShieldManager->ConsumeShield(damage); }

void TargetableObject::ShowDamageNumber(const DamageInfo& hit, int damage)
{
    const TargetableObject* attacker = hit.AttackObject();
    if (!attacker || !attacker->HasNoDamageNumbers()) engine::Fire(FlyTextEventArgs{this, -damage});
}

float TargetableObject::Shield() const
{
    const float shield = float(m_ShieldManager->GetShield());
    // Reading the shield also refreshes the copy in the attributes.
    m_Data->Attributes.SetShield(shield);
    return shield;
}

void TargetableObject::AddHP(int hp)
{
    if (!m_IsDeaded) m_Data->AddHP(hp);
}

void TargetableObject::ConsumeHP(int hp) { m_Data->ConsumeHP(float(hp)); }

void TargetableObject::AddShield(const ShieldData& shield) { m_ShieldManager->AddShield(shield); }

void TargetableObject::AddBuff(TargetableObject* caster, int buffId, float addTime)
{
    // There is no manager before the first show; then, as for an unknown id, the buff is ignored.
    const DRBuff* row = m_BattleBuffManager ? BuffUtility::FindBuffRow(buffId) : nullptr;
    if (!row) return;
    const bool isCasterRadiant = caster && caster->IsHaveBuff(BuffType::RADIANT_NOVA);
    if (IsDead() || isCasterRadiant) {
        const BuffType type = row->BuffType;
        // A dead fighter accepts only freezing and time stops.
        if (IsDead() && type != BuffType::FROZEN && type != BuffType::STOP_TIME) return;
        // A living one is spared burning and poison if the caster has RADIANT_NOVA; other types
        // still pass.
        if (!IsDead() && (type == BuffType::BURN || type == BuffType::POISON)) return;
    }
    m_BattleBuffManager->AddBuff(caster, buffId, addTime);
}

void TargetableObject::AddBuffList(const BuffDatas& buffs)
{
    for (const BuffData& buff : buffs) AddBuff(buff.Caster.Get(), buff.BuffId, buff.BuffTimeAdd);
}

void TargetableObject::RemoveBuff(int buffId) { m_BattleBuffManager->RemoveBuff(buffId); }
bool TargetableObject::IsHaveBuff(BuffType type) const
{
    return m_BattleBuffManager && m_BattleBuffManager->HasBuff(type);
}

}
