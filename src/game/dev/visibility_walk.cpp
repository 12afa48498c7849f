/*
 * Steers the leader from point to point and records the longest run of consecutive frames in which
 * an object covered him. Frame collects the goals, tests the sight line, updates the record, then
 * steers. Its counters carry over between calls, so the seconds in PrintResult hold for one call
 * per frame at 60 frames a second. Calls without a leader or after the battle's end change
 * nothing.
 */
#include "game/dev/visibility_walk.h"

#include "engine/draw/camera.h"
#include "engine/draw/renderer.h"
#include "engine/world/physics.h"
#include "engine/world/world.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/core/test_component.h"
#include "game/dev/steer.h"

#include <algorithm>
#include <cstdio>

namespace game {

using engine::Vec3;

namespace {
std::string Hider(Vec3 feet) // returns the object that hides the hero's head and chest; empty: visible
{
    static const engine::LayerMask houses = engine::Layers("TransparentObj");
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return "";
    const Vec3 eye = camera->Object().Position();
    // Checks the line from the camera to one height above the feet. The first hit in the order of
    // RayCastAll that is opaque enough gives its name.
    const auto covering = [&](float height) -> std::string {
        const Vec3 offset = feet + engine::Up * height - eye;
        for (const engine::RayHit& hit :
             The<engine::Physics>().RayCastAll(eye, Normalize(offset), Length(offset), houses)) {
            auto* house = hit.Collider->Object().FindInChildren<engine::MeshRenderer>();
            if (house && house->OwnMaterial(0).Get("_FadeAlpha").Float() > 0.5f) return hit.Collider->Object().Name();
        }
        return "";
    };
    // The name returned belongs to what covers 1.6 m, which can differ from what covers 0.9 m.
    return covering(0.9f).empty() ? "" : covering(1.6f);
}
}

void VisibilityWalk::Frame()
{
    const BattleManager& battle = The<BattleManager>();
    const RoleBase* leader = battle.GetMainRole();
    if (!leader || battle.IsBattleFinish()) return;
    if (m_Goals.empty()) {
        The<Test::TestComponent>().IsRoleInvincible = true;
        const engine::SceneObject* groups = The<engine::World>().Find("BornPosRoot");
        for (const engine::SceneObject* group : groups->Children()) {
            const Vec3 position =
                group->Children().empty() ? group->Position() : group->Children().front()->Position();
            if (position.Y < 1) m_Goals.push_back(position);
        }
    }
    const Vec3 leaderPosition = leader->Object().Position();
    const std::string hider = Hider(leaderPosition);
    // One visible frame sets the count back to 0, so separate times are not added: 30 hidden
    // frames, a gap and 45 more give 45, or 0.75 s.
    m_Hidden = hider.empty() ? 0 : m_Hidden + 1;
    if (m_Hidden > m_LongestHidden) {
        m_LongestHidden = m_Hidden;
        m_HiddenPosition = leaderPosition;
        m_Hider = hider;
    }
    constexpr int MaxFramesPerPoint = 20 * 60; // limited, because the path can be blocked
    const engine::Vec2 direction = DirectionTo(m_Goals[m_Next]);
    if (direction == engine::Vec2{} || ++m_GoalFrames > MaxFramesPerPoint) {
        m_Next = (m_Next + 1) % m_Goals.size();
        m_GoalFrames = 0;
    }
    Steer(direction);
}

void VisibilityWalk::PrintResult() const
{
    std::printf("           the leader was hidden for %.2f s at most, at %.1f, %.1f, by %s\n",
                float(m_LongestHidden) / 60, m_HiddenPosition.X, m_HiddenPosition.Z,
                m_Hider.empty() ? "nothing" : m_Hider.c_str());
}

}
