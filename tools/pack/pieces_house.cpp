/*
 * Draws houses, the rooms seen inside them, brick walls and wire fences. DrawHouse puts up a plain
 * block and then moves the origin to each of its four sides in turn, so that windows and shop are
 * written once, for a wall on the plane z = 0 that faces +z. Details start on this plane and
 * differ in how far they stick out, which decides what covers what. The transform must be reset
 * before the roof, which uses the coordinates of the whole house again.
 */
#include "pack/pieces_draw.h"

#include <algorithm>
#include <cmath>

namespace pack {

using namespace engine;

namespace {

struct Front {
    int Floors;
    float Width; // distance between the side walls in metres; the middle is at x = 0
    // Only makes DrawWindows leave out the ground floor; the shop itself is drawn by DrawShop.
    bool HasShop;
};

void DrawWindows(Shape& shape, Dice& dice, const Front& front, Paint wall) // draws windows on the plane z = 0
{
    const int count = int(front.Width / 1.9f);
    const float gap = front.Width / float(count);
    for (int floor = front.HasShop ? 1 : 0; floor < front.Floors; ++floor) {
        // Floors are 2.7 m high, the same value from which DrawHouse derives the height of the
        // walls; change both together.
        const float low = 0.95f + float(floor) * 2.7f;
        shape.Box({-front.Width / 2, low - 0.36f, 0}, {front.Width / 2, low - 0.26f, 0.07f}, Shade(wall, 1.12f));
        for (int i = 0; i < count; ++i) {
            const float x = (float(i) + 0.5f) * gap - front.Width / 2;
            // Boarded windows are never lit, so about 25 % of all windows (0.84 × 0.3) glow
            // warmly. A quarter of the others, boarded or not, get the cold light.
            const bool isBoarded = dice.Chance(0.16f), isLit = !isBoarded && dice.Chance(0.3f);
            shape.Box({x - 0.56f, low - 0.08f, 0}, {x + 0.56f, low + 1.42f, 0.06f}, Shade(wall, 0.7f));
            shape.Box({x - 0.46f, low + 0.02f, 0}, {x + 0.46f, low + 1.32f, 0.075f},
                      isLit                ? LitWindow
                      : dice.Chance(0.25f) ? ColdWindow
                                           : Glass);
            shape.Box({x - 0.03f, low, 0}, {x + 0.03f, low + 1.32f, 0.09f}, Shade(wall, 0.62f));
            shape.Box({x - 0.66f, low - 0.16f, 0}, {x + 0.66f, low - 0.06f, 0.2f}, Shade(Concrete, 1.05f));
            if (!isBoarded) continue;
            for (int k = 0; k < 3; ++k) {
                // One end sinks by `tilt` and the other rises by it, so the board turns around its
                // middle and stays in front of the window.
                const float y = low + 0.14f + float(k) * 0.42f, tilt = dice.Roll(-0.12f, 0.12f);
                shape.Face({{x - 0.62f, y - tilt, 0.12f},
                            {x - 0.62f, y + 0.24f - tilt, 0.12f},
                            {x + 0.62f, y + 0.24f + tilt, 0.12f},
                            {x + 0.62f, y + tilt, 0.12f}},
                           Shade(Wood, dice.Roll(0.85f, 1.1f)));
            }
        }
    }
}

// The door and the right edge of the shop window have fixed places, while the left edge follows
// the width.
void DrawShop(Shape& shape, Dice& dice, float width) // draws a shop front on the plane z = 0
{
    const Paint cloth = dice.PickColor({0x7A4A44, 0x476A6B, 0x8A6A3E, 0x55607E});
    const bool isLit = dice.Chance(0.55f);
    shape.Box({-width / 2 + 0.4f, 0.1f, 0}, {width / 2 - 0.4f, 2.5f, 0.05f}, Dark);
    shape.Box({-width / 2 + 0.6f, 0.5f, 0}, {0.7f, 2.2f, 0.08f}, isLit ? Paint{0xFFB866, 0.7f} : Glass);
    shape.Box({1, 0.05f, 0}, {2.1f, 2.2f, 0.09f}, Shade(Wood, 0.9f));
    shape.Box({1.15f, 1.1f, 0}, {1.95f, 2.05f, 0.1f}, isLit ? LitWindow : Glass);
    const int stripes = int(width / 0.6f);
    for (int i = 0; i < stripes; ++i) { // draws the awning above the shop
        // The step comes from the rounded number of stripes, not from 0.6 m, so that the stripes
        // always fill the width less 0.25 m on each side. For 9 m they reach from -4.25 to 4.25.
        const float step = (width - 0.5f) / float(stripes), x = float(i) * step - width / 2 + 0.25f;
        const Paint stripe = i & 1 ? cloth : Shade(Chalk, 0.92f);
        shape.Face({{x, 2.35f, 1.15f}, {x, 2.95f, 0.02f}, {x + step, 2.95f, 0.02f}, {x + step, 2.35f, 1.15f}},
                   stripe);
        shape.Face({{x + step, 2.12f, 1.15f}, {x, 2.12f, 1.15f}, {x, 2.35f, 1.15f}, {x + step, 2.35f, 1.15f}},
                   Shade(stripe, 0.85f));
        // The underside repeats the slope 1 cm lower and in the opposite order of corners, so that
        // the two surfaces never share a plane.
        shape.Face({{x, 2.34f, 1.15f}, {x + step, 2.34f, 1.15f}, {x + step, 2.94f, 0.02f}, {x, 2.94f, 0.02f}},
                   Shade(stripe, 0.5f));
    }
}

// `x` and `z` are half the size of the house, and `height` is the top of its walls. Both must
// exceed 1.4 m, or the range for the tank turns round.
void DrawFlatRoof(Shape& shape, Dice& dice, float x, float z, float height, Paint wall)
{
    const Paint edge = Shade(wall, 0.82f), floor = Shade(Concrete, 0.72f);
    shape.Box({-x, height, -z}, {x, height + 0.06f, z}, floor);
    for (const float side : {-1.f, 1.f}) {
        shape.Box({side * x - 0.16f, height - 0.1f, -z - 0.16f}, {side * x + 0.16f, height + 0.45f, z + 0.16f}, edge);
        shape.Box({-x, height - 0.1f, side * z - 0.16f}, {x, height + 0.45f, side * z + 0.16f}, edge);
    }
    // The distance of 1.4 m keeps the tank off the raised edge. At x = 4.5 its middle is at most
    // at 3.1 and its widest part, the lid of 1.05 m, ends at 4.15, while the edge begins at 4.34.
    const Vec2 at{dice.Roll(-x + 1.4f, x - 1.4f), dice.Roll(-z + 1.4f, z - 1.4f)};
    if (dice.Chance(0.5f)) { // draw a water tank
        shape.Prism({at.X, height, at.Y}, 0.85f, 0.85f, 0.5f, 4, Shade(Steel, 0.6f));
        shape.Prism({at.X, height + 0.5f, at.Y}, 0.95f, 0.92f, 1.5f, 9, Shade(Wood, 0.95f));
        shape.Prism({at.X, height + 2, at.Y}, 1.05f, 0, 0.6f, 9, Shade(Wood, 0.7f));
    } else { // draw an air conditioner
        shape.Box({at.X - 0.8f, height, at.Y - 0.6f}, {at.X + 0.8f, height + 0.9f, at.Y + 0.6f}, Shade(Steel, 0.95f),
                  0.05f);
        shape.Prism({at.X, height + 0.9f, at.Y}, 0.45f, 0.45f, 0.06f, 8, Dark);
    }
    const float pipe = dice.Roll(-x + 0.8f, x - 0.8f);
    shape.Cylinder({pipe, height, -z + 0.8f}, {pipe, height + 1.1f, -z + 0.8f}, 0.12f, Shade(Steel, 0.8f));
}

// The ridge runs along z at x = 0. The roof starts 0.25 m below the top of the walls and extends
// 0.45 m beyond them on every side.
void DrawGable(Shape& shape, Dice& dice, float x, float z, float height, Paint wall)
{
    const Paint tiles = dice.PickColor({0x5A464A, 0x4A5266, 0x59504A});
    const float top = height + 2.1f, over = 0.45f, eaves = height - 0.25f;
    shape.Face({{-x, height, z}, {0, top - 0.1f, z}, {x, height, z}}, wall);
    shape.Face({{x, height, -z}, {0, top - 0.1f, -z}, {-x, height, -z}}, wall);
    constexpr int rows = 5;
    for (int i = 0; i < rows; ++i) { // draws overlapping rows of tiles
        const float from = float(i) / rows, to = float(i + 1) / rows;
        // Each row ends 5 cm above the start of the next, which makes the rows visible as steps.
        // With walls of 5.9 m, the first row climbs from 5.65 to 6.17 and the second starts at
        // 6.12.
        const float low = Lerp(eaves, top, from), high = Lerp(eaves, top, to) + 0.05f;
        const float out = Lerp(x + over, 0.f, from), in = Lerp(x + over, 0.f, to);
        const Paint row = Shade(tiles, dice.Roll(0.92f, 1.08f));
        shape.Face({{-out, low, -z - over}, {-out, low, z + over}, {-in, high, z + over}, {-in, high, -z - over}},
                   row);
        shape.Face({{out, low, z + over}, {out, low, -z - over}, {in, high, -z - over}, {in, high, z + over}},
                   Shade(row, 0.92f));
    }
    for (const float side : {-1.f, 1.f}) { // draws boards below the roof's edge
        const float end = side * (z + over);
        // The upper corner in the middle is at top + 0.05 because the last row of tiles ends at
        // this height.
        const Vec3 a{-x - over, eaves - 0.16f, end}, b{-x - over, eaves, end}, c{0, top + 0.05f, end},
            d{0, top - 0.12f, end};
        const Vec3 e{x + over, eaves, end}, f{x + over, eaves - 0.16f, end};
        // The two ends of the roof look in opposite directions, so the corners of the boards run
        // the other way round at the back.
        if (side > 0) {
            shape.Face({b, a, d, c}, Shade(Chalk, 0.8f));
            shape.Face({c, d, f, e}, Shade(Chalk, 0.8f));
        } else {
            shape.Face({a, b, c, d}, Shade(Chalk, 0.8f));
            shape.Face({d, c, e, f}, Shade(Chalk, 0.8f));
        }
    }
    const float z0 = dice.Roll(-z + 1, z - 1);
    // The chimney starts at the top of the walls, below the slope, so the roof hides its foot
    // wherever it breaks through.
    shape.Box({x * 0.45f - 0.35f, height, z0 - 0.35f}, {x * 0.45f + 0.35f, top + 0.6f, z0 + 0.35f}, Rust);
    shape.Box({x * 0.45f - 0.43f, top + 0.6f, z0 - 0.43f}, {x * 0.45f + 0.43f, top + 0.75f, z0 + 0.43f},
              Shade(Concrete, 0.8f));
}

}

void DrawHouse(Shape& shape, Dice& dice) // a house, 9 × 8 m, with two or three floors
{
    const Paint wall = dice.PickColor({0x66707F, 0x6F6A6B, 0x5D6B76, 0x75706A, 0x5F6672});
    const int floors = 2 + dice.Pick(2);
    // `x` and `z` are half sizes. Two floors give walls of 5.9 m, three give 8.6 m.
    const float x = 4.5f, z = 4, height = 0.5f + float(floors) * 2.7f;
    const bool hasShop = dice.Chance(0.6f);
    // The foundation is higher than 0.45 m, because the shader draws shadows only on surfaces below this height.
    shape.Box({-x - 0.08f, 0, -z - 0.08f}, {x + 0.08f, 0.48f, z + 0.08f}, Shade(Concrete, 0.8f));
    shape.Box({-x, 0.4f, -z}, {x, height, z}, wall);
    shape.SetTransform({0, 0, z});
    // Always passes true for the shop, even without one: the ground floor of the front is drawn
    // below, either as a shop or as a door with two windows.
    DrawWindows(shape, dice, {floors, 2 * x, true}, wall);
    if (hasShop) {
        DrawShop(shape, dice, 2 * x);
    } else { // draw the door with its steps, and two windows
        shape.Box({-0.75f, 0, 0}, {0.75f, 2.5f, 0.08f}, Shade(wall, 0.65f));
        shape.Box({-0.55f, 0.3f, 0}, {0.55f, 2.3f, 0.12f}, dice.PickColor({0x4A5F58, 0x6B4B3F, 0x4B5570}));
        shape.Box({-0.35f, 1.5f, 0}, {0.35f, 2.1f, 0.14f}, LitWindow);
        shape.Box({-1.1f, 0, 0}, {1.1f, 0.16f, 1}, Shade(Concrete, 1.05f));
        shape.Box({-0.9f, 0.16f, 0}, {0.9f, 0.32f, 0.6f}, Shade(Concrete, 1.05f));
        shape.Box({-1, 2.6f, 0}, {1, 2.74f, 0.9f}, Shade(wall, 0.8f));
        for (const float side : {-2.9f, 2.9f}) {
            shape.Box({side - 0.7f, 0.85f, 0}, {side + 0.7f, 2.25f, 0.06f}, Shade(wall, 0.7f));
            shape.Box({side - 0.58f, 0.95f, 0}, {side + 0.58f, 2.15f, 0.08f}, dice.Chance(0.5f) ? LitWindow : Glass);
        }
    }
    shape.SetTransform({0, 0, -z}, 180);
    DrawWindows(shape, dice, {floors, 2 * x, false}, wall);
    // Turned by 90 degrees, the wall's width runs along z, hence 2 * z instead of 2 * x for this
    // side and the opposite one.
    shape.SetTransform({x, 0, 0}, 90);
    DrawWindows(shape, dice, {floors, 2 * z, false}, wall);
    shape.SetTransform({-x, 0, 0}, -90);
    DrawWindows(shape, dice, {floors, 2 * z, false}, wall);
    shape.SetTransform({});
    if (dice.Chance(0.6f))
        DrawFlatRoof(shape, dice, x, z, height, wall);
    else
        DrawGable(shape, dice, x, z, height, wall);
}

// Draws low walls and dark floors inside a house, which are visible while it is transparent. Without them, players
// would think that they can walk there.
void DrawRooms(Shape& shape, Dice& dice)
{
    // The outer faces lie 0.1 m inside those of DrawHouse (4.5 and 4), so the opaque house covers
    // the rooms completely.
    constexpr float x = 4.4f, z = 3.9f, thick = 0.3f, low = 0.4f, high = 1.1f;
    const Paint wall = 0x59616F, floor = 0x262B36;
    // The floor lies just above the foundation, which ends at 0.48, and so also above the limit of
    // 0.45 for shadows.
    shape.Plate({-x, -z}, {x, z}, 0.5f, floor);
    for (const float side : {-1.f, 1.f}) {
        const float end = side * (x - thick / 2), edge = side * (z - thick / 2);
        shape.Box({end - thick / 2, low, -z}, {end + thick / 2, high, z}, wall);
        shape.Box({-x + thick, low, edge - thick / 2}, {x - thick, high, edge + thick / 2}, wall);
    }
    // Each inner wall leaves a doorway of 1.1 m. With `along` = 0.3, the first wall has its gap
    // from z = -0.8 to 0.3; the second one ends 1.1 m before the outer wall.
    const float across = dice.Roll(-1.5f, 1.5f), along = dice.Roll(-0.8f, 0.8f), door = 1.1f;
    shape.Box({across - 0.1f, low, -z + thick}, {across + 0.1f, high, along - door}, wall);
    shape.Box({across - 0.1f, low, along}, {across + 0.1f, high, z - thick}, wall);
    shape.Box({across + 0.1f, low, along - 0.1f}, {x - thick - door, high, along + 0.1f}, wall);
}

void DrawWall(Shape& shape, Dice& dice) // a brick wall, 6 m along x
{
    shape.Box({-3, 0, -0.18f}, {3, 2.2f, 0.18f}, Concrete);
    for (int row = 0; row < 5; ++row) {
        for (int i = 0; i < 6; ++i) {
            if (!dice.Chance(0.45f)) continue;
            // Odd rows are shifted by 0.3 m as in real brickwork. Their last brick would end at
            // 3.15, which is why its end is cut to 3. Bricks stick out 3 cm on both sides of the
            // wall.
            const float x = float(i) - 3 + (row & 1 ? 0.3f : 0), y = 0.2f + float(row) * 0.4f;
            shape.Box({x + 0.05f, y, -0.21f}, {std::min(x + 0.85f, 3.f), y + 0.3f, 0.21f},
                      Shade(Concrete, dice.Roll(0.86f, 1.08f)));
        }
    }
    shape.Box({-3.1f, 2.2f, -0.28f}, {3.1f, 2.36f, 0.28f}, Shade(Concrete, 1.12f));
}

void DrawFence(Shape& shape, Dice& dice) // a wire fence, 6 m along x
{
    for (int i = 0; i < 4; ++i) shape.Prism({float(i) * 2 - 3, 0, 0}, 0.07f, 0.07f, 2.1f, 5, Shade(Steel, 0.8f));
    for (const float y : {0.25f, 1.15f, 2.f}) shape.Cylinder({-3, y, 0}, {3, y, 0}, 0.035f, Steel, 4);
    for (int i = 0; i < 24; ++i) { // draws wires, some of them torn
        if (dice.Chance(0.07f)) continue;
        const float x = float(i) * 0.25f - 3;
        // Each wire leans by 0.9 m while it climbs from 0.25 to 2. Near the right end it is cut at
        // x = 3, and its height is reduced in proportion to keep the slope: from x = 2.25, only
        // 0.75 of the 0.9 m remain, so it ends at 1.71.
        shape.Cylinder({x, 0.25f, 0}, {std::min(x + 0.9f, 3.f), x + 0.9f > 3 ? 0.25f + 1.75f * (3 - x) / 0.9f : 2, 0},
                       0.012f, Shade(Steel, 0.9f), 3);
    }
}

}
