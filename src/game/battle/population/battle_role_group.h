#pragma once
#include "game/battle/population/i_battle_role_group.h"

#include <memory>
#include <set>

namespace game {

// In what the modes' teams differ.
struct TeamRules {
    bool CanRevive = true;     // requests to bring back the fallen are heard
    int CreateType = 0;        // how requested heroes come in, whatever the request says; 0: as it says
    bool HasSuccession = true; // another one leads when the leader falls
};

// The roster of a battle: who is asked for, who leads, who follows whom when the leader falls.
class BattleRoleGroupBase : public IBattleRoleGroup {
public:
    using RoleInfos = std::vector<std::shared_ptr<VONewRoleInfo>>;

    void Init(RoleInfos initRoleList, const TeamRules& rules = {}); // who may fight here; the first leads
    const RoleInfos& InitRoleList() const { return m_InitRoleList; }

    void CreateRole(int roleId, Vec3 bornPos, int createType) override;
    Loading CreateRole(const std::shared_ptr<const VONewRoleInfo>& roleInfo, Vec3 bornPos, int createType,
                       int composeLevel);
    void AddRole(RoleBase& role) override;

    void AllRoleActivate(bool isActive) override;
    void AllRoleAddShield(const ShieldData& shield) override;
    void AllRoleAddBuff(TargetableObject* caster, int buffID) override;
    void AllRoleReduceBigSkillCD(float reduceTime) override;
    void AllRoleAddEffect(int effectId, float lifeTime) override;
    void AllRoleChangePosition(Vec3 centerPos) override;
    void AllRoleShowHp(bool isShow) override;

    Vec3 GetRoleResetPoint(int roleIndex) const override;
    static std::vector<Vec3> GetInitRoleResetPointOffsetList(int roleCount); // around the born point
    // Around a leader at `place`: `forward` and `right` are where the ring under it points.
    static std::vector<Vec3> GetRoleResetPointList(int roleCount, Vec3 place, Vec3 forward, Vec3 right);

    const std::vector<RoleBase*>& GetAllAliveRoles() const override;
    RoleBase* GetMainRole() const override { return m_MainRole.Get(); }
    RoleBase* GetRandomAliveRole() const override;
    RoleBase* GetRoleById(int roleId) const override;
    std::vector<RoleBase*> GetRolesById(int roleId) const override;
    bool HasRole(int roleId) const override;
    std::vector<RoleBase*> GetRolesByMaxMinHp() const override;
    std::vector<RoleBase*> GetRolesByMinHp(int n) const override;
    std::vector<RoleBase*> GetCanAttrStrengthRoles() const override;
    RoleBase* GetCanAttrStrengthRole(Vec3 centerPos, float range) const override;
    RoleBase* GetCanCureRole(Vec3 centerPos, float range) const override;
    int GetAliveRoleCount() const override { return int(m_AliveRoleList.size()); }
    int GetDeadRoleCount() const override { return int(m_DeadRoleIdList.size()); }
    int GetCanReviveRoleId() const override;

    const VONewRoleInfo* GetRoleInfo(int roleId) const override;
    void GetRoleActiveSkillStates(std::vector<BattleUIRoleInfo>& states) const override;

private:
    void ChangeMainRole(int roleId, int roleEntityId); // this one leads
    void ChangeMainRole();                             // the leader fell
    void OnRoleDead(int roleId, int roleEntityId);
    void Revive(Vec3 position);
    void UpdateRoleIndexInList();
    std::shared_ptr<const VONewRoleInfo> FindInfo(int roleId) const;

    RoleInfos m_InitRoleList;
    TeamRules m_Rules;
    std::vector<Ref<RoleBase>> m_AliveRoleList; // the line
    std::set<int> m_DeadRoleIdList, m_RevivingList;
    int m_Coming = 0; // will join the line
    Ref<RoleBase> m_MainRole;
    mutable std::vector<RoleBase*> m_CacheAliveRoleList;
    Scope m_Scope;
};

}
