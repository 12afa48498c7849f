// Fragment shader of all solid objects: scenery, single figures and crowds.
in vec3 Position;
in vec3 Normal;
in vec3 Local;
in vec4 Color;
in vec2 Uv;
in vec4 Crowd;
out vec4 Fragment;
uniform vec4 _Color; // tint; its alpha is the strength
uniform vec4 _ShineCol; // colour of the flash after a hit; its alpha is the strength
uniform float _ShineOwn; // 1: the flash uses the figure's own colour, a third brighter, and is half as strong
uniform float _FadeAlpha;
uniform float _Grey;
uniform float _Glow;
uniform float _IsFigure;
uniform float _RimAlpha;
uniform float _Unlit;

uniform sampler2D _TrackTex; // tracks on the ground, seen from above

float TrackAt(vec3 position)
{
    vec2 uv = (position.xz - _CamPos.xz) / max(_CamScale, 0.1) * 0.5 + 0.5;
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
    vec3 normal = normalize(Normal), view = normalize(Eye.xyz - Position);
    // Darker figures, so that white clothes keep their shading.
    vec3 base = Color.rgb * mix(vec3(1.0), _Color.rgb, _Color.a) * (1.0 - 0.24 * _IsFigure);
    float glow = Color.a * _Glow;
#ifdef BAKED
    float bloody = Crowd.y + 0.0005, spots = fract(bloody), fallen = step(1.0, bloody), isBloody = step(0.001, spots);
    float own = fract(sin(spots * 917.3) * 43.7);
    base *= 0.9 + 0.22 * own;
    // Dye the clothes of each zombie differently. Figures without blood keep their own colours.
    float cloth = (1.0 - smoothstep(0.01, 0.05, base.g - max(base.r, base.b))) * isBloody;
    float head = smoothstep(1.2, 1.45, Local.y);
    float crown = 0.14 * smoothstep(1.25, 1.35, Local.y); // the top of the head is lighter
    float hair = cloth * smoothstep(1.0, 1.2, Local.y) * (1.0 - smoothstep(0.32, 0.4, Luminance(Color.rgb) - crown));
    // Slate blue or rust: unlike skin, even under lamps.
    vec3 dye = own < 0.5 ? vec3(0.66, 0.86, 1.16) : vec3(0.92, 0.56, 0.48);
    base = mix(base, Luminance(base) * dye * 1.05, cloth * 0.8 * (1.0 - hair));
    // The skin of each zombie has its own colour, from olive to grey.
    base *= mix(vec3(1.0), mix(vec3(1.08, 0.98, 0.72), vec3(0.78, 0.93, 0.98), fract(spots * 331.7)), head * (1.0 - cloth) * isBloody);
    // Seen from above, heads must be easy to count: heads are light, bodies darker, legs dark. Hair and bent backs
    // stay dark.
    float light = mix(mix(mix(0.5, 1.0, smoothstep(0.1, 0.9, Local.y)), 1.3, head * (1.0 - cloth)), 0.6, hair);
    base *= mix(1.0, light, isBloody);
    float ink = smoothstep(0.8, 0.84, Noise(Local * 7.0 + spots * 40.0)) * isBloody * (1.0 - head);
    base = mix(base, vec3(0.141, 0.275, 0.247), ink * 0.6) * (1.0 - 0.4 * fallen);
    if (Crowd.w > 0.0) base = mix(base, base.gbr, 0.5 * fract(Crowd.w * 0.37));
    if (Crowd.x > 0.5) base = mix(vec3(Luminance(base)), vec3(0.62, 0.86, 1.0), 0.55) * 1.15;
    if (Crowd.z > 0.0) glow = max(glow, 0.0) * (0.5 + 0.5 * sin(Eye.w * 12.0 * Crowd.z));
    glow *= 1.0 - fallen;
#endif
#ifndef BAKED
    if (DECAL_ON > 0.0 && _IsFigure == 0.0 && normal.y > 0.6) base = mix(base, base * 0.55, TrackAt(Position));
#endif
    float snow = 0.0;
    if (TOP_ON > 0.0 && _IsFigure == 0.0 && _Unlit == 0.0) {
        // Snow covers roofs, cars and pavements first. Streets with traffic stay visible longer.
        float lies = 0.72 * Noise(Position * 0.32) + 0.22 * Noise(Position * 1.1) + 0.06 * Noise(Position * 4.0) + (Position.y < 0.0 ? 0.0 : 0.3) + 0.2 * _TopRange;
        snow = mix(0.68, 1.0, smoothstep(0.82, 1.0, lies)) * smoothstep(0.45, 0.6, normal.y);
        base = mix(base, _TColor.rgb * (TRACK_ON > 0.0 ? 1.0 - 0.6 * TrackAt(Position) : 1.0), snow); // trodden snow is darker
    }
    // The model of the town on the chapter map.
    bool isModel = SIMPLEMODE_ON > 0.0 && _IsFigure == 0.0 && _Unlit == 0.0;
    if (isModel) base *= _SimpleModelBaseCol.rgb;
    // Lamps also warm up cold ground, so they show less of its colour.
    // The light of a red evening colours the street, but figures keep most of their own colours.
    DayLight day = DayLightAt(Position, normal, _IsFigure);
    vec3 sun = DayColor(Position, normal, day);
    vec3 sunlit = base * mix(sun, vec3(Luminance(sun)), mix(0.45, 0.7, _IsFigure));
#ifdef BAKED
    float shade = 0.3;
#else
    float shade = 0.42;
#endif
    sunlit *= 1.0 - shade * _IsFigure * (1.0 - NightON); // figures keep visible facets by day
    // Moonlight removes colour from the scenery, but not from figures.
    if (_IsFigure == 0.0) sunlit = mix(sunlit, Luminance(sunlit) * vec3(0.88, 0.99, 1.2), (isModel ? 0.1 : 0.35) * NightON);
    sunlit *= 1.0 + 0.85 * snow * Darkness(); // by moonlight snow is the lightest thing there is
    // Lamps replace the moonlight, so that their light stays warm.
    LampLight lamplight = LampsLight(Position, normal, view);
    vec3 lamps = lamplight.Surface * (1.0 - 0.4 * _IsFigure);
    lamps = mix(lamps, vec3(Luminance(lamps)), 0.4 * snow) * (1.0 + 0.2 * snow); // snow stays white under lamps
    vec3 color = sunlit * (1.0 - 0.75 * min(Luminance(lamps), 1.0)) + mix(vec3(Luminance(base)), base, mix(0.1, 0.45, _IsFigure)) * lamps * 1.3;
    if (isModel) { // a second light from the viewer's side, and darkness between the houses
        color += base * _SimpleModeAddCol.rgb * max(dot(normal, vec3(0.35, 0.1, -0.93)), 0.0) * 0.9;
        color = mix(color, _SimpleModeMaskCol.rgb, 0.5 * smoothstep(0.5, 0.0, Position.y));
    }
    if (Detail.x > 0.0) {
        if (_IsFigure == 0.0 && _Unlit == 0.0 && Position.y < 0.0 && Position.y > -0.1) color = ApplyWetGround(color, Position, isModel ? 1.0 : Uv.x, lamplight.Streaks);
        float edge = 1.0 - max(dot(normal, view), 0.0);
        float rim = _IsFigure * edge * edge * edge * max(_RimAlpha, 0.0);
        color += (SunColor.rgb * 0.5 * day.Sun + Ambient.rgb * 0.35) * rim * (0.35 + 0.65 * smoothstep(-0.4, 0.8, normal.y));
    }
#ifndef BAKED
    // Heroes and elite enemies keep their colours in the dark.
    vec3 darkest = mix(vec3(0.82, 0.85, 0.98), vec3(1.0), day.Sun);
    color = max(color, base * (0.62 + 0.25 * normal.y) * _IsFigure * mix(1.15, 1.55, NightON) * darkest);
#else
    vec3 darkest = mix(vec3(0.72, 0.82, 1.0), vec3(1.0), day.Sun);
    color = max(color, base * (0.6 + 0.4 * normal.y) * mix(0.7, 1.0, NightON) * darkest); // zombies stay visible too
#endif
    float lit = mix(0.75, 1.25, NightON);
    color = mix(color, Color.rgb * lit, clamp(glow, 0.0, 1.0));
    color = mix(color, base, _Unlit);
#ifdef BAKED
    color *= _Monsterbrightness > 0.0 ? _Monsterbrightness : 1.0;
    float contour = 1.0 - max(dot(normal, view), 0.0);
    color *= 1.0 - 0.35 * smoothstep(0.6, 0.95, contour);
    color = mix(color, vec3(1.0), clamp(-Crowd.z, 0.0, 1.0));
    float grey = _ActorGray;
#else
    float grey = max(_Grey, _IsFigure > 0.0 ? 0.0 : _Gray);
#endif
    // Colours brighter than the screen allows are darkened as a whole, so that they keep their hue and shading.
    float brightest = max(color.r, max(color.g, color.b));
    // Scenery stays darker than the figures, also under lamps at night.
    float isScenery = (1.0 - _IsFigure) * (1.0 - _Unlit) * (1.0 - clamp(glow, 0.0, 1.0));
    float knee = 0.7 - 0.12 * isScenery, rest = 0.3 + mix(0.024, -0.08, NightON) * isScenery;
    if (brightest > knee) color *= (knee + rest * (1.0 - exp(-(brightest - knee) / rest))) / brightest;
#ifndef BAKED
    // Bright clothes under a lamp would look flat: make faces towards the ground and the right a little darker.
    color *= mix(1.0, 0.84 + 0.3 * dot(normal, vec3(-0.5, 0.8, 0.0)), _IsFigure);
#endif
    color = mix(color, mix(_ShineCol.rgb, Color.rgb * 1.33, _ShineOwn), _ShineCol.a * (1.0 - 0.5 * _ShineOwn));
    if (_Unlit == 0.0 || STYLEFOG_ON == 0.0) color = ApplyFog(color, Position); // mist does not hide warnings
    color += lamplight.Air * (1.0 - _IsFigure);
    color = mix(color, vec3(Luminance(color)), clamp(grey, 0.0, 1.0));
    // Transparent objects mainly show their edges, so that a large roof does not tint everything below it.
    float edge = 1.0 - abs(dot(normal, view));
    Fragment = vec4(color, _FadeAlpha * mix(edge, 1.0, max(_FadeAlpha, _Unlit)));
}
