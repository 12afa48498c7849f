layout(location = 0) in vec2 a_Position;
layout(location = 1) in vec2 a_ShapePosition;
layout(location = 2) in vec4 a_Color;
layout(location = 3) in vec4 a_Shape;
layout(location = 4) in vec4 a_Kind;
layout(location = 5) in vec4 a_Wiped;
uniform vec2 u_Window;
out vec2 v_ShapePosition;
out vec4 v_Color;
flat out vec4 v_Shape;
flat out vec4 v_Kind;
out vec4 v_Wiped;
void main()
{
    v_ShapePosition = a_ShapePosition;
    v_Color = a_Color;
    v_Shape = a_Shape;
    v_Kind = a_Kind;
    v_Wiped = a_Wiped;
    gl_Position = vec4(a_Position.x / u_Window.x * 2.0 - 1.0, 1.0 - a_Position.y / u_Window.y * 2.0, 0.0, 1.0);
}
