#pragma once
#include "engine/base/clock.h"
#include "game/battle/skills/enemy/enemy_skill_base_action.h"

#include <optional>

namespace game {

// The main task of an enemy's skill. Plan() lists what happens at which time, in seconds from the beginning; each
// update runs the steps that are due:
//
//     void Plan() override
//     {
//         During(0.5f, 1.2f, Lunge{.Speed = 5, .TurnSpeed = 3});
//         At(0.9f, Strike{.ForwardOffset = 1});
//     }
//
// Status effects set with Hold are removed when the task ends, for whatever reason. Run starts code that outlives the
// task.
class EnemySkillPlan : public Action<Enemy> {
public:
    void OnStart() override;
    Status OnUpdate() override;
    void OnEnd() override;

    Enemy& GetSelf() const { return Self(); }
    virtual const EnemySkillBaseAction* Skill() const = 0; // the setup task of this skill
    SceneObject* GetTarget() const;                        // target chosen by the task Skill(); null: no target

protected:
    virtual void Plan() = 0;

    // `function` takes no parameters, or the skill and the length of a step in seconds.
    template <class F>
    void At(float seconds, F function)
    {
        Add(seconds, seconds, 0, std::move(function));
    }
    template <class F>
    void Every(float interval, float from, float to, F function)
    {
        Add(from, to, interval, std::move(function));
    }
    template <class F>
    void During(float from, float to, F function) // calls `function` each step; from, to: seconds since skill start
    {
        Add(from, to, 0, std::move(function));
    }
    void Hold(StatusEffect effect) { m_Holds.push_back(Self().Hold(effect)); }
    void LeaveFight(); // until the skill ends, nothing can target, hurt or collide with the enemy
    void ShowModel(bool isShown);

private:
    struct StepFunction {
        virtual ~StepFunction() = default;
        virtual void Call(EnemySkillPlan& skill, float elapsed) = 0;
    };
    template <class F>
    struct StepFunctionOf : StepFunction {
        explicit StepFunctionOf(F f) : Function(std::move(f)) {}
        void Call(EnemySkillPlan& skill, float elapsed) override
        {
            if constexpr (std::is_invocable_v<F&>)
                Function();
            else
                Function(skill, elapsed);
        }
        F Function;
    };
    struct Step {
        float Next, To, Interval;
        bool RunsOnce;
        std::shared_ptr<StepFunction> Function;
    };
    template <class F>
    void Add(float from, float to, float interval, F function)
    {
        m_Steps.push_back(
            {from, to, interval, from == to, engine::MakePooled<StepFunctionOf<F>>(std::move(function))});
    }

    void RunDueSteps();

    engine::PooledVector<Step> m_Steps;
    engine::NotCopied<engine::PooledVector<StatusHold>> m_Holds;
    float m_PassedSeconds = 0;
    bool m_IsModelHidden = false;
};

template <class Setup>
class EnemySkill : public EnemySkillPlan {
public:
    engine::TaskRef<Setup> skillData; // the setup task, which has the skill's values
    void Fields(Archive& a) override { a("skillData", skillData); }
    const EnemySkillBaseAction* Skill() const override { return skillData.Get(); }
};

// ---- Steps that many skills use

struct Strike {                // deals damage in the area that the skill's row defines
    std::optional<Vec3> Start; // where the area begins; no value: at the enemy's position when the strike happens
    float ForwardOffset = 0;   // metres by which the area is moved forward
    Vec2 ExtraSize;            // added to radius and angle of the area, or to length and width
    void operator()(EnemySkillPlan& skill, float elapsed) const;
};

struct TurnToTarget {   // turns the enemy towards its target
    float MaxAngle = 3; // maximum angle in degrees by which the enemy turns in each step
    void operator()(EnemySkillPlan& skill, float elapsed) const;
};

struct Lunge {                         // moves the enemy forward, but not through walls
    float Speed = 5, Acceleration = 0; // speed in metres per second; its increase per second
    // turn in degrees per step; distance to the target in metres where the enemy stops
    float TurnSpeed = 0, StopDistance = 1.5f;
    float MaxDistance = 1000;    // maximum length of the move in metres
    bool TurnsAfterStop = true;  // true: the enemy also turns after it has stopped near its target
    float* SavedSpeed = nullptr; // not null: receives the current speed, with which the enemy's next run starts
    float ExtraDistance = 0;     // metres by which RunDistance and ShowWarning make the enemy's run longer
    float RunDistance(const EnemySkillBaseAction& skill, float seconds) const; // metres, if the target does not move
    // Shows a red warning area for `seconds`, on the path from the first hit to the last hit. `first`, `last`:
    // seconds from the start of the enemy's movement to these hits.
    void ShowWarning(const EnemySkillBaseAction& skill, float seconds, float first, float last,
                     float forwardOffset = 0) const;
    void operator()(EnemySkillPlan& skill, float elapsed);
};

// The setup task of a charge, in which the enemy runs and damages everything around itself. The path that the warning
// shows leads through the target's position and ends behind it, so that stepping straight back is no escape. The
// enemy leaves this path when it turns towards a target that moves.
struct Charge : EnemySkillBaseAction {
    float MoveSpeed = 5, RotaSpeed = 3, StopDistance = 1.5f, Acceleration = 0, AtkInterval = 0.4f;
    void ShowWarning(float seconds) override;
    Lunge MakeLunge();

protected:
    virtual float RunTime() const { return SkillTime(); }
    bool StrikesAtOnce = false; // true: first hit when the enemy begins to run; false: AtkInterval seconds later

private:
    Lunge WarningLunge() const;
    std::optional<float> m_RunDistance; // length of the run that the warning shows, in metres; no value: no warning
};

// Repeats a function at an interval. It is used in steps planned with During.
template <class F>
struct Repeat {
    float Interval;
    F Call;
    float Since = 0;
    void operator()(EnemySkillPlan& skill, float elapsed)
    {
        Since += elapsed;
        if (Since < Interval - engine::Clock::TimeTolerance) return;
        Since = 0;
        if constexpr (std::is_invocable_v<F&>)
            Call();
        else
            Call(skill, elapsed);
    }
};
template <class F>
Repeat(float, F) -> Repeat<F>;

struct GroundEffect {        // shows an effect in front of the enemy
    int Effect = 30001;      // id of the effect; 30001: cracks in the ground
    float ForwardOffset = 0; // metres from the enemy to the effect
    float Seconds = 6;
    void operator()(EnemySkillPlan& skill, float elapsed) const;
};

struct WarningArea { // shows a red warning area where an attack will hit
    Vec3 Centre;
    float Seconds = 1, Radius = 1, Angle = 360;
    Vec3 Forward = engine::Forward; // direction from Centre to the middle of the warning area
    void operator()(EnemySkillPlan& skill, float elapsed) const;
};

// Moves the enemy immediately to `position` or the nearest walkable point, at most 3 m away from it.
void Teleport(Enemy& enemy, Vec3 position);

// Makes a random skill of the list ready, as the next one that the enemy uses.
void ChooseNextSkill(Enemy& enemy, const std::vector<int>& nextSkillList);

}
