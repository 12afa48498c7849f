/*
 * Sets the battle camera's distance and damping from a preset, and moves the point it looks at.
 * CustomVcam loads the preset with damping off and applies the preset's damping when the battle
 * starts. LookatPoint follows the leader in each physics step; the presentation of a boss sets a
 * second target, which pulls the point towards it.
 */
#include "game/scene/vcam.h"

#include "engine/world/world.h"
#include "game/battle/control/battle_events.h"
#include "game/battle/enemies/boss_enemy.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/core/enums/battles.h"

#include <algorithm>

namespace game {

using namespace engine;

void IVcamSetting::Fields(Archive& a)
{
    a("cameraDamping", cameraDamping)("cameraDistance", cameraDistance)("cameraDistance_max", cameraDistance_max);
}

void IVcamSetting::SetVcamValue(VirtualCamera& camera, float distance, Vec3 damping) const
{
    if (!camera.HasFraming()) return;
    camera.SetDamping(damping);
    camera.SetDistance(distance);
}

void IVcamSetting::IntiMainVcamValue(VirtualCamera& camera) const { SetVcamValue(camera, cameraDistance, {}); }
void IVcamSetting::SetMainVcamValue(VirtualCamera& camera) const
{
    SetVcamValue(camera, cameraDistance, cameraDamping);
}

void CustomVcam::Fields(Archive& a) { a("vcamSetting", m_SettingName); }

void CustomVcam::OnCreate()
{
    m_VcamSetting = IVcamSetting::Load(m_SettingName);
    VirtualCamera* camera = Object().Get<VirtualCamera>();
    if (m_VcamSetting && camera) m_VcamSetting->IntiMainVcamValue(*camera);
}

void CustomVcam::OnEnable()
{
    m_Scope.On<BattleStartedResponseEventArgs>([this] {
        VirtualCamera* camera = Object().Get<VirtualCamera>();
        if (m_VcamSetting && camera) m_VcamSetting->SetMainVcamValue(*camera);
    });
}

void LookatPoint::Fields(Archive& a) { a("offset", m_Offset)("cmSpeed", m_CmSpeed)("maxDistance", m_MaxDistance); }

SceneObject* LookatPoint::GetBoss() const
{
    const auto bosses = The<World>().All<BossEnemy>();
    // Takes the first boss that is not dead, in the order in which the world lists them.
    const auto alive =
        std::find_if(bosses.begin(), bosses.end(), [](const BossEnemy* boss) { return !boss->IsDead(); });
    return alive == bosses.end() ? nullptr : &(*alive)->Object();
}

void LookatPoint::OnEnable()
{
    m_Scope.On<BattleBossShowResponseEventArgs>([this](const BattleBossShowResponseEventArgs& event) {
        const bool isChange = event.ExhibitType == BossExhibitEnum::CHANGESTATE;
        if (event.ExhibitType != BossExhibitEnum::ENTER && !isChange) return;
        if (event.BattleModeEnum == BattleModeEnum::RUNAWAY || event.BattleModeEnum == BattleModeEnum::ROADOFTRIAL)
            return;
        m_Target = GetBoss();
        if (!isChange) return;
        // At 60 steps per second, speed 1 covers 1/60 of the remaining way per step. Towards a
        // goal at rest that makes about 78% in the 1.5 seconds; speed 90 then covers the rest at
        // once.
        m_CmSpeed = 1; // for a moment, the point moves slowly instead of jumping
        m_Glide.Begin();
        m_Glide.After(1.5f, [this] { m_CmSpeed = 90; });
    });
}

void LookatPoint::OnPhysics(float elapsed)
{
    if (!m_FollowTarget) return;
    const Vec3 from = m_FollowTarget->Position();
    Vec3 goal = from + m_Offset;
    if (m_Target) {
        const Vec3 offset = m_Target->Position() - from;
        // Half the way to the boss, but limited: a boss 3 m away shifts the point by 1.5 m, one 10
        // m away by min(10, 4) * 0.5 = 2 m.
        goal += Normalize(offset) * (std::min(Length(offset), m_MaxDistance) * 0.5f);
    }
    m_LastPos = Lerp(m_LastPos, goal, elapsed * m_CmSpeed);
    Object().SetPosition(m_LastPos);
}

}
