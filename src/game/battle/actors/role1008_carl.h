#pragma once
#include "game/battle/actors/role_base.h"

namespace game {

class Cast;

// Settings of Carl's skill that takes heavy hits for other heroes.
class Parry : public engine::Component {
public:
    int MaxCount = 3;       // maximum number of parries that Carl can store
    float AddInterval = 8;  // seconds until Carl gets another parry
    float TriggerHp = 0.1f; // minimum damage of a hit that can be parried, as a share of the target's maximum HP
    float Immune = 30;      // chance in percent that a parried hit costs only 1 HP
    void Fields(engine::Archive& a) override;
};

// Carl, with a heavy gun. Sometimes he shouts, and nearby enemies attack only him. His ultimate skill makes him grow.
class Role1008 : public RoleBase {
public:
    using RoleBase::AddHP, RoleBase::Fire;
    bool Fire(TargetableObject& target) override;
    void ApplyDamage(const Hit& hit) override;
    void AddHP(int hp) override;

    // Makes Carl large for the duration of his ultimate skill. `cast` ends at the same time.
    void Grow(Cast cast);
    bool IsCrazy() const { return m_IsCrazy; }     // true while his ultimate skill makes Carl large
    bool SkipShift() const { return m_SkipShift; } // true: Carl merged with his copy while large, and stays large
    void SkillTest();                              // for developers, see game/unused/skill_test.cpp

protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnAttached(engine::Entity& child) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void ComposeShow() override;
    Protection ProtectionKind() const override;
    bool BearDamage(RoleBase& roleBase, const Hit& hit) override;
    float GetAddChipAttr(AttributeTypeEnum type, int skillId) const override;

private:
    enum SkillId : int;
    Routine StayGrown(Cast& cast);
    void SwitchToCrazy(bool isCrazy);
    Routine TauntEnemies();

    const Parry* m_Parry = nullptr;
    bool m_IsCrazy = false, m_SkipShift = false;
    struct { // values that are reset when Carl is shown
        int ShootCount = 0;
        bool IsTaunting = false;
        int ParryCount = 1;
        float ParryTimer = 0;
    } m_CarlState;
};

}
