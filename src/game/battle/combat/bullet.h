#pragma once
#include "game/battle/actors/scene_entity.h"
#include "game/battle/combat/damage.h"
#include "game/core/engine_names.h"
#include "game/core/entity_kinds.h"

#include <optional>

namespace engine {
class Collider;
}

namespace game {

class ShotTrace;
struct Blast;

// Data of one shot, missile or bomb. Each kind uses only some of the fields.
class BulletNormalData : public SceneEntityData {
public:
    explicit BulletNormalData(int effectId); // effectId: the effect that shows the bullet

    Hit Damage;               // shared by all shots of an attack; may be null
    float LifeTime = 0;       // seconds until the bullet disappears
    float Speed = 0;          // speed in metres per step
    float Angle = 0;          // direction of the flight: yaw in world space, in degrees
    float MaxFlyDistance = 0; // maximum length of the flight in metres; 0: no limit
    float FollowDistance = 0; // distance to the target in metres at which the bullet starts to follow it; 0: never
    float BackwardReach = 0;  // metres behind its start in which the bullet also hits, for very close targets
    engine::LayerMask TargetMask = 0;
    int HitEffectId = 0;
    int PenetrateNumber = 1; // number of targets that the bullet can hit
    Vec3 TargetPosition;     // point at which the shooter aimed
    Ref<TargetableObject> Target;
    std::vector<Ref<TargetableObject>> TargetList; // targets that a line-shaped shot hits, in this order

    // Values of the bullet's explosion. BombRange: radius in metres.
    float BombRange = 0;
    int BombEffectId = 0, BombSoundId = 0;
    Vec3 BombEffectScale{1, 1, 1};
    int ResidueId = 0;     // residue left on the ground; 0: nothing
    float ActiveDelay = 0; // extra seconds before a thrown toy soldier becomes active
};

// Base class of shots, blades and bombs. They are on the layer "Bullet", for which the engine also finds contacts
// between two steps. From contact to damage:
// 1. OnEnter: the engine reports the touched collider. Breakable things around it take ObsDamageValue.
// 2. HitTarget: for a layer in TargetMask. Each kind of bullet decides here: hit, explode or ignore.
// 3. HitTargetGameObject: finds the hero or enemy that owns the touched object.
// 4. HitTargetableObject: calls HitAsShot, which applies relics and the target's buffs.
// 5. ApplyDamage of the target: defence, shields, loss of HP; for heroes, elites and bosses also the damage number
//    (FlyTextEventArgs).
// 6. hud/head_bars.cpp queues the number, hud/head_bars_view.cpp draws it.
class BulletBase : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Bullet;

protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnEnter(engine::Collider& other) override;

    virtual void HitTarget(engine::SceneObject& object) {}
    void HitAndPenetrate(engine::SceneObject& object); // hits a target, hides the bullet after PenetrateNumber hits
    void HitTargetGameObject(engine::SceneObject& object, const Hit& damage);
    virtual void HitTargetableObject(TargetableObject& target, const Hit& damage);
    void EnemyHitEffect(Vec3 endPoint, int effectId) const;
    // an explosion with the bullet's values; effectLife: seconds
    Blast MakeBlast(Vec3 position, float effectLife) const;

    BulletNormalData& Data() const { return *m_BulletData; }
    virtual float BreakRange() const { return 1; } // metres around a contact in which scene objects are damaged
    bool IsOver() const { return m_LifeTimer > m_BulletData->LifeTime; }

private:
    BulletNormalData* m_BulletData = nullptr;
    float m_LifeTimer = 0;
};

// Turns an object around its vertical axis towards a point, each step by a larger share of the remaining angle.
class SlowTurn {
public:
    void Begin(Vec3 point, float seconds)
    {
        m_Point = point;
        m_Seconds = seconds;
        m_Timer = 0;
    }
    void End() { m_Seconds = 0; }
    void Step(engine::SceneObject& object, float elapsed);

private:
    Vec3 m_Point;
    float m_Seconds = 0, m_Timer = 0;
};

class BulletEntity : public BulletBase { // a bullet that flies straight ahead
protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnHide(bool isShutdown) override;
    void HitTarget(engine::SceneObject& object) override { HitAndPenetrate(object); }

private:
    void FollowTarget(); // turns once towards the target's current position

    const ShotTrace* m_Trace = nullptr; // null: the bullet leaves no trace
    Vec3 m_InitPos;
    float m_BackwardReach = 0;
    bool m_IsFollowing = false;
    SlowTurn m_Turn;
};

class BulletFollow : public BulletBase { // finds its own targets; hidden after its first hit
protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void HitTarget(engine::SceneObject& object) override { HitAndPenetrate(object); }
    void HitTargetableObject(TargetableObject& target, const Hit& damage) override;

private:
    TargetableObject* FindTarget() const;
    Ref<TargetableObject> m_TargetTrans;
    SlowTurn m_Turn;
};

}
