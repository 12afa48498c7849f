/*
 * Owns the current battle and forwards most calls to it or to the managers inside it. InitBattle
 * clears the old battle, installs the new one, registers query handlers and stick callbacks in
 * m_Scope and then starts the battle. ClearBattle ends all this and puts an empty battle in its
 * place, so the forwarding methods need no null check. Update passes the state of the stick to
 * whichever hero leads at that moment.
 */
#include "game/battle/control/battle_manager.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/registry.h"
#include "engine/trees/tree.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_mode_chapter.h"
#include "game/battle/control/battle_mode_mini_gun.h"
#include "game/battle/control/battle_mode_road_of_trial.h"
#include "game/battle/control/battle_mode_runaway.h"
#include "game/battle/control/battle_mode_spider.h"
#include "game/battle/control/battle_mode_story.h"
#include "game/battle/queries.h"
#include "game/core/input_manager.h"
#include "game/core/sounds.h"
#include "game/data/config/game_config.h"

namespace game {

// The empty battle must exist from the start, because the first InitBattle already calls End on it
// through ClearBattle.
BattleManager::BattleManager() : m_Battle(std::make_unique<BattleModeBase>()) {}
// Defined here because the header only declares BattleModeBase, and unique_ptr needs the complete
// type to delete it.
BattleManager::~BattleManager() = default;

// ---- Start and end of a battle

void BattleManager::InitBattle(BattleModeEnum battleMode)
{
    // Built once, at the first call. A new mode needs an entry here under the name that NameOf
    // returns for it, because Make looks the class up by that name.
    static const engine::Registry<BattleModeBase> modes([](auto& all) {
        all.template Add<BattleModeChapter>(std::string(NameOf(BattleModeEnum::CHAPTER)));
        all.template Add<BattleModeSpider>(std::string(NameOf(BattleModeEnum::SPIDER)));
        all.template Add<BattleModeStory>(std::string(NameOf(BattleModeEnum::STORY)));
        all.template Add<BattleModeMiniGun>(std::string(NameOf(BattleModeEnum::MINIGUN)));
        all.template Add<BattleModeRoadOfTrial>(std::string(NameOf(BattleModeEnum::ROADOFTRIAL)));
        all.template Add<BattleModeRunaway>(std::string(NameOf(BattleModeEnum::RUNAWAY)));
    });
    InitBattle(modes.Make(NameOf(battleMode)));
}

void BattleManager::InitBattle(std::unique_ptr<BattleModeBase> battle)
{
    // Ends the old battle's handlers before the new battle registers its own in the same scope.
    ClearBattle();
    m_Battle = std::move(battle);
    m_CurrentBattleMode = m_Battle->BattleMode();
    The<engine::Trees>().Set("DistanceStartMove", GameConfig().BATTLE_FOLLOW_MAIN_ROLE_MOVE_DISTANCE);

    m_Scope.Begin();
    SetQueryHandlers();
    // m_IsSteered: the player holds the stick. It is not stored in the leader, so that a new leader keeps running.
    m_IsSteered = false;
    engine::Joystick& stick = The<InputManager>().Stick();
    // In the input mode Static, moving the stick does not count as steering.
    stick.OnMoveStart(m_Scope, [this] { m_IsSteered = The<InputManager>().InputMode() != InputManager::Static; });
    stick.OnMoveEnd(m_Scope, [this] { m_IsSteered = false; });
    // Init subscribes the battle to its events, so it must come before InitLogic, where a mode
    // starts its phases and events can begin to fire.
    m_Battle->Init();
    m_Battle->InitLogic();
}

void BattleManager::ClearBattle()
{
    // The old battle is ended while it is still installed, so code that runs during End can still
    // reach it through this manager. It is destroyed only when the empty battle replaces it below.
    m_Battle->End();
    m_Scope.End();
    m_Battle = std::make_unique<BattleModeBase>();
    // Runs after the exchange, so that the behaviour trees take their leader from the empty battle
    // and do not keep a hero of the old one.
    SetMainRoleBTreeValue();
    // A battle can be left while the clock is paused or slowed; what follows must not inherit
    // that.
    The<engine::Clock>().Resume();
    The<engine::Clock>().SetSpeed(1);
}

void BattleManager::SetQueryHandlers()
{
    AliveHeroCount.SetHandler(m_Scope, [this] { return GetRoleNumber(); });
    AllAliveRoles.SetHandler(m_Scope, [this]() -> std::span<TargetableObject* const> {
        // The result is a view of m_AllAliveRoles, which the next call of this query overwrites.
        // Callers must use it at once and not store it.
        const auto& roles = BattleRoleGroup().GetAllAliveRoles();
        m_AllAliveRoles.assign(roles.begin(), roles.end());
        return m_AllAliveRoles;
    });
    // The prefix game:: is needed because the method with the same name hides the query inside
    // this class. The same holds for IsBattleFinish.
    game::CurrentBattleMode.SetHandler(m_Scope, [this] { return m_CurrentBattleMode; });
    game::IsBattleFinish.SetHandler(m_Scope, [this] { return IsBattleFinish(); });
    BattlePassedTime.SetHandler(m_Scope, [this] { return m_Battle->Timer().BattlePassedTime(); });
    BattleSceneName.SetHandler(m_Scope, [this] { return SceneName(); });
    ActivatedEnemyNumber.SetHandler(m_Scope, [this] { return BattleEnemyManager().GetActivatedEnemyNumber(); });
    TargetEnemyNumber.SetHandler(m_Scope, [this] { return BattleEnemyManager().TargetEnemyNumber(); });
}

void BattleManager::Update(float, float)
{
    // Without a leader nothing is written, but m_IsSteered keeps its value for the next one.
    if (RoleBase* leader = GetMainRole()) leader->IsInputMove = m_IsSteered;
}

void BattleManager::SetMainRoleBTreeValue()
{
    const RoleBase* leader = GetMainRole();
    // Without a leader an empty reference is stored, which replaces the previous hero.
    The<engine::Trees>().Set("mainRole", Ref<engine::SceneObject>(leader ? &leader->Object() : nullptr));
}

// ---- Queries

bool BattleManager::IsInBattle(BattleModeEnum battleMode) const
{
    // The mode alone is not enough: after a cleared CHAPTER battle m_CurrentBattleMode is still
    // CHAPTER, but the empty battle counts as finished, so the result is false.
    return battleMode == m_CurrentBattleMode && !IsBattleFinish();
}
bool BattleManager::IsBattleFinish() const { return m_Battle->IsBattleFinish(); }
BattleFinishResultEnum BattleManager::BattleFinishResult() const { return m_Battle->BattleFinishResult(); }
bool BattleManager::BattleFinish(BattleFinishResultEnum finishResult) { return m_Battle->BattleFinish(finishResult); }

BattleRoleGroupBase& BattleManager::BattleRoleGroup() const { return m_Battle->BattleRoleGroup(); }
BattleEnemyManagerBase& BattleManager::BattleEnemyManager() const { return m_Battle->BattleEnemyManager(); }
BattleAirDropManager& BattleManager::AirDrops() const { return m_Battle->AirDrops(); }
BattleBattleItemManager& BattleManager::BattleItems() const { return m_Battle->BattleItems(); }
BattleCommonCDManager& BattleManager::CommonCD() const { return m_Battle->CommonCD(); }
BattleRewardManager& BattleManager::Rewards() const { return m_Battle->Rewards(); }
BattleRoleComposeManager& BattleManager::RoleCompose() const { return m_Battle->RoleCompose(); }
BattleSkillStopTimeManager& BattleManager::TimeStop() const { return m_Battle->TimeStop(); }
BattleTimerManager& BattleManager::Timer() const { return m_Battle->Timer(); }
BattleUIManager& BattleManager::UI() const { return m_Battle->UI(); }

RoleBase* BattleManager::GetMainRole() const { return BattleRoleGroup().GetMainRole(); }
Vec3 BattleManager::TeamPosition() const
{
    const TargetableObject* fighter = GetMainRole();
    if (!fighter) fighter = SceneMiniGun();
    return fighter ? fighter->Object().Position() : m_Battle->Scene().LookAtPosition().Horizontal();
}
int BattleManager::GetRoleNumber() const { return BattleRoleGroup().GetAliveRoleCount(); }
bool BattleManager::HasRole(int roleId) const { return BattleRoleGroup().HasRole(roleId); }
RoleBase* BattleManager::GetRoleById(int roleId) const { return BattleRoleGroup().GetRoleById(roleId); }
RoleBase* BattleManager::GetRandomRole() const { return BattleRoleGroup().GetRandomAliveRole(); }

const SaveBaseConfigInfo& BattleManager::GetSceneCommonConfig() const { return m_Battle->CommonInfo(); }
CameraPosType BattleManager::CameraPosType() const { return GetSceneCommonConfig().cameraPosType; }
void BattleManager::SetCameraPosType(game::CameraPosType cameraPosType) { m_Battle->SetCameraPosType(cameraPosType); }
const std::string& BattleManager::SceneName() const { return GetSceneCommonConfig().sceneName; }
Vec3 BattleManager::GetMainRolePoint() const { return m_Battle->Scene().MainRolePoint(); }

// ---- Music

void BattleManager::PlayBgMusic(bool isPlay)
{
    if (!isPlay) return StopMusic();
    for (const auto& [music, scenes] : GameConfig().BATTLE_BGM_DICT) {
        // The first entry that lists the current scene decides. If its number is 0 or less, or if
        // no entry lists the scene, the music stays as it is.
        if (!Contains(scenes, SceneName())) continue;
        if (music > 0) PlayMusic(music);
        return;
    }
}

void BattleManager::PlayBossWarBgMusic(bool isPlay)
{
    if (!isPlay) return StopMusic();
    PlayMusic(The<engine::Random>().OneOf(GameConfig().BATTLE_BGM_BOSS));
}

}
