#pragma once
#include "game/battle/actors/role_base.h"

namespace game {

// Daric, with a crossbow. Lucky shots heal him; excess healing becomes a shield. He collects heavy bolts.
class Role1001 : public RoleBase {
public:
    using RoleBase::Fire;
    bool Fire(TargetableObject& target) override;
    void AddHpOverflow(int hp) override;

    // True while Daric has a heavy bolt and cannot collect another one.
    bool IsMaxSuperCrossbow() const { return m_SuperCrossbowNumber > 0; }
    // Called when Daric has collected the heavy bolt that was at `point`.
    void AddSuperCrossbowNumber(int number, Vec3 point);
    bool IsAddingSuperCrossbow = false; // true: a collected bolt is flying to Daric

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    enum SkillId : int;
    void SpawnSuperCrossbow();
    void NormalShot(TargetableObject& target, const Hit& hit);
    void SuperShot(const Hit& hit);

    int m_SuperCrossbowNumber = 0;
    std::vector<Vec3> m_SuperCrossbowPointList; // positions of bolts on the ground
};

}
