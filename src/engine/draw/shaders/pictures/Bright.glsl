void main()
{
    vec3 colour = texture(_MainTex, Uv).rgb;
    float brightest = max(colour.r, max(colour.g, colour.b));
    Fragment = vec4(colour * smoothstep(0.72, 1.0, brightest), 1.0);
}
