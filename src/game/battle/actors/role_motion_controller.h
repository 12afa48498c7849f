#pragma once
#include "engine/motion/tween.h"
#include "game/core/engine_names.h"

namespace game {

class RoleBase;

// Moves and turns a hero. The leader follows the stick, and his leg animation matches the direction in which he
// looks. Navigation agents move the other heroes. Only the model turns, never the hero's root object.
class RoleMotionController {
public:
    explicit RoleMotionController(RoleBase& role) : m_Role(role) {}

    void OnFixedUpdate(float elapsed); // called in each step
    void MoveToDestination(Vec3 destination, float moveSpeed);
    void SetRotateSpeed(float rotateSpeed) { m_RotateSpeed = rotateSpeed; }

    // type −1: turns the hero away from the point
    void TowardsTarget(Vec3 point, int type = 0); // turns the hero by a part of the angle to the point
    void TowardsTargetDirectly(Vec3 point);
    void TowardsInput(Scope& scope);

    static Vec3 GetTransformMoveDir(Vec3 moveDir); // stick direction → direction in the scene, as seen by the camera
    static Quat GetTransformTowardsDir(float angle); // stick angle in degrees → rotation in the scene
    void ResetRoleMotionContoller();

private:
    Vec3 GetMoveDirection() const;
    void MoveRun(Vec3 moveDir);
    void MoveAttackRun(Vec3 moveDir);
    void MovePosition(Vec3 moveDir);
    float MoveSpeed() const;

    RoleBase& m_Role;
    int m_AngleState = 0;         // last leg animation: 1: right, 2: back right, 3: left, 4: back left
    float m_AttackChangeTime = 0; // seconds for which the legs still use the shooting animation
    float m_RotateSpeed = 10;
    float m_Elapsed = 0;
    engine::Tween m_TurnTween;
    Quat m_TurnTo;
};

}
