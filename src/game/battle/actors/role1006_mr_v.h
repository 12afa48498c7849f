#pragma once
#include "game/battle/actors/role_base.h"

#include <deque>

namespace game {

class TimeFairy;

// Mr. V. Sparks from each hand in turn that find their way, fairies for the hurt, and now and then time stands still.
class Role1006 : public RoleBase {
public:
    using RoleBase::Fire;
    bool Fire(TargetableObject& target) override;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnAttached(engine::Entity& child) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    void ShootBullet(TargetableObject& target, int hand);
    void AddTalisman();
    void UpdateTalismansCheckHP(), CheckTalismansTriggerHP();
    void ReArrange();

    int m_FireMode = 1; // the hand of the next shot: 1 the right one, -1 the left
    struct {            // of this showing
        int Count = 0;
        float Timer = 0, CheckHpTimer = 0, JudgmentTimer = 0;
    } m_Talismans;
    std::vector<std::pair<Ref<RoleBase>, int>> m_TriggerHpList; // below that he is helped
    std::deque<Ref<TimeFairy>> m_TimeFairyList;                 // the oldest first
};

}
