#pragma once
#include "engine/app/state.h"
#include "engine/base/assets.h"
#include "game/battle/control/battle_common_cd_manager.h"
#include "game/battle/control/battle_scene_stuff_manager.h"
#include "game/battle/control/battle_timer_manager.h"
#include "game/battle/control/verdict.h"
#include "game/battle/hud/battle_report_manager.h"
#include "game/battle/hud/battle_ui_manager.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/battle/population/battle_reward_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/data/sceneconfig/scene_config.h"
#include "game/save/views/stage_view.h"

#include <optional>

namespace engine {
struct Template;
}

namespace game {

// One battle with everything that belongs to it: made in this order, gone in reverse. Each mode derives its own and
// answers what the common phases ask. By itself it is a battle without rules, in which anybody may stand: tests of
// fighters begin one with `The<BattleManager>().InitBattle(std::make_unique<BattleModeBase>())`.
class BattleModeBase {
public:
    explicit BattleModeBase(BattleModeEnum battleMode = BattleModeEnum::CHAPTER);
    virtual ~BattleModeBase() = default;

    virtual void Init();      // the battle manager answers with this one already
    virtual void InitLogic(); // it begins: a mode starts its phases
    void End();               // before it is destroyed: nothing of it runs on

    BattleModeEnum BattleMode() const { return m_BattleMode; }
    bool IsBattleFinish() const { return m_IsEnded || m_Verdict.IsOver(); }
    BattleFinishResultEnum BattleFinishResult() const { return m_Verdict.Result(); }
    bool BattleFinish(BattleFinishResultEnum finishResult); // false: another result stands

    const VOStageInfo& StageConfig() const { return m_StageConfig; }
    const SaveBaseConfigInfo& CommonInfo() const { return m_CommonInfo; }
    const game::Verdict& Verdict() const { return m_Verdict; }

    BattleTimerManager& Timer() { return m_Timer; }
    BattleCommonCDManager& CommonCD() { return m_CommonCD; }
    BattleSceneStuffManager& Scene() { return m_Scene; }
    BattleRewardManager& Rewards() { return m_Rewards; }
    BattleRoleGroupBase& BattleRoleGroup() { return m_BattleRoleGroup; }
    BattleUIManager& UI() { return m_UI; }
    BattleEnemyManagerBase& BattleEnemyManager() { return *m_BattleEnemyManager; }

    // What the phases ask. Loading is awaited with its failures; whoever is missing then is missing.
    virtual void Preload(LoadGate&) {}
    virtual void Loaded() {}                  // everybody who comes is there
    virtual void StartFight() {}              // the enemies may come; the battle form is open
    virtual void OnTimerIntervalUpdate() {}   // in each step of the fight
    virtual void RecordResult() {}            // fought to its end; right before the finish form
    void LeadBack(const std::string& reason); // it cannot go on; the player reads why in the lobby

protected:
    template <class... Phases>
    void StartPhases() // in this order, the first now
    {
        MakePhases();
        m_Phases->Start<Phases...>();
    }
    // For its Preload: the team at one of the scene's starts, and the looks of all who may come.
    void PlaceTeam(LoadGate& gate, BattleRoleGroupBase::RoleInfos team, const TeamRules& rules = {});
    void PreloadMonsters(LoadGate& gate, const std::set<int>& monsterIds);
    static const engine::SceneObject* AnyPoint(const std::vector<std::string>& names); // none of none, or not there

    virtual void OnRoleAllDead() { BattleFinish(BattleFinishResultEnum::ROLE_ALL_DEAD); }
    virtual void OnFinish() {} // once

    Scope m_Scope; // ended first
    game::Verdict m_Verdict;
    VOStageInfo m_StageConfig;
    SaveBaseConfigInfo m_CommonInfo;
    BattleTimerManager m_Timer;
    BattleCommonCDManager m_CommonCD;
    BattleSceneStuffManager m_Scene;
    BattleRewardManager m_Rewards;
    BattleRoleGroupBase m_BattleRoleGroup;
    BattleReportManager m_Report;
    BattleUIManager m_UI;
    std::unique_ptr<BattleEnemyManagerBase> m_BattleEnemyManager;

private:
    void MakePhases();

    std::optional<engine::StateMachine<BattleModeBase>> m_Phases;
    std::vector<engine::Asset<engine::Template>> m_Models; // kept in memory
    BattleModeEnum m_BattleMode;
    bool m_IsEnded = true;
};

}
