// Draws the boxes, pictures and letters of the interface.
precision highp float;
in vec2 v_ShapePosition;
in vec4 v_Color;
flat in vec4 v_Shape;
flat in vec4 v_Kind;
in vec4 v_Wiped;
uniform sampler2D u_Letters;
uniform sampler2D u_Page;
uniform float u_Seconds;
out vec4 o_Color;

float Noise(vec2 p)
{
    vec2 cell = floor(p), part = fract(p);
    part = part * part * (3.0 - 2.0 * part);
    vec4 corners = fract(sin(vec4(dot(cell, vec2(127.1, 311.7)), dot(cell + vec2(1, 0), vec2(127.1, 311.7)),
        dot(cell + vec2(0, 1), vec2(127.1, 311.7)), dot(cell + vec2(1, 1), vec2(127.1, 311.7)))) * 43758.5453);
    return mix(mix(corners.x, corners.y, part.x), mix(corners.z, corners.w, part.x), part.y);
}

void main()
{
    vec4 color; // premultiplied with alpha
    if (v_Kind.x < 2.5) {
        vec2 beyond = abs(v_ShapePosition) - v_Shape.xy + v_Shape.z;
        float off = length(max(beyond, 0.0)) + min(max(beyond.x, beyond.y), 0.0) - v_Shape.z;
        float cover = clamp(0.5 - off, 0.0, 1.0);
        if (v_Kind.x > 1.5) {
            cover = 1.0 - smoothstep(-v_Shape.w, v_Shape.w, off);
            cover *= cover;
        } else if (v_Kind.x > 0.5) {
            cover *= clamp(0.5 + off + v_Shape.w, 0.0, 1.0);
        }
        color = vec4(v_Color.rgb, 1.0) * (v_Color.a * cover);
    } else if (v_Kind.x < 3.5) {
        color = texture(u_Page, v_ShapePosition, -0.7);
        if (v_Shape.w > 0.5) color.rgb *= color.a;
        color *= vec4(v_Color.rgb * v_Color.a, v_Color.a);
        if (v_Shape.z > 0.5) { // rounded corners
            vec2 beyond = abs(v_Wiped.xy * 2.0 - 1.0) * v_Shape.xy - v_Shape.xy + v_Shape.z;
            color *= clamp(0.5 - length(max(beyond, 0.0)) + v_Shape.z, 0.0, 1.0);
        }
    } else if (v_Kind.x < 4.5) {
        color = vec4(v_Color.rgb, 1.0) * (v_Color.a * texture(u_Letters, v_ShapePosition).r);
    } else {
        float off = (length(v_ShapePosition / v_Shape.xy) - 1.0) * min(v_Shape.x, v_Shape.y);
        color = vec4(v_Color.rgb, 1.0) * (v_Color.a * clamp(0.5 + off, 0.0, 1.0));
    }
    if (v_Kind.w > 0.5) { // a light moves across every three seconds
        float lightPosition = fract(u_Seconds / 3.0) * 3.0 - 0.3;
        float light = smoothstep(0.16, 0.0, abs(v_Wiped.x + v_Wiped.y * 0.25 - lightPosition));
        color.rgb += light * 0.32 * color.a;
    }
    if (v_Kind.z > 0.5) {
        float amount = v_Wiped.z;
        if (v_Kind.z < 1.5) {
            float remaining = Noise(v_Wiped.xy * 9.0) * 0.75 + Noise(v_Wiped.xy * 31.0) * 0.25 - amount * 1.1 + 0.05;
            color.rgb = mix(vec3(1.0, 0.55, 0.12) * color.a, color.rgb, smoothstep(0.02, 0.09, remaining));
            color *= smoothstep(0.0, 0.02, remaining);
        } else if (v_Kind.z > 2.5) {
            float angle = fract(atan(v_Wiped.x - 0.5, 0.5 - v_Wiped.y) / 6.2831853 + 1.0);
            color *= smoothstep(amount - 0.004, amount + 0.004, angle);
        } else {
            vec2 cellOffset = fract(v_Wiped.xy * vec2(18.0)) - 0.5;
            float hole = clamp(amount * 1.9 - v_Wiped.y * 0.9, 0.0, 1.0) * 0.75;
            color *= smoothstep(hole - 0.04, hole + 0.04, length(cellOffset) + (hole <= 0.0 ? 1.0 : 0.0));
        }
    }
    if (v_Kind.y > 0.5) color.rgb = mix(color.rgb, vec3(dot(color.rgb, vec3(0.3, 0.59, 0.11))), 0.9) * 0.9;
    o_Color = color;
}
