#pragma once
#include "engine/base/living.h"
#include "engine/base/name.h"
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
    void PlayMove(float moveSpeed, float roleSpeed);         // accelerates gradually
    void PlayMoveDirectly(float moveSpeed, float roleSpeed); // full speed immediately
    void PlayAttackMove(float moveSpeedX, float moveSpeedY, float roleSpeed);
    void PlayIdleAttack();
    void PlayDie();
    void PlayRopeDescent(), StopRopeDescent();
    void PlaySkillAttack(), SkillEnd();
    void FireTrigger(); // animates one shot
    void StartReadyFire(), EndReadyFire();
    void PlayAnimation(engine::Name state, float from); // state of the upper body
    void SetPlaySpeed(float speed);
    void SetMoveRoleSpeed(float speed); // metres per second, like roleSpeed above
    float GetAnimatorLength(engine::Name clip) const;
    bool GetIsMove() const;
    float GetSpeedX() const, GetSpeedY() const; // of the legs while he shoots; negative: left, backwards
    void SetAttackMode(int mode);               // which hand or stroke is next
    void SetShootAngle(float angle);            // degrees to the right of his model's direction
    float GetShootAngle() const;
    Routine SmoothIdle(); // slows down gradually
    void ResetMoveState();

private:
    void Blend();

    engine::Ref<engine::Animator> m_Animator;
    float m_speed_x_target = 0, m_speed_y_target = 0; // of the legs while he shoots
    float m_speed_move_target = 0;
};

}
