// Vertex shader of sprites, letters, lines, trails and particles. Their vertices are already in world space.
layout(location = 0) in vec3 VertexPosition;
layout(location = 1) in vec2 VertexUv;
layout(location = 2) in vec4 VertexColor;
layout(location = 3) in vec4 VertexKind; // shape, how much it only adds light (0–255), seed, unused
out vec3 Position;
out vec2 Uv;
out vec4 Color;
flat out vec4 Kind;
void main()
{
    gl_Position = ToScreen * vec4(VertexPosition, 1.0);
    Position = VertexPosition;
    Uv = VertexUv;
    Color = VertexColor;
    Kind = VertexKind;
}
