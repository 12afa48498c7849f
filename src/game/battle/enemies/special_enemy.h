#pragma once
#include "game/battle/enemies/crowd_enemy.h"

namespace game {

// A zombie with a trick of its own, few in a street. Its bar is seen once it is hurt, and it may have skills. Those
// that differ in their numbers, clips and looks alone are all of this class, under their own names.
class SpecialEnemy : public CrowdEnemy {
public:
    void EnemyToBeBorn() override;
    void ShowRenderer(bool isActive) override; // active, and to be hit
    float UseSkill(int skillId, const std::string& actionName, float crossFadeTime = 0) override;
    std::string GetAnimationName(AnimName family) override;
    using CrowdEnemy::AddHP;
    void AddHP(int hp) override;
    void OnHit(const Hit& hit) override;

protected:
    void OnShow(engine::EntityData& data) override;
    void PlayHitSound(const DamageInfo& hit) override;
    void AfterDead(const Hit& hit) override;
    const char* StandingClip() const override { return "Idle"; }
};

}
