#pragma once
#include "game/battle/enemies/actor_body.h"
#include "game/battle/enemies/enemy.h"

namespace engine {
class SkinnedRenderer;
}

namespace game {

// Base of elites and bosses: enemies with bones, skills and damage numbers.
class SkillEnemy : public Enemy {
public:
    bool IsShow = false; // true: the enemy's entrance was already requested

    ActorBody& Body() const override { return m_Body; }
    void ApplyDamage(const Hit& hit) override;
    using Enemy::AddHP;
    void AddHP(int hp) override;
    void OnBuffAttrChange(AttributeTypeEnum type, float value) override;
    void EnemyToBeBorn() override;
    void ShowRenderer(bool isActive) override; // true: the enemy also takes part in the fight and can be hit

protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnDead() override;
    void AddHPFlyText(int offsetHp, bool isCrit);
    void ShowBody(bool isShown);
    void EndFlash() { m_Flash = 0; }

private:
    mutable AnimatorBody m_Body;
    engine::Animator* m_Animator = nullptr;
    std::vector<engine::SkinnedRenderer*> m_SkinnedMeshRenderers;
    float m_Flash = 0; // strength of the white flash after a hit, from 1 to 0
};

// A stronger enemy among the zombies. It is announced with a banner and has a ring on the ground and an HP bar.
class EliteEnemy : public SkillEnemy {
public:
    void ShowRenderer(bool isActive) override;

protected:
    void OnShow(engine::EntityData& data) override;
};

class Elite_MechMan : public EliteEnemy {};

}
