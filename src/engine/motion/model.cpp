#include "engine/motion/model.h"

#include "engine/base/text.h"

#include <algorithm>
#include <cstring>

namespace engine {

namespace {

constexpr std::string_view Mark = "model 1\n";

struct Writer {
    std::string Out;

    void Count(size_t count) { Raw(uint32_t(count)); }
    template <class T>
    void Raw(const T& value)
    {
        static_assert(std::is_trivially_copyable_v<T>);
        Out.append(reinterpret_cast<const char*>(&value), sizeof value);
    }
    template <class T>
    void List(const std::vector<T>& list)
    {
        Count(list.size());
        if (!list.empty()) Out.append(reinterpret_cast<const char*>(list.data()), list.size() * sizeof(T));
    }
    void Text(const std::string& text)
    {
        Count(text.size());
        Out += text;
    }
    template <class T>
    void Track(const Keys<T>& keys)
    {
        List(keys.Times);
        List(keys.Values);
    }
};

struct Reader {
    std::string_view Left;

    void Take(void* to, size_t size)
    {
        if (size > Left.size()) Fail("the file ends too early");
        if (size > 0) std::memcpy(to, Left.data(), size);
        Left.remove_prefix(size);
    }
    template <class T>
    T Raw()
    {
        T value;
        Take(&value, sizeof value);
        return value;
    }
    size_t Count(size_t sizeOfOne)
    {
        const auto count = Raw<uint32_t>();
        if (count > Left.size() / sizeOfOne) Fail("a count of {0} is larger than what is left of the file", count);
        return count;
    }
    template <class T>
    void List(std::vector<T>& list)
    {
        list.resize(Count(sizeof(T)));
        Take(list.data(), list.size() * sizeof(T));
    }
    void Text(std::string& text)
    {
        text.resize(Count(1));
        Take(text.data(), text.size());
    }
    template <class T>
    void Track(Keys<T>& keys)
    {
        List(keys.Times);
        List(keys.Values);
        if (keys.Times.size() != keys.Values.size())
            Fail("a track has {0} times for {1} values", keys.Times.size(), keys.Values.size());
    }
};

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

Quat MixTurns(const Quat& a, const Quat& b, float t) // close enough for neighbouring keys, and quick
{
    const float side = a.X * b.X + a.Y * b.Y + a.Z * b.Z + a.W * b.W < 0 ? -t : t;
    const float rest = 1 - t;
    return Normalize(
        Quat{a.X * rest + b.X * side, a.Y * rest + b.Y * side, a.Z * rest + b.Z * side, a.W * rest + b.W * side});
}

}

std::string WriteModel(const ModelData& model)
{
    Writer w;
    w.Out = Mark;
    w.Count(model.Bones.size());
    for (const BoneData& bone : model.Bones) {
        w.Text(bone.Name);
        w.Raw(bone.Parent);
        w.Raw(bone.Place);
        w.Raw(bone.Turn);
        w.Raw(bone.Scale);
        w.Raw(bone.FromModel);
    }
    w.Count(model.Meshes.size());
    for (const MeshData& mesh : model.Meshes) {
        w.Text(mesh.Name);
        w.Text(mesh.Material);
        w.List(mesh.Corners);
        w.List(mesh.Triangles);
    }
    w.Count(model.Clips.size());
    for (const ClipData& clip : model.Clips) {
        w.Text(clip.Name);
        w.Raw(clip.Seconds);
        w.Raw(uint8_t(clip.Loops));
        w.Count(clip.Tracks.size());
        for (const BoneTrack& track : clip.Tracks) {
            w.Raw(track.Bone);
            w.Track(track.Place);
            w.Track(track.Scale);
            w.Track(track.Turn);
        }
        w.Count(clip.Marks.size());
        for (const ClipMark& mark : clip.Marks) {
            w.Raw(mark.Time);
            w.Text(mark.Call);
            w.Text(mark.Text);
            w.Raw(mark.Int);
            w.Raw(mark.Float);
        }
    }
    return w.Out;
}

ModelData ReadModel(std::string_view bytes)
{
    if (!bytes.starts_with(Mark)) Fail("this is no model");
    Reader r{bytes.substr(Mark.size())};
    ModelData model;
    model.Bones.resize(r.Count(sizeof(Matrix)));
    for (int i = 0; BoneData & bone : model.Bones) {
        r.Text(bone.Name);
        bone.Parent = r.Raw<int>();
        if (bone.Parent < -1 || bone.Parent >= i++) Fail("bone {0} stands before its parent", bone.Name);
        bone.Place = r.Raw<Vec3>();
        bone.Turn = r.Raw<Quat>();
        bone.Scale = r.Raw<Vec3>();
        bone.FromModel = r.Raw<Matrix>();
    }
    model.Meshes.resize(r.Count(4));
    for (MeshData& mesh : model.Meshes) {
        r.Text(mesh.Name);
        r.Text(mesh.Material);
        r.List(mesh.Corners);
        r.List(mesh.Triangles);
        for (const uint32_t corner : mesh.Triangles) {
            if (corner >= mesh.Corners.size()) Fail("mesh {0} has no corner {1}", mesh.Name, corner);
        }
        for (const MeshCorner& corner : mesh.Corners) {
            for (size_t i = 0; i < 4; ++i) {
                if (corner.Weights[i] > 0 && !model.Bones.empty() && corner.Bones[i] >= model.Bones.size())
                    Fail("mesh {0} hangs on bone {1}, which is not there", mesh.Name, int(corner.Bones[i]));
            }
        }
    }
    model.Clips.resize(r.Count(4));
    for (ClipData& clip : model.Clips) {
        r.Text(clip.Name);
        clip.Seconds = r.Raw<float>();
        clip.Loops = r.Raw<uint8_t>() != 0;
        clip.Tracks.resize(r.Count(4));
        for (BoneTrack& track : clip.Tracks) {
            track.Bone = r.Raw<int>();
            if (track.Bone < 0 || size_t(track.Bone) >= model.Bones.size())
                Fail("clip {0} moves bone {1}, which is not there", clip.Name, track.Bone);
            r.Track(track.Place);
            r.Track(track.Scale);
            r.Track(track.Turn);
        }
        clip.Marks.resize(r.Count(4));
        for (ClipMark& mark : clip.Marks) {
            mark.Time = r.Raw<float>();
            r.Text(mark.Call);
            r.Text(mark.Text);
            mark.Int = r.Raw<int>();
            mark.Float = r.Raw<float>();
        }
    }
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
        pose[i] = {model.Bones[i].Place, model.Bones[i].Turn, model.Bones[i].Scale};
}

void SamplePose(const ClipData& clip, float seconds, Pose& pose)
{
    const auto straight = [](Vec3 a, Vec3 b, float t) { return a + (b - a) * t; };
    for (const BoneTrack& track : clip.Tracks) {
        BonePose& bone = pose[size_t(track.Bone)];
        Sample(track.Place, seconds, bone.Place, straight);
        Sample(track.Scale, seconds, bone.Scale, straight);
        Sample(track.Turn, seconds, bone.Turn, MixTurns);
    }
}

void MixPose(Pose& pose, const Pose& with, float share)
{
    for (size_t i = 0; i < pose.size(); ++i) {
        pose[i].Place = Lerp(pose[i].Place, with[i].Place, share);
        pose[i].Turn = MixTurns(pose[i].Turn, with[i].Turn, share);
        pose[i].Scale = Lerp(pose[i].Scale, with[i].Scale, share);
    }
}

void ToModelSpace(const ModelData& model, const Pose& pose, Pose& whole)
{
    whole.resize(pose.size());
    for (size_t i = 0; i < pose.size(); ++i) {
        const int parent = model.Bones[i].Parent;
        if (parent < 0) {
            whole[i] = pose[i];
            continue;
        }
        const BonePose& above = whole[size_t(parent)];
        whole[i] = {above.Place + above.Turn * (above.Scale * pose[i].Place), above.Turn * pose[i].Turn,
                    above.Scale * pose[i].Scale};
    }
}

Matrix SkinMatrix(const BoneData& bone, const BonePose& inModel)
{
    return Matrix::Of(inModel.Place, inModel.Turn, inModel.Scale) * bone.FromModel;
}

}
