#pragma once
#include "engine/base/math.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

// A figure or piece as it lies in its asset: meshes, bones and clips, in the engine's own space.
namespace engine {

struct MeshCorner {
    Vec3 Place, Normal;
    std::array<uint8_t, 4> Colour{255, 255, 255, 255};    // RGBA as seen on a screen; alpha is how much it glows
    Vec2 Uv;
    std::array<uint8_t, 4> Bones{}, Weights{255, 0, 0, 0};
};

struct MeshData {
    std::string Name, Material;
    std::vector<MeshCorner> Corners;
    std::vector<uint32_t> Triangles;    // three corners each, clockwise seen from outside
};

struct BoneData {
    std::string Name;
    int Parent = -1;    // always before its children
    Vec3 Place;         // at rest, in the parent's space
    Quat Turn;
    Vec3 Scale{1, 1, 1};
    Matrix FromModel;   // model space to bone space at rest
};

template <class T> struct Keys {
    std::vector<float> Times;    // seconds, rising
    std::vector<T> Values;
};

struct BoneTrack {
    int Bone = 0;
    Keys<Vec3> Place, Scale;
    Keys<Quat> Turn;
};

struct ClipMark {
    float Time = 0;       // seconds
    std::string Call;     // the operation that is called by name
    std::string Text;
    int Int = 0;
    float Float = 0;
};

struct ClipData {
    std::string Name;
    float Seconds = 0;
    bool Loops = false;
    std::vector<BoneTrack> Tracks;
    std::vector<ClipMark> Marks;    // by time
};

struct ModelData {
    std::vector<MeshData> Meshes;
    std::vector<BoneData> Bones;
    std::vector<ClipData> Clips;
};

}
