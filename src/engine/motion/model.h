#pragma once
#include "engine/base/math.h"
#include "engine/base/ref.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// The content of a .model file: meshes, bones and animation clips, in the engine's coordinate system.
namespace engine {

class Archive;
class SceneObject;

struct MeshVertex {
    Vec3 Position, Normal;
    std::array<uint8_t, 4> Color{255, 255, 255, 255}; // RGB as shown on the screen; A: strength of the glow
    Vec2 Uv;                                          // X of generated scenery is 1 on ground without puddles
    // Without bones, Weights[1] is how far wind moves the vertex.
    std::array<uint8_t, 4> Bones{}, Weights{255, 0, 0, 0};
};

struct MeshData {
    std::string Name, Material;
    std::vector<MeshVertex> Vertices;
    std::vector<uint32_t> Triangles; // indices of vertices, three per triangle, clockwise seen from outside

    void Fields(Archive& a);
};

struct BoneData {
    std::string Name;
    int Parent = -1; // index of the parent bone, which is listed before this bone; −1: root
    Vec3 Position;   // the bone's position in the rest pose, relative to its parent bone
    Quat Rotation;
    Vec3 Scale{1, 1, 1};
    Matrix FromModel; // converts model space to bone space in the rest pose

    void Fields(Archive& a);
};

template <class T>
struct Keys {
    std::vector<float> Times; // times of the keys in seconds, ascending
    std::vector<T> Values;

    void Fields(Archive& a);
};

struct BoneTrack {
    int Bone = 0;
    Keys<Vec3> Position, Scale;
    Keys<Quat> Rotation;

    void Fields(Archive& a);
};

struct ClipEvent {
    float Time = 0;   // seconds since the start of the clip
    std::string Call; // name of the operation for Component::OnCall
    std::string Text;
    int Int = 0;
    float Float = 0;
    Ref<SceneObject> Object = {}; // only for events that Animator::AddAnimationEvent has added

    void Fields(Archive& a);
};

struct ClipData {
    std::string Name;
    float Seconds = 0;
    bool Loops = false;
    std::vector<BoneTrack> Tracks;
    std::vector<ClipEvent> Events; // the clip's events, sorted by time

    void Fields(Archive& a);
};

struct ModelData {
    std::vector<MeshData> Meshes;
    std::vector<BoneData> Bones;
    std::vector<ClipData> Clips;
    std::vector<std::string> HeldModels; // names, for the right and the left hand

    void Fields(Archive& a);
    int FindBone(std::string_view name) const; // index of the bone; −1: not found
    const ClipData* FindClip(std::string_view name) const;
    static std::shared_ptr<ModelData> Read(const std::string& name, std::string_view bytes); // name: Assets/…/X.model
};

std::string WriteModel(const ModelData& model);
ModelData ReadModel(std::string_view bytes); // throws if the bytes are not a complete model

// Position, rotation and scale of a bone, relative to its parent or to the model.
struct BonePose {
    Vec3 Position;
    Quat Rotation;
    Vec3 Scale{1, 1, 1};
};
using Pose = std::vector<BonePose>;
void RestPose(const ModelData& model, Pose& pose);
void SamplePose(const ClipData& clip, float seconds, Pose& pose); // bones without a track do not change
void MixPose(Pose& pose, const Pose& with, float share);
// supports only bones with uniform scales
void ToModelSpace(const ModelData& model, const Pose& pose, Pose& modelPose);
Matrix SkinMatrix(const BoneData& bone, const BonePose& inModel); // moves vertices from the rest pose to this pose

}
