#include "pack/pieces.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace pack {

using namespace engine;

// Fronts look along +z. Everything is cold and dull but for what glows: figures must stay the brightest things.
namespace {

const Paint Street = 0x2E343F, Pavement = 0x4A5361, Concrete = 0x5B6472, Wood = 0x6E5643, Leaves = 0x4F6B4A;
const Paint Dark = 0x23272F, Steel = 0x6B7583, Glass = 0x39465A, Rust = 0x6B4B3F, Chalk = 0x8A93A0;
const Paint LitWindow{0xFFC978, 0.85f}, ColdWindow{0x9FC4D8, 0.35f};

// ---- Ground ----

void Litter(Shape& shape, Dice& dice, Vec2 half, int heaps) // leaves, paper, cans, shells
{
    for (int i = 0; i < heaps; ++i) {
        const Vec2 at{dice.Roll(-half.X, half.X), dice.Roll(-half.Y, half.Y)};
        if (dice.Chance(0.3f)) {
            const float turn = dice.Roll(0, 180);
            shape.Set({at.X, 0, at.Y}, turn);
            shape.Plate({-0.17f, -0.12f}, {0.17f, 0.12f}, -0.006f, Bright(Chalk, dice.Roll(0.72f, 0.95f)));
            for (const float row : {-0.06f, 0.f, 0.06f})
                shape.Plate({-0.13f, row - 0.012f}, {0.12f, row + 0.012f}, -0.003f, Bright(Chalk, 0.5f));
            shape.Set({});
            continue;
        }
        const Paint colour = dice.One({0x4F5A42, 0x655A40, 0x6B5440});
        for (int k = 0; k < 5; ++k) {
            const Vec2 off{dice.Roll(-0.6f, 0.6f), dice.Roll(-0.6f, 0.6f)};
            shape.Spot(at + off, {dice.Roll(0.05f, 0.11f), dice.Roll(0.05f, 0.11f)}, -0.007f,
                       Bright(colour, dice.Roll(0.85f, 1.1f)), dice, 4);
        }
    }
}

void DrawGround(Shape& shape, Dice& dice) // 20 × 20 m of slabs
{
    shape.Plate({-10, -10}, {10, 10}, -0.04f, Bright(Pavement, 0.8f));
    const auto slab = [&](Vec2 low, float size) {
        const Vec2 gap{0.025f, 0.025f};
        shape.Plate(low + gap, low + Vec2{size, size} - gap, -0.03f, Bright(Pavement, dice.Roll(0.92f, 1.06f)));
    };
    for (int x = 0; x < 10; ++x) {
        for (int z = 0; z < 10; ++z) {
            const Vec2 low{float(x) * 2 - 10, float(z) * 2 - 10};
            if (dice.Chance(0.03f)) { // gone: earth and weeds
                for (int i = 0; i < 4; ++i)
                    shape.Spot(low + Vec2{dice.Roll(0.4f, 1.6f), dice.Roll(0.4f, 1.6f)}, {0.22f, 0.16f}, -0.025f,
                               Bright(Leaves, dice.Roll(0.7f, 0.95f)), dice, 5);
            } else if (dice.Chance(0.22f)) { // four small ones
                for (const Vec2 at : {Vec2{0, 0}, Vec2{1, 0}, Vec2{0, 1}, Vec2{1, 1}}) slab(low + at, 1);
            } else {
                slab(low, 2);
                if (!dice.Chance(0.1f)) continue; // cracked, and bent on its way
                const float from = dice.Roll(0.3f, 1.7f), middle = dice.Roll(0.4f, 1.6f), to = dice.Roll(0.3f, 1.7f);
                for (const auto& [begin, end, z0] : {std::array{from, middle, 0.f}, {middle, to, 1.f}}) {
                    shape.Face({{low.X + begin, -0.026f, low.Y + z0},
                                {low.X + end, -0.026f, low.Y + z0 + 1},
                                {low.X + end + 0.04f, -0.026f, low.Y + z0 + 1},
                                {low.X + begin + 0.04f, -0.026f, low.Y + z0}},
                               Bright(Pavement, 0.74f));
                }
            }
        }
    }
    for (int i = 0; i < 4; ++i) { // old stains
        const Vec2 at{dice.Roll(-8, 8), dice.Roll(-8, 8)}, size{dice.Roll(0.5f, 1.3f), dice.Roll(0.4f, 1)};
        shape.Spot(at, size, -0.024f, Bright(Pavement, 0.88f), dice, 11);
        shape.Spot(at, size * 0.6f, -0.023f, Bright(Pavement, 0.81f), dice, 9);
    }
    for (int i = 0; i < 14; ++i) { // weeds between the slabs
        const Vec2 at{float(dice.Pick(9)) * 2 - 8, dice.Roll(-9.5f, 9.5f)};
        shape.Spot(at, {0.07f, dice.Roll(0.12f, 0.3f)}, -0.02f, Bright(Leaves, dice.Roll(0.75f, 1)), dice, 6);
    }
    Litter(shape, dice, {9, 9}, 9);
}

void DrawStreet(Shape& shape, Dice& dice) // 8 m wide, 20 m long; its lines end where another street crosses
{
    constexpr int columns = 6, rows = 15;
    Vec3 at[columns + 1][rows + 1];
    Paint tone[columns + 1][rows + 1] = {};
    for (int x = 0; x <= columns; ++x) {
        for (int z = 0; z <= rows; ++z) {
            const bool isEdge = x == 0 || x == columns || z == 0 || z == rows;
            const float shift = isEdge ? 0 : 0.4f;
            at[x][z] = {float(x) * 8 / columns - 4 + dice.Roll(-shift, shift), -0.02f,
                        float(z) * 20 / rows - 10 + dice.Roll(-shift, shift)};
            tone[x][z] = Bright(Street, isEdge ? 0.98f : dice.Roll(0.88f, 1.13f));
        }
    }
    for (int x = 0; x < columns; ++x) { // worn asphalt, lighter here and darker there
        for (int z = 0; z < rows; ++z) {
            const Vec3 corners[] = {at[x][z], at[x][z + 1], at[x + 1][z + 1], at[x + 1][z]};
            const Paint paints[] = {tone[x][z], tone[x][z + 1], tone[x + 1][z + 1], tone[x + 1][z]};
            shape.Face(corners, paints);
        }
    }
    for (int i = 0; i < 3; ++i) { // mended places
        const Vec2 middle{dice.Roll(-2.8f, 2.8f), dice.Roll(-8.5f, 8.5f)};
        const Vec2 size{dice.Roll(0.35f, 0.9f), dice.Roll(0.5f, 1.5f)};
        shape.Plate(middle - size, middle + size, -0.017f, Bright(Street, dice.Roll(0.87f, 0.94f)));
    }
    for (int i = 0; i < 4; ++i) { // cracks
        Vec2 from{dice.Roll(-3.4f, 3.4f), dice.Roll(-9, 9)};
        for (int k = 0; k < 4; ++k) {
            const Vec2 to = from + Vec2{dice.Roll(-0.5f, 0.5f), dice.Roll(0.25f, 0.7f)};
            if (std::abs(to.X) > 3.9f || to.Y > 9.9f) break;
            shape.Face({{from.X, -0.016f, from.Y},
                        {to.X, -0.016f, to.Y},
                        {to.X + 0.045f, -0.016f, to.Y},
                        {from.X + 0.045f, -0.016f, from.Y}},
                       Bright(Street, 0.68f));
            from = to;
        }
    }
    const auto line = [&](Vec2 low, Vec2 high, float worn) {
        if (!shape.IsOnStreet((low + high) * 0.5f)) shape.Plate(low, high, -0.012f, Bright(Chalk, worn));
    };
    for (int i = 0; i < 20; ++i) {
        const float from = float(i) - 10;
        for (const float side : {-3.6f, 3.6f}) line({side - 0.05f, from}, {side + 0.05f, from + 1}, 0.66f);
        for (const int way : {-1, 1}) { // zebra stripes where the crossing begins
            const float middle = from + 0.5f;
            if (shape.IsOnStreet({0, middle}) || !shape.IsOnStreet({0, middle + float(way) * 2.4f})) continue;
            if (shape.IsOnStreet({0, middle + float(way) * 1.4f})) continue;
            for (float x = -2.7f; x < 2.8f; x += 0.9f)
                line({x - 0.24f, middle - 1}, {x + 0.24f, middle + 1}, dice.Roll(0.58f, 0.74f));
        }
    }
    for (int i = 0; i < 5; ++i) { // the broken line in the middle
        const float from = float(i) * 4 - 9.2f;
        if (!shape.IsOnStreet({0, from - 3}) && !shape.IsOnStreet({0, from + 5}))
            line({-0.08f, from}, {0.08f, from + 2}, dice.Roll(0.62f, 0.8f));
    }
    const Vec2 lid{dice.Roll(-2.6f, 2.6f), dice.Roll(-7, 7)};
    shape.Prism({lid.X, -0.1f, lid.Y}, 0.44f, 0.44f, 0.088f, 10, Bright(Street, 0.7f));
    shape.Prism({lid.X, -0.1f, lid.Y}, 0.37f, 0.37f, 0.092f, 10, Bright(Steel, 0.6f));
    for (float side = -0.2f; side < 0.3f; side += 0.2f)
        shape.Plate({lid.X - 0.24f, lid.Y + side - 0.03f}, {lid.X + 0.24f, lid.Y + side + 0.03f}, -0.006f,
                    Bright(Steel, 0.42f));
    if (dice.Chance(0.7f)) { // somebody braked hard
        const float x = dice.Roll(-2.8f, 1), from = dice.Roll(-9, 2), bend = dice.Roll(-0.8f, 0.8f);
        for (const float wheel : {0.f, 1.5f}) {
            shape.Face({{x + wheel, -0.011f, from},
                        {x + wheel + bend, -0.011f, from + 5},
                        {x + wheel + bend + 0.03f, -0.011f, from + 5},
                        {x + wheel + 0.14f, -0.011f, from}},
                       Bright(Street, 0.9f));
        }
    }
    Litter(shape, dice, {3.8f, 9.5f}, 5);
}

void DrawKerb(Shape& shape, Dice& dice) // 10 m of stones along z, with a gutter on its left; open at crossings
{
    for (int i = 0; i < 10; ++i) {
        const float from = float(i) - 5;
        if (shape.IsOnStreet({0, from + 0.5f})) continue;
        shape.Box({-0.14f, -0.05f, from + 0.015f}, {0.14f, dice.Roll(0.06f, 0.08f), from + 0.985f},
                  Bright(Concrete, dice.Roll(1, 1.16f)), 0.02f);
    }
    const float drain = dice.Roll(-4, 4);
    if (shape.IsOnStreet({0, drain})) return;
    shape.Plate({-0.62f, drain - 0.4f}, {-0.18f, drain + 0.4f}, -0.01f, Dark);
    for (int i = 0; i < 5; ++i) {
        const float z = drain - 0.34f + float(i) * 0.16f;
        shape.Plate({-0.6f, z}, {-0.2f, z + 0.07f}, -0.008f, Bright(Steel, 0.7f));
    }
}

void DrawPier(Shape& shape, Dice& dice) // planks, 4 × 20 m, with 20 × 20 m of water below
{
    const Paint water = 0x24384A;
    shape.Plate({-10, -10}, {10, 10}, -1.1f, water);
    for (int i = 0; i < 26; ++i) { // ripples
        const Vec2 at{dice.Roll(-9, 8), dice.Roll(-9.5f, 9.5f)};
        const float length = dice.Roll(0.5f, 1.8f);
        shape.Plate({at.X, at.Y}, {std::min(at.X + length, 10.f), at.Y + 0.08f}, -1.08f,
                    Bright(water, dice.Roll(1.2f, 1.6f)));
    }
    for (int i = 0; i < 40; ++i) {
        const float from = float(i) * 0.5f - 10, end = dice.Roll(0, 0.12f);
        shape.Box({-2 - end, -0.14f, from + 0.02f}, {2 + dice.Roll(0, 0.12f), 0, from + 0.47f},
                  Bright(Wood, dice.Roll(0.82f, 1.1f)));
    }
    for (const float x : {-2.f, 2.f}) {
        for (const float z : {-9.6f, -5.f, 0.f, 5.f, 9.6f})
            shape.Prism({x, -1, z}, 0.14f, 0.13f, 1.5f, 6, Bright(Wood, 0.7f));
    }
}

// ---- Houses ----

struct Front {
    int Floors;
    float Width; // of the wall, its middle at x = 0
    bool HasShop;
};

void DrawWindows(Shape& shape, Dice& dice, const Front& front, Paint wall) // on the plane z = 0
{
    const int count = int(front.Width / 1.9f);
    const float gap = front.Width / float(count);
    for (int floor = front.HasShop ? 1 : 0; floor < front.Floors; ++floor) {
        const float low = 0.95f + float(floor) * 2.7f;
        shape.Box({-front.Width / 2, low - 0.36f, 0}, {front.Width / 2, low - 0.26f, 0.07f}, Bright(wall, 1.12f));
        for (int i = 0; i < count; ++i) {
            const float x = (float(i) + 0.5f) * gap - front.Width / 2;
            const bool isBoarded = dice.Chance(0.16f), isLit = !isBoarded && dice.Chance(0.3f);
            shape.Box({x - 0.56f, low - 0.08f, 0}, {x + 0.56f, low + 1.42f, 0.06f}, Bright(wall, 0.7f));
            shape.Box({x - 0.46f, low + 0.02f, 0}, {x + 0.46f, low + 1.32f, 0.075f},
                      isLit                ? LitWindow
                      : dice.Chance(0.25f) ? ColdWindow
                                           : Glass);
            shape.Box({x - 0.03f, low, 0}, {x + 0.03f, low + 1.32f, 0.09f}, Bright(wall, 0.62f));
            shape.Box({x - 0.66f, low - 0.16f, 0}, {x + 0.66f, low - 0.06f, 0.2f}, Bright(Concrete, 1.05f));
            if (!isBoarded) continue;
            for (int k = 0; k < 3; ++k) {
                const float y = low + 0.14f + float(k) * 0.42f, tilt = dice.Roll(-0.12f, 0.12f);
                shape.Face({{x - 0.62f, y - tilt, 0.12f},
                            {x - 0.62f, y + 0.24f - tilt, 0.12f},
                            {x + 0.62f, y + 0.24f + tilt, 0.12f},
                            {x + 0.62f, y + tilt, 0.12f}},
                           Bright(Wood, dice.Roll(0.85f, 1.1f)));
            }
        }
    }
}

void DrawShop(Shape& shape, Dice& dice, float width) // on the plane z = 0
{
    const Paint cloth = dice.One({0x7A4A44, 0x476A6B, 0x8A6A3E, 0x55607E});
    const bool isLit = dice.Chance(0.55f);
    shape.Box({-width / 2 + 0.4f, 0.1f, 0}, {width / 2 - 0.4f, 2.5f, 0.05f}, Dark);
    shape.Box({-width / 2 + 0.6f, 0.5f, 0}, {0.7f, 2.2f, 0.08f}, isLit ? Paint{0xFFB866, 0.7f} : Glass);
    shape.Box({1, 0.05f, 0}, {2.1f, 2.2f, 0.09f}, Bright(Wood, 0.9f));
    shape.Box({1.15f, 1.1f, 0}, {1.95f, 2.05f, 0.1f}, isLit ? LitWindow : Glass);
    const int stripes = int(width / 0.6f);
    for (int i = 0; i < stripes; ++i) { // the awning
        const float step = (width - 0.5f) / float(stripes), x = float(i) * step - width / 2 + 0.25f;
        const Paint stripe = i & 1 ? cloth : Bright(Chalk, 0.92f);
        shape.Face({{x, 2.35f, 1.15f}, {x, 2.95f, 0.02f}, {x + step, 2.95f, 0.02f}, {x + step, 2.35f, 1.15f}},
                   stripe);
        shape.Face({{x + step, 2.12f, 1.15f}, {x, 2.12f, 1.15f}, {x, 2.35f, 1.15f}, {x + step, 2.35f, 1.15f}},
                   Bright(stripe, 0.85f));
        shape.Face({{x, 2.34f, 1.15f}, {x + step, 2.34f, 1.15f}, {x + step, 2.94f, 0.02f}, {x, 2.94f, 0.02f}},
                   Bright(stripe, 0.5f));
    }
}

void DrawFlatRoof(Shape& shape, Dice& dice, float x, float z, float height, Paint wall)
{
    const Paint edge = Bright(wall, 0.82f), floor = Bright(Concrete, 0.72f);
    shape.Box({-x, height, -z}, {x, height + 0.06f, z}, floor);
    for (const float side : {-1.f, 1.f}) {
        shape.Box({side * x - 0.16f, height - 0.1f, -z - 0.16f}, {side * x + 0.16f, height + 0.45f, z + 0.16f}, edge);
        shape.Box({-x, height - 0.1f, side * z - 0.16f}, {x, height + 0.45f, side * z + 0.16f}, edge);
    }
    const Vec2 at{dice.Roll(-x + 1.4f, x - 1.4f), dice.Roll(-z + 1.4f, z - 1.4f)};
    if (dice.Chance(0.5f)) { // a water tank
        shape.Prism({at.X, height, at.Y}, 0.85f, 0.85f, 0.5f, 4, Bright(Steel, 0.6f));
        shape.Prism({at.X, height + 0.5f, at.Y}, 0.95f, 0.92f, 1.5f, 9, Bright(Wood, 0.95f));
        shape.Prism({at.X, height + 2, at.Y}, 1.05f, 0, 0.6f, 9, Bright(Wood, 0.7f));
    } else { // air conditioning
        shape.Box({at.X - 0.8f, height, at.Y - 0.6f}, {at.X + 0.8f, height + 0.9f, at.Y + 0.6f}, Bright(Steel, 0.95f),
                  0.05f);
        shape.Prism({at.X, height + 0.9f, at.Y}, 0.45f, 0.45f, 0.06f, 8, Dark);
    }
    const float pipe = dice.Roll(-x + 0.8f, x - 0.8f);
    shape.Rod({pipe, height, -z + 0.8f}, {pipe, height + 1.1f, -z + 0.8f}, 0.12f, Bright(Steel, 0.8f));
}

void DrawGable(Shape& shape, Dice& dice, float x, float z, float height, Paint wall)
{
    const Paint tiles = dice.One({0x5A464A, 0x4A5266, 0x59504A});
    const float top = height + 2.1f, over = 0.45f, eaves = height - 0.25f;
    shape.Face({{-x, height, z}, {0, top - 0.1f, z}, {x, height, z}}, wall);
    shape.Face({{x, height, -z}, {0, top - 0.1f, -z}, {-x, height, -z}}, wall);
    constexpr int rows = 5;
    for (int i = 0; i < rows; ++i) { // rows of tiles, each a little over the next
        const float from = float(i) / rows, to = float(i + 1) / rows;
        const float low = Lerp(eaves, top, from), high = Lerp(eaves, top, to) + 0.05f;
        const float out = Lerp(x + over, 0.f, from), in = Lerp(x + over, 0.f, to);
        const Paint row = Bright(tiles, dice.Roll(0.92f, 1.08f));
        shape.Face({{-out, low, -z - over}, {-out, low, z + over}, {-in, high, z + over}, {-in, high, -z - over}},
                   row);
        shape.Face({{out, low, z + over}, {out, low, -z - over}, {in, high, -z - over}, {in, high, z + over}},
                   Bright(row, 0.92f));
    }
    for (const float side : {-1.f, 1.f}) { // the boards below the edge
        const float end = side * (z + over);
        const Vec3 a{-x - over, eaves - 0.16f, end}, b{-x - over, eaves, end}, c{0, top + 0.05f, end},
            d{0, top - 0.12f, end};
        const Vec3 e{x + over, eaves, end}, f{x + over, eaves - 0.16f, end};
        if (side > 0)
            shape.Face({b, a, d, c}, Bright(Chalk, 0.8f)), shape.Face({c, d, f, e}, Bright(Chalk, 0.8f));
        else
            shape.Face({a, b, c, d}, Bright(Chalk, 0.8f)), shape.Face({d, c, e, f}, Bright(Chalk, 0.8f));
    }
    const float z0 = dice.Roll(-z + 1, z - 1);
    shape.Box({x * 0.45f - 0.35f, height, z0 - 0.35f}, {x * 0.45f + 0.35f, top + 0.6f, z0 + 0.35f}, Rust);
    shape.Box({x * 0.45f - 0.43f, top + 0.6f, z0 - 0.43f}, {x * 0.45f + 0.43f, top + 0.75f, z0 + 0.43f},
              Bright(Concrete, 0.8f));
}

void DrawHouse(Shape& shape, Dice& dice) // 9 × 8 m, two or three floors
{
    const Paint wall = dice.One({0x66707F, 0x6F6A6B, 0x5D6B76, 0x75706A, 0x5F6672});
    const int floors = 2 + dice.Pick(2);
    const float x = 4.5f, z = 4, height = 0.5f + float(floors) * 2.7f;
    const bool hasShop = dice.Chance(0.6f);
    shape.Box({-x - 0.08f, 0, -z - 0.08f}, {x + 0.08f, 0.45f, z + 0.08f}, Bright(Concrete, 0.8f));
    shape.Box({-x, 0.4f, -z}, {x, height, z}, wall);
    shape.Set({0, 0, z});
    DrawWindows(shape, dice, {floors, 2 * x, true}, wall);
    if (hasShop) {
        DrawShop(shape, dice, 2 * x);
    } else { // the door with its steps, and two windows
        shape.Box({-0.75f, 0, 0}, {0.75f, 2.5f, 0.08f}, Bright(wall, 0.65f));
        shape.Box({-0.55f, 0.3f, 0}, {0.55f, 2.3f, 0.12f}, dice.One({0x4A5F58, 0x6B4B3F, 0x4B5570}));
        shape.Box({-0.35f, 1.5f, 0}, {0.35f, 2.1f, 0.14f}, LitWindow);
        shape.Box({-1.1f, 0, 0}, {1.1f, 0.16f, 1}, Bright(Concrete, 1.05f));
        shape.Box({-0.9f, 0.16f, 0}, {0.9f, 0.32f, 0.6f}, Bright(Concrete, 1.05f));
        shape.Box({-1, 2.6f, 0}, {1, 2.74f, 0.9f}, Bright(wall, 0.8f));
        for (const float side : {-2.9f, 2.9f}) {
            shape.Box({side - 0.7f, 0.85f, 0}, {side + 0.7f, 2.25f, 0.06f}, Bright(wall, 0.7f));
            shape.Box({side - 0.58f, 0.95f, 0}, {side + 0.58f, 2.15f, 0.08f}, dice.Chance(0.5f) ? LitWindow : Glass);
        }
    }
    shape.Set({0, 0, -z}, 180);
    DrawWindows(shape, dice, {floors, 2 * x, false}, wall);
    shape.Set({x, 0, 0}, 90);
    DrawWindows(shape, dice, {floors, 2 * z, false}, wall);
    shape.Set({-x, 0, 0}, -90);
    DrawWindows(shape, dice, {floors, 2 * z, false}, wall);
    shape.Set({});
    if (dice.Chance(0.6f))
        DrawFlatRoof(shape, dice, x, z, height, wall);
    else
        DrawGable(shape, dice, x, z, height, wall);
}

void DrawWall(Shape& shape, Dice& dice) // 6 m of bricks along x
{
    shape.Box({-3, 0, -0.18f}, {3, 2.2f, 0.18f}, Concrete);
    for (int row = 0; row < 5; ++row) {
        for (int i = 0; i < 6; ++i) {
            if (!dice.Chance(0.45f)) continue;
            const float x = float(i) - 3 + (row & 1 ? 0.3f : 0), y = 0.2f + float(row) * 0.4f;
            shape.Box({x + 0.05f, y, -0.21f}, {std::min(x + 0.85f, 3.f), y + 0.3f, 0.21f},
                      Bright(Concrete, dice.Roll(0.86f, 1.08f)));
        }
    }
    shape.Box({-3.1f, 2.2f, -0.28f}, {3.1f, 2.36f, 0.28f}, Bright(Concrete, 1.12f));
}

void DrawFence(Shape& shape, Dice& dice) // 6 m of wire along x
{
    for (int i = 0; i < 4; ++i) shape.Prism({float(i) * 2 - 3, 0, 0}, 0.07f, 0.07f, 2.1f, 5, Bright(Steel, 0.8f));
    for (const float y : {0.25f, 1.15f, 2.f}) shape.Rod({-3, y, 0}, {3, y, 0}, 0.035f, Steel, 4);
    for (int i = 0; i < 24; ++i) { // the mesh, a little torn
        if (dice.Chance(0.07f)) continue;
        const float x = float(i) * 0.25f - 3;
        shape.Rod({x, 0.25f, 0}, {std::min(x + 0.9f, 3.f), x + 0.9f > 3 ? 0.25f + 1.75f * (3 - x) / 0.9f : 2, 0},
                  0.012f, Bright(Steel, 0.9f), 3);
    }
}

// ---- On the street ----

void DrawWheels(Shape& shape, float x, float z, float radius)
{
    for (const float side : {-1.f, 1.f}) {
        for (const float end : {-1.f, 1.f}) {
            const Vec3 at{side * x, radius, end * z};
            shape.Rod(at - Vec3{side * 0.24f, 0, 0}, at, radius, Paint(0x1D2027), 9);
            shape.Rod(at, at + Vec3{side * 0.03f, 0, 0}, radius * 0.55f, Bright(Steel, 0.9f), 7);
        }
    }
}

void DrawCar(Shape& shape, Dice& dice) // its front looks along +z
{
    const Paint body = dice.One({0x54687C, 0x74504B, 0x66705F, 0x7F7B70, 0x4C5468}), dark = Bright(body, 0.78f);
    DrawWheels(shape, 0.88f, 1.35f, 0.34f);
    shape.Box({-0.9f, 0.32f, -2.1f}, {0.9f, 0.62f, 2.1f}, dark);
    shape.Box({-0.92f, 0.6f, -2.12f}, {0.92f, 0.98f, 2.12f}, body, 0.07f);
    shape.Box({-0.82f, 0.96f, -1.55f}, {0.82f, 1.5f, 0.85f}, Glass, 0.2f); // windows all round
    shape.Box({-0.66f, 1.46f, -1.37f}, {0.66f, 1.56f, 0.66f}, body, 0.05f);
    for (const float side : {-0.74f, 0.74f})
        shape.Box({side - 0.05f, 0.96f, -0.4f}, {side + 0.05f, 1.48f, -0.24f}, body, 0.02f);
    const bool isOn = dice.Chance(0.35f); // somebody left in a hurry
    for (const float side : {-0.62f, 0.62f}) {
        shape.Box({side - 0.2f, 0.66f, 2}, {side + 0.2f, 0.86f, 2.14f},
                  isOn ? Paint{0xFFE9C4, 1} : Bright(Chalk, 1.1f));
        shape.Box({side - 0.2f, 0.66f, -2.14f}, {side + 0.2f, 0.84f, -2}, Paint(0x7A3A38, isOn ? 0.5f : 0));
    }
    shape.Box({-0.94f, 0.36f, 2.02f}, {0.94f, 0.54f, 2.24f}, Bright(Steel, 0.75f));
    shape.Box({-0.94f, 0.36f, -2.24f}, {0.94f, 0.54f, -2.02f}, Bright(Steel, 0.75f));
    shape.Box({-0.4f, 0.68f, 2.05f}, {0.4f, 0.82f, 2.15f}, Dark);
    for (int i = 0; i < 3; ++i) { // rust
        const Vec2 at{dice.Roll(-0.6f, 0.6f), dice.Roll(1, 1.9f)};
        shape.Spot(at, {dice.Roll(0.08f, 0.2f), dice.Roll(0.08f, 0.2f)}, 0.985f, Rust, dice, 6);
    }
}

void DrawBus(Shape& shape, Dice& dice)
{
    const Paint body = dice.One({0x75684F, 0x566B7A, 0x6E514C}), band = Bright(Chalk, 0.95f);
    shape.Set({0, 0, -2.9f});
    DrawWheels(shape, 1.2f, 0.01f, 0.48f);
    shape.Set({0, 0, 2.9f});
    DrawWheels(shape, 1.2f, 0.01f, 0.48f);
    shape.Set({});
    shape.Box({-1.25f, 0.4f, -4.9f}, {1.25f, 1.3f, 4.9f}, body);
    shape.Box({-1.27f, 1.16f, -4.92f}, {1.27f, 1.32f, 4.92f}, band);
    shape.Box({-1.22f, 1.3f, -4.85f}, {1.22f, 2.35f, 4.85f}, Glass, 0.03f);
    for (int i = 0; i <= 7; ++i) {
        const float z = float(i) * 1.38f - 4.83f;
        shape.Box({-1.25f, 1.3f, z - 0.07f}, {1.25f, 2.35f, z + 0.07f}, Bright(body, 0.9f));
    }
    shape.Box({-1.27f, 2.33f, -4.92f}, {1.27f, 2.72f, 4.92f}, body, 0.1f);
    shape.Box({-0.7f, 2.7f, -2.6f}, {0.7f, 2.95f, -0.9f}, Bright(Steel, 0.9f), 0.08f);
    shape.Box({-0.7f, 2.7f, 1.3f}, {0.7f, 2.86f, 2.6f}, Bright(body, 0.8f), 0.08f);
    shape.Box({-0.9f, 2.38f, 4.85f}, {0.9f, 2.64f, 4.97f}, Paint{0xFFB347, 0.8f}); // the sign still shines
    for (const float side : {-0.9f, 0.9f}) {
        shape.Box({side - 0.2f, 0.7f, 4.8f}, {side + 0.2f, 0.92f, 4.95f}, Bright(Chalk, 1.1f));
        shape.Box({side - 0.2f, 0.7f, -4.95f}, {side + 0.2f, 0.92f, -4.8f}, Paint(0x7A3A38));
    }
}

void DrawBarrier(Shape& shape, Dice& dice) // concrete, 2.4 m along x, with a faded band
{
    const Paint stone = Bright(Concrete, dice.Roll(1.08f, 1.2f));
    shape.Box({-1.2f, 0, -0.34f}, {1.2f, 0.28f, 0.34f}, stone, 0.05f);
    shape.Box({-1.18f, 0.26f, -0.26f}, {1.18f, 0.86f, 0.26f}, stone, 0.08f);
    for (int i = 0; i < 4; ++i) {
        const float x = float(i) * 0.58f - 1.08f;
        for (const float side : {-1.f, 1.f}) {
            const float z0 = side * 0.238f, z1 = side * 0.212f;
            const Vec3 a{x, 0.5f, z0}, b{x + 0.14f, 0.74f, z1}, c{x + 0.42f, 0.74f, z1}, d{x + 0.28f, 0.5f, z0};
            if (side > 0)
                shape.Face({d, c, b, a}, Paint(0x9A7A45));
            else
                shape.Face({a, b, c, d}, Paint(0x9A7A45));
        }
    }
}

void DrawCrate(Shape& shape, Dice& dice)
{
    const Paint board = Bright(Wood, dice.Roll(0.95f, 1.15f)), frame = Bright(board, 0.75f);
    const float turn = dice.Roll(-12, 12);
    shape.Set({}, turn);
    shape.Box({-0.5f, 0, -0.5f}, {0.5f, 0.98f, 0.5f}, board);
    for (const float a : {-0.46f, 0.46f}) {
        for (const float b : {-0.46f, 0.46f}) {
            shape.Box({a - 0.08f, 0, b - 0.08f}, {a + 0.08f, 1, b + 0.08f}, frame);
            shape.Box({a - 0.08f, 0.5f + b - 0.06f, -0.54f}, {a + 0.08f, 0.5f + b + 0.06f, 0.54f}, frame);
            shape.Box({-0.54f, 0.5f + b - 0.06f, a - 0.08f}, {0.54f, 0.5f + b + 0.06f, a + 0.08f}, frame);
        }
    }
    if (!dice.Chance(0.4f)) return;
    shape.Set({dice.Roll(-0.1f, 0.1f), 1, dice.Roll(-0.1f, 0.1f)}, turn + 25);
    shape.Box({-0.35f, 0, -0.35f}, {0.35f, 0.6f, 0.35f}, Bright(board, 0.9f));
    shape.Box({-0.38f, 0.24f, -0.38f}, {0.38f, 0.36f, 0.38f}, frame);
}

void DrawBarrel(Shape& shape, Dice& dice)
{
    const Paint tin = dice.One({0x5E7270, 0x7A5348, 0x7B7464, 0x52617A});
    shape.Prism({}, 0.34f, 0.34f, 0.98f, 10, tin);
    for (const float y : {0.3f, 0.62f, 0.94f}) shape.Prism({0, y, 0}, 0.37f, 0.37f, 0.07f, 10, Bright(tin, 0.8f));
    shape.Prism({0.14f, 1, 0.1f}, 0.06f, 0.06f, 0.04f, 6, Dark);
}

void DrawLamp(Shape& shape, Dice& dice) // its arm reaches along +z
{
    const Paint iron = 0x3B424E;
    shape.Prism({}, 0.2f, 0.15f, 0.45f, 6, iron);
    shape.Prism({0, 0.4f, 0}, 0.085f, 0.06f, 4.4f, 6, iron);
    shape.Rod({0, 4.75f, 0}, {0, 5.05f, 0.55f}, 0.05f, iron);
    shape.Rod({0, 5.05f, 0.55f}, {0, 5.05f, 1.35f}, 0.05f, iron);
    shape.Box({-0.2f, 4.96f, 1.05f}, {0.2f, 5.12f, 1.75f}, iron, 0.04f);
    shape.Box({-0.15f, 4.88f, 1.12f}, {0.15f, 4.97f, 1.68f}, Paint{0xFFD79A, 1});
}

void DrawSign(Shape& shape, Dice& dice)
{
    shape.Rod({0, 0, 0}, {0.06f, 2.3f, 0}, 0.04f, Bright(Steel, 0.85f));
    const Paint face = dice.One({0x4F6F86, 0x8A7444, 0x7A4E48});
    shape.Set({0.06f, 1.95f, 0.05f}, 0, dice.Roll(-6, 6));
    shape.Box({-0.48f, -0.36f, 0}, {0.48f, 0.36f, 0.05f}, Chalk);
    shape.Box({-0.42f, -0.3f, 0.01f}, {0.42f, 0.3f, 0.065f}, face);
    shape.Box({-0.28f, -0.03f, 0.02f}, {0.16f, 0.05f, 0.08f}, Chalk);
    shape.Face({{0.12f, 0.16f, 0.085f}, {0.3f, 0.01f, 0.085f}, {0.12f, -0.14f, 0.085f}}, Chalk);
    shape.Face({{0.12f, -0.14f, 0.085f}, {0.3f, 0.01f, 0.085f}, {0.12f, 0.16f, 0.085f}}, Chalk);
}

// ---- Yard and nature ----

void DrawTree(Shape& shape, Dice& dice)
{
    const float height = dice.Roll(1.7f, 2.3f);
    const Paint bark = Bright(Wood, 0.72f), leaves = Bright(Leaves, dice.Roll(0.85f, 1.05f));
    shape.Plate({-0.85f, -0.85f}, {0.85f, 0.85f}, -0.012f, Bright(Concrete, 0.82f));
    shape.Plate({-0.72f, -0.72f}, {0.72f, 0.72f}, -0.01f, Paint(0x3F3A36));
    shape.Prism({}, 0.26f, 0.14f, height, 6, bark);
    shape.Rod({0, height * 0.7f, 0}, {0.7f, height + 0.6f, 0.2f}, 0.07f, bark);
    shape.Ball({0, height + 1, 0}, {1.35f, 1.15f, 1.35f}, leaves, dice, 0.16f);
    shape.Ball({0.8f, height + 0.6f, 0.35f}, {0.8f, 0.7f, 0.8f}, Bright(leaves, 0.9f), dice, 0.16f);
    shape.Ball({-0.65f, height + 0.75f, -0.45f}, {0.85f, 0.75f, 0.85f}, Bright(leaves, 0.95f), dice, 0.16f);
    for (int i = 0; i < 7; ++i) { // fallen ones
        const Vec2 at{dice.Roll(-1.8f, 1.8f), dice.Roll(-1.8f, 1.8f)};
        shape.Spot(at, {0.11f, 0.08f}, -0.008f, Paint(0x6B5F42), dice, 4);
    }
}

void DrawBush(Shape& shape, Dice& dice)
{
    for (int i = 0; i < 3; ++i) {
        const float size = dice.Roll(0.34f, 0.55f);
        shape.Ball({dice.Roll(-0.5f, 0.5f), size * 0.7f, dice.Roll(-0.35f, 0.35f)}, {size, size * 0.85f, size},
                   Bright(Leaves, dice.Roll(0.78f, 1)), dice, 0.18f);
    }
}

void DrawRubble(Shape& shape, Dice& dice)
{
    shape.Spot({0, 0}, {1.5f, 1.2f}, -0.007f, Bright(Concrete, 0.72f), dice, 10);
    for (int i = 0; i < 11; ++i) {
        const float size = dice.Roll(0.08f, 0.3f);
        shape.Set({dice.Roll(-1.2f, 1.2f), -0.03f, dice.Roll(-0.9f, 0.9f)}, dice.Roll(0, 90), dice.Roll(-20, 20));
        shape.Box({-size, 0, -size * 0.7f}, {size, size, size * 0.7f}, dice.One({0x5B6472, 0x6B4B3F, 0x525A66}),
                  size * 0.2f);
    }
    shape.Set({});
    shape.Rod({-0.5f, 0.1f, 0.2f}, {0.8f, 0.55f, -0.3f}, 0.025f, Rust, 4);
}

void DrawContainer(Shape& shape, Dice& dice) // 6 m along z
{
    const Paint tin = dice.One({0x6B4A42, 0x45606E, 0x5B6B52}), dark = Bright(tin, 0.8f);
    shape.Box({-1.2f, 0.1f, -3}, {1.2f, 2.55f, 3}, dark);
    for (int i = 0; i < 14; ++i) { // ribs
        const float z = float(i) * 0.42f - 2.86f;
        shape.Box({-1.25f, 0.25f, z}, {1.25f, 2.4f, z + 0.22f}, tin);
    }
    for (const float x : {-1.17f, 1.17f}) {
        for (const float y : {0.16f, 2.5f})
            shape.Box({x - 0.1f, y - 0.12f, -3.05f}, {x + 0.1f, y + 0.12f, 3.05f}, Bright(tin, 0.9f));
        for (const float z : {-2.97f, 2.97f})
            shape.Box({x - 0.1f, 0.05f, z - 0.08f}, {x + 0.1f, 2.62f, z + 0.08f}, Bright(tin, 0.9f));
    }
    for (const float x : {-0.75f, -0.35f, 0.35f, 0.75f})
        shape.Rod({x, 0.25f, 3.06f}, {x, 2.4f, 3.06f}, 0.03f, Steel, 4);
    shape.Box({-0.02f, 0.2f, 3}, {0.02f, 2.4f, 3.04f}, Dark);
}

void DrawTent(Shape& shape, Dice& dice) // a field hospital's, 4 × 5 m
{
    const Paint cloth = dice.One({0x6D7566, 0x77746A});
    const float x = 2, z = 2.5f, side = 1.3f, top = 2.5f;
    for (const float s : {-1.f, 1.f}) {
        const Vec3 a{s * x, 0, -s * z}, b{s * x, 0, s * z}, c{s * x * 0.92f, side, s * z},
            d{s * x * 0.92f, side, -s * z};
        shape.Face({b, a, d, c}, cloth);
        shape.Face({c, d, {0, top, -s * z}, {0, top, s * z}}, Bright(cloth, 1.08f));
        const float end = s * z;
        const Vec3 l{-x, 0, end}, r{x, 0, end}, lh{-x * 0.92f, side, end}, rh{x * 0.92f, side, end},
            peak{0, top, end};
        if (s > 0)
            shape.Face({r, rh, peak, lh, l}, Bright(cloth, 0.9f));
        else
            shape.Face({l, lh, peak, rh, r}, Bright(cloth, 0.9f));
    }
    shape.Face({{0.75f, 0, z + 0.02f}, {0, 1.9f, z + 0.02f}, {-0.75f, 0, z + 0.02f}},
               Paint{0xC98F4E, 0.6f}); // light inside
    for (const float s : {-1.f, 1.f}) {
        shape.Rod({s * x * 0.92f, side, z}, {s * (x + 0.9f), 0, z + 0.5f}, 0.015f, Chalk, 3);
        shape.Rod({s * x * 0.92f, side, -z}, {s * (x + 0.9f), 0, -z - 0.5f}, 0.015f, Chalk, 3);
    }
    const Paint cross = 0x9C5650; // on the roof, dull
    const Vec3 way = Normalize(Vec3{-x * 0.92f, top - side, 0}), from{x * 0.46f + 0.01f, (side + top) / 2 + 0.03f, 0};
    const auto bar = [&](float along, float across) {
        const Vec3 up = way * along;
        shape.Face({from - up + Vec3{0, 0, across}, from - up - Vec3{0, 0, across}, from + up - Vec3{0, 0, across},
                    from + up + Vec3{0, 0, across}},
                   cross);
    };
    bar(0.5f, 0.16f), bar(0.16f, 0.5f);
}

void DrawTower(Shape& shape, Dice& dice) // a watchtower of beams
{
    const Paint beam = Bright(Wood, 0.8f);
    for (const float x : {-1.f, 1.f}) {
        for (const float z : {-1.f, 1.f}) {
            shape.Rod({x * 1.35f, 0, z * 1.35f}, {x, 4.6f, z}, 0.12f, beam, 4);
            shape.Rod({x, 4.5f, z}, {x, 6.6f, z}, 0.08f, beam, 4);
        }
        shape.Rod({x * 1.32f, 0.5f, -1.32f}, {x * 1.08f, 3.9f, 1.08f}, 0.06f, Bright(beam, 0.9f), 4);
        shape.Rod({-1.32f, 0.5f, x * 1.32f}, {1.08f, 3.9f, x * 1.08f}, 0.06f, Bright(beam, 0.9f), 4);
    }
    shape.Box({-1.4f, 4.4f, -1.4f}, {1.4f, 4.6f, 1.4f}, Wood);
    for (const float side : {-1.32f, 1.32f}) {
        shape.Box({side - 0.05f, 4.6f, -1.35f}, {side + 0.05f, 5.4f, 1.35f}, Bright(Wood, 0.95f));
        shape.Box({-1.35f, 4.6f, side - 0.05f}, {1.35f, 5.4f, side + 0.05f}, Bright(Wood, 0.95f));
    }
    shape.Prism({0, 6.5f, 0}, 2.2f, 0, 1.1f, 4, Bright(Steel, 0.7f));
    shape.Box({-0.25f, 5.45f, 1.2f}, {0.25f, 5.85f, 1.6f}, Dark);
    shape.Box({-0.2f, 5.5f, 1.55f}, {0.2f, 5.8f, 1.64f}, Paint{0xFFE9C4, 1});
}

void DrawTank(Shape& shape, Dice& dice) // for fuel, lying along z
{
    const Paint tin = dice.One({0x76808A, 0x7F7766});
    for (const float z : {-1.4f, 1.4f})
        shape.Box({-0.9f, 0, z - 0.2f}, {0.9f, 0.8f, z + 0.2f}, Bright(Concrete, 0.9f), 0.1f);
    shape.Rod({0, 1.5f, -2.4f}, {0, 1.5f, 2.4f}, 1.05f, tin, 12);
    for (const float z : {-1.6f, 0.f, 1.6f})
        shape.Rod({0, 1.5f, z - 0.08f}, {0, 1.5f, z + 0.08f}, 1.1f, Bright(tin, 0.8f), 12);
    shape.Prism({0, 2.5f, 0.8f}, 0.3f, 0.3f, 0.25f, 8, Bright(tin, 0.75f));
    shape.Rod({0.5f, 2.5f, -1}, {1.3f, 0.1f, -1}, 0.05f, Rust);
    shape.Spot({1.4f, -0.9f}, {0.7f, 0.9f}, -0.006f, Paint(0x1F232B), dice, 9);
}

void DrawRock(Shape& shape, Dice& dice)
{
    const float size = dice.Roll(0.75f, 1);
    shape.Ball({0, size * 0.45f, 0}, {size * 1.1f, size * 0.8f, size * 0.9f}, Paint(0x626A74), dice, 0.22f);
    shape.Ball({size * 0.8f, 0.15f, 0.4f}, {0.35f, 0.3f, 0.4f}, Paint(0x585F69), dice, 0.22f);
}

void DrawBones(Shape& shape, Dice& dice)
{
    const Paint bone = 0x8F8F86;
    for (int i = 0; i < 4; ++i) { // ribs
        const float z = float(i) * 0.16f - 0.24f;
        for (const float side : {-1.f, 1.f}) {
            shape.Rod({0, 0.03f, z}, {side * 0.2f, 0.2f, z}, 0.022f, bone, 4);
            shape.Rod({side * 0.2f, 0.2f, z}, {side * 0.24f, 0.02f, z + 0.04f}, 0.02f, bone, 4);
        }
    }
    shape.Rod({0, 0.03f, -0.4f}, {0, 0.03f, 0.42f}, 0.03f, bone, 4);
    shape.Ball({0.06f, 0.13f, 0.6f}, {0.13f, 0.13f, 0.15f}, Bright(bone, 1.08f), dice, 0.05f);
    for (int i = 0; i < 3; ++i) {
        const Vec3 at{dice.Roll(-0.7f, 0.7f), 0.03f, dice.Roll(-0.8f, -0.3f)};
        shape.Rod(at, at + Vec3{dice.Roll(-0.3f, 0.3f), 0, dice.Roll(0.1f, 0.3f)}, 0.03f, bone, 4);
    }
}

void DrawGate(Shape& shape, Dice& dice) // two posts 6 m apart and an open barrier
{
    for (const float x : {-3.2f, 3.2f}) {
        shape.Box({x - 0.3f, 0, -0.3f}, {x + 0.3f, 2.9f, 0.3f}, Bright(Concrete, 1.05f));
        shape.Box({x - 0.36f, 2.9f, -0.36f}, {x + 0.36f, 3.05f, 0.36f}, Bright(Concrete, 0.85f));
        shape.Prism({x, 3.05f, 0}, 0.14f, 0.1f, 0.24f, 6, Paint{0xFFB347, 0.9f});
    }
    shape.Box({-3, 3.3f, -0.08f}, {3, 3.9f, 0.08f}, Bright(Steel, 0.75f));
    shape.Box({-2.8f, 3.4f, -0.1f}, {2.8f, 3.8f, 0.1f}, Paint(0x4F6F86));
    for (int i = 0; i < 6; ++i) { // the raised bar
        const Vec3 from{2.8f - float(i) * 0.16f, 0.9f + float(i) * 0.5f, 0.4f};
        shape.Rod(from, from + Vec3{-0.16f, 0.5f, 0}, 0.06f, i & 1 ? Paint(0x8E5A50) : Bright(Chalk, 1.05f), 5);
    }
}

}

const std::vector<Piece>& AllPieces()
{
    const auto block = [](float x, float z, float height) { return std::vector<Block>{{{-x, -z}, {x, z}, height}}; };
    static const std::vector<Piece> pieces{
        {"ground", {10, 10}, {}, DrawGround},
        {"street", {4, 10}, {}, DrawStreet},
        {"kerb", {}, {}, DrawKerb},
        {"pier", {2, 10}, {}, DrawPier},
        {"house", {}, block(4.6f, 4.1f, 6), DrawHouse},
        {"wall", {}, block(3, 0.2f, 2.3f), DrawWall},
        {"fence", {}, block(3, 0.08f, 2.1f), DrawFence},
        {"car", {}, block(0.95f, 2.2f, 1.5f), DrawCar},
        {"bus", {}, block(1.28f, 4.95f, 2.7f), DrawBus},
        {"barrier", {}, block(1.2f, 0.34f, 0.9f), DrawBarrier},
        {"crate", {}, block(0.55f, 0.55f, 1), DrawCrate},
        {"barrel", {}, block(0.36f, 0.36f, 1), DrawBarrel},
        {"lamp", {}, block(0.16f, 0.16f, 5), DrawLamp, {0, 4.6f, 1.4f}},
        {"sign", {}, {}, DrawSign},
        {"tree", {}, block(0.26f, 0.26f, 3), DrawTree},
        {"bush", {}, {}, DrawBush},
        {"rubble", {}, {}, DrawRubble},
        {"container", {}, block(1.25f, 3.05f, 2.6f), DrawContainer},
        {"tent", {}, block(2, 2.5f, 2), DrawTent},
        {"tower", {}, block(1.45f, 1.45f, 6), DrawTower},
        {"tank", {}, block(1.1f, 2.4f, 2.5f), DrawTank},
        {"rock", {}, block(0.85f, 0.75f, 1), DrawRock},
        {"bones", {}, {}, DrawBones},
        {"gate", {}, {{{-3.5f, -0.3f}, {-2.9f, 0.3f}, 3}, {{2.9f, -0.3f}, {3.5f, 0.3f}, 3}}, DrawGate},
    };
    return pieces;
}

const Piece* FindPiece(std::string_view name)
{
    for (const Piece& piece : AllPieces()) {
        if (name == piece.Name) return &piece;
    }
    return nullptr;
}

}
