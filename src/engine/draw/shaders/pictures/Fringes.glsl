uniform float _Amount;

void main()
{
    vec2 way = (Uv - 0.5) * 0.02 * _Amount;
    Fragment = vec4(texture(_MainTex, Uv + way).r, texture(_MainTex, Uv).g, texture(_MainTex, Uv - way).b, 1.0);
}
