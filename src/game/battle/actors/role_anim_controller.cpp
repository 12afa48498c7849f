/*
 * Turns movement, attack and skill calls into animator parameters. The m_speed fields hold
 * smoothed values that approach the wanted ones a little with each call, so PlayMove and
 * PlayAttackMove have to be called repeatedly while the hero moves. The other methods use the
 * animator from RefreshAnimator without a check, so it must be valid before they are called.
 */
#include "game/battle/actors/role_anim_controller.h"

#include "engine/motion/animator.h"

#include <cmath>

namespace game {

namespace {
const engine::Name IS_DEAD{"IsDead"}, IS_ATTACK{"IsAttack"}, IS_MOVE{"IsMove"}, IS_ROPE_DESCENT{"IsRopeDescent"},
    SKILL_TRIGGER{"SkillTrigger"}, SKILL_END{"SkillEnd"}, ATTACK_MOVE_SPEED_X{"AttackMoveSpeedX"},
    ATTACK_MOVE_SPEED_Y{"AttackMoveSpeedY"}, MOVE_SPEED{"MoveSpeed"}, MOVE_ROLE_SPEED{"MoveRoleSpeed"},
    ATTACK_TIGER{"AttackTrigger"}, START_READY{"StartReadyFire"}, END_READY{"EndReadyFire"},
    ATTACK_MODE{"AttackMode"}, SHOOT_ANGLE{"ShootAngle"};

constexpr float StrideSpeed = 3.5f; // speed in metres per second at which the clips play normally
constexpr float BlendStep = 0.095f; // largest change of the legs' forward or sideways speed (−1 to 1) per call

// Returns the next sideways speed of the legs. Skips values near 0, at which the legs would stand still.
float NextSidewaysSpeed(float now, float wanted, float forward)
{
    // Holds the value once it is within one step, so it settles near the wanted speed instead of
    // swinging around it: 0.965 stays for a wanted 1.
    if (std::abs(wanted - now) <= BlendStep) return now;
    const float side = wanted > now ? 1.f : -1.f;
    now += side * BlendStep;
    if (now * side >= 1) return side;
    // From 0 towards 1 with no forward speed, the first step gives 0.095, which becomes 0.3, and
    // the next gives 0.395. From 0.35 towards −1, the step to 0.255 becomes −0.3.
    return std::abs(now) <= 0.3f && std::abs(forward) <= 0.3f ? side * 0.3f : now;
}

float NextForwardSpeed(float now, float wanted)
{
    if (std::abs(wanted - now) <= BlendStep) return now;
    return std::clamp(now + (wanted > now ? BlendStep : -BlendStep), -1.f, 1.f);
}
}

void RoleAnimController::RefreshAnimator(engine::Animator* animator) { m_Animator = animator; }

void RoleAnimController::PlayIdle()
{
    // Lets the next PlayMove build up from a standstill.
    m_speed_move_target = 0;
    m_Animator->Set(IS_ATTACK, false);
    m_Animator->Set(IS_MOVE, false);
    m_Animator->Set(MOVE_SPEED, 0);
}

void RoleAnimController::PlayMove(float moveSpeed, float roleSpeed)
{
    const float gap = moveSpeed - m_speed_move_target;
    // Each call closes a fifth of the gap: from 0 to 1 gives 0.2, 0.36, 0.488. A gap of at most
    // 0.001 is closed at once, as such steps alone would only creep closer.
    m_speed_move_target = std::abs(gap) > 0.001f ? m_speed_move_target + gap * 0.2f : moveSpeed;
    PlayMoveDirectly(m_speed_move_target, roleSpeed);
}

void RoleAnimController::PlayMoveDirectly(float moveSpeed, float roleSpeed)
{
    m_Animator->Set(IS_ATTACK, false);
    m_Animator->Set(IS_MOVE, true);
    SetMoveRoleSpeed(roleSpeed);
    m_Animator->Set(MOVE_SPEED, moveSpeed);
}

void RoleAnimController::PlayAttackMove(float moveSpeedX, float moveSpeedY, float roleSpeed)
{
    // The length of the input is dropped: (3, 4) becomes (0.6, 0.8). The pace of the clips comes
    // from roleSpeed.
    const engine::Vec2 direction = engine::Normalize(engine::Vec2{moveSpeedX, moveSpeedY});
    m_speed_x_target = NextSidewaysSpeed(m_speed_x_target, direction.X, direction.Y);
    m_speed_y_target = NextForwardSpeed(m_speed_y_target, direction.Y);
    m_Animator->Set(IS_MOVE, true);
    SetMoveRoleSpeed(roleSpeed);
    ApplyLegSpeeds();
    m_Animator->Set(IS_ATTACK, true);
}

void RoleAnimController::PlayIdleAttack()
{
    m_Animator->Set(IS_ATTACK, true);
    m_Animator->Set(IS_MOVE, false);
    // Fades the legs out, 1 to 0.8 to 0.64, and keeps the values so that PlayAttackMove goes on
    // from there.
    m_speed_x_target *= 0.8f;
    m_speed_y_target *= 0.8f;
    ApplyLegSpeeds();
}

void RoleAnimController::ApplyLegSpeeds()
{
    m_Animator->Set(ATTACK_MOVE_SPEED_X, m_speed_x_target);
    m_Animator->Set(ATTACK_MOVE_SPEED_Y, m_speed_y_target);
}

void RoleAnimController::PlayDie() { m_Animator->Set(IS_DEAD, true); }
void RoleAnimController::PlayRopeDescent() { m_Animator->Set(IS_ROPE_DESCENT, true); }
void RoleAnimController::StopRopeDescent() { m_Animator->Set(IS_ROPE_DESCENT, false); }
void RoleAnimController::PlaySkillAttack() { PlaySkill(SKILL_TRIGGER); }
void RoleAnimController::FireTrigger() { m_Animator->Trigger(ATTACK_TIGER); }
void RoleAnimController::StartReadyFire() { m_Animator->Trigger(START_READY); }
void RoleAnimController::EndReadyFire() { m_Animator->Trigger(END_READY); }

void RoleAnimController::PlaySkill(engine::Name trigger)
{
    m_Animator->ResetTrigger(SKILL_END); // still set if SkillEnd was called when no skill's clip was playing
    m_Animator->Trigger(trigger);
}

void RoleAnimController::SkillEnd()
{
    // A trigger that is still pending could start the skill's clip after its end.
    m_Animator->ResetTrigger(SKILL_TRIGGER);
    m_Animator->Trigger(SKILL_END);
}

void RoleAnimController::PlayAnimation(engine::Name state, float startTime) { m_Animator->Play(state, 1, startTime); }
void RoleAnimController::SetPlaySpeed(float speed) { m_Animator->SetSpeed(speed); }
// A speed of 7 gives 2, so the clips play twice as fast.
void RoleAnimController::SetMoveRoleSpeed(float speed) { m_Animator->Set(MOVE_ROLE_SPEED, speed / StrideSpeed); }
float RoleAnimController::GetAnimatorLength(engine::Name clip) const { return m_Animator->Length(clip); }
bool RoleAnimController::GetIsMove() const { return m_Animator->Value(IS_MOVE) != 0; }
void RoleAnimController::SetAttackMode(int mode) { m_Animator->Set(ATTACK_MODE, float(mode)); }
void RoleAnimController::SetShootAngle(float angle) { m_Animator->Set(SHOOT_ANGLE, angle); }
float RoleAnimController::GetShootAngle() const { return m_Animator->Value(SHOOT_ANGLE); }
float RoleAnimController::GetSpeedX() const { return m_Animator->Value(ATTACK_MOVE_SPEED_X); }
float RoleAnimController::GetSpeedY() const { return m_Animator->Value(ATTACK_MOVE_SPEED_Y); }

Routine RoleAnimController::SmoothIdle()
{
    // From 0.5 the values are 0.3, 0.1 and 0, and the move flag stays on until then. PlayMove
    // writes the same field, so a call in between raises it again and prolongs the loop.
    while (m_speed_move_target > 0) {
        m_speed_move_target = std::max(m_speed_move_target - 0.2f, 0.f);
        m_Animator->Set(MOVE_SPEED, m_speed_move_target);
        co_await Seconds(0.01f);
    }
    m_Animator->Set(IS_ATTACK, false);
    m_Animator->Set(IS_MOVE, false);
}

void RoleAnimController::ResetMoveState()
{
    // Cleared along with the animator's values, or the next call would blend on from the old
    // speeds.
    m_speed_x_target = m_speed_y_target = m_speed_move_target = 0;
    m_Animator->Set(MOVE_SPEED, 0);
    m_Animator->Set(IS_MOVE, false);
    ApplyLegSpeeds();
}

}
