#pragma once
#include "game/battle/enemies/skill_enemy.h"
#include "game/core/engine_names.h"

#include <array>

namespace engine {
class Line;
class ParticleSystem;
}

// Elites with behaviour that skill data cannot express. Elites that differ only in skills, clips and models use the
// class EliteEnemy under their own names.
namespace game {

// Carries a car door as a shield. At half of its HP the door falls, and the enemy runs twice as fast.
class Elite_BigMan : public EliteEnemy {
public:
    bool IsBeShield = true;
    void OpenShield() { ShieldVisible(IsBeShield); }
    void ShieldVisible(bool isShown);
    void ApplyDamage(const Hit& hit) override;
    float UseSkill(int skillId, const std::string& actionName, float crossFadeTime) override;
    void FindTarget(engine::SceneObject* target, bool isWander) override;

protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void AfterDead(const Hit& hit) override;

private:
    void SwitchShieldStats();
    void ShowShieldState(bool isHalf);
    engine::SceneObject *m_ShieldObj = nullptr, *m_FullShield = nullptr, *m_HalfShield = nullptr;
};

// Leaves a trail of black fog.
class Elite_Smoker : public EliteEnemy {
public:
    void StartSkillOne(float maxTime);
    bool OnCall(Name operation, const engine::CallValues& values) override;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    // seconds until the fog trail ends; seconds until its next patch of fog
    float m_Remaining = 0, m_SecondsToNextFog = 0;
};

// Throws fire. Burns from half of its HP on and leaves burning footprints. Explodes when it dies.
class Elite_Arsonist : public EliteEnemy {
public:
    bool isSelfCombustion = false;
    void BoomSelf() { EnemyDie(); } // sets the HP to 0; the next update handles the death
    bool OnCall(Name operation, const engine::CallValues& values) override;

protected:
    void OnShow(engine::EntityData& data) override;
    void AfterDead(const Hit& hit) override;
};

// An elite filled with venom. If its death skill is ready when it dies, it swells before it bursts.
class Elite_Boomer : public EliteEnemy {
public:
    bool OnCall(Name operation, const engine::CallValues& values) override;
    bool IsTimeStopped() const override; // true: the swelling enemy waits until time continues

protected:
    void OnShow(engine::EntityData& data) override;
    void OnTimeStopped(bool isTimeStopped) override;
    void OnDead() override;

private:
    void BoomSelf();
    bool m_IsSpecialDead = false;
    StatusHold m_StoppedAction;
};

// Has a glow in each hand. A glow disappears when a skill uses it, and returns after 0.8 s.
class Elite_Priestess : public EliteEnemy {
public:
    void ShowRenderer(bool isActive) override;
    bool OnCall(Name operation, const engine::CallValues& values) override;

protected:
    void OnInit() override;
    void OnDead() override;

private:
    void PlayParticle(engine::ParticleSystem* glow, bool isPlaying);
    engine::ParticleSystem *skill_R = nullptr, *skill_L = nullptr;
};

// Blocks the ultimate skills of two heroes while it lives. Visible lines connect the elite with both heroes.
class Elite_Witcher : public EliteEnemy {
public:
    void ShowRenderer(bool isActive) override;

protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    void LimitingRoles();
    void FreeRoles();
    bool IsCursedByAnother(const TargetableObject& role) const;
    struct Thread {
        engine::Line* Line = nullptr;
        engine::Ref<TargetableObject> Role;
    };
    std::array<Thread, 2> SkillTargetList;
};

}
