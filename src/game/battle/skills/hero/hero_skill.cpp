/*
 * Keeps track of a skill in use: what must be reported, held and undone. Cast owns a State that
 * exists only while the cast runs, so an empty pointer means no cast and its methods then have no
 * effect. DamageRecord does the same with a skill ID of 0. Moving either one hands over the duty
 * to end it, and a repeated End does nothing.
 */
#include "game/battle/skills/hero/hero_skill.h"

#include "game/battle/combat/effects.h"
#include "game/battle/hud_events.h"
#include "game/battle/population/role_events.h"
#include "game/battle/register.h"
#include "game/core/asset_ids.h"

namespace game {

// skillId must not be 0: End takes 0 as no record and would not report the end.
DamageRecord::DamageRecord(int skillId) : m_SkillId(skillId) { Fire(BattleReportStartRecordRequestEvent{skillId}); }

DamageRecord& DamageRecord::operator=(DamageRecord&& other) noexcept
{
    End();
    m_SkillId = std::exchange(other.m_SkillId, 0);
    return *this;
}

void DamageRecord::End()
{
    if (const int skillId = std::exchange(m_SkillId, 0)) Fire(BattleReportEndRecordRequestEvent{skillId});
}

Cast::Cast(RoleBase& role, int skillId, engine::SceneObject* target, CastRules rules) : m_State(new State)
{
    m_State->Role = &role;
    m_State->SkillId = skillId;
    // The IDs are copied because the role may be gone when End reports them.
    m_State->RoleId = role.GetRoleData().TypeId;
    m_State->EntityId = role.Id();
    m_State->Rules = rules;
    if (rules.IsBusy) m_State->Busy = role.Hold(StatusEffect::UsingSkill);
    if (rules.ReportsStart) ReportStart(target);
}

Cast& Cast::operator=(Cast&& other) noexcept
{
    End();
    m_State = std::move(other.m_State);
    return *this;
}

void Cast::ReportStart(engine::SceneObject* target) const
{
    if (m_State)
        Fire(BattleRoleStartUseSkill2EventArgs{m_State->EntityId, m_State->RoleId, m_State->SkillId, target});
}

void Cast::Begin()
{
    if (!m_State) return;
    if (m_State->Role) m_State->Role->AddGameEffect(GameEffects::UltimateBegins, 2);
    // Call Begin once per cast: a second call would report the new start before the end of the old
    // record, both with the same ID.
    if (m_State->Rules.RecordsDamage) m_State->Record = DamageRecord(m_State->SkillId);
}

DamageRecord Cast::TakeDamageRecord() { return m_State ? std::move(m_State->Record) : DamageRecord(); }

// Takes effect once per cast, whether the skill calls it early or End does.
void Cast::UsedSkill()
{
    if (!m_State || std::exchange(m_State->IsUsed, true) || !m_State->Role) return;
    SkillManager& skills = m_State->Role->Skills();
    if (skills.HasSkill(m_State->SkillId)) skills.UsedSkill(m_State->SkillId);
}

void Cast::AllowShooting()
{
    if (m_State) m_State->Busy.End();
}

void Cast::Hold(TargetableObject& fighter, StatusEffect effect)
{
    if (m_State) m_State->Holds.push_back(fighter.Hold(effect));
}

void Cast::AtEnd(engine::PooledCall call)
{
    if (m_State) m_State->EndCalls.push_back(std::move(call));
}

void Cast::End()
{
    if (!m_State) return;
    UsedSkill();
    const std::unique_ptr<State> was = std::move(m_State); // moved first: callbacks may start a new cast
    // The calls run while the holds and the busy state are still in force. Each one is taken off
    // the list before it runs.
    while (!was->EndCalls.empty()) {
        const auto call = std::move(was->EndCalls.back());
        was->EndCalls.pop_back();
        call();
    }
    was->Holds.clear();
    was->Busy.End();
    was->Record.End();
    if (was->Rules.ReportsEnd) Fire(BattleRoleEndUseSkill2EventArgs{was->EntityId, was->RoleId, was->SkillId});
}

void RegisterHeroSkills(engine::Tasks& tasks)
{
    // HeroSkill adds its own entry through its member Registered, so a new skill class needs no
    // change here.
    for (const SkillTask& skill : SkillTasks::All()) skill.Add(tasks);
}

void ShowSkillEffect(RoleBase& role, int effectId, float lifeTime, Vec3 position, bool isAttached)
{
    auto effect = engine::MakePooled<GameEffectData>(effectId);
    effect->Position = position;
    effect->Rotation = role.GetRoleAngleGameObj().Rotation();
    effect->LifeTime = lifeTime;
    if (isAttached) effect->SetParent(role);
    The<EffectManager>().AddGameEffect(effect);
}

}
