#pragma once
#include "game/battle/enemies/special_enemy.h"

namespace engine {
class Collider;
}

// Special enemies that react to hits or move in their own way.
namespace game {

// Wears armour: takes 10 % of explosion damage and 60 % of most other damage. Piercing hits do full damage.
class Special_Juggernaut : public SpecialEnemy {
public:
    void ApplyDamage(const Hit& hit) override;
    BulletHitType GetBeHitType() const override { return BulletHitType::ARMOR; }
};

// Carries a shield that absorbs 95 % of each shot. The shield breaks after absorbing twice the enemy's maximum HP.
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
    float MinimumBeHitSoundTime = 1; // despite its name, not for sounds: seconds until a hit can show an effect again
    int m_ShieldHp = 0;
    bool m_IsBlocking = false;
};

// Component of the shield. Plays a sound and shows sparks when a bullet hits it; ignores bombs.
class EnemyShields : public engine::Component {
public:
    engine::Vec3 offsetPos{0, 0.5f, 0}; // position of the sparks, relative to the shield
    void Fields(engine::Archive& a) override { a("offsetPos", offsetPos); }
    void OnEnter(engine::Collider& other) override;
    void OnStep(float elapsed) override
    {
        OnHitMinTime -= elapsed;
        OnHitEffectMinTime -= elapsed;
    }

private:
    float OnHitMinTime = 0.5f, OnHitEffectMinTime = 0.5f;
};

// An enemy that carries money and drops some whenever it is hit.
class Special_Boss : public SpecialEnemy {
public:
    void ApplyDamage(const Hit& hit) override;

protected:
    int DeathType() const override { return DeathType::LeavesChest; }

private:
    void DropMoney() const;
};

// Dives into the ground when all heroes are far away, and comes up beside the nearest one.
class Special_Flower : public SpecialEnemy {
public:
    std::string GetAnimationName(AnimName family) override;
    void SetMovingUnderGround(bool isMoving);
    engine::SceneObject* GetNearlyTarget(float minDistance) const;
    void UpToGroundNearByTarget();

private:
    engine::Ref<engine::SceneObject> m_Target; // hero beside whom the flower comes up; null: the hero was removed
    StatusHold m_CannotBeSelected, m_CannotBeHurt;
};

}
