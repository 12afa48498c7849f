/*
 * Aligns its object with the main camera; without one, its direction stays.
 */
#include "game/core/look_camera.h"

#include "engine/draw/camera.h"

namespace game {

void LookCamera::OnPhysics(float)
{
    if (const engine::Camera* main = engine::Camera::Main()) Object().SetForward(main->Object().Forward());
}

}
