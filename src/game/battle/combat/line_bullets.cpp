/*
 * Draws shots as lines and deals damage by stepping through the target list, not by collision.
 * HitNext advances m_NextTarget by one per call. BulletLinePenetrate calls it at intervals once
 * its time is over, while BulletLineRender leaves all hits to OnHide, which works off whatever
 * remains.
 */
#include "game/battle/combat/line_bullets.h"

#include "engine/draw/renderer.h"
#include "engine/world/physics.h"
#include "game/battle/actors/targetable_object.h"
#include "game/battle/combat/effects.h"

namespace game {

void LineBullet::OnInit()
{
    BulletBase::OnInit();
    // Hits come from HitNext; contacts of the collider could add further ones.
    Object().Get<engine::Collider>()->SetEnabled(false);
    m_LineRenderers = Object().FindAllInChildren<engine::Line>(engine::Inactive::Include);
}

void LineBullet::OnShow(engine::EntityData& data)
{
    BulletBase::OnShow(data);
    m_NextTarget = 0;
}

void LineBullet::OnHide(bool isShutdown)
{
    // Ends because each successful call moves m_NextTarget on. At shutdown nobody is hit any more.
    while (!isShutdown && HitNext()) {}
    BulletBase::OnHide(isShutdown);
}

void LineBullet::SetLine(Vec3 from, Vec3 to)
{
    for (engine::Line* line : m_LineRenderers) line->SetPoints(std::array{from, to});
}

bool LineBullet::HitNext()
{
    const auto& list = Data().TargetList;
    // An empty list counts as one entry, which stands for Data().Target: the first call hits it,
    // the second returns false.
    if (m_NextTarget >= std::max<size_t>(list.size(), 1)) return false;
    const Ref<TargetableObject> target = list.empty() ? Data().Target : list[m_NextTarget];
    ++m_NextTarget;
    // A target that has vanished uses up its turn and still yields true, so the loop in OnHide
    // goes on to the next one.
    if (target) HitTargetableObject(*target, Data().Damage);
    return true;
}

void BulletLinePenetrate::OnShow(engine::EntityData& data)
{
    LineBullet::OnShow(data);
    m_WaitTime = 0;
    SetLine(Object().Position(), Data().TargetPosition);
}

void BulletLinePenetrate::OnUpdate(float elapsed, float realElapsed)
{
    LineBullet::OnUpdate(elapsed, realElapsed);
    if (!IsOver()) return;
    m_WaitTime -= elapsed;
    if (m_WaitTime > 0) return;
    m_WaitTime = 0.1f;
    // HitNext runs first, so a single target is hit and the line hidden in the same update. With
    // three targets the hits are at least 0.1 s apart, and the fourth call hides the line.
    if (!HitNext() || Data().TargetList.size() < 2) HideSelf();
}

void BulletLineRender::OnShow(engine::EntityData& data)
{
    LineBullet::OnShow(data);
    m_LineData = &dynamic_cast<BulletLineRenderData&>(data);
    if (TargetableObject* target = Data().Target.Get(); target && m_LineData->DamageEffectId > 0) {
        auto hitEffect = engine::MakePooled<GameEffectData>(m_LineData->DamageEffectId);
        hitEffect->Position = target->Object().Position() + engine::Up;
        hitEffect->LifeTime = Data().LifeTime;
        hitEffect->SetParent(*target);
        The<EffectManager>().AddGameEffect(hitEffect);
    }
    // Sets the ends at once, so that the line does not appear at old positions before the first
    // update.
    UpdateLinePositon();
}

void BulletLineRender::OnUpdate(float elapsed, float realElapsed)
{
    LineBullet::OnUpdate(elapsed, realElapsed);
    UpdateLinePositon();
    // Hiding is also what deals the beam's damage, through LineBullet::OnHide.
    if (IsOver()) HideSelf();
}

void BulletLineRender::UpdateLinePositon()
{
    const TargetableObject* target = Data().Target.Get();
    if (target && m_LineData->GunFireTransform)
        SetLine(m_LineData->GunFireTransform->Position(), target->Object().Position() + engine::Up);
    else
        Object().SetActive(false); // makes the line invisible; OnUpdate still hides the entity when its time is over
}

}
