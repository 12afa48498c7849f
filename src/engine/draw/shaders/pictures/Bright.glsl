void main()
{
    vec3 color = texture(_MainTex, Uv).rgb;
    float brightest = max(color.r, max(color.g, color.b));
    Fragment = vec4(color * smoothstep(0.72, 1.0, brightest), 1.0);
}
