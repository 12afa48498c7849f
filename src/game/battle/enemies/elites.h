#pragma once
#include "game/battle/enemies/skill_enemy.h"
#include "game/core/engine_names.h"

#include <array>

namespace engine {
class Line;
class ParticleSystem;
}

// Elites with a trick that no skill can tell. Those that differ in their skills, clips and looks alone are EliteEnemy
// under their own names.
namespace game {

// Behind a car's door. At half its health the door falls, and it runs twice as fast.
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
    float m_Left = 0, m_ToNext = 0; // seconds of the trail, and to its next patch
};

// Throws fire; from half its health on it burns, and so does its way. It bursts when it dies.
class Elite_Arsonist : public EliteEnemy {
public:
    bool isSelfCombustion = false;
    void BoomSelf() { EnemyDie(); } // the next update finds it dead
    bool OnCall(Name operation, const engine::CallValues& values) override;

protected:
    void OnShow(engine::EntityData& data) override;
    void AfterDead(const Hit& hit) override;
};

// Full of venom. When it has its last skill ready it swells as it dies, and bursts.
class Elite_Boomer : public EliteEnemy {
public:
    bool OnCall(Name operation, const engine::CallValues& values) override;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnDead() override;

private:
    void BoomSelf();
    bool m_IsSpecialDead = false;
};

// A glow in each hand: it leaves with a skill and comes back.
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

// Takes the great skill from two heroes for as long as it lives. A thread leads to each.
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
    bool IsHeldByAnother(const TargetableObject& role) const;
    struct Thread {
        engine::Line* Line = nullptr;
        engine::Ref<TargetableObject> Role;
    };
    std::array<Thread, 2> SkillTargetList;
};

}
