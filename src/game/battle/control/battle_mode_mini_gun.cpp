/*
 * Runs a battle in which heroes who cannot move and a gun operated by the player hold a barricade.
 * Loading places the heroes, puts the gun at the first hero's point and connects the barricade's
 * health to the display and to the defeat. The fight then opens the gun's input, and a periodic
 * update watches for touches and for the loss of the gun and all heroes. The touches seen there
 * also decide which reason a defeat shows.
 */
#include "game/battle/control/battle_mode_mini_gun.h"

#include "engine/app/forms.h"
#include "engine/app/texts.h"
#include "engine/base/clock.h"
#include "engine/world/world.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/damage_control.h"
#include "game/battle/control/battle_phases.h"
#include "game/battle/hud/battle_mini_gun_form.h"
#include "game/battle/hud/tip_manager.h"
#include "game/battle/population/battle_enemy_manager_mini_gun.h"
#include "game/battle/queries.h"
#include "game/core/form_ids.h"
#include "game/core/input_manager.h"
#include "game/core/setting_keys.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/battles.h"
#include "game/data/sceneconfig/scene_config_component.h"
#include "game/data/tables.h"
#include "game/lobby/mode_rules.h"
#include "game/save/views/role_view.h"

namespace game {

// The row can be read in the initialiser list because the base constructor has already filled
// m_StageConfig.
BattleModeMiniGun::BattleModeMiniGun()
    : BattleModeDaily(BattleModeEnum::MINIGUN), m_Row(GetDRBattleBaseMiniGun(m_StageConfig.BattleId))
{
    m_CommonInfo =
        The<SceneConfigComponent>().GetMachineGuardModeSceneConfig(m_StageConfig.SceneConfigId).baseInfo.commonInfo;
    m_BattleEnemyManager = std::make_unique<BattleEnemyManagerMiniGun>(*this);
}

void BattleModeMiniGun::InitLogic()
{
    StartPhases<BattlePhasePreload, BattlePhaseEntrance, BattlePhaseTeach, BattlePhaseReady, BattlePhaseBattle,
                BattlePhaseFinish>();
}

// ---- Before the fight

void BattleModeMiniGun::Preload(LoadGate& gate)
{
    EnemyPlan plan(m_Row, 6);
    plan.MaxActive = GameConfig().BATTLE_ENEMY_MAX_LIMIT_MINIGUN;
    BeginPart(m_CommonInfo, plan);
    // The handler reads m_MiniGun at each call, so it can be set before the gun has been loaded.
    SceneMiniGun.SetHandler(m_PartScope, [this]() -> TargetableObject* { return m_MiniGun.Get(); });

    auto team = GetCurrentTeamRoleInfoList(GetModeRules(BattleMode()).TeamOf(m_StageConfig));
    for (const auto& hero : team) hero->LimitBigSkill();
    std::vector<Vec3> positions;
    for (const std::string& name : m_CommonInfo.playerBornPosNameList) {
        const engine::SceneObject* point = The<engine::World>().Find(name);
        if (!point) engine::Fail("当前场景中找不到{0}!", name);
        positions.push_back(point->Position());
    }
    // The gun shares the first point with the first hero, who is its gunner. at() throws if the
    // scene settings name no points.
    m_MiniGunPos = positions.at(0);
    // Saved before the team is placed, because OnLoaded has to restore this view after removing
    // the main role.
    m_CameraPos = m_Scene.LookAtPosition();
    PlaceTeam(gate, std::move(team), positions, RoleCreateType::Turret);
    PlaceGun(gate);
    PreloadMonsters(gate, plan.Monsters());
    m_BattleEnemyManager->CreateFirstGroup();
    GuardObstacle();
}

// The gun's level is the average level of the heroes.
void BattleModeMiniGun::PlaceGun(LoadGate& gate)
{
    const auto& heroes = m_BattleRoleGroup.InitRoleList();
    int levels = 0;
    for (const auto& hero : heroes) levels += hero->RoleLevel;
    // Levels 10, 12 and 15 add up to 37, and 37 / 3 is rounded down to 12, which selects row
    // 10012. With no heroes the divisor becomes 1 and the row is 10000.
    auto gun = engine::MakePooled<MiniGunData>(GetDRMiniGun(10000 + levels / std::max(int(heroes.size()), 1)));
    gun->Position = m_MiniGunPos;
    gun->GunTurnBodyPartPath = "Bone002/Dummy001/Dummy002";
    gun->GunFirePartPath = "Bone002/Dummy001/Dummy002/Bone001";
    gun->IsActive = true;
    const Loading shown = The<engine::Entities>().Show<game::MiniGun>(gun);
    gate.Await("the gun", shown);
    // The gun appears only when loading has finished, so it is looked up by its id then. Until
    // that moment m_MiniGun is not set; the gate waits for the same loading.
    m_PartScope.When(shown, [this, id = gun->Id] {
        m_MiniGun = dynamic_cast<game::MiniGun*>(The<engine::Entities>().Find(id));
        const auto& team = m_BattleRoleGroup.InitRoleList();
        if (m_MiniGun && !team.empty()) m_MiniGun->ShowGunner(team.front()->RoleId); // the leader operates the gun
    });
}

void BattleModeMiniGun::GuardObstacle()
{
    auto* obstacle = The<engine::World>().First<DamageControl>();
    if (!obstacle) engine::Fail("the scene has no barricade");
    // Bound before the health is set, so that the first values already reach UpdateObstacleHpShow.
    obstacle->BindUpdateHPAction([this](int curHp, int maxHp) { UpdateObstacleHpShow(curHp, maxHp); });
    // removes the handler, so that later hits do not call it
    m_PartScope.AtEnd([barricade = Ref<DamageControl>(obstacle)] {
        if (barricade) barricade->BindUpdateHPAction({});
    });
    obstacle->SetHp(float(m_Row.ObstructionsHp));
    obstacle->UpdateHpAction();
    Fire(ObstacleUIHp{});
}

void BattleModeMiniGun::OnLoaded()
{
    BattleModeDaily::OnLoaded();
    m_BattleRoleGroup.RemoveMainRole(); // the gun shows its own model of the leader, see ShowGunner
    m_Scene.SetLookAtPoint(m_CameraPos);
    // The heroes are held for as long as these entries exist; EndFight releases them by clearing
    // the list.
    for (RoleBase* hero : m_BattleRoleGroup.GetAllAliveRoles())
        m_MovementHolds.push_back(hero->Hold(StatusEffect::CannotMove));
}

// ---- The fight

void BattleModeMiniGun::StartFight()
{
    BattleModeDaily::StartFight();
    if (ClaimFirstTime(Constant::Setting::IsVisitedMiniGun)) TipManger::EnterMiniGun();
    EnableMiniGunInput();
    The<engine::Forms>().Open(UIFormId::BattleMiniGunForm);
    // Counts the start of the fight as a touch. Otherwise the guide could appear at once and not
    // after its delay.
    m_LastTouch = The<engine::Clock>().GameTime();
}

void BattleModeMiniGun::EnableMiniGunInput()
{
    if (!m_MiniGun) engine::Fail("机枪对象不存在！无法开启输入！");
    m_MiniGun->EnableInput();
}

void BattleModeMiniGun::ShowTouchMoveGuide(bool visible)
{
    // If the form is not open, the request is dropped. The periodic update repeats it.
    if (auto* form = dynamic_cast<BattleMiniGunForm*>(The<engine::Forms>().Find(UIFormId::BattleMiniGunForm)))
        form->ShowGuide(visible);
}

void BattleModeMiniGun::UpdateObstacleHpShow(int curHp, int maxHp)
{
    if (curHp < 1) BattleFinish(BattleFinishResultEnum::MISSION_FAILURE);
    // Health 250 of 1000 gives 0.25. The divisor is at least 1, so a maximum of 0 does not divide
    // by zero. WhyLost later reads the displayed life to tell the causes of defeat apart.
    m_UI.UpdateMiniGunLife(float(curHp) / float(std::max(maxHp, 1)));
}

void BattleModeMiniGun::OnTimerIntervalUpdate()
{
    constexpr double GuideDelay = 5; // seconds without a touch until a guide explains the gun
    const bool isGunLost = !m_MiniGun || m_MiniGun->IsDead();
    // Without this defeat the battle might never end: nothing could kill enemies that do not attack the barricade.
    if (isGunLost && m_BattleRoleGroup.IsLost()) BattleFinish(BattleFinishResultEnum::MISSION_FAILURE);
    const double now = The<engine::Clock>().GameTime();
    // isGunLost covers a missing gun and is tested first, so the pointer is not followed when it
    // is null.
    if (!isGunLost && m_MiniGun->IsTouchDown) {
        m_HasFired = true;
        m_LastTouch = now;
    }
    // After a last touch at second 100 the guide appears once the time has passed 105, and the
    // next touch hides it.
    ShowTouchMoveGuide(!isGunLost && now > m_LastTouch + GuideDelay);
}

void BattleModeMiniGun::EndFight()
{
    The<engine::Forms>().Close(UIFormId::BattleMiniGunForm);
    if (!IsWon()) return;
    // The winners leave their posts for the last picture.
    m_MovementHolds.clear();
    for (RoleBase* hero : m_BattleRoleGroup.GetAllAliveRoles())
        hero->GetRoleData().CreateType = RoleCreateType::Normal;
    // The leader was removed in OnLoaded and existed only as the gun's model. That model is hidden
    // and a normal hero created for the picture; without a working gun there is no model to
    // replace.
    if (!m_MiniGun || m_MiniGun->IsDead()) return;
    const BattleRoleMemento gunner{.RoleId = m_BattleRoleGroup.InitRoleList().front()->RoleId};
    m_BattleRoleGroup.CreateRole(gunner, m_MiniGun->HideGunner(), RoleCreateType::Normal);
}

std::string BattleModeMiniGun::WhyLost() const
{
    // Tested first, so a player who never touched the gun is told about it whatever was lost.
    // After that, remaining barricade life means that the gun and the heroes fell.
    if (!m_HasFired) return engine::Text("text_defeat_gun");
    return engine::Text(m_UI.MiniGunLife() > 0 ? "text_defeat_dead" : "text_defeat_barricade");
}

FinishCamera BattleModeMiniGun::GetFinishCamera() const // victory: the camera shows a hero; defeat: the barricade
{
    if (IsWon()) return {};
    return {.LookAtZ = m_MiniGunPos.Z + 6};
}

}
