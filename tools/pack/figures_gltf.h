#pragma once
#include "pack/figures.h"

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wall"
#define TINYGLTF_NO_INCLUDE_JSON
#include <tiny_gltf.h>
#pragma GCC diagnostic pop

// Converts between the game's axes and those of glTF files, whose x axis points in the opposite direction.
namespace pack::figures {

inline Vec3 MirrorX(Vec3 v) { return {-v.X, v.Y, v.Z}; }
inline Quat MirrorX(const Quat& q) { return {q.X, -q.Y, -q.Z, q.W}; }
inline Matrix MirrorX(const Matrix& m)
{
    return {{m.X.X, -m.X.Y, -m.X.Z}, MirrorX(m.Y), MirrorX(m.Z), MirrorX(m.Position)};
}

}
