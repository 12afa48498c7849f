#include "game/battle/enemies/normal_enemy.h"

#include "engine/base/random.h"
#include "game/battle/enemies/behavior_tree_controller.h"
#include "game/battle/enemies/death_queue.h"
#include "game/battle/enemies/troupemesh.h"
#include "game/battle/questions.h"
#include "game/battle/shown_events.h"
#include "game/core/sounds.h"
#include "game/core/test_component.h"

namespace game {

using engine::LookRandom;
using engine::Random;

namespace {
int Draw(int& drawn, int most)
{
    if (drawn == 0) drawn = The<Random>().Int(1, most + 1);
    return drawn;
}
bool IsDust() { return BattleSceneName().find("Dust") != std::string::npos; }
}

// ---- From the show to the hide

void NormalEnemy::OnInit()
{
    Enemy::OnInit();
    m_Troupemesh = &Object().GetOrAdd<Troupemesh>();
    EnemyBody::BloodBody(m_Troupemesh, 0.3f);
}

void NormalEnemy::OnShow(engine::EntityData& data)
{
    Enemy::OnShow(data);
    if (!m_Troupemesh->IsReady()) { // nobody fights what nobody sees
        HideSelf(true);
        engine::Fail("{0} has no clips", m_Troupemesh->Prototype());
    }
    m_Now = {};
    m_AnimController.BindAnimInstance(*m_Troupemesh); // references end with each life
    ShowRenderer(false);
    SetVariant(false, 0);
    m_Troupemesh->isFallen = false;
    m_Troupemesh->flash = 0;
    Agent().SetPriority(50);
    const Vec3 corpse = GetEnemyData().GnawCorpse;
    if (corpse != Vec3{})
        Object().LookAt(corpse);
    else
        Object().SetLocalRotation(engine::AngleAxis(float(The<Random>().Int(0, 360)), engine::Up));
}

void NormalEnemy::OnHide(bool isShutdown)
{
    m_AnimController.Stop();
    Enemy::OnHide(isShutdown);
}

void NormalEnemy::EnemyToBeBorn()
{
    const EnemyData& data = GetEnemyData();
    Enemy::EnemyToBeBorn();
    if (!BTree().HasTree()) BTree().Install(The<BehaviorTreeControllerComponent>().GetValidExternalBehavior());
    if (data.BronType == EnemyBronType::SPLITOUT) return; // woken by who split
    EnableAgent(true);
    EnableBTree(true);
    if (data.BronType == EnemyBronType::CLIMBOUT) ShowEffect(IsDust() ? 20013 : 20001, 3);
}

void NormalEnemy::ShowRenderer(bool isActive)
{
    m_Troupemesh->SetEnabled(isActive);
    EnableCollider(isActive);
}

void NormalEnemy::SetVariant(bool isOpen, int variantIndex)
{
    EnemyBody::SetVariant(m_Troupemesh, isOpen, variantIndex);
}

// ---- Hits

void NormalEnemy::ApplyDamage(const Hit& hit)
{
    if (IsInvincible() || !IsActive() || IsDead()) return;
    OnHit(hit);
    if (hit->DamageType != DamageType::FLOATING) return ProDamage(hit);
    if (hit->DelayedDamage > 0) m_Now.DelayedDamage = hit->DelayedDamage;
    m_Scope.After(m_Now.DelayedDamage, [this, hit] { ProDamage(hit); });
}

void NormalEnemy::ProDamage(const Hit& hit)
{
    const Hit mine = hit->CopySelf();
    Scale(*mine);
    if (mine->Damage > 0) {
        if (mine->DamageType != DamageType::REAL) {
            if (!mine->IgnoreDefenses) Defend(*mine);
            mine->Damage = ConsumeShield(std::max(mine->Damage, 0));
        }
        if (mine->SkillId > 0)
            Fire(BattleReportRecordDamageRequestEvent{mine->SkillId, GetEnemyData().Id, mine->Damage});
        if (CheckDefenseDurability(mine->DamageType)) ConsumeHP(mine->Damage);
        AddBuffList(mine->BuffList);
        m_Troupemesh->flash = 1;
    }
    if (IsDead()) Kill(mine);
}

void NormalEnemy::PlayHitSound(const DamageInfo& hit)
{
    PlayHitBodySound();
    if (hit.DamageType == DamageType::BOOM) return Enemy::PlayHitSound();
    if (hit.DamageType != DamageType::NORMAL || !The<LookRandom>().Percent(40)) return;
    m_Now.IsPlayHitSound = !m_Now.IsPlayHitSound; // cries at every second
    if (m_Now.IsPlayHitSound) Enemy::PlayHitSound();
}

int NormalEnemy::GetHurtAniType(const DamageInfo& hit)
{
    const Vec3 mine = Object().Position();
    if (hit.DamageType == DamageType::NORMAL) {
        m_Now.BackDisVec = Normalize((mine - hit.AttackObjectPos()).Level());
        return The<Random>().Int(1, 5);
    }
    if (hit.DamageType != DamageType::BOOM && hit.DamageType != DamageType::BLUNT) return 1;
    const Vec3 way = hit.AttackPoint - mine;
    m_Now.BackDisVec = Normalize(-way.Level());
    if (Length(way) >= hit.BoomRaduis * hit.BoomNearFarRatio) return 5;
    const float angle = engine::SignedAngle(Object().Forward(), way.Level(), engine::Up);
    if (angle > -45 && angle <= 45) return 1;
    if (angle > 45 && angle <= 135) return 3;
    return angle > -135 && angle <= -45 ? 4 : 2;
}

// ---- Death

void NormalEnemy::ProDead(const Hit& hit)
{
    const auto& test = The<Test::TestComponent>();
    if (!test.IsTestData || !test.IsOptimizesDead) return Enemy::ProDead(hit);
    if (IsDeaded()) return;
    EnemyDie();
    OnDead();
    The<BoomDeathEffectManager>().AddDeadEffet({this, hit});
}

void NormalEnemy::OnDead()
{
    Enemy::OnDead();
    m_Troupemesh->isFallen = true;
}

void NormalEnemy::AfterDead(const Hit& hit)
{
    const DamageType type = hit ? hit->DamageType : DamageType::NONE;
    if (type == DamageType::MACHINEGUNBIG || type == DamageType::BOOM) return BoomDead();
    if (type == DamageType::MACHINEGUN) {
        if (The<Random>().Percent(50)) MachineGunDead();
        return;
    }
    if (type == DamageType::PUSH || DiedInAir) return BlowApart();
    if (!The<LookRandom>().Percent(40)) return;
    Effect_DeathBlood();
    PlayDeathSound();
}

void NormalEnemy::BlowApart()
{
    BoomDead();
    PlayGameSoundRandom({20504, 20505, 20506});
}

// ---- States

void NormalEnemy::StandStunned()
{
    m_AnimController.Play("ZB001_Idle_1", 0.13f);
    SetPlaySpeed(1);
}

void NormalEnemy::Dizziness(bool isDizziness)
{
    if (isDizziness) StandStunned();
    Enemy::Dizziness(isDizziness);
}

void NormalEnemy::Paralysis(bool isParalysis)
{
    if (isParalysis) StandStunned();
    m_Now.ParalysedMove = isParalysis ? Hold(Held::Move) : HeldState();
}

void NormalEnemy::FrozenReduceSpeed(bool isSlowed) { EnemyBody::FreezeBody(isSlowed, m_Troupemesh); }

// ---- Clips

int NormalEnemy::GetAttackAniType() { return Draw(m_Now.AttackAniType, 4); }
int NormalEnemy::GetRunAniType() { return Draw(m_Now.RunAniType, 9); }
int NormalEnemy::GetWalkAniType() { return Draw(m_Now.WalkAniType, 6); }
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

void NormalEnemy::SetPlaySpeed(float speed)
{
    m_AnimController.SetSpeed(GetEnemyData().AnimationSpeedMultiple() * speed);
}

// ---- Pushed about

void NormalEnemy::BackToAttack(float backDis)
{
    const Vec3 way = m_Now.BackDisVec * backDis;
    if (Agent().IsLive() && Agent().OnMesh())
        Agent().Move(way); // along walls, never through them
    else
        Object().SetPosition(Object().Position() + way);
}

void NormalEnemy::UpToAir(float upDis, float maxHeight)
{
    Vec3 place = Object().Position();
    place.Y = std::min(place.Y + upDis, maxHeight);
    Object().SetPosition(place);
}

void NormalEnemy::BackToGround()
{
    Vec3 place = Object().Position();
    if (place.Y == 0) return;
    place.Y = std::max(place.Y - 0.6f, 0.f);
    Object().SetPosition(place);
}

void NormalEnemy::FindTarget(engine::SceneObject*, bool)
{
    if (std::exchange(m_Now.IsChangedCluster, true)) return;
    if (BTree().Get<int>("ClusterType")) BTree().Set("ClusterType", int(ClusterType::WANDOR));
}

// ---- Skeletons

void NormalEnemy_Skeleton::OnInit()
{
    NormalEnemy::OnInit();
    EnemyBody::BloodBody(Object().Get<Troupemesh>(), 0);
}

void NormalEnemy_Skeleton::OnShow(engine::EntityData& data)
{
    NormalEnemy::OnShow(data);
    m_IsBoomDead = false;
    Object().SetLocalScale({1.3f, 1.3f, 1.3f});
}

void NormalEnemy_Skeleton::ApplyDamage(const Hit& hit)
{
    const Hit mine = engine::MakePooled<DamageInfo>(*hit);
    mine->HitEffectId = 20016;
    NormalEnemy::ApplyDamage(mine);
}

void NormalEnemy_Skeleton::PlayHitEffect(const DamageInfo& hit)
{
    DamageInfo nearer = hit;
    nearer.AttackPoint += Normalize(hit.AttackObjectPos() - hit.AttackPoint);
    NormalEnemy::PlayHitEffect(nearer);
}

void NormalEnemy_Skeleton::AfterDead(const Hit& hit)
{
    m_IsBoomDead = hit && hit->DamageType == DamageType::BOOM;
    if (The<LookRandom>().Percent(40)) PlayDeathSound();
}

int NormalEnemy_Skeleton::GetDeathAniType()
{
    return m_IsBoomDead ? 11 : The<Random>().Int(8, LastDeathAniType() + 1);
}

}
