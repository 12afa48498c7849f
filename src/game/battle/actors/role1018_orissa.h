#pragma once
#include "game/battle/actors/role_base.h"

namespace game {

class Weapon1018Control;

// Orissa. Sweeps wide with her hammer, whirls now and then, and takes a share of what the others are dealt. When the
// team is hard pressed she stands behind her shield, and gives it all back.
class Role1018 : public RoleBase {
public:
    using RoleBase::Fire;
    bool Fire(TargetableObject& target) override;
    void ApplyDamage(const Hit& hit) override;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    Bears WhatItBears() const override;
    float BearDamagePrecent() override;
    bool BearDamage(RoleBase& roleBase, const Hit& hit) override;
    void AddHitTriggerCount() override;

private:
    enum SkillId : int;
    void Attack(TargetableObject& target);
    Routine SpecilAttack();
    Routine Guard();
    void TurnToTheThickOfThem();
    void ProSkill4Damage();
    float AttackRange() const;
    std::shared_ptr<DamageInfo> SetDamage(int damage);
    void ShowEffect(bool isShown); // around her while she whirls
    void SwingHammer(const std::function<void(Weapon1018Control&)>& how) const;

    struct { // of this showing
        int AttackCount = 0, HitAllCount = 0;
        float HitTimer = 0;
        int StoreDamage = 0; // that she took for others
        int RingId = 0;      // of the effect around her guard
        bool IsGuarding = false, IsWaiting = false;
    } m_Guard;
};

}
