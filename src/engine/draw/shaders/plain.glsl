// Draws shadow textures and outlines.
out vec4 Fragment;
#ifdef SILHOUETTE
in vec3 Place;
uniform float _IsFigure;
void main()
{
    if (Place.y < 0.2) discard; // leave out the ground itself
    // Blending keeps the maximum of each channel. Red: everything; green: scenery only; blue: height of the scenery.
    Fragment = vec4(1.0, 1.0 - _IsFigure, clamp(Place.y / 12.0, 0.0, 1.0) * (1.0 - _IsFigure), 0.0);
}
#else
in vec3 Place;
uniform vec4 _OutlineCol;
void main() { Fragment = vec4(InFog(_OutlineCol.rgb, Place), 1.0); }
#endif
