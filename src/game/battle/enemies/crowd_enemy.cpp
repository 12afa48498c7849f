#include "game/battle/enemies/crowd_enemy.h"

#include "game/battle/enemies/troupemesh.h"
#include "game/battle/shown_events.h"

namespace game {

void CrowdTraits::Fields(engine::Archive& a)
{
    a("Blood", Blood)("BarHeight", BarHeight)("AttackClip", AttackClip)("IsVariant", IsVariant);
}

// ---- Showing and hiding

void CrowdEnemy::OnInit()
{
    Enemy::OnInit();
    m_Troupemesh = &Object().GetOrAdd<Troupemesh>();
    m_Traits = &Object().GetOrAdd<CrowdTraits>();
    EnemyBody::BloodBody(m_Troupemesh, m_Traits->Blood);
}

void CrowdEnemy::OnShow(engine::EntityData& data)
{
    Enemy::OnShow(data);
    if (!m_Troupemesh->IsReady()) { // without clips the enemy would be invisible
        HideSelf(true);
        engine::Fail("{0} has no clips: enemy removed", m_Troupemesh->Prototype());
    }
    m_BackDisVec = {};
    m_AnimController.BindAnimInstance(*m_Troupemesh); // bind again: hiding the enemy has cleared this reference
    ShowRenderer(false);
    SetVariant(false, 0);
    m_Troupemesh->isFallen = false;
    m_Troupemesh->flash = 0;
    if (m_Traits->BarHeight > 0) Fire(HeadBarRequestEventArgs{this, m_Traits->BarHeight});
}

void CrowdEnemy::OnHide(bool isShutdown)
{
    m_BeforeStun = {};
    m_AnimController.Stop();
    Enemy::OnHide(isShutdown);
}

void CrowdEnemy::ShowRenderer(bool isActive)
{
    m_Troupemesh->SetEnabled(isActive);
    EnableCollider(isActive);
}

void CrowdEnemy::SetVariant(bool isOpen, int variantIndex)
{
    EnemyBody::SetVariant(m_Troupemesh, isOpen, variantIndex);
}

// ---- Hits

void CrowdEnemy::ApplyDamage(const Hit& hit)
{
    if (!CanBeHit() || IsInvincible()) return;
    OnHit(hit);
    if (hit->DamageType != DamageType::FLOATING) return ProDamage(hit);
    m_Scope.After(GetDamageDelay(*hit), [this, hit] { ProDamage(hit); });
}

float CrowdEnemy::GetDamageDelay(const DamageInfo& floating) { return floating.DelayedDamage; }

void CrowdEnemy::ProDamage(const Hit& hit)
{
    const Hit mine = hit->CopySelf();
    if (IsOrdinaryZombie()) Scale(*mine);
    if (mine->Damage > 0) {
        ReduceDamage(*mine);
        Report(*mine);
        if (CheckDefenseDurability(mine->DamageType)) ConsumeHP(mine->Damage);
        AddBuffList(mine->BuffList);
        m_Troupemesh->flash = 1;
    }
    if (IsDead()) Kill(mine);
}

void CrowdEnemy::OnDead()
{
    Enemy::OnDead();
    m_Troupemesh->isFallen = true;
}

// ---- States

void CrowdEnemy::PlayStunnedClip()
{
    if (Is(Held::Action)) return; // frozen and stopped enemies keep their pose; ResumeAction calls this again
    if (m_BeforeStun.Clip.empty()) m_BeforeStun = {Body().Current(), m_Troupemesh->curFrame, m_Troupemesh->playSpeed};
    m_AnimController.Play(IdleClip(), 0.13f);
    SetPlaySpeed(1);
}

void CrowdEnemy::ResumeAction()
{
    Enemy::ResumeAction();
    if (!IsDeaded() && (Is(Held::Dizzy) || Is(Held::Paralysed))) PlayStunnedClip();
}

void CrowdEnemy::ResumeMove()
{
    if (const Pose before = std::exchange(m_BeforeStun, {}); !before.Clip.empty() && !IsDeaded()) {
        m_AnimController.Play(before.Clip, 0.13f);
        m_Troupemesh->curFrame = before.Frame;
        m_Troupemesh->playSpeed = before.Speed;
        if (Is(Held::Action)) m_AnimController.Pause();
    }
    Enemy::ResumeMove();
}

void CrowdEnemy::Dizziness(bool isDizziness)
{
    if (isDizziness) PlayStunnedClip();
    Enemy::Dizziness(isDizziness);
}

void CrowdEnemy::FrozenReduceSpeed(bool isSlowed) { EnemyBody::FreezeBody(isSlowed, m_Troupemesh); }

// ---- Movement by hits

void CrowdEnemy::BackToAttack(float backDis)
{
    const Vec3 way = m_BackDisVec * backDis;
    if (Agent().IsLive() && Agent().OnMesh())
        Agent().Move(way); // the agent slides along walls instead of passing through
    else
        Object().SetPosition(Object().Position() + way);
}

void CrowdEnemy::UpToAir(float upDis, float maxHeight)
{
    Vec3 place = Object().Position();
    place.Y = std::min(place.Y + upDis, maxHeight);
    Object().SetPosition(place);
}

bool CrowdEnemy::BackToGround()
{
    Vec3 place = Object().Position();
    const float ground = GroundBelow();
    if (place.Y <= ground) return true;
    place.Y = std::max(place.Y - 0.6f, ground);
    Object().SetPosition(place);
    return place.Y <= ground;
}

float CrowdEnemy::GroundBelow() const // returns the height of the ground below the enemy
{
    constexpr float step = 4; // metres that Navigation::Nearest searches upwards and downwards
    const Vec3 place = Object().Position();
    for (Vec3 from = place; from.Y > -step; from.Y -= step) {
        const std::optional<Vec3> ground = The<engine::Navigation>().Nearest(from, 0.5f);
        if (ground && ground->Y <= place.Y + 0.05f) return ground->Y;
    }
    return std::min(place.Y, 0.f);
}

}
