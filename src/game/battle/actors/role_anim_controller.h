#pragma once
#include "engine/base/name.h"
#include "engine/base/ref.h"
#include "game/core/engine_names.h"

namespace engine {
class Animator;
}

namespace game {

// Sets the parameters of the heroes' animator, which content/models/hero.json defines. No other code uses them.
class RoleAnimController {
public:
    void RefreshAnimator(engine::Animator* animator);
    engine::Animator* Animator() const { return m_Animator.Get(); }

    void PlayIdle();
    void PlayMove(float moveSpeed, float roleSpeed);         // the legs speed up gradually
    void PlayMoveDirectly(float moveSpeed, float roleSpeed); // the legs reach `moveSpeed` at once, not gradually
    void PlayAttackMove(float moveSpeedX, float moveSpeedY, float roleSpeed);
    void PlayIdleAttack();
    void PlayDie();
    void PlayRopeDescent();
    void StopRopeDescent();
    void PlaySkillAttack();
    void PlaySkill(engine::Name trigger); // for heroes with several skills: Skill2, Skill3 or Skill4
    void SkillEnd();                      // ends the clip of the skill that plays now
    void FireTrigger();                   // plays the clip of one shot
    void StartReadyFire();
    void EndReadyFire();
    void PlayAnimation(engine::Name state, float startTime); // plays a state of the animator's upper body
    void SetPlaySpeed(float speed);
    void SetMoveRoleSpeed(float speed); // fits the leg animation to this speed in metres per second
    float GetAnimatorLength(engine::Name clip) const;
    bool GetIsMove() const;
    float GetSpeedX() const; // speed of the hero's legs while he shoots; negative: left, backwards
    float GetSpeedY() const;
    void SetAttackMode(int mode);    // chooses the hand or stroke of the next attack
    void SetShootAngle(float angle); // degrees to the right of the model's direction
    float GetShootAngle() const;
    Routine SmoothIdle(); // the legs slow down gradually
    void ResetMoveState();

private:
    void ApplyLegSpeeds();

    engine::Ref<engine::Animator> m_Animator;
    float m_speed_x_target = 0, m_speed_y_target = 0; // leg speeds while the hero shoots
    float m_speed_move_target = 0;
};

}
