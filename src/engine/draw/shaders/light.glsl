// Functions for mesh shaders: sun, lamps, wet ground and fog.
const vec3 Up = vec3(0.0, 1.0, 0.0);
float Luminance(vec3 color) { return dot(color, vec3(0.3, 0.59, 0.11)); }
float Darkness() { return 1.0 - smoothstep(0.3, 0.45, Luminance(Ambient.rgb)); } // 0: by day and on bright evenings, 1: at night

uniform sampler2D ShadowMap;
uniform sampler2D SoftShadowMap;
uniform sampler2D _StyleFogTex; // colours from near to far

struct DayLight {
    float Sun;  // share of the sunlight that reaches a position; 0: in full shadow
    float Open; // share of all daylight that is left between the things nearby
};

DayLight DayLightAt(vec3 position, vec3 normal, float isFigure)
{
    DayLight light = DayLight(1.0, 1.0);
    if (SunDirection.w <= 0.0) return light;
    bool isGround = position.y < 0.45 && normal.y > 0.4;
    if (isFigure == 0.0 && !isGround) {
        // Things are darker at their foot, so that they stand on the ground instead of floating above it.
        float foot = 1.0 - smoothstep(0.0, 2.2, position.y);
        if (SIMPLEMODE_ON == 0.0) light.Open = 1.06 - 0.46 * foot * (1.0 - 0.7 * max(normal.y, 0.0));
        return light;
    }
    if (isFigure > 0.0) position.y = 0.0; // a figure is as dark as the ground it stands on
    vec4 at = ToShadowMap * vec4(position, 1.0);
    vec2 uv = at.xy * 0.5 + 0.5;
    vec2 edge = smoothstep(vec2(0.0), vec2(0.06), uv) * smoothstep(vec2(0.0), vec2(0.06), 1.0 - uv);
    float known = edge.x * edge.y; // the textures end where the picture ends
    known *= 1.0 - 0.55 * SURFACENORMAL_ON; // rain clouds weaken the sun's shadows
    if (isFigure > 0.0) { // figures in shadow stay visible
        light.Sun = 1.0 - 0.7 * texture(ShadowMap, uv).g * known * SunDirection.w;
        return light;
    }
    vec2 texel = 0.6 / vec2(textureSize(ShadowMap, 0));
    vec2 sharp = texture(ShadowMap, uv + texel * vec2(1.0, 0.4)).rg + texture(ShadowMap, uv + texel * vec2(-0.4, 1.0)).rg
               + texture(ShadowMap, uv + texel * vec2(-1.0, -0.4)).rg + texture(ShadowMap, uv + texel * vec2(0.4, -1.0)).rg;
    sharp *= 0.25;
    vec3 soft = texture(SoftShadowMap, uv).rgb;
    // 0 for shadows of lamp height, 1 for shadows of roof height.
    float high = smoothstep(0.2, 0.5, soft.b / max(soft.g, 0.01));
    float dark = max(mix(sharp.g, soft.g, high), sharp.r - sharp.g);
    light.Sun = 1.0 - dark * known * SunDirection.w;
    light.Open = 1.0 - 0.35 * soft.r * known; // the ground beside things is darker, too
    return light;
}

// Brightness pattern of clouds that move over the town.
float Clouds(vec2 position)
{
    vec2 p = position * 0.11 + vec2(Eye.w * 0.012, 0.0);
    return 0.5 + 0.25 * (sin(p.x * 1.7 + sin(p.y * 2.3)) + sin(p.y * 1.9 + sin(p.x * 1.3 + 1.7)));
}

// Light from high up on one side, which gives everything hard edges for a moment.
vec3 Lightning(vec3 normal)
{
    return vec3(0.8, 0.9, 1.15) * (0.5 + 2.2 * max(dot(normal, vec3(-0.6, 0.7, -0.39)), 0.0)) * _FlashTime * FLASHON;
}

vec3 DayColor(vec3 position, vec3 normal, DayLight day)
{
    // The exponent lets a low sun still light the street. At night lamps give most of the light.
    float sun = pow(max(dot(normal, SunDirection.xyz), 0.0), 0.55) * day.Sun;
    sun *= 0.84 + 0.32 * smoothstep(0.25, 0.75, Clouds(position.xz));
    float wall = 1.0 - max(normal.y, 0.0); // vertical faces get light from the ground
    vec3 light = Ambient.rgb * (0.95 + 0.18 * normal.y) + SunColor.rgb * (sun * 1.65 + 0.06 + 0.38 * wall);
    return light * day.Open * (1.0 - 0.3 * NightON) + Lightning(normal);
}

struct LampLight {
    vec3 Surface, Air, Streaks; // light on the surface, glow in the air, reflection on wet ground
};

void AddLamp(inout LampLight light, vec3 position, vec3 normal, vec3 mirrored, vec4 lamp, vec4 color)
{
    vec3 offset = lamp.xyz - position; // lamp.w: strength of flickering; color.w: range in metres
    float squared = dot(offset, offset), range = max(color.w, 0.01);
    if (squared > range * range) return;
    float distance = sqrt(squared), near = 1.0 - distance / range, strength = near * near * near;
    // A low lamp must not light its close surroundings more than a street lamp lights the street.
    float much = strength * strength * 8.0;
    strength *= inversesqrt(sqrt(1.0 + much * much));
    float flicker = 1.0 - 0.12 * lamp.w * (0.5 + 0.5 * sin(Eye.w * 11.0 + lamp.x) * sin(Eye.w * 7.3 + lamp.z));
    light.Surface += color.rgb * strength * (0.35 + 0.65 * max(dot(normal, offset / distance), 0.0)) * flicker * 5.0;
    light.Air += color.rgb * strength * 0.1;
    vec3 low = vec3(1.0, 0.45, 1.0);
    float hit = max(dot(normalize(mirrored * low), normalize(offset * low)), 0.0);
    hit *= hit, hit *= hit, hit *= hit;
    light.Streaks += color.rgb * near * near * hit * hit * hit * hit;
}

LampLight LampsLight(vec3 position, vec3 normal, vec3 view)
{
    LampLight light = LampLight(vec3(0.0), vec3(0.0), vec3(0.0));
    vec3 mirrored = reflect(-view, Up);
    if (_ShotLitPos.w > 0.0) AddLamp(light, position, normal, mirrored, vec4(_ShotLitPos.xyz, 0.0), vec4(_LitCol.rgb, _ShotLitPos.w));
    // In dark streets the heroes carry a weak light. There is none on the chapter map.
    float near = max(1.0 - distance(position, _Playerpos.xyz) / 9.0, 0.0);
    light.Surface += vec3(1.0, 0.74, 0.46) * (0.75 * near * near * Darkness() * (1.0 - SIMPLEMODE_ON));
    for (int i = 0; i < int(_LitCount); ++i) AddLamp(light, position, normal, mirrored, _LitPosList(i), _LitColList(i));
    return light;
}

// Returns the depth of water at a position on the street. Above 0: wet; above 0.25: a puddle. Rain adds more puddles.
float Puddle(vec2 position)
{
    vec2 cell = floor(position / 7.0), p = position - cell * 7.0;
    vec4 chance = fract(sin(dot(cell, vec2(12.7, 78.2)) + vec4(0.0, 1.3, 2.9, 4.1)) * 437.5);
    if (chance.x > 0.4 + 0.5 * SURFACENORMAL_ON) return -1.0;
    p -= 2.2 + 2.6 * chance.yz;
    p = mat2(0.8, 0.6, -0.6, 0.8) * p * vec2(0.75, 1.3) / (0.8 + 0.5 * chance.w);
    float far = length(p);
    if (far > 1.2) return -1.0; // outside of every outline
    float angle = atan(p.y, p.x);
    return 1.0 - far * (1.0 + 0.1 * sin(angle * 2.0 + chance.y * 9.0) + 0.13 * sin(angle * 3.0 + chance.z * 9.0));
}

// Wet ground reflects the sky, and lamps as streaks. The reflections are never brighter than the figures.
// surface: 0: pavement, 0.5: street, 1: without puddles.
vec3 ApplyWetGround(vec3 color, vec3 position, float surface, vec3 streaks)
{
    bool hasPuddles = surface < 0.75;
    vec2 at = position.xz + 25.0 * surface; // a puddle ends at the kerb
    float depth = hasPuddles ? Puddle(at) : -1.0, rain = SURFACENORMAL_ON;
    if (hasPuddles && rain > 0.0) depth = max(depth, Puddle(at.yx * 1.3 + 3.5));
    float water = smoothstep(0.25, 0.28, depth);
    vec2 slope = vec2(dFdx(depth), dFdy(depth)); // on the screen; y is above 0 at the edge close to the viewer
    color *= 1.0 - 0.22 * max(smoothstep(0.15, 0.25, depth), 0.7 * rain);
    if (water > 0.0) {
        vec3 sky = mix(Luminance(Sky.rgb) * vec3(0.7, 0.96, 1.28), Sky.rgb, 0.16);
        vec3 mirror = sky * mix(0.84, 0.62, NightON) * (1.0 + mix(-0.25, 0.2, NightON) * rain) + Lightning(Up) * 0.35;
        // Dark puddles would look like holes, and grey ones under lamps like glass.
        mirror = max(mirror + color * 0.2, Luminance(color) * vec3(0.95, 1.3, 1.75));
        // The bank behind the water is dark, the edge before it light.
        float rim = smoothstep(0.36, 0.27, depth);
        mirror *= 1.0 + rim * mix(-0.4, 0.25, smoothstep(-0.6, 0.6, slope.y / max(length(slope), 0.0001)));
        vec2 bent = position.xz + 0.05 * sin(position.zx * vec2(5.3, 4.1) + Eye.w * vec2(0.9, 1.3));
        float row = floor(bent.y * 3.34 + 0.25); // each row of short ripples begins elsewhere
        float ripple = smoothstep(0.72, 1.0, sin(bent.y * 21.0)) * smoothstep(0.45, 0.9, sin(bent.x * 4.7 + row * 2.3));
        mirror *= 1.0 + 0.45 * ripple;
        streaks *= mix(1.0, 0.25 + 1.5 * ripple, water); // ripples also break up the reflections of lamps
        color = mix(color, mirror, 0.94 * water);
    }
    return color + streaks * (0.1 + 0.9 * max(water, 0.4 * rain));
}

vec3 ApplyMist(vec3 color, vec3 position, float far)
{
    vec3 mist = _HeightFogColor.rgb * _HeightFogLum * texture(_StyleFogTex, vec2(far, 0.5)).rgb;
    mist *= mix(vec3(1.0), Ambient.rgb * 1.7, 0.8) * (1.0 + _FlashTime * FLASHON);
    // In a storm the mist also covers distant objects.
    return mix(color, mist, max(Mist(position), _HeightFogColor.a * _HFogRange * far));
}

vec3 ApplyFog(vec3 color, vec3 position)
{
    float far = clamp((distance(position, Eye.xyz) - Detail.y) / max(FogColor.w, 0.1), 0.0, 1.0);
    float amount = far * far * (3.0 - 2.0 * far);
    color = mix(color, FogColor.rgb * (1.0 + _FlashTime * FLASHON), amount);
    return STYLEFOG_ON > 0.0 ? ApplyMist(color, position, far) : color;
}
