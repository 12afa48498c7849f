/*
 * Builds the decal camera through the base class's Make, and switches three global shader effects
 * off at creation.
 */
#include "game/unused/decals.h"

#include "engine/draw/material.h"

namespace game {

engine::SceneObject& DecalCameraSetting::InitializeDecalCam(engine::SceneObject& root)
{
    return Make(root, "DecalCamera", "DecalLayer", decalRT);
}

void DecalRTSet::OnCreate()
{
    for (const char* one : {"DECAL_ON", "TRACK_ON", "FLASHON"}) The<engine::Shaders>().Switch(one, false);
}

}
