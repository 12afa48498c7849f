uniform sampler2D Bloom;
uniform sampler2D WideBloom;
uniform float HasBloom;

void main()
{
    vec3 color = texture(_MainTex, Uv).rgb;
    if (HasBloom > 0.0) color += (texture(Bloom, Uv).rgb * 0.35 + texture(WideBloom, Uv).rgb * 0.45) * (1.0 - color * 0.6);
    float lum = dot(color, vec3(0.3, 0.59, 0.11));
    vec3 bright = SunColor.rgb / max(dot(SunColor.rgb, vec3(0.3, 0.59, 0.11)), 0.01);
    vec3 dark = Ambient.rgb / max(dot(Ambient.rgb, vec3(0.3, 0.59, 0.11)), 0.01);
    color *= mix(mix(vec3(1.0), dark, 0.5 - 0.45 * NightON), mix(vec3(1.0), bright, 0.34 - 0.34 * NightON), smoothstep(0.08, 0.45, lum));
    color *= mix(vec3(0.88, 0.965, 1.16), vec3(1.05, 1.0, 0.94), smoothstep(0.1, 0.62, lum)); // cold shadows, warm light
    color = mix(vec3(lum), color, 1.18);
    color = clamp(color * 0.97 + Ambient.rgb * 0.04, 0.0, 1.0);
    color = mix(color, color * color * (3.0 - 2.0 * color), mix(0.7, 0.45, NightON));
    vec2 side = (Uv - vec2(0.5, 0.56)) * vec2(1.0, 0.85);
    color *= 1.0 - 0.5 * smoothstep(0.1, 0.5, dot(side, side)) * mix(1.0, 0.5, smoothstep(0.4, 0.75, Uv.y));
    float grain = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))));
    Fragment = vec4(color + (grain - 0.5) / 255.0, 1.0);
}
