#pragma once
#include "game/battle/combat/bullet.h"

// What flies in an arc, lies in wait and goes off.
namespace game {

// Thrown, it flies until it comes down; lying, it waits. Armed, it goes off when somebody touches it, otherwise when
// its time is over, and only once. Whoever clears the street takes it away.
class Thrown : public BulletBase {
protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void HitTarget(engine::SceneObject& object) override;

    void Throw(Vec3 velocity, bool isStopped = true); // by houses and cars; false: flies through everything
    void ThrowTo(Vec3 goal, float up);                // so that it comes down there
    void Rest(bool isArmed);                          // where it is
    bool IsFlying() const { return m_FlyTime >= 0; }
    bool IsArmed() const { return m_IsArmed; }
    virtual void OnLanded() { Rest(true); }
    virtual void GoOff(Vec3 place); // a burst as its data says, then it is gone

    float m_Ground = 0.2f; // this low it has landed

private:
    void GoOffOnce(Vec3 place);
    engine::Body* m_Rigibody = nullptr;
    engine::Collider* m_Collider = nullptr;
    float m_FlyTime = -1;
    bool m_IsArmed = false, m_IsGone = false;
};

struct BoomInfo { // a bomb that lies somewhere
    int boomID = 0;
    Vec3 position;
};
// A hero who knows his bombs.
class IBombOwner {
public:
    virtual ~IBombOwner() = default;
    std::vector<BoomInfo> Bombs;
};

// A mine that lies where it was put; with a speed, one that is thrown and waits for its time. Those of a hero who has
// skill 10173 may split.
class Bomb : public Thrown {
protected:
    void OnShow(engine::EntityData& data) override;
    void OnHide(bool isShutdown) override;
    void OnLanded() override { Rest(false); }
    void GoOff(Vec3 place) override;

private:
    void BombSplitUp();
};

// A large cake that bursts in the air and throws eleven small ones around itself.
class CakeBombThrow : public Thrown {
protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;

private:
    void ThrowCakes(int count, float distance);
    engine::SceneObject* m_ReleaseTran = nullptr;
};

class CakeBomb : public Thrown { // a small one
protected:
    void OnShow(engine::EntityData& data) override;
};

// After its landing it wakes, looks for somebody and runs to him.
class WalkingBomb : public Thrown {
protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnLanded() override { Rest(false); }
    virtual void Wake(); // whoever overrides it calls it
    virtual void SetMoving(bool isMoving) {}

private:
    void FindTarget();
    Ref<TargetableObject> m_Target;
    bool m_IsMoving = false;
};

class BallBomb : public WalkingBomb { // what it draws behind it fades when it has landed
protected:
    void OnShow(engine::EntityData& data) override;
    void SetMoving(bool isMoving) override;
};

// On an effect whose particles hurt whom they meet.
class CakeBombControl : public engine::Component {
public:
    void Init(const Hit& damage) { m_Damage = damage; }
    void OnParticle(engine::Collider& other) override;

private:
    Hit m_Damage;
};

class BallMark : public engine::Component {}; // "Ball": nothing but its name

class FlyingAxe : public Thrown { // hits whom it meets on its way; then it lies there
protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnHide(bool isShutdown) override;
    void HitTarget(engine::SceneObject& object) override;
    void OnLanded() override;
    void GoOff(Vec3 place) override { HideSelf(); }

private:
    void SetOnGround(bool isOnGround);
    int m_SoundId = 0;
};

}
