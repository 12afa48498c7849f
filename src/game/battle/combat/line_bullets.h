#pragma once
#include "game/battle/combat/bullet.h"

namespace engine {
class Line;
}

namespace game {

// Drawn from the muzzle to the target for a moment. The hit lands when it ends, however it ends.
class LineBullet : public BulletBase {
protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnHide(bool isShutdown) override;
    void SetLine(Vec3 from, Vec3 to);
    bool HitNext(); // of its targets; false: all are hit

private:
    std::vector<engine::Line*> m_LineRenderers;
    size_t m_Next = 0;
};

class BulletLinePenetrate : public LineBullet { // stays where it was drawn, until the last of its targets is hit
protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    float m_WaitTime = 0; // until the next one is hit
};

class BulletLineRenderData : public BulletNormalData {
public:
    using BulletNormalData::BulletNormalData;
    Ref<engine::SceneObject> GunFireTransform; // the muzzle
    int DamageEffectId = 0;                    // on the target
};

class BulletLineRender : public LineBullet { // a beam between two who move
protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    void UpdateLinePositon();
    BulletLineRenderData* m_LineData = nullptr;
};

}
