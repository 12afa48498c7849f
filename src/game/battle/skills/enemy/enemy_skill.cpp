#include "game/battle/skills/enemy/enemy_skill.h"

#include "engine/base/clock.h"
#include "game/battle/combat/skill_range.h"

namespace game {

void EnemySkillPlan::OnStart()
{
    m_Seconds = 0;
    m_Steps.clear();
    if (Skill()) Plan();
}

Status EnemySkillPlan::OnUpdate()
{
    if (!Skill()) return Status::Failure;
    for (size_t i = 0; i < m_Steps.size(); ++i) { // a deed may plan more
        Step& step = m_Steps[i];
        if (step.Next > m_Seconds + engine::Clock::Nearly) continue;
        step.Next += step.Interval;
        const std::shared_ptr<Deed> deed = step.What;
        const bool isOver = !step.IsMoment && m_Seconds > step.To - engine::Clock::Nearly;
        if (step.IsMoment || isOver) step.What = nullptr;
        if (!isOver) deed->Do(*this, Delta());
    }
    std::erase_if(m_Steps, [](const Step& step) { return !step.What; });
    m_Seconds += Delta();
    return m_Seconds > Skill()->SkillTime() ? Status::Success : Status::Running;
}

void EnemySkillPlan::OnEnd()
{
    m_Steps.clear();
    m_Taken.clear();
    Self().SetPlaySpeed(1);
    if (m_IsUnseen) ShowModel(true);
}

void EnemySkillPlan::TakeOut()
{
    for (const Held what :
         {Held::CannotBeSelected, Held::CannotBeHurt, Held::NoAgent, Held::NoCollider, Held::Inactive})
        Take(what);
}

void EnemySkillPlan::ShowModel(bool isShown)
{
    m_IsUnseen = !isShown;
    if (SceneObject* model = Owner().Child("Model")) model->SetLocalScale(isShown ? Vec3{1, 1, 1} : Vec3{});
}

SceneObject* EnemySkillPlan::GetTarget() const { return Skill() ? Skill()->LockTarget.Get().Get() : nullptr; }

void Strike::operator()(EnemySkillPlan& skill, float) const
{
    const SceneObject& who = skill.GetSelf().Object();
    skill.Skill()->SkillDamage(From.value_or(who.Position()) + Normalize(who.Forward()) * Ahead, More);
}

void TurnTo::operator()(EnemySkillPlan& skill, float) const
{
    SceneObject& who = skill.GetSelf().Object();
    const SceneObject* target = skill.GetTarget();
    const Vec3 way = target ? (target->Position() - who.Position()).Level() : Vec3{};
    if (way != Vec3{}) who.SetRotation(RotateTowards(who.Rotation(), engine::LookRotation(way), Most));
}

void Lunge::operator()(EnemySkillPlan& skill, float elapsed)
{
    if (Turn > 0) TurnTo{Turn}(skill, elapsed);
    SceneObject& who = skill.GetSelf().Object();
    const SceneObject* target = skill.GetTarget();
    if (Most <= 0 || (target && Distance(target->Position(), who.Position()) <= Stop)) return;
    Speed = std::max(Speed + Gain * elapsed, 0.f);
    const float way = std::min(Speed * elapsed, Most);
    Most -= way;
    skill.GetSelf().Agent().Move(who.Forward().Level() * way);
}

void Warn::operator()(EnemySkillPlan&, float) const
{
    SkillUtility::ShowSkillRange(Seconds, Place, SkillDamageCountType::SECTOR, Radius, Angle, engine::Forward);
}

}
