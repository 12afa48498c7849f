#pragma once
#include "game/battle/combat/bullet.h"
#include "game/battle/skills/hero/hero_skill.h"

// Omega's gravity skills: enemies that are held in the air, pushed away or dropped.
namespace game {

class Enemy;
class Role1005;

class AirAtkData : public SceneEntityData {
public:
    using SceneEntityData::SceneEntityData;
    Hit Damage;
    // seconds between hits; maximum extra damage as a share of the attack
    float DamageInterval = 0, MaxExtraDamage = 0;
    Ref<Enemy> Target;
};

// Holds one enemy in the air and damages it, more and more over time. Elites and bosses stay on the ground.
class AirAtkEntity : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Bullet;
    static void Show(Role1005& role, Enemy& target, const Hit& hit, float interval, float maxExtraDamage);

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnHide(bool isShutdown) override;

private:
    Role1005* Hero() const; // null: Omega was removed
    bool IsOver() const;
    AirAtkData* m_AirAtkData = nullptr;
    StatusHold m_InAir;
    float m_DamageTimer = 0, m_AddAttackTimer = 0;
};

class GravityData : public SceneEntityData {
public:
    explicit GravityData(int effectId);
    Hit Damage;
    Cast OwnedCast; // the cast ends together with this skill's entity
};

// Two waves around Omega: the first one pushes ordinary enemies back, the second one damages all enemies.
class SuperShockwave : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::SkillEffect;

protected:
    void OnShow(engine::EntityData& data) override;

private:
    Routine Rings();
    void PushBack();
    void DamageAll();
    Hit m_Damage;
    Cast m_Cast;
};

class TheWeakLeaveData : public GravityData {
public:
    using GravityData::GravityData;
    std::vector<Ref<Enemy>> DragedEnemyList;
    float SkillDamageRange = 0;
};

// Lifts some ordinary enemies and drops them on other enemies.
class TheWeakLeave : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::SkillEffect;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnHide(bool isShutdown) override;

private:
    Routine Fly();
    Vec3 FindLandPosition() const;
    void Carry();
    void Drop(); // puts the enemies on the ground and releases them
    void Impact();
    TheWeakLeaveData* m_Data = nullptr;
    std::vector<StatusHold> m_Holds; // states of the enemies while they are carried
    Cast m_Cast;
};

}
