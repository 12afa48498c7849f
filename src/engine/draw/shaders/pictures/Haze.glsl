uniform sampler2D _NoiseTex;
uniform float _DistrotStrength;
uniform float _DistrotSpeed;

void main()
{
    // Hot air shimmers over distant ground only. Longer waves would make cars and houses look soft.
    vec2 wave = vec2(sin(Uv.y * 170.0 + Eye.w * 5.0 * _DistrotSpeed), cos(Uv.x * 110.0 + Eye.w * 4.0 * _DistrotSpeed));
    Fragment = texture(_MainTex, Uv + wave * 0.0012 * _DistrotStrength * smoothstep(0.55, 1.0, Uv.y));
}
