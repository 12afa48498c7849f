/*
 * Turns the bytes of a glTF file, text or binary, into a ModelData with bones, one joined mesh and
 * animation clips. Bones are read first, because meshes and clips look up their nodes in the table
 * this fills, and meshes also use the bones' matrices. Positions, normals, rotations and bind
 * matrices are mirrored in X on the way in, so triangles are turned round to match. Joining comes
 * last and moves all vertices into the rest pose. Bad input ends in Fail, and the code after each
 * such call relies on it not returning.
 */
#include "pack/figures_gltf.h"

#include "engine/base/text.h"

#include <algorithm>
#include <cstring>

namespace pack::figures {

using engine::Fail;
using engine::MeshData;
using engine::MeshVertex;

namespace {

// Converts a linear colour value to sRGB.
float ToSrgb(float light)
{
    // The clamp keeps the result within 0 to 1, so that callers can scale it to a byte without
    // overflow. A linear 0.5 becomes about 0.735, which is stored as 188.
    light = engine::Clamp01(light);
    return light <= 0.0031308f ? light * 12.92f : 1.055f * std::pow(light, 1 / 2.4f) - 0.055f;
}

// Holds only a reference to the parsed file, which must outlive the reader. ReadBones has to run
// before ReadMesh and ReadClip, since both index BoneOfNode.
struct GltfReader {
    const tinygltf::Model& File;

    // Returns the numbers of an accessor as floats: the first `width` components of each entry.
    std::vector<float> ReadFloats(int number, size_t width) const
    {
        if (number < 0 || size_t(number) >= File.accessors.size())
            Fail("the file uses accessor {0}, which does not exist", number);
        const auto& accessor = File.accessors[size_t(number)];
        if (accessor.sparse.isSparse) Fail("sparse accessors are not supported");
        if (accessor.bufferView < 0 || size_t(accessor.bufferView) >= File.bufferViews.size())
            Fail("an accessor has no data");
        const auto& view = File.bufferViews[size_t(accessor.bufferView)];
        if (view.buffer < 0 || size_t(view.buffer) >= File.buffers.size()) Fail("a view has no buffer");
        const auto& bytes = File.buffers[size_t(view.buffer)].data;
        // The library answers -1 for unknown types. Raising that to 0 lets the check below reject
        // it, where a cast of -1 would give a huge size.
        const auto size = size_t(std::max(tinygltf::GetComponentSizeInBytes(uint32_t(accessor.componentType)), 0));
        const auto components = size_t(std::max(tinygltf::GetNumComponentsInType(uint32_t(accessor.type)), 0));
        // More components than asked for are fine: a colour with alpha read at width 3 yields only
        // red, green and blue.
        if (size == 0 || components < width) Fail("an accessor has a wrong type");
        // A stride of 0 means the entries are packed tightly.
        const size_t stride = view.byteStride ? view.byteStride : size * components,
                     begin = view.byteOffset + accessor.byteOffset;
        const size_t count = accessor.count;
        // Begin is tested first so that the subtraction can't wrap, and the division comes before
        // the multiplication so that a huge count can't overflow it. The last entry needs only its
        // own size, not a full stride: three entries of 12 bytes at stride 16 need 2 * 16 + 12 =
        // 44 bytes.
        if (begin > bytes.size() || (count > 0 && (count - 1 > (bytes.size() - begin) / stride ||
                                                   (count - 1) * stride + size * components > bytes.size() - begin)))
            Fail("an accessor reaches beyond its buffer");
        std::vector<float> values;
        values.reserve(count * width);
        for (size_t i = 0; i < count; ++i) {
            for (size_t c = 0; c < width; ++c) {
                const unsigned char* at = &bytes[begin + i * stride + c * size];
                // The argument only picks the type. Copying the bytes avoids reading a number
                // through a pointer that may not be aligned for it.
                const auto as = [at]<class T>(T value) {
                    std::memcpy(&value, at, sizeof value);
                    return value;
                };
                const bool isNormalized = accessor.normalized;
                switch (accessor.componentType) {
                case TINYGLTF_COMPONENT_TYPE_FLOAT: values.push_back(as(0.f)); break;
                case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE:
                    values.push_back(float(*at) / (isNormalized ? 255.f : 1));
                    break;
                case TINYGLTF_COMPONENT_TYPE_BYTE:
                    values.push_back(float(as(int8_t())) / (isNormalized ? 127.f : 1));
                    break;
                case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT:
                    values.push_back(float(as(uint16_t())) / (isNormalized ? 65535.f : 1));
                    break;
                case TINYGLTF_COMPONENT_TYPE_SHORT:
                    values.push_back(float(as(int16_t())) / (isNormalized ? 32767.f : 1));
                    break;
                case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT: values.push_back(float(as(uint32_t()))); break;
                default: Fail("component type {0} is not supported", accessor.componentType);
                }
            }
        }
        return values;
    }
    // Looks up an entry after checking its number, so an absent reference of -1 fails here too.
    // With BoneOfNode, the value found can itself be -1, which callers have to handle.
    template <class T>
    const T& Get(const std::vector<T>& list, int number, const char* what) const
    {
        if (number < 0 || size_t(number) >= list.size())
            Fail("the file uses {0} {1}, which does not exist", what, number);
        return list[size_t(number)];
    }

    // It is -1 for a node that got no bone, as with a skinned mesh node that has no children in
    // need of a parent.
    std::vector<int> BoneOfNode; // index of the bone made from each node
    // Turns all nodes into bones. Parents have lower indexes than their children.
    void ReadBones(ModelData& model)
    {
        // glTF lists children, while bones need parents, so the links are reversed here. If two
        // nodes claim the same child, the later one wins.
        std::vector<int> parents(File.nodes.size(), -1);
        for (size_t i = 0; i < File.nodes.size(); ++i) {
            for (const int child : File.nodes[i].children) {
                // Called only for its range check, before the number is used as an index.
                Get(File.nodes, child, "node");
                parents[size_t(child)] = int(i);
            }
        }
        BoneOfNode.assign(File.nodes.size(), -1);
        std::vector<Matrix> modelTransforms;
        // Adds the bone of a node after that of its parent, calling itself through self, and
        // returns its index. If node 0 is a child of node 2, node 2 becomes bone 0 and node 0
        // becomes bone 1, so node numbers can't be used as bone numbers.
        const auto add = [&](const auto& self, size_t i, int depth) -> int {
            if (BoneOfNode[i] >= 0) return BoneOfNode[i];
            // A node is entered in BoneOfNode only after its parent is done, so in a cycle the
            // test above never succeeds and only the depth ends the recursion.
            if (depth > 200) Fail("a node is its own ancestor, or there are more than 200 levels of nodes");
            const int parent = parents[i] < 0 ? -1 : self(self, size_t(parents[i]), depth + 1);
            const auto& node = File.nodes[i];
            engine::BoneData bone;
            bone.Name = node.name;
            bone.Parent = parent;
            if (node.matrix.size() == 16)
                Fail("node {0} has a matrix; export translation, rotation and scale instead", node.name);
            if (node.translation.size() == 3)
                bone.Position =
                    MirrorX(Vec3{float(node.translation[0]), float(node.translation[1]), float(node.translation[2])});
            if (node.rotation.size() == 4)
                bone.Rotation = MirrorX(Quat{float(node.rotation[0]), float(node.rotation[1]),
                                             float(node.rotation[2]), float(node.rotation[3])});
            // Scale has no direction along its axis, so it is not mirrored.
            if (node.scale.size() == 3)
                bone.Scale = {float(node.scale[0]), float(node.scale[1]), float(node.scale[2])};
            // Grows in step with model.Bones, so a parent's bone index also finds its transform.
            modelTransforms.push_back((parent < 0 ? Matrix() : modelTransforms[size_t(parent)]) *
                                      Matrix::Of(bone.Position, bone.Rotation, bone.Scale));
            // The inverse of the bone's place in the node tree. It stays unless a skin brings its
            // own matrix for this bone below.
            bone.FromModel = modelTransforms.back().Inverse();
            model.Bones.push_back(bone);
            return BoneOfNode[i] = int(model.Bones.size()) - 1;
        };
        for (size_t i = 0; i < File.nodes.size(); ++i) {
            // No bones for nodes of skinned meshes: glTF ignores their position.
            if (File.nodes[i].mesh < 0 || File.nodes[i].skin < 0) add(add, i, 0);
        }
        // Vertices store bone indexes in single bytes.
        if (model.Bones.size() > 255) Fail("the file has {0} bones; at most 255 are allowed", model.Bones.size());
        for (const auto& skin : File.skins) {
            if (skin.inverseBindMatrices < 0) continue;
            const auto all = ReadFloats(skin.inverseBindMatrices, 16);
            for (size_t i = 0; i < skin.joints.size() && i * 16 + 15 < all.size(); ++i) {
                // The sixteen numbers are stored column by column. The fourth of each column is
                // dropped, and m[12] to m[14] are the translation. If several skins share a joint,
                // the last one sets its matrix.
                const float* m = &all[i * 16];
                const int bone = Get(BoneOfNode, skin.joints[i], "joint");
                if (bone >= 0)
                    model.Bones[size_t(bone)].FromModel = MirrorX(
                        Matrix{{m[0], m[1], m[2]}, {m[4], m[5], m[6]}, {m[8], m[9], m[10]}, {m[12], m[13], m[14]}});
            }
        }
    }

    // Adds one mesh for each primitive of the node's mesh. The ownBone is the bone that carries a
    // mesh without a skin, or -1 for a skinned one.
    void ReadMesh(ModelData& model, const tinygltf::Node& node, int ownBone) const
    {
        const auto& mesh = Get(File.meshes, node.mesh, "mesh");
        for (const auto& part : mesh.primitives) {
            // The library leaves the mode at -1 when the file doesn't set it, and glTF then means
            // triangles.
            if (part.mode != TINYGLTF_MODE_TRIANGLES && part.mode != -1)
                Fail("mesh {0} is not made of triangles", mesh.name);
            // A missing attribute gives an empty list. The size tests in the vertex loop then
            // leave the defaults of MeshVertex in place.
            const auto attribute = [&](const char* name, size_t width) {
                const auto found = part.attributes.find(name);
                return found == part.attributes.end() ? std::vector<float>() : ReadFloats(found->second, width);
            };
            const auto positions = attribute("POSITION", 3), normals = attribute("NORMAL", 3),
                       uvs = attribute("TEXCOORD_0", 2);
            const auto colors = attribute("COLOR_0", 3), glow = attribute("_GLOW", 1),
                       bones = attribute("JOINTS_0", 4), weights = attribute("WEIGHTS_0", 4);
            MeshData made{mesh.name, "Figure", {}, {}};
            Vec3 base{1, 1, 1};
            float shine = 0;
            if (part.material >= 0) {
                const auto& material = Get(File.materials, part.material, "material");
                if (!material.name.empty()) made.Material = material.name;
                const auto& factor = material.pbrMetallicRoughness.baseColorFactor;
                if (factor.size() >= 3) base = {float(factor[0]), float(factor[1]), float(factor[2])};
                // Only the brightest channel of the emitted light counts; its colour is lost.
                for (const double light : material.emissiveFactor) shine = std::max(shine, float(light));
            }
            const size_t count = positions.size() / 3;
            for (size_t i = 0; i < count; ++i) {
                MeshVertex vertex;
                vertex.Position = MirrorX(Vec3{positions[i * 3], positions[i * 3 + 1], positions[i * 3 + 2]});
                if (normals.size() >= (i + 1) * 3)
                    vertex.Normal = MirrorX(Vec3{normals[i * 3], normals[i * 3 + 1], normals[i * 3 + 2]});
                if (uvs.size() >= (i + 1) * 2) vertex.Uv = {uvs[i * 2], uvs[i * 2 + 1]};
                const bool hasColor = colors.size() >= (i + 1) * 3;
                const float light[] = {base.X, base.Y, base.Z};
                // Material and vertex colours are multiplied while still linear and converted
                // afterwards; the other order would give different shades.
                for (size_t c = 0; c < 3; ++c)
                    vertex.Color[c] = uint8_t(ToSrgb(light[c] * (hasColor ? colors[i * 3 + c] : 1)) * 255 + 0.5f);
                // The fourth colour byte carries glow instead of opacity, the stronger of material
                // and vertex. With 0.2 and 0.5 it becomes 128.
                vertex.Color[3] =
                    uint8_t(engine::Clamp01(std::max(shine, i < glow.size() ? glow[i] : 0)) * 255 + 0.5f);
                if (node.skin >= 0 && bones.size() >= (i + 1) * 4 && weights.size() >= (i + 1) * 4) {
                    const auto& joints = Get(File.skins, node.skin, "skin").joints;
                    // What is left of 255 to hand out. Weights of 0.5, 0.3 and 0.2 round to 128,
                    // 77 and 51, one too many, so the third is cut to the remaining 50.
                    int remaining = 255;
                    size_t heaviest = 0;
                    for (size_t w = 0; w < 4; ++w) {
                        const float weight = weights[i * 4 + w];
                        vertex.Weights[w] = uint8_t(std::min(int(engine::Clamp01(weight) * 255 + 0.5f), remaining));
                        remaining -= vertex.Weights[w];
                        // Unused slots are skipped before the lookup, so whatever joint number
                        // they contain can't fail the file.
                        if (vertex.Weights[w] == 0) continue;
                        // Two steps: the vertex names an entry in the skin's joint list, that
                        // entry names a node, and the node leads to a bone. A joint without a bone
                        // falls back to bone 0.
                        const int bone = Get(BoneOfNode, Get(joints, int(bones[i * 4 + w]), "joint"), "joint");
                        vertex.Bones[w] = uint8_t(std::max(bone, 0));
                        if (vertex.Weights[w] > vertex.Weights[heaviest]) heaviest = w;
                    }
                    // weights must sum to 255
                    vertex.Weights[heaviest] = uint8_t(vertex.Weights[heaviest] + remaining);
                } else {
                    // Weights keep their MeshVertex default here, and JoinMeshes reads them later.
                    vertex.Bones = {uint8_t(std::max(ownBone, 0)), 0, 0, 0};
                    if (ownBone >= 0) { // convert from the node's space to the model's
                        const Matrix transform = model.Bones[size_t(ownBone)].FromModel.Inverse();
                        vertex.Position = transform.TransformPoint(vertex.Position);
                        // The node's scale may have changed the length of the normal.
                        vertex.Normal = Normalize(transform.TransformDirection(vertex.Normal));
                    }
                }
                made.Vertices.push_back(vertex);
            }
            std::vector<uint32_t> corners;
            if (part.indices >= 0) {
                for (const float corner : ReadFloats(part.indices, 1)) corners.push_back(uint32_t(corner));
            } else {
                for (size_t i = 0; i < count; ++i) corners.push_back(uint32_t(i));
            }
            for (size_t i = 0; i + 2 < corners.size(); i += 3) {
                // Mirroring in X turns a triangle inside out, so two corners change places: 0, 1,
                // 2 becomes 0, 2, 1.
                for (const size_t c : {i, i + 2, i + 1}) {
                    if (corners[c] >= count) Fail("mesh {0} has no vertex {1}", mesh.name, corners[c]);
                    made.Triangles.push_back(corners[c]);
                }
            }
            // Neighbouring faces can't share a vertex when each has its own normal, so every
            // corner gets a copy: two triangles on 4 vertices end up with 6. It runs after the
            // corners are swapped and checked, because the cross product depends on their order.
            if (normals.empty()) { // without normals, faces are flat
                std::vector<MeshVertex> flat;
                for (size_t i = 0; i + 2 < made.Triangles.size(); i += 3) {
                    MeshVertex face[] = {made.Vertices[made.Triangles[i]], made.Vertices[made.Triangles[i + 1]],
                                         made.Vertices[made.Triangles[i + 2]]};
                    const Vec3 normal =
                        Normalize(Cross(face[1].Position - face[0].Position, face[2].Position - face[0].Position));
                    for (MeshVertex& vertex : face) {
                        vertex.Normal = normal;
                        flat.push_back(vertex);
                    }
                }
                made.Vertices = std::move(flat);
                // The copies were added in corner order, so the indexes simply count up.
                for (size_t i = 0; i < made.Triangles.size(); ++i) made.Triangles[i] = uint32_t(i);
            }
            model.Meshes.push_back(std::move(made));
        }
    }

    void ReadClip(ModelData& model, const tinygltf::Animation& animation) const
    {
        engine::ClipData clip;
        clip.Name = animation.name;
        // Translation, rotation and scale of a bone arrive as separate channels and are collected
        // in one track. The map also puts the tracks in order of bone index.
        std::map<int, engine::BoneTrack> tracks;
        for (const auto& channel : animation.channels) {
            const auto& sampler = Get(animation.samplers, channel.sampler, "sampler");
            if (channel.target_node < 0 || channel.target_path == "weights") continue;
            const int bone = Get(BoneOfNode, channel.target_node, "node");
            if (bone < 0) continue;
            const auto times = ReadFloats(sampler.input, 1);
            const size_t width = channel.target_path == "rotation" ? 4 : 3;
            const auto values = ReadFloats(sampler.output, width);
            const bool isCubic = sampler.interpolation == "CUBICSPLINE"; // tangents of cubic curves are ignored
            auto& track = tracks[bone];
            track.Bone = bone;
            for (size_t i = 0; i < times.size(); ++i) {
                // A cubic curve stores three entries for each key: incoming tangent, value and
                // outgoing tangent. Key 2 of a translation therefore starts at (2 * 3 + 1) * 3 =
                // 21.
                const size_t at = (isCubic ? i * 3 + 1 : i) * width;
                if (at + width > values.size()) Fail("clip {0} has fewer values than times", animation.name);
                const float* v = &values[at];
                // Written this way round so that a time that is not a number fails as well.
                if (!(times[i] >= 0)) Fail("clip {0} has a time below 0", animation.name);
                // The clip lasts until the latest key of the channels read, unless the extras
                // below give a length.
                clip.Seconds = std::max(clip.Seconds, times[i]);
                if (width == 4) {
                    track.Rotation.Times.push_back(times[i]);
                    track.Rotation.Values.push_back(MirrorX(Quat{v[0], v[1], v[2], v[3]}));
                } else if (channel.target_path == "translation") {
                    track.Position.Times.push_back(times[i]);
                    track.Position.Values.push_back(MirrorX(Vec3{v[0], v[1], v[2]}));
                } else {
                    track.Scale.Times.push_back(times[i]);
                    track.Scale.Values.push_back({v[0], v[1], v[2]});
                }
            }
        }
        for (auto& [bone, track] : tracks) clip.Tracks.push_back(std::move(track));
        const auto& extras = animation.extras;
        if (extras.IsObject()) {
            if (extras.Has("seconds")) clip.Seconds = float(extras.Get("seconds").GetNumberAsDouble());
            if (extras.Has("loops") && extras.Get("loops").IsBool()) clip.Loops = extras.Get("loops").Get<bool>();
            if (extras.Has("marks")) {
                const auto& events = extras.Get("marks");
                for (int i = 0; i < int(events.ArrayLen()); ++i) {
                    const auto& event = events.Get(i);
                    // Gives a fallback when the key is missing or is not a string.
                    const auto text = [&](const char* key) {
                        return event.Has(key) && event.Get(key).IsString() ? event.Get(key).Get<std::string>() : "";
                    };
                    clip.Events.push_back({float(event.Get("time").GetNumberAsDouble()), text("call"), text("text"),
                                           event.Get("int").GetNumberAsInt(),
                                           float(event.Get("float").GetNumberAsDouble())});
                }
            }
        }
        model.Clips.push_back(std::move(clip));
    }
};

// Joins all meshes into one and converts it to metres in the rest pose. Other programs often use centimetres, and a
// mesh for each material.
void JoinMeshes(ModelData& model)
{
    // The name of the first mesh is used below, so there has to be one. Without meshes the bones
    // keep their matrices as read.
    if (model.Meshes.empty()) return;
    engine::Pose rest, modelPose;
    RestPose(model, rest);
    ToModelSpace(model, rest, modelPose);
    std::vector<Matrix> transforms;
    // FromModel takes a vertex from the space it was stored in to its bone, and the rest pose
    // takes it back out to the model. Under a root scaled by 0.01 whose FromModel changes nothing,
    // a height of 180 becomes 1.8.
    for (size_t i = 0; i < modelPose.size(); ++i)
        transforms.push_back(Matrix::Of(modelPose[i].Position, modelPose[i].Rotation, modelPose[i].Scale) *
                             model.Bones[i].FromModel);
    // The material names read earlier end here: the joined mesh has just the one.
    MeshData all{model.Meshes.front().Name, "Figure", {}, {}};
    for (const MeshData& mesh : model.Meshes) {
        // Indexes of each mesh start at 0 and have to be shifted: after 100 vertices, corner 5 of
        // the next mesh becomes 105.
        const auto first = uint32_t(all.Vertices.size());
        for (MeshVertex vertex : mesh.Vertices) {
            Vec3 position, normal;
            // The same weighted blend that skinning uses. Without any bones there is nothing to
            // blend, and the vertices are kept as they are.
            for (size_t i = 0; i < 4 && !transforms.empty(); ++i) {
                const float weight = float(vertex.Weights[i]) / 255;
                position += transforms[vertex.Bones[i]].TransformPoint(vertex.Position) * weight;
                normal += transforms[vertex.Bones[i]].TransformDirection(vertex.Normal) * weight;
            }
            if (!transforms.empty()) {
                vertex.Position = position;
                vertex.Normal = Normalize(normal);
            }
            all.Vertices.push_back(vertex);
        }
        for (const uint32_t corner : mesh.Triangles) all.Triangles.push_back(first + corner);
    }
    // The vertices are now in the rest pose, so each bone needs the inverse of exactly that pose.
    // With the old matrices, the correction would be applied a second time.
    for (size_t i = 0; i < modelPose.size(); ++i)
        model.Bones[i].FromModel =
            Matrix::Of(modelPose[i].Position, modelPose[i].Rotation, modelPose[i].Scale).Inverse();
    // The old meshes are replaced only now, after their vertices have been copied.
    model.Meshes = {std::move(all)};
}

}

ModelData ReadGltf(const std::string& bytes)
{
    tinygltf::TinyGLTF loader;
    tinygltf::Model file;
    std::string error, warning;
    // Reporting success without decoding lets the file load whatever its pictures contain.
    loader.SetImageLoader([](tinygltf::Image*, const int, std::string*, std::string*, int, int, const unsigned char*,
                             int, void*) { return true; },
                          nullptr); // ignores pictures in the file
    // Binary glTF starts with these four letters; anything else is tried as JSON text.
    const bool isBinary = bytes.starts_with("glTF");
    const bool isRead =
        isBinary ? loader.LoadBinaryFromMemory(&file, &error, &warning,
                                               reinterpret_cast<const unsigned char*>(bytes.data()),
                                               unsigned(bytes.size()))
                 : loader.LoadASCIIFromString(&file, &error, &warning, bytes.data(), unsigned(bytes.size()), "");
    if (!isRead) Fail("not a glTF file: {0}", engine::Trim(error));
    ModelData model;
    GltfReader reader{file, {}};
    reader.ReadBones(model);
    // Goes by node and not by mesh, so a mesh used by two nodes is added twice, each time with its
    // own bone. An unskinned mesh node has a bone, since ReadBones leaves out only nodes with both
    // a mesh and a skin.
    for (size_t i = 0; i < file.nodes.size(); ++i) {
        if (file.nodes[i].mesh >= 0)
            reader.ReadMesh(model, file.nodes[i], file.nodes[i].skin < 0 ? reader.BoneOfNode[i] : -1);
    }
    for (const auto& animation : file.animations) reader.ReadClip(model, animation);
    JoinMeshes(model);
    return model;
}
}
