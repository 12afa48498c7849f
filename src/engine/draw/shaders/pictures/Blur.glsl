uniform vec4 offsets;

void main()
{
    vec3 sum = texture(_MainTex, Uv).rgb * 0.28;
    sum += (texture(_MainTex, Uv + offsets.xy * 1.2).rgb + texture(_MainTex, Uv - offsets.xy * 1.2).rgb) * 0.24;
    sum += (texture(_MainTex, Uv + offsets.xy * 2.8).rgb + texture(_MainTex, Uv - offsets.xy * 2.8).rgb) * 0.12;
    Fragment = vec4(sum, 1.0);
}
