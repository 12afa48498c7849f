#pragma once
#include "game/core/engine_names.h"
#include "game/core/enums/modes.h"

#include <memory>
#include <string>
#include <vector>

namespace game {

class BattleAirDropManager;
class BattleBattleItemManager;
class BattleCommonCDManager;
class BattleEnemyManagerBase;
class BattleModeBase;
class BattleRewardManager;
class BattleRoleComposeManager;
class BattleRoleGroupBase;
class BattleSkillStopTimeManager;
class BattleTimerManager;
class BattleUIManager;
class RoleBase;
class TargetableObject;
enum class CameraPosType;
struct SaveBaseConfigInfo;

// The current battle. Code reaches its heroes, enemies, rewards and display through this class. Enemies, their skills
// and buffs call the queries in game/battle/queries.h instead, because their tests have no battle. Between two
// battles the manager behaves like a finished battle without heroes and enemies.
class BattleManager {
public:
    BattleManager();
    ~BattleManager();

    void InitBattle(BattleModeEnum battleMode);
    void InitBattle(std::unique_ptr<BattleModeBase> battle); // for tests with their own battle class
    void Update(float elapsed, float realElapsed);
    void ClearBattle();

    BattleModeBase& Battle() const { return *m_Battle; }                     // for functions missing in BattleManager
    BattleModeEnum CurrentBattleMode() const { return m_CurrentBattleMode; } // keeps its value after the battle
    bool IsInBattle(BattleModeEnum battleMode) const;
    bool IsBattleFinish() const;
    BattleFinishResultEnum BattleFinishResult() const;
    bool BattleFinish(BattleFinishResultEnum finishResult); // false: the battle already has another result

    BattleRoleGroupBase& BattleRoleGroup() const;
    BattleEnemyManagerBase& BattleEnemyManager() const;
    BattleAirDropManager& AirDrops() const;
    BattleBattleItemManager& BattleItems() const;
    BattleCommonCDManager& CommonCD() const;
    BattleRewardManager& Rewards() const;
    BattleRoleComposeManager& RoleCompose() const;
    BattleSkillStopTimeManager& TimeStop() const;
    BattleTimerManager& Timer() const;
    BattleUIManager& UI() const;

    // The hero whom the player steers. Null: no hero leads, for example while the leader merges, and always beside
    // the mini gun. For what happens at the team, use TeamPosition.
    RoleBase* GetMainRole() const;
    // Returns the position of the leader or the mini gun; if neither exists, the point at which the camera looks.
    Vec3 TeamPosition() const;
    int GetRoleNumber() const;
    bool HasRole(int roleId) const;
    RoleBase* GetRoleById(int roleId) const;
    RoleBase* GetRandomRole() const;

    const SaveBaseConfigInfo& GetSceneCommonConfig() const;
    const std::string& SceneName() const;
    Vec3 GetMainRolePoint() const; // position where the team starts, not the leader's current position
    game::CameraPosType CameraPosType() const;
    void SetCameraPosType(game::CameraPosType cameraPosType); // applies until the next part of the battle

    void PlayBgMusic(bool isPlay);
    void PlayBossWarBgMusic(bool isPlay);
    void SetMainRoleBTreeValue(); // passes the current leader to the behaviour trees

private:
    void SetQueryHandlers();

    std::unique_ptr<BattleModeBase> m_Battle; // never null; an empty battle between two battles
    BattleModeEnum m_CurrentBattleMode = BattleModeEnum::CHAPTER;
    bool m_IsSteered = false;
    std::vector<TargetableObject*> m_AllAliveRoles; // reused by the query AllAliveRoles for its result
    Scope m_Scope;                                  // ends with the battle
};

}
