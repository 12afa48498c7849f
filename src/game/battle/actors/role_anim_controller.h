#pragma once
#include "engine/base/living.h"
#include "engine/base/name.h"
#include "game/core/engine_names.h"

namespace engine {
class Animator;
}

namespace game {

// The one place that knows the parameters of the heroes' animator (content/models/hero.json).
class RoleAnimController {
public:
    void RefreshAnimator(engine::Animator* animator);
    engine::Animator* Animator() const { return m_Animator.Get(); }

    void PlayIdle();
    void PlayMove(float moveSpeed, float roleSpeed);         // comes up to its speed
    void PlayMoveDirectly(float moveSpeed, float roleSpeed); // at once
    void PlayAttackMove(float moveSpeedX, float moveSpeedY, float roleSpeed);
    void PlayIdleAttack();
    void PlayDie();
    void PlayRopeDescent(), StopRopeDescent();
    void PlaySkillAttack(), SkillEnd();
    void FireTrigger(); // one shot
    void StartReadyFire(), EndReadyFire();
    void PlayAnimation(engine::Name state, float from); // of the upper body
    void SetPlaySpeed(float speed);
    void SetMoveRoleSpeed(float speed); // metres a second, as roleSpeed above
    float GetAnimatorLength(engine::Name clip) const;
    bool GetIsMove() const;
    float GetSpeedX() const, GetSpeedY() const; // of the legs while he shoots: below 0 to the left, backwards
    void SetAttackMode(int mode);               // which of his blows or hands is next
    void SetShootAngle(float angle);            // degrees to the right of where he looks
    float GetShootAngle() const;
    Routine SmoothIdle(); // comes to a halt little by little
    void ResetMoveState();

private:
    void Blend();

    engine::Ref<engine::Animator> m_Animator;
    float m_speed_x_target = 0, m_speed_y_target = 0; // of the legs while he shoots
    float m_speed_move_target = 0;
};

}
