/*
 * Turns stick input or the leader's position into a direction, and each fixed step uses it to
 * choose between a plain run and a run with shooting legs. Both end in MovePosition, which pushes
 * only the leader's agent; for the other heroes they just drive the animation. Turning is
 * separate: it rotates the model either at once, by a share per call, or with a tween. The three
 * turning methods share that tween, so each one stops it before it sets a new rotation.
 */
#include "game/battle/actors/role_motion_controller.h"

#include "engine/base/clock.h"
#include "engine/world/navigation.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/core/enums/fighting.h"
#include "game/core/input_manager.h"
#include "game/core/test_component.h"
#include "game/data/config/game_config.h"

#include <cmath>
#include <optional>

namespace game {

namespace {
float CameraAngle()
{
    return float(The<GameConfigComponent>().BattleConfigInfo().GetYAngleOffset(The<BattleManager>().CameraPosType()));
}
}

Vec3 RoleMotionController::GetTransformMoveDir(Vec3 moveDir) { return engine::Euler(0, CameraAngle(), 0) * moveDir; }
Quat RoleMotionController::GetTransformTowardsDir(float angle) { return engine::Euler(0, angle + CameraAngle(), 0); }

float RoleMotionController::MoveSpeed() const
{
    return IsOn(&Test::TestComponent::IsTestRoleMoveSpeed) ? The<Test::TestComponent>().TestRoleMoveSpeed
                                                           : m_Role.GetRoleData().MoveSpeed();
}

// The leader's direction keeps the stick's length, while another hero gets a unit vector towards
// the leader, or zero if there is none.
Vec3 RoleMotionController::GetMoveDirection() const
{
    if (m_Role.IsMainRole) {
        const Vec2 stick = The<InputManager>().GetAxisXY();
        return GetTransformMoveDir({stick.X, 0, stick.Y});
    }
    const RoleBase* leader = The<BattleManager>().GetMainRole();
    return leader ? engine::Normalize(leader->Object().Position() - m_Role.Object().Position()) : Vec3{};
}

void RoleMotionController::OnFixedUpdate(float elapsed)
{
    m_Elapsed = elapsed;
    if (!m_Role.IsActive() || !m_Role.IsMoving()) return;
    bool isPlainRun = m_Role.MoveType == MoveType::Run;
    // After a run with another move type, the shooting legs stay for about one more second of
    // plain running. The time counts down only while the hero moves, so standing still pauses it.
    if (isPlainRun && m_AttackChangeTime > 0) {
        m_AttackChangeTime -= elapsed;
        isPlainRun = m_AttackChangeTime < 0;
    }
    const Vec3 direction = GetMoveDirection();
    if (isPlainRun) return MoveRun(direction);
    // Refilled in each step that is not a plain run, so the second starts when shooting ends.
    if (m_Role.MoveType != MoveType::Run) m_AttackChangeTime = 1;
    MoveAttackRun(direction);
}

void RoleMotionController::MoveRun(Vec3 moveDir)
{
    m_Role.AnimController().PlayMove(1, MoveSpeed());
    m_Role.SetAttackState(false);
    MovePosition(moveDir);
}

// Finds the side on which a hero can pass a narrow obstacle. Empty: the obstacle is too wide, for example a wall.
static std::optional<Vec3> FindWayAround(Vec3 from, Vec3 direction)
{
    // Metres. Checks points in front of the hero, from his middle to the largest offset on each side.
    constexpr float Step = 0.2f, MaxSideOffset = 0.8f, ForwardOffset = 0.4f;
    // The direction turned by 90 degrees in the ground plane: {0, 0, 1} gives {1, 0, 0}. Small
    // offsets are tried first, so the shortest detour wins.
    const Vec3 across{direction.Z, 0, -direction.X};
    for (float sideOffset = Step; sideOffset <= MaxSideOffset; sideOffset += Step) {
        for (const float side : {1.f, -1.f}) {
            const Vec3 position = from + across * (side * sideOffset) + direction * ForwardOffset;
            const auto free = The<engine::Navigation>().Nearest(position, 0.06f);
            // The point counts as free only if walkable ground lies almost exactly there. Height
            // is ignored, so a slope does not block the way.
            if (free && Distance(free->Horizontal(), position.Horizontal()) < 0.06f) return across * side;
        }
    }
    return std::nullopt;
}

void RoleMotionController::MovePosition(Vec3 moveDir)
{
    if (!m_Role.IsMainRole || moveDir == Vec3{}) return;
    // Only the direction of the stick counts here; a half-tilted stick moves the leader at full
    // speed.
    const Vec3 direction = engine::Normalize(moveDir);
    const float step = MoveSpeed() * m_Role.GetRoleData().MoveSpeedMultiple() * m_Elapsed;
    // Enough progress means more than a fifth of the step along the wanted direction. With speed
    // 5, multiple 1 and 0.02 seconds the step is 0.1, so 0.02 must be exceeded; otherwise the
    // leader is treated as blocked.
    if (Dot(m_Role.NavMeshAgent().Move(direction * step), direction) > step * 0.2f) return;
    // walk around a narrow obstacle
    if (const auto sideDirection = FindWayAround(m_Role.Object().Position(), direction))
        m_Role.NavMeshAgent().Move(*sideDirection * step);
}

// Chooses the leg animation: forwards, backwards or sideways. It changes only when the direction changes clearly.
void RoleMotionController::MoveAttackRun(Vec3 moveDir)
{
    MovePosition(moveDir);
    const float angle = engine::SignedAngle(m_Role.GetRoleAngleGameObj().Forward(), moveDir, engine::Up);
    const float side = std::abs(angle);
    Vec2 legs;
    if (side > 90 && side < 135) {
        const int across = angle > 0 ? 1 : 3, back = across + 1;
        // The border between sideways and backwards depends on the last state, which stops the
        // legs from flickering. From a neutral state, 110 degrees is below 112 and gives sideways;
        // that then holds up to 117. Once backwards, the legs stay so until the angle falls below
        // 107.
        const float edge = m_AngleState == across ? 117.f : m_AngleState == back ? 107.f : 112.f;
        if (side != edge) {
            m_AngleState = side < edge ? across : back;
            legs = side < edge ? Vec2{1, 0} : Vec2{0.7f, -0.7f};
            if (angle < 0) legs.X = -legs.X;
        }
    } else {
        m_AngleState = 0;
        const float length = engine::Length(moveDir), radians = engine::Radians(angle);
        // Outside that range the legs blend freely: with full length, 0 degrees gives {0, 1} and
        // 90 degrees gives {1, 0}.
        legs = {length * std::sin(radians), length * std::cos(radians)};
    }
    m_Role.AnimController().PlayAttackMove(legs.X, legs.Y, MoveSpeed());
    m_Role.SetAttackState(true);
}

void RoleMotionController::MoveToDestination(Vec3 destination, float moveSpeed)
{
    m_Role.NavMeshAgent().SetSpeed(moveSpeed);
    m_Role.NavMeshAgent().SetDestination(destination);
    m_Role.AnimController().PlayMoveDirectly(1, moveSpeed);
    m_Role.SetAttackState(false);
}

void RoleMotionController::TowardsTarget(Vec3 point, int type)
{
    m_TurnTween.Kill();
    engine::SceneObject& model = m_Role.GetRoleAngleGameObj();
    Vec3 offset = (point - m_Role.Object().Position()).Horizontal();
    if (offset == Vec3{}) return;
    if (type < 0) offset = -offset;
    // The share applies to the angle that is left, so the turn slows down near its end and needs
    // repeated calls. Speed 10 and 0.02 seconds turn the model by a fifth; the clamp prevents
    // overshooting in long frames.
    const float share = m_RotateSpeed * The<engine::Clock>().Elapsed();
    model.SetRotation(engine::Slerp(model.Rotation(), engine::LookRotation(offset), engine::Clamp01(share)));
}

void RoleMotionController::TowardsTargetDirectly(Vec3 point)
{
    m_TurnTween.Kill();
    const Vec3 offset = (point - m_Role.Object().Position()).Horizontal();
    if (offset != Vec3{}) m_Role.GetRoleAngleGameObj().SetRotation(engine::LookRotation(offset));
}

void RoleMotionController::TowardsInput(Scope& scope)
{
    const Vec2 stick = The<InputManager>().GetAxisXY();
    if (stick == Vec2{}) return;
    // The stick's X comes first, so that up is 0 degrees and right is 90.
    const Quat wanted = GetTransformTowardsDir(engine::Degrees(std::atan2(stick.X, stick.Y)));
    engine::SceneObject& model = m_Role.GetRoleAngleGameObj();
    // A running turn is compared by its goal, not by the model's present rotation. Otherwise each
    // call with a steady stick would restart the 0.4 seconds.
    if (m_TurnTween.IsPlaying() ? engine::Angle(wanted, m_TurnTo) < 0.5f
                                : engine::Angle(wanted, model.Rotation()) < 0.5f)
        return;
    m_TurnTween.Kill();
    m_TurnTo = wanted;
    m_TurnTween = engine::TurnTo(scope, model, wanted, 0.4f);
}

void RoleMotionController::ResetRoleMotionContoller()
{
    m_TurnTween.Kill();
    // The next sideways run starts again from the neutral border of 112 degrees.
    m_AngleState = 0;
}

}
