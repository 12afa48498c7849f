#pragma once
#include "game/core/enums/modes.h"
#include "game/core/names.h"

#include <memory>
#include <string>
#include <vector>

namespace game {

class BattleCommonCDManager;
class BattleModeBase;
class BattleSkillStopTimeManager;
class IBattleEnemyManager;
class IBattleRoleGroup;
class RoleBase;
class TargetableObject;
enum class CameraPosType;
struct SaveBaseConfigInfo;

// The battle that goes on. Between two of them it answers as for one that is over: no heroes, no enemies.
class BattleManager {
public:
    BattleManager();
    ~BattleManager();

    void InitBattle(BattleModeEnum battleMode);
    void InitBattle(std::unique_ptr<BattleModeBase> battle); // a test's own
    void Update(float elapsed, float realElapsed);
    void ClearBattle();

    BattleModeBase& Battle() const { return *m_Battle; }
    BattleModeEnum CurrentBattleMode() const { return m_CurrentBattleMode; } // stays after the battle
    bool IsInBattle(BattleModeEnum battleMode) const;
    bool IsBattleFinish() const;

    IBattleRoleGroup& BattleRoleGroup() const;
    IBattleEnemyManager& BattleEnemyManager() const;
    BattleCommonCDManager& CommonCD() const;
    BattleSkillStopTimeManager& TimeStop() const;

    RoleBase* GetMainRole() const; // may be none
    int GetRoleNumber() const;
    bool HasRole(int roleId) const;
    RoleBase* GetRoleById(int roleId) const;
    RoleBase* GetRandomRole() const;

    const SaveBaseConfigInfo& GetSceneCommonConfig() const;
    const std::string& SceneName() const;
    Vec3 GetMainRolePoint() const; // where the team began
    game::CameraPosType CameraPosType() const;
    void SetCameraPosType(game::CameraPosType cameraPosType); // until the next part

    void PlayBgMusic(bool isPlay);
    void PlayBossWarBgMusic(bool isPlay);
    void SetMainRoleBTreeValue(); // another one leads

private:
    void AnswerQuestions();

    std::unique_ptr<BattleModeBase> m_Battle; // between battles one without anybody in it
    BattleModeEnum m_CurrentBattleMode = BattleModeEnum::CHAPTER;
    bool m_IsSteered = false;
    std::vector<TargetableObject*> m_AllAliveRoles; // as fighters ask for them
    Scope m_Scope;                                  // one battle
};

}
