#pragma once
#include "game/battle/actors/role_base.h"

namespace game {

class Enemy;

// Omega. Lifts several enemies into the air and damages them there. Kills can make him stronger.
class Role1005 : public RoleBase {
public:
    using RoleBase::Fire;
    bool Fire(TargetableObject& target) override;
    void RemoveEnemyFormAttackList(const Enemy* enemy); // releases this enemy; null: removes only destroyed enemies
    void SkillTest();                                   // for developers, see game/unused/skill_test.cpp

protected:
    void OnShow(engine::EntityData& data) override;
    void StopAttack() override;

private:
    void UpdateTargets();
    void AttackTarget(Enemy& enemy);
    void AddKillBonus();
    void PlayHum(bool isOn);

    std::vector<Ref<Enemy>> m_AttackTargetList;
    int m_AttackHitID = 0, m_Skill3BuffLayers = 0;
};

}
