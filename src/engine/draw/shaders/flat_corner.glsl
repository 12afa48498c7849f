// Vertex shader of sprites, letters, lines, trails and particles. Their corners are already in world space.
layout(location = 0) in vec3 CornerPlace;
layout(location = 1) in vec2 CornerUv;
layout(location = 2) in vec4 CornerColour;
layout(location = 3) in vec4 CornerKind; // shape, how much it only adds light (0–255), seed, unused
out vec3 Place;
out vec2 Uv;
out vec4 Colour;
flat out vec4 Kind;
void main()
{
    gl_Position = ToScreen * vec4(CornerPlace, 1.0);
    Place = CornerPlace;
    Uv = CornerUv;
    Colour = CornerColour;
    Kind = CornerKind;
}
