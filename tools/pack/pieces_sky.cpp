#include "pack/pieces_draw.h"

#include <cmath>

namespace pack {

using namespace engine;

// What falls from the sky, and who brings it: gold and cyan, so that it is found among the grey.

namespace {
constexpr Paint Gold{0xFFC83A, 0.5f}, Cyan{0x2FB4DE, 0.45f}, White{0xF4F7FB, 0.4f}, Hull{0x4E6076, 0.05f};
}

void DrawParachute(Shape& shape, Dice&) // its lines meet at the shoulders of whoever hangs below it
{
    constexpr int Gores = 10, Rings = 3;
    const Paint gold{0xFFC83A, 0.45f}, cloth{0xF4EAD2, 0.35f}, line{0x9AA3B0, 0.1f};
    const Vec3 shoulders{0, 1.45f, 0};
    const auto edge = [](int gore, int ring) { // ring 0 is the hem
        const float up = Pi / 2 * float(ring) / Rings, angle = 2 * Pi * float(gore) / Gores;
        const float radius = 1.7f * std::cos(up);
        return Vec3{std::sin(angle) * radius, 4.5f + 1.1f * std::sin(up), std::cos(angle) * radius};
    };
    for (int i = 0; i < Gores; ++i) {
        const Paint paint = i & 1 ? gold : cloth;
        for (int ring = 0; ring < Rings; ++ring) {
            const Vec3 a = edge(i, ring), b = edge(i + 1, ring), c = edge(i + 1, ring + 1), d = edge(i, ring + 1);
            const Paint its = Bright(paint, 0.85f + 0.08f * float(ring));
            if (ring + 1 < Rings)
                shape.Face({a, b, c, d}, its), shape.Face({d, c, b, a}, Bright(paint, 0.6f)); // its inside
            else
                shape.Face({a, b, c}, its);
        }
        if (i & 1) shape.Rod(shoulders, edge(i, 0), 0.015f, line, 3);
    }
}

void DrawSupply(Shape& shape, Dice&) // a crate of 1 m
{
    shape.Box({-0.5f, 0.04f, -0.5f}, {0.5f, 0.92f, 0.5f}, Cyan);
    for (const float side : {-0.28f, 0.28f}) shape.Box({side - 0.07f, 0, -0.54f}, {side + 0.07f, 0.97f, 0.54f}, Gold);
    shape.Box({-0.54f, 0.4f, -0.54f}, {0.54f, 0.52f, 0.54f}, Bright(Cyan, 0.7f));
    shape.Box({-0.14f, 0.92f, -0.14f}, {0.14f, 1, 0.14f}, White);
}

void DrawFlask(Shape& shape, Dice& dice) // strength, half a metre of it
{
    shape.Ball({0, -0.05f, 0}, {0.3f, 0.3f, 0.3f}, Paint{0xFFC83A, 0.8f}, dice, 0);
    shape.Prism({0, 0.18f, 0}, 0.1f, 0.1f, 0.24f, 7, White);
    shape.Prism({0, 0.4f, 0}, 0.14f, 0.14f, 0.07f, 7, Paint{0xD98A1E, 0.5f});
}

void DrawMedkit(Shape& shape, Dice&) // a case with a cross on it
{
    shape.Box({-0.42f, 0, -0.3f}, {0.42f, 0.34f, 0.3f}, White, 0.03f);
    shape.Box({-0.07f, 0.33f, -0.2f}, {0.07f, 0.37f, 0.2f}, Paint{0x2FB4DE, 0.8f});
    shape.Box({-0.2f, 0.33f, -0.07f}, {0.2f, 0.37f, 0.07f}, Paint{0x2FB4DE, 0.8f});
    shape.Box({-0.12f, 0.12f, -0.36f}, {0.12f, 0.22f, -0.3f}, Gold);
}

void DrawHelicopter(Shape& shape, Dice& dice) // 6 m long, its nose along +z; the rotor turns by itself
{
    shape.Ball({0, 0, 0.9f}, {0.95f, 0.9f, 1.5f}, Hull, dice, 0.03f);
    shape.Ball({0, 0.15f, 1.75f}, {0.66f, 0.6f, 0.75f}, Paint{0x9FD8F0, 0.3f}, dice, 0);
    shape.Box({-0.24f, -0.05f, -3.4f}, {0.24f, 0.45f, -0.1f}, Bright(Hull, 0.9f), 0.05f);
    shape.Box({-0.07f, 0.1f, -3.7f}, {0.07f, 1.3f, -3.05f}, Gold);
    shape.Box({-0.97f, -0.05f, 0.3f}, {0.97f, 0.12f, 1.5f}, Gold);
    shape.Rod({0, 0.7f, 0.6f}, {0, 1.15f, 0.6f}, 0.1f, Steel);
    for (const float side : {-0.75f, 0.75f}) {
        shape.Rod({side, -1.15f, -0.6f}, {side, -1.15f, 2.3f}, 0.06f, Steel);
        for (const float z : {0.2f, 1.5f}) shape.Rod({side * 0.7f, -0.7f, z}, {side, -1.15f, z}, 0.05f, Steel);
    }
}

void DrawRotor(Shape& shape, Dice&)
{
    for (const float turn : {0.f, 90.f}) {
        shape.Set({}, turn);
        shape.Box({-3.1f, 0, -0.12f}, {3.1f, 0.04f, 0.12f}, Bright(Steel, 0.8f));
    }
    shape.Set({});
}

}
