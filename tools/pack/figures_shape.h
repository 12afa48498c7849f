#pragma once
#include "pack/figures.h"

namespace pack::figures {

using Paint = std::array<uint8_t, 4>; // red, green, blue and glow

Paint ToPaint(const Color& color, float glow = 0);
Paint Mix(Paint a, Paint b, float share);
Paint Shade(Paint paint, float light); // `light` below 1: darker, above 1: lighter

// A cross-section of a shape.
struct Ring {
    float Y, HalfWidth, HalfDepth; // metres; Y: height of the ring
    Paint Color;
    float OffsetZ = 0, OffsetX = 0;
    int Bone = -1, SecondBone = -1; // -1: the bone set with SetBone; SecondBone -1: only one bone
};

// Builds a mesh from flat faces. Positions are those of the figure at rest, in the coordinate system set with
// SetTransform.
class MeshBuilder {
public:
    explicit MeshBuilder(engine::MeshData& mesh) : m_Mesh(mesh) {}

    void SetBone(int bone) { m_Bone = bone; }
    void SetTransform(Vec3 position, const Quat& rotation = {}) { m_Transform = Matrix::Of(position, rotation); }
    const Matrix& Transform() const { return m_Transform; }

    // Adds a shape through rings, from bottom to top. `square`: 0 for a round shape, 1 for a box with bevelled edges.
    void Loft(std::span<const Ring> rings, int sides, float square = 0, bool isClosedBelow = true,
              bool isClosedAbove = true);
    void Box(Vec3 centre, Vec3 size, Paint above, Paint below, float taper = 1, float lean = 0);
    void Patch(Vec3 centre, float width, float height, Paint paint, float turn = 0); // a flat shape facing forwards
    void Ball(Vec3 centre, Vec3 radii, int sides, int rings, Paint above, Paint below, float square = 0);
    void Tube(Vec3 from, Vec3 to, float widthFrom, float widthTo, int sides, Paint fromPaint, Paint toPaint);
    void Spike(Vec3 from, Vec3 to, float width, Paint foot, Paint tip, int sides = 4);
    // Adds a flat shape with the thickness and direction `thick`. `outline`: corners of its front.
    void Sheet(std::span<const Vec3> outline, Vec3 thick, Paint front, Paint back);
    // Corners are clockwise when seen from outside.
    void Face(std::span<const Vec3> corners, std::span<const Paint> paints, std::span<const int> bones = {},
              std::span<const int> secondBones = {});
    void Face(std::span<const Vec3> corners, const Paint& paint) { Face(corners, {&paint, 1}); }

    size_t VertexCount() const { return m_Mesh.Vertices.size(); }
    // Scales all vertices from the index `from` on, each around the position of its bone in `centres`.
    void Scale(size_t from, float factor, std::span<const Vec3> centres);
    // Removes hidden faces and joins vertices. `parts`: a number for each bone; bones with the same number hardly
    // move against each other, so they can hide each other's faces.
    void Finish(std::span<const int> parts);

private:
    void RemoveHiddenFaces(std::span<const int> parts);
    void JoinVertices();
    engine::MeshData& m_Mesh;
    Matrix m_Transform;
    int m_Bone = 0;
    std::vector<std::pair<uint32_t, uint32_t>> m_Faces; // for each face: its first vertex, number of vertices
    std::vector<std::pair<uint32_t, uint32_t>> m_Lids;  // caps of open ends: not drawn, but they hide other faces
};

}
