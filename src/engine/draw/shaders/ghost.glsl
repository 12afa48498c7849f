// Draws a figure as a glowing shape: ghosts, and fighters behind a house.
in vec3 Position;
in vec3 Normal;
in vec4 Color;
out vec4 Fragment;
uniform vec4 _Ramp; // colour; its alpha is the strength
uniform float _ShadowAlpha;
void main()
{
    if (Position.y < 0.25) discard; // parts near the ground stay hidden
    float edge = 1.0 - abs(dot(normalize(Normal), normalize(Eye.xyz - Position)));
    vec3 color = mix(mix(Color.rgb, _Ramp.rgb, _Ramp.a), vec3(1.0), edge * edge * 0.6);
    Fragment = vec4(color, 1.0) * min(_ShadowAlpha * (0.45 + 0.75 * edge), 1.0);
}
