// Density of the mist, 0–1. It lies on the ground and moves in patches.
float Mist(vec3 position)
{
    if (STYLEFOG_ON == 0.0 || Detail.y > 999.0) return 0.0; // model views set this distance to 1000: no mist there
    vec2 p = position.xz * 0.16 * _HeightFogTextureTrans.xy - Eye.w * _HeightFogTextureTrans.zw;
    float banks = 0.5 + 0.25 * (sin(p.x * 1.3 + 1.7 * sin(p.y * 0.9 + 0.4 * p.x)) + sin(p.y * 1.7 + 1.3 * sin(p.x * 0.7)));
    float low = 1.0 - smoothstep(0.0, max(_FogRange, 0.1), max(position.y, 0.0));
    return _HeightFogColor.a * low * mix(0.25, 1.0, smoothstep(0.2, 0.8, banks));
}
