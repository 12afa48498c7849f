#pragma once
#include "game/battle/actors/role_base.h"

namespace game {

class Weapon1018Control;

// Orissa, with a hammer. She hits many enemies at once, regularly spins, and takes a share of other heroes' damage.
// When the team is hit often, she raises her shield and then returns the damage that she took for others.
class Role1018 : public RoleBase {
public:
    using RoleBase::Fire;
    bool Fire(TargetableObject& target) override;
    void ApplyDamage(const Hit& hit) override;
    void SkillTest(); // for developers, see game/unused/skill_test.cpp

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    Protection ProtectionKind() const override;
    float BearDamagePercent() override;
    bool BearDamage(RoleBase& roleBase, const Hit& hit) override;
    void AddHitTriggerCount() override;

private:
    enum SkillId : int;
    void Attack(TargetableObject& target);
    Routine SpecilAttack();
    Routine Guard();
    void TurnToLargestGroup();
    void ProSkill4Damage();
    std::shared_ptr<DamageInfo> SetDamage(int damage);
    void ShowEffect(bool isShown); // shows an effect around Orissa while she spins
    void ControlHammer(const std::function<void(Weapon1018Control&)>& action) const;

    struct { // values that are reset when Orissa is shown
        int AttackCount = 0, HitAllCount = 0;
        float HitTimer = 0;
        int StoreDamage = 0; // damage that Orissa took for other heroes
        int RingId = 0;      // entity id of the effect around Orissa's shield
        bool IsGuarding = false, IsWaiting = false;
    } m_OrissaState;
};

}
