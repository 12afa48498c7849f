/*
 * Turns a model's bones, meshes and clips into the bytes of a binary glTF file. WriteGltf drives a
 * Writer, whose File collects everything: each array of numbers goes through AddAccessor to the
 * end of one shared buffer, and the index that comes back is what the meshes, the skin and the
 * animations refer to. Bones become the first nodes, in their own order, so a bone's index is also
 * its node's index; the skin and the clips rely on that. Geometry, bones and keys are mirrored on
 * the way.
 */
#include "engine/base/text.h"
#include "pack/figures_gltf.h"

#include <algorithm>
#include <sstream>

namespace pack::figures {

using engine::Fail;
using engine::MeshData;
using engine::MeshVertex;

namespace {

// Converts an sRGB colour value to the linear value that glTF files contain.
float ToLinear(float seen) { return seen <= 0.04045f ? seen / 12.92f : std::pow((seen + 0.055f) / 1.055f, 2.4f); }

struct Writer {
    tinygltf::Model File;

    // Appends the values as raw bytes, gives them a buffer view of their own and returns the index
    // of the new accessor. The count is in elements, not in numbers: ten positions are 30 floats
    // with a count of 10. The first buffer must exist before the first call.
    template <class T>
    int AddAccessor(const std::vector<T>& values, int kind, int component, size_t count, bool isNormalized = false,
                    bool arePositions = false)
    {
        // Padding comes before the offset is taken, so that each view starts at a multiple of 4,
        // as floats and 32-bit indices need: a buffer of 6 bytes first grows to 8.
        auto& bytes = File.buffers[0].data;
        while (bytes.size() % 4) bytes.push_back(0);
        tinygltf::BufferView view;
        view.buffer = 0;
        view.byteOffset = bytes.size();
        view.byteLength = values.size() * sizeof(T);
        const auto* raw = reinterpret_cast<const unsigned char*>(values.data());
        bytes.insert(bytes.end(), raw, raw + view.byteLength);
        File.bufferViews.push_back(view);
        tinygltf::Accessor accessor;
        accessor.bufferView = int(File.bufferViews.size()) - 1;
        accessor.componentType = component;
        accessor.type = kind;
        accessor.count = count;
        accessor.normalized = isNormalized;
        if constexpr (std::is_same_v<T, float>) {
            if (arePositions || kind == TINYGLTF_TYPE_SCALAR) { // glTF requires the range of positions and times
                const size_t width = kind == TINYGLTF_TYPE_SCALAR ? 1 : 3;
                // The limits start far outside the usual values, so that the first number replaces
                // both. Empty arrays don't get here: AddClip skips tracks without times, WriteGltf
                // skips meshes without vertices.
                accessor.minValues.assign(width, 1e30);
                accessor.maxValues.assign(width, -1e30);
                for (size_t i = 0; i < values.size(); ++i) {
                    // The remainder picks the axis: value 7 of the positions has 7 % 3 = 1, so it
                    // is the y of the third vertex.
                    accessor.minValues[i % width] = std::min(accessor.minValues[i % width], double(values[i]));
                    accessor.maxValues[i % width] = std::max(accessor.maxValues[i % width], double(values[i]));
                }
            }
        }
        File.accessors.push_back(accessor);
        return int(File.accessors.size()) - 1;
    }
    int AddFloats(const std::vector<float>& values, int kind, size_t count, bool arePositions = false)
    {
        return AddAccessor(values, kind, TINYGLTF_COMPONENT_TYPE_FLOAT, count, false, arePositions);
    }

    // Makes a mesh with a single primitive. The flag must agree with whether a skin is written,
    // since the bone indices of the vertices point into the skin's joints.
    void AddMesh(const MeshData& mesh, bool hasBones)
    {
        std::vector<float> positions, normals, uvs;
        std::vector<uint16_t> colors;
        std::vector<uint8_t> bones, weights, glow;
        for (const MeshVertex& vertex : mesh.Vertices) {
            const Vec3 position = MirrorX(vertex.Position), normal = MirrorX(vertex.Normal);
            positions.insert(positions.end(), {position.X, position.Y, position.Z});
            normals.insert(normals.end(), {normal.X, normal.Y, normal.Z});
            uvs.insert(uvs.end(), {vertex.Uv.X, vertex.Uv.Y});
            // Linear values need the 16 bits, because dark tones crowd together near zero: a
            // colour value of 1 becomes 20 of 65535, where 8 bits would round it to 0.
            for (size_t i = 0; i < 3; ++i)
                colors.push_back(uint16_t(ToLinear(float(vertex.Color[i]) / 255) * 65535 + 0.5f));
            // Full opacity, as the fourth value of the vertex colour is the glow and goes into an
            // attribute of its own.
            colors.push_back(65535);
            glow.insert(glow.end(), {vertex.Color[3], 0, 0, 0}); // glTF requires entries of 4 bytes
            bones.insert(bones.end(), vertex.Bones.begin(), vertex.Bones.end());
            weights.insert(weights.end(), vertex.Weights.begin(), vertex.Weights.end());
        }
        std::vector<uint32_t> triangles;
        // Mirroring turns a triangle inside out, so its last two corners change places: 0, 1, 2 is
        // written as 0, 2, 1. The test with i + 2 also drops one or two indices left over at the
        // end.
        for (size_t i = 0; i + 2 < mesh.Triangles.size(); i += 3)
            triangles.insert(triangles.end(), {mesh.Triangles[i], mesh.Triangles[i + 2], mesh.Triangles[i + 1]});
        const size_t count = mesh.Vertices.size();
        constexpr int Byte = TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE;
        tinygltf::Primitive part;
        part.attributes["POSITION"] = AddFloats(positions, TINYGLTF_TYPE_VEC3, count, true);
        part.attributes["NORMAL"] = AddFloats(normals, TINYGLTF_TYPE_VEC3, count);
        part.attributes["TEXCOORD_0"] = AddFloats(uvs, TINYGLTF_TYPE_VEC2, count);
        part.attributes["COLOR_0"] =
            AddAccessor(colors, TINYGLTF_TYPE_VEC4, TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT, count, true);
        // glTF wants the names of an application's own attributes to begin with an underscore.
        part.attributes["_GLOW"] = AddAccessor(glow, TINYGLTF_TYPE_VEC4, Byte, count, true);
        if (hasBones) {
            // Bone indices stay whole numbers, while the weights below are normalized, so that 255
            // reads as 1.
            part.attributes["JOINTS_0"] = AddAccessor(bones, TINYGLTF_TYPE_VEC4, Byte, count);
            part.attributes["WEIGHTS_0"] = AddAccessor(weights, TINYGLTF_TYPE_VEC4, Byte, count, true);
        }
        part.indices =
            AddAccessor(triangles, TINYGLTF_TYPE_SCALAR, TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT, triangles.size());
        part.mode = TINYGLTF_MODE_TRIANGLES;
        // Read before the push, this is the index that the new material is about to get. Meshes
        // with the same material name still get an entry each.
        part.material = int(File.materials.size());
        tinygltf::Material material;
        material.name = mesh.Material;
        File.materials.push_back(material);
        tinygltf::Mesh whole;
        whole.name = mesh.Name;
        whole.primitives.push_back(part);
        File.meshes.push_back(whole);
    }

    // Writes up to three channels for each track. The length, the looping and the events have no
    // field in a glTF animation, so they travel in its extras.
    void AddClip(const engine::ClipData& clip)
    {
        tinygltf::Animation animation;
        animation.name = clip.Name;
        const auto add = [&](int bone, const char* path, const std::vector<float>& times,
                             const std::vector<float>& values, int kind) {
            // Without keys there is no channel, and the node keeps the value it was given in
            // WriteGltf. Otherwise there must be one value for each time, because the times give
            // the count for both accessors.
            if (times.empty()) return;
            tinygltf::AnimationSampler sampler;
            sampler.input = AddFloats(times, TINYGLTF_TYPE_SCALAR, times.size());
            sampler.output = AddFloats(values, kind, times.size());
            animation.samplers.push_back(sampler);
            tinygltf::AnimationChannel channel;
            channel.sampler = int(animation.samplers.size()) - 1;
            channel.target_node = bone;
            channel.target_path = path;
            animation.channels.push_back(channel);
        };
        for (const engine::BoneTrack& track : clip.Tracks) {
            std::vector<float> positions, rotations, scales;
            // The signs are those of MirrorX. Scales have no direction, so they stay as they are.
            for (const Vec3& position : track.Position.Values)
                positions.insert(positions.end(), {-position.X, position.Y, position.Z});
            for (const Quat& rotation : track.Rotation.Values)
                rotations.insert(rotations.end(), {rotation.X, -rotation.Y, -rotation.Z, rotation.W});
            for (const Vec3& scale : track.Scale.Values) scales.insert(scales.end(), {scale.X, scale.Y, scale.Z});
            add(track.Bone, "translation", track.Position.Times, positions, TINYGLTF_TYPE_VEC3);
            add(track.Bone, "rotation", track.Rotation.Times, rotations, TINYGLTF_TYPE_VEC4);
            add(track.Bone, "scale", track.Scale.Times, scales, TINYGLTF_TYPE_VEC3);
        }
        tinygltf::Value::Object extras{{"seconds", tinygltf::Value(double(clip.Seconds))},
                                       {"loops", tinygltf::Value(clip.Loops)}};
        tinygltf::Value::Array events;
        for (const engine::ClipEvent& event : clip.Events) {
            events.push_back(
                tinygltf::Value(tinygltf::Value::Object{{"time", tinygltf::Value(double(event.Time))},
                                                        {"call", tinygltf::Value(event.Call)},
                                                        {"text", tinygltf::Value(event.Text)},
                                                        {"int", tinygltf::Value(event.Int)},
                                                        {"float", tinygltf::Value(double(event.Float))}}));
        }
        if (!events.empty()) extras["marks"] = tinygltf::Value(events);
        animation.extras = tinygltf::Value(extras);
        // A glTF animation must have at least one channel, so a clip without keys is left out
        // together with its events.
        if (!animation.channels.empty()) File.animations.push_back(animation);
    }
};

}

std::string WriteGltf(const ModelData& model)
{
    Writer writer;
    writer.File.asset.version = "2.0";
    writer.File.asset.generator = "Cinderhold";
    writer.File.buffers.emplace_back();
    tinygltf::Scene scene;
    tinygltf::Skin skin;
    std::vector<float> bind;
    for (size_t i = 0; i < model.Bones.size(); ++i) {
        const engine::BoneData& bone = model.Bones[i];
        tinygltf::Node node;
        node.name = bone.Name;
        const Vec3 position = MirrorX(bone.Position);
        const Quat rotation = MirrorX(bone.Rotation);
        node.translation = {position.X, position.Y, position.Z};
        node.rotation = {rotation.X, rotation.Y, rotation.Z, rotation.W};
        node.scale = {bone.Scale.X, bone.Scale.Y, bone.Scale.Z};
        writer.File.nodes.push_back(node);
        // A parent must come before its children in the list, because its node is looked up while
        // nodes are still being added. A negative parent marks a root, which the scene lists
        // itself.
        if (bone.Parent < 0)
            scene.nodes.push_back(int(i));
        else
            writer.File.nodes[size_t(bone.Parent)].children.push_back(int(i));
        skin.joints.push_back(int(i));
        const Matrix m = MirrorX(bone.FromModel);
        // glTF stores a matrix column by column: three axes, each closed by 0, then the position,
        // closed by 1. That makes 16 floats for each bone.
        bind.insert(bind.end(), {m.X.X, m.X.Y, m.X.Z, 0, m.Y.X, m.Y.Y, m.Y.Z, 0, m.Z.X, m.Z.Y, m.Z.Z, 0, m.Position.X,
                                 m.Position.Y, m.Position.Z, 1});
    }
    const bool hasBones = !model.Bones.empty();
    if (hasBones) {
        skin.inverseBindMatrices = writer.AddFloats(bind, TINYGLTF_TYPE_MAT4, model.Bones.size());
        writer.File.skins.push_back(skin);
    }
    for (const MeshData& mesh : model.Meshes) {
        // glTF allows no accessor without elements.
        if (mesh.Vertices.empty()) continue;
        writer.AddMesh(mesh, hasBones);
        tinygltf::Node node;
        node.name = mesh.Name;
        node.mesh = int(writer.File.meshes.size()) - 1;
        if (hasBones) node.skin = 0;
        // Read before the push, this is the index of the node added next: with 20 bones, the first
        // mesh becomes node 20.
        scene.nodes.push_back(int(writer.File.nodes.size()));
        writer.File.nodes.push_back(node);
    }
    for (const engine::ClipData& clip : model.Clips) writer.AddClip(clip);
    writer.File.scenes.push_back(scene);
    writer.File.defaultScene = 0;
    std::ostringstream out;
    // The last two arguments turn indentation off and the binary form on, so the returned string
    // holds raw bytes, zeros among them, and must be saved as such.
    if (!tinygltf::TinyGLTF().WriteGltfSceneToStream(&writer.File, out, false, true))
        Fail("the glTF data cannot be written");
    return out.str();
}

}
