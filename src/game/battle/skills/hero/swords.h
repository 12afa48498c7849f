#pragma once
#include "engine/world/object.h"
#include "game/battle/combat/bullet.h"
#include "game/battle/skills/hero/hero_skill.h"

// What Jero's swords do without him.
namespace game {

class Role1009;

// A blade of a storm: hits whoever comes into it, until it is used up.
class Effect10092Control : public engine::Component {
public:
    void OnEnter(engine::Collider& other) override;
    Hit Damage; // none: it hits nobody
};

// Blades that strike a place; one after the other is used up.
class SwordsStorm : public BulletBase {
public:
    static void Show(Vec3 place, const Hit& hit, int blades);

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
};

// A wave of them, straight ahead.
class Swordsmanship : public BulletBase {
public:
    static void Show(const RoleBase& role, const Hit& hit);

protected:
    void OnUpdate(float elapsed, float realElapsed) override;
    void HitTarget(engine::SceneObject& object) override;
};

class WhirlingSwordData : public BulletNormalData {
public:
    using BulletNormalData::BulletNormalData;
    Cast Owner; // it ends with the sword
};

// Flies to its target, whirls there for a while and comes back to his hand.
class WhirlingSword : public BulletBase {
public:
    static void Show(Role1009& role, TargetableObject& target, const Hit& hit, float stayTime, Cast cast);

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnHide(bool isShutdown) override;
    void HitTarget(engine::SceneObject& object) override;
    float BreakRange() const override { return 2.5f; }

private:
    bool FlyTo(Vec3 point, float speed); // true: it is there
    void HitTargets();

    enum class SwordState { Throw, Stay, Back } m_SwordState{};
    Cast m_Cast;
    float m_StayTime = 0, m_DamageTimer = 0;
};

}
