// Before everything: what one camera sees by.
layout(std140, row_major) uniform Camera {
    mat4 ToScreen;
    mat4 ToSilhouette;
    vec4 Eye;           // its place; w: seconds
    vec4 SunWay;        // where the light comes from; w: how dark shadows are
    vec4 SunColour;
    vec4 Ambient;
    vec4 FogColour;     // w: metres until it is thick
    vec4 Screen;        // its pixels; z and w: the size of one
    vec4 Detail;        // x: rim light and wetness; y: fog begins at this distance
    vec4 Sky;           // its colour overhead
};
