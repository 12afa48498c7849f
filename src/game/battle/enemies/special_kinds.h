#pragma once
#include "game/battle/enemies/special_enemy.h"

namespace engine {
class Collider;
}

// Special ones that take hits in a way of their own, or go another way than on foot.
namespace game {

// In plates: a blast does it a tenth, a shot little more than half. What pierces hurts it.
class Special_Juggernaut : public SpecialEnemy {
public:
    void ApplyDamage(const Hit& hit) override;
    BulletHitType GetBeHitType() const override { return BulletHitType::ARMOR; }
};

// Behind a shield that spares it nearly all of each shot, and is gone once it has kept off twice its bearer's health.
class Special_Shields : public SpecialEnemy {
public:
    void ApplyDamage(const Hit& hit) override;
    using SpecialEnemy::ConsumeHP;
    void ConsumeHP(int hp) override;
    void OnHit(const Hit& hit) override;
    std::string GetAnimationName(AnimName family) override; // also raises and lowers the shield

protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    engine::Collider* m_ShieldCollider = nullptr;
    float MinimumBeHitSoundTime = 1; // seconds until a hit is seen again
    int m_ShieldHp = 0;
    bool m_IsKeepingOff = false;
};

// On the shield: rings and sparks when a bullet strikes it, bombs aside.
class EnemyShields : public engine::Component {
public:
    engine::Vec3 offsetPos{0, 0.5f, 0}; // of the spark
    void Fields(engine::Archive& a) override { a("offsetPos", offsetPos); }
    void OnEnter(engine::Collider& other) override;
    void OnStep(float elapsed) override { OnHitMinTime -= elapsed, OnHitEffectMinTime -= elapsed; }

private:
    float OnHitMinTime = 0.5f, OnHitEffectMinTime = 0.5f;
};

// Carries money, and loses some with each hit.
class Special_Boss : public SpecialEnemy {
public:
    void ApplyDamage(const Hit& hit) override;

protected:
    int DeathType() const override { return DeathType::LeavesChest; }

private:
    void DropMoney() const;
};

// Digs itself in when everybody is far away, and comes up beside the nearest.
class Special_Flower : public SpecialEnemy {
public:
    std::string GetAnimationName(AnimName family) override;
    void SetMovingUnderGround(bool isMoving);
    engine::SceneObject* GetNearlyTarget(float minDistance) const;
    void UpToGroundNearByTarget();

private:
    engine::Ref<engine::SceneObject> m_Target; // as long as he is there
    HeldState m_Unseen, m_Unhurt;
};

}
