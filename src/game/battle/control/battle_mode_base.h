#pragma once
#include "engine/app/state.h"
#include "engine/base/assets.h"
#include "game/battle/control/battle_common_cd_manager.h"
#include "game/battle/control/battle_rules.h"
#include "game/battle/control/battle_scene_stuff_manager.h"
#include "game/battle/control/battle_skill_stop_time_manager.h"
#include "game/battle/control/battle_timer_manager.h"
#include "game/battle/control/verdict.h"
#include "game/battle/hud/battle_report_manager.h"
#include "game/battle/hud/battle_ui_manager.h"
#include "game/battle/population/battle_air_drop_manager.h"
#include "game/battle/population/battle_battle_item_manager.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/battle/population/battle_reward_manager.h"
#include "game/battle/population/battle_role_compose_manager.h"
#include "game/data/sceneconfig/scene_config.h"
#include "game/save/views/stage_view.h"

#include <memory>
#include <optional>
#include <typeindex>

namespace engine {
struct Template;
}

namespace game {

class SkillEnemy;
struct FinishedBattle;
struct BattleBossShowRequestEventArgs;
enum class UIFormId;

// A cutscene at the start of a battle: "TimeLine/Entrance" in the scene.
struct EntranceCutscene {
    std::string Key;           // setting that marks the cutscene as seen; "": it plays only if IsAlways is true
    bool DoesZoom = false;     // the camera zooms in after the cutscene
    bool IsAlways = false;     // the cutscene plays in every battle, even if the player has already seen it
    bool IsAroundTeam = false; // the cutscene plays at the team's position, not at its own
};
struct Teaching {     // a page with instructions, shown before the fight
    int ShowMode = 0; // number of the page with instructions; 0: no page
    std::string Key;  // setting that records that the player has read the instructions; "": always shown
};

struct Plot { // a dialogue; group 0: no dialogue
    int Group = 0;
    std::vector<int> Speakers = {}; // hero ids; the dialogue's lines refer to them by their index in this list
};

// Camera movement over the field at the end of a battle, before the finish form opens.
struct FinishCamera {
    bool DoesMove = true;         // false: no camera movement, the finish form opens at once
    std::optional<float> LookAtZ; // z (world) that the camera looks at; empty: unchanged
    // seconds in which the game runs at half speed, then at normal speed
    float SlowSeconds = 3, NormalSeconds = 0;
    Ref<engine::SceneObject> Boss = {}; // boss that was just killed: the camera first shows the boss, then the leader
};

// One battle with everything that belongs to it. Members are destroyed in reverse order. Each mode derives a class
// and implements what the common phases call. BattleModeBase itself is a battle without rules: tests of single
// fighters start one with `The<BattleManager>().InitBattle(std::make_unique<BattleModeBase>())`.
class BattleModeBase {
public:
    BattleModeBase();
    explicit BattleModeBase(BattleModeEnum battleMode);
    virtual ~BattleModeBase() = default;

    virtual void Init();      // during this call, The<BattleManager>().Battle() already returns this battle
    virtual void InitLogic(); // starts the battle: a mode starts its phases here
    void End();               // stops everything that the battle started; called before its destruction

    BattleModeEnum BattleMode() const { return m_Rules.Mode; }
    const BattleRules& Rules() const { return m_Rules; }
    const ModeExtras& Extras() const { return m_Rules.Extras; }
    bool IsBattleFinish() const { return m_IsEnded || m_Verdict.IsOver(); }
    BattleFinishResultEnum BattleFinishResult() const { return m_Verdict.Result(); }
    bool IsWon() const { return BattleFinishResult() == BattleFinishResultEnum::MISSION_SUCESS; }
    // Decides the battle. After the result nothing new appears, and nothing more is paid. False: the battle already
    // has another result.
    bool BattleFinish(BattleFinishResultEnum finishResult);

    const VOStageInfo& StageConfig() const { return m_StageConfig; }
    const SaveBaseConfigInfo& CommonInfo() const { return m_CommonInfo; } // scene configuration
    void SetCameraPosType(CameraPosType cameraPosType) { m_CommonInfo.cameraPosType = cameraPosType; }
    const game::Verdict& Verdict() const { return m_Verdict; }

    BattleTimerManager& Timer() { return m_Timer; }
    BattleCommonCDManager& CommonCD() { return m_CommonCD; }
    BattleSkillStopTimeManager& TimeStop() { return m_TimeStop; }
    BattleSceneStuffManager& Scene() { return m_Scene; }
    BattleRewardManager& Rewards() { return m_Rewards; }
    BattleBattleItemManager& BattleItems() { return m_BattleItems; }
    BattleRoleGroupBase& BattleRoleGroup() { return m_BattleRoleGroup; }
    BattleAirDropManager& AirDrops() { return m_AirDrops; }
    BattleRoleComposeManager& RoleCompose() { return m_RoleCompose; }
    BattleUIManager& UI() { return m_UI; }
    BattleEnemyManagerBase& BattleEnemyManager() { return *m_BattleEnemyManager; }

    // Called by the phases. The battle waits until everything that Preload requests has loaded or failed; heroes and
    // enemies that failed are left out.
    virtual void Preload(LoadGate&) {}
    virtual void OnLoaded();                // called when heroes and first enemies are loaded
    virtual void StartFight();              // called when enemies may spawn; the battle form is open
    virtual void OnTimerIntervalUpdate() {} // called in each step of the fight
    virtual EntranceCutscene Entrance() const { return {}; }
    virtual void OnEntered() {} // called after the entrance, when heroes are active
    virtual Plot PrePlot() const { return {m_StageConfig.StartPlotGroupID}; }
    virtual void OnPlotRead() {} // called when the player has read the dialogue to its end
    virtual Teaching GetTeaching() const { return {}; }
    virtual void OnCountdownOver() {} // called after the count-down before the fight
    virtual void EndFight() {}        // called when the fight is over or the player has left it
    virtual bool IsFightOver() const { return IsBattleFinish(); }
    virtual Plot NextPlot() const { return {}; } // dialogue before the next part of the battle
    // Called between two parts of the battle. Returns the name of the next scene; overrides also store the surviving
    // heroes.
    virtual std::string PrepareNextPart() { return m_CommonInfo.sceneName; }
    // Call between two parts of the battle: the last hero can have died in the last step of a part, and the game is
    // paused before his death is reported.
    void CheckDefeat();
    virtual FinishCamera GetFinishCamera() const { return {}; }
    virtual void RecordResult() {}        // called after rewards were granted, unless the player gave up
    void UpdateWalkingShare();            // called in each step of the fight
    virtual std::string WhyLost() const;  // the reason shown after a defeat
    virtual std::string HowClose() const; // after a defeat: what the team still had to do; "": nothing is shown
    // Returns the battle with its rewards. The first call pays them: call it as soon as the battle is decided.
    std::shared_ptr<FinishedBattle> PayRewards();
    virtual UIFormId PauseFormId() const;
    // Ends the waves, triggers, recruits and count-downs of the battle's current part and removes its enemies.
    void EndPart();
    void AbortToLobby(const std::string& reason); // aborts the battle; the lobby shows the reason

    // Returns the phase that follows the given one. `typeid(void)`: the next phase in the order given to StartPhases.
    // A mode with several parts returns to an earlier phase.
    virtual std::type_index PhaseAfter(std::type_index) const { return typeid(void); }

    // Called by the enemy manager.
    void OnWave(const Wave& wave); // called when a wave begins: starts its air drops and recruits
    // called when a wave is fully spawned; parameter: seconds until the next wave
    virtual void OnWaveSpawned(float) {}
    void CountKill() { ApplyVerdict(m_Verdict.CountKill()); }
    void CountAddedEnemies(int enemies) { ApplyVerdict(m_Verdict.AddEnemies(enemies)); }
    void CountMissingEnemy(const std::string& reason);
    void OnBossDied() { m_Verdict.OnBossDied(); }
    void SkipMissingEnemies(float elapsed); // called in each step: skips enemies that will never spawn
    void DropReward(const BattleEnemyDeadResponseEventArgs& event);

protected:
    // Ends the current part of the battle and begins the next, with its own scene, camera, spawn points, enemies and
    // number of enemies to kill. Most modes have one part.
    void BeginPart(const SaveBaseConfigInfo& commonInfo, EnemyPlan enemies);
    void ApplyVerdict(Verdict::Next next);
    virtual void CallBoss() {}
    virtual void OnBossShow(const BattleBossShowRequestEventArgs& request); // called when a boss appears
    void BossEnter_NoTimeLine(SkillEnemy& boss);
    void TurnToHeroes(engine::SceneObject& boss) const;
    virtual void OnAllEnemiesDead() { BattleFinish(BattleFinishResultEnum::MISSION_SUCESS); }
    virtual void OnDecided() {} // called once, when the battle is won, lost or given up
    // Shows arrows that point to bosses, to elites if `areElitesShown`, and to ordinary enemies if
    // `areOrdinaryShown`.
    void ShowEnemyArrows(bool areOrdinaryShown, bool areElitesShown = true);

    template <class... Phases>
    void StartPhases() // creates the phases in `Phases` and starts the first one
    {
        MakePhases();
        m_Phases->Start<Phases...>();
    }
    Vec3 ChooseStart(); // returns a random start position of the scene and points the camera at it
    // Creates the heroes at a random start position of the scene. Call PlaceTeam and PreloadMonsters during loading.
    void PlaceTeam(LoadGate& gate, BattleRoleGroupBase::RoleInfos team);
    // Places each hero at the position with the same index.
    void PlaceTeam(LoadGate& gate, BattleRoleGroupBase::RoleInfos team, const std::vector<Vec3>& positions,
                   int createType);
    void PreloadMonsters(LoadGate& gate, const std::set<int>& monsterIds);
    // Returns a random object with one of these names; null: no names, or not found.
    static const engine::SceneObject* FindRandomPoint(const std::vector<std::string>& names);

    virtual void OnRoleAllDead() { BattleFinish(BattleFinishResultEnum::ROLE_ALL_DEAD); }

    Scope m_Scope;                   // ended by End, before the members below are destroyed
    Scope m_PartScope{m_Scope};      // ends with the current part of the battle
    Scope m_FightScope{m_PartScope}; // also ends with the result; for everything that must not begin after it
    game::Verdict m_Verdict;
    VOStageInfo m_StageConfig;
    SaveBaseConfigInfo m_CommonInfo;
    BattleTimerManager m_Timer;
    BattleCommonCDManager m_CommonCD;
    BattleSkillStopTimeManager m_TimeStop;
    BattleSceneStuffManager m_Scene;
    BattleRewardManager m_Rewards;
    BattleBattleItemManager m_BattleItems; // initialised only by modes that have battle items
    BattleRoleGroupBase m_BattleRoleGroup;
    BattleAirDropManager m_AirDrops;
    BattleRoleComposeManager m_RoleCompose;
    BattleReportManager m_Report;
    BattleUIManager m_UI;
    std::unique_ptr<BattleEnemyManagerBase> m_BattleEnemyManager;

private:
    void MakePhases();

    std::optional<engine::StateMachine<BattleModeBase>> m_Phases;
    std::vector<engine::Asset<engine::Template>> m_Models; // keeps the enemies' models loaded
    const BattleRules& m_Rules;
    bool m_IsEnded = true;
    float m_TimeWithoutEnemies = 0;           // seconds without an enemy that can be killed
    float m_WalkingShare = 0;                 // share of the last seconds in which the leader walked, 0–1
    int m_DeadHeroes = 0, m_DeadInDanger = 0; // number of dead heroes; number of those killed by red danger areas
    std::shared_ptr<FinishedBattle> m_PaidBattle;
};

}
