#pragma once
#include "game/battle/enemies/actor_body.h"
#include "game/battle/enemies/enemy.h"

namespace game {

// Settings in an enemy's scene object that distinguish its model from an ordinary zombie.
class CrowdTraits : public engine::Component {
public:
    float Blood = 0.3f;     // random blood pattern between 0 and this value; 0: no blood
    float BarHeight = 0;    // height of the HP bar above the enemy's position, in metres; 0: no bar
    std::string AttackClip; // name of the attack clip; only special enemies use it
    bool IsVariant = false; // true: the enemy explodes when it dies
    void Fields(engine::Archive& a) override;
};

// An enemy with baked clips, drawn together with others of its model. Hits can push, throw, stun or freeze it.
class CrowdEnemy : public Enemy {
public:
    ActorBody& Body() const override { return m_AnimController; }
    void ApplyDamage(const Hit& hit) override;
    void ShowRenderer(bool isActive) override;
    void SetVariant(bool isOpen, int variantIndex);

    void BackToAttack(float backDis) override;
    void UpToAir(float upDis, float maxHeight) override;
    bool BackToGround() override;

protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnHide(bool isShutdown) override;
    void ResumeAction() override;
    void ResumeMove() override;
    void Dizziness(bool isDizziness) override;
    void FrozenReduceSpeed(bool isSlowed) override;
    void OnDead() override;

    virtual float GetDamageDelay(const DamageInfo& floating);
    virtual const char* IdleClip() const = 0;
    void PlayStunnedClip();

    const CrowdTraits& Traits() const { return *m_Traits; }

    Troupemesh* m_Troupemesh = nullptr;
    engine::Vec3 m_BackDisVec; // direction in which hits push the enemy

private:
    struct Pose {
        std::string Clip;
        float Frame = 0, Speed = 1;
    };
    void ProDamage(const Hit& hit);
    float GroundBelow() const;
    mutable AnimController m_AnimController;
    CrowdTraits* m_Traits = nullptr;
    // Clip that played before a stun. Restored afterwards, because the tree does not play its current clip again.
    Pose m_BeforeStun;
};

}
