/*
 * Casts rays from the battle camera each frame to find what hides the followed hero, and fades it.
 * FindBlockers marks the hit renderers through AddBlocker; Fade then moves each known renderer
 * towards its goal and reports when its entry can go. An entry in m_Faded lives from the first hit
 * until the renderer is opaque again or no longer exists.
 */
#include "game/scene/occlusion_transparent.h"

#include "engine/draw/camera.h"
#include "engine/draw/renderer.h"
#include "engine/world/physics.h"
#include "engine/world/world.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/scene/vcam.h"

#include <algorithm>

namespace game {

using namespace engine;

namespace {
constexpr float TransparentAlpha = 0.1f, RestoreTime = 3;
const Name FadeAlpha = "_FadeAlpha";
}

void OcclusionTransparent::OnFrame(float elapsed)
{
    const LookatPoint* point = The<World>().First<LookatPoint>();
    // The last target stays in use while the point follows nothing.
    if (point && point->FollowTarget()) m_TargetObject = point->FollowTarget();
    if (!m_TargetObject) return;
    if (const Camera* camera = Camera::Main()) {
        const Vec3 seen = camera->ToScreen(m_TargetObject->Position());
        The<Shaders>().Set("_PlayerScreenPos", Vec4{seen.X, seen.Y, seen.Z, 0});
    }
    FindBlockers();
    std::erase_if(m_Faded, [&](FadeParam& faded) { return !Fade(faded, elapsed); });
}

void OcclusionTransparent::FindBlockers()
{
    // Clears the marks but keeps the old ones; the rays below set them again, and Fade compares
    // both to see a change.
    for (FadeParam& faded : m_Faded) faded.wasTransparent = std::exchange(faded.isTransparent, false);
    // Find objects on two lines from the camera: to a point below the hero's feet, for houses that hide the street
    // between camera and hero, and to the hero's chest, for trees above the hero.
    const Vec3 from = Object().Position();
    const auto checkLine = [&](Vec3 target) {
        static const LayerMask layer = Layers("TransparentObj");
        for (const RayHit& hit :
             The<Physics>().RayCastAll(from, Normalize(target - from), Distance(target, from), layer))
            AddBlocker(hit.Collider->Object());
    };
    for (const float height : {-4.f, 1.2f}) checkLine(m_TargetObject->Position() + Up * height);
    if (!The<BattleManager>().IsBattleFinish()) return;
    for (const RoleBase* hero : The<BattleManager>().BattleRoleGroup().GetAllAliveRoles()) {
        for (const float height : {0.4f, 1.5f}) // all heroes must be fully visible in the victory picture
            checkLine(hero->Object().Position() + Up * height);
    }
}

void OcclusionTransparent::AddBlocker(SceneObject& blocker)
{
    for (Renderer* renderer : blocker.FindAllInChildren<MeshRenderer>()) {
        auto one = std::find_if(m_Faded.begin(), m_Faded.end(),
                                [&](const FadeParam& known) { return known.FadedRenderer.Get() == renderer; });
        // Only on the first hit: give the renderer its own materials with a shader that can fade.
        // Later hits just set the mark.
        if (one == m_Faded.end()) {
            for (int slot = 0; slot < renderer->SlotCount(); ++slot)
                renderer->OwnMaterial(slot).SetShader("MyShader/Style_Transparent");
            one = m_Faded.insert(m_Faded.end(),
                                 {.FadedRenderer = renderer, .InitialPS = blocker.FindInChildren<ParticleSystem>()});
        }
        one->isTransparent = true;
    }
}

bool OcclusionTransparent::Fade(FadeParam& faded, float elapsed) const
{
    if (!faded.FadedRenderer) return false;
    const float goal = faded.isTransparent ? TransparentAlpha : 1,
                time = faded.isTransparent ? m_FadeInTime : RestoreTime;
    // A change of direction restarts the timer, as fading out and returning have different
    // durations.
    if (faded.isTransparent != faded.wasTransparent) faded.currentFadeTime = 0;
    bool isOpaque = !faded.isTransparent;
    for (int slot = 0; slot < faded.FadedRenderer->SlotCount(); ++slot) {
        faded.currentFadeTime += elapsed;
        Material& material = faded.FadedRenderer->OwnMaterial(slot);
        // Starts from the current alpha, so a change midway causes no jump. When restoring from
        // 0.1 with 0.3 of 3 seconds passed, the share is 0.1 and alpha becomes 0.19.
        const float alpha = Lerp(material.Get(FadeAlpha).Float(), goal, std::min(1.f, faded.currentFadeTime / time));
        material.Set(FadeAlpha, alpha);
        isOpaque &= alpha >= 0.99999f;
    }
    // Equal flags mean a mismatch: transparent but playing, or visible but stopped. Acting only
    // then avoids a new Play or Stop every frame.
    if (faded.InitialPS && faded.isTransparent == faded.InitialPS->IsPlaying()) {
        if (faded.isTransparent) {
            faded.InitialPS->Stop();
            faded.InitialPS->Clear();
        } else {
            faded.InitialPS->Play();
        }
    }
    if (!isOpaque) return true;
    // Puts the shared materials back, which ends the use of the renderer's own fading ones.
    for (int slot = 0; slot < faded.FadedRenderer->SlotCount(); ++slot)
        faded.FadedRenderer->SetSharedMaterial(faded.FadedRenderer->SharedMaterial(slot), slot);
    return false;
}

}
