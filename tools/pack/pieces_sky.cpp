#include "pack/pieces_draw.h"

#include <cmath>

namespace pack {

using namespace engine;

// Air drops and the helicopter that brings them. They are gold and cyan, so that players see them on grey ground.

namespace {
constexpr Paint Gold{0xFFC83A, 0.5f}, Cyan{0x2FB4DE, 0.45f}, White{0xF4F7FB, 0.4f}, Hull{0x4E6076, 0.05f};
constexpr Paint Trunk{0x34548E, 0.45f}, Hatch{0xD9792E, 0.6f}, Ink = 0x0E131C;
}

void DrawParachute(Shape& shape, Dice&) // the parachute's lines meet at the shoulders of a person below it
{
    constexpr int Gores = 10, Rings = 3;
    const Paint gold = 0xC8922E, cloth = 0xB4AC9C, line{0x9AA3B0, 0.1f};
    const Vec3 shoulders{0, 1.45f, 0};
    const auto edge = [](int gore, int ring) { // returns a corner of the parachute's cloth; ring 0: lower edge
        const float up = Pi / 2 * float(ring) / Rings, angle = 2 * Pi * float(gore) / Gores;
        const float radius = 0.72f * std::cos(up);
        return Vec3{std::sin(angle) * radius, 2.7f + 0.55f * std::sin(up), std::cos(angle) * radius};
    };
    for (int i = 0; i < Gores; ++i) {
        const Paint paint = i & 1 ? gold : cloth;
        for (int ring = 0; ring < Rings; ++ring) {
            const Vec3 a = edge(i, ring), b = edge(i + 1, ring), c = edge(i + 1, ring + 1), d = edge(i, ring + 1);
            const Paint its = Shade(paint, 0.75f + 0.08f * float(ring));
            if (ring + 1 < Rings) { // outer and inner side
                shape.Face({a, b, c, d}, its);
                shape.Face({d, c, b, a}, Shade(paint, 0.6f));
            } else
                shape.Face({a, b, c}, its);
        }
        if (i & 1) shape.Cylinder(shoulders, edge(i, 0), 0.015f, line, 3);
    }
}

void DrawSupply(Shape& shape, Dice&) // a supply crate, 1 m wide
{
    shape.Box({-0.5f, 0.04f, -0.5f}, {0.5f, 0.92f, 0.5f}, Cyan);
    for (const float side : {-0.28f, 0.28f}) shape.Box({side - 0.07f, 0, -0.54f}, {side + 0.07f, 0.97f, 0.54f}, Gold);
    shape.Box({-0.54f, 0.4f, -0.54f}, {0.54f, 0.52f, 0.54f}, Shade(Cyan, 0.7f));
    shape.Box({-0.14f, 0.92f, -0.14f}, {0.14f, 1, 0.14f}, White);
}

void DrawFlask(Shape& shape, Dice& dice) // a flask that makes a hero stronger; 0.5 m high
{
    shape.Ball({0, -0.05f, 0}, {0.3f, 0.3f, 0.3f}, Paint{0xFFC83A, 0.8f}, dice, 0);
    shape.Prism({0, 0.18f, 0}, 0.1f, 0.1f, 0.24f, 7, White);
    shape.Prism({0, 0.4f, 0}, 0.14f, 0.14f, 0.07f, 7, Paint{0xD98A1E, 0.5f});
}

void DrawMedkit(Shape& shape, Dice&) // a first-aid case with a cross on it
{
    shape.Box({-0.42f, 0, -0.3f}, {0.42f, 0.34f, 0.3f}, White, 0.03f);
    shape.Box({-0.07f, 0.33f, -0.2f}, {0.07f, 0.37f, 0.2f}, Paint{0x2FB4DE, 0.8f});
    shape.Box({-0.2f, 0.33f, -0.07f}, {0.2f, 0.37f, 0.07f}, Paint{0x2FB4DE, 0.8f});
    shape.Box({-0.12f, 0.12f, -0.36f}, {0.12f, 0.22f, -0.3f}, Gold);
}

void DrawHelicopter(Shape& shape, Dice& dice) // a helicopter, 6 m long, nose along +z; the rotor is a separate piece
{
    shape.Ball({0, 0, 0.9f}, {0.95f, 0.9f, 1.5f}, Hull, dice, 0.03f);
    shape.Ball({0, 0.15f, 1.75f}, {0.66f, 0.6f, 0.75f}, Paint{0x9FD8F0, 0.3f}, dice, 0);
    shape.Box({-0.24f, -0.05f, -3.4f}, {0.24f, 0.45f, -0.1f}, Shade(Hull, 0.9f), 0.05f);
    shape.Box({-0.07f, 0.1f, -3.7f}, {0.07f, 1.3f, -3.05f}, Gold);
    shape.Box({-0.97f, -0.05f, 0.3f}, {0.97f, 0.12f, 1.5f}, Gold);
    shape.Cylinder({0, 0.7f, 0.6f}, {0, 1.15f, 0.6f}, 0.1f, Steel);
    for (const float side : {-0.75f, 0.75f}) {
        shape.Cylinder({side, -1.15f, -0.6f}, {side, -1.15f, 2.3f}, 0.06f, Steel);
        for (const float z : {0.2f, 1.5f}) shape.Cylinder({side * 0.7f, -0.7f, z}, {side, -1.15f, z}, 0.05f, Steel);
    }
}

void DrawRotor(Shape& shape, Dice&)
{
    for (const float turn : {0.f, 90.f}) {
        shape.SetTransform({}, turn);
        shape.Box({-3.1f, 0, -0.12f}, {3.1f, 0.04f, 0.12f}, Shade(Steel, 0.8f));
    }
    shape.SetTransform({});
}

// ---- Items that have an effect when a hero picks them up. They turn, so players must recognise them from all sides.

void DrawSnowflake(Shape& shape, Dice&) // an item that freezes enemies
{
    const Vec3 middle{0, 0.5f, 0};
    for (int arm = 0; arm < 6; ++arm) {
        const auto out = [arm](float far, float aside) {
            const float angle = Pi / 3 * float(arm) + aside;
            return Vec3{std::sin(angle), std::cos(angle), 0} * far;
        };
        shape.Cylinder(middle, middle + out(0.5f, 0), 0.065f, Paint{0xD6F4FF, 0.85f}, 4);
        for (const float side : {-0.5f, 0.5f})
            shape.Cylinder(middle + out(0.25f, 0), middle + out(0.44f, side), 0.045f, Paint{0x4DE1FF, 0.8f}, 4);
    }
}

void DrawHourglass(Shape& shape, Dice&) // an item that stops time
{
    const Paint glass{0x9FE8FF, 0.6f}, sand{0xFFC83A, 0.9f};
    for (const float foot : {0.f, 0.92f}) shape.Prism({0, foot, 0}, 0.36f, 0.36f, 0.09f, 8, Gold);
    shape.Prism({0, 0.09f, 0}, 0.29f, 0.06f, 0.42f, 8, glass);
    shape.Prism({0, 0.51f, 0}, 0.06f, 0.29f, 0.2f, 8, sand);
    shape.Prism({0, 0.71f, 0}, 0.21f, 0.29f, 0.21f, 8, glass);
    for (const float angle : {0.f, 2.094f, 4.189f}) {
        const Vec3 post{std::sin(angle) * 0.32f, 0, std::cos(angle) * 0.32f};
        shape.Cylinder(post, post + Up * 0.95f, 0.035f, Gold, 4);
    }
}

void DrawRocket(Shape& shape, Dice&) // the item SuperBomb: a large bomb in the shape of a rocket
{
    shape.Prism({0, 0.16f, 0}, 0.16f, 0.2f, 0.5f, 8, White);
    shape.Prism({0, 0.4f, 0}, 0.205f, 0.205f, 0.1f, 8, Cyan);
    shape.Prism({0, 0.66f, 0}, 0.2f, 0.02f, 0.36f, 8, Gold);
    for (int fin = 0; fin < 4; ++fin) {
        shape.SetTransform({}, 90 * float(fin));
        shape.Face({{0.14f, 0.42f, 0.02f}, {0.4f, 0.02f, 0.02f}, {0.14f, 0.16f, 0.02f}}, Gold);
        shape.Face({{0.14f, 0.16f, -0.02f}, {0.4f, 0.02f, -0.02f}, {0.14f, 0.42f, -0.02f}}, Gold);
    }
    shape.SetTransform({});
}

void DrawFlasks(Shape& shape, Dice& dice) // an item that makes all heroes stronger: three flasks in a carrier
{
    shape.Prism({0, 0, 0}, 0.46f, 0.46f, 0.12f, 6, Cyan);
    shape.Cylinder({0, 0.1f, 0}, {0, 0.92f, 0}, 0.04f, White, 5);
    shape.Ball({0, 0.95f, 0}, {0.09f, 0.09f, 0.09f}, White, dice, 0);
    for (const float angle : {0.f, 2.094f, 4.189f}) {
        const Vec3 foot{std::sin(angle) * 0.27f, 0, std::cos(angle) * 0.27f};
        shape.Ball(foot + Up * 0.3f, {0.19f, 0.2f, 0.19f}, Paint{0xFFC83A, 0.8f}, dice, 0);
        shape.Prism(foot + Up * 0.46f, 0.065f, 0.065f, 0.18f, 6, White);
    }
}

void DrawHealth(Shape& shape, Dice&)
{
    shape.Box({-0.17f, 0.02f, -0.13f}, {0.17f, 0.98f, 0.13f}, White);
    shape.Box({-0.48f, 0.33f, -0.13f}, {0.48f, 0.67f, 0.13f}, White);
    for (const float side : {-0.14f, 0.14f}) {
        shape.Box({-0.1f, 0.09f, side - 0.01f}, {0.1f, 0.91f, side + 0.01f}, Paint{0x4DE1FF, 0.9f});
        shape.Box({-0.41f, 0.4f, side - 0.01f}, {0.41f, 0.6f, side + 0.01f}, Paint{0x4DE1FF, 0.9f});
    }
}

void DrawSpark(Shape& shape, Dice&) // an item that charges the heroes' ultimate skills: a bolt of lightning
{
    constexpr float z = 0.09f;
    const Paint gold{0xFFD24A, 0.9f}, edge{0xD98A1E, 0.7f};
    const auto both = [&](Vec2 a, Vec2 b, Vec2 c) {
        shape.Face({{a.X, a.Y, z}, {b.X, b.Y, z}, {c.X, c.Y, z}}, gold);
        shape.Face({{c.X, c.Y, -z}, {b.X, b.Y, -z}, {a.X, a.Y, -z}}, gold);
    };
    const Vec2 corners[] = {{0.18f, 1.02f}, {-0.34f, 0.44f}, {-0.04f, 0.44f},
                            {-0.18f, 0},    {0.34f, 0.6f},   {0.04f, 0.6f}};
    both(corners[0], corners[1], corners[2]);
    both(corners[0], corners[2], corners[5]);
    both(corners[5], corners[2], corners[3]);
    both(corners[5], corners[3], corners[4]);
    for (size_t i = 0; i < std::size(corners); ++i) {
        const Vec2 a = corners[i], b = corners[(i + 1) % std::size(corners)];
        shape.Face({{a.X, a.Y, z}, {a.X, a.Y, -z}, {b.X, b.Y, -z}, {b.X, b.Y, z}}, edge);
    }
}

void DrawChest(Shape& shape, Dice& dice) // an open treasure chest, 1.5 m wide
{
    const Paint wood{0x2FB4DE, 0.3f};
    shape.Box({-0.75f, 0, -0.45f}, {0.75f, 0.55f, 0.45f}, wood);
    shape.Box({-0.66f, 0.55f, -0.36f}, {0.66f, 0.6f, 0.36f}, Paint{0xFFE58C, 0.95f});
    for (const float side : {-0.5f, 0.5f}) shape.Box({side - 0.08f, 0, -0.49f}, {side + 0.08f, 0.6f, 0.49f}, Gold);
    shape.Box({-0.13f, 0.28f, 0.44f}, {0.13f, 0.56f, 0.52f}, White);
    for (int i = 0; i < 7; ++i) {
        const Vec3 coin{dice.Roll(-0.5f, 0.5f), 0.6f, dice.Roll(-0.25f, 0.25f)};
        shape.Cylinder(coin, coin + Vec3{dice.Roll(-0.05f, 0.05f), 0.07f, 0}, 0.14f, Paint{0xFFC83A, 0.9f}, 8);
    }
    shape.SetTransform({0, 0.58f, -0.45f}, 0, -105); // position and angle of the chest's lid
    shape.Box({-0.75f, 0, 0}, {0.75f, 0.22f, 0.9f}, wood, 0.08f);
    for (const float side : {-0.5f, 0.5f})
        shape.Box({side - 0.08f, 0, -0.02f}, {side + 0.08f, 0.25f, 0.92f}, Gold, 0.05f);
    shape.SetTransform({});
}

void DrawCoin(Shape& shape, Dice&) // a coin from the treasure chest
{
    shape.Cylinder({0, 0.26f, -0.05f}, {0, 0.26f, 0.05f}, 0.25f, Paint{0xFFC83A, 0.9f}, 10);
    shape.Cylinder({0, 0.26f, -0.06f}, {0, 0.26f, 0.06f}, 0.11f, Paint{0xFFF1BE, 1}, 4);
}

void DrawLocker(Shape& shape, Dice&) // the box in which a hero arrives, 1.7 m wide and open in front
{
    const Paint inside(0x1B2A48), lamp{0xFFE6A0, 1};
    shape.BoxOutline({-0.86f, 0.06f, 0.5f}, {0.86f, 2.33f, 0.66f}, 0.045f, Ink);
    shape.BoxOutline({-0.85f, 0.06f, -0.6f}, {0.85f, 2.33f, -0.5f}, 0.045f, Ink);
    shape.Box({-0.85f, 0.12f, -0.6f}, {-0.7f, 2.2f, 0.6f}, Trunk);
    shape.Box({0.7f, 0.12f, -0.6f}, {0.85f, 2.2f, 0.6f}, Trunk);
    shape.Box({-0.7f, 0.12f, -0.6f}, {0.7f, 2.2f, -0.48f}, inside);
    shape.Box({-0.87f, 0.05f, -0.64f}, {0.87f, 0.2f, 0.64f}, Gold);
    shape.Box({-0.85f, 2.14f, -0.6f}, {0.85f, 2.34f, 0.6f}, Trunk, 0.05f);
    shape.Box({-0.87f, 2.14f, 0.56f}, {0.87f, 2.34f, 0.66f}, Gold);
    for (int i = 0; i < 5; ++i) { // draws lamps as on a theatre stage
        const float x = float(i) * 0.37f - 0.74f;
        shape.Cylinder({x, 2.24f, 0.66f}, {x, 2.24f, 0.74f}, 0.075f, lamp, 7);
    }
    for (const float side : {-1.f, 1.f}) {
        shape.Box({side * 0.85f - 0.04f, 0.16f, 0.54f}, {side * 0.85f + 0.04f, 2.16f, 0.66f}, Gold);
        for (int i = 0; i < 5; ++i) {
            const float y = 0.42f + float(i) * 0.4f;
            shape.Cylinder({side * 0.85f, y, 0.66f}, {side * 0.85f, y, 0.73f}, 0.06f, lamp, 7);
        }
        for (const float up : {0.55f, 1.7f})
            shape.Box({side * 0.85f - 0.05f, up, -0.64f}, {side * 0.85f + 0.05f, up + 0.16f, 0.5f}, Gold);
        shape.Box({side * 0.62f - 0.16f, -0.02f, -0.5f}, {side * 0.62f + 0.16f, 0.08f, 0.5f}, Ink);
        // a side of the locker's handle
        shape.Cylinder({side * 0.55f, 2.3f, 0}, {side * 0.2f, 2.62f, 0}, 0.045f, Gold, 5);
    }
    shape.Cylinder({-0.2f, 2.62f, 0}, {0.2f, 2.62f, 0}, 0.045f, Gold, 5);
}

void DrawLockerDoor(Shape& shape, Dice&) // the door's origin is in its middle, because the door flies off
{
    const Paint glass{0xFFF2C8, 1}, frame = Shade(Hatch, 0.72f);
    shape.BoxOutline({-0.7f, -0.95f, -0.05f}, {0.7f, 0.86f, 0.04f}, 0.03f, Ink);
    shape.Box({-0.7f, -0.97f, -0.05f}, {0.7f, 0.97f, 0.05f}, frame, 0.02f);
    for (int i = 0; i < 4; ++i) // draws the planks of the door
        shape.Box({float(i) * 0.31f - 0.61f, -0.88f, 0.02f}, {float(i) * 0.31f - 0.32f, 0.88f, 0.08f},
                  Shade(Hatch, i % 2 ? 0.94f : 1.06f));
    shape.Box({-0.46f, 0.28f, 0.06f}, {0.46f, 0.78f, 0.12f}, Gold, 0.03f);
    shape.Box({-0.34f, 0.38f, 0.08f}, {0.34f, 0.68f, 0.14f}, glass);
    std::vector<Vec3> star;
    for (int i = 0; i < 10; ++i) {
        const float angle = float(i) * engine::Pi / 5, out = i % 2 ? 0.15f : 0.34f;
        star.push_back({std::sin(angle) * out, -0.36f + std::cos(angle) * out, 0.1f});
    }
    for (size_t i = 0; i < star.size(); ++i)
        shape.Face({Vec3{0, -0.36f, 0.16f}, star[(i + 1) % star.size()], star[i]}, i % 2 ? Gold : Shade(Gold, 1.2f));
    shape.Cylinder({0.56f, -0.02f, 0.1f}, {0.56f, 0.22f, 0.1f}, 0.05f, White, 5); // the door handle
}

}
