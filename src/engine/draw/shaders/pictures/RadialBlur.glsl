uniform float _Level;

void main()
{
    vec3 sum = vec3(0.0);
    for (int i = 0; i < 10; ++i) sum += texture(_MainTex, mix(Uv, vec2(0.5), float(i) * 0.001 * _Level)).rgb;
    Fragment = vec4(sum * 0.1, 1.0);
}
