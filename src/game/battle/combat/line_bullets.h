#pragma once
#include "game/battle/combat/bullet.h"

namespace engine {
class Line;
}

namespace game {

// A shot shown as a line from the muzzle to the target. The line hits its targets one after the other, and before it
// is hidden it hits all that are left.
class LineBullet : public BulletBase {
protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnHide(bool isShutdown) override;
    void SetLine(Vec3 from, Vec3 to);
    bool HitNext(); // hits the next target in the list; false: all targets have been hit

private:
    std::vector<engine::Line*> m_LineRenderers;
    size_t m_NextTarget = 0;
};

class BulletLinePenetrate : public LineBullet { // a line that does not move and hits its targets one after the other
protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    float m_WaitTime = 0; // seconds until the next target is hit
};

class BulletLineRenderData : public BulletNormalData {
public:
    using BulletNormalData::BulletNormalData;
    Ref<engine::SceneObject> GunFireTransform; // the muzzle, where the line begins
    int DamageEffectId = 0;                    // id of the effect that the beam shows on its target
};

class BulletLineRender : public LineBullet { // a beam whose ends follow the muzzle and the target
protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    void UpdateLinePositon();
    BulletLineRenderData* m_LineData = nullptr;
};

}
