#pragma once
#include "game/battle/enemies/crowd_enemy.h"

namespace game {

// A zombie with a special ability; a stage has only a few. It can have skills, and its HP bar appears after the first
// hit. Kinds that differ only in numbers, clips and models use this class under their own names.
class SpecialEnemy : public CrowdEnemy {
public:
    void EnemyToBeBorn() override;
    void ShowRenderer(bool isActive) override; // true: the enemy also takes part in the fight and can be hit
    float UseSkill(int skillId, const std::string& actionName, float crossFadeTime = 0) override;
    std::string GetAnimationName(AnimName family) override;
    using CrowdEnemy::AddHP;
    void AddHP(int hp) override;
    void OnHit(const Hit& hit) override;

protected:
    void OnShow(engine::EntityData& data) override;
    void PlayHitSound(const DamageInfo& hit) override;
    void AfterDead(const Hit& hit) override;
    const char* IdleClip() const override { return "Idle"; }
};

}
