// Draws shadow textures and outlines.
out vec4 Fragment;
#ifdef SHADOW_CASTER
in vec3 Position;
uniform float _IsFigure;
void main()
{
    if (Position.y < 0.2) discard; // leave out the ground itself
    // Blending keeps the maximum of each channel. Red: everything; green: scenery only; blue: height of the scenery.
    Fragment = vec4(1.0, 1.0 - _IsFigure, clamp(Position.y / 12.0, 0.0, 1.0) * (1.0 - _IsFigure), 0.0);
}
#else
in vec3 Position;
uniform vec4 _OutlineCol;
void main() { Fragment = vec4(ApplyFog(_OutlineCol.rgb, Position), 1.0); }
#endif
