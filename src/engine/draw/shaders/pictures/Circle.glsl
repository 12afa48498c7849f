uniform float _Radius;

void main()
{
    vec2 offset = (Uv - 0.5) * vec2(Screen.x * Screen.w, 1.0);
    float seen = smoothstep(_Radius, _Radius - 0.01, length(offset));
    Fragment = vec4(texture(_MainTex, Uv).rgb * seen, 1.0);
}
