/*
 * Shows, damages, stuns and pushes an enemy that is drawn by a Troupemesh. OnInit fetches the
 * components, and OnShow resets what an earlier appearance may have left in them. A hit enters at
 * ApplyDamage, reaches ProDamage at once or after a delay, and may end in Kill. Stuns share
 * m_BeforeStun: PlayStunnedClip saves the running pose there, and ResumeMove puts it back.
 */
#include "game/battle/enemies/crowd_enemy.h"

#include "game/battle/enemies/troupemesh.h"
#include "game/battle/hud_events.h"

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
    // The enemy starts without picture and collider; ShowRenderer switches both together, so an
    // unseen enemy does not collide.
    ShowRenderer(false);
    SetVariant(false, 0);
    m_Troupemesh->isFallen = false;
    m_Troupemesh->flash = 0;
    if (m_Traits->BarHeight > 0) Fire(HeadBarRequestEventArgs{this, m_Traits->BarHeight});
}

void CrowdEnemy::OnHide(bool isShutdown)
{
    // Without this, ResumeMove could restore a pose from this appearance during the next one.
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
    // OnHit has already reacted, but FLOATING damage waits. The lambda holds its own Hit, so the
    // data outlives this call.
    if (hit->DamageType != DamageType::FLOATING) return ProDamage(hit);
    m_Scope.After(GetDamageDelay(*hit), [this, hit] { ProDamage(hit); });
}

float CrowdEnemy::GetDamageDelay(const DamageInfo& floating) { return floating.DelayedDamage; }

void CrowdEnemy::ProDamage(const Hit& hit)
{
    // Scaling and reduction change the numbers, so they work on a copy and the caller's hit keeps
    // its values.
    const Hit hitCopy = hit->CopySelf();
    if (IsOrdinaryZombie()) ScaleDamage(*hitCopy);
    if (hitCopy->Damage > 0) {
        ReduceDamage(*hitCopy);
        ReportDamage(*hitCopy);
        // The damage is already reported here, even if this check then spares the HP.
        if (CheckDefenseDurability(hitCopy->DamageType)) ConsumeHP(hitCopy->Damage);
        AddBuffList(hitCopy->BuffList);
        m_Troupemesh->flash = 1;
    }
    if (IsDead()) Kill(hitCopy);
}

void CrowdEnemy::OnDead()
{
    Enemy::OnDead();
    m_Troupemesh->isFallen = true;
}

// ---- States

void CrowdEnemy::PlayStunnedClip()
{
    // frozen and stopped enemies keep their pose; ResumeAction calls this again
    if (Has(StatusEffect::ActionStopped)) return;
    // A second stun must not overwrite the saved pose, because by then the current clip is the
    // idle clip.
    if (m_BeforeStun.Clip.empty())
        m_BeforeStun = {Body().CurrentClip(), m_Troupemesh->curFrame, m_Troupemesh->playSpeed};
    m_AnimController.Play(IdleClip(), 0.13f);
    SetPlaySpeed(1);
}

void CrowdEnemy::ResumeAction()
{
    Enemy::ResumeAction();
    if (!IsDeaded() && (Has(StatusEffect::Dizzy) || Has(StatusEffect::Paralysed))) PlayStunnedClip();
}

void CrowdEnemy::ResumeMove()
{
    // The exchange empties the saved pose even for a dead enemy, so the next stun can save a new
    // one.
    if (const Pose before = std::exchange(m_BeforeStun, {}); !before.Clip.empty() && !IsDeaded()) {
        m_AnimController.Play(before.Clip, 0.13f);
        // Set after Play, so that the old clip goes on from its saved frame and speed.
        m_Troupemesh->curFrame = before.Frame;
        m_Troupemesh->playSpeed = before.Speed;
        if (Has(StatusEffect::ActionStopped)) m_AnimController.Pause();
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
    const Vec3 offset = m_BackDisVec * backDis;
    if (Agent().IsLive() && Agent().IsOnMesh())
        Agent().Move(offset); // the agent slides along walls instead of passing through
    else
        Object().SetPosition(Object().Position() + offset);
}

void CrowdEnemy::UpToAir(float upDis, float maxHeight)
{
    Vec3 position = Object().Position();
    position.Y = std::min(position.Y + upDis, maxHeight);
    Object().SetPosition(position);
}

// Lowers the enemy by at most 0.6 per call and returns true once it has landed. From 1.0 above
// ground at 0, the first call leaves it at 0.4 and the second at 0.
bool CrowdEnemy::BackToGround()
{
    Vec3 position = Object().Position();
    const float ground = GroundBelow();
    if (position.Y <= ground) return true;
    position.Y = std::max(position.Y - 0.6f, ground);
    Object().SetPosition(position);
    return position.Y <= ground;
}

float CrowdEnemy::GroundBelow() const // returns the height of the ground below the enemy
{
    constexpr float step = 4; // metres that Navigation::Nearest searches upwards and downwards
    const Vec3 position = Object().Position();
    // Searches in steps down to -4, so a height of 5 tries 5, 1 and -3. Ground more than 0.05
    // above the enemy is rejected, because it belongs to a higher floor.
    for (Vec3 from = position; from.Y > -step; from.Y -= step) {
        const std::optional<Vec3> ground = The<engine::Navigation>().Nearest(from, 0.5f);
        if (ground && ground->Y <= position.Y + 0.05f) return ground->Y;
    }
    return std::min(position.Y, 0.f);
}

}
