#pragma once
#include "game/battle/actors/scene_entity.h"
#include "game/battle/combat/damage.h"
#include "game/core/kinds.h"
#include "game/core/names.h"

#include <limits>
#include <optional>

namespace engine {
class Collider;
}

namespace game {

// One shot on its way.
class BulletNormalData : public SceneEntityData {
public:
    static constexpr int Unlimited = std::numeric_limits<int>::max();

    explicit BulletNormalData(int effectId); // what it looks like

    Hit Damage;               // shared by all shots of an attack; may be none
    float LifeTime = 0;       // seconds
    float Speed = 0;          // metres a step
    float Angle = 0;          // its yaw in the world
    float MaxFlyDistance = 0; // 0: no limit
    float FollowDistance = 0; // this near to its target it turns towards it; 0: it never does
    float Reach = 0;          // metres behind its start in which it hits too: whoever stands closer than the muzzle
    engine::LayerMask TargetMask = 0;
    int HitEffectId = 0;
    int PenetrateNumber = 1; // targets until it is used up
    Vec3 TargetPosition;     // what was aimed at
    Ref<TargetableObject> Target;
};

// The way of all shots from a touch to a hit.
class BulletBase : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Bullet;

protected:
    void OnInit() override;
    virtual void HitTargetableObject(TargetableObject& target, const Hit& damage);

private:
    static void ProDamageBuff(const TargetableObject& target, DamageInfo& damage); // what its buffs make of a hit
};

// Flies straight on and looks for contacts along its whole step, so that no speed carries it past a target.
class BulletEntity : public BulletBase {
protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    bool Touch(Vec3 from, float length); // false: it is used up
    void FollowTarget(float elapsed);

    BulletNormalData* m_BulletData = nullptr;
    float m_LifeTimer = 0, m_Reach = 0;
    Vec3 m_InitPos;
    std::optional<Vec3> m_FollowPoint; // where its target was when it began to turn; it begins once
    float m_FollowTimer = 0;
    std::vector<Ref<engine::Collider>> m_Touched; // each is met once
};

}
