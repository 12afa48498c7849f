#pragma once
#include "game/battle/combat/bullet.h"

namespace game {

class Bullet1011SuperlBombData : public BulletNormalData {
public:
    using BulletNormalData::BulletNormalData;
    int MaxBombEnemy = 0; // so many survivors get a ring, which bursts later:
    float BombRadius = 0; // … how wide
    int BombDamadge = 0;  // … how hard
};

// Goes off at whom it touches, or at the end of its way. Near its target it follows it.
class BulletBomb : public BulletBase {
protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void HitTarget(engine::SceneObject& object) override;

private:
    void FollowTarget();
    void BombInPosition(Vec3 place);
    void AddBombeRing(TargetableObject& target);
    void ShowBody(bool isShown); // its first child; the smoke stays a little longer

    Bullet1011SuperlBombData* m_MissileData = nullptr;
    Vec3 m_InitPos;
    bool m_IsFollowing = false, m_IsHited = false;
};

}
