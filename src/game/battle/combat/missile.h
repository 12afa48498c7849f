#pragma once
#include "game/battle/combat/bullet.h"

namespace game {

class Bullet1011SuperlBombData : public BulletNormalData {
public:
    using BulletNormalData::BulletNormalData;
    int MaxBombEnemy = 0; // maximum number of surviving targets that get a ring, which explodes later
    float BombRadius = 0; // metres: explosion radius of the rings that are attached to targets and explode later
    int BombDamadge = 0;  // damage of the explosion of a ring that the missile has attached to a target
};

// A missile. It explodes when it touches a target or at the end of its flight. It follows a target that is near.
class BulletBomb : public BulletBase {
protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void HitTarget(engine::SceneObject& object) override;

private:
    void FollowTarget();
    void BombInPosition(Vec3 position);
    void AddBombeRing(TargetableObject& target);
    void ShowBody(bool isShown); // shows or hides the missile; its smoke remains a little longer

    Bullet1011SuperlBombData* m_MissileData = nullptr;
    Vec3 m_InitPos;
    bool m_IsFollowing = false, m_IsHited = false;
};

}
