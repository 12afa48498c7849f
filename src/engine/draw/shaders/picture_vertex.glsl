// Draws one triangle that covers the whole picture.
out vec2 Uv;    // (0, 0) is the lower left corner
void main()
{
    Uv = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
    gl_Position = vec4(Uv * 2.0 - 1.0, 0.0, 1.0);
}
