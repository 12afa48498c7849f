/*
 * Runs a hero from the moment he is shown until he dies or is hidden. OnInit finds the parts of
 * his scene object once, and OnShow resets all state and then builds weapons, skills and bonuses
 * before InitShow lets him enter the battle in the way his CreateType demands. From then on the
 * behaviour tree decides what he does, the motion controller moves him and the animation
 * controller shows it. Status effects and the active flag meet in UpdateStopped, which pauses or
 * resumes both tree and animation. Code that changes one of these states must call UpdateStopped
 * afterwards.
 */
#include "game/battle/actors/role_base.h"

#include "engine/base/clock.h"
#include "engine/draw/camera.h"
#include "engine/draw/renderer.h"
#include "engine/motion/animator.h"
#include "engine/world/navigation.h"
#include "engine/world/physics.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/fade_outs.h"
#include "game/battle/combat/weapon.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/hud_events.h"
#include "game/battle/population/air_drops.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/population/role_events.h"
#include "game/battle/skills/skill_reader.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/core/enums/heroes.h"
#include "game/core/input_manager.h"
#include "game/core/sounds.h"
#include "game/core/test_component.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/drops.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/weapons.h"
#include "game/data/sceneconfig/scene_config.h"
#include "game/data/tables.h"
#include "game/save/views/role_view.h"

#include <cmath>

namespace game {

constexpr GameEffectId LeaderRingEffect = 10014;
constexpr GameEffectId StepsInSnowEffect = 10015;
constexpr GameEffectId StepsInDustEffect = 10016;
constexpr int StrengthEffect = 10100; // effect of strength level 0; the level is added to this id
constexpr GameEffectId HeroesMergeEffect = 10402;
// OnCall adds the index of the step event to this id, so the sounds of the four events must have
// consecutive ids.
constexpr GameSoundId FirstStepSound = 10045;

using engine::SceneObject;

// The quoted names are the keys in the archive, so they must keep matching the stored data even if
// a member is renamed.
void RoleBehaviorTreeConfig::Fields(engine::Archive& a)
{
    a("RoleMainBTree", RoleMainBTree)("RoleFollowBTree", RoleFollowBTree);
}

void RoleHand::Fields(engine::Archive& a) { a("Mount", Mount)("Weapon", Weapon); }

void RoleTraits::Fields(engine::Archive& a)
{
    a("Hands", Hands)("BarHeight", BarHeight)("AimTime", AimTime)("RotateSpeed", RotateSpeed);
    a("SightBeyondRange", SightBeyondRange);
}

namespace {
// Shows heroes and enemies through houses, in their own colours.
void ShowThroughHouses(bool isOn)
{
    static const engine::Name showsHidden{"ShowsHidden"};
    The<engine::Shaders>().Switch(showsHidden, isOn);
}
}

// ---- Showing and hiding

namespace {
int GetFootStepEffectId(int roleId) // footsteps in snow or dust; 0: no effect
{
    const SaveBaseConfigInfo& scene = The<BattleManager>().GetSceneCommonConfig();
    const WEATHERLEVEL level = scene.weatherInfo.weatherLevel;
    if (roleId == HeroId::Omega) return 0;
    // The scene name is checked before the weather, so a dust scene shows dust even while it
    // snows.
    if (scene.sceneName.find("Dust") != std::string::npos && scene.sceneName != "Dust_OilField")
        return StepsInDustEffect;
    // The range test relies on the order of WEATHERLEVEL: each level declared between these two
    // also counts as snow.
    return level >= WEATHERLEVEL::小雪 && level <= WEATHERLEVEL::大雪 ? StepsInSnowEffect : 0;
}
}

// Looks up everything that stays the same while the object is reused. What changes from one battle
// to the next belongs in OnShow.
void RoleBase::OnInit()
{
    TargetableObject::OnInit();
    SceneObject& object = Object();
    // The model is simply the first child, so the order of the children in the scene object
    // matters.
    m_Model = object.Children().empty() ? nullptr : object.Children().front();
    if (!m_Model) engine::Fail("hero object {0} has no child object for the model", object.Name());
    m_Traits = &object.GetOrAdd<RoleTraits>();
    m_NavMeshAgent = &object.Need<engine::NavAgent>();
    m_Collider = &object.Need<engine::Collider>();
    m_BTree = &object.Need<engine::Tree>();
    m_MeshRenderer = object.FindInChildren<engine::SkinnedRenderer>(engine::Inactive::Include);
    m_SelectionGo = object.Find("RoleSelection");
    const auto& trees = object.Need<RoleBehaviorTreeConfig>();
    m_RoleMainBTree = engine::LoadTree(trees.RoleMainBTree);
    m_RoleFollowBTree = engine::LoadTree(trees.RoleFollowBTree);
    // The agent stays off until SetActivate has placed the hero; ActivateAtPosition then warps it
    // to the start position.
    m_NavMeshAgent->SetEnabled(false);
}

// The order matters: state is cleared first, weapons and skills follow, and InitShow comes after
// them because it applies strength levels and may add the hero to the team.
void RoleBase::OnShow(engine::EntityData& data)
{
    // GetRoleData uses an unchecked static_cast everywhere, so the type is verified here, once,
    // before anything reads the data.
    if (!dynamic_cast<game::RoleData*>(&data)) engine::Fail("hero not shown: its data is not a RoleData");
    TargetableObject::OnShow(data);
    // Assigns only the RoleState part of this object; the other members keep their values and are
    // reset one by one below.
    static_cast<RoleState&>(*this) = {};
    // This also drops LeavingHold, so a hero who left the previous scene invincible does not start
    // this one that way.
    m_State = {};
    m_AwayHolds = {};
    m_IsMoving = m_IsAttacking = false;
    m_Weapon_Main = m_Weapon_Secondary = {};
    // The animator must be known before the first animation call, and InitShow may already play a
    // clip.
    m_AnimController.RefreshAnimator(Object().FindInChildren<engine::Animator>(engine::Inactive::Include));
    m_AnimController.ResetMoveState();
    m_NavMeshAgent->SetPriority(60);
    m_NavMeshAgent->SetStoppingDistance(0.02f);
    m_Collider->SetEnabled(true);
    // Registered for the end of the hero's life, so that tree, agent, weapon and rings are
    // switched off without a separate call from each place that ends it.
    UntilDeath().AtEnd([this] { StopFighting(); });
    m_Bonuses.Begin(m_Scope);
    ShowWeapon();
    InitSkill();
    m_MotionController.SetRotateSpeed(m_Traits->RotateSpeed);
    SetAttackRange(GetRoleData().GetWeaponRange());
    ShowSelection(false, false);
    SetShine(0);
    if (auto* corpse = Object().Get<EffectFadeOutEntity1>()) corpse->Reset();
    ShowHp(true);
    m_Bonuses.InitRelic();
    if (const int steps = GetFootStepEffectId(VORoleInfo().RoleId))
        The<EffectManager>().AddGameEffect(steps, GameEffectData::Endless, *this, m_Model);
    InitShow();
    m_Bonuses.ProWeaponSkill2();
    m_Bonuses.ProWeaponSkill3();
    // For example, with 500 HP lost before and 400 HP now, he loses 399 and starts with 1.
    ConsumeHP(std::min(GetRoleData().LostHp, CurHp() - 1)); // the hero keeps at least 1 HP, even if his maximum fell
    // Stored only after relics and weapon skills have been applied, so that AttackKind::Initial
    // includes their effect.
    StoreInitialAttack();
    UpdateStopped();
    if (The<BattleManager>().CurrentBattleMode() != BattleModeEnum::MINIGUN) return;
    m_Scope.Run([this]() -> Routine { // removes all skills: heroes beside the turret only shoot
        // By the end of the frame the OnShow code of derived heroes has run too, so it still finds
        // the skills it sets up.
        co_await EndOfFrame{};
        Skills().ClearSkill();
    });
}

// Activation comes first because it enables the agent, and only an enabled agent can be warped. A
// turret hero's agent is not enabled here, so he is not warped.
void RoleBase::ActivateAtPosition()
{
    SetActivate(GetRoleData().IsActive);
    if (m_NavMeshAgent->IsEnabled()) m_NavMeshAgent->Warp(GetRoleData().Position);
}

// Decides how the hero enters. Normal, turret and rescued heroes join the team at once, a revived
// hero joins after his descent, and an NPC does not join here at all.
void RoleBase::InitShow()
{
    game::RoleData& data = GetRoleData();
    m_Model->SetLocalRotation({});
    switch (data.CreateType) {
    case RoleCreateType::Normal:
    case RoleCreateType::Turret:
        ActivateAtPosition();
        The<BattleManager>().BattleRoleGroup().AddRole(*this);
        ApplyComposeLevel();
        return;
    case RoleCreateType::Revive: return ReviveShow();
    case RoleCreateType::Rescue:
        ActivateAtPosition();
        The<BattleManager>().BattleRoleGroup().AddRole(*this);
        ApplyComposeLevel();
        // The rescued hero is already in the team but can neither attack nor be hurt until
        // ReturnToMainRole finds him close to the leader.
        ReturnTeam(false);
        m_Scope.Run([this] { return ReturnToMainRole(); });
        return;
    case RoleCreateType::Compose: return ComposeShow();
    case RoleCreateType::Npc:
        Object().SetName(Format("NPC_Role_{0}", data.TypeId));
        // An NPC uses only two of the four holds. They last until ReturnTeam or the next OnShow
        // replaces them.
        m_AwayHolds = {Hold(StatusEffect::Invincible), Hold(StatusEffect::CannotMove), {}, {}};
        SetActivate(data.IsActive);
        return;
    default: return;
    }
}

void RoleBase::ApplyComposeLevel()
{
    GetRoleData().RoleAttrStrengthLevel = GetRoleData().ComposeLevel;
    m_Bonuses.AttrStrength();
    // The 0 suppresses the effect for a new level, since the hero had this level before he
    // appeared; only the mark at his feet is shown.
    ShowStrength(0, 0.5f);
}

void RoleBase::ComposeShow()
{
    const int level = GetRoleData().ComposeLevel;
    // Without a level the hero is neither activated nor added to the team.
    if (level <= 0) return;
    SetComposeLevel(level);
    AddGameEffect(HeroesMergeEffect, 3);
    ActivateAtPosition();
    The<BattleManager>().BattleRoleGroup().AddRole(*this);
}

void RoleBase::SetComposeLevel(int level)
{
    game::RoleData& data = GetRoleData();
    data.ComposeLevel = level;
    // RoleStrength below adds the last level, hence level - 1. A merge to level 2 turns strength 0
    // into 1 and then 2, while a hero who already has strength 3 goes on to 4, if the maximum
    // allows it.
    data.RoleAttrStrengthLevel = std::max(data.RoleAttrStrengthLevel, level - 1);
    RoleStrength(0.5f);
}

bool RoleBase::CanRoleStrength() const
{
    return GetRoleData().RoleAttrStrengthLevel < GameConfig().BATTLE_ATTR_STRENGTH_MAX_LEVEL;
}

void RoleBase::RoleStrength(float footMarkDelay)
{
    int& level = GetRoleData().RoleAttrStrengthLevel;
    // At the maximum the level stays the same, but bonuses and effects are still refreshed.
    // Callers who must not waste a level ask CanRoleStrength first.
    level = std::min(level + 1, GameConfig().BATTLE_ATTR_STRENGTH_MAX_LEVEL);
    m_Bonuses.AttrStrength();
    ShowStrength(StrengthEffect, footMarkDelay);
}

// Shows an effect for a new strength level (firstEffectId > 0), then a mark at the hero's feet. Only for levels 1–3.
void RoleBase::ShowStrength(int firstEffectId, float footMarkDelay)
{
    // Levels 1 to 3 keep their value, while 4 and above become 4 % 4 = 0, which means no effect
    // and no mark.
    const auto effectLevel = [this] { return std::min(GetRoleData().RoleAttrStrengthLevel, 4) % 4; };
    if (firstEffectId > 0 && effectLevel() > 0) AddGameEffect(firstEffectId + effectLevel(), 3);
    // The level is read again when the delay ends, so after two quick upgrades the mark shows the
    // newer level. The old mark is removed first, so only one remains.
    UntilDeath().After(footMarkDelay, [this, effectLevel] {
        The<EffectManager>().RemoveGameEffect(m_State.StrengthFootMarkEffectId);
        m_State.StrengthFootMarkEffectId =
            effectLevel() > 0 ? AddGameEffect(GameEffects::StrengthFootmark + effectLevel(), GameEffectData::Endless)
                              : 0;
    });
}

// The hero slides down a rope, then runs to his team.
void RoleBase::ReviveShow()
{
    // The hero returns in stages: the model appears after 1.6 seconds, he joins the team after
    // 3.1, and collider and behaviour tree follow after 3.9.
    m_Model->SetActive(false);
    m_Collider->SetEnabled(false);
    SetActivate(false);
    m_Scope.Run([this]() -> Routine {
        co_await Seconds(0.1f);
        AirDropLine::Show(Object().Position());
        co_await Seconds(1.5f);
        m_Model->SetActive(true);
        // Lifts him 60 units so that the move down to height 0.1, which takes as long as the wait
        // below, looks like a descent.
        Object().SetPosition(Object().Position() + engine::Up * 60);
        m_AnimController.PlayRopeDescent();
        engine::MoveYTo(m_Scope, Object(), 0.1f, 1.5f);
        co_await Seconds(1.5f);
        m_AnimController.StopRopeDescent();
        The<BattleManager>().BattleRoleGroup().AddRole(*this);
        co_await Seconds(0.8f);
        if (The<BattleManager>().IsBattleFinish()) co_return; // the hero already poses with the winners
        m_Collider->SetEnabled(true);
        ReturnTeam(false);
        SetActivate(true);
        co_await ReturnToMainRole();
    });
}

// Sets or clears all protections of an absent hero together. Assigning the array releases the
// earlier holds, so repeated calls do not pile up.
void RoleBase::ReturnTeam(bool isBack)
{
    if (isBack)
        m_AwayHolds = {};
    else
        m_AwayHolds = {Hold(StatusEffect::CannotAttack), Hold(StatusEffect::CannotBeSelected),
                       Hold(StatusEffect::CannotBeHurt), Hold(StatusEffect::Invincible)};
}

// Checks twice a second whether the hero is within 3 metres of the leader. It also ends if he
// becomes the leader himself, because he would otherwise wait for nobody and stay unable to
// attack.
Routine RoleBase::ReturnToMainRole()
{
    while (!IsMainRole) {
        const RoleBase* leader = The<BattleManager>().GetMainRole();
        // Wait until the hero is near the leader. Without a leader, do not wait.
        if (!leader || Distance(leader->Object().Position(), Object().Position()) < 3) break;
        co_await Seconds(0.5f);
    }
    ReturnTeam(true);
}

static constexpr int SkillsWithDuration[] = {10062, 10085, 10102, 10074}; // skills of Mr. V, Carl, Rosalia and Julia

// Builds the skills from the hero's saved data, then adds the chips. A merged hero takes over the
// skills and chips he carries instead.
void RoleBase::InitSkill()
{
    const auto skills = IsOn(&Test::TestComponent::IsEnableRoleAllSkill) ? VORoleInfo().GetAllSkillInfoList()
                                                                         : VORoleInfo().GetAllCanUseSkillInfoList();
    for (const VONewRoleSkillInfo& info : skills) {
        const DRNewRoleSkill& row = *info.DRRoleSkill;
        SkillData skill;
        skill.ID = info.SkillId;
        skill.TriggerType = SkillData::Trigger(row.SkillTrigger);
        skill.NormalTriggerNumber = row.SkillTriggerValue;
        if (IsOn(&Test::TestComponent::IsTestSkill) && skill.TriggerType == SkillData::Trigger::Time)
            skill.NormalTriggerNumber = 6;
        skill.NormalDuration = row.SkillDuration;
        skill.SkillType = info.SkillType;
        skill.SkillCastDistance = row.SkillCastDistance;
        skill.SkillAddAttr = row.SkillAttrAdd;
        skill.SkillIcon = info.SkillIcon;
        Skills().AddSKill(skill);
    }
    Skills().AddAllSkillAttr();
    if (const auto& carried = GetRoleData().ComposeSkillData) {
        auto skillManager = std::make_unique<SkillManager>(carried->roleComposeSkillManager);
        // The manager was built from the one in the hero's data, so it must be told that it now
        // belongs to this hero.
        skillManager->SetOwner(*this);
        AdoptSkills(std::move(skillManager));
        m_Bonuses.SetChips(carried->roleSkillChipManager);
        // The cooldown and duration bonuses below are skipped for a hero with carried skills.
        return;
    }
    RoleSkillChipManager chips;
    chips.Init(Skills());
    m_Bonuses.SetChips(chips);
    for (const VONewRoleSkillInfo& info : skills)
        Skills().PermanentReduceSpecifyRoleSkillCd(
            info.SkillId, chips.GetChipValue(info.SkillId, ChipType::Common_SkillCdTimeReduce));
    // Only the listed skills get longer through AddKeepTime chips; a new skill with a duration
    // must be added to the list.
    for (const int id : SkillsWithDuration) {
        if (Skills().HasSkill(id)) Skills().AddSkillDuration(id, chips.GetChipValue(id, ChipType::AddKeepTime));
    }
}

// Requests one weapon entity for each hand. The pointers to the weapons are set later, in
// OnAttached, so code must cope with a hero whose weapon is still null.
void RoleBase::ShowWeapon()
{
    for (size_t i = 0; i < m_Traits->Hands.size(); ++i) {
        const auto& [mount, index] = m_Traits->Hands[i];
        SceneObject* hand = Object().Find(mount);
        if (!hand) {
            Log(engine::Level::Error, "武器挂点{0}为空！请检查！", mount);
            // A missing mount costs the hero only this weapon; the other hands are still equipped.
            continue;
        }
        auto weapon = std::make_shared<WeaponData>(GetRoleData().VORoleInfo, index);
        weapon->Position = hand->Position();
        weapon->Rotation = hand->Rotation();
        weapon->ParentEntity = this;
        weapon->ParentTransform = hand;
        weapon->WeaponRole = m_Model;
        weapon->AttackInterval = GetRoleData().AttackSpeed();
        // The index of the hand travels with the weapon, so that OnAttached can tell the main
        // weapon from the secondary one.
        weapon->UserData = int(i);
        The<engine::Entities>().Show(weapon->ClassName, weapon);
    }
}

void RoleBase::OnAttached(engine::Entity& child)
{
    TargetableObject::OnAttached(child);
    if (auto* weapon = dynamic_cast<WeaponBase*>(&child))
        (weapon->WeaponData().UserData == 0 ? m_Weapon_Main : m_Weapon_Secondary) = weapon;
}

void RoleBase::OnUpdate(float elapsed, float realElapsed)
{
    TargetableObject::OnUpdate(elapsed, realElapsed);
    if (!IsActive()) return;
    const Vec2 stick = The<InputManager>().GetAxisXY();
    // The ring keeps its last direction while the stick is released, and SelectionForward relies
    // on that. With X before Y, atan2 measures from straight up: stick (0, 1) gives 0 degrees and
    // (1, 0) gives 90.
    if (IsMainRole && m_SelectionGo && stick != Vec2{})
        m_SelectionGo->SetLocalRotation(
            RoleMotionController::GetTransformTowardsDir(engine::Degrees(std::atan2(stick.X, stick.Y))));
    m_attack_time = std::max(m_attack_time - elapsed, 0.f);
    UpdateDirectionTips(elapsed);
    // OnDead runs once, when the HP are gone but the hero is not yet marked as dead. Nothing else
    // is updated in that step.
    if (IsDead() && !IsDeaded()) return OnDead();
    m_Bonuses.AdjustHpToMaximum(); // a buff may have changed the maximum HP
    if (m_State.Passive.SkillId != 0) Update50PerSkill();
    if (IsMainRole) ShowThroughHouses(IsBehindHouse());
    // The animation speed is passed on only when the move speed factor has changed, which spares
    // the tree and the animator a call in each step.
    if (m_State.AnimationSpeed == GetRoleData().MoveSpeedMultiple()) return;
    m_State.AnimationSpeed = GetRoleData().MoveSpeedMultiple();
    UpdateStopped();
}

void RoleBase::OnPhysics(float elapsed)
{
    if (Id() != 0) m_MotionController.OnFixedUpdate(elapsed);
}

void RoleBase::StopFighting()
{
    if (IsMainRole) ShowThroughHouses(false);
    m_BTree->Stop();
    m_NavMeshAgent->SetEnabled(false);
    SetIsMoving(false);
    StopAttack();
    ShowSelection(false, false);
    ShowFriendRing(false);
    ShowDirectionTip(false);
    // Adding the negative count removes all poisons at once.
    ChangePoison(-m_State.Poisons);
}

void RoleBase::OnHide(bool isShutdown)
{
    TargetableObject::OnHide(isShutdown);
    IsInputMove = false;
    m_MotionController.ResetRoleMotionContoller();
}

// ---- Membership of the team

void RoleBase::ShowHp(bool isShow) { engine::Fire(HeadBarRequestEventArgs{this, m_Traits->BarHeight, isShow}); }

// Switches the hero between leading and following by exchanging his tree. A dead hero keeps his
// role, so no tree is installed for him.
void RoleBase::SetMainRoleOrFollow(bool isMainRole, bool isFirst)
{
    if (IsDeaded()) return;
    if (!isMainRole) ShowDirectionTip(false);
    IsMainRole = isMainRole;
    m_NavMeshAgent->SetPriority(isMainRole ? 30 : 60); // other heroes walk around the leader and never push him
    m_BTree->Install(isMainRole ? m_RoleMainBTree : m_RoleFollowBTree);
    ShowSelection(isMainRole, isFirst);
}

void RoleBase::SetActivate(bool isActive)
{
    GetRoleData().IsActive = isActive;
    EnableNavMeshAgent(isActive);
    // An already running tree is not started again; UpdateStopped only pauses or resumes it.
    if (isActive && !m_BTree->IsRunning()) m_BTree->Start();
    UpdateStopped();
}

void RoleBase::EnableNavMeshAgent(bool isEnable)
{
    // The agent of a turret hero is left alone, so he stays where he was placed, and a dead hero's
    // agent cannot be switched on again.
    if (GetRoleData().CreateType != RoleCreateType::Turret) m_NavMeshAgent->SetEnabled(isEnable && !IsDeaded());
}

// Pauses animation and tree of a hero who is frozen, stunned or inactive, or whose time is stopped.
void RoleBase::UpdateStopped()
{
    // The result is worked out anew from all effects, so the end of one effect does not wake a
    // hero whom another still holds.
    const bool isStopped =
        Has(StatusEffect::ActionStopped) || Has(StatusEffect::Frozen) || Has(StatusEffect::TimeStopped);
    if (m_AnimController.Animator()) m_AnimController.SetPlaySpeed(isStopped ? 0 : m_State.AnimationSpeed);
    // A dizzy or inactive hero keeps his animation running; only his tree pauses and he stops
    // moving.
    const bool isWaiting = isStopped || Has(StatusEffect::Dizzy) || !IsActive();
    if (isWaiting) SetIsMoving(false);
    isWaiting ? m_BTree->Pause() : m_BTree->Resume();
}

void RoleBase::ShowSelection(bool isShow, bool isFirst)
{
    if (!m_SelectionGo) return;
    m_SelectionGo->SetActive(isShow);
    if (isShow && !isFirst) AddGameEffect(LeaderRingEffect, 2);
}

void RoleBase::ShowFriendRing(bool isShown)
{
    if (SceneObject* ring = m_Model->Find("Friend")) ring->SetActive(isShown);
}

bool RoleBase::IsBehindHouse() const
{
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return false;
    // The ray aims one unit above the hero's feet and ends there, so houses behind him do not
    // count.
    const Vec3 eye = camera->Object().Position(), offset = Object().Position() + engine::Up - eye;
    return The<engine::Physics>()
        .RayCast(eye, Normalize(offset), engine::Length(offset), Constant::Layer::DefaultLayerMask)
        .has_value();
}

Vec3 RoleBase::SelectionForward() const { return m_SelectionGo ? m_SelectionGo->Forward() : m_Model->Forward(); }

Vec3 RoleBase::GetRoleResetPosition() const
{
    const IBattleRoleGroup& team = The<BattleManager>().BattleRoleGroup();
    const RoleBase* leader = team.GetMainRole();
    // Stores the formation position for this step, because the tree needs it several times. Recalculated if the
    // leader moves.
    const int64_t stepKey =
        (The<engine::Clock>().StepCount() << 32) + (leader ? leader->Object().TransformVersion() : 0);
    // exchange stores the new key and returns the old one. In step 7 with leader version 3 the key
    // is (7 << 32) + 3; a second call with the same key returns the stored position without
    // another path search.
    if (std::exchange(m_ResetStep, stepKey) == stepKey) return m_ResetPosition;
    m_ResetPosition = team.GetRoleResetPoint(GetRoleData().RoleIndexInTeam);
    // The path is checked only for followers who stand on the navigation mesh.
    if (!leader || leader == this || !m_NavMeshAgent->IsOnMesh()) return m_ResetPosition;
    // Static, so that its memory is reused from call to call; the contents are not used
    // afterwards.
    static std::vector<Vec3> path;
    if (The<engine::Navigation>().FindPath(Object().Position(), m_ResetPosition, path) != engine::PathKind::Complete)
        m_ResetPosition = leader->Object().Position();
    return m_ResetPosition;
}

// ---- Moving and shooting

void RoleBase::TowardsInput()
{
    if (!IsUsingSkill()) m_MotionController.TowardsInput(m_Scope);
}

// Takes the hero away from his tree: he becomes inactive, UpdateStopped pauses the tree, and the
// motion controller alone moves him. The agent is enabled directly, because SetActivate(true)
// would resume the tree.
void RoleBase::MoveToDestination(Vec3 destination, float moveSpeed)
{
    GetRoleData().IsActive = false;
    IsInputMove = false;
    m_State.LeavingHold = Hold(StatusEffect::Invincible);
    SetAttackState(false);
    UpdateStopped();
    EnableNavMeshAgent(true);
    m_MotionController.MoveToDestination(destination, moveSpeed);
    TowardsTargetDirectly(destination);
}

void RoleBase::SetIsMoving(bool isMoving)
{
    m_IsMoving = isMoving;
    OnMoveStateChange();
}

void RoleBase::SetAttackRange(float range)
{
    m_AttackRange = range;
    // With range 8 and SightBeyondRange 3 the tree finds enemies within 11 metres and attacks
    // within 8. The quoted names must match those used in the trees.
    m_BTree->Set("FindEnemyRadius", range + m_Traits->SightBeyondRange);
    m_BTree->Set("AttackEnemyRadius", range);
}

void RoleBase::SetAttackState(bool isAttacking)
{
    // Repeated calls must change nothing: they would restart the aim time again and again, and the
    // hero would never get to shoot.
    if (m_IsAttacking == isAttacking) return;
    m_IsAttacking = isAttacking;
    OnAttackStateChange();
    isAttacking ? m_AnimController.StartReadyFire() : m_AnimController.EndReadyFire();
    m_attack_time = m_Traits->AimTime;
    if (!isAttacking) StopAttack();
}

void RoleBase::PlayIdle()
{
    SetIsMoving(false);
    m_AnimController.PlayIdle();
    SetAttackState(false);
}

void RoleBase::PlayIdleAttack()
{
    SetIsMoving(false);
    m_AnimController.PlayIdleAttack();
    SetAttackState(true);
}

void RoleBase::StopAttack()
{
    if (m_Weapon_Main) m_Weapon_Main->StopAttack();
}

const DRNewRoleSkill& RoleBase::SkillRow(int skillId) const
{
    return *VORoleInfo().GetSkillInfoBySkillGroup(skillId).DRRoleSkill;
}

// Initial is the value stored at the start of the battle, Base comes from the base attributes
// alone, and each other kind gives the current attack.
int RoleBase::Attack(AttackKind attack) const
{
    switch (attack) {
    case AttackKind::Initial: return m_State.Attack;
    case AttackKind::Base: return int(GetAttributes().BaseAttr.Get(AttributeTypeEnum::ATTACK));
    default: return GetRoleData().Attack();
    }
}

int RoleBase::SkillDamage(int skillId, AttackKind attack) const
{
    Percent damage, chipDamage;
    HeroSkillReader(*this, SkillRow(skillId))("damage", damage)(ChipType::AttackPercent, chipDamage);
    const int attackValue = Attack(attack);
    // Both percentages refer to the same attack value and are added, not multiplied. With attack
    // 200, 150 % from the skill and 20 % from chips the result is 300 + 40 = 340.
    return damage.Of(attackValue) + chipDamage.Of(attackValue);
}

std::shared_ptr<DamageInfo> RoleBase::MakeShotHit(int damage)
{
    Hit hit = MakeHit(this);
    hit->Damage = damage;
    hit->AttackPoint = Object().Position();
    hit->DamageType = DamageType::NORMAL;
    hit->BackDis = VORoleInfo().WeaponInfo.WeaponFeature->Repel;
    return hit;
}

bool RoleBase::CanReach(const TargetableObject& target) const
{
    // Compares squares to avoid a square root; a target exactly at the edge of the range still
    // counts as reachable.
    return target.IsValidTarget() &&
           DistanceSquared(target.Object().Position(), Object().Position()) <= m_AttackRange * m_AttackRange;
}

// Cheap checks come first and the ray cast last. The aim time in m_attack_time is not part of this
// test.
bool RoleBase::CanFire(const TargetableObject& target) const
{
    if (The<Test::TestComponent>().RoleStopFire || !m_Weapon_Main || !m_Weapon_Main->Object().IsActive() ||
        IsUsingSkill() || IsDead() || !CanReach(target))
        return false;
    const Vec3 from = Object().Position();
    // The ray starts 1.4 units above the feet and follows the model's present direction, not the
    // line to the target. Only its first obstacle counts.
    const auto obstacle = The<engine::Physics>().RayCast(from + engine::Up * 1.4f, m_Model->Forward(),
                                                         Distance(from, target.Object().Position()) + 0.1f,
                                                         Constant::Layer::DefaultLayerMask);
    static const engine::Name guardCar{"GuardCar"};
    // Only an object tagged GuardCar blocks the shot; other obstacles in the way do not stop the
    // hero from firing.
    return !obstacle || obstacle->Collider->Object().Tag() != guardCar;
}

bool RoleBase::Fire(TargetableObject& target)
{
    if (!CanFire(target)) return false;
    TowardsTargetDirectly(target.Object().Position());
    return true;
}

bool RoleBase::Fire(const std::vector<Ref<SceneObject>>&) { return m_Weapon_Main && !IsUsingSkill(); }

float RoleBase::UseSkill(int skillId, const std::string& actionName)
{
    return Skills().IsCanUsedSkill(skillId) ? m_AnimController.GetAnimatorLength(engine::Name(actionName)) : 0;
}

bool RoleBase::CheckSkillCastDistance(int skillId) const
{
    const SkillData* skill = Skills().GetSkillDataByID(skillId);
    if (!skill) engine::Fail("hero {0} has no skill {1}", GetRoleData().TypeId, skillId);
    // A cast distance of 0 or less means that the skill needs no enemy nearby.
    return skill->SkillCastDistance <= 0 || The<BattleManager>().BattleEnemyManager().IsFindActiveEnemyBySight(
                                                Object().Position(), skill->SkillCastDistance);
}

int RoleBase::AddGameEffect(int effectId, float lifeTime)
{
    const int effect = The<EffectManager>().AddGameEffect(effectId, lifeTime, *this);
    // An endless effect would outlive the hero, so its removal is tied to his death. The id is
    // captured by value because the local variable is gone by then.
    if (lifeTime < 0) UntilDeath().AtEnd([effect] { The<EffectManager>().RemoveGameEffect(effect); });
    return effect;
}

// Returns whether the event is known. The names in `others` are accepted without any action here,
// so that they do not count as unknown.
bool RoleBase::OnCall(engine::Name operation, const engine::CallValues&)
{
    static const engine::Name steps[] = {"MoveStep1", "MoveStep2", "MoveBackStep1", "MoveBackStep2"};
    static const engine::Name others[] = {"OnStartFire", "OnUseSkillStart", "OnUseSkillRelease", "OnUseSkillEnd"};
    const auto step = std::find(std::begin(steps), std::end(steps), operation);
    if (step == std::end(steps)) return Contains(others, operation);
    // MoveBackStep1 has index 2 and plays sound 10045 + 2 = 10047. Step events are silent while
    // the legs are not moving.
    if (m_AnimController.GetIsMove()) PlayGameSound(FirstStepSound + int(step - std::begin(steps)));
    return true;
}

// Shows an arrow when the leader has been idle for 3 seconds, until he has moved or fought for 1.5 seconds.
void RoleBase::UpdateDirectionTips(float elapsed)
{
    if (The<BattleManager>().IsBattleFinish()) return ShowDirectionTip(false);
    if (!m_State.IsShowDirTips) {
        // The idle time must be unbroken: a single step of moving or attacking sets it back to 0.
        if (!IsMainRole || m_IsAttacking || m_IsMoving) {
            m_State.ForwardTipsCD = 0;
            return;
        }
        m_State.ForwardTipsCD += elapsed;
        if (m_State.ForwardTipsCD < 3) return;
        m_State.StopTipsCD = 0;
        ShowDirectionTip(true);
    }
    m_State.ForwardTipsCD = 0;
    // Here it is the activity that must be unbroken: if the player stops steering and the hero
    // does not attack, the 1.5 seconds start again.
    m_State.StopTipsCD = IsInputMove || m_IsAttacking ? m_State.StopTipsCD + elapsed : 0;
    if (m_State.StopTipsCD >= 1.5f) ShowDirectionTip(false);
}

void RoleBase::ShowDirectionTip(bool isShown)
{
    // The event is fired only when the state changes, so callers may hide the arrow as often as
    // they like.
    if (m_State.IsShowDirTips == isShown) return;
    m_State.IsShowDirTips = isShown;
    using enum BattleRoleForwardTipsEnum;
    engine::Fire(UIRoleMoveDirArgs{isShown ? SHOW_DIR : CLOSE_DIR, isShown ? &Object() : nullptr, {}});
}

}
