// Flips the picture, so that its first row is the top one, and divides its colours by alpha.
void main()
{
    vec4 colour = texture(_MainTex, vec2(Uv.x, 1.0 - Uv.y));
    Fragment = vec4(colour.rgb / max(colour.a, 0.004), colour.a);
}
