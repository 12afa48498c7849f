#pragma once
#include "engine/base/assets.h"
#include "engine/draw/program.h"
#include "engine/motion/model.h"

#include <memory>
#include <vector>

namespace engine {

// A mesh in graphics memory. Its data also stays in main memory, for poses and bounds.
class Mesh {
public:
    explicit Mesh(std::shared_ptr<const MeshData> data);
    // Makes a mesh with flat shading: edges between its triangles are sharp.
    static std::shared_ptr<Mesh> Make(std::span<const Vec3> points, std::span<const uint32_t> triangles,
                                      Color color = {});

    const MeshData& Data() const { return *m_Data; }
    Vec3 Centre() const { return m_Centre; } // centre of a sphere around all vertices
    float Radius() const { return m_Radius; }
    Geometry& GetGeometry() const;      // geometry of the mesh, uploaded on first use
    Geometry& GetCrowdGeometry() const; // geometry of the mesh with instance attributes, for crowds

private:
    std::shared_ptr<const MeshData> m_Data;
    std::unique_ptr<Geometry> Load() const;
    mutable std::unique_ptr<Geometry> m_Geometry, m_CrowdGeometry;
    Vec3 m_Centre;
    float m_Radius = 0;
};
using MeshRef = std::shared_ptr<Mesh>;

// One figure of a crowd, as the shader reads it: 80 bytes.
struct CrowdInstance {
    Vec4 Rows[3]; // transform of the figure to world space
    // Frames of the baked animation: the current one, the previous one (−1: no blending) and the weight of the
    // current one.
    float Frame = -1, PreviousFrame = -1, Blend = 1;
    float Frozen = 0;
    float BloodPattern = 0; // 0: clean; up to 1: selects the pattern of blood and clothes; dead figures: 1 is added
    float Glow = 0;         // blinking speed of the eyes; negative: strength of the white flash of a hit
    float Variant = 0, Index = 0;

    void SetTransform(const Matrix& m)
    {
        Rows[0] = {m.X.X, m.Y.X, m.Z.X, m.Position.X};
        Rows[1] = {m.X.Y, m.Y.Y, m.Z.Y, m.Position.Y};
        Rows[2] = {m.X.Z, m.Y.Z, m.Z.Z, m.Position.Z};
    }
};
static_assert(sizeof(CrowdInstance) == 80);

// Returns a mesh with less detail: merges vertices within `size` metres and removes triangles without area. Glowing
// vertices do not change.
MeshData SimplifiedMesh(const MeshData& mesh, float size);

// Holds the meshes of models, so that all objects with the same model share them.
class Meshes {
public:
    static constexpr int LevelCount = 3; // levels of detail: full, for battles, for distant objects

    std::span<const MeshRef> Get(const Asset<ModelData>& model, int level = 0); // empty until the model is loaded
    void Forget() { m_ByModel.clear(); } // releases all models; visible objects create their meshes again
    const MeshRef& Quad();               // a square of 1 × 1 m that lies on the ground
private:
    struct ModelMeshes {
        Asset<ModelData> Model;
        std::vector<MeshRef> Parts[LevelCount]; // meshes of each level of detail, created on first use
    };
    std::unordered_map<const ModelData*, ModelMeshes> m_ByModel;
    MeshRef m_Quad;
};

}
