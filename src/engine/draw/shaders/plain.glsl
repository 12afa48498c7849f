// Silhouettes for the shadows, and outlines.
out vec4 Fragment;
#ifdef SILHOUETTE
in vec3 Place;
uniform float _IsFigure;
void main()
{
    if (Place.y < 0.2) discard;    // not the ground itself
    Fragment = vec4(1.0, 1.0 - _IsFigure, 0.0, 0.0);    // added up: all of them, and the scenery alone
}
#else
in vec3 Place;
uniform vec4 _OutlineCol;
void main() { Fragment = vec4(InFog(_OutlineCol.rgb, Place), 1.0); }
#endif
