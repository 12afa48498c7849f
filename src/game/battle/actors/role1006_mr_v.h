#pragma once
#include "game/battle/actors/role_base.h"

#include <deque>

namespace game {

class TimeFairy;

// Mr. V. Shoots homing sparks with each hand in turn, sends fairies that heal heroes, and can stop time.
class Role1006 : public RoleBase {
public:
    using RoleBase::Fire;
    bool Fire(TargetableObject& target) override;
    void SkillTest(); // for developers, see game/unused/skill_test.cpp

protected:
    void OnShow(engine::EntityData& data) override;
    void OnAttached(engine::Entity& child) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    void ShootBullet(TargetableObject& target, int hand);
    void AddTalisman();
    void UpdateTalismansCheckHP();
    void CheckTalismansTriggerHP();
    void ReArrange();

    int m_FireMode = 1; // hand that shoots next: 1: right, -1: left
    struct {            // values that are reset when Mr. V is shown
        int Count = 0;
        float Timer = 0, CheckHpTimer = 0, TriggerHpTimer = 0;
    } m_Talismans;
    std::vector<std::pair<Ref<RoleBase>, int>> m_TriggerHpList; // heroes, with the HP below which a fairy heals them
    std::deque<Ref<TimeFairy>> m_TimeFairyList;                 // fairies, oldest first
};

}
