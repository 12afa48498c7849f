// Fragment shader of flat objects: pictures, letters, and particles with calculated shapes.
in vec3 Position;
in vec2 Uv;
in vec4 Color;
flat in vec4 Kind;
out vec4 Fragment;
uniform sampler2D _MainTex;

float Star(vec2 p, float points)
{
    float angle = atan(p.x, p.y), turn = 6.2831853 / points;
    angle = abs(mod(angle + turn * 0.5, turn) - turn * 0.5) / turn * 2.0;
    return length(p) * mix(1.0, 2.1, angle);
}

float Alert(vec2 p) // distance from an exclamation mark; below 0 inside
{
    float bar = length(vec2(p.x, p.y - clamp(p.y, -0.12, 0.62))) - mix(0.11, 0.21, smoothstep(-0.12, 0.62, p.y));
    return min(bar, length(p + vec2(0.0, 0.62)) - 0.17);
}

float Shape(int kind, vec2 p, float seed) // p: position in the shape, −1 to 1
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
    if (kind == 14) return smoothstep(0.17, 0.13, Alert(p));                                            // alert
    if (kind == 11) return smoothstep(1.0, 0.25, r);                                                     // soft
    if (kind == 9) return smoothstep(1.0, 0.9, r) * (0.72 + 0.28 * r * r);                              // disc
    return 1.0;
}

void main()
{
    int kind = int(Kind.x + 0.5);
    vec4 color = Color;
    if (kind == 10) color.a *= texture(_MainTex, Uv).r;    // letters
    else if (kind == 0) color *= texture(_MainTex, Uv);
    else color.a *= clamp(Shape(kind, Uv * 2.0 - 1.0, Kind.z / 255.0), 0.0, 1.0);
    if (kind == 1) color.rgb = mix(color.rgb, vec3(1.0), smoothstep(0.6, 0.0, length(Uv * 2.0 - 1.0)) * 0.7);
    vec2 p = Uv * 2.0 - 1.0;
    if (kind == 5) color.rgb = mix(color.rgb, vec3(1.0, 0.96, 0.75), smoothstep(0.75, 0.1, length(p + vec2(0.1, 0.25))) * 0.75 * Color.a);
    if (kind == 2) color.rgb *= 0.88 + 0.2 * smoothstep(-0.5, 0.7, p.y - p.x * 0.5);
    if (kind == 14) color.rgb = mix(color.rgb, vec3(1.0), smoothstep(0.0, 0.04, Alert(p)));     // a white outline
    if (kind == 8) color.rgb *= 0.85 + 0.3 * step(0.0, p.x + p.y * 0.3);
    if (Kind.y == 0.0) color.a *= 1.0 - Mist(Position); // additive sprites ignore mist
    if (color.a < 0.004) discard;
    color.rgb *= _EffectBrightness > 0.0 ? _EffectBrightness : 1.0;
    Fragment = vec4(color.rgb * color.a, color.a * (1.0 - Kind.y / 255.0));
}
