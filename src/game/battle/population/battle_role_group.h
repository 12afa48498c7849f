#pragma once
#include "engine/base/pool.h"
#include "game/core/engine_names.h"

#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

namespace game {

class RoleBase;
class RoleData;
struct BattleRoleComposeRequestEventArgs;
struct BattleRoleMemento;
struct ShieldData;
struct VONewRoleInfo;
class TargetableObject;
using Roles = engine::PooledVector<RoleBase*>;

// Despite its name, describes one skill of a hero, as the HUD shows it.
struct BattleUIRoleInfo {
    int roleId = 0, roleEntityId = 0, roleStrengthLevel = 0;
    float CDPercent = 0; // 0: skill just used, 1: skill ready
    float CDTime = 0, HpRatio = 0;
    int SkillId = 0;
    std::string SkillIcon;
};

// How a hero enters the battle.
namespace RoleCreateType {
inline constexpr int Normal = 1, Revive = 2, Rescue = 3, Compose = 4, Turret = 5, Npc = 6;
}

// Rules for the team that differ between modes.
struct TeamRules {
    enum class Merge {
        No,
        WithSkills, // the merged hero keeps skill charge and chips
        Plain,
        InPlace // the hero on the field gets stronger and is not replaced
    };
    bool CanRevive = true;       // dead heroes can be revived
    int CreateType = 0;          // RoleCreateType of all heroes who join later; 0: the type in each request
    bool HasSuccession = true;   // another hero leads when the leader dies
    bool OnlyFirstLeads = false; // only the first hero of the starting list can lead
    Merge Merges = Merge::No;
};

// The heroes of a battle, in a line whose first hero is normally the leader. Also decides who leads next when the
// leader dies. A dead hero stays in the line until its death event is delivered.
class BattleRoleGroupBase {
public:
    using RoleInfos = std::vector<std::shared_ptr<VONewRoleInfo>>;

    // Sets the heroes that may fight; the first one leads. A part of the battle with its own heroes calls Init again,
    // which first empties the team.
    void Init(RoleInfos initRoleList, const TeamRules& rules = {});
    const RoleInfos& InitRoleList() const { return m_InitRoleList; }

    // Creates a hero, who appears in a later step. His entrance calls AddRole, which adds him to the line of at most
    // seven heroes.
    void CreateRole(int roleId, Vec3 bornPos, int createType);
    Loading CreateRole(const std::shared_ptr<const VONewRoleInfo>& roleInfo, Vec3 bornPos, int createType,
                       int composeLevel);
    Loading CreateRole(const BattleRoleMemento& memento, Vec3 bornPos, int createType); // restores the saved HP
    std::vector<BattleRoleMemento> GetMementos() const;                                 // states of living heroes
    bool HasRoom() const; // true: one more hero can join; false once the battle is decided
    bool HasPendingRoles() const { return m_PendingCount > 0; } // heroes are loading who will join
    void AddRole(RoleBase& role);
    void EndRevivals();    // removes revived heroes who have not joined yet; called when the battle is decided
    void RemoveMainRole(); // the leader leaves the battle; no hero leads from now on

    void AllRoleActivate(bool isActive);
    void AllRoleAddShield(const ShieldData& shield); // gives each hero a copy of the shield
    void AllRoleAddBuff(TargetableObject* caster, int buffID);
    void AllRoleReduceBigSkillCD(float reduceTime); // charges ultimate skills by `reduceTime` percent
    void AllRoleAddEffect(int effectId, float lifeTime);
    void AllRoleChangePosition(Vec3 centerPos);
    void AllRoleShowHp(bool isShow);

    Vec3 GetRoleResetPoint(int roleIndex) const; // position in the formation; zero without a leader
    static std::vector<Vec3> GetInitRoleResetPointOffsetList(int roleCount); // offsets from the team's start point
    // Returns the formation around a leader at `position`; `forward` and `right` are the axes of the ring below the
    // leader.
    static std::vector<Vec3> GetRoleResetPointList(int roleCount, Vec3 position, Vec3 forward, Vec3 right);

    const Roles& GetAllAliveRoles() const;                     // in the order of the team; valid until the next call
    RoleBase* GetMainRole() const { return m_MainRole.Get(); } // null: no leader now
    RoleBase* GetRandomAliveRole() const;
    RoleBase* GetRoleById(int roleId) const; // the first copy of this hero, dead or alive
    Roles GetRolesById(int roleId) const;
    bool HasRole(int roleId) const;   // true: the hero is in the team and alive
    Roles GetRolesByMaxMinHp() const; // heroes with the lowest and the highest HP ratio; one hero if all are equal
    Roles GetRolesByMinHp(int n) const;
    // True if no hero is alive and none will join: by merging, on a rope or because a helicopter was called.
    bool IsLost() const;
    // Returns the living heroes with whom a recruit of this level can merge. A hero who could not become stronger
    // does not merge.
    Roles GetCanComposeRoles(int roleId, int composeLevel) const;
    Roles GetCanAttrStrengthRoles() const; // living heroes below the maximum strength level
    RoleBase* GetCanAttrStrengthRole(Vec3 centerPos, float range) const;  // random hero below maximum strength level
    RoleBase* GetCanCureRole(Vec3 centerPos, float range) const;          // a random hurt hero within `range` metres
    int GetAliveRoleCount() const { return int(m_AliveRoleList.size()); } // may include heroes who have just died
    int GetDeadRoleCount() const { return int(m_DeadRoleIdList.size()); }
    bool CanRevive() const;         // a dead hero could return now
    int GetCanReviveRoleId() const; // 0: no hero can return

    const VONewRoleInfo* GetRoleInfo(int roleId) const;                         // null: not a hero of this battle
    void GetRoleActiveSkillStates(std::vector<BattleUIRoleInfo>& states) const; // replaces the content of `states`
    std::map<int, BattleUIRoleInfo> GetRoleBigSkillStates() const;              // key: entity id of the hero
    const RoleBase* GetSkillRole(int roleId) const; // the living hero with this id whose skills a merge keeps

private:
    void ChangeMainRole(int roleId, int roleEntityId); // makes this hero the leader
    void ChangeMainRole();                             // called when the leader has died
    Loading ShowRole(std::shared_ptr<RoleData> data, Vec3 bornPos, int createType);
    bool IsCanSetCaption(int roleId) const; // true: this hero can lead
    void OnRoleDead(int roleId, int roleEntityId);
    void RemoveRole(int roleId, int roleEntityId);
    void CheckLeaderAndDefeat();
    Routine WaitForDefeat();
    void Compose(const BattleRoleComposeRequestEventArgs& merge);
    void Revive(Vec3 position);
    void FollowMainRole(bool isFirst);
    void UpdateRoleIndexInList();
    std::shared_ptr<VONewRoleInfo> FindInfo(int roleId) const;

    RoleInfos m_InitRoleList;
    TeamRules m_Rules;
    std::vector<Ref<RoleBase>> m_AliveRoleList; // living heroes, in the order of the team
    std::set<int> m_DeadRoleIdList;             // ids of dead heroes
    std::set<int> m_RevivingList;               // entity ids of revived heroes who are not back in the team yet

    int m_PendingCount = 0; // heroes who are loading and will join the team
    // number of merged heroes who are still loading; the heroes they replace are already removed
    int m_MergingCount = 0;
    int m_MoveCount = 0; // how often the whole team was moved
    Vec3 m_LastMovePosition;
    bool m_IsLeaderless = false;
    Ref<RoleBase> m_MainRole;
    mutable Roles m_CacheAliveRoleList;
    Scope m_Scope;
};
using IBattleRoleGroup = BattleRoleGroupBase;

}
