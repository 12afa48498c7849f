/*
 * Runs an enemy's skill as a list of timed steps and implements the moves, strikes and warnings
 * that such steps use. OnStart lets the skill fill the list, each update calls the steps that are
 * due and then advances the time, and OnEnd undoes temporary changes to the enemy. Steps receive
 * the skill and reach the target and values through its setup task. A charge with a warning hands
 * the length of the warned path to the run that follows.
 */
#include "game/battle/skills/enemy/enemy_skill.h"

#include "engine/base/random.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/skill_manager.h"
#include "game/battle/combat/skill_range.h"
#include "game/data/rows/fighters.h"

namespace game {

void EnemySkillPlan::OnStart()
{
    m_PassedSeconds = 0;
    m_Steps.clear();
    if (Skill()) Plan();
}

Status EnemySkillPlan::OnUpdate()
{
    if (!Skill()) return Status::Failure;
    // Steps run before the time advances, so one planned for 0 is called in the first update.
    RunDueSteps();
    m_PassedSeconds += DeltaTime();
    if (m_PassedSeconds <= Skill()->SkillTime()) return Status::Running;
    m_PassedSeconds = Skill()->SkillTime(); // exactly the skill's end, so that steps planned for that time still run
    RunDueSteps();
    return Status::Success;
}

void EnemySkillPlan::RunDueSteps()
{
    for (size_t i = 0; i < m_Steps.size(); ++i) { // loop by index: a step's function may add steps
        Step& step = m_Steps[i];
        if (step.Next > m_PassedSeconds + engine::Clock::TimeTolerance) continue;
        // An interval of 0 keeps a During step due in each update. Otherwise the next time moves
        // on by one interval: Every with 0.5, from 1 to 2, is due at 1 and 1.5 s, and at 2 s it
        // ends without a call.
        step.Next += step.Interval;
        // This copy keeps the function alive during the call. A function that plans more steps can
        // make m_Steps move its elements, so `step` must not be used after the call.
        const std::shared_ptr<StepFunction> function = step.Function;
        const bool isOver = !step.RunsOnce && m_PassedSeconds > step.To - engine::Clock::TimeTolerance;
        // An empty function marks the step for removal, which waits until the loop is over so that
        // the indexes stay valid.
        if (step.RunsOnce || isOver) step.Function = nullptr;
        if (!isOver) function->Call(*this, DeltaTime());
    }
    std::erase_if(m_Steps, [](const Step& step) { return !step.Function; });
}

void EnemySkillPlan::OnEnd()
{
    m_Steps.clear();
    m_Holds.clear();
    Self().SetPlaySpeed(1);
    if (m_IsModelHidden) ShowModel(true);
}

void EnemySkillPlan::LeaveFight()
{
    for (const StatusEffect effect : {StatusEffect::CannotBeSelected, StatusEffect::CannotBeHurt,
                                      StatusEffect::NoAgent, StatusEffect::NoCollider, StatusEffect::Inactive})
        Hold(effect);
}

void EnemySkillPlan::ShowModel(bool isShown)
{
    // Hides the model by scaling it to zero. Showing it again sets the scale to 1 on each axis,
    // whatever it was before.
    m_IsModelHidden = !isShown;
    if (SceneObject* model = Owner().Find("Model")) model->SetLocalScale(isShown ? Vec3{1, 1, 1} : Vec3{});
}

SceneObject* EnemySkillPlan::GetTarget() const { return Skill() ? Skill()->LockTarget.Get().Get() : nullptr; }

void Strike::operator()(EnemySkillPlan& skill, float) const
{
    const SceneObject& object = skill.GetSelf().Object();
    skill.Skill()->SkillDamage(Start.value_or(object.Position()) + Normalize(object.Forward()) * ForwardOffset,
                               ExtraSize);
}

void TurnToTarget::operator()(EnemySkillPlan& skill, float) const
{
    SceneObject& object = skill.GetSelf().Object();
    const SceneObject* target = skill.GetTarget();
    const Vec3 distance = target ? (target->Position() - object.Position()).Horizontal() : Vec3{};
    // A target on the same horizontal spot gives no direction to look in, so the enemy keeps its
    // rotation.
    if (distance != Vec3{})
        object.SetRotation(RotateTowards(object.Rotation(), engine::LookRotation(distance), MaxAngle));
}

float Lunge::RunDistance(const EnemySkillBaseAction& skill, float seconds) const
{
    const SceneObject* target = skill.LockTarget.Get().Get();
    // Distance under constant acceleration: 5 m/s for 1 s with an increase of 2 gives 5 + 1 = 6 m.
    // For a target 5 m away and a StopDistance of 1.5 m, the result is 3.5 m.
    const float max = std::min(Speed * seconds + Acceleration * seconds * seconds / 2, MaxDistance);
    const float far =
        target ? Distance(target->Position(), skill.GetSelf().Object().Position()) - StopDistance + ExtraDistance
               : max;
    return std::clamp(far, 0.f, max);
}

void Lunge::ShowWarning(const EnemySkillBaseAction& skill, float seconds, float first, float last,
                        float forwardOffset) const
{
    const SceneObject& object = skill.GetSelf().Object();
    const Vec3 forward = Normalize(object.Forward()), from = object.Position() + forward * forwardOffset;
    SkillUtility::ShowSkillPath(seconds, from + forward * RunDistance(skill, first),
                                from + forward * RunDistance(skill, last), skill.DrSkillData()->SkillRange.at(0));
}

void Lunge::operator()(EnemySkillPlan& skill, float elapsed)
{
    SceneObject& object = skill.GetSelf().Object();
    const SceneObject* target = skill.GetTarget();
    const bool isNear = target && Distance(target->Position(), object.Position()) <= StopDistance;
    if (TurnSpeed > 0 && (TurnsAfterStop || !isNear)) TurnToTarget{TurnSpeed}(skill, elapsed);
    if (MaxDistance <= 0 || isNear) return;
    // The limit of 0 makes a braking enemy stop instead of running backwards.
    Speed = std::max(Speed + Acceleration * elapsed, 0.f);
    if (SavedSpeed) *SavedSpeed = Speed;
    const float distance = std::min(Speed * elapsed, MaxDistance);
    // MaxDistance counts down to the length still left, so the same Lunge object has to be kept
    // from step to step.
    MaxDistance -= distance;
    skill.GetSelf().Agent().Move(object.Forward().Horizontal() * distance);
}

Lunge Charge::WarningLunge() const
{
    const float reach = DrSkillData() ? DrSkillData()->SkillRange.at(0) : 0;
    // The run ends behind the target's position, to hit a target that stands still.
    return {.Speed = MoveSpeed,
            .Acceleration = Acceleration,
            .StopDistance = StopDistance,
            .ExtraDistance = 0.9f * reach};
}

// Takes the length that the warning showed, if there is one, and clears it so that the next charge
// is measured anew. StopDistance is 0 because the length already accounts for it. The lunge points
// to MoveSpeed, so this setup task has to outlive it.
Lunge Charge::MakeLunge()
{
    const float distance = m_RunDistance ? *m_RunDistance : WarningLunge().RunDistance(*this, RunTime());
    m_RunDistance = {};
    return {.Speed = MoveSpeed,
            .Acceleration = Acceleration,
            .TurnSpeed = RotaSpeed,
            .StopDistance = 0,
            .MaxDistance = distance,
            .SavedSpeed = &MoveSpeed};
}

void Charge::ShowWarning(float seconds)
{
    const Lunge run = WarningLunge();
    m_RunDistance = run.RunDistance(*this, RunTime());
    // The last hit falls on the last whole interval within the run: 1.5 s with 0.4 s between hits
    // gives 3 * 0.4 = 1.2 s.
    run.ShowWarning(*this, seconds + RunTime(), StrikesAtOnce ? 0 : AtkInterval,
                    std::floor(RunTime() / AtkInterval) * AtkInterval);
}

void WarningArea::operator()(EnemySkillPlan&, float) const
{
    SkillUtility::ShowSkillRange(Seconds, Centre, SkillDamageCountType::SECTOR, Radius, Angle, Forward);
}

void GroundEffect::operator()(EnemySkillPlan& skill, float) const
{
    const SceneObject& object = skill.GetSelf().Object();
    The<EffectManager>().AddGameEffect(Effect, Seconds,
                                       object.Position() + Normalize(object.Forward()) * ForwardOffset);
}

void Teleport(Enemy& enemy, Vec3 position)
{
    SceneObject& object = enemy.Object();
    // Without a walkable point in range the enemy stays where it is.
    object.SetPosition(The<engine::Navigation>().Nearest(position, 3).value_or(object.Position()));
}

void ChooseNextSkill(Enemy& enemy, const std::vector<int>& nextSkillList)
{
    // An empty list gives the id 0, which goes through the same check as a drawn id.
    const int next = nextSkillList.empty() ? 0 : The<engine::Random>().OneOf(nextSkillList);
    if (enemy.Skills().HasSkill(next))
        enemy.Skills().SetNextValidDisposeSkill(next);
    else
        LogOnce(engine::Level::Warning, "{0}: skill {1} missing, not used next", enemy.GetEnemyData().ClassName,
                next);
}

}
