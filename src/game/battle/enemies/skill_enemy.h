#pragma once
#include "game/battle/enemies/actor_body.h"
#include "game/battle/enemies/enemy.h"

namespace engine {
class SkinnedRenderer;
}

namespace game {

// Enemies with bones and skills, and with numbers over their heads: elites and bosses.
class SkillEnemy : public Enemy {
public:
    bool IsShow = false; // its entrance was asked for; once a life

    ActorBody& Body() const override { return m_Body; }
    void ApplyDamage(const Hit& hit) override;
    using Enemy::AddHP;
    void AddHP(int hp) override;
    void OnBuffAttrChange(AttributeTypeEnum type, float value) override;
    void EnemyToBeBorn() override;
    void ShowRenderer(bool isActive) override; // active, and to be hit

protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnDead() override;
    virtual bool IsCanChangeState() const { return false; } // refuses the hit that would kill it
    void AddHPFlyText(int offsetHp, bool isCrit);
    void ShowBody(bool isShown);
    void EndFlash() { m_Flash = 0; }

private:
    mutable AnimatorBody m_Body;
    engine::Animator* m_Animator = nullptr;
    std::vector<engine::SkinnedRenderer*> m_SkinnedMeshRenderers;
    float m_Flash = 0; // white after a hit, 1 to 0
};

// Comes among the zombies, with a banner, a ring and a bar.
class EliteEnemy : public SkillEnemy {
public:
    void ShowRenderer(bool isActive) override;

protected:
    void OnShow(engine::EntityData& data) override;
};

class Elite_MechMan : public EliteEnemy {};

}
