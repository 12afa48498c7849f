#include "game/battle/skills/hero/hero_skill.h"

#include "game/battle/combat/effects.h"
#include "game/battle/population/role_events.h"
#include "game/battle/register.h"
#include "game/battle/shown_events.h"

namespace game {

Cast::Cast(RoleBase& role, int skillId, engine::SceneObject* target)
    : m_Role(&role), m_SkillId(skillId), m_RoleId(role.GetRoleData().TypeId), m_EntityId(role.Id())
{
    role.IsUsingSkill = true;
    Fire(BattleRoleStartUseSkill2EventArgs{m_EntityId, m_RoleId, skillId, target});
}

Cast::Cast(Cast&& other) noexcept
    : m_Role(other.m_Role), m_SkillId(other.m_SkillId), m_RoleId(other.m_RoleId), m_EntityId(other.m_EntityId),
      m_IsOpen(std::exchange(other.m_IsOpen, false)), m_HasRecord(other.m_HasRecord)
{}

void Cast::Begin()
{
    m_HasRecord = true;
    if (m_Role) m_Role->AddGameEffect(10017, 2);
    Fire(BattleReportStartRecordRequestEvent{m_SkillId});
}

Cast::~Cast()
{
    if (!m_IsOpen) return;
    if (m_HasRecord) Fire(BattleReportEndRecordRequestEvent{m_SkillId});
    if (m_Role) {
        m_Role->IsUsingSkill = m_Role->IsLockingTarget = false;
        if (m_Role->Skills().HasSkill(m_SkillId)) m_Role->Skills().UsedSkill(m_SkillId);
    }
    Fire(BattleRoleEndUseSkill2EventArgs{m_EntityId, m_RoleId, m_SkillId});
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
