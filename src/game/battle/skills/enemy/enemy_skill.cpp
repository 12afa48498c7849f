#include "game/battle/skills/enemy/enemy_skill.h"

#include "engine/base/random.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/skill_range.h"
#include "game/battle/combat/skill_slots.h"
#include "game/data/rows/fighters.h"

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
    RunDueSteps();
    m_Seconds += Delta();
    if (m_Seconds <= Skill()->SkillTime()) return Status::Running;
    m_Seconds = Skill()->SkillTime(); // exactly the skill's end, so that steps planned for that time still run
    RunDueSteps();
    return Status::Success;
}

void EnemySkillPlan::RunDueSteps()
{
    for (size_t i = 0; i < m_Steps.size(); ++i) { // loop by index: a step's function may add steps
        Step& step = m_Steps[i];
        if (step.Next > m_Seconds + engine::Clock::TimeTolerance) continue;
        step.Next += step.Interval;
        const std::shared_ptr<StepFunction> function = step.Function;
        const bool isOver = !step.IsMoment && m_Seconds > step.To - engine::Clock::TimeTolerance;
        if (step.IsMoment || isOver) step.Function = nullptr;
        if (!isOver) function->Call(*this, Delta());
    }
    std::erase_if(m_Steps, [](const Step& step) { return !step.Function; });
}

void EnemySkillPlan::OnEnd()
{
    m_Steps.clear();
    m_HeldStates.clear();
    Self().SetPlaySpeed(1);
    if (m_IsModelHidden) ShowModel(true);
}

void EnemySkillPlan::LeaveFight()
{
    for (const Held what :
         {Held::CannotBeSelected, Held::CannotBeHurt, Held::NoAgent, Held::NoCollider, Held::Inactive})
        Take(what);
}

void EnemySkillPlan::ShowModel(bool isShown)
{
    m_IsModelHidden = !isShown;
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

float Lunge::RunDistance(const EnemySkillBaseAction& skill, float seconds) const
{
    const SceneObject* target = skill.LockTarget.Get().Get();
    const float most = std::min(Speed * seconds + Gain * seconds * seconds / 2, Most);
    const float far =
        target ? Distance(target->Position(), skill.GetSelf().Object().Position()) - Stop + Beyond : most;
    return std::clamp(far, 0.f, most);
}

void Lunge::Announce(const EnemySkillBaseAction& skill, float seconds, float first, float last, float ahead) const
{
    const SceneObject& who = skill.GetSelf().Object();
    const Vec3 forward = Normalize(who.Forward()), from = who.Position() + forward * ahead;
    SkillUtility::ShowSkillPath(seconds, from + forward * RunDistance(skill, first),
                                from + forward * RunDistance(skill, last), skill.DrSkillData()->SkillRange.at(0));
}

void Lunge::operator()(EnemySkillPlan& skill, float elapsed)
{
    SceneObject& who = skill.GetSelf().Object();
    const SceneObject* target = skill.GetTarget();
    const bool isNear = target && Distance(target->Position(), who.Position()) <= Stop;
    if (Turn > 0 && (TurnsNear || !isNear)) TurnTo{Turn}(skill, elapsed);
    if (Most <= 0 || isNear) return;
    Speed = std::max(Speed + Gain * elapsed, 0.f);
    if (SavedSpeed) *SavedSpeed = Speed;
    const float way = std::min(Speed * elapsed, Most);
    Most -= way;
    skill.GetSelf().Agent().Move(who.Forward().Level() * way);
}

Lunge Charge::AnnouncedRun() const
{
    const float reach = DrSkillData() ? DrSkillData()->SkillRange.at(0) : 0;
    // The run ends behind the target's position, to hit a target that stands still.
    return {.Speed = MoveSpeed, .Gain = Acceleration, .Stop = StopDistance, .Beyond = 0.9f * reach};
}

Lunge Charge::Run()
{
    const float way = m_RunDistance ? *m_RunDistance : AnnouncedRun().RunDistance(*this, RunTime());
    m_RunDistance = {};
    return {.Speed = MoveSpeed,
            .Gain = Acceleration,
            .Turn = RotaSpeed,
            .Stop = 0,
            .Most = way,
            .SavedSpeed = &MoveSpeed};
}

void Charge::Announce(float seconds)
{
    const Lunge run = AnnouncedRun();
    m_RunDistance = run.RunDistance(*this, RunTime());
    run.Announce(*this, seconds + RunTime(), StrikesAtOnce ? 0 : AtkInterval,
                 std::floor(RunTime() / AtkInterval) * AtkInterval);
}

void Warn::operator()(EnemySkillPlan&, float) const
{
    SkillUtility::ShowSkillRange(Seconds, Place, SkillDamageCountType::SECTOR, Radius, Angle, Ahead);
}

void Show::operator()(EnemySkillPlan& skill, float) const
{
    const SceneObject& who = skill.GetSelf().Object();
    The<EffectManager>().AddGameEffect(Effect, Seconds, who.Position() + Normalize(who.Forward()) * Ahead);
}

void Teleport(Enemy& enemy, Vec3 place)
{
    SceneObject& who = enemy.Object();
    who.SetPosition(The<engine::Navigation>().Nearest(place, 3).value_or(who.Position()));
}

void ChooseNextSkill(Enemy& enemy, const std::vector<int>& nextSkillList)
{
    const int next = nextSkillList.empty() ? 0 : The<engine::Random>().OneOf(nextSkillList);
    if (enemy.Skills().HasSkill(next))
        enemy.Skills().SetNextValidDisposeSkill(next);
    else
        LogOnce(engine::Level::Warning, "{0}: skill {1} missing, not used next", enemy.GetEnemyData().ClassName,
                next);
}

}
