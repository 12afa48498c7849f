#pragma once
#include "game/battle/actors/targetable_object.h"
#include "game/core/kinds.h"

#include <memory>

namespace game {

struct VONewRoleInfo;

// A stand-in until the heroes are there: it stands, shoots the nearest and falls.
class RoleData : public TargetableObjectData {
public:
    explicit RoleData(std::shared_ptr<const VONewRoleInfo> roleInfo);
    int RoleIndexInTeam = 0, RoleAttrStrengthLevel = 0, ComposeLevel = 0, CreateType = 0;
    std::shared_ptr<const VONewRoleInfo> VORoleInfo;
};

class RoleBase : public TargetableObject {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Role;
    bool IsInputMove = false;

    RoleData& GetRoleData() const { return static_cast<RoleData&>(GetObjectData()); }
    bool IsHero() const override { return true; }
    void SetMainRoleOrFollow(bool, bool) {}
    void SetActivate(bool isActive) { GetRoleData().IsActive = isActive; }
    void ShowHp(bool) {}
    void RoleStrength() {}
    void AddGameEffect(int, float) {}
    void EnableNavMeshAgent(bool) {}
    engine::Vec3 GetRoleResetPosition() const;
    engine::Vec3 SelectionForward() const { return engine::Forward; }
    void ApplyDamage(const Hit& hit) override;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    float m_Wait = 0;
};

void RegisterPlainHeroes(engine::EntityClasses& entities);

}
