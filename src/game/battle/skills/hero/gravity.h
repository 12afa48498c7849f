#pragma once
#include "game/battle/combat/bullet.h"
#include "game/battle/skills/hero/hero_skill.h"

// What Omega does to where things fall.
namespace game {

class Enemy;
class Role1005;

class AirAtkData : public SceneEntityData {
public:
    using SceneEntityData::SceneEntityData;
    Hit Damage;
    float DamageInterval = 0, Harder = 0; // seconds; the share of his attack that it gains
    Ref<Enemy> Target;
};

// Holds one enemy in the air and hurts it there, more with time. Elites and bosses keep their feet on the ground.
class AirAtkEntity : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Bullet;
    static void Show(Role1005& role, Enemy& target, const Hit& hit, float interval, float harder);

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnHide(bool isShutdown) override;

private:
    Role1005* Owner() const; // none when he is gone
    bool IsOver() const;
    AirAtkData* m_AirAtkData = nullptr;
    HeldState m_InAir;
    float m_DamageTimer = 0, m_AddAttackTimer = 0;
};

class GravityData : public SceneEntityData {
public:
    explicit GravityData(int effectId);
    Hit Damage;
    Cast Owner; // it ends with what he has set going
};

// Two rings round him: one throws the weak ones back, the other hurts everybody.
class SuperShockwave : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::SkillEffect;

protected:
    void OnShow(engine::EntityData& data) override;

private:
    Routine Rings();
    void Knock(), Hurt();
    Hit m_Damage;
    Cast m_Cast;
};

class TheWeakLeaveData : public GravityData {
public:
    using GravityData::GravityData;
    std::vector<Ref<Enemy>> DragedEnemyList;
    float SkillDamageRange = 0;
};

// Lifts some of them high, and drops them on the others.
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
    void Drop(); // on the ground, free
    void Impact();
    TheWeakLeaveData* m_Data = nullptr;
    std::vector<HeldState> m_Held; // what it has taken from those that it carries
    Cast m_Cast;
};

}
