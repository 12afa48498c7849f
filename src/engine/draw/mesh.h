#pragma once
#include "engine/base/assets.h"
#include "engine/draw/program.h"
#include "engine/motion/model.h"

#include <memory>
#include <vector>

namespace engine {

// A mesh in graphics memory, with its data beside it for poses and bounds.
class Mesh {
public:
    explicit Mesh(std::shared_ptr<const MeshData> data);
    // Makes a mesh with flat sides.
    static std::shared_ptr<Mesh> Make(std::span<const Vec3> points, std::span<const uint32_t> triangles,
                                      Color color = {});

    const MeshData& Data() const { return *m_Data; }
    Vec3 Middle() const { return m_Middle; } // of a sphere around all corners
    float Radius() const { return m_Radius; }
    Geometry& Corners() const; // comes into graphics memory at its first use
    Geometry& Crowd() const;   // the same, with places for instances

private:
    std::shared_ptr<const MeshData> m_Data;
    std::unique_ptr<Geometry> Load() const;
    mutable std::unique_ptr<Geometry> m_Geometry, m_Crowd;
    Vec3 m_Middle;
    float m_Radius = 0;
};
using MeshRef = std::shared_ptr<Mesh>;

// One figure of a crowd: 80 bytes.
struct CrowdInstance {
    Vec4 Rows[3];                             // its place in the world
    float Frame = -1, Before = -1, Blend = 1; // of the baked bones; Before −1: nothing to blend with
    float Frozen = 0;
    float Blood = 0; // its pattern, below 1; 1 more: it has fallen, its eyes are out
    float Glow = 0;  // how fast it blinks; below 0 the white flash of a hit
    float Variant = 0, Index = 0;

    void SetPlace(const Matrix& m)
    {
        Rows[0] = {m.X.X, m.Y.X, m.Z.X, m.Place.X};
        Rows[1] = {m.X.Y, m.Y.Y, m.Z.Y, m.Place.Y};
        Rows[2] = {m.X.Z, m.Y.Z, m.Z.Z, m.Place.Z};
    }
};
static_assert(sizeof(CrowdInstance) == 80);

// Corners within `size` metres become one and what has no area any more goes; what shines stays as it is.
MeshData Coarser(const MeshData& mesh, float size);

// The meshes of models, made once for all that show them.
class Meshes {
public:
    static constexpr int Levels = 3; // of detail: whole, for the battle's distance, for far away

    std::span<const MeshRef> Of(const Asset<ModelData>& model, int level = 0); // none until it is loaded
    void Forget() { m_Made.clear(); } // lets go of their models; who is still shown has his made anew
    const MeshRef& Quad();                                                     // 1 × 1 on the ground
private:
    struct Made {
        Asset<ModelData> Model;
        std::vector<MeshRef> Parts[Levels]; // each made when it is first seen
    };
    std::unordered_map<const ModelData*, Made> m_Made;
    MeshRef m_Quad;
};

}
