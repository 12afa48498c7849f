#pragma once
#include "pack/figures.h"

namespace pack::figures {

using Paint = std::array<uint8_t, 4>;

Paint ToPaint(const Color& colour, float glow = 0);
Paint Mix(Paint a, Paint b, float share);
Paint Shade(Paint paint, float light); // below 1 darker, above 1 lighter

struct Ring {
    float Y, X, Z; // height, half the width, half the depth
    Paint Colour;
    float Ahead = 0, Aside = 0;
    int Bone = -1, Also = -1; // instead of the shaper's own; both: half and half
};

// Builds one mesh out of flat faces. Shapes stand in a frame: places are those of the figure at rest.
class Shaper {
public:
    explicit Shaper(engine::MeshData& mesh) : m_Mesh(mesh) {}

    void On(int bone) { m_Bone = bone; }
    void Stand(Vec3 place, const Quat& turn = {}) { m_Frame = Matrix::Of(place, turn); }
    const Matrix& Frame() const { return m_Frame; }

    // Rings from below to above; square 0 is round, 1 a box with its edges cut off.
    void Loft(std::span<const Ring> rings, int sides, float square = 0, bool isClosedBelow = true,
              bool isClosedAbove = true);
    void Box(Vec3 centre, Vec3 size, Paint above, Paint below, float taper = 1, float lean = 0);
    void Patch(Vec3 centre, float width, float height, Paint paint, float turn = 0); // flat, looks ahead
    void Ball(Vec3 centre, Vec3 radii, int sides, int rings, Paint above, Paint below, float square = 0);
    void Tube(Vec3 from, Vec3 to, float widthFrom, float widthTo, int sides, Paint from_, Paint to_);
    void Spike(Vec3 from, Vec3 to, float width, Paint foot, Paint tip, int sides = 4);
    // A sheet of some thickness; the outline is its front.
    void Sheet(std::span<const Vec3> outline, Vec3 thick, Paint front, Paint back);
    // Corners are clockwise when seen from outside.
    void Face(std::span<const Vec3> corners, std::span<const Paint> paints, std::span<const int> bones = {},
              std::span<const int> also = {});
    void Face(std::span<const Vec3> corners, const Paint& paint) { Face(corners, {&paint, 1}); }

    size_t Corners() const { return m_Mesh.Corners.size(); }
    // What has come since the corner `from` is made larger, each around the place of its bone.
    void Grow(size_t from, float factor, std::span<const Vec3> places);
    // Leaves out what nobody can see and joins corners over blunt edges. `parts` says which bones move as one.
    void Finish(std::span<const int> parts);

private:
    void DropHidden(std::span<const int> parts);
    void JoinCorners();
    engine::MeshData& m_Mesh;
    Matrix m_Frame;
    int m_Bone = 0;
    std::vector<std::pair<uint32_t, uint32_t>> m_Faces; // first corner, count
    std::vector<std::pair<uint32_t, uint32_t>> m_Lids;  // of ends that are open: not drawn, but they cover
};

}
