// Clouds along the edges of the picture, as if the player looked down between them.
out vec4 Fragment;
uniform vec4 _Color;
uniform vec4 _MainColor;
uniform float _isScroll;
uniform float _CurrOffsetVal;    // seconds

// Draws round clouds on a grid; they grow towards the edge of the picture. Returns x: 1 inside a cloud; y: its
// brightness there.
vec2 CloudLayer(float cells, float begin, vec2 drift)
{
    float unit = Screen.y / cells;
    vec2 moved = drift * _CurrOffsetVal * _isScroll + Eye.xz * 0.4, p = gl_FragCoord.xy / unit + moved;
    vec2 found = vec2(0.0);
    for (int i = 0; i < 9; ++i) {
        vec2 cell = floor(p) + vec2(i % 3, i / 3) - 1.0;
        vec4 chance = fract(sin(dot(cell, vec2(12.7, 78.2)) + vec4(0.0, 1.3, 2.9, 4.1)) * 437.5);
        vec2 middle = cell + 0.25 + 0.5 * chance.xy, side = abs((middle - moved) * unit * Screen.zw * 2.0 - 1.0);
        float edge = max(side.x, side.y) + 0.1 * side.x * side.y;
        float radius = (0.75 + 0.25 * chance.z) * smoothstep(begin, begin + 0.09, edge);
        vec2 offset = p - middle;
        float within = smoothstep(0.0, 0.3, radius - length(offset));
        found = mix(found, vec2(1.0, 0.5 + 0.5 * dot(offset, vec2(-0.5, 0.85)) / max(radius, 0.01)), within);
    }
    return found;
}

void main()
{
    vec2 side = abs(gl_FragCoord.xy * Screen.zw * 2.0 - 1.0);
    if (max(side.x, side.y) < 0.7) discard; // no cloud reaches the middle
    vec2 far = CloudLayer(16.0, 1.07, vec2(0.03, 0.05)), near = CloudLayer(13.0, 1.16, vec2(0.05, 0.08));
    vec3 shade = FogColor.rgb * 0.85, light = FogColor.rgb * 1.35 + Ambient.rgb * 0.12;
    vec3 color = mix(mix(shade, light, far.y) * 0.86, mix(shade, light, near.y), near.x);
    Fragment = vec4(_Color.rgb * _MainColor.rgb * color, _Color.a * max(0.9 * far.x, near.x));
}
