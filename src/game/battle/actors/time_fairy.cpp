/*
 * Moves a fairy in small steps towards a point that circles 1.5 m above its owner; Heal swaps the
 * owner and shrinks the circle, and that small circle later makes OnUpdate hide the fairy.
 */
#include "game/battle/actors/time_fairy.h"

#include "game/core/asset_ids.h"
#include "game/data/rows/system.h"
#include "game/data/tables.h"

#include <cmath>
#include <numbers>

namespace game {

constexpr GameEffectId FairyEffect = 100613;

TimeFairyData::TimeFairyData() : SceneEntityData(FairyEffect) { AssetName = GetDRGameEffect(FairyEffect).AssetName; }

void TimeFairy::OnShow(engine::EntityData& data)
{
    SceneEntity::OnShow(data);
    m_Owner = dynamic_cast<TimeFairyData&>(data).Owner;
    m_Radius = 1;
    m_Angle = 0;
    if (m_Owner) The<engine::Entities>().Attach(*this, *m_Owner); // the fairy disappears together with its owner
}

void TimeFairy::Heal(TargetableObject& newOwner)
{
    // Below the limit of 0.3 in OnUpdate, so the fairy vanishes once it is near the new owner.
    m_Radius = 0.1f;
    m_Owner = &newOwner;
}

// Call it after OnShow, which resets the angle to 0. With 4 fairies, index 1 gives π/2. `count`
// must not be 0.
void TimeFairy::ChangeAngle(int count, int index)
{
    m_Angle = 2 * std::numbers::pi_v<float> / float(count) * float(index);
}

Vec3 TimeFairy::GetCurrentDestination() const
{
    constexpr float Height = 1.5f;
    return m_Owner->Object().Position() + Vec3{m_Radius * std::sin(m_Angle), Height, m_Radius * std::cos(m_Angle)};
}

void TimeFairy::OnUpdate(float elapsed, float realElapsed)
{
    constexpr float Speed = 0.1f, RotateSpeed = std::numbers::pi_v<float> / 40; // metres and radians per step
    SceneEntity::OnUpdate(elapsed, realElapsed);
    if (!m_Owner) return HideSelf();
    const Vec3 position = Object().Position(), goal = GetCurrentDestination();
    // Compares the squared distance, so the fairy snaps to its goal from about 0.32 m.
    const bool isFar = DistanceSquared(goal, position) > Speed;
    Object().SetPosition(isFar ? position + engine::Normalize(goal - position) * Speed : goal);
    m_Angle -= RotateSpeed;
    if (!isFar && m_Radius < 0.3f) HideSelf();
}

}
