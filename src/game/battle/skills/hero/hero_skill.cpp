#include "game/battle/skills/hero/hero_skill.h"

#include "game/battle/combat/effects.h"
#include "game/battle/population/role_events.h"
#include "game/battle/register.h"
#include "game/battle/shown_events.h"
#include "game/core/asset_ids.h"

namespace game {

SkillRecord::SkillRecord(int skillId) : m_SkillId(skillId) { Fire(BattleReportStartRecordRequestEvent{skillId}); }

SkillRecord& SkillRecord::operator=(SkillRecord&& other) noexcept
{
    End();
    m_SkillId = std::exchange(other.m_SkillId, 0);
    return *this;
}

void SkillRecord::End()
{
    if (const int skillId = std::exchange(m_SkillId, 0)) Fire(BattleReportEndRecordRequestEvent{skillId});
}

Cast::Cast(RoleBase& role, int skillId, engine::SceneObject* target, CastRules rules) : m_Is(new State)
{
    m_Is->Role = &role;
    m_Is->SkillId = skillId;
    m_Is->RoleId = role.GetRoleData().TypeId;
    m_Is->EntityId = role.Id();
    m_Is->Rules = rules;
    if (rules.IsBusy) m_Is->Busy = role.Hold(Held::UsingSkill);
    if (rules.TellsStart) TellStart(target);
}

Cast& Cast::operator=(Cast&& other) noexcept
{
    End();
    m_Is = std::move(other.m_Is);
    return *this;
}

void Cast::TellStart(engine::SceneObject* target) const
{
    if (m_Is) Fire(BattleRoleStartUseSkill2EventArgs{m_Is->EntityId, m_Is->RoleId, m_Is->SkillId, target});
}

void Cast::Begin()
{
    if (!m_Is) return;
    if (m_Is->Role) m_Is->Role->AddGameEffect(GameEffects::UltimateBegins, 2);
    if (m_Is->Rules.HasRecord) m_Is->Record = SkillRecord(m_Is->SkillId);
}

SkillRecord Cast::TakeRecord() { return m_Is ? std::move(m_Is->Record) : SkillRecord(); }

void Cast::UsedSkill()
{
    if (!m_Is || std::exchange(m_Is->IsUsed, true) || !m_Is->Role) return;
    SkillManager& skills = m_Is->Role->Skills();
    if (skills.HasSkill(m_Is->SkillId)) skills.UsedSkill(m_Is->SkillId);
}

void Cast::Free()
{
    if (m_Is) m_Is->Busy.End();
}

void Cast::Take(TargetableObject& who, Held what)
{
    if (m_Is) m_Is->Taken.push_back(who.Hold(what));
}

void Cast::AtEnd(engine::PooledCall giveBack)
{
    if (m_Is) m_Is->GiveBack.push_back(std::move(giveBack));
}

void Cast::End()
{
    if (!m_Is) return;
    UsedSkill();
    const std::unique_ptr<State> was = std::move(m_Is); // who is told may cast again
    while (!was->GiveBack.empty()) {
        const auto giveBack = std::move(was->GiveBack.back());
        was->GiveBack.pop_back();
        giveBack();
    }
    was->Taken.clear();
    was->Busy.End();
    was->Record.End();
    if (was->Rules.TellsEnd) Fire(BattleRoleEndUseSkill2EventArgs{was->EntityId, was->RoleId, was->SkillId});
}

void RegisterHeroSkills(engine::Tasks& tasks)
{
    for (const SkillTask& skill : SkillTasks::All()) skill.Add(tasks);
}

void ShowSkillEffect(RoleBase& role, int effectId, float lifeTime, Vec3 position, bool isHis)
{
    auto effect = engine::MakePooled<GameEffectData>(effectId);
    effect->Position = position;
    effect->Rotation = role.GetRoleAngleGameObj().Rotation();
    effect->LifeTime = lifeTime;
    if (isHis) effect->SetParent(role);
    The<EffectManager>().AddGameEffect(effect);
}

}
