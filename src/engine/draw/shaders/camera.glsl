// Start of every shader: the values of the current camera.
layout(std140, row_major) uniform Camera {
    mat4 ToScreen;
    mat4 ToShadowMap;
    vec4 Eye; // camera position; w: game time in seconds
    vec4 SunDirection; // direction towards the sun; w: darkness of shadows, 0–1
    vec4 SunColor;
    vec4 Ambient;
    vec4 FogColor; // w: metres from the start of the fog to full fog
    vec4 Screen; // x, y: size in pixels; z, w: size of one pixel
    vec4 Detail; // x: 1 with rim light and wet ground; y: distance where fog starts, in metres
    vec4 Sky; // colour overhead
};
