/*
 * Starts a cutscene, or breaks an object into particles, when something enters the trigger.
 */
#include "game/scene/clip_controls.h"

#include "engine/draw/renderer.h"
#include "engine/motion/timeline.h"
#include "game/scene/camera_moves.h"

namespace game {

using namespace engine;

void CGControl::OnEnter(Collider& other)
{
    // The hero check comes first, so that other colliders do not use up the single play that open
    // allows.
    if (IsTeamHero(other) && std::exchange(open, false)) Object().Need<Timeline>().Play();
}

void ClipCollision::OnStart()
{
    const auto* whole = Object().Get<MeshRenderer>();
    if (m_Pieces && whole && !whole->Parts().empty()) m_Pieces->Settings().Mesh = whole->Parts().front();
}

void ClipCollision::OnEnter(Collider& other)
{
    if (m_Pieces) m_Pieces->Play();
    auto* whole = Object().Get<MeshRenderer>();
    if (whole && IsTeamHero(other)) whole->SetEnabled(false);
}

}
