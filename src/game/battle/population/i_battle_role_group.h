#pragma once
#include "engine/base/pool.h"
#include "game/core/names.h"

#include <string>
#include <vector>

namespace game {

class RoleBase;
class TargetableObject;
struct ShieldData;
struct VONewRoleInfo;
using Roles = engine::PooledVector<RoleBase*>;

// One skill of a hero as the HUD shows it.
struct BattleUIRoleInfo {
    int roleId = 0, roleEntityId = 0, roleStrengthLevel = 0;
    float CDPercent = 0; // 0 just used, 1 ready
    float CDTime = 0, HpRatio = 0;
    int SkillId = 0;
    std::string SkillIcon;
};

// How a hero comes into the battle.
namespace RoleCreateType {
inline constexpr int Normal = 1, Revive = 2, Rescue = 3, Compose = 4, Turret = 5, Npc = 6;
}

// The heroes of a battle: a line whose first is normally the leader. Who has just fallen stays in it until its death
// has been told, so the questions that must skip the dead say so.
class IBattleRoleGroup {
public:
    virtual ~IBattleRoleGroup() = default;

    // They come in on a later step, and join when their entrance calls AddRole. At most seven.
    virtual void CreateRole(int roleId, Vec3 bornPos, int createType) = 0;
    virtual void AddRole(RoleBase& role) = 0;

    virtual void AllRoleActivate(bool isActive) = 0;
    virtual void AllRoleAddShield(const ShieldData& shield) = 0; // a copy each
    virtual void AllRoleAddBuff(TargetableObject* caster, int buffID) = 0;
    virtual void AllRoleReduceBigSkillCD(float reduceTime) = 0; // percent of the charge
    virtual void AllRoleAddEffect(int effectId, float lifeTime) = 0;
    virtual void AllRoleChangePosition(Vec3 centerPos) = 0;
    virtual void AllRoleShowHp(bool isShow) = 0;

    virtual Vec3 GetRoleResetPoint(int roleIndex) const = 0; // its place in the formation; zero without a leader

    virtual const Roles& GetAllAliveRoles() const = 0; // in line order; read it at once
    virtual RoleBase* GetMainRole() const = 0;         // none between two leaders
    virtual RoleBase* GetRandomAliveRole() const = 0;
    virtual RoleBase* GetRoleById(int roleId) const = 0; // the first of that hero, dead or not
    virtual Roles GetRolesById(int roleId) const = 0;
    virtual bool HasRole(int roleId) const = 0;   // alive
    virtual Roles GetRolesByMaxMinHp() const = 0; // [most hurt, least hurt]
    virtual Roles GetRolesByMinHp(int n) const = 0;
    virtual Roles GetCanAttrStrengthRoles() const = 0;
    virtual RoleBase* GetCanAttrStrengthRole(Vec3 centerPos, float range) const = 0; // any of them
    virtual RoleBase* GetCanCureRole(Vec3 centerPos, float range) const = 0;         // any that is hurt
    virtual int GetAliveRoleCount() const = 0; // the line's length: who has just fallen still counts
    virtual int GetDeadRoleCount() const = 0;
    virtual int GetCanReviveRoleId() const = 0; // 0: nobody

    virtual const VONewRoleInfo* GetRoleInfo(int roleId) const = 0; // of this battle's heroes, or none
    virtual void GetRoleActiveSkillStates(std::vector<BattleUIRoleInfo>& states) const = 0; // fills them anew
};

}
