uniform float _Amount;

void main()
{
    vec2 offset = (Uv - 0.5) * 0.02 * _Amount;
    Fragment = vec4(texture(_MainTex, Uv + offset).r, texture(_MainTex, Uv).g, texture(_MainTex, Uv - offset).b, 1.0);
}
