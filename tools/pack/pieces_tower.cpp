/*
 * Draws the roof of a tower, its edge and the town underneath from plates, boxes, rods and single
 * faces. The functions add to the Shape they receive and do not call one another; the Dice varies
 * shades, sizes and gaps. What ties them together is height: flat markings on the roof lie
 * millimetres apart just below 0, the deck lowest, then its stains and painted line, the helipad,
 * and the hatch on top. A new marking needs a free height between these, or surfaces will flicker
 * or hide each other.
 */
#include "pack/pieces_draw.h"

#include <cmath>

// Pieces for the trial tower: the top floors of an unfinished building, and the town far below.
namespace pack {

using namespace engine;

void DrawDeck(Shape& shape, Dice& dice) // 20 × 20 m of poured concrete
{
    shape.SetSurface(Shape::Surface::Pavement);
    shape.Plate({-10, -10}, {10, 10}, -0.04f, Shade(Pavement, 0.7f));
    for (int x = 0; x < 4; ++x) {
        for (int z = 0; z < 4; ++z) { // draws slabs of 5 m with different brightness
            const Vec2 low{float(x) * 5 - 10, float(z) * 5 - 10};
            // A slab covers 4.9 m of its 5 m square. The remaining 0.1 m between two slabs shows
            // the darker plate below as a joint.
            shape.Plate(low + Vec2{0.05f, 0.05f}, low + Vec2{4.95f, 4.95f}, -0.03f,
                        Shade(Pavement, dice.Roll(0.86f, 1.04f)));
            for (const Vec2 corner : {Vec2{0.5f, 0.5f}, Vec2{4.5f, 0.5f}, Vec2{0.5f, 4.5f}, Vec2{4.5f, 4.5f}})
                shape.Spot(low + corner, {0.07f, 0.07f}, -0.026f, Shade(Steel, 0.55f), dice, 6);
        }
    }
    for (int i = 0; i < 6; ++i) { // draws water stains
        const Vec2 at{dice.Roll(-8, 8), dice.Roll(-8, 8)}, size{dice.Roll(0.4f, 1.2f), dice.Roll(0.3f, 0.9f)};
        shape.Spot(at, size * 1.3f, -0.025f, Shade(Pavement, 0.88f), dice, 13);
        shape.Spot(at, size, -0.024f, Shade(Pavement, 0.93f), dice, 11);
    }
    const float lane = dice.Roll(-6, 4); // x position of a dashed line painted on the floor
    for (float z = -9; z < 9; z += 1.2f)
        shape.Plate({lane, z}, {lane + 0.09f, z + 0.7f}, -0.022f, Shade(Paint(0xC98A3A), dice.Roll(0.55f, 0.75f)));
    for (int i = 0; i < 3; ++i) { // draws cables on the floor
        Vec3 from{dice.Roll(-9, 9), 0, dice.Roll(-9, 5)};
        for (int k = 0; k < 5; ++k) {
            // A cable moves forward in z with every part while x wanders to both sides, so it
            // bends but never turns back on itself.
            const Vec3 to = from + Vec3{dice.Roll(-0.7f, 0.7f), 0, dice.Roll(0.4f, 0.9f)};
            shape.Cylinder(from, to, 0.035f, Dark, 4);
            from = to;
        }
    }
}

void DrawHatch(Shape& shape, Dice& dice) // a grating of 4 m over a green light, where zombies climb out
{
    constexpr float half = 1.9f, rim = 0.25f;
    shape.Plate({-half, -half}, {half, half}, -0.016f, Paint{0x93A84A, 0.5f});
    // Bars are 0.3 m wide and repeat every 0.475 m, so the light below shows through gaps of 0.175
    // m.
    for (float at = -half; at < half; at += 0.475f) {
        const Paint bar = Shade(Dark, dice.Roll(0.75f, 1));
        shape.Plate({-half, at}, {half, at + 0.3f}, -0.012f, bar);
    }
    shape.Plate({-0.12f, -half}, {0.12f, half}, -0.008f, Shade(Steel, 0.7f)); // a bar across the grating
    // The value is the lower edge of a rim: -2.15 and 1.9, with 0.25 added for the other edge. The
    // first pair of boxes includes the corners and the second fits between them.
    for (const float side : {-half - rim, half}) {
        shape.Box({side, -0.02f, -half - rim}, {side + rim, 0.1f, half + rim}, Shade(Steel, 0.9f), 0.04f);
        shape.Box({-half, -0.02f, side}, {half, 0.1f, side + rim}, Shade(Steel, 0.9f), 0.04f);
    }
}

void DrawHelipad(Shape& shape, Dice& dice) // a helipad, 11 m wide, with worn paint
{
    // Paints a flat strip between two points, using x and z of the ground. The offset to the side
    // has half the width as its length and turns with the direction, so the strip faces upwards
    // whichever way it runs. The two points must differ, since their distance is a divisor.
    const auto stroke = [&](Vec2 from, Vec2 to, float width) {
        const Vec2 offset = to - from, side = Vec2{offset.Y, -offset.X} * (width / 2 / Length(offset));
        shape.Face({{from.X - side.X, -0.019f, from.Y - side.Y},
                    {to.X - side.X, -0.019f, to.Y - side.Y},
                    {to.X + side.X, -0.019f, to.Y + side.Y},
                    {from.X + side.X, -0.019f, from.Y + side.Y}},
                   Shade(Paint(0xC9A45A), dice.Roll(0.62f, 0.8f)));
    };
    constexpr int Steps = 28;
    for (int i = 0; i < Steps; ++i) {
        if (dice.Chance(0.1f)) continue; // omit some of the paint
        // Returns a point on a circle of radius 5.2. Step 28 falls on step 0 again, so the last
        // stroke closes the ring; with the stroke width the ring measures about 10.7 m across.
        const auto point = [](int step) {
            const float angle = 2 * Pi * float(step) / Steps;
            return Vec2{std::sin(angle), std::cos(angle)} * 5.2f;
        };
        stroke(point(i), point(i + 1), 0.34f);
    }
    for (const float side : {-1.3f, 1.3f}) {
        // Four strokes of 1 m make up an upright from -2 to 2, so that each gets its own shade of
        // worn paint.
        for (float z = -2; z < 1.9f; z += 1) stroke({side, z}, {side, z + 1}, 0.5f);
    }
    stroke({-1.1f, 0}, {1.1f, 0}, 0.5f);
}

void DrawBrink(Shape& shape, Dice& dice) // 20 m of railing along x, with the outer wall on its +z side
{
    constexpr float Depth = -24;
    shape.Box({-10, -0.6f, 0}, {10, 0.28f, 0.4f}, Shade(Concrete, 1.1f));
    for (float x = -9.5f; x < 10; x += 1.9f)
        shape.Box({x - 0.04f, 0.28f, 0.15f}, {x + 0.04f, 1.05f, 0.23f}, Shade(Steel, 0.9f));
    for (const float height : {0.62f, 1.05f})
        shape.Cylinder({-10, height, 0.19f}, {10, height, 0.19f}, 0.045f, Shade(Paint(0xC98A3A), 0.85f), 5);
    shape.Face({{10, -0.6f, 0.3f}, {10, Depth, 0.3f}, {-10, Depth, 0.3f}, {-10, -0.6f, 0.3f}}, Shade(Concrete, 0.7f));
    // The limit leaves room for a whole window above the foot of the wall. The lowest row starts
    // at -20.8 and ends at -22.5, while the wall ends at -24.
    for (float top = -1.6f; top > Depth + 3; top -= 3.2f) {
        shape.Box({-10, top + 0.7f, 0.3f}, {10, top + 1, 0.5f}, Shade(Concrete, 0.9f));
        for (float x = -8.6f; x < 9; x += 2.85f) {
            // The second chance applies to what the first leaves over: 22% of the panes are lit,
            // 30% of the other 78%, about 23%, are cold, and the remaining 55% or so are plain
            // glass.
            const Paint pane = dice.Chance(0.22f) ? LitWindow : dice.Chance(0.3f) ? ColdWindow : Paint(Glass);
            shape.Face({{x + 0.9f, top, 0.34f},
                        {x + 0.9f, top - 1.7f, 0.34f},
                        {x - 0.9f, top - 1.7f, 0.34f},
                        {x - 0.9f, top, 0.34f}},
                       pane);
        }
    }
}

void DrawDepth(Shape& shape, Dice& dice) // the town below the tower: 40 × 40 m, 30 m lower
{
    constexpr float Ground = -30;
    shape.Plate({-20, -20}, {20, 20}, Ground, Shade(Street, 0.75f));
    for (int x = 0; x < 3; ++x) {
        for (int z = 0; z < 3; ++z) {
            const Vec3 middle{float(x) * 13.3f - 13.3f, Ground, float(z) * 13.3f - 13.3f};
            // Buildings stand 13.3 m apart and are at most 9.8 m wide, so at least 3.5 m of street
            // remains between them. The outer ones reach 18.2 m, inside the plate of 20 m.
            const float height = dice.Roll(4, 11), half = dice.Roll(3.9f, 4.9f), deep = dice.Roll(3.7f, 4.7f);
            const Paint walls = Shade(dice.PickColor({0x4A5361, 0x5A5160, 0x46586A, 0x5E564F}), dice.Roll(0.8f, 1));
            const Vec3 low = middle - Vec3{half, 0, deep}, high = middle + Vec3{half, height, deep};
            shape.Box(low, high, walls);
            shape.Plate({low.X + 0.4f, low.Z + 0.4f}, {high.X - 0.4f, high.Z - 0.4f}, high.Y + 0.05f,
                        Shade(walls, 0.8f));
            shape.Box({middle.X - 1.6f, high.Y, middle.Z - 0.2f}, {middle.X + 0.4f, high.Y + 1.3f, middle.Z + 1.6f},
                      Shade(walls, 1.15f));
            // The limits keep whole windows on the wall: a window is 1 m high and starts more than
            // 1.2 m below the roof, and it is 0.9 m wide and starts more than 0.9 m before the
            // corner.
            for (float y = Ground + 1.2f; y < high.Y - 1.2f; y += 2.1f) { // draws windows on the visible south side
                for (float side = low.X + 0.9f; side < high.X - 0.9f; side += 1.7f) {
                    if (!dice.Chance(0.3f)) continue;
                    const float front = low.Z - 0.03f;
                    shape.Face({{side, y, front},
                                {side, y + 1, front},
                                {side + 0.9f, y + 1, front},
                                {side + 0.9f, y, front}},
                               dice.Chance(0.7f) ? LitWindow : ColdWindow);
                }
            }
        }
    }
    for (int i = 0; i < 10; ++i) { // draws street lamps with their light on the ground
        // The steps of 13.3 m give lines at -20, -6.7 and 6.6. The last two run midway between the
        // rows of buildings, so the lamps stand in streets. Swapping the coordinates for even i
        // spreads them over both street directions.
        const Vec2 at{float(dice.Pick(3)) * 13.3f - 20, dice.Roll(-19, 19)};
        const Vec2 position = i % 2 ? at : Vec2{at.Y, at.X};
        shape.Spot(position, {1.5f, 1.5f}, Ground + 0.05f, Paint{0x8A6A44, 0.35f}, dice, 9);
        shape.Spot(position, {0.35f, 0.35f}, Ground + 0.1f, LitWindow, dice, 6);
    }
}

void DrawVent(Shape& shape, Dice& dice) // ventilation on the roof
{
    const Paint metal = Shade(Steel, dice.Roll(0.85f, 1));
    shape.Box({-1.1f, 0, -0.8f}, {1.1f, 0.16f, 0.8f}, Shade(Concrete, 0.9f));
    shape.Box({-1, 0.16f, -0.7f}, {1, 1.1f, 0.7f}, metal, 0.03f);
    for (const float x : {-0.48f, 0.48f}) {
        shape.Prism({x, 1.1f, 0}, 0.42f, 0.42f, 0.06f, 10, Dark);
        // Each rod passes through the centre of the fan, so three rods 60 degrees apart look like
        // six blades. A turn of 60 degrees would give the same picture again, which is why the
        // range ends there.
        const float turn = dice.Roll(0, 60);
        for (int i = 0; i < 3; ++i) {
            const Vec3 tip = Euler(0, turn + float(i) * 60, 0) * Vec3{0.36f, 0, 0};
            shape.Cylinder(Vec3{x, 1.17f, 0} - tip, Vec3{x, 1.17f, 0} + tip, 0.04f, Shade(Steel, 1.2f), 4);
        }
    }
    for (float y = 0.35f; y < 1; y += 0.16f)
        shape.Box({-0.8f, y, -0.74f}, {0.8f, y + 0.05f, -0.7f}, Shade(metal, 0.6f));
}

void DrawPillar(Shape& shape, Dice& dice) // an unfinished pillar with steel bars
{
    const float height = dice.Roll(1.5f, 1.9f);
    shape.Box({-0.5f, 0, -0.5f}, {0.5f, height, 0.5f}, Shade(Concrete, dice.Roll(0.95f, 1.12f)), 0.02f);
    shape.Box({-0.54f, 0, -0.54f}, {0.54f, 0.5f, 0.54f}, Shade(Paint(0xC98A3A), 0.75f));
    for (const Vec2 at : {Vec2{-0.3f, -0.3f}, Vec2{0.3f, -0.3f}, Vec2{0.3f, 0.3f}, Vec2{-0.3f, 0.3f}}) {
        // The bars start at the height rolled above, so they stand on the top of the pillar
        // however tall it is.
        const Vec3 foot{at.X, height, at.Y};
        shape.Cylinder(foot, foot + Vec3{dice.Roll(-0.2f, 0.2f), dice.Roll(0.35f, 0.8f), dice.Roll(-0.2f, 0.2f)},
                       0.035f, Rust, 4);
    }
}

}
