/*
 * Runs an enemy's life in battle, from being shown to its death and removal. OnShow resets the
 * state and loads the skills, EnemyToBeBorn prepares the behaviour tree, and tree tasks then act
 * on the enemy through its public methods. While status holds in m_State last, the stop and resume
 * callbacks pause the tree, the body and the navigation agent. Kill, its timer and OnUpdate all
 * lead to ProDead, which empties the HP, runs OnDead and leaves the visible part to AfterDead.
 */
#include "game/battle/enemies/enemy.h"

#include "engine/motion/tween.h"
#include "engine/world/physics.h"
#include "engine/world/world.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/shields.h"
#include "game/battle/combat/skill_manager.h"
#include "game/battle/enemies/actor_body.h"
#include "game/battle/enemies/agent_link_mover.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/battle/enemies/skill_effect_control.h"
#include "game/battle/hud_events.h"
#include "game/battle/queries.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/fighters.h"

namespace game {

using engine::NavAgent;
using engine::SceneObject;
using engine::Tree;

const Name Enemy::Event_BeingAttack_Name{"Event_BeingAttack_Name"};

const std::string* EnemyBehaviorTreeConfig::GetExternalBehavior(int index) const
{
    // An empty list has no valid index, and the clamp below would get an upper bound of -1.
    if (ExternalBehaviors.empty()) return nullptr;
    // Indices count from 0. With three trees, index 7 gives the last one, at index 2.
    return &ExternalBehaviors[size_t(std::clamp(index, 0, int(ExternalBehaviors.size()) - 1))];
}

// The cast is unchecked. It relies on OnShow, which rejects data of any other type before the
// enemy uses it.
EnemyData& Enemy::GetEnemyData() const { return static_cast<EnemyData&>(GetObjectData()); }
std::optional<EnemyType> Enemy::EnemyKind() const { return GetEnemyData().EnemyType; }
SceneObject* Enemy::GetRallyPointObject() const { return m_State.RallyPoint.Get(); }

// The patrol points are the direct children of the scene object named in the data. The list is
// empty if there is no name or no object has it.
std::vector<Ref<SceneObject>> Enemy::GetPatrolPoints() const
{
    std::vector<Ref<SceneObject>> points;
    const std::string& name = GetEnemyData().PatrolPoint;
    if (const SceneObject* parent = name.empty() ? nullptr : The<engine::World>().Find(name))
        points.assign(parent->Children().begin(), parent->Children().end());
    return points;
}

// ---- Showing and hiding

void Enemy::OnInit()
{
    TargetableObject::OnInit();
    SceneObject& object = Object();
    m_BTree = &object.GetOrAdd<Tree>();
    m_Agent = &object.GetOrAdd<NavAgent>();
    m_Obstacle = object.Get<engine::NavObstacle>();
    m_Collider = object.Get<engine::Collider>();
    if (!m_Collider) m_Collider = &object.Add<engine::CapsuleCollider>();
    m_AgentLinkMover = &object.GetOrAdd<AgentLinkMover>();
    // Agent and collider start disabled, like the wishes WantsAgent and WantsCollider in m_State.
    // EnableAgent and EnableCollider turn them on later.
    m_Agent->SetEnabled(false);
    m_Collider->SetEnabled(false);
    if (m_Obstacle) m_Obstacle->SetEnabled(false);
    m_SkillEffectControl = object.Get<SkillEffectControl>();
}

void Enemy::OnShow(engine::EntityData& data)
{
    // This has to come before the first GetEnemyData call, whose static_cast would accept wrong
    // data silently.
    if (!dynamic_cast<EnemyData*>(&data)) engine::Fail("enemy not shown: its data is not an EnemyData");
    TargetableObject::OnShow(data);
    // An enemy object can be shown again, so both parts of the state return to their defaults.
    // This also clears IsFireDieEvent, without which a second life could not report its death.
    static_cast<EnemyState&>(*this) = {};
    m_State = {};
    m_PausableScope.Begin();
    // Registered anew for each showing. When the enemy dies, it withdraws the wishes for agent and
    // collider, so a status effect that ends later cannot turn them on again.
    UntilDeath().AtEnd([this] {
        EnableAgent(false);
        EnableCollider(false);
        DefenseDurability = 0;
        ShowDurability();
    });
    EnemyData& enemyData = GetEnemyData();
    enemyData.IsActive = false;
    if (!enemyData.RallyPointName.empty()) m_State.RallyPoint = The<engine::World>().Find(enemyData.RallyPointName);
    // The id keeps names apart: the name "zombie" with id 12 gives "zombie12".
    Object().SetName(engine::FormatWithoutCopy("{0}{1}", enemyData.Name, enemyData.Id));
    m_AgentLinkMover->Reset();
    for (const auto& [id, row] : enemyData.SkillDatas()) AddSkill(id);
}

// Chooses and fills the tree. A BehaviorType of 0 or less, a missing config component or an empty
// list keeps the default tree.
void Enemy::EnemyToBeBorn()
{
    const int behavior = GetEnemyData().BaseData().BehaviorType;
    const auto* config = Object().Get<EnemyBehaviorTreeConfig>();
    if (const std::string* tree = behavior > 0 && config ? config->GetExternalBehavior(behavior) : nullptr)
        BTree().Install(engine::LoadTree(*tree));
    // Follows Install because the values must go into the tree that will run, not into the one it
    // replaces.
    InitTreeVariables();
}

void Enemy::InitTreeVariables()
{
    if (IsOrdinaryZombie()) return; // the task InitEnemyTreeVariables sets the variables of ordinary zombies
    const EnemyData& data = GetEnemyData();
    Tree& tree = BTree();
    tree.Set("WanderSpeed", data.MoveSpeed());
    tree.Set("SeekSpeed", data.RunSpeed());
    tree.Set("AttackDistance", data.AttackDistance());
    tree.Set("SeekDistance", data.SensingRange());
    tree.Set("DamageDistance", data.DamageDistance());
    // Clears a target that the tree may still hold from before.
    tree.Set("LockTarget", Ref<SceneObject>());
    if (const auto points = GetPatrolPoints(); !points.empty()) tree.Set("PatrolPoints", points);
    if (data.ClusterType != ClusterType::NONE) tree.Set("ClusterType", int(data.ClusterType));
    // A cluster point of (1, 1, 1) counts as not set. As with the other conditional values here,
    // the tree then keeps its own default.
    if (data.ClusterPoint != Vec3{1, 1, 1}) tree.Set("ClusterPoint", data.ClusterPoint);
    if (data.SeekDistance > 0) tree.Set("ClusterDis", data.SeekDistance);
    tree.Set("IsKnockDown", data.IsCanKnockDown);
}

void Enemy::OnUpdate(float elapsed, float realElapsed)
{
    TargetableObject::OnUpdate(elapsed, realElapsed);
    if (m_SkillEffectControl) m_SkillEffectControl->ShowDueEffects(*this);
    // Repeated in each update because StopWalking does nothing on an off-mesh link. An enemy
    // stopped in mid-jump thus halts in the first update after the link.
    if (Has(StatusEffect::MovementStopped)) StopWalking();
    // Catches enemies whose HP are 0 but whose death has not been carried out, for example after
    // EnemyDie alone or a Kill while time was stopped. A frozen enemy waits for the timer from
    // Kill or for the end of the buff.
    if (!IsDeaded() && IsDead() && !IsHaveBuff(BuffType::FROZEN)) ProDead(m_State.KillingHit);
}

void Enemy::OnHide(bool isShutdown)
{
    TargetableObject::OnHide(isShutdown);
    // An enemy hidden without dying is reported as dead too, unless it is cleared away or the game
    // shuts down. If OnDead has already reported it, DeathResponse does nothing.
    if (!m_State.IsClearHide && !isShutdown) DeathResponse();
    SetPlaySpeed(1);
    EnableBTree(false);
    GetEnemyData().IsActive = false;
}

void Enemy::HideSelf(bool isClear)
{
    // Set before the call below, because OnHide reads it.
    m_State.IsClearHide = isClear;
    TargetableObject::HideSelf();
}

void Enemy::EnableBTree(bool isEnable) { isEnable ? BTree().Start() : BTree().Stop(); }

void Enemy::EnableAgent(bool isEnable)
{
    // Stores the wish even if a status blocks it now. If the enemy is frozen, the agent stays off
    // until UpdateAgentAndCollider runs without a blocking status.
    m_State.WantsAgent = isEnable;
    UpdateAgentAndCollider();
}

void Enemy::EnableCollider(bool isEnable)
{
    m_State.WantsCollider = isEnable;
    UpdateAgentAndCollider();
}

// Disables agent and collider while the enemy is frozen, stunned or using certain skills, and after its death.
void Enemy::UpdateAgentAndCollider()
{
    // These three statuses concern the agent. The collider depends on NoCollider instead, so the
    // Frozen and Dizzy statuses alone leave it on.
    const bool isUp = !Has(StatusEffect::NoAgent) && !Has(StatusEffect::Frozen) && !Has(StatusEffect::Dizzy);
    m_Agent->SetEnabled(m_State.WantsAgent && isUp && !IsDeaded());
    m_Collider->SetEnabled(m_State.WantsCollider && !Has(StatusEffect::NoCollider) && !IsDeaded());
}

void Enemy::EnableObstacle(bool isEnable)
{
    if (m_Obstacle) m_Obstacle->SetEnabled(isEnable);
}

void Enemy::SetEnemySeekSpeed(float speed) { BTree().Set("SeekSpeed", speed); }
void Enemy::SetEnemyCanKnockDown(bool isKnockDown) { BTree().Set("IsKnockDown", isKnockDown); }

// ---- Off-mesh links

bool Enemy::IsOffLink() const { return m_Agent->IsEnabled() && m_Agent->IsOnLink(); }

bool Enemy::IsDropDownHeight(bool isSelf) const
{
    const float from = isSelf ? Object().Position().Y : m_Agent->LinkStart().Y;
    // The difference is signed, so links that lead upwards never count. From a height of 3.0 to
    // 1.5 the drop is 1.5 and the result is true; from 3.0 to 2.0 it is false.
    return from - m_Agent->LinkEnd().Y > 1.3f;
}

// ---- Skills

void Enemy::AddSkill(int skillId)
{
    // skillId must be a key of the enemy's SkillDatas.
    const DRMonsterSkill& row = *GetEnemyData().SkillDatas().at(skillId);
    SkillData skill;
    skill.ID = row.Id;
    skill.Number = skill.NormalTriggerNumber = float(row.TriggerValue); // skills are ready from the start
    skill.TriggerType = SkillData::Trigger(row.SkillTrigger);
    skill.NormalDuration = row.SkillDuration;
    Skills().AddSKill(skill);
}

float Enemy::UseSkill(int skillId, const std::string& actionName, float crossFadeTime)
{
    if (!Skills().IsCanUsedSkill(skillId)) return 0;
    // Remembered for CurrentSkillId. A refused skill returns above and leaves the previous id in
    // place.
    m_State.SkillId = skillId;
    Skills().UsedSkill(skillId);
    Body().Play(actionName, crossFadeTime);
    return Body().ClipSeconds(actionName);
}

// Picks the ready skill with the lowest SkillPriority whose HP and distance conditions hold. On a
// tie the first one found wins.
int Enemy::GetOneValidSkill(float distance)
{
    static std::vector<const SkillData*> ready; // static to avoid allocations: called in every tick
    // The vector is shared by all enemies, so it may still hold another enemy's skills.
    ready.clear();
    Skills().GetCanUseSKills(ready);
    // The start value of 100 is also a limit: a skill with priority 100 or more is never chosen.
    int best = 100, result = 0;
    for (const SkillData* skill : ready) {
        const DRMonsterSkill& row = *GetEnemyData().SkillDatas().at(skill->ID);
        // A skill with an HpTriggerValue of 0.5 is skipped at an HpRatio of 0.8 and allowed at
        // 0.5. Both ends of the ReleaseDis range are included.
        if (HpRatio() > row.HpTriggerValue || distance < row.ReleaseDis.at(0) || distance > row.ReleaseDis.at(1))
            continue;
        if (row.SkillPriority >= best) continue;
        best = row.SkillPriority;
        result = row.Id;
        if (best == 1) break;
    }
    return result;
}

bool CommonEnemyBehaviourStrategy::IsCanQuickLockTarget(const Enemy& enemy)
{
    if (enemy.GetEnemyData().BeCreateType == EnemyBeCreateType::TRIGGER) return true;
    const GameConfigInfo& config = GameConfig();
    // With a minimum of 5 and a maximum of 20, the answer is true at 5 or fewer target enemies or
    // at 21 or more activated ones.
    return config.BATTLE_MonsterNum_Min >= TargetEnemyNumber() ||
           config.BATTLE_MonsterNum_Max < ActivatedEnemyNumber();
}

bool Enemy::IsQuickLockTarget()
{
    // Once true, the answer stays true until the enemy is shown again, even if the numbers in the
    // battle change back.
    return m_State.IsQuackLockTarget =
               m_State.IsQuackLockTarget || CommonEnemyBehaviourStrategy::IsCanQuickLockTarget(*this);
}

// ---- States. Several effects can hold a state; it ends with the last one.

void Enemy::StopAction()
{
    Body().Pause();
    BTree().Pause();
}

void Enemy::ResumeAction()
{
    Body().Resume();
    // Stopped action and stopped movement both pause the tree. Each resume checks the other state,
    // so the tree runs again only when neither is left.
    if (!Has(StatusEffect::MovementStopped)) BTree().Resume();
}

void Enemy::StopMove()
{
    BTree().Pause();
    StopWalking();
}

void Enemy::StopWalking()
{
    // The speed test also protects the saved value: a second call would otherwise overwrite
    // SpeedBeforeStop with 0, and the enemy could not walk again.
    if (m_Agent->Speed() <= 0 || IsOffLink()) return; // a jumping or falling enemy finishes its movement first
    m_State.SpeedBeforeStop = m_Agent->Speed();
    m_Agent->SetSpeed(0);
}

void Enemy::ResumeMove()
{
    // The saved speed is used once. If it is 0, walking was never stopped, and the agent keeps its
    // current speed.
    if (const float speed = std::exchange(m_State.SpeedBeforeStop, 0.f); speed > 0) m_Agent->SetSpeed(speed);
    if (!Has(StatusEffect::ActionStopped)) BTree().Resume();
}

void Enemy::StopTime(bool isStopTime)
{
    // Time stop has holds of its own, apart from those of Frozen. Assigning an empty StatusHold
    // drops just this one, so an enemy that is also frozen stays stopped.
    m_State.StoppedAction = isStopTime ? Hold(StatusEffect::ActionStopped) : StatusHold();
    m_State.StoppedMove = isStopTime ? Hold(StatusEffect::MovementStopped) : StatusHold();
    // Suspends whatever runs in PausableScope. Work started in m_Scope itself, such as the sinking
    // in DeathEffect, is not suspended here.
    m_PausableScope.SetSuspended(isStopTime);
}

void Enemy::Frozen(bool isFreeze)
{
    m_State.FrozenAction = isFreeze ? Hold(StatusEffect::ActionStopped) : StatusHold();
    m_State.FrozenMove = isFreeze ? Hold(StatusEffect::MovementStopped) : StatusHold();
    UpdateAgentAndCollider();
}

void Enemy::Dizziness(bool isDizziness)
{
    // Holds movement but not action, so dizziness does not pause the body and its clip can go on.
    m_State.DizzyMove = isDizziness ? Hold(StatusEffect::MovementStopped) : StatusHold();
    UpdateAgentAndCollider();
}

void Enemy::SetFightState(FightStateEnum state)
{
    // The default state SELECTED_AND_HURT goes with two empty holds, so returning early is right
    // for a newly shown enemy too.
    if (m_State.FightState == state) return;
    m_State.FightState = state;
    const bool isSelected = state != FightStateEnum::NO_SELECTED_AND_NO_HURT;
    const bool isHurt = state == FightStateEnum::SELECTED_AND_HURT;
    // NO_SELECTED_AND_NO_HURT sets both holds and SELECTED_AND_HURT neither. Any other state
    // leaves the enemy selectable but not hurt.
    m_State.CannotBeSelected = isSelected ? StatusHold() : Hold(StatusEffect::CannotBeSelected);
    m_State.CannotBeHurt = isHurt ? StatusHold() : Hold(StatusEffect::CannotBeHurt);
}

float Enemy::AnimationSpeed(const std::string&) const { return GetEnemyData().AnimationSpeedMultiple(); }
void Enemy::SetPlaySpeed(float speed) { Body().SetSpeed(speed); }

void Enemy::RidiculeEnemy(SceneObject* target)
{
    CharmObject = target;
    IsCharm = target != nullptr;
    // Sends the agent to where the target is now. This call does not follow a target that moves
    // on.
    if (target && m_Agent->IsEnabled()) m_Agent->SetDestination(target->Position());
}

// ---- Death

void Enemy::EnemyDie() { GetObjectData().EmtyHP(); }

void Enemy::Kill(const Hit& hit)
{
    if (IsDeaded()) return;
    // Stored because a delayed death, by timer or in OnUpdate, needs the hit later.
    m_State.KillingHit = hit;
    if (const Buff* ice = Buffs().GetBuff(BuffType::FROZEN)) {
        // A further killing hit on a frozen enemy replaces the timer, so two of them never run
        // side by side.
        if (m_State.FrozenDeathTimer) m_State.FrozenDeathTimer->Destroy();
        m_State.FrozenDeathTimer =
            m_Scope.After(ice->BaseData().BuffSec - 0.1f, [this] { ProDead(m_State.KillingHit); });
    } else if (!IsHaveBuff(BuffType::STOP_TIME)) { // an enemy whose time is stopped dies in its next update
        ProDead(hit);
    }
}

void Enemy::ProDead(const Hit& hit)
{
    if (IsDeaded()) return;
    // `hit` can refer to m_State.KillingHit, which OnShow resets. The copy stays valid whatever
    // the calls below do to the state.
    const Hit kept = hit;
    // Callers may kill an enemy that still has HP, so they are emptied here.
    EnemyDie();
    OnDead();
    if (!IsBattleFinish()) AfterDead(kept); // after the result, enemies only fall
}

void Enemy::OnDead()
{
    // Tested first, while the enemy still counts as alive and has its buffs. A frozen body breaks
    // apart, and IsInvisible later tells DeathEffect that there is nothing to sink.
    if (IsHaveBuff(BuffType::FROZEN)) {
        FreezeBodyBrokenEffect();
        m_State.IsInvisible = true;
        ShowRenderer(false);
    }
    // Read before MarkDead, so that the answer does not depend on what the end of the enemy's life
    // switches off.
    DiedInAir = IsInAir();
    MarkDead();
    DeathResponse();
}

void Enemy::DeathResponse()
{
    // Both OnDead and OnHide come here. The exchange lets the first call through and stops later
    // ones until the next OnShow.
    if (std::exchange(m_State.IsFireDieEvent, true)) return;
    const EnemyData& data = GetEnemyData();
    Fire(BattleEnemyDeadResponseEventArgs{this, DeathType(), data.Id, data.TypeId, data.EnemyType, data.BeCreateType,
                                          Object().Position()});
}

void Enemy::DeathEffect()
{
    if (m_State.IsInvisible) return HideSelf();
    // With the default values the body sinks 1 m in 3 seconds. It is hidden only after that, so it
    // stays visible on the way down.
    MoveYTo(m_Scope, Object(), Object().Position().Y - downDis, downTime).Then([this] { HideSelf(); });
    // The task EnemyDead calls this from within the tree. Stopping the tree keeps further tasks
    // from acting on the sinking body.
    EnableBTree(false);
}

void Enemy::BoomDead()
{
    // The effect and sound start while the enemy is still shown. The body then vanishes at once,
    // without sinking.
    BoomDeathEffect();
    PlayDeathSound();
    HideSelf();
}

void Enemy::MachineGunDead()
{
    MachineGunEffect();
    PlayDeathSound();
    HideSelf();
}

}
