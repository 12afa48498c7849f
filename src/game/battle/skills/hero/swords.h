#pragma once
#include "engine/world/object.h"
#include "game/battle/combat/bullet.h"
#include "game/battle/skills/hero/hero_skill.h"

// Jero's swords that fly without him.
namespace game {

class Role1009;

// One blade of a SwordsStorm. It damages enemies that touch it, until its Damage is reset.
class Effect10092Control : public engine::Component {
public:
    void OnEnter(engine::Collider& other) override;
    Hit Damage; // damage of the blade; null: deals no damage
};

// A storm of blades at one place. One blade after the other stops dealing damage.
class SwordsStorm : public BulletBase {
public:
    static void Show(Vec3 position, const Hit& hit, int blades);

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
};

// A wave of swords, straight ahead.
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
    Cast OwnedCast; // the cast ends when the sword is hidden
};

// A sword that flies to its target, spins there for a while and returns to Jero's hand.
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
    bool FlyTo(Vec3 point, float speed); // returns true when the sword has arrived
    void HitTargets();

    enum class SwordState { Throw, Stay, Back } m_SwordState{};
    Cast m_Cast;
    float m_StayTime = 0, m_DamageTimer = 0;
};

}
