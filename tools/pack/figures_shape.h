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
    void Stand(Vec3 place, const Quat& turn = {}, Vec3 scale = {1, 1, 1})
    {
        m_Frame = Matrix::Of(place, turn, scale);
    }
    const Matrix& Frame() const { return m_Frame; }

    // Rings from below to above; square 0 is round, 1 a box with its edges cut off.
    void Loft(std::span<const Ring> rings, int sides, float square = 0, bool isClosedBelow = true,
              bool isClosedAbove = true);
    void Box(Vec3 centre, Vec3 size, Paint above, Paint below, float taper = 1, float lean = 0);
    void Ball(Vec3 centre, Vec3 radii, int sides, int rings, Paint above, Paint below, float square = 0);
    void Tube(Vec3 from, Vec3 to, float widthFrom, float widthTo, int sides, Paint from_, Paint to_);
    void Spike(Vec3 from, Vec3 to, float width, Paint foot, Paint tip, int sides = 4);
    // A sheet of some thickness; the outline is its front.
    void Sheet(std::span<const Vec3> outline, Vec3 thick, Paint front, Paint back);
    void Face(std::span<const Vec3> corners, std::span<const Paint> paints, std::span<const int> bones = {},
              std::span<const int> also = {}); // clockwise seen from outside
    void Face(std::span<const Vec3> corners, const Paint& paint) { Face(corners, {&paint, 1}); }

    int Corners() const { return int(m_Mesh.Corners.size()); }

private:
    engine::MeshData& m_Mesh;
    Matrix m_Frame;
    int m_Bone = 0;
};

}
