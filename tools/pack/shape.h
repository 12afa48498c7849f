#pragma once
#include "engine/motion/model.h"

#include <cstdint>
#include <initializer_list>
#include <span>

namespace pack {

using engine::MeshData;
using engine::Vec2;
using engine::Vec3;

// A colour, 0xRRGGBB, and how much it glows, 0-1.
struct Paint {
    uint32_t Rgb = 0;
    float Glow = 0;
    constexpr Paint(uint32_t rgb = 0, float glow = 0) : Rgb(rgb), Glow(glow) {}
};
Paint Mix(Paint a, Paint b, float t);
Paint Shade(Paint paint, float factor);

// A random generator that gives the same numbers for the same seed on all machines.
class Dice {
public:
    explicit Dice(uint32_t seed) : m_State(seed * 2654435761u + 97) {}
    float Roll(float low, float high);
    int Pick(int count) { return int(Roll(0, float(count) - 0.001f)); }
    bool Chance(float chance) { return Roll(0, 1) < chance; }
    Paint PickColor(std::initializer_list<uint32_t> colors);

private:
    uint32_t m_State;
};

// Builds shapes from flat faces, with sizes in metres. Corners near the ground are a little darker, like in a shadow.
class Shape {
public:
    explicit Shape(MeshData& mesh) : m_Mesh(mesh) {}

    // for the next shapes, relative to SetBaseTransform
    void SetTransform(Vec3 position, float turn = 0, float tilt = 0);
    void SetBaseTransform(Vec3 position, float turn);

    struct Area { // a rectangle on the ground
        engine::Matrix FromWorld;
        Vec2 HalfSize;
    };
    void SetSway(float sway) { m_Sway = sway; } // how far wind bends the next shapes, in metres
    // Puddles form on pavements and streets. Each has its own, so that no puddle continues behind a kerb.
    enum class Surface { Pavement, Street, Dry };
    void SetSurface(Surface surface) { m_Surface = surface; } // for the next faces; SetBaseTransform sets Dry
    void SetStreets(std::span<const Area> others) { m_Streets = others; }
    bool IsOnStreet(Vec2 point) const; // true: `point` is on another street that crosses this one

    void Face(std::initializer_list<Vec3> corners, Paint paint); // corners: convex, clockwise seen from outside
    void Face(std::span<const Vec3> corners, std::span<const Paint> paints);
    void Box(Vec3 low, Vec3 high, Paint paint, float taper = 0); // `taper`: the top is smaller by this on each side
    void BoxOutline(Vec3 low, Vec3 high, float width, Paint paint); // draws an outline around a box
    void Prism(Vec3 foot, float radius, float topRadius, float height, int sides, Paint paint);
    void Cylinder(Vec3 from, Vec3 to, float radius, Paint paint, int sides = 5);
    void Ball(Vec3 centre, Vec3 radius, Paint paint, Dice& dice, float rough = 0.12f);
    void Plate(Vec2 low, Vec2 high, float height, Paint paint); // draws a flat rectangle on the ground
    void Spot(Vec2 centre, Vec2 radius, float height, Paint paint, Dice& dice, int sides = 8);

private:
    Vec3 ToWorld(Vec3 point) const { return m_Base.TransformPoint(m_Transform.TransformPoint(point)); }
    MeshData& m_Mesh;
    engine::Matrix m_Base, m_Transform;
    float m_Sway = 0;
    Surface m_Surface = Surface::Dry;
    std::span<const Area> m_Streets;
};

}
