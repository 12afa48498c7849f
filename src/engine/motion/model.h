#pragma once
#include "engine/base/math.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// A figure or piece as it lies in its asset: meshes, bones and clips, in the engine's own space.
namespace engine {

class Archive;

struct MeshCorner {
    Vec3 Place, Normal;
    std::array<uint8_t, 4> Colour{255, 255, 255, 255}; // RGBA as seen on a screen; alpha is how much it glows
    Vec2 Uv;
    std::array<uint8_t, 4> Bones{}, Weights{255, 0, 0, 0}; // without bones: the second is how far wind bends it
};

struct MeshData {
    std::string Name, Material;
    std::vector<MeshCorner> Corners;
    std::vector<uint32_t> Triangles; // three corners each, clockwise seen from outside

    void Fields(Archive& a);
};

struct BoneData {
    std::string Name;
    int Parent = -1; // always before its children
    Vec3 Place;      // at rest, in the parent's space
    Quat Turn;
    Vec3 Scale{1, 1, 1};
    Matrix FromModel; // model space to bone space at rest

    void Fields(Archive& a);
};

template <class T>
struct Keys {
    std::vector<float> Times; // seconds, rising
    std::vector<T> Values;

    void Fields(Archive& a);
};

struct BoneTrack {
    int Bone = 0;
    Keys<Vec3> Place, Scale;
    Keys<Quat> Turn;

    void Fields(Archive& a);
};

struct ClipMark {
    float Time = 0;   // seconds
    std::string Call; // the operation that is called by name
    std::string Text;
    int Int = 0;
    float Float = 0;

    void Fields(Archive& a);
};

struct ClipData {
    std::string Name;
    float Seconds = 0;
    bool Loops = false;
    std::vector<BoneTrack> Tracks;
    std::vector<ClipMark> Marks; // by time

    void Fields(Archive& a);
};

struct ModelData {
    std::vector<MeshData> Meshes;
    std::vector<BoneData> Bones;
    std::vector<ClipData> Clips;
    std::vector<std::string> Holds; // models of things: in the right hand, in the left

    void Fields(Archive& a);
    int FindBone(std::string_view name) const; // −1: there is none
    const ClipData* FindClip(std::string_view name) const;
    static std::shared_ptr<ModelData> Read(const std::string& name, std::string_view bytes); // Assets/…/X.model
};

std::string WriteModel(const ModelData& model);
ModelData ReadModel(std::string_view bytes); // an error when they are no whole model

// Places of bones in their parent's space, and what comes of them.
struct BonePose {
    Vec3 Place;
    Quat Turn;
    Vec3 Scale{1, 1, 1};
};
using Pose = std::vector<BonePose>;
void RestPose(const ModelData& model, Pose& pose);
void SamplePose(const ClipData& clip, float seconds, Pose& pose); // bones without a track stay as they are
void MixPose(Pose& pose, const Pose& with, float share);
void ToModelSpace(const ModelData& model, const Pose& pose, Pose& whole); // uniform scales only
Matrix SkinMatrix(const BoneData& bone, const BonePose& inModel);         // moves the corners that hang on the bone

}
