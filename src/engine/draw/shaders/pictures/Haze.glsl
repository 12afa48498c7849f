uniform sampler2D _NoiseTex;
uniform float _DistrotStrength;
uniform float _DistrotSpeed;

void main()
{
    vec2 wave = vec2(sin(Uv.y * 60.0 + Eye.w * 3.0 * _DistrotSpeed), cos(Uv.x * 47.0 + Eye.w * 2.3 * _DistrotSpeed));
    Fragment = texture(_MainTex, Uv + wave * 0.002 * _DistrotStrength);
}
