/*
 * Collects the usable lamps each physics step and sends their data to global shader lists. The
 * container does so only while its scene is dark, which it decides when the scene style changes.
 */
#include "game/scene/multi_lits.h"

#include "engine/draw/material.h"
#include "engine/draw/renderer.h"
#include "engine/world/world.h"
#include "game/scene/style_scenes_setting.h"

namespace game {

using namespace engine;

void MultiLitsSet::Fields(Archive& a) { a("pointLits", m_PointLits); }

void MultiLitsSet::SetShaderLit()
{
    constexpr size_t max = 10;
    Vec4 positions[max], colors[max];
    size_t count = 0;
    for (const auto& lamp : m_PointLits) {
        const Light* light = lamp ? lamp->Get<Light>() : nullptr;
        // Missing lamps leave no gap in the lists: count advances only for a lamp that is used.
        if (!light || count == max) continue;
        const MultiLitsTag* tag = lamp->Get<MultiLitsTag>();
        const Vec3 position = lamp->Position();
        // Intensity is multiplied in, because the fourth component of the colour is taken by the
        // range.
        const Color color = light->GetColor() * light->Intensity();
        positions[count] = {position.X, position.Y, position.Z, tag ? tag->shakeStrength : 0.5f};
        colors[count++] = {color.R, color.G, color.B, light->Range()};
    }
    if (count == 0) return;
    auto& shaders = The<Shaders>();
    shaders.Set("_LitCount", int(count));
    shaders.Set("_LitPosList", positions);
    shaders.Set("_LitColList", colors);
}

void MultiLitsSet::OnPhysics(float) { SetShaderLit(); }
void MultiLitsSet::OnDisable()
{
    if (Has<Shaders>()) The<Shaders>().Set("_LitCount", 0);
}

void MultiLitsContainer::OnEnable()
{
    m_Scope.On<SceneStyleChangeEvent>([this](const SceneStyleChangeEvent& event) {
        const auto* setting = The<World>().First<StyleScenesSetting>();
        const IStyleScene* style = setting ? setting->CurrStyle() : nullptr;
        m_IsNight = event.Style == SceneStyle::Night || (style && style->lightSwitch);
        // OnPhysics stops sending now, so the last lamps would stay in the shaders without this.
        if (!m_IsNight) The<Shaders>().Set("_LitCount", 0);
    });
}

void MultiLitsContainer::OnPhysics(float)
{
    if (m_IsNight) SetShaderLit();
}

}
