#pragma once
#include "game/battle/enemies/crowd_enemy.h"

namespace game {

// An ordinary zombie. Hundreds exist at once, so neither it nor the targets that it hits show damage
// numbers. The kind of hit decides how it dies.
class NormalEnemy : public CrowdEnemy {
public:
    bool IsOrdinaryZombie() const override { return true; }
    bool HasNoDamageNumbers() const override { return true; }
    void EnemyToBeBorn() override;
    void DeadEffect(const Hit& hit) { AfterDead(hit); } // called by BoomDeathEffectManager, in a step after the death

    // The functions Get…AniType return the number of a random clip. A zombie keeps its attack, run and walk clips
    // until it dies.
    int GetAttackAniType() override;
    int GetRunAniType() override;
    int GetWalkAniType() override;
    int GetDeathAniType() override;
    int GetBornAniType() override;
    int GetHurtAniType(const DamageInfo& hit) override; // also sets the direction in which the hit pushes
    float AnimationSpeed(const std::string& clip) const override;
    void SetPlaySpeed(float speed) override;

    void CharmEnemy(engine::SceneObject* target) override { RidiculeEnemy(target); }
    void FindTarget(engine::SceneObject* target, bool isWander) override;

protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void Paralysis(bool isParalysis) override;
    void PlayHitSound(const DamageInfo& hit) override;
    void ProDead(const Hit& hit) override;
    void AfterDead(const Hit& hit) override;
    float GetDamageDelay(const DamageInfo& floating) override;
    const char* IdleClip() const override { return "ZB001_Idle_1"; }

private:
    struct State {
        int RunAniType = 0, AttackAniType = 0, WalkAniType = 0; // 0: not chosen yet
        bool IsPlayHitSound = false, IsChangedCluster = false;
        float DelayedDamage = 0; // a time, not a damage: delay in seconds of the last delayed hit
        StatusHold ParalysedMove;
    };
    void TearApart();
    void Explode();

    State m_State;
    bool m_HasOwnTree = false; // true: the zombie's entity template names a behaviour tree
};

// A skeleton: larger than a zombie, without blood, with its own death clips.
class NormalEnemy_Skeleton : public NormalEnemy {
public:
    bool HasNoDamageNumbers() const override { return false; }
    void ApplyDamage(const Hit& hit) override;
    int GetDeathAniType() override;

protected:
    void OnShow(engine::EntityData& data) override;
    void PlayHitEffect(const DamageInfo& hit) override;
    void AfterDead(const Hit& hit) override;
    virtual int LastDeathAniType() const { return 10; }

private:
    bool m_IsBoomDead = false;
};

class NormalEnemy_Skeleton_1 : public NormalEnemy_Skeleton {
protected:
    int LastDeathAniType() const override { return 8; }
};

}
