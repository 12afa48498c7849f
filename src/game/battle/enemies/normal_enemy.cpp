/*
 * Gives the crowd's ordinary zombies and skeletons their birth, hit reactions, deaths and choice
 * of clips. OnShow resets m_State, which holds what one life remembers, before EnemyToBeBorn
 * starts the agent and the tree. On death, ProDead either leaves the work to Enemy or finishes the
 * bookkeeping at once and queues DeadEffect, which leads to AfterDead and the visible death. The
 * skeleton classes override single steps of this path.
 */
#include "game/battle/enemies/normal_enemy.h"

#include "engine/base/random.h"
#include "game/battle/enemies/behavior_tree_controller.h"
#include "game/battle/enemies/death_queue.h"
#include "game/battle/enemies/troupemesh.h"
#include "game/battle/hud_events.h"
#include "game/battle/queries.h"
#include "game/core/asset_ids.h"
#include "game/core/sounds.h"
#include "game/core/test_component.h"

namespace game {

constexpr GameEffectId ClimbsOutOfGroundEffect = 20001;
constexpr GameEffectId ClimbsOutOfSandEffect = 20013;
constexpr GameEffectId EnemyBiteEffect = 20016;

using engine::Random;
using engine::VisualRandom;

namespace {
// A value of 0 means "not chosen", so the first call draws from 1 to maximum and later calls
// repeat that number until OnShow resets m_State.
int ChooseOnce(int& chosen, int maximum)
{
    if (chosen == 0) chosen = The<Random>().Int(1, maximum + 1);
    return chosen;
}
bool IsDust() { return BattleSceneName().find("Dust") != std::string::npos; }
}

// ---- Showing and hiding

void NormalEnemy::OnInit()
{
    CrowdEnemy::OnInit();
    // Must be read before EnemyToBeBorn installs a tree; afterwards HasTree could no longer tell
    // an own tree from an installed one.
    m_HasOwnTree = BTree().HasTree();
}

void NormalEnemy::OnShow(engine::EntityData& data)
{
    CrowdEnemy::OnShow(data);
    // Besides the clips and counters, this replaces ParalysedMove, so a hold from an earlier life
    // does not stop the new zombie.
    m_State = {};
    Agent().SetPriority(50);
    const Vec3 corpse = GetEnemyData().GnawCorpse;
    // A zero GnawCorpse means that there is no corpse to face, and the zombie gets a random
    // direction.
    if (corpse != Vec3{})
        Object().LookAt(corpse);
    else
        Object().SetLocalRotation(engine::AngleAxis(float(The<Random>().Int(0, 360)), engine::Up));
}

void NormalEnemy::EnemyToBeBorn()
{
    const EnemyData& data = GetEnemyData();
    if (!m_HasOwnTree) BTree().Install(The<BehaviorTreeControllerComponent>().GetValidExternalBehavior());
    CrowdEnemy::EnemyToBeBorn();
    if (data.BronType == EnemyBronType::SPLITOUT) return; // always false: only spiders split, never ordinary zombies
    EnableAgent(true);
    EnableBTree(true);
    if (data.BronType == EnemyBronType::CLIMBOUT)
        ShowEffect(IsDust() ? ClimbsOutOfSandEffect : ClimbsOutOfGroundEffect, 3);
}

// ---- Hits

float NormalEnemy::GetDamageDelay(const DamageInfo& floating) // a hit without a delay uses the previous hit's delay
{
    if (floating.DelayedDamage > 0) m_State.DelayedDamage = floating.DelayedDamage;
    return m_State.DelayedDamage;
}

// An explosion always brings a cry. A NORMAL hit must first pass the 40% roll, and only every
// second one that passes is heard, so about one hit in five.
void NormalEnemy::PlayHitSound(const DamageInfo& hit)
{
    PlayHitBodySound();
    if (hit.DamageType == DamageType::BOOM) return Enemy::PlayHitSound();
    if (hit.DamageType != DamageType::NORMAL || !The<VisualRandom>().Percent(40)) return;
    m_State.IsPlayHitSound = !m_State.IsPlayHitSound; // the zombie screams at every second hit
    if (m_State.IsPlayHitSound) Enemy::PlayHitSound();
}

// NORMAL hits push away from the attacker and pick a clip from 1 to 4. BOOM and BLUNT hits push
// away from AttackPoint. Other types return 1 and leave m_BackDisVec as it was.
int NormalEnemy::GetHurtAniType(const DamageInfo& hit)
{
    const Vec3 position = Object().Position();
    if (hit.DamageType == DamageType::NORMAL) {
        m_BackDisVec = Normalize((position - hit.AttackObjectPos()).Horizontal());
        return The<Random>().Int(1, 5);
    }
    if (hit.DamageType != DamageType::BOOM && hit.DamageType != DamageType::BLUNT) return 1;
    const Vec3 offset = hit.AttackPoint - position;
    m_BackDisVec = Normalize(-offset.Horizontal());
    // Outside the near zone the direction does not matter. With a radius of 4 and a ratio of 0.5,
    // clip 5 starts at a distance of 2.
    if (Length(offset) >= hit.BoomRaduis * hit.BoomNearFarRatio) return 5;
    // The angle is 0 when the hit comes from straight ahead. The quarters are front 1, back 2 and
    // the two sides 3 and 4; for example, 45 gives 1, 90 gives 3, -90 gives 4 and 180 gives 2.
    const float angle = engine::SignedAngle(Object().Forward(), offset.Horizontal(), engine::Up);
    if (angle > -45 && angle <= 45) return 1;
    if (angle > 45 && angle <= 135) return 3;
    return angle > -135 && angle <= -45 ? 4 : 2;
}

// ---- Death

void NormalEnemy::ProDead(const Hit& hit)
{
    if (!IsOn(&Test::TestComponent::IsOptimizesDead)) return Enemy::ProDead(hit);
    if (IsDeaded()) return;
    EnemyDie();
    OnDead();
    // The lambda keeps its own copy of the Hit handle, because the reference may no longer be
    // valid when the queued effect runs.
    The<BoomDeathEffectManager>().AddDeadEffet({this, [this, hit] { DeadEffect(hit); }});
}

// The first matching case wins: a variant explodes whatever killed it, and a BOOM death in the air
// goes to BoomDead, not to TearApart. A missing hit counts as NONE. A MACHINEGUN death that fails
// its roll shows nothing more here.
void NormalEnemy::AfterDead(const Hit& hit)
{
    if (Traits().IsVariant) return Explode();
    const DamageType type = hit ? hit->DamageType : DamageType::NONE;
    if (type == DamageType::MACHINEGUNBIG || type == DamageType::BOOM) return BoomDead();
    if (type == DamageType::MACHINEGUN) {
        if (The<Random>().Percent(50)) MachineGunDead();
        return;
    }
    if (type == DamageType::PUSH || DiedInAir) return TearApart();
    if (!The<VisualRandom>().Percent(40)) return;
    Effect_DeathBlood();
    PlayDeathSound();
}

void NormalEnemy::TearApart()
{
    BoomDead();
    PlayGameSoundRandom({20504, 20505, 20506});
}

void NormalEnemy::Explode()
{
    ShowEffect(GameEffects::SmallExplosion, 5, false, 0.6f);
    DamageNearbyHeroes(Object().Position());
    PlaySound(GameSounds::WalkingBombExplodes);
    // Comes last, after the effect and the damage have used the zombie's position.
    HideSelf();
}

// ---- States

void NormalEnemy::Paralysis(bool isParalysis)
{
    if (isParalysis) PlayStunnedClip();
    // Assigning an empty StatusHold gives up the previous hold, which lets the zombie move again.
    m_State.ParalysedMove = isParalysis ? Hold(StatusEffect::MovementStopped) : StatusHold();
}

// ---- Animation clips

int NormalEnemy::GetAttackAniType() { return ChooseOnce(m_State.AttackAniType, 4); }
int NormalEnemy::GetRunAniType() { return ChooseOnce(m_State.RunAniType, 9); }
int NormalEnemy::GetWalkAniType() { return ChooseOnce(m_State.WalkAniType, 6); }
int NormalEnemy::GetDeathAniType() { return The<Random>().Int(2, 8); }
int NormalEnemy::GetBornAniType() { return GetEnemyData().BronType == EnemyBronType::CLIMBOUT ? 2 : 3; }

float NormalEnemy::AnimationSpeed(const std::string& clip) const
{
    constexpr std::pair<const char*, float> factors[] = {
        {"ZB001_Walk_1", 1.2f}, {"ZB001_Walk_2", 1.1f}, {"ZB001_Walk_3", 1.2f}, {"ZB001_Walk_4", 0.7f}};
    float factor = 1;
    for (const auto& [name, value] : factors) {
        if (clip == name) factor = value;
    }
    return factor * GetEnemyData().AnimationSpeedMultiple();
}

void NormalEnemy::SetPlaySpeed(float speed) { Body().SetSpeed(GetEnemyData().AnimationSpeedMultiple() * speed); }

void NormalEnemy::FindTarget(engine::SceneObject*, bool)
{
    // Only the first call after OnShow gets past this line, so a zombie that seeks again does not
    // change its cluster type twice.
    if (std::exchange(m_State.IsChangedCluster, true)) return;
    if (BTree().Get<int>("ClusterType")) BTree().Set("ClusterType", int(ClusterType::WANDOR));
}

// ---- Skeletons

void NormalEnemy_Skeleton::OnShow(engine::EntityData& data)
{
    NormalEnemy::OnShow(data);
    m_IsBoomDead = false;
    Object().SetLocalScale({1.3f, 1.3f, 1.3f});
}

void NormalEnemy_Skeleton::ApplyDamage(const Hit& hit)
{
    // The handle may be shared with the caller, so the effect id is changed in a copy and the
    // original hit stays as it was.
    const Hit hitCopy = engine::MakePooled<DamageInfo>(*hit);
    hitCopy->HitEffectId = EnemyBiteEffect;
    NormalEnemy::ApplyDamage(hitCopy);
}

void NormalEnemy_Skeleton::PlayHitEffect(const DamageInfo& hit)
{
    DamageInfo nearer = hit;
    // Moves the effect one unit from the hit point towards the attacker, for this hit's effect
    // only.
    nearer.AttackPoint += Normalize(hit.AttackObjectPos() - hit.AttackPoint);
    NormalEnemy::PlayHitEffect(nearer);
}

void NormalEnemy_Skeleton::AfterDead(const Hit& hit)
{
    if (DiedInAir) return BoomDead();
    // GetDeathAniType reads this flag, so it must be set before the death clip is chosen. OnShow
    // clears it for the next life.
    m_IsBoomDead = hit && hit->DamageType == DamageType::BOOM;
    if (The<VisualRandom>().Percent(40)) PlayDeathSound();
}

int NormalEnemy_Skeleton::GetDeathAniType()
{
    // An explosion has its own clip, 11. Otherwise the range is 8 to LastDeathAniType: 8 to 10
    // here, and always 8 for NormalEnemy_Skeleton_1.
    return m_IsBoomDead ? 11 : The<Random>().Int(8, LastDeathAniType() + 1);
}

}
