#pragma once
#include "engine/base/assets.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/battle/population/drop_places.h"
#include "game/battle/population/role_events.h"

#include <memory>
#include <set>

namespace engine {
struct Template;
}

namespace game {

struct VONewRoleInfo;
struct VONewWeaponInfo;

struct BattleRoleComposeEntityCreateRequestEventArgs { // a parachute has landed
    int RoleId = 0, ComposeLevel = 0;
    Vec3 BornPos;
};
struct BattleRoleComposeActivatedResponseEventArgs { // a hero has walked into a recruit
    int RoleComposeEntityId = 0, RoleId = 0, ComposeLevel = 0;
    Vec3 BornPos; // where that hero stood
};

// Recruits: copies of the team's heroes that come down by parachute. Whoever walks into one gains a hero, or two who
// are the same and equally strong become one who is stronger.
class BattleRoleComposeManager {
public:
    using RoleInfos = std::vector<std::shared_ptr<VONewRoleInfo>>;

    void Init(Scope& battle, const std::vector<std::string>& dropPoints); // groups of the scene
    void InitRoleComposeInfos(RoleInfos initRoleInfoList);                // the heroes who begin
    void SetHeroes(std::vector<BattleRoleComposeInfo> heroes); // who is there, when it is not all who began
    void Preload(LoadGate& gate); // their looks, or the first parachute would stop the game for a moment
    void StartCreateRoleCompose(int roleComposeStrategyId);

    bool IsWanted(int roleId, int composeLevel) const; // he merges, or there is room for one more
    GuidePoints GetAllRoleComposeEntityPos() const;    // the one nearest to the leader
    void ClearAllEntity();                             // those who wait are gone

    void SetTipTrgger() { m_IsTipTriggered = true; } // the help was shown: once in a battle is enough

private:
    void CreateRoleComposeParachute(const Ints& dropDistance);
    int SelectRoleIdByNewStrategy() const; // 0: nobody
    void CreateRoleComposeEntity(const BattleRoleComposeEntityCreateRequestEventArgs& landed);
    void RoleComposeActivate(const BattleRoleComposeActivatedResponseEventArgs& touched);
    bool CheckCanCompose(int roleId, int composeLevel, int others) const; // so many of them are known here
    int Forget(int roleId, int composeLevel);                             // how many of them were known
    VONewWeaponInfo GetWeaponInfoByRoleId(int roleId) const;
    std::shared_ptr<VONewRoleInfo> FindInfo(int roleId) const; // of those who began, or none
    std::shared_ptr<VONewRoleInfo> GetCreateRoleInfo(int roleId) const;

    struct Recruit {
        int EntityId, RoleId;
        Vec3 Place;
    };
    Scope* m_Battle = nullptr; // outlives this
    RoleInfos m_InitRoleInfoList;
    std::vector<Recruit> m_RoleComposeEntityList;
    std::vector<BattleRoleComposeInfo> m_RoleComposeInfoList; // the heroes on the field, as far as it is known here
    std::set<int> m_RoleComposeDropLib;                       // who may come next
    DropPlaces m_Places;
    std::vector<engine::Asset<engine::Template>> m_Looks; // kept in memory
    float m_TipAfter = 0;
    bool m_IsTipTriggered = false;
};

}
