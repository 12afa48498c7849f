// Flips a model view, so that its first row is the top one, and divides its colours by alpha. The model view is in the
// lower left corner of a larger texture.
void main()
{
    ivec2 pixel = ivec2(gl_FragCoord.xy);
    vec4 color = texelFetch(_MainTex, ivec2(pixel.x, int(Screen.y) - 1 - pixel.y), 0);
    Fragment = vec4(color.rgb / max(color.a, 0.004), color.a);
}
