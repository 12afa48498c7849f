#pragma once
#include "game/battle/enemies/actor_body.h"
#include "game/battle/enemies/enemy.h"

namespace game {

// On the object of a kind: in what it differs from the plain zombie.
class CrowdTraits : public engine::Component {
public:
    float Blood = 0.3f;     // its pattern is drawn between 0 and this; without one it keeps its colours
    float BarHeight = 0;    // of the bar over its head, in metres; 0: none
    std::string AttackClip; // of special ones
    bool IsVariant = false; // it bursts when it dies
    void Fields(engine::Archive& a) override;
};

// One of many, drawn with its whole kind from baked clips: pushed about, thrown up, stunned and frozen.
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

    virtual float DelayOf(const DamageInfo& floating);
    virtual const char* StandingClip() const = 0;
    void StandStunned();

    const CrowdTraits& Traits() const { return *m_Traits; }

    Troupemesh* m_Troupemesh = nullptr;
    engine::Vec3 m_BackDisVec; // the way it is pushed

private:
    struct Pose {
        std::string Clip;
        float Frame = 0, Speed = 1;
    };
    void ProDamage(const Hit& hit);
    float GroundBelow() const;
    mutable AnimController m_AnimController;
    CrowdTraits* m_Traits = nullptr;
    Pose m_Interrupted; // by a stun: the tree continues in the middle of a task, which does not play its clip again
};

}
