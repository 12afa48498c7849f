#pragma once
#include "engine/base/assets.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/battle/population/drop_points.h"

#include <memory>
#include <set>
#include <string>
#include <vector>

namespace engine {
struct Template;
}

namespace game {

struct VONewRoleInfo;
struct VONewWeaponInfo;

struct BattleRoleComposeEntityCreateRequestEventArgs { // a recruit has landed and needs its entity on the ground
    int RoleId = 0, ComposeLevel = 0;
    Vec3 BornPos;
};
struct BattleRoleComposeActivatedResponseEventArgs { // a hero has touched a recruit
    int RoleComposeEntityId = 0, RoleId = 0, ComposeLevel = 0;
    Vec3 BornPos; // position of the hero who touched the recruit
};

// Recruits: copies of the team's heroes who land by parachute. A hero who touches one adds the recruit to the team.
// Two copies of a hero with the same strength merge into a stronger one instead.
class BattleRoleComposeManager {
public:
    using RoleInfos = std::vector<std::shared_ptr<VONewRoleInfo>>;

    void Init(Scope& battle, const std::vector<std::string>& dropPoints); // names of groups of points in the scene
    void InitRoleComposeInfos(RoleInfos initRoleInfoList);                // sets the starting team
    void Preload(LoadGate& gate); // loads models now, because loading them later would stop the game for a moment
    void StartCreateRoleCompose(int roleComposeStrategyId);

    bool CanJoin(int roleId, int composeLevel) const; // true: the recruit can merge, or the team has room
    GuidePoints GetAllRoleComposeEntityPos() const;   // despite its name, only the recruit nearest to the leader
    void ClearAllEntity();                            // removes waiting recruits

    void SetTipTrgger() { m_IsTipTriggered = true; } // the tip about waiting recruits appears once per battle

private:
    void CreateRoleComposeParachute(const Ints& dropDistance);
    int SelectRoleIdByNewStrategy() const; // 0: no hero is available
    void CreateRoleComposeEntity(const BattleRoleComposeEntityCreateRequestEventArgs& landed);
    void RoleComposeActivate(const BattleRoleComposeActivatedResponseEventArgs& touched);
    VONewWeaponInfo GetWeaponInfoByRoleId(int roleId) const;
    std::shared_ptr<VONewRoleInfo> FindInfo(int roleId) const; // null: not in the starting team
    std::shared_ptr<VONewRoleInfo> GetCreateRoleInfo(int roleId) const;

    struct Recruit {
        int EntityId, RoleId;
        Vec3 Position;
    };
    Scope* m_Battle = nullptr; // outlives this object
    RoleInfos m_InitRoleInfoList;
    std::vector<Recruit> m_RoleComposeEntityList;
    std::set<int> m_RoleComposeDropLib; // ids of heroes from whom the next recruit is chosen
    DropPoints m_DropPoints;
    std::vector<engine::Asset<engine::Template>> m_Models; // keeps the models loaded
    float m_TipDelay = 0;
    bool m_IsTipTriggered = false;
};

}
