/*
 * Holds GLSL source as text pieces that are joined before compiling: a camera block, vertex
 * stages, shared lighting functions and fragment stages. Order matters, because GLSL needs a name
 * declared before its use: CameraText comes before whatever reads Eye or ToScreen, and LightText
 * before LitText, which calls SunLight, LampsLight and InFog. The macros SKINNED, BAKED, OUTLINE
 * and SILHOUETTE select variants and must agree between the two stages of a program. World-space
 * Place and Normal run from CornerText to the lit and ghost stages; flat shapes use their own pair
 * of stages, and full-screen pictures a third.
 */
#include "engine/draw/shader_texts.h"

namespace engine {

// The member order is a byte layout shared with the buffer that feeds it. Under std140 the two
// matrices take 64 bytes each and each vec4 16, so Eye starts at byte 128, Screen at 208, and the
// block ends at 256; inserting or reordering a member here shifts the ones after it. row_major
// changes only how matrices are read from memory: the shaders still multiply a column vector on
// the right, as in ToScreen * place. The fourth components carry separate values: Eye.w drives the
// clouds and the pulsing glow, and SunWay.w at 0 makes SunShare return 1.
const char* const CameraText = R"(
layout(std140, row_major) uniform Camera {
    mat4 ToScreen;
    mat4 ToSilhouette;
    vec4 Eye;           // its place; w: seconds
    vec4 SunWay;        // where the light comes from; w: how dark shadows are
    vec4 SunColour;
    vec4 Ambient;
    vec4 FogColour;     // w: metres until it is thick
    vec4 Screen;        // its pixels; z and w: the size of one
    vec4 Detail;        // x: rim light and wetness; y: fog begins at this distance
    vec4 Sky;           // its colour overhead
};
)";

// Move poses a corner with three matrix rows per bone, so BoneRows holds 128 bones. Weights have
// to add up to 1, or the posed corner is scaled. In the baked variant the texture stores 84 frames
// side by side, each 12 by 6 texels with four bones to a row: frame 85, bone 5 starts at texel
// (15, 7). The loop stops at the first zero weight, so used weights must come first. A negative
// Frames.x skips the pose. Bent works on world positions before projection: 100 units away it
// shifts a corner by 10 times _Bend.
const char* const CornerText = R"(
layout(location = 0) in vec3 CornerPlace;
layout(location = 1) in vec3 CornerNormal;
layout(location = 2) in vec3 CornerSmooth;    // one for all corners at a place: outlines stay closed
layout(location = 3) in vec4 CornerColour;
layout(location = 4) in vec2 CornerUv;
layout(location = 5) in vec4 CornerBones;
layout(location = 6) in vec4 CornerWeights;
out vec3 Place;
out vec3 Normal;
out vec3 Local;
out vec4 Colour;
out vec2 Uv;
out vec4 Crowd;    // frozen, blood, glow, variant

#ifdef SKINNED
layout(std140) uniform Skin { vec4 BoneRows[384]; };
void Move(inout vec4 place, inout vec3 normal)
{
    vec4 rows[3] = vec4[3](vec4(0.0), vec4(0.0), vec4(0.0));
    for (int i = 0; i < 4; ++i) {
        int bone = int(CornerBones[i]) * 3;
        for (int row = 0; row < 3; ++row) rows[row] += BoneRows[bone + row] * CornerWeights[i];
    }
    place.xyz = vec3(dot(rows[0], place), dot(rows[1], place), dot(rows[2], place));
    normal = vec3(dot(rows[0].xyz, normal), dot(rows[1].xyz, normal), dot(rows[2].xyz, normal));
}
#endif
#ifdef BAKED
layout(location = 7) in vec4 Row0;
layout(location = 8) in vec4 Row1;
layout(location = 9) in vec4 Row2;
layout(location = 10) in vec4 Frames;    // now, before, blend, frozen
layout(location = 11) in vec4 Looks;     // blood, glow, variant, its index
uniform highp sampler2D _boneTexture;
void AddFrame(int frame, float share, inout vec4 rows[3])
{
    ivec2 block = ivec2(frame % 84 * 12, frame / 84 * 6);
    for (int i = 0; i < 4; ++i) {
        if (CornerWeights[i] == 0.0) break;
        int bone = int(CornerBones[i]);
        ivec2 at = block + ivec2(bone % 4 * 3, bone / 4);
        for (int row = 0; row < 3; ++row)
            rows[row] += texelFetch(_boneTexture, at + ivec2(row, 0), 0) * (CornerWeights[i] * share);
    }
}
void Move(inout vec4 place, inout vec3 normal)
{
    if (Frames.x >= 0.0) {
        vec4 rows[3] = vec4[3](vec4(0.0), vec4(0.0), vec4(0.0));
        float share = Frames.y < 0.0 ? 1.0 : clamp(Frames.z, 0.0, 1.0);
        AddFrame(int(Frames.x), share, rows);
        if (share < 1.0) AddFrame(int(Frames.y), 1.0 - share, rows);
        place.xyz = vec3(dot(rows[0], place), dot(rows[1], place), dot(rows[2], place));
        normal = vec3(dot(rows[0].xyz, normal), dot(rows[1].xyz, normal), dot(rows[2].xyz, normal));
    }
    place.xyz = vec3(dot(Row0, place), dot(Row1, place), dot(Row2, place));
    normal = vec3(dot(Row0.xyz, normal), dot(Row1.xyz, normal), dot(Row2.xyz, normal));
}
#else
uniform mat4 ToWorld;
#endif

vec3 Bent(vec3 place)
{
    if (BEND_ON == 0.0) return place;
    vec2 way = place.xz - Eye.xz;
    return place + _Bend.xyz * dot(way, way) * 0.001;
}

void main()
{
    vec4 place = vec4(CornerPlace, 1.0);
#ifdef OUTLINE
    vec3 normal = CornerSmooth;
#else
    vec3 normal = CornerNormal;
#endif
    Local = CornerPlace;
    Colour = CornerColour;
    Uv = CornerUv;
    Crowd = vec4(0.0);
#if defined(SKINNED) || defined(BAKED)
    Move(place, normal);
#endif
#ifdef BAKED
    Crowd = vec4(Frames.w, Looks.x, Looks.y, Looks.z * (Looks.w + 1.0));
#else
    place = ToWorld * place;
    normal = mat3(ToWorld) * normal;
#endif
    place.xyz = Bent(place.xyz);
    Place = place.xyz;
    Normal = normal;
#ifdef SILHOUETTE
    gl_Position = ToSilhouette * place;
#else
    gl_Position = ToScreen * place;
#endif
}
)";

const char* const OutlineText = R"(
uniform float _Outline;    // pixels of a picture 1440 high
void Widen()
{
    vec4 tip = ToScreen * vec4(Place + normalize(Normal) * 0.05, 1.0);
    vec2 way = tip.xy / tip.w - gl_Position.xy / gl_Position.w;
    way *= Screen.xy;
    float size = length(way);
    if (size < 0.0001) return;
    gl_Position.xy += way / size * _Outline * Screen.y / 1440.0 * 2.0 * Screen.zw * gl_Position.w;
    gl_Position.z += 0.0004 * gl_Position.w;
}
)";

// SunShare darkens only low, upward-facing surfaces: above a height of 0.45 or with normal.y below
// 0.4 it returns 1. Four samples soften the shadow; two dark ones in the middle of the map at
// SunWay.w 1 leave 0.5, and the outer 6 % fades out so the map's border shows no edge. AddLamp
// cuts off at the range, where near is 0, so there is no jump: range 8 and distance 4 give near
// 0.5 and strength 0.125. Puddle returns -1 for cells without a puddle. InFog with start 10, depth
// 40 and distance 30 gets far 0.5 and amount 0.5.
const char* const LightText = R"(
const vec3 Up = vec3(0.0, 1.0, 0.0);
float Lum(vec3 colour) { return dot(colour, vec3(0.3, 0.59, 0.11)); }

uniform sampler2D SilhouetteMap;
uniform sampler2D _StyleFogTex;    // its colours from near to far

float SunShare(vec3 place, vec3 normal)    // 0: in the shadow of something
{
    if (SunWay.w <= 0.0 || place.y > 0.45 || normal.y < 0.4) return 1.0;
    vec4 at = ToSilhouette * vec4(place, 1.0);
    vec2 uv = at.xy * 0.5 + 0.5;
    vec2 edge = smoothstep(vec2(0.0), vec2(0.06), uv) * smoothstep(vec2(0.0), vec2(0.06), 1.0 - uv);
    vec2 texel = 0.6 / vec2(textureSize(SilhouetteMap, 0));
    float dark = texture(SilhouetteMap, uv + texel * vec2(1.0, 0.4)).r + texture(SilhouetteMap, uv + texel * vec2(-0.4, 1.0)).r
               + texture(SilhouetteMap, uv + texel * vec2(-1.0, -0.4)).r + texture(SilhouetteMap, uv + texel * vec2(0.4, -1.0)).r;
    return 1.0 - dark * 0.25 * edge.x * edge.y * SunWay.w;
}

// Clouds go over the town: the sun reaches the ground here more and there less.
float Clouds(vec2 place)
{
    vec2 p = place * 0.11 + vec2(Eye.w * 0.012, 0.0);
    return 0.5 + 0.25 * (sin(p.x * 1.7 + sin(p.y * 2.3)) + sin(p.y * 1.9 + sin(p.x * 1.3 + 1.7)));
}

vec3 SunLight(vec3 place, vec3 normal)
{
    // A low sun still warms the street; at night the lamps have the word.
    float sun = pow(max(dot(normal, SunWay.xyz), 0.0), 0.55) * SunShare(place, normal);
    sun *= 0.84 + 0.32 * smoothstep(0.25, 0.75, Clouds(place.xz));
    vec3 light = Ambient.rgb * (0.95 + 0.18 * normal.y) + SunColour.rgb * (sun * 1.65 + 0.06);
    return light * (1.0 - 0.3 * NightON) + vec3(0.75, 0.85, 1.0) * _FlashTime * FLASHON;
}

struct LampLight {
    vec3 On, Air, Streaks;    // what it lights; its glow in the air; its mirror on wet ground
};

void AddLamp(inout LampLight light, vec3 place, vec3 normal, vec3 mirrored, vec4 lamp, vec4 colour)
{
    vec3 way = lamp.xyz - place;    // lamp.w flickers, colour.w is the range
    float squared = dot(way, way), range = max(colour.w, 0.01);
    if (squared > range * range) return;
    float distance = sqrt(squared), near = 1.0 - distance / range, strength = near * near * near;
    float flicker = 1.0 - 0.12 * lamp.w * (0.5 + 0.5 * sin(Eye.w * 11.0 + lamp.x) * sin(Eye.w * 7.3 + lamp.z));
    light.On += colour.rgb * strength * (0.35 + 0.65 * max(dot(normal, way / distance), 0.0)) * flicker * 5.0;
    light.Air += colour.rgb * strength * 0.1;
    vec3 low = vec3(1.0, 0.45, 1.0);
    float hit = max(dot(normalize(mirrored * low), normalize(way * low)), 0.0);
    hit *= hit, hit *= hit, hit *= hit;
    light.Streaks += colour.rgb * near * near * hit * hit * hit * hit;
}

LampLight LampsLight(vec3 place, vec3 normal, vec3 view)
{
    LampLight light = LampLight(vec3(0.0), vec3(0.0), vec3(0.0));
    vec3 mirrored = reflect(-view, Up);
    if (_ShotLitPos.w > 0.0) AddLamp(light, place, normal, mirrored, vec4(_ShotLitPos.xyz, 0.0), vec4(_LitCol.rgb, _ShotLitPos.w));
    for (int i = 0; i < int(_LitCount); ++i) AddLamp(light, place, normal, mirrored, _LitPosList(i), _LitColList(i));
    return light;
}

// Water stands here and there where the street has sunk. Above 0 it is wet, above 0.25 there is water.
float Puddle(vec2 place)
{
    vec2 cell = floor(place / 7.0), p = place - cell * 7.0;
    vec4 chance = fract(sin(dot(cell, vec2(12.7, 78.2)) + vec4(0.0, 1.3, 2.9, 4.1)) * 437.5);
    if (chance.x > 0.4) return -1.0;
    p -= 2.2 + 2.6 * chance.yz;
    p = mat2(0.8, 0.6, -0.6, 0.8) * p * vec2(0.75, 1.3) / (0.8 + 0.5 * chance.w);
    float angle = atan(p.y, p.x);
    return 1.0 - length(p) * (1.0 + 0.1 * sin(angle * 2.0 + chance.y * 9.0) + 0.07 * sin(angle * 5.0 + chance.z * 9.0));
}

// What lies flat and wet shows the sky, and the lamps as streaks. Nothing here is brighter than who walks on it.
vec3 Wet(vec3 colour, vec3 place, vec3 streaks)
{
    float depth = Puddle(place.xz), water = smoothstep(0.25, 0.3, depth);
    float clouds = smoothstep(0.1, 0.9, Clouds(place.xz * 3.0 + 40.0));    // in the mirror
    vec3 mirror = mix(vec3(Lum(Sky.rgb)) * vec3(0.75, 0.98, 1.3), Sky.rgb, 0.3) * (0.42 + 0.2 * clouds);
    colour *= 1.0 - 0.28 * smoothstep(0.0, 0.25, depth);
    return mix(colour, mix(colour, mirror, 0.6 - 0.35 * NightON), water) + streaks * (0.1 + 0.9 * water);
}

vec3 InFog(vec3 colour, vec3 place)
{
    float far = clamp((distance(place, Eye.xyz) - Detail.y) / max(FogColour.w, 0.1), 0.0, 1.0);
    float amount = far * far * (3.0 - 2.0 * far);
    vec3 fog = FogColour.rgb;
    if (STYLEFOG_ON > 0.0) {
        fog = _HeightFogColor.rgb * max(_HeightFogLum, 0.1) * texture(_StyleFogTex, vec2(far, 0.5)).rgb;
        amount = max(amount, (1.0 - smoothstep(0.0, 1.6, place.y)) * 0.35 * far);
    }
    return mix(colour, fog, amount);
}
)";

// The order of the final steps counts. Figures first get a minimum brightness from their base
// colour, then glow and _Unlit replace the lighting. The cap comes next: a strongest channel of
// 1.0 becomes about 0.89, and all three channels share one factor, so the hue stays. The _ShineCol
// flash follows the cap and can reach full white; fog comes after it, and grey last, so it drains
// fog and lamp glow too. In the baked variant Crowd.y packs two values: 1.3 means spots 0.3 and
// fallen. Crowd.z above 0 pulses the glow; -0.4 mixes in 40 % white.
const char* const LitText = R"(
in vec3 Place;
in vec3 Normal;
in vec3 Local;
in vec4 Colour;
in vec2 Uv;
in vec4 Crowd;
out vec4 Fragment;
uniform vec4 _Color;       // a tint, as strong as its alpha
uniform vec4 _ShineCol;    // the flash of a hit, likewise
uniform float _FadeAlpha;
uniform float _Grey;
uniform float _Glow;
uniform float _IsFigure;
uniform float _RimAlpha;
uniform float _Unlit;

uniform sampler2D _TrackTex;    // seen from above

float Trace(vec3 place)
{
    vec2 uv = (place.xz - _CamPos.xz) / max(_CamScale, 0.1) * 0.5 + 0.5;
    if (uv != clamp(uv, 0.0, 1.0) || textureSize(_TrackTex, 0).x == 1) return 0.0;
    return texture(_TrackTex, uv).r;
}

float Noise(vec3 p)
{
    vec3 cell = floor(p), f = fract(p);
    f = f * f * (3.0 - 2.0 * f);
    vec4 a = fract(sin(vec4(0.0, 57.0, 113.0, 170.0) + dot(cell, vec3(1.0, 57.0, 113.0))) * 4375.5);
    vec4 b = fract(sin(vec4(1.0, 58.0, 114.0, 171.0) + dot(cell, vec3(1.0, 57.0, 113.0))) * 4375.5);
    vec4 x = mix(a, b, f.x);
    return mix(mix(x.x, x.y, f.y), mix(x.z, x.w, f.y), f.z);
}

void main()
{
    vec3 normal = normalize(Normal), view = normalize(Eye.xyz - Place);
    vec3 base = Colour.rgb * mix(vec3(1.0), _Color.rgb, _Color.a) * (1.0 - 0.24 * _IsFigure); // white cloth has folds
    float glow = Colour.a * _Glow;
#ifdef BAKED
    float spots = fract(Crowd.y), fallen = step(1.0, Crowd.y);
    float own = fract(sin(spots * 917.3) * 43.7);
    base *= 0.9 + 0.22 * own;
    // What is not skin is dyed: nobody dressed for this together.
    float cloth = 1.0 - smoothstep(0.01, 0.05, base.g - max(base.r, base.b));
    vec3 dye = own < 0.25 ? vec3(0.75, 0.98, 1.3) : own < 0.45 ? vec3(1.1, 1.06, 0.8)
             : own < 0.65 ? vec3(1.15, 0.93, 0.9) : own < 0.85 ? vec3(1.2, 1.15, 1.1) : vec3(0.8, 1.05, 1.05);
    base = mix(base, Lum(base) * dye * 1.15, cloth * 0.65);
    float ink = smoothstep(0.74, 0.78, Noise(Local * 7.0 + spots * 40.0)) * step(0.001, spots);
    base = mix(base, vec3(0.141, 0.275, 0.247), ink * 0.6) * (1.0 - 0.4 * fallen);
    if (Crowd.w > 0.0) base = mix(base, base.gbr, 0.5 * fract(Crowd.w * 0.37));
    if (Crowd.x > 0.5) base = mix(vec3(Lum(base)), vec3(0.62, 0.86, 1.0), 0.55) * 1.15;
    if (Crowd.z > 0.0) glow = max(glow, 0.0) * (0.5 + 0.5 * sin(Eye.w * 12.0 * Crowd.z));
    glow *= 1.0 - fallen;
#endif
#ifndef BAKED
    if (DECAL_ON > 0.0 && _IsFigure == 0.0 && normal.y > 0.6) base = mix(base, base * 0.55, Trace(Place));
#endif
    if (TOP_ON > 0.0 && _IsFigure == 0.0) {
        float top = smoothstep(0.35, 0.75, normal.y + 0.35 * Noise(Place * 1.3) - 0.2) * clamp(_TopRange / 3.0, 0.0, 1.0);
        if (TRACK_ON > 0.0) top *= 1.0 - 0.75 * Trace(Place);
        base = mix(base, _TColor.rgb, top);
    }
    // Lamps warm up cold ground too, so they see less of its colour.
    // A red evening colours the street, but leaves everybody his own colour.
    vec3 sun = SunLight(Place, normal);
    vec3 sunlit = base * mix(sun, vec3(Lum(sun)), mix(0.45, 0.7, _IsFigure));
#ifdef BAKED
    float shade = 0.3;
#else
    float shade = 0.42;
#endif
    sunlit *= 1.0 - shade * _IsFigure * (1.0 - NightON); // so that figures keep their facets by day
    // By moonlight one sees little colour, but for what matters.
    if (_IsFigure == 0.0) sunlit = mix(sunlit, Lum(sunlit) * vec3(0.88, 0.99, 1.2), 0.65 * NightON);
    // Where a lamp shines, the eye no longer sees the moon: its pool stays warm.
    LampLight lamplight = LampsLight(Place, normal, view);
    vec3 lamps = lamplight.On * (1.0 - 0.4 * _IsFigure);
    vec3 colour = sunlit * (1.0 - 0.75 * min(Lum(lamps), 1.0)) + mix(vec3(Lum(base)), base, mix(0.1, 0.45, _IsFigure)) * lamps * 1.3;
    if (Detail.x > 0.0) {
        if (_IsFigure == 0.0 && _Unlit == 0.0 && Place.y < 0.0 && Place.y > -0.1) colour = Wet(colour, Place, lamplight.Streaks);
        float edge = 1.0 - max(dot(normal, view), 0.0);
        float rim = _IsFigure * edge * edge * edge * max(_RimAlpha, 0.0);
        colour += (SunColour.rgb * 0.5 + Ambient.rgb * 0.35) * rim * (0.35 + 0.65 * smoothstep(-0.4, 0.8, normal.y));
        if (SURFACENORMAL_ON > 0.0 && _IsFigure == 0.0 && normal.y > 0.6) {
            vec3 wave = normalize(normal + 0.12 * vec3(Noise(Place * 2.1 + Eye.w * 0.7) - 0.5, 0.0, Noise(Place * 2.3 - Eye.w * 0.6) - 0.5));
            colour = colour * 0.82 + (SunColour.rgb + Ambient.rgb) * 0.35 * pow(max(dot(reflect(-view, wave), normalize(SunWay.xyz + vec3(0.0, 0.4, 0.0))), 0.0), 18.0);
        }
    }
#ifndef BAKED
    // Heroes and elites keep their colours in the dark.
    colour = max(colour, base * (0.62 + 0.25 * normal.y) * _IsFigure * mix(1.15, 1.55, NightON));
#else
    colour = max(colour, base * (0.6 + 0.4 * normal.y) * mix(0.7, 1.0, NightON)); // and nobody comes out of it unseen
#endif
    float lit = mix(0.75, 1.25, NightON);
    colour = mix(colour, Colour.rgb * lit, clamp(glow, 0.0, 1.0));
    colour = mix(colour, base, _Unlit);
#ifdef BAKED
    colour *= _Monsterbrightness > 0.0 ? _Monsterbrightness : 1.0;
    colour = mix(colour, vec3(1.0), clamp(-Crowd.z, 0.0, 1.0));
    float grey = _ActorGray;
#else
    float grey = max(_Grey, _IsFigure > 0.0 ? 0.0 : _Gray);
#endif
    // What is brighter than the screen keeps its colour and its facets.
    float most = max(colour.r, max(colour.g, colour.b));
    if (most > 0.7) colour *= (0.7 + 0.3 * (1.0 - exp(-(most - 0.7) / 0.3))) / most;
    colour = mix(colour, _ShineCol.rgb, _ShineCol.a);
    colour = InFog(colour, Place);
    colour += lamplight.Air * (1.0 - _IsFigure);
    colour = mix(colour, vec3(Lum(colour)), clamp(grey, 0.0, 1.0));
    Fragment = vec4(colour, _FadeAlpha);
}
)";

// Serves two passes that need no surface lighting. The silhouette pass writes 1, which SunShare
// reads from the map's red channel as darkness. Without the discard, the ground would enter the
// map and darken itself; the price is that a figure's lowest part casts nothing, so a point at
// height 0.1 is dropped and one at 0.3 kept. The other variant paints one flat colour but still
// sends it through InFog, so a distant outline fades along with the body it surrounds. That branch
// therefore needs LightText in front of it, while the silhouette branch uses none of it.
const char* const PlainText = R"(
out vec4 Fragment;
#ifdef SILHOUETTE
in vec3 Place;
void main()
{
    if (Place.y < 0.2) discard;    // not the ground itself
    Fragment = vec4(1.0);
}
#else
in vec3 Place;
uniform vec4 _OutlineCol;
void main() { Fragment = vec4(InFog(_OutlineCol.rgb, Place), 1.0); }
#endif
)";

// Draws a see-through shape. edge is 0 where the surface faces the eye and 1 at its rim, and abs
// gives front and back faces the same value. Opacity rises with it: _ShadowAlpha 0.5 yields 0.5 *
// 0.45 = 0.225 in the middle and 0.5 * 1.2 = 0.6 at the rim, where the colour is also mixed with
// 60 % white; min holds opacity at 1 when _ShadowAlpha is larger. The whole vec4 is multiplied, so
// the colour comes out already weighted by its alpha, and blending has to add it without
// multiplying again.
const char* const GhostText = R"(
in vec3 Place;
in vec3 Normal;
in vec4 Colour;
out vec4 Fragment;
uniform vec4 _Ramp;    // as strong as its alpha
uniform float _ShadowAlpha;
void main()
{
    if (Place.y < 0.25) discard;    // what the ground covers stays covered
    float edge = 1.0 - abs(dot(normalize(Normal), normalize(Eye.xyz - Place)));
    vec3 colour = mix(mix(Colour.rgb, _Ramp.rgb, _Ramp.a), vec3(1.0), edge * edge * 0.6);
    Fragment = vec4(colour, 1.0) * min(_ShadowAlpha * (0.45 + 0.75 * edge), 1.0);
}
)";

// Sprites, letters, lines, trails and particles: corners already in the world.
const char* const FlatCornerText = R"(
layout(location = 0) in vec3 CornerPlace;
layout(location = 1) in vec2 CornerUv;
layout(location = 2) in vec4 CornerColour;
layout(location = 3) in vec4 CornerKind;    // shape, how much it only adds light, seed, unlit
out vec2 Uv;
out vec4 Colour;
flat out vec4 Kind;
void main()
{
    gl_Position = ToScreen * vec4(CornerPlace, 1.0);
    Uv = CornerUv;
    Colour = CornerColour;
    Kind = CornerKind;
}
)";

// Kind.x is rounded and picks how alpha arises: 0 takes a picture, 10 reads letter coverage from
// the red channel, and the others compute a form in Shape from Uv stretched to the range -1 to 1.
// A number without a branch there falls through to 1, a filled rectangle. The colour is written
// multiplied by alpha, and Kind.y then scales alpha alone: at 0 the shape covers what is behind
// it, at 255 alpha is 0 and, with blending that adds the source unscaled, it only adds light. Star
// multiplies the radius by 1 on a point and 2.1 halfway between.
const char* const FlatText = R"(
in vec2 Uv;
in vec4 Colour;
flat in vec4 Kind;
out vec4 Fragment;
uniform sampler2D _MainTex;

float Star(vec2 p, float points)
{
    float angle = atan(p.x, p.y), turn = 6.2831853 / points;
    angle = abs(mod(angle + turn * 0.5, turn) - turn * 0.5) / turn * 2.0;
    return length(p) * mix(1.0, 2.1, angle);
}

float Shape(int kind, vec2 p, float seed)    // p: −1…1
{
    float r = length(p);
    if (kind == 1) return smoothstep(1.0, 0.0, r) * 0.55 + smoothstep(0.5, 0.25, r);                    // spark
    if (kind == 2) {                                                                                    // smoke
        float lumps = 0.10 * sin(atan(p.y, p.x) * 5.0 + seed * 30.0) + 0.07 * sin(atan(p.y, p.x) * 3.0 - seed * 17.0);
        return smoothstep(0.92, 0.72, r + lumps);
    }
    if (kind == 3) return smoothstep(1.0, 0.93, r) * smoothstep(0.62, 0.9, r);                          // ring
    if (kind == 4) { vec2 q = vec2(p.x * (1.5 + p.y * 0.8), p.y); return smoothstep(0.95, 0.8, length(q)); }    // drop
    if (kind == 5) {                                                                                    // flame: a puff
        float angle = atan(p.y, p.x);
        return smoothstep(0.93, 0.85, r + 0.09 * sin(angle * 4.0 + seed * 30.0) + 0.05 * sin(angle * 7.0 - seed * 50.0));
    }
    if (kind == 6) { float s = Star(p, 4.0); return smoothstep(1.0, 0.8, s) * (0.45 + 0.55 * smoothstep(0.9, 0.3, s)); }    // star
    if (kind == 7) return smoothstep(1.0, 0.2, abs(p.x)) * smoothstep(1.0, 0.55, abs(p.y));              // streak
    if (kind == 8) return step(abs(p.x) * (1.2 + seed) + abs(p.y) * 1.1 + p.x * p.y * 0.6, 0.95);        // shard
    if (kind == 12) {                                                                                   // arc
        float inner = length(p - vec2(0.0, -0.32));
        return smoothstep(1.0, 0.94, r) * smoothstep(0.86, 0.98, inner) * smoothstep(-0.35, 0.25, p.y);
    }
    if (kind == 13) {                                                                                   // blot
        float angle = atan(p.y, p.x);
        float edge = 0.74 + 0.12 * sin(angle * 3.0 + seed * 40.0) + 0.08 * sin(angle * 7.0 + seed * 90.0);
        return smoothstep(edge, edge - 0.05, r);
    }
    if (kind == 11) return smoothstep(1.0, 0.25, r);                                                     // soft
    if (kind == 9) return smoothstep(1.0, 0.9, r) * (0.72 + 0.28 * r * r);                              // disc
    return 1.0;
}

void main()
{
    int kind = int(Kind.x + 0.5);
    vec4 colour = Colour;
    if (kind == 10) colour.a *= texture(_MainTex, Uv).r;    // letters
    else if (kind == 0) colour *= texture(_MainTex, Uv);
    else colour.a *= clamp(Shape(kind, Uv * 2.0 - 1.0, Kind.z / 255.0), 0.0, 1.0);
    if (kind == 1) colour.rgb = mix(colour.rgb, vec3(1.0), smoothstep(0.6, 0.0, length(Uv * 2.0 - 1.0)) * 0.7);
    vec2 p = Uv * 2.0 - 1.0;
    if (kind == 5) colour.rgb = mix(colour.rgb, vec3(1.0, 0.96, 0.75), smoothstep(0.75, 0.1, length(p + vec2(0.1, 0.25))) * 0.75 * Colour.a);
    if (kind == 2) colour.rgb *= 0.88 + 0.2 * smoothstep(-0.5, 0.7, p.y - p.x * 0.5);
    if (kind == 8) colour.rgb *= 0.85 + 0.3 * step(0.0, p.x + p.y * 0.3);
    if (colour.a < 0.004) discard;
    colour.rgb *= _EffectBrightness > 0.0 ? _EffectBrightness : 1.0;
    Fragment = vec4(colour.rgb * colour.a, colour.a * (1.0 - Kind.y / 255.0));
}
)";

// Builds one triangle that covers the whole picture without a corner buffer. It needs a draw of
// three vertices, since the position comes from gl_VertexID alone. Ids 0, 1 and 2 give Uv (0, 0),
// (2, 0) and (0, 2), hence clip positions (-1, -1), (3, -1) and (-1, 3). What lies beyond 1 is
// clipped, and inside the picture Uv runs from 0 to 1. A single triangle has no diagonal where two
// halves meet, so no pixels there are shaded twice. With w at 1, Uv is interpolated linearly; a
// depth test left on could still reject the picture.
const char* const PictureCornerText = R"(
out vec2 Uv;    // (0, 0) is the lower left corner
void main()
{
    Uv = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
    gl_Position = vec4(Uv * 2.0 - 1.0, 0.0, 1.0);
}
)";

// Each entry is only the end of a fragment shader: Fragment, Uv and _MainTex must be declared
// before it, and the camera block too for Finish, Sky, Haze and Circle. The weights of Blur add up
// to 1 (0.28 + 2 * 0.24 + 2 * 0.12), so brightness survives. Finish ends with grain of at most
// half an 8-bit step, which breaks up bands in smooth gradients. Circle scales x by width /
// height, so _Radius counts picture heights. The map is filled at program start, so initialisers
// of globals in other source files must not read it.
const std::map<std::string, std::string> PictureTexts = {
    {"Copy", "void main() { Fragment = texture(_MainTex, Uv); }"},
    {"Upright", "void main() {    // first row on top, colours not mixed with the background\n"
                "    vec4 colour = texture(_MainTex, vec2(Uv.x, 1.0 - Uv.y));\n"
                "    Fragment = vec4(colour.rgb / max(colour.a, 0.004), colour.a);\n"
                "}"},
    {"Blur", "uniform vec4 offsets;\n"
             "void main() {\n"
             "    vec3 sum = texture(_MainTex, Uv).rgb * 0.28;\n"
             "    sum += (texture(_MainTex, Uv + offsets.xy * 1.2).rgb + texture(_MainTex, Uv - offsets.xy * "
             "1.2).rgb) * 0.24;\n"
             "    sum += (texture(_MainTex, Uv + offsets.xy * 2.8).rgb + texture(_MainTex, Uv - offsets.xy * "
             "2.8).rgb) * 0.12;\n"
             "    Fragment = vec4(sum, 1.0);\n"
             "}"},
    {"Bright", "void main() {\n"
               "    vec3 colour = texture(_MainTex, Uv).rgb;\n"
               "    float most = max(colour.r, max(colour.g, colour.b));\n"
               "    Fragment = vec4(colour * smoothstep(0.72, 1.0, most), 1.0);\n"
               "}"},
    {"Finish", "uniform sampler2D Bloom;\n"
               "uniform sampler2D WideBloom;\n"
               "uniform float HasBloom;\n"
               "void main() {\n"
               "    vec3 colour = texture(_MainTex, Uv).rgb;\n"
               "    if (HasBloom > 0.0) colour += (texture(Bloom, Uv).rgb * 0.35 + texture(WideBloom, Uv).rgb * "
               "0.45) * (1.0 - colour * 0.6);\n"
               "    float lum = dot(colour, vec3(0.3, 0.59, 0.11));\n"
               "    vec3 bright = SunColour.rgb / max(dot(SunColour.rgb, vec3(0.3, 0.59, 0.11)), 0.01);\n"
               "    vec3 dark = Ambient.rgb / max(dot(Ambient.rgb, vec3(0.3, 0.59, 0.11)), 0.01);\n"
               "    colour *= mix(mix(vec3(1.0), dark, 0.5 - 0.45 * NightON), mix(vec3(1.0), bright, 0.34 - 0.34 * "
               "NightON), smoothstep(0.08, 0.45, lum));\n"
               "    colour = mix(vec3(lum), colour, 1.12);\n"
               "    colour = clamp(colour * 0.97 + Ambient.rgb * 0.04, 0.0, 1.0);\n"
               "    colour = mix(colour, colour * colour * (3.0 - 2.0 * colour), 0.45);\n"
               "    vec2 side = (Uv - vec2(0.5, 0.56)) * vec2(1.0, 0.85);\n"
               "    colour *= 1.0 - 0.5 * smoothstep(0.1, 0.5, dot(side, side)) * (Uv.y > 0.56 ? 0.5 : 1.0);\n"
               "    float grain = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))));\n"
               "    Fragment = vec4(colour + (grain - 0.5) / 255.0, 1.0);\n"
               "}"},
    {"Sky",
     "uniform vec4 Upper; uniform vec4 Lower; uniform vec4 Slope;    // y of the view at the lower and upper edge\n"
     "void main() {\n"
     "    float y = mix(Slope.x, Slope.y, Uv.y);\n"
     "    vec3 colour = mix(Lower.rgb, Upper.rgb, smoothstep(-0.05, 0.55, y));\n"
     "    float stars = NightON * step(0.9985, fract(sin(dot(floor(Uv * Screen.xy / 3.0), vec2(12.99, 78.23))) * "
     "43758.5)) * smoothstep(0.1, 0.5, y);\n"
     "    Fragment = vec4(colour + stars * 0.5, 1.0);\n"
     "}"},
    {"Haze", "uniform sampler2D _NoiseTex; uniform float _DistrotStrength; uniform float _DistrotSpeed;\n"
             "void main() {\n"
             "    vec2 wave = vec2(sin(Uv.y * 60.0 + Eye.w * 3.0 * _DistrotSpeed), cos(Uv.x * 47.0 + Eye.w * 2.3 * "
             "_DistrotSpeed));\n"
             "    Fragment = texture(_MainTex, Uv + wave * 0.002 * _DistrotStrength);\n"
             "}"},
    {"RadialBlur",
     "uniform float _Level;\n"
     "void main() {\n"
     "    vec3 sum = vec3(0.0);\n"
     "    for (int i = 0; i < 10; ++i) sum += texture(_MainTex, mix(Uv, vec2(0.5), float(i) * 0.001 * _Level)).rgb;\n"
     "    Fragment = vec4(sum * 0.1, 1.0);\n"
     "}"},
    {"Circle", "uniform float _Radius;\n"
               "void main() {\n"
               "    vec2 way = (Uv - 0.5) * vec2(Screen.x * Screen.w, 1.0);\n"
               "    float seen = smoothstep(_Radius, _Radius - 0.01, length(way));\n"
               "    Fragment = vec4(texture(_MainTex, Uv).rgb * seen, 1.0);\n"
               "}"},
    {"Fringes", "uniform float _Amount;\n"
                "void main() {\n"
                "    vec2 way = (Uv - 0.5) * 0.02 * _Amount;\n"
                "    Fragment = vec4(texture(_MainTex, Uv + way).r, texture(_MainTex, Uv).g, texture(_MainTex, Uv - "
                "way).b, 1.0);\n"
                "}"},
};

}
