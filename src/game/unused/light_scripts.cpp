/*
 * Writes values from scene objects into shader parameters. The line, light and brightness
 * components do so in each frame, so changes while the game runs take effect; CustomLightMap does
 * it once, in OnStart, and sets parameters that all shaders share.
 */
#include "game/unused/light_scripts.h"

#include "engine/base/text.h"
#include "engine/draw/camera_rig.h"
#include "engine/draw/material.h"
#include "game/scene/scene_presets.h"

namespace game {

using namespace engine;

void LightingUVControl::OnCreate()
{
    m_Line = &Object().Need<Line>();
    // Keeps the material's other tiling and offset values, because OnFrame replaces only X and
    // writes the whole vector back.
    m_Tiling = m_Line->OwnMaterial().Get("_MainTex_ST").Vector();
}

void LightingUVControl::OnFrame(float)
{
    const auto points = m_Line->Points();
    // A length needs two points; until then the material keeps its values.
    if (points.size() < 2) return;
    m_Tiling.X = Distance(points[0], points[1]);
    m_Line->OwnMaterial().Set("_MainTex_ST", m_Tiling);
}

void VolumeLightDir::OnFrame(float)
{
    const Renderer* own = Object().Get<Renderer>();
    if (!m_LightObj || !own || !own->SharedMaterial()) return;
    const Vec3 position = m_LightObj->Position();
    own->SharedMaterial()->Set("_LightDir", Vec4{position.X, position.Y, position.Z, 0});
}

void ShaderBrightness::OnFrame(float) { Object().Need<Renderer>().OwnMaterial().Set("_Brightness", brightness); }

void CustomLightMap::Fields(Archive& a)
{
    a("lightMapOffset", m_LightMapOffset)("lightMap", m_LightMapName)("mapSize", m_MapSize);
}

void CustomLightMap::OnStart()
{
    const auto* camera = Object().Get<VirtualCamera>();
    const Collider* volume = camera ? camera->Confiner() : nullptr;
    const std::string name = volume ? volume->Object().Name() : "";
    // Reads the number from the eleventh character on. Ten characters followed by "3" give 3,
    // which selects directions[2], {0, 1, 0, 0}. A shorter name, no confiner or no number gives 0,
    // and _LightMapDirection is left as it was.
    const int map = name.size() > 10 ? ReadNumber<int>(std::string_view(name).substr(10)).value_or(0) : 0;
    auto& shaders = The<Shaders>();
    shaders.Set("_LightMapOffset", m_LightMapOffset);
    SetPicture("_LightMap", m_LightMapName);
    shaders.Set("_LightMapSize", m_MapSize);
    constexpr Vec4 directions[] = {{0, 0, 1, 0}, {1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 0, 1}};
    if (map >= 1 && map <= 4) shaders.Set("_LightMapDirection", directions[map - 1]);
}

}
