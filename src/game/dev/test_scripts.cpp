/*
 * Moves a figure by dragging the pointer, fills an area with figures and lets an enemy idle. The
 * control of the figure is split: the physics step reads the input, moves the figure and sets the
 * flag for leaning, and the late step bends the spine by that flag. The other two components act
 * once, in OnStart.
 */
#include "game/dev/test_scripts.h"

#include "engine/base/random.h"
#include "engine/draw/camera.h"
#include "engine/input/input.h"
#include "engine/world/world.h"
#include "game/battle/control/battle_events.h"
#include "game/battle/enemies/troupemesh.h"
#include "game/core/asset_names.h"

namespace game {

using namespace engine;

void PlayerControlTest::OnEnable()
{
    m_Scope.On<ClearBattleEvent>([this] { SetEnabled(false); }); // also fired when a battle begins
}

void PlayerControlTest::OnPhysics(float)
{
    const auto& input = The<Input>();
    const bool isHeld = input.IsPointerHeld();
    // Stores the start of the drag on the first held step alone. The exchange is skipped while
    // nothing is held, so the next line is what clears the flag.
    if (isHeld && !std::exchange(m_IsHeld, isHeld)) m_From = input.PointerPosition();
    m_IsHeld = isHeld;
    const Vec2 drag = input.PointerPosition() - m_From;
    const Camera* camera = Camera::Main();
    const bool isRunning = isHeld && camera && Length(drag) > 1, isAiming = input.IsKeyHeld(KeyCode::RightButton);
    m_IsLeaning = isRunning && isAiming;
    if (auto* animator = Object().FindInChildren<Animator>()) {
        animator->Set("isRun", isRunning);
        animator->SetLayerWeight(1, isAiming ? 1 : 0);
    }
    if (m_FogPoint) m_FogPoint->SetPosition(Object().Position());
    if (!isRunning) return;
    // A cross product with Up is level, so a tilted camera does not drive the figure into the
    // ground when the drag goes up.
    const Vec3 right = camera->Object().Right(), ahead = Cross(right, Up);
    Object().SetForward(right * drag.X + ahead * drag.Y);
    Object().SetPosition(Object().Position() + Object().Forward() * 0.1f);
}

void PlayerControlTest::OnLateStep(float) // runs after the animation has moved the bones
{
    SceneObject* spine = m_IsLeaning ? Object().Find("Bip001 Spine") : nullptr;
    // Turns the pose of the current frame and relies on the animation to set the bone again;
    // otherwise the turns would add up.
    if (spine) spine->SetLocalRotation(spine->LocalRotation() * Euler({-30, 0, 5}));
}

void UnitManager::OnStart()
{
    for (int i = 0; i < 200; ++i) {
        // Even numbers take m_Kinds[1], odd ones m_Kinds[0], so 100 of each.
        const auto unit = The<Assets>().LoadNow<Template>(AssetUtility::GetEntityAsset(m_Kinds[1 - i % 2]));
        if (!unit) return;
        auto& random = The<VisualRandom>();
        UnitList.push_back(&The<World>().Make(*unit.Get(), &Object()));
        UnitList.back()->SetPosition({random.Float(-50, 50), 0, random.Float(-50, 50)});
    }
}

void EnemyTest::OnStart() { Object().Need<Troupemesh>().PlayAnimation("ZB001_Idle_1"); }

}
