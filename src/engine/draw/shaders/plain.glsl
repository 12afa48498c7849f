// Silhouettes for the shadows, and outlines.
out vec4 Fragment;
#ifdef SILHOUETTE
in vec3 Place;
uniform float _IsFigure;
void main()
{
    if (Place.y < 0.2) discard;    // not the ground itself
    // Of all that lies one behind the other the most: everything, the scenery alone, and how high that is.
    Fragment = vec4(1.0, 1.0 - _IsFigure, clamp(Place.y / 12.0, 0.0, 1.0) * (1.0 - _IsFigure), 0.0);
}
#else
in vec3 Place;
uniform vec4 _OutlineCol;
void main() { Fragment = vec4(InFog(_OutlineCol.rgb, Place), 1.0); }
#endif
