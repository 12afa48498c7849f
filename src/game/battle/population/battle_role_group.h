#pragma once
#include "game/battle/population/i_battle_role_group.h"

#include <map>
#include <memory>
#include <set>

namespace game {

class RoleData;
struct BattleRoleComposeRequestEventArgs;
struct BattleRoleMemento;

// In what the modes' teams differ.
struct TeamRules {
    enum class Merge {
        No,
        WithSkills, // the new one takes on the charge and the chips of those who merge
        Plain,
        InPlace // nobody comes or goes: he who stands there gets stronger
    };
    bool CanRevive = true;       // requests to bring back the fallen are heard
    int CreateType = 0;          // how requested heroes come in, whatever the request says; 0: as it says
    bool HasSuccession = true;   // another one leads when the leader falls
    bool OnlyFirstLeads = false; // the first of the starting list, nobody else
    Merge Merges = Merge::No;
};

// The roster of a battle: who is asked for, who leads, who follows whom when the leader falls.
class BattleRoleGroupBase : public IBattleRoleGroup {
public:
    using RoleInfos = std::vector<std::shared_ptr<VONewRoleInfo>>;

    // Who may fight here; the first leads. Again for a part with heroes of its own: the line is empty then.
    void Init(RoleInfos initRoleList, const TeamRules& rules = {});
    const RoleInfos& InitRoleList() const { return m_InitRoleList; }

    void CreateRole(int roleId, Vec3 bornPos, int createType) override;
    Loading CreateRole(const std::shared_ptr<const VONewRoleInfo>& roleInfo, Vec3 bornPos, int createType,
                       int composeLevel);
    Loading CreateRole(const BattleRoleMemento& memento, Vec3 bornPos, int createType); // with the wounds he had
    std::vector<BattleRoleMemento> GetMementos() const;                                 // of those who live
    bool HasRoom() const;                                                               // for one more
    void AddRole(RoleBase& role) override;
    void RemoveMainRole(); // he has other things to do; from now on nobody leads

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

    const Roles& GetAllAliveRoles() const override;
    RoleBase* GetMainRole() const override { return m_MainRole.Get(); }
    RoleBase* GetRandomAliveRole() const override;
    RoleBase* GetRoleById(int roleId) const override;
    Roles GetRolesById(int roleId) const override;
    bool HasRole(int roleId) const override;
    Roles GetRolesByMaxMinHp() const override;
    Roles GetRolesByMinHp(int n) const override;
    Roles GetCanAttrStrengthRoles() const override;
    RoleBase* GetCanAttrStrengthRole(Vec3 centerPos, float range) const override;
    RoleBase* GetCanCureRole(Vec3 centerPos, float range) const override;
    int GetAliveRoleCount() const override { return int(m_AliveRoleList.size()); }
    int GetDeadRoleCount() const override { return int(m_DeadRoleIdList.size()); }
    bool CanRevive() const; // a dead hero could return now
    int GetCanReviveRoleId() const override;

    const VONewRoleInfo* GetRoleInfo(int roleId) const override;
    void GetRoleActiveSkillStates(std::vector<BattleUIRoleInfo>& states) const override;
    std::map<int, BattleUIRoleInfo> GetRoleBigSkillStates() const; // by entity id
    const RoleBase* GetSkillRole(int roleId) const;                // whose skills a merged one takes on

private:
    void ChangeMainRole(int roleId, int roleEntityId); // this one leads
    void ChangeMainRole();                             // the leader fell
    Loading ShowRole(std::shared_ptr<RoleData> data, Vec3 bornPos, int createType);
    bool IsCanSetCaption(int roleId) const; // may he lead?
    void OnRoleDead(int roleId, int roleEntityId);
    void RemoveRole(int roleId, int roleEntityId);
    void CheckLeaderAndDefeat();
    void Compose(const BattleRoleComposeRequestEventArgs& merge);
    void Revive(Vec3 position);
    void UpdateRoleIndexInList();
    std::shared_ptr<VONewRoleInfo> FindInfo(int roleId) const;

    RoleInfos m_InitRoleList;
    TeamRules m_Rules;
    std::vector<Ref<RoleBase>> m_AliveRoleList; // the line
    std::set<int> m_DeadRoleIdList;             // hero ids
    std::set<int> m_RevivingList;               // entity ids, until they join the line

    int m_Coming = 0;  // not shown yet, will join the line
    int m_Merging = 0; // of them: merged heroes, for which others have left the line
    int m_Moves = 0;   // how often the whole team was moved elsewhere; the last time to m_MovedTo
    Vec3 m_MovedTo;
    bool m_IsLeaderless = false;
    Ref<RoleBase> m_MainRole;
    mutable Roles m_CacheAliveRoleList;
    Scope m_Scope;
};

}
