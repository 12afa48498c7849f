#pragma once
#include "game/battle/combat/bullet.h"

// Bombs, mines and other weapons that are thrown in an arc or lie on the ground.
namespace game {

// A bomb that can be thrown or placed. While it is armed, it explodes when a target touches it; in any case it
// explodes when its lifetime ends. ClearBattleEvent removes it without an explosion.
class ThrownWeapon : public BulletBase {
protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void HitTarget(engine::SceneObject& object) override;

    void Throw(Vec3 velocity, bool isStoppedByObstacles = true); // false: the bomb flies through houses and cars
    void ThrowTo(Vec3 goal, float upSpeed); // throws the bomb so that it lands at `goal`; up: metres per second
    void StopFlight(bool isArmed);          // ends the flight; isArmed: the bomb explodes when a target touches it
    bool IsFlying() const { return m_FlyTime >= 0; }
    bool IsArmed() const { return m_IsArmed; }
    virtual void OnLanded() { StopFlight(true); }
    virtual void Explode(Vec3 position); // the bomb explodes with the values in Data(), then disappears

    float m_GroundHeight = 0.2f; // height in metres below which the bomb has landed

private:
    void ExplodeOnce(Vec3 position);
    engine::Body* m_Rigibody = nullptr;
    engine::Collider* m_Collider = nullptr;
    float m_FlyTime = -1;
    bool m_IsArmed = false, m_HasExploded = false;
};

struct BoomInfo { // a bomb on the ground; boomID: entity id of the bomb
    int boomID = 0;
    Vec3 position;
};
// A hero with a list of the bombs that he has placed. A bomb removes itself from the list when it is hidden.
class IBombOwner {
public:
    virtual ~IBombOwner() = default;
    std::vector<BoomInfo> Bombs;
};

// A mine. With speed 0 it lies armed at its position. With a higher speed it is thrown and explodes only when its
// lifetime ends. If its hero has skill 10173, an explosion may create smaller mines.
class Bomb : public ThrownWeapon {
protected:
    void OnShow(engine::EntityData& data) override;
    void OnHide(bool isShutdown) override;
    void OnLanded() override { StopFlight(false); }
    void Explode(Vec3 position) override;

private:
    void BombSplitUp();
};

// A large cake that explodes in the air and throws eleven small cakes (CakeBomb) around itself.
class CakeBombThrow : public ThrownWeapon {
protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;

private:
    void ThrowCakes(int count, float distance);
    engine::SceneObject* m_ReleaseTran = nullptr;
};

class CakeBomb : public ThrownWeapon { // a small cake, thrown by CakeBombThrow
protected:
    void OnShow(engine::EntityData& data) override;
};

// A bomb that runs to the nearest enemy after it has landed.
class WalkingBomb : public ThrownWeapon {
protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnLanded() override { StopFlight(false); }
    virtual void StartSearch(); // arms the bomb and starts its search for an enemy; called by subclasses
    virtual void SetMoving(bool isMoving) {}

private:
    void FindTarget();
    Ref<TargetableObject> m_Target;
    bool m_IsMoving = false;
};

class BallBomb : public WalkingBomb { // lands, then runs to an enemy; the trail of its flight fades after landing
protected:
    void OnShow(engine::EntityData& data) override;
    void SetMoving(bool isMoving) override;
};

// A component of effects whose particles damage the enemies that they touch.
class CakeBombControl : public engine::Component {
public:
    void Init(const Hit& damage) { m_Damage = damage; }
    void OnParticle(engine::Collider& other) override;

private:
    Hit m_Damage;
};

class BallMark : public engine::Component {}; // has no function; scenes and templates may contain it as "Ball"

class FlyingAxe : public ThrownWeapon { // hits all targets on its path, then lies on the ground
protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnHide(bool isShutdown) override;
    void HitTarget(engine::SceneObject& object) override;
    void OnLanded() override;
    void Explode(Vec3 position) override { HideSelf(); }

private:
    void SetOnGround(bool isOnGround);
    int m_SoundId = 0;
};

}
