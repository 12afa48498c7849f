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

// What is shown once to each player: under this key the settings remember it.
struct EntranceFilm { // "TimeLine/Entrance" of the scene; "" never
    std::string Key;
    bool DoesZoom = false;     // the camera comes nearer when it is over
    bool IsAlways = false;     // it belongs to each battle
    bool IsAroundTeam = false; // it is filmed where they begin, not where the scene has it
};
struct Teaching {     // a page to read before the fight; "": whenever the mode names one
    int ShowMode = 0; // none
    std::string Key;
};

struct Plot { // lines to be spoken; group 0: nobody has anything to say
    int Group = 0;
    std::vector<int> Speakers = {}; // heroes whom the lines call by their place in this list
};

// The last look at the field, before the finish form.
struct FinishCamera {
    bool DoesMove = true;               // else the form opens at once
    std::optional<float> Ahead;         // how far ahead (z) it looks then; none: where it looked before
    float Slow = 3, Rest = 0;           // seconds at half speed, and then at the usual one
    Ref<engine::SceneObject> Boss = {}; // has just fallen: the camera shows it before the heroes
};

// One battle with everything that belongs to it: made in this order, gone in reverse. Each mode derives its own and
// answers what the common phases ask. By itself it is a battle without rules, in which anybody may stand: tests of
// fighters begin one with `The<BattleManager>().InitBattle(std::make_unique<BattleModeBase>())`.
class BattleModeBase {
public:
    BattleModeBase();
    explicit BattleModeBase(BattleModeEnum battleMode);
    virtual ~BattleModeBase() = default;

    virtual void Init();      // the battle manager answers with this one already
    virtual void InitLogic(); // it begins: a mode starts its phases
    void End();               // before it is destroyed: nothing of it runs on

    BattleModeEnum BattleMode() const { return m_Rules.Mode; }
    const BattleRules& Rules() const { return m_Rules; }
    const ModeStreet& Street() const { return m_Rules.Street; }
    bool IsBattleFinish() const { return m_IsEnded || m_Verdict.IsOver(); }
    BattleFinishResultEnum BattleFinishResult() const { return m_Verdict.Result(); }
    bool BattleFinish(BattleFinishResultEnum finishResult); // false: another result stands

    const VOStageInfo& StageConfig() const { return m_StageConfig; }
    const SaveBaseConfigInfo& CommonInfo() const { return m_CommonInfo; } // of the part that is played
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

    // What the phases ask. Loading is awaited with its failures; whoever is missing then is missing.
    virtual void Preload(LoadGate&) {}
    virtual void Loaded();                  // everybody who comes is there
    virtual void StartFight();              // the enemies may come; the battle form is open
    virtual void OnTimerIntervalUpdate() {} // in each step of the fight
    virtual EntranceFilm Entrance() const { return {}; }
    virtual void Entered() {} // the team stands there, awake
    virtual Plot PrePlot() const { return {m_StageConfig.StartPlotGroupID}; }
    virtual void PlotRead() {} // to its end
    virtual Teaching Teaches() const { return {}; }
    virtual void Ready() {}    // the count-down is over
    virtual void EndFight() {} // it is over, or was left
    virtual bool IsFightOver() const { return IsBattleFinish(); }
    virtual Plot NextPlot() const { return {}; } // before another part
    // Called before the next part of the battle. Stores what that part continues with and returns its scene.
    virtual std::string NextPart() { return m_CommonInfo.sceneName; }
    virtual FinishCamera LastCameraMove() const { return {}; }
    virtual void RecordResult() {}             // fought to its end; right after its rewards
    virtual std::string WhyLost() const;       // the reason shown after a defeat
    virtual std::string HowClose() const;      // what was left to do; "": the finish form counts it itself
    std::shared_ptr<FinishedBattle> Settled(); // paid the first time: as soon as it is decided
    virtual UIFormId PauseFormId() const;
    void EndPart(); // what ran in it ends: waves, triggers, recruits, count-downs; its enemies vanish
    void LeadBack(const std::string& reason); // it cannot go on; the player reads why in the lobby

    // What follows when a phase is through. As a rule the next of StartPhases, `typeid(void)`; a mode of several
    // parts goes round.
    virtual std::type_index PhaseAfter(std::type_index) const { return typeid(void); }

    // What becomes of the enemies, as their manager tells.
    void OnWave(const Wave& wave);    // it begins, with what the street of this mode has
    virtual void OnWaveOver(float) {} // all of it are there; so long until the next one
    void CountKill() { Follow(m_Verdict.Killed()); }
    void CountMore(int enemies) { Follow(m_Verdict.More(enemies)); }
    void CountMissing(const std::string& why);
    void BossFell() { m_Verdict.BossFell(); }
    void GoOnWithoutThem(float elapsed); // in each step of the fight: no battle waits for nobody
    void DropReward(const BattleEnemyDeadResponseEventArgs& dead);

protected:
    // A layer, a half of the story, or the only one: its scene, camera, places, enemies and count. The last one ends.
    void BeginPart(const SaveBaseConfigInfo& commonInfo, EnemyPlan enemies);
    void Follow(Verdict::Next next);
    virtual void CallBoss() {}
    virtual void OnBossShow(const BattleBossShowRequestEventArgs& request); // it waits for an answer
    void BossEnter_NoTimeLine(SkillEnemy& boss);
    void TurnToHeroes(engine::SceneObject& boss) const;
    virtual void AllFell() { BattleFinish(BattleFinishResultEnum::MISSION_SUCESS); }
    virtual void Decided() {} // won, lost or given up; once
    void SettleLate();        // what was left or found when it was settled already
    void ShowWayToEnemies(bool areFew, bool areElitesShown = true); // arrows; to the small ones when there are few

    template <class... Phases>
    void StartPhases() // in this order, the first now
    {
        MakePhases();
        m_Phases->Start<Phases...>();
    }
    Vec3 DrawStart(); // one of the scene's; there the camera looks first
    // For its Preload: the team at one of the scene's starts, and the looks of all who may come.
    void PlaceTeam(LoadGate& gate, BattleRoleGroupBase::RoleInfos team);
    // Places each hero at the position with the same index.
    void PlaceTeam(LoadGate& gate, BattleRoleGroupBase::RoleInfos team, const std::vector<Vec3>& places,
                   int createType);
    void PreloadMonsters(LoadGate& gate, const std::set<int>& monsterIds);
    static const engine::SceneObject* AnyPoint(const std::vector<std::string>& names); // none of none, or not there

    virtual void OnRoleAllDead() { BattleFinish(BattleFinishResultEnum::ROLE_ALL_DEAD); }

    Scope m_Scope;         // ended first
    Scope m_Part{m_Scope}; // what runs in one part of it
    game::Verdict m_Verdict;
    VOStageInfo m_StageConfig;
    SaveBaseConfigInfo m_CommonInfo;
    BattleTimerManager m_Timer;
    BattleCommonCDManager m_CommonCD;
    BattleSkillStopTimeManager m_TimeStop;
    BattleSceneStuffManager m_Scene;
    BattleRewardManager m_Rewards;
    BattleBattleItemManager m_BattleItems; // a mode that has them begins it with its row
    BattleRoleGroupBase m_BattleRoleGroup;
    BattleAirDropManager m_AirDrops;
    BattleRoleComposeManager m_RoleCompose;
    BattleReportManager m_Report;
    BattleUIManager m_UI;
    std::unique_ptr<BattleEnemyManagerBase> m_BattleEnemyManager;

private:
    void MakePhases();

    std::optional<engine::StateMachine<BattleModeBase>> m_Phases;
    std::vector<engine::Asset<engine::Template>> m_Models; // kept in memory
    const BattleRules& m_Rules;
    bool m_IsEnded = true;
    float m_Deserted = 0;                     // seconds without an enemy
    int m_DeadHeroes = 0, m_DeadInDanger = 0; // the second: by red ground
    std::shared_ptr<FinishedBattle> m_Settled;
    bool m_IsMoreDue = false; // something was left or found after that
};

}
