/*
 * Leads the hero round a list of places, frame by frame, and keeps the longest unbroken time for
 * which scenery hid him. Frame fills the list once a leader stands in an unfinished battle, then
 * asks Hider about him and updates the record before it steers. The hidden count and the current
 * goal stay in the members between calls. Tell only reads the record, so it belongs after the
 * frames.
 */
#include "game/dev/stroll.h"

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
    const auto covering = [&](float height) -> std::string {
        const Vec3 way = feet + engine::Up * height - eye;
        for (const engine::RayHit& hit : The<engine::Physics>().RayAll(eye, Normalize(way), Length(way), houses)) {
            auto* house = hit.What->Object().Below<engine::MeshRenderer>();
            // A mesh covers him only while its alpha is above 0.5: one faded to 0.3 is passed over
            // for the next hit.
            if (house && house->Own(0).Get("_FadeAlpha").Float() > 0.5f) return hit.What->Object().Name();
        }
        return "";
    };
    // Both heights must be covered: something that hides 0.9 m but not 1.6 m gives an empty name.
    return covering(0.9f).empty() ? "" : covering(1.6f);
}
}

void Stroll::Frame()
{
    const BattleManager& battle = The<BattleManager>();
    const RoleBase* leader = battle.GetMainRole();
    if (!leader || battle.IsBattleFinish()) return;
    if (m_Places.empty()) {
        The<Test::TestComponent>().IsRoleInvincible = true;
        const engine::SceneObject* groups = The<engine::World>().Find("BornPosRoot");
        for (const engine::SceneObject* group : groups->Children()) {
            const Vec3 place = group->Children().empty() ? group->Position() : group->Children().front()->Position();
            if (place.Y < 1) m_Places.push_back(place);
        }
    }
    const Vec3 here = leader->Object().Position();
    const std::string hider = Hider(here);
    m_Hidden = hider.empty() ? 0 : m_Hidden + 1;
    if (m_Hidden > m_LongestHidden) {
        m_LongestHidden = m_Hidden;
        m_Where = here;
        m_Hider = hider;
    }
    constexpr int MaxFramesPerPoint = 20 * 60; // limited, because the path can be blocked
    const engine::Vec2 way = WayTo(m_Places[m_Next]);
    // The 1201st frame on the way to one place gives it up. Steer still gets the old direction;
    // the new place counts from the next call.
    if (way == engine::Vec2{} || ++m_Patience > MaxFramesPerPoint) {
        m_Next = (m_Next + 1) % m_Places.size();
        m_Patience = 0;
    }
    Steer(way);
}

void Stroll::Tell() const
{
    std::printf("           the leader was hidden for %.2f s at most, at %.1f, %.1f, by %s\n",
                float(m_LongestHidden) / 60, m_Where.X, m_Where.Z, m_Hider.empty() ? "nothing" : m_Hider.c_str());
}

}
