#include "engine/draw/shaders_inner.h"

namespace engine {

namespace {

const std::vector<ShaderInfo>& List()
{
    const DrawState solid{Blend::None, Depth::Write, Cull::Back}, clear{Blend::Alpha, Depth::Write, Cull::Back};
    const DrawState glass{Blend::Premultiplied, Depth::Test, Cull::None};
    const Color white, none{1, 1, 1, 0}, dark{0.07f, 0.08f, 0.11f, 1};
    // All shaders made with `lit` use the same program, so each of them must set all values of that program.
    const auto lit = [&](std::vector<std::pair<Name, Value>> own) {
        const std::pair<Name, Value> usual[] = {{"_Color", none}, {"_ShineCol", none}, {"_ActorGray", 0},
                                                {"_Glow", 1},     {"_FadeAlpha", 1},   {"_IsFigure", 0},
                                                {"_RimAlpha", 0}, {"_Unlit", 0},       {"_ShineOwn", 0}};
        for (const auto& one : usual) {
            if (std::none_of(own.begin(), own.end(), [&](const auto& other) { return other.first == one.first; }))
                own.push_back(one);
        }
        return own;
    };
    const auto figure = lit({{"_IsFigure", 1}, {"_RimAlpha", 0.9f}, {"_Outline", 0}, {"_OutlineCol", dark}});
    const auto foremost =
        lit({{"_IsFigure", 1}, {"_RimAlpha", 0.9f}, {"_Outline", 0}, {"_OutlineCol", dark}, {"_ShineOwn", 1}});
    static const std::vector<ShaderInfo> list = {
        {"Scenery", Pass::Lit, solid, 2000, lit({})},
        // Warning areas on the ground. They cover the ground, but nothing that stands on it, and look the same by day
        // and night.
        {"Notice", Pass::Lit, {Blend::Alpha, Depth::Test, Cull::None}, 2005, lit({{"_Unlit", 1}})},
        // Markers that must be visible through everything, for example on maps.
        {"Sign", Pass::Lit, {Blend::Alpha, Depth::None, Cull::Back}, 3012, lit({{"_Unlit", 1}})},
        {"Figure", Pass::Lit, solid, 2012, figure},
        {"Foremost", Pass::Lit, solid, 2013, foremost}, // stays visible through the figures in front of it
        // This shader writes depth. It is drawn after rings and sparks, which it would otherwise hide.
        {"MyShader/Style_Transparent", Pass::Lit, clear, 3040, lit({})},
        {"MyShader/Monster_Ghost",
         Pass::Ghost,
         {Blend::Premultiplied, Depth::Test, Cull::Back},
         3010,
         {{"_Ramp", Color{0, 0, 1, 1}}, {"_ShadowAlpha", 0.5f}}},
        // The visible outline of a figure behind a house, while "ShowsHidden" is on.
        {"Hidden",
         Pass::Ghost,
         {Blend::Premultiplied, Depth::Behind, Cull::Back},
         2009,
         {{"_Ramp", none}, {"_ShadowAlpha", 1.9f}}},
        {"HiddenInCrowd",
         Pass::Ghost,
         {Blend::Premultiplied, Depth::Behind, Cull::Back},
         2012,
         {{"_Ramp", none}, {"_ShadowAlpha", 1.1f}}},
        // Draws the parts of lines on the ground that a crowd covers.
        {"HiddenLine", Pass::Flat, {Blend::Premultiplied, Depth::Behind, Cull::None}, 2011, {}},
        {"ProjectorShadow/ShadowCaster", Pass::ShadowCaster, {Blend::Max, Depth::None, Cull::Back}, 2000, {}},
        {"Picture",
         Pass::Flat,
         glass,
         3020,
         {{"_MainTex", {}}, {"_Color", white}, {"_MainColor", white}, {"_FadeAlpha", 1}}},
        {"MyShader/SimpleLine",
         Pass::Flat,
         glass,
         3005,
         {{"_MainTex", {}}, {"_MainColor", white}, {"_FadeAlpha", 1}, {"_LineProgress", 1}}},
        {"Particle", Pass::Flat, glass, 3030, {{"_Color", white}, {"_FadeAlpha", 1}, {"_DissolveInt", 1}}},
        // Clouds along the edges of the picture, on a rectangle in front of the camera.
        {"Clouds",
         Pass::Clouds,
         {Blend::Alpha, Depth::Test, Cull::None},
         3100,
         {{"_Color", white}, {"_MainColor", white}, {"_isScroll", 0}, {"_CurrOffsetVal", 0}}},
        {"DarkClouds",
         Pass::Clouds,
         {Blend::Alpha, Depth::Test, Cull::None},
         3100,
         {{"_Color", white}, {"_MainColor", Color{0.2f, 0.25f, 0.34f, 1}}, {"_isScroll", 0}, {"_CurrOffsetVal", 0}}},
        {"Haze", Pass::ImageEffect, {}, 0, {{"_NoiseTex", {}}, {"_DistrotStrength", 1}, {"_DistrotSpeed", 1}}},
        {"RadialBlur", Pass::ImageEffect, {}, 0, {{"_Level", 0}}},
        {"Circle", Pass::ImageEffect, {}, 0, {{"_Radius", 1}}},
        {"Fringes", Pass::ImageEffect, {}, 0, {{"_Amount", 1}}},
        {"Unlit/Color", Pass::Lit, solid, 2000, lit({{"_Color", white}, {"_Unlit", 1}})},
    };
    return list;
}

}

const ShaderInfo* FindShader(Name name)
{
    for (const ShaderInfo& shader : List()) {
        if (shader.Name == name) return &shader;
    }
    return nullptr;
}

}
