#pragma once
#include "engine/motion/tween.h"
#include "game/core/engine_names.h"

namespace game {

class RoleBase;

// Moves and turns one hero: the leader by the stick, with legs that fit where it looks. The others walk by their
// agents and are only animated here. All turning is the model's; the hero's root never turns.
class RoleMotionController {
public:
    explicit RoleMotionController(RoleBase& role) : m_Role(role) {}

    void OnFixedUpdate(float elapsed); // each step
    void MoveToDestination(Vec3 destination, float moveSpeed);
    void SetRotateSpeed(float rotateSpeed) { m_RotateSpeed = rotateSpeed; }

    // type −1 looks away
    void TowardsTarget(Vec3 point, int type = 0); // a part of the way
    void TowardsTargetDirectly(Vec3 point);
    void TowardsInput(Scope& scope);

    static Vec3 GetTransformMoveDir(Vec3 moveDir);   // up the stick is up the screen
    static Quat GetTransformTowardsDir(float angle); // the same for an angle of the stick
    void ResetRoleMotionContoller();

private:
    Vec3 GetMoveDirection() const;
    void MoveRun(Vec3 moveDir);
    void MoveAttackRun(Vec3 moveDir);
    void MovePosition(Vec3 moveDir);
    float MoveSpeed() const;

    RoleBase& m_Role;
    int m_AngleState = 0;         // the band in which the legs were last: 1 right, 2 back right, 3 left, 4 back left
    float m_AttackChangeTime = 0; // seconds that he still runs as if shooting
    float m_RotateSpeed = 10;
    float m_Elapsed = 0;
    engine::Tween m_Turn;
    Quat m_TurnTo;
};

}
