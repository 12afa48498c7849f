#pragma once
#include "game/battle/actors/role_base.h"

namespace game {

// Daric. Heals with a lucky shot, gathers heavy bolts that lie about, and keeps what healing is too much as a shield.
class Role1001 : public RoleBase {
public:
    using RoleBase::Fire;
    bool Fire(TargetableObject& target) override;
    void AddHpOverflow(int hp) override;

    // For the bolts that lie about
    bool IsMaxSuperCrossbow() const { return m_SuperCrossbowNumber > 0; }
    void AddSuperCrossbowNumber(int number, Vec3 point);
    bool IsAddingSuperCrossbow = false; // one is on its way to him

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    enum SkillId : int;
    void SpawnSuperCrossbow();
    void NormalShot(TargetableObject& target, const Hit& hit);
    void SuperShot(const Hit& hit);

    int m_SuperCrossbowNumber = 0;
    std::vector<Vec3> m_SuperCrossbowPointList; // where some lie
};

}
