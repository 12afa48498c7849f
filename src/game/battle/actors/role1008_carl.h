#pragma once
#include "game/battle/actors/role_base.h"

namespace game {

class Cast;

// On his object: how he takes heavy blows for others.
class Parry : public engine::Component {
public:
    int MaxCount = 3;       // that he has ready at most
    float AddInterval = 8;  // seconds until there is one more
    float TriggerHp = 0.1f; // a blow is heavy that takes this share of his friend's health
    float Immune = 30;      // percent of them that hardly hurt him
    void Fields(engine::Archive& a) override;
};

// Carl. Heavy barrels; now and then he says something, and everybody near by wants him alone. Grows, with his gun.
class Role1008 : public RoleBase {
public:
    using RoleBase::AddHP, RoleBase::Fire;
    bool Fire(TargetableObject& target) override;
    void ApplyDamage(const Hit& hit) override;
    void AddHP(int hp) override;

    void Grow(Cast cast);                          // for as long as his skill says; the cast ends with it
    bool IsCrazy() const { return m_IsCrazy; }     // in his other form
    bool SkipShift() const { return m_SkipShift; } // he has merged in it, and only goes on

protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnAttached(engine::Entity& child) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void ComposeShow() override;
    Bears WhatItBears() const override;
    bool BearDamage(RoleBase& roleBase, const Hit& hit) override;
    float GetAddChipAttr(AttributeTypeEnum type, int skillId) const override;

private:
    enum SkillId : int;
    Routine StayGrown(Cast& cast);
    void SwitchToCrazy(bool isCrazy);
    Routine TauntEnemies();

    const Parry* m_Parry = nullptr;
    bool m_IsCrazy = false, m_SkipShift = false;
    struct { // of this showing
        int ShootCount = 0;
        bool IsTaunting = false;
        int ParryCount = 1;
        float ParryTimer = 0;
    } m_Guard;
};

}
