#include "engine/motion/model.h"

#include "engine/base/fields.h"
#include "engine/base/text.h"

#include <algorithm>
#include <cstring>

namespace engine {

namespace {

constexpr std::string_view FileSignature = "model 2\n";

// Reads or writes a list as one block of bytes, because models have thousands of vertices and keys.
template <class T>
void AsBytes(Archive& a, const char* name, std::vector<T>& list)
{
    static_assert(std::is_trivially_copyable_v<T>);
    std::string bytes;
    if (!a.IsReading() && !list.empty())
        bytes.assign(reinterpret_cast<const char*>(list.data()), list.size() * sizeof(T));
    a(name, bytes);
    if (!a.IsReading()) return;
    if (bytes.size() % sizeof(T)) Fail("{0} end within a value", name);
    list.resize(bytes.size() / sizeof(T));
    if (!list.empty()) std::memcpy(static_cast<void*>(list.data()), bytes.data(), bytes.size());
}

void Check(const ModelData& model)
{
    const auto bones = int(model.Bones.size());
    for (int i = 0; i < bones; ++i) {
        const BoneData& bone = model.Bones[size_t(i)];
        if (bone.Parent < -1 || bone.Parent >= i) Fail("bone {0} is listed before its parent", bone.Name);
    }
    for (const MeshData& mesh : model.Meshes) {
        for (const uint32_t corner : mesh.Triangles) {
            if (corner >= mesh.Vertices.size()) Fail("mesh {0} has no corner {1}", mesh.Name, corner);
        }
        for (const MeshVertex& vertex : mesh.Vertices) {
            for (size_t i = 0; i < 4; ++i) {
                if (vertex.Weights[i] > 0 && bones > 0 && vertex.Bones[i] >= bones)
                    Fail("mesh {0} uses the missing bone {1}", mesh.Name, int(vertex.Bones[i]));
            }
        }
    }
    for (const ClipData& clip : model.Clips) {
        for (const BoneTrack& track : clip.Tracks) {
            if (track.Bone < 0 || track.Bone >= bones)
                Fail("clip {0} moves the missing bone {1}", clip.Name, track.Bone);
        }
    }
}

template <class T, class Mix>
void Sample(const Keys<T>& keys, float seconds, T& value, Mix mix)
{
    if (keys.Times.empty()) return;
    const auto after = std::upper_bound(keys.Times.begin(), keys.Times.end(), seconds);
    const size_t i = size_t(after - keys.Times.begin());
    if (i == 0 || i == keys.Times.size()) {
        value = keys.Values[i == 0 ? 0 : i - 1];
        return;
    }
    const float before = keys.Times[i - 1];
    value = mix(keys.Values[i - 1], keys.Values[i], (seconds - before) / (keys.Times[i] - before));
}

Quat MixRotations(const Quat& a, const Quat& b, float t) // fast, and precise enough for similar rotations
{
    const float side = a.X * b.X + a.Y * b.Y + a.Z * b.Z + a.W * b.W < 0 ? -t : t;
    const float rest = 1 - t;
    return Normalize(
        Quat{a.X * rest + b.X * side, a.Y * rest + b.Y * side, a.Z * rest + b.Z * side, a.W * rest + b.W * side});
}

}

void MeshData::Fields(Archive& a)
{
    a("name", Name)("material", Material);
    AsBytes(a, "corners", Vertices);
    AsBytes(a, "triangles", Triangles);
}

void BoneData::Fields(Archive& a)
{
    a("name", Name)("parent", Parent)("place", Position)("turn", Rotation)("scale", Scale);
    for (Vec3* part : {&FromModel.X, &FromModel.Y, &FromModel.Z, &FromModel.Position}) a("fromModel", *part);
}

template <class T>
void Keys<T>::Fields(Archive& a)
{
    AsBytes(a, "times", Times);
    AsBytes(a, "values", Values);
    if (Times.size() != Values.size()) Fail("a track has {0} times for {1} values", Times.size(), Values.size());
}

void BoneTrack::Fields(Archive& a) { a("bone", Bone)("place", Position)("scale", Scale)("turn", Rotation); }
void ClipEvent::Fields(Archive& a) { a("time", Time)("call", Call)("text", Text)("int", Int)("float", Float); }
void ClipData::Fields(Archive& a)
{
    a("name", Name)("seconds", Seconds)("loops", Loops)("tracks", Tracks)("marks", Events);
}
void ModelData::Fields(Archive& a) { a("bones", Bones)("meshes", Meshes)("clips", Clips)("holds", HeldModels); }

std::string WriteModel(const ModelData& model) { return std::string(FileSignature) + WriteBinary(model); }

ModelData ReadModel(std::string_view bytes)
{
    if (!bytes.starts_with(FileSignature)) Fail("this is not a model file");
    ModelData model;
    ReadBinary(bytes.substr(FileSignature.size()), model);
    Check(model);
    return model;
}

std::shared_ptr<ModelData> ModelData::Read(const std::string&, std::string_view bytes)
{
    return std::make_shared<ModelData>(ReadModel(bytes));
}

int ModelData::FindBone(std::string_view name) const
{
    const auto found =
        std::find_if(Bones.begin(), Bones.end(), [&](const BoneData& bone) { return bone.Name == name; });
    return found == Bones.end() ? -1 : int(found - Bones.begin());
}

const ClipData* ModelData::FindClip(std::string_view name) const
{
    const auto found =
        std::find_if(Clips.begin(), Clips.end(), [&](const ClipData& clip) { return clip.Name == name; });
    return found == Clips.end() ? nullptr : &*found;
}

void RestPose(const ModelData& model, Pose& pose)
{
    pose.resize(model.Bones.size());
    for (size_t i = 0; i < pose.size(); ++i)
        pose[i] = {model.Bones[i].Position, model.Bones[i].Rotation, model.Bones[i].Scale};
}

void SamplePose(const ClipData& clip, float seconds, Pose& pose)
{
    const auto straight = [](Vec3 a, Vec3 b, float t) { return a + (b - a) * t; };
    for (const BoneTrack& track : clip.Tracks) {
        BonePose& bone = pose[size_t(track.Bone)];
        Sample(track.Position, seconds, bone.Position, straight);
        Sample(track.Scale, seconds, bone.Scale, straight);
        Sample(track.Rotation, seconds, bone.Rotation, MixRotations);
    }
}

void MixPose(Pose& pose, const Pose& with, float share)
{
    for (size_t i = 0; i < pose.size(); ++i) {
        pose[i].Position = Lerp(pose[i].Position, with[i].Position, share);
        pose[i].Rotation = MixRotations(pose[i].Rotation, with[i].Rotation, share);
        pose[i].Scale = Lerp(pose[i].Scale, with[i].Scale, share);
    }
}

void ToModelSpace(const ModelData& model, const Pose& pose, Pose& modelPose)
{
    modelPose.resize(pose.size());
    for (size_t i = 0; i < pose.size(); ++i) {
        const int parent = model.Bones[i].Parent;
        if (parent < 0) {
            modelPose[i] = pose[i];
            continue;
        }
        const BonePose& above = modelPose[size_t(parent)];
        modelPose[i] = {above.Position + above.Rotation * (above.Scale * pose[i].Position),
                        above.Rotation * pose[i].Rotation, above.Scale * pose[i].Scale};
    }
}

Matrix SkinMatrix(const BoneData& bone, const BonePose& inModel)
{
    return Matrix::Of(inModel.Position, inModel.Rotation, inModel.Scale) * bone.FromModel;
}

}
