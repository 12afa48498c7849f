/*
 * Builds the props of the game's scenes out of boxes, cylinders, prisms, balls and flat faces, and
 * lists them by name. Each draw function adds its parts to a Shape, in metres, with y up and the
 * ground at about 0, and rolls a Dice for colours and small differences. A transform or sway set
 * on the Shape applies to the parts added after it, so functions reset it before they go on with
 * parts that should not have it. AllPieces ties each name to its draw function and to the blocks
 * that stand for its solid parts, and FindPiece searches that table. Whoever changes the size of a
 * prop here has to compare it with its blocks there.
 */
#include "pack/pieces_draw.h"

#include <algorithm>
#include <cmath>

namespace pack {

using namespace engine;

namespace {

// ---- Streets ----

void DrawWheels(Shape& shape, float x, float z, float radius)
{
    // The centre of a wheel is as high as its radius, so the wheel touches the ground. The tyre
    // reaches 0.24 m inwards from `x` and the hub 0.03 m outwards: for a car with x = 0.88 the hub
    // ends at 0.91, just inside the body at 0.92.
    for (const float side : {-1.f, 1.f}) {
        for (const float end : {-1.f, 1.f}) {
            const Vec3 at{side * x, radius, end * z};
            shape.Cylinder(at - Vec3{side * 0.24f, 0, 0}, at, radius, Paint(0x1D2027), 9);
            shape.Cylinder(at, at + Vec3{side * 0.03f, 0, 0}, radius * 0.55f, Shade(Steel, 0.9f), 7);
        }
    }
}

// The shared part of civilian and police cars. The body is 0.02 m larger than the dark underbody
// on each side and begins 0.02 m below its top, so the boxes overlap without a gap and without
// faces in the same plane.
void DrawCar(Shape& shape, Dice& dice, Paint body) // the front of the car points along +z
{
    const Paint dark = Shade(body, 0.78f);
    DrawWheels(shape, 0.88f, 1.35f, 0.34f);
    shape.Box({-0.9f, 0.32f, -2.1f}, {0.9f, 0.62f, 2.1f}, dark);
    shape.Box({-0.92f, 0.6f, -2.12f}, {0.92f, 0.98f, 2.12f}, body, 0.07f);
    shape.Box({-0.82f, 0.96f, -1.55f}, {0.82f, 1.5f, 0.85f}, Glass, 0.2f); // the car's windows
    shape.Box({-0.66f, 1.46f, -1.37f}, {0.66f, 1.56f, 0.66f}, body, 0.05f);
    for (const float side : {-0.74f, 0.74f})
        shape.Box({side - 0.05f, 0.96f, -0.4f}, {side + 0.05f, 1.48f, -0.24f}, body, 0.02f);
    // A single roll decides for headlights and tail lights together, so that they match. About 35
    // of 100 cars have them on. The second value of a Paint is its glow.
    const bool isOn = dice.Chance(0.35f); // true: the headlights are still on
    for (const float side : {-0.62f, 0.62f}) {
        shape.Box({side - 0.2f, 0.66f, 2}, {side + 0.2f, 0.86f, 2.14f},
                  isOn ? Paint{0xFFE9C4, 1} : Shade(Chalk, 1.1f));
        shape.Box({side - 0.2f, 0.66f, -2.14f}, {side + 0.2f, 0.84f, -2}, Paint(0x7A3A38, isOn ? 0.5f : 0));
    }
    shape.Box({-0.94f, 0.36f, 2.02f}, {0.94f, 0.54f, 2.24f}, Shade(Steel, 0.75f));
    shape.Box({-0.94f, 0.36f, -2.24f}, {0.94f, 0.54f, -2.02f}, Shade(Steel, 0.75f));
    shape.Box({-0.4f, 0.68f, 2.05f}, {0.4f, 0.82f, 2.15f}, Dark);
    for (int i = 0; i < 3; ++i) { // draws spots of rust
        // The spots lie on the bonnet, in front of the windows that end at z = 0.85, and 5 mm
        // above its top at 0.98. The braces also fix the order of the rolls: x first, then z.
        const Vec2 at{dice.Roll(-0.6f, 0.6f), dice.Roll(1, 1.9f)};
        shape.Spot(at, {dice.Roll(0.08f, 0.2f), dice.Roll(0.08f, 0.2f)}, 0.985f, Rust, dice, 6);
    }
}

// The table in AllPieces uses this overload, because it has the same parameters as the other draw
// functions.
void DrawCar(Shape& shape, Dice& dice)
{
    DrawCar(shape, dice, dice.PickColor({0x54687C, 0x74504B, 0x66705F, 0x6C685E, 0x4C5468}));
}

void DrawPatrol(Shape& shape, Dice& dice) // a police car; the scene adds its flashing lights
{
    DrawCar(shape, dice, 0x6C7482); // this grey looks white under a lamp, but is darker than the figures
    const Paint navy(0x2A3A5C);
    // The stripe spans 0.92 to 0.94 m from the middle, so it starts at the side of the body and
    // stands out by 2 cm.
    for (const float side : {-0.93f, 0.93f})
        shape.Box({side - 0.01f, 0.7f, -1.3f}, {side + 0.01f, 0.92f, 1.2f}, navy);
    // This cover reaches up to 1 m and so lies over the rust that DrawCar has put at 0.985 m.
    shape.Box({-0.9f, 0.97f, 0.95f}, {0.9f, 1, 2.05f}, navy);
    shape.Box({-0.6f, 1.55f, -0.5f}, {0.6f, 1.62f, -0.2f}, Dark);
    shape.Box({-0.58f, 1.62f, -0.48f}, {-0.1f, 1.78f, -0.22f}, Paint(0xD8484A, 0.6f));
    shape.Box({0.1f, 1.62f, -0.48f}, {0.58f, 1.78f, -0.22f}, Paint(0x4A7CF0, 0.6f));
}

void DrawBus(Shape& shape, Dice& dice)
{
    const Paint body = dice.PickColor({0x75684F, 0x566B7A, 0x6E514C}), band = Shade(Chalk, 0.95f);
    // DrawWheels draws an axle at each end of a car. With a z of 0.01 its two axles practically
    // coincide, so each call gives one axle of the bus, and the transform moves it to -2.9 or 2.9.
    shape.SetTransform({0, 0, -2.9f});
    DrawWheels(shape, 1.2f, 0.01f, 0.48f);
    shape.SetTransform({0, 0, 2.9f});
    DrawWheels(shape, 1.2f, 0.01f, 0.48f);
    // Without this reset the whole body would sit 2.9 m too far forward.
    shape.SetTransform({});
    shape.Box({-1.25f, 0.4f, -4.9f}, {1.25f, 1.3f, 4.9f}, body);
    shape.Box({-1.27f, 1.16f, -4.92f}, {1.27f, 1.32f, 4.92f}, band);
    shape.Box({-1.22f, 1.3f, -4.85f}, {1.22f, 2.35f, 4.85f}, Glass, 0.03f);
    // Eight posts from z = -4.83 to 7 * 1.38 - 4.83 = 4.83, evenly spread over the length. They
    // stand 0.03 m outside the glass, so they divide it into windows.
    for (int i = 0; i <= 7; ++i) {
        const float z = float(i) * 1.38f - 4.83f;
        shape.Box({-1.25f, 1.3f, z - 0.07f}, {1.25f, 2.35f, z + 0.07f}, Shade(body, 0.9f));
    }
    shape.Box({-1.27f, 2.33f, -4.92f}, {1.27f, 2.72f, 4.92f}, body, 0.1f);
    shape.Box({-0.7f, 2.7f, -2.6f}, {0.7f, 2.95f, -0.9f}, Shade(Steel, 0.9f), 0.08f);
    shape.Box({-0.7f, 2.7f, 1.3f}, {0.7f, 2.86f, 2.6f}, Shade(body, 0.8f), 0.08f);
    shape.Box({-0.9f, 2.38f, 4.85f}, {0.9f, 2.64f, 4.97f}, Paint{0xFFB347, 0.8f}); // the lit front sign of the bus
    for (const float side : {-0.9f, 0.9f}) {
        shape.Box({side - 0.2f, 0.7f, 4.8f}, {side + 0.2f, 0.92f, 4.95f}, Shade(Chalk, 1.1f));
        shape.Box({side - 0.2f, 0.7f, -4.95f}, {side + 0.2f, 0.92f, -4.8f}, Paint(0x7A3A38));
    }
}

void DrawVan(Shape& shape, Dice&) // an armoured van for money
{
    const Paint steel(0x4E6A5E), dark = Shade(steel, 0.75f), gold{0xFFC83A, 0.7f};
    // The shift moves both axles forward: they end up at z = -1.4 and 1.8.
    shape.SetTransform({0, 0, 0.2f});
    DrawWheels(shape, 1, 1.6f, 0.44f);
    shape.SetTransform({});
    shape.Box({-1.08f, 0.4f, -2.7f}, {1.08f, 0.8f, 2.7f}, dark);
    shape.Box({-1.1f, 0.78f, -2.72f}, {1.1f, 2.5f, 1.15f}, steel, 0.04f); // the strongroom
    // The band is 0.02 m larger than the strongroom all round. Its middle, at a height of 1.54 m,
    // is also the centre of the coins below.
    shape.Box({-1.12f, 1.42f, -2.74f}, {1.12f, 1.66f, 1.17f}, gold);
    shape.Box({-1.05f, 0.78f, 1.1f}, {1.05f, 1.3f, 2.72f}, steel, 0.05f);
    shape.Box({-0.98f, 1.28f, 1.1f}, {0.98f, 2.1f, 2.1f}, Glass, 0.16f);
    shape.Box({-0.85f, 2.06f, 1.1f}, {0.85f, 2.2f, 1.85f}, steel, 0.05f);
    for (const float side : {-1.f, 1.f}) { // draws a coin on each side, two headlights and two tail lights
        shape.Cylinder({side * 1.1f, 1.54f, -0.9f}, {side * 1.16f, 1.54f, -0.9f}, 0.5f, gold, 12);
        // Four sides make a square, which stands out by another 0.02 m from the round coin.
        shape.Cylinder({side * 1.16f, 1.54f, -0.9f}, {side * 1.18f, 1.54f, -0.9f}, 0.22f, Paint{0xFFF1BE, 0.9f}, 4);
        shape.Box({side * 0.75f - 0.2f, 0.86f, 2.66f}, {side * 0.75f + 0.2f, 1.08f, 2.78f}, Paint{0xFFE9C4, 1});
        shape.Box({side * 0.85f - 0.16f, 0.9f, -2.8f}, {side * 0.85f + 0.16f, 1.3f, -2.7f}, Paint{0xFF5A4A, 0.9f});
        // Each door reaches from 0.02 to 0.98 m beside the middle, which leaves a gap of 4 cm
        // between the two.
        shape.Box({side * 0.5f - 0.48f, 0.95f, -2.78f}, {side * 0.5f + 0.48f, 2.35f, -2.72f}, dark); // the van doors
    }
    shape.Prism({0, 2.5f, -0.2f}, 0.16f, 0.12f, 0.2f, 8, Paint{0xFFB347, 1});
}

// The joint is the origin, so turning the piece about its origin swings the bar, while the
// counterweight on the negative side moves the other way. The foot is a piece of its own and does
// not turn with it.
void DrawBoom(Shape& shape, Dice&) // the bar of a road barrier, 6 m along x from its joint
{
    // Ten sections of 0.6 m make up the 6 m. The odd ones glow and carry a strut down to the lower
    // rail, overlapping both the bar and the rail.
    for (int i = 0; i < 10; ++i) {
        const float x = float(i) * 0.6f;
        const Paint band = i % 2 ? Paint{0xFFB347, 0.5f} : Shade(Chalk, 1.05f);
        shape.Box({x, -0.16f, -0.1f}, {x + 0.6f, 0.16f, 0.1f}, band);
        if (i % 2) shape.Box({x + 0.24f, -0.85f, -0.03f}, {x + 0.36f, -0.14f, 0.03f}, Shade(Steel, 0.9f));
    }
    shape.Box({0.3f, -0.85f, -0.05f}, {6, -0.72f, 0.05f}, Shade(Steel, 0.8f));
    shape.Box({-0.7f, -0.24f, -0.18f}, {0, 0.24f, 0.18f}, Dark); // the counterweight of the barrier
}

void DrawBoomFoot(Shape& shape, Dice&)
{
    shape.Box({-0.35f, 0, -0.4f}, {0.35f, 1.2f, 0.4f}, Paint(0x8A7444), 0.06f);
    shape.Box({-0.37f, 0.55f, -0.42f}, {0.37f, 0.75f, 0.42f}, Dark);
    shape.Prism({0, 1.2f, 0}, 0.16f, 0.13f, 0.24f, 8, Paint{0xFFB347, 1});
}

void DrawBarrier(Shape& shape, Dice& dice) // a concrete barrier, 2.4 m along x, with a faded band
{
    // One roll for the whole piece, so barriers in a row differ slightly in brightness.
    const Paint stone = Shade(Concrete, dice.Roll(1.08f, 1.2f));
    shape.Box({-1.2f, 0, -0.34f}, {1.2f, 0.28f, 0.34f}, stone, 0.05f);
    shape.Box({-1.18f, 0.26f, -0.26f}, {1.18f, 0.86f, 0.26f}, stone, 0.08f);
    for (int i = 0; i < 4; ++i) {
        // Four slanted stripes. The first starts at -1.08, and the last at 3 * 0.58 - 1.08 = 0.66
        // and ends 0.42 further on at 1.08, so the band is centred.
        const float x = float(i) * 0.58f - 1.08f;
        for (const float side : {-1.f, 1.f}) {
            // The stripe leans inwards towards its upper edge, by 0.026 m, and must stay just
            // outside the concrete to be seen.
            const float z0 = side * 0.238f, z1 = side * 0.212f;
            const Vec3 a{x, 0.5f, z0}, b{x + 0.14f, 0.74f, z1}, c{x + 0.42f, 0.74f, z1}, d{x + 0.28f, 0.5f, z0};
            // A face is visible from one side only, which the order of its corners decides. The
            // far side of the barrier therefore needs the reverse order.
            if (side > 0)
                shape.Face({d, c, b, a}, Paint(0x9A7A45));
            else
                shape.Face({a, b, c, d}, Paint(0x9A7A45));
        }
    }
}

void DrawCrate(Shape& shape, Dice& dice)
{
    const Paint board = Shade(Wood, dice.Roll(0.95f, 1.15f)), frame = Shade(board, 0.75f);
    const float turn = dice.Roll(-12, 12);
    shape.SetTransform({}, turn);
    shape.Box({-0.5f, 0, -0.5f}, {0.5f, 0.98f, 0.5f}, board);
    // The two loops draw the twelve edges of the crate: four posts, four beams along z and four
    // along x. For the beams, `b` gives the height: 0.5 - 0.46 = 0.04 at the bottom and 0.96 at
    // the top.
    for (const float a : {-0.46f, 0.46f}) {
        for (const float b : {-0.46f, 0.46f}) {
            shape.Box({a - 0.08f, 0, b - 0.08f}, {a + 0.08f, 1, b + 0.08f}, frame);
            shape.Box({a - 0.08f, 0.5f + b - 0.06f, -0.54f}, {a + 0.08f, 0.5f + b + 0.06f, 0.54f}, frame);
            shape.Box({-0.54f, 0.5f + b - 0.06f, a - 0.08f}, {0.54f, 0.5f + b + 0.06f, a + 0.08f}, frame);
        }
    }
    // About six of ten crates end here. The others get a smaller crate on top, at the height of 1
    // m that the posts reach, turned by 25 degrees against the lower one.
    if (!dice.Chance(0.4f)) return;
    shape.SetTransform({dice.Roll(-0.1f, 0.1f), 1, dice.Roll(-0.1f, 0.1f)}, turn + 25);
    shape.Box({-0.35f, 0, -0.35f}, {0.35f, 0.6f, 0.35f}, Shade(board, 0.9f));
    shape.Box({-0.38f, 0.24f, -0.38f}, {0.38f, 0.36f, 0.38f}, frame);
}

void DrawBarrel(Shape& shape, Dice& dice)
{
    const Paint tin = dice.PickColor({0x5E7270, 0x7A5348, 0x7B7464, 0x52617A});
    shape.Prism({}, 0.34f, 0.34f, 0.98f, 10, tin);
    // The highest band ends at 1.01 m, above the barrel's own 0.98. The cap starts at 1 m, inside
    // that band, so no gap shows below it.
    for (const float y : {0.3f, 0.62f, 0.94f}) shape.Prism({0, y, 0}, 0.37f, 0.37f, 0.07f, 10, Shade(tin, 0.8f));
    shape.Prism({0.14f, 1, 0.1f}, 0.06f, 0.06f, 0.04f, 6, Dark);
}

void DrawLamp(Shape& shape, Dice& dice) // a street lamp with its arm along +z
{
    const Paint iron = 0x3B424E;
    shape.Prism({}, 0.2f, 0.15f, 0.45f, 6, iron);
    shape.Prism({0, 0.4f, 0}, 0.085f, 0.06f, 4.4f, 6, iron);
    // The arm starts at 4.75 m, inside the post that ends at 4.8, so the joint is closed.
    shape.Cylinder({0, 4.75f, 0}, {0, 5.05f, 0.55f}, 0.05f, iron);
    shape.Cylinder({0, 5.05f, 0.55f}, {0, 5.05f, 1.35f}, 0.05f, iron);
    shape.Box({-0.2f, 4.96f, 1.05f}, {0.2f, 5.12f, 1.75f}, iron, 0.04f);
    // The glowing plate is centred at z = 1.4, and the point in this lamp's table entry, {0, 4.6,
    // 1.4}, lies 0.28 m below it. Move both together.
    shape.Box({-0.15f, 4.88f, 1.12f}, {0.15f, 4.97f, 1.68f}, Paint{0xFFD79A, 1});
}

void DrawSign(Shape& shape, Dice& dice)
{
    shape.Cylinder({0, 0, 0}, {0.06f, 2.3f, 0}, 0.04f, Shade(Steel, 0.85f));
    const Paint face = dice.PickColor({0x4F6F86, 0x8A7444, 0x47708A});
    // From here on the origin is the middle of the board, just in front of the post, and the board
    // hangs up to 6 degrees askew. The parts that follow each come a little further forward, from
    // 0.05 to 0.085, so none hides the next.
    shape.SetTransform({0.06f, 1.95f, 0.05f}, 0, dice.Roll(-6, 6));
    shape.Box({-0.48f, -0.36f, 0}, {0.48f, 0.36f, 0.05f}, Chalk);
    shape.Box({-0.42f, -0.3f, 0.01f}, {0.42f, 0.3f, 0.065f}, face);
    shape.Box({-0.28f, -0.03f, 0.02f}, {0.16f, 0.05f, 0.08f}, Chalk);
    shape.Face({{0.12f, 0.16f, 0.085f}, {0.3f, 0.01f, 0.085f}, {0.12f, -0.14f, 0.085f}}, Chalk);
    // The same arrowhead with its corners in reverse order, so that it is visible from both sides.
    shape.Face({{0.12f, -0.14f, 0.085f}, {0.3f, 0.01f, 0.085f}, {0.12f, 0.16f, 0.085f}}, Chalk);
}

void DrawCross(Shape& shape, Dice&) // the neon sign of a pharmacy
{
    const Paint neon(0x59F0B0, 1);
    shape.Cylinder({}, {0, 3, 0}, 0.07f, Shade(Steel, 0.8f));
    shape.Box({-0.62f, 2.3f, -0.09f}, {0.62f, 3.54f, 0.03f}, Dark, 0.04f);
    // The first pass draws the wide bar, the second the high one. Both are centred at 2.92 m, the
    // middle of the dark board between 2.3 and 3.54. They overlap in one plane, which does not
    // show because they have the same paint.
    for (const float side : {0.f, 1.f}) { // draws neon tubes in the shape of a cross
        const float wide = side > 0 ? 0.18f : 0.5f, high = side > 0 ? 0.5f : 0.18f;
        shape.Box({-wide, 2.92f - high, 0.02f}, {wide, 2.92f + high, 0.09f}, neon);
    }
}

// ---- Yard and nature ----

void DrawTree(Shape& shape, Dice& dice)
{
    // The branch and the crown are placed relative to this height, so a tree of any size stays in
    // one piece.
    const float height = dice.Roll(1.7f, 2.3f);
    const Paint bark = Shade(Wood, 0.72f), leaves = Shade(Leaves, dice.Roll(0.85f, 1.05f));
    shape.Plate({-0.85f, -0.85f}, {0.85f, 0.85f}, -0.012f, Shade(Concrete, 0.82f));
    // The soil lies 2 mm above the stone border and the fallen leaves another 2 mm higher. Layers
    // at equal height would flicker.
    shape.Plate({-0.72f, -0.72f}, {0.72f, 0.72f}, -0.01f, Paint(0x3F3A36));
    shape.Prism({}, 0.26f, 0.14f, height, 6, bark);
    // The branch ends inside the second ball of leaves, so its tip is hidden.
    shape.Cylinder({0, height * 0.7f, 0}, {0.7f, height + 0.6f, 0.2f}, 0.07f, bark);
    // Only the crown moves in the wind. The sway is set back to 0 before the fallen leaves, which
    // must lie still.
    shape.SetSway(0.3f);
    shape.Ball({0, height + 1, 0}, {1.35f, 1.15f, 1.35f}, leaves, dice, 0.16f);
    shape.Ball({0.8f, height + 0.6f, 0.35f}, {0.8f, 0.7f, 0.8f}, Shade(leaves, 0.9f), dice, 0.16f);
    shape.Ball({-0.65f, height + 0.75f, -0.45f}, {0.85f, 0.75f, 0.85f}, Shade(leaves, 0.95f), dice, 0.16f);
    shape.SetSway(0);
    for (int i = 0; i < 7; ++i) { // draws fallen leaves
        const Vec2 at{dice.Roll(-1.8f, 1.8f), dice.Roll(-1.8f, 1.8f)};
        shape.Spot(at, {0.11f, 0.08f}, -0.008f, Paint(0x6B5F42), dice, 4);
    }
}

void DrawBush(Shape& shape, Dice& dice)
{
    shape.SetSway(0.1f);
    for (int i = 0; i < 3; ++i) {
        const float size = dice.Roll(0.34f, 0.55f);
        // The ball's centre is lower than its vertical radius, so it dips into the ground: a size
        // of 0.4 gives a centre at 0.28 and a radius of 0.34, or 6 cm below 0.
        shape.Ball({dice.Roll(-0.5f, 0.5f), size * 0.7f, dice.Roll(-0.35f, 0.35f)}, {size, size * 0.85f, size},
                   Shade(Leaves, dice.Roll(0.78f, 1)), dice, 0.18f);
    }
}

void DrawRubble(Shape& shape, Dice& dice)
{
    shape.Spot({0, 0}, {1.5f, 1.2f}, -0.007f, Shade(Concrete, 0.72f), dice, 10);
    for (int i = 0; i < 11; ++i) {
        const float size = dice.Roll(0.08f, 0.3f);
        // Each stone gets its own place, turn and tilt. It is sunk by 3 cm, so that a tilted stone
        // seems to lie in the rubble and not on it.
        shape.SetTransform({dice.Roll(-1.2f, 1.2f), -0.03f, dice.Roll(-0.9f, 0.9f)}, dice.Roll(0, 90),
                           dice.Roll(-20, 20));
        shape.Box({-size, 0, -size * 0.7f}, {size, size, size * 0.7f}, dice.PickColor({0x5B6472, 0x6B4B3F, 0x525A66}),
                  size * 0.2f);
    }
    // Without this reset the rusty bar would take the place and tilt of the last stone.
    shape.SetTransform({});
    shape.Cylinder({-0.5f, 0.1f, 0.2f}, {0.8f, 0.55f, -0.3f}, 0.025f, Rust, 4);
}

void DrawContainer(Shape& shape, Dice& dice) // a shipping container, 6 m along z
{
    const Paint tin = dice.PickColor({0x6B4A42, 0x45606E, 0x5B6B52}), dark = Shade(tin, 0.8f);
    // The container's floor stays visible while its walls and roof are transparent.
    shape.Box({-1.2f, 0, -3}, {1.2f, 0.09f, 3}, Shade(dark, 0.6f));
    // The walls and roof are one box that starts 1 cm above the floor, so the two do not share a
    // plane.
    shape.Box({-1.2f, 0.1f, -3}, {1.2f, 2.55f, 3}, dark);
    for (int i = 0; i < 14; ++i) { // draws ribs of the metal walls
        // Fourteen ribs, 0.22 m wide and 0.2 m apart, from z = -2.86 to 2.82. Each is a box
        // through the whole container that stands out 0.05 m on both sides, and the darker wall
        // shows between them.
        const float z = float(i) * 0.42f - 2.86f;
        shape.Box({-1.25f, 0.25f, z}, {1.25f, 2.4f, z + 0.22f}, tin);
    }
    // The frame: four beams along the container and four corner posts. They overlap the ends of
    // the walls and hide the edges.
    for (const float x : {-1.17f, 1.17f}) {
        for (const float y : {0.16f, 2.5f})
            shape.Box({x - 0.1f, y - 0.12f, -3.05f}, {x + 0.1f, y + 0.12f, 3.05f}, Shade(tin, 0.9f));
        for (const float z : {-2.97f, 2.97f})
            shape.Box({x - 0.1f, 0.05f, z - 0.08f}, {x + 0.1f, 2.62f, z + 0.08f}, Shade(tin, 0.9f));
    }
    // The bars and the dark gap between the doors are at the +z end only, so that is the front.
    for (const float x : {-0.75f, -0.35f, 0.35f, 0.75f})
        shape.Cylinder({x, 0.25f, 3.06f}, {x, 2.4f, 3.06f}, 0.03f, Steel, 4);
    shape.Box({-0.02f, 0.2f, 3}, {0.02f, 2.4f, 3.04f}, Dark);
}

void DrawTent(Shape& shape, Dice& dice) // a field hospital, 4 × 5 m
{
    const Paint cloth = dice.PickColor({0x6D7566, 0x77746A});
    const float x = 2, z = 2.5f, side = 1.3f, top = 2.5f;
    for (const float s : {-1.f, 1.f}) {
        // The sign changes x and z together, which turns the wall by half a circle instead of
        // mirroring it. The corners thus keep their order, and one order serves for both sides.
        // The walls lean in, from 2 m at the ground to 1.84 at the eaves.
        const Vec3 a{s * x, 0, -s * z}, b{s * x, 0, s * z}, c{s * x * 0.92f, side, s * z},
            d{s * x * 0.92f, side, -s * z};
        shape.Face({b, a, d, c}, cloth);
        shape.Face({c, d, {0, top, -s * z}, {0, top, s * z}}, Shade(cloth, 1.08f));
        const float end = s * z;
        const Vec3 l{-x, 0, end}, r{x, 0, end}, lh{-x * 0.92f, side, end}, rh{x * 0.92f, side, end},
            peak{0, top, end};
        // The end walls keep their left and right corners and change only z. That is a mirror
        // image, so here the order of the corners has to be reversed.
        if (s > 0)
            shape.Face({r, rh, peak, lh, l}, Shade(cloth, 0.9f));
        else
            shape.Face({l, lh, peak, rh, r}, Shade(cloth, 0.9f));
    }
    // The tent glows, lit from inside.
    shape.Face({{0.75f, 0, z + 0.02f}, {0, 1.9f, z + 0.02f}, {-0.75f, 0, z + 0.02f}}, Paint{0xC98F4E, 0.6f});
    // Ropes from the four corners of the eaves to the ground. They end 0.9 m beside the tent,
    // outside its block in the table.
    for (const float s : {-1.f, 1.f}) {
        shape.Cylinder({s * x * 0.92f, side, z}, {s * (x + 0.9f), 0, z + 0.5f}, 0.015f, Chalk, 3);
        shape.Cylinder({s * x * 0.92f, side, -z}, {s * (x + 0.9f), 0, -z - 0.5f}, 0.015f, Chalk, 3);
    }
    const Paint cross = 0x9C5650; // a faded red cross on the roof
    // The direction runs up the slope of the roof, from the eaves at (1.84, 1.3) to the ridge at
    // (0, 2.5). The cross is centred halfway, at (0.92, 1.9), and lifted slightly so that it does
    // not sink into the cloth.
    const Vec3 direction = Normalize(Vec3{-x * 0.92f, top - side, 0}),
               from{x * 0.46f + 0.01f, (side + top) / 2 + 0.03f, 0};
    // Draws a rectangle in the plane of the roof, with half its length up the slope and half its
    // width along the ridge. The two calls cross to make a sign of 1 m by 1 m.
    const auto bar = [&](float along, float across) {
        const Vec3 up = direction * along;
        shape.Face({from - up + Vec3{0, 0, across}, from - up - Vec3{0, 0, across}, from + up - Vec3{0, 0, across},
                    from + up + Vec3{0, 0, across}},
                   cross);
    };
    bar(0.5f, 0.16f);
    bar(0.16f, 0.5f);
}

void DrawTower(Shape& shape, Dice& dice) // a wooden watchtower
{
    const Paint beam = Shade(Wood, 0.8f);
    // The posts lean inwards, from 1.35 m at the ground to 1 m at the platform, and go on upright
    // to carry the roof.
    for (const float x : {-1.f, 1.f}) {
        for (const float z : {-1.f, 1.f}) {
            shape.Cylinder({x * 1.35f, 0, z * 1.35f}, {x, 4.6f, z}, 0.12f, beam, 4);
            shape.Cylinder({x, 4.5f, z}, {x, 6.6f, z}, 0.08f, beam, 4);
        }
        // The diagonals follow the lean of the posts: 1.32 m out near the ground and 1.08 m out at
        // 3.9 m. The next call uses `x` as a z value for the other two sides of the tower.
        shape.Cylinder({x * 1.32f, 0.5f, -1.32f}, {x * 1.08f, 3.9f, 1.08f}, 0.06f, Shade(beam, 0.9f), 4);
        shape.Cylinder({-1.32f, 0.5f, x * 1.32f}, {1.08f, 3.9f, x * 1.08f}, 0.06f, Shade(beam, 0.9f), 4);
        // a bar between two corner posts
        shape.Cylinder({x * 1.29f, 1, -1.29f}, {x * 1.29f, 1, 1.29f}, 0.07f, beam, 4);
        shape.Cylinder({-1.29f, 1, x * 1.29f}, {1.29f, 1, x * 1.29f}, 0.07f, beam, 4);
    }
    shape.Box({-1.4f, 4.4f, -1.4f}, {1.4f, 4.6f, 1.4f}, Wood);
    for (const float side : {-1.32f, 1.32f}) {
        shape.Box({side - 0.05f, 4.6f, -1.35f}, {side + 0.05f, 5.4f, 1.35f}, Shade(Wood, 0.95f));
        shape.Box({-1.35f, 4.6f, side - 0.05f}, {1.35f, 5.4f, side + 0.05f}, Shade(Wood, 0.95f));
    }
    // A prism with four sides and an upper radius of 0 is a pyramid.
    shape.Prism({0, 6.5f, 0}, 2.2f, 0, 1.1f, 4, Shade(Steel, 0.7f));
    shape.Box({-0.25f, 5.45f, 1.2f}, {0.25f, 5.85f, 1.6f}, Dark);
    // The lamp's glass starts inside the housing and stands out 4 cm from it, towards +z.
    shape.Box({-0.2f, 5.5f, 1.55f}, {0.2f, 5.8f, 1.64f}, Paint{0xFFE9C4, 1});
}

void DrawTank(Shape& shape, Dice& dice) // a fuel tank along z
{
    const Paint tin = dice.PickColor({0x76808A, 0x7F7766});
    // The supports reach up to 0.8 m, while the round tank goes down to 1.5 - 1.05 = 0.45, so it
    // rests in them and not on a single line.
    for (const float z : {-1.4f, 1.4f})
        shape.Box({-0.9f, 0, z - 0.2f}, {0.9f, 0.8f, z + 0.2f}, Shade(Concrete, 0.9f), 0.1f);
    shape.Cylinder({0, 1.5f, -2.4f}, {0, 1.5f, 2.4f}, 1.05f, tin, 12);
    for (const float z : {-1.6f, 0.f, 1.6f})
        shape.Cylinder({0, 1.5f, z - 0.08f}, {0, 1.5f, z + 0.08f}, 1.1f, Shade(tin, 0.8f), 12);
    shape.Prism({0, 2.5f, 0.8f}, 0.3f, 0.3f, 0.25f, 8, Shade(tin, 0.75f));
    shape.Cylinder({0.5f, 2.5f, -1}, {1.3f, 0.1f, -1}, 0.05f, Rust);
    // The stain lies around the lower end of the rusty pipe, at x = 1.3 and z = -1.
    shape.Spot({1.4f, -0.9f}, {0.7f, 0.9f}, -0.006f, Paint(0x1F232B), dice, 9);
}

void DrawRock(Shape& shape, Dice& dice)
{
    const float size = dice.Roll(0.75f, 1);
    // The rock's centre is at 0.45 of its size and its vertical radius is 0.8, so about a third of
    // the size is below the ground and the rock looks embedded.
    shape.Ball({0, size * 0.45f, 0}, {size * 1.1f, size * 0.8f, size * 0.9f}, Paint(0x626A74), dice, 0.22f);
    shape.Ball({size * 0.8f, 0.15f, 0.4f}, {0.35f, 0.3f, 0.4f}, Paint(0x585F69), dice, 0.22f);
}

void DrawBones(Shape& shape, Dice& dice)
{
    const Paint bone = 0x8F8F86;
    for (int i = 0; i < 4; ++i) { // draws ribs of a skeleton
        const float z = float(i) * 0.16f - 0.24f;
        // Each rib has two parts: one rises from the spine to the side, and the other bends back
        // down to the ground.
        for (const float side : {-1.f, 1.f}) {
            shape.Cylinder({0, 0.03f, z}, {side * 0.2f, 0.2f, z}, 0.022f, bone, 4);
            shape.Cylinder({side * 0.2f, 0.2f, z}, {side * 0.24f, 0.02f, z + 0.04f}, 0.02f, bone, 4);
        }
    }
    shape.Cylinder({0, 0.03f, -0.4f}, {0, 0.03f, 0.42f}, 0.03f, bone, 4);
    shape.Ball({0.06f, 0.13f, 0.6f}, {0.13f, 0.13f, 0.15f}, Shade(bone, 1.08f), dice, 0.05f);
    for (int i = 0; i < 3; ++i) {
        // The loose bones lie on the side away from the skull, around the lower end of the spine.
        const Vec3 at{dice.Roll(-0.7f, 0.7f), 0.03f, dice.Roll(-0.8f, -0.3f)};
        shape.Cylinder(at, at + Vec3{dice.Roll(-0.3f, 0.3f), 0, dice.Roll(0.1f, 0.3f)}, 0.03f, bone, 4);
    }
}

void DrawCorpse(Shape& shape, Dice& dice) // a dead man on his back, as large as the figures, with the head at +z
{
    const Paint shirt = dice.PickColor({0x8A4A42, 0x4A6A8A, 0x8A7A4A}), jeans = 0x34405C, skin = 0xC8A284,
                hair = 0x3A2A22;
    // Unlike the stains of other pieces, these are thin discs 12 mm high. They may overlap,
    // because they have the same height and the same paint.
    const auto drop = [&](Vec2 at, float radius) { // blood, as killed zombies leave it
        shape.Prism({at.X, 0, at.Y}, radius, radius, 0.012f, 14, Paint(0x152622));
    };
    drop({0.1f, 0.15f}, 0.62f);
    drop({-0.3f, -0.1f}, 0.45f);
    drop({0.42f, 0.42f}, 0.36f);
    drop({-0.92f, 0.22f}, 0.13f);
    drop({-0.78f, 0.5f}, 0.08f);
    drop({0.94f, 0.06f}, 0.12f);
    drop({0.72f, -0.3f}, 0.08f);
    for (const float side : {-1.f, 1.f}) {
        // The joints of a leg, from the hip towards -z. Thigh and shin share the knee as an end
        // point, so they stay connected when it is moved.
        const Vec3 hip{side * 0.13f, 0.12f, -0.2f}, knee{side * 0.2f, 0.13f, -0.58f},
            foot{side * 0.2f, 0.08f, -0.98f};
        shape.Cylinder(hip, knee, 0.11f, jeans, 6);
        shape.Cylinder(knee, foot, 0.085f, Shade(jeans, 0.9f), 6);
        shape.Box(foot - Vec3{0.07f, 0.07f, 0.1f}, foot + Vec3{0.07f, 0.2f, 0.03f}, Dark); // the shoes point up
    }
    shape.Box({-0.22f, 0.02f, -0.26f}, {0.22f, 0.23f, 0}, jeans, 0.03f);
    shape.Box({-0.23f, 0.02f, -0.02f}, {0.23f, 0.26f, 0.28f}, shirt, 0.03f);
    shape.Box({-0.29f, 0.02f, 0.26f}, {0.29f, 0.27f, 0.52f}, Shade(shirt, 1.08f), 0.04f);
    // One arm lies beside the head, the other one on the belly.
    shape.Cylinder({0.28f, 0.12f, 0.44f}, {0.6f, 0.08f, 0.6f}, 0.08f, shirt, 6);
    shape.Cylinder({0.6f, 0.08f, 0.6f}, {0.64f, 0.07f, 0.98f}, 0.06f, skin, 6);
    shape.Cylinder({-0.28f, 0.14f, 0.42f}, {-0.42f, 0.16f, 0.12f}, 0.08f, shirt, 6);
    shape.Cylinder({-0.42f, 0.16f, 0.12f}, {-0.04f, 0.32f, 0.06f}, 0.06f, skin, 6);
    shape.Ball({0.03f, 0.2f, 0.74f}, {0.2f, 0.2f, 0.22f}, skin, dice, 0.03f);
    // The hair is set 9 cm further back on the head and 3 cm lower than the skin, so that the face
    // stays free.
    shape.Ball({0.03f, 0.17f, 0.83f}, {0.22f, 0.2f, 0.2f}, hair, dice, 0.08f);
}

// For pieces that exist only as an entry in the table, such as "ledge", since the scene itself
// already shows a surface there.
void DrawNothing(Shape&, Dice&) {}

// Dropped money and signs for players. They glow, so that players notice them on the ground.
void DrawBills(Shape& shape, Dice&) // a coin, because players recognise it from 20 m, unlike banknotes
{
    const Paint gold{0xFFC83A, 0.85f}, dark{0xD98A1E, 0.7f}, light{0xFFF1BE, 0.95f};
    // The coin stands upright and floats: its centre is at 0.55 m and its radius is 0.36, so its
    // lowest point is 0.19 m above the ground.
    shape.Cylinder({0, 0.55f, -0.07f}, {0, 0.55f, 0.07f}, 0.36f, dark, 12);
    for (const float side : {-1.f, 1.f}) {
        // Both faces are built outwards from the rim in steps of 2 cm, so the coin looks the same
        // from either side.
        const Vec3 face{0, 0.55f, 0.07f * side}, out{0, 0, 0.02f * side};
        shape.Cylinder(face, face + out, 0.31f, gold, 12);
        shape.Cylinder(face + out, face + out * 2, 0.15f, light, 4);
    }
}

void DrawDiamond(Shape& shape, Dice&)
{
    const Paint low{0x1FA9D6, 0.8f}, high{0x4DE1FF, 0.9f}, top{0xD6F8FF, 1};
    // Each prism starts at the height and radius where the one below ends, at 0.55 m with 0.36 and
    // at 0.73 m with 0.2. Change these values in pairs, or the stone gets a step or a gap.
    shape.Prism({0, 0.15f, 0}, 0.02f, 0.36f, 0.4f, 6, low);
    shape.Prism({0, 0.55f, 0}, 0.36f, 0.2f, 0.18f, 6, high);
    shape.Prism({0, 0.73f, 0}, 0.2f, 0.19f, 0.01f, 6, top);
}

void DrawPointer(Shape& shape, Dice&) // an arrow that points down
{
    const Paint gold{0xFFE58C, 0.8f}, edge{0x141A29, 0};
    constexpr float behind = 0.02f; // metres; the dark edge lies behind the golden arrow
    // The notch at the top makes the arrow concave, so it is drawn as two triangles that meet in
    // the middle. The golden tip is the origin, and the dark arrow extends beyond it on all sides
    // to form the border.
    shape.Face({{0, -0.2f, behind}, {-0.94f, 1.16f, behind}, {0, 0.84f, behind}}, edge);
    shape.Face({{0, -0.2f, behind}, {0, 0.84f, behind}, {0.94f, 1.16f, behind}}, edge);
    shape.Face({{0, 0, 0}, {-0.75f, 1, 0}, {0, 0.72f, 0}}, gold);
    shape.Face({{0, 0, 0}, {0, 0.72f, 0}, {0.75f, 1, 0}}, gold);
}

void DrawPlate(Shape& shape, Dice&) // an upright sign, the background for text
{
    constexpr float x = 1.4f, low = -0.75f, high = 0.75f, cut = 0.2f, behind = 0.02f;
    // A rectangle of 2.8 by 1.5 m with its corners cut off by 0.2 m. It lies 0.02 m behind the
    // origin, like the border of the pointer, which leaves the plane at 0 free for what is drawn
    // on it.
    shape.Face({{cut - x, low, behind},
                {-x, low + cut, behind},
                {-x, high - cut, behind},
                {cut - x, high, behind},
                {x - cut, high, behind},
                {x, high - cut, behind},
                {x, low + cut, behind},
                {x - cut, low, behind}},
               Paint{0x141A29, 0});
}

void DrawSheet(Shape& shape, Dice&) { shape.Plate({-0.5f, -0.5f}, {0.5f, 0.5f}, 0, Chalk); } // a plain flat square

void DrawGate(Shape& shape, Dice& dice) // two posts 6 m apart and an open barrier
{
    for (const float x : {-3.2f, 3.2f}) {
        shape.Box({x - 0.3f, 0, -0.3f}, {x + 0.3f, 2.9f, 0.3f}, Shade(Concrete, 1.05f));
        shape.Box({x - 0.36f, 2.9f, -0.36f}, {x + 0.36f, 3.05f, 0.36f}, Shade(Concrete, 0.85f));
        shape.Prism({x, 3.05f, 0}, 0.14f, 0.1f, 0.24f, 6, Paint{0xFFB347, 0.9f});
    }
    shape.Box({-3, 3.3f, -0.08f}, {3, 3.9f, 0.08f}, Shade(Steel, 0.75f));
    // The coloured panel is thicker than the beam by 2 cm on each side, so it shows on the front
    // and on the back.
    shape.Box({-2.8f, 3.4f, -0.1f}, {2.8f, 3.8f, 0.1f}, Paint(0x4F6F86));
    for (int i = 0; i < 6; ++i) { // draws the raised bar of the barrier
        // Each section starts where the previous one ends. Six steps of -0.16 and 0.5 take the bar
        // from (2.8, 0.9) up to (1.84, 3.9). The table gives blocks to the two posts only, so the
        // passage stays open.
        const Vec3 from{2.8f - float(i) * 0.16f, 0.9f + float(i) * 0.5f, 0.4f};
        shape.Cylinder(from, from + Vec3{-0.16f, 0.5f, 0}, 0.06f, i & 1 ? Paint(0x8E5A50) : Shade(Chalk, 1.05f), 5);
    }
}

}

// The table is built on the first call and then lives until the program ends, so references and
// pointers to its entries remain valid.
const std::vector<Piece>& AllPieces()
{
    // Makes one block around the origin from half its width, half its length and its full height:
    // block(0.95, 2.2, 1.5) is 1.9 m wide, 4.4 m long and 1.5 m high. Props that are not centred
    // or not rectangular list their blocks by hand. The ship, for example, narrows towards the bow
    // in four blocks that meet at z = 11.4, 13.8 and 15.4.
    const auto block = [](float x, float z, float height) { return std::vector<Block>{{{-x, -z}, {x, z}, height}}; };
    // The values of an entry go by position, so an entry that sets a late value has to fill in
    // those before it, as "house" and "ledge" do. An empty list of blocks means that the piece has
    // no solid part here, as for "bush" and "rubble".
    static const std::vector<Piece> pieces{
        {"ground", {10, 10}, {}, DrawGround},
        {"street", {4, 10}, {}, DrawStreet},
        {"kerb", {}, {}, DrawKerb},
        {"pier", {2, 10}, {}, DrawPier},
        {"house", {}, block(4.6f, 4.1f, 6), DrawHouse, {}, false, false, 0, DrawRooms},
        {"wall", {}, block(3, 0.2f, 2.3f), DrawWall},
        // The navigation mesh would miss a thinner fence, because it would fit between two cells.
        {"fence", {}, block(3, 0.15f, 2.1f), DrawFence, {}, true},
        {"car", {}, block(0.95f, 2.2f, 1.5f), DrawCar},
        {"patrol", {}, block(0.95f, 2.2f, 1.5f), DrawPatrol},
        {"bus", {}, block(1.28f, 4.95f, 2.7f), DrawBus},
        {"van", {}, block(1.1f, 2.7f, 2.5f), DrawVan},
        {"boom", {}, {}, DrawBoom},
        {"boom_foot", {}, {}, DrawBoomFoot},
        {"barrier", {}, block(1.2f, 0.34f, 0.9f), DrawBarrier},
        {"crate", {}, block(0.55f, 0.55f, 1), DrawCrate},
        {"barrel", {}, block(0.36f, 0.36f, 1), DrawBarrel},
        {"lamp", {}, block(0.16f, 0.16f, 5), DrawLamp, {0, 4.6f, 1.4f}, true},
        {"sign", {}, {}, DrawSign},
        {"cross", {}, block(0.16f, 0.16f, 3), DrawCross, {0, 2.9f, 1.2f}, true, true},
        {"tree", {}, block(0.26f, 0.26f, 3), DrawTree},
        {"bush", {}, {}, DrawBush},
        {"rubble", {}, {}, DrawRubble},
        {"container", {}, block(1.25f, 3.05f, 2.6f), DrawContainer},
        {"tent", {}, block(2, 2.5f, 2), DrawTent},
        {"tower", {}, block(1.45f, 1.45f, 6), DrawTower},
        {"tank", {}, block(1.1f, 2.4f, 2.5f), DrawTank},
        {"rock", {}, block(0.85f, 0.75f, 1), DrawRock},
        {"bones", {}, {}, DrawBones},
        {"corpse", {}, {}, DrawCorpse},
        {"ledge", {1.1f, 2.9f}, {}, DrawNothing, {}, false, false, 2.65f}, // walkable roof of a container or a bus
        {"moor", {10, 10}, {}, DrawMoor},
        {"field", {10, 10}, {}, DrawField},
        {"mire", {}, {}, DrawMire},
        {"bank", {}, {}, DrawBank},
        {"snag", {}, block(0.4f, 0.4f, 3), DrawSnag},
        {"web", {}, block(2.8f, 0.25f, 2.6f), DrawWeb, {}, true},
        {"eggs", {}, {}, DrawEggs},
        {"water", {}, {}, DrawWater},
        {"quay", {}, block(10, 0.5f, 0.4f), DrawQuay, {}, true},
        {"crane", {}, {{{-4, -3}, {-3, 3}, 7}, {{3, -3}, {4, 3}, 7}}, DrawCrane},
        {"ship",
         {},
         {{{-4.3f, -17.3f}, {4.3f, 11.4f}, 8},
          {{-3, 11.4f}, {3, 13.8f}, 8},
          {{-1.4f, 13.8f}, {1.4f, 15.4f}, 8},
          {{-0.7f, 15.4f}, {0.7f, 17.2f}, 8}},
         DrawShip,
         {},
         false,
         false,
         0,
         DrawShipInside},
        {"salt", {10, 10}, {}, DrawSalt},
        {"track", {}, {}, DrawTrack},
        {"boat",
         {},
         {{{-1.7f, -4}, {1.7f, 1.4f}, 2.6f}, {{-1.2f, 1.4f}, {1.2f, 3}, 2.6f}, {{-0.6f, 3}, {0.6f, 4.1f}, 2.6f}},
         DrawBoat,
         {},
         false,
         false,
         0,
         DrawBoatInside},
        {"ribs",
         {},
         {{{-1, -4.6f}, {1, -3.4f}, 2.4f}, {{-1.8f, -3.4f}, {1.8f, 2}, 2.4f}, {{-1.1f, 2}, {1.1f, 4.6f}, 2.4f}},
         DrawRibs,
         {},
         true},
        {"buoy", {}, block(0.9f, 0.9f, 2.6f), DrawBuoy, {0, 2.5f, 0.8f}, true},
        {"anchor", {}, block(1, 0.35f, 1.6f), DrawAnchor},
        {"nets", {}, block(3, 0.15f, 2), DrawNets, {}, true},
        {"lighthouse", {}, block(2.3f, 2.3f, 12), DrawLighthouse, {0, 3.4f, -3}},
        {"deck", {10, 10}, {}, DrawDeck},
        {"helipad", {}, {}, DrawHelipad},
        {"brink", {}, block(10, 0.4f, 1.1f), DrawBrink, {}, true},
        {"depth", {}, {}, DrawDepth},
        {"hatch", {}, {}, DrawHatch},
        {"vent", {}, block(1.1f, 0.8f, 1.2f), DrawVent},
        {"pillar", {}, block(0.54f, 0.54f, 1.9f), DrawPillar},
        {"lorry", {}, {}, DrawLorry},
        {"lorry_hurt", {}, {}, DrawLorryHurt},
        {"lorry_ruin", {}, {}, DrawLorryRuin},
        {"lorry_wreck", {}, {}, DrawLorryWreck},
        {"gear", {}, {}, DrawGear},
        {"pump", {}, block(2, 0.5f, 1.8f), DrawPump},
        {"scrap", {}, block(1.9f, 1.6f, 2.3f), DrawScrap},
        {"hoist", {}, {{{-4, -1.2f}, {-3.6f, 1.2f}, 4.2f}, {{3.6f, -1.2f}, {4, 1.2f}, 4.2f}}, DrawHoist, {}, true},
        {"barricade", {}, {}, DrawBarricade},
        {"barricade_hurt", {}, {}, DrawBarricadeHurt},
        {"barricade_ruin", {}, {}, DrawBarricadeRuin},
        {"gun_foot", {}, {}, DrawGunFoot},
        {"gun_body", {}, {}, DrawGunBody},
        {"gun_barrels", {}, {}, DrawGunBarrels},
        {"gun_wreck", {}, {}, DrawGunWreck},
        {"bills", {}, {}, DrawBills},
        {"diamond", {}, {}, DrawDiamond},
        {"parachute", {}, {}, DrawParachute},
        {"supply", {}, {}, DrawSupply},
        {"flask", {}, {}, DrawFlask},
        {"medkit", {}, {}, DrawMedkit},
        {"helicopter", {}, {}, DrawHelicopter},
        {"rotor", {}, {}, DrawRotor},
        {"snowflake", {}, {}, DrawSnowflake},
        {"hourglass", {}, {}, DrawHourglass},
        {"rocket", {}, {}, DrawRocket},
        {"flasks", {}, {}, DrawFlasks},
        {"health", {}, {}, DrawHealth},
        {"spark", {}, {}, DrawSpark},
        {"chest", {}, {}, DrawChest},
        {"coin", {}, {}, DrawCoin},
        {"locker", {}, {}, DrawLocker},
        {"locker_door", {}, {}, DrawLockerDoor},
        {"pointer", {}, {}, DrawPointer},
        {"plate", {}, {}, DrawPlate},
        {"sheet", {}, {}, DrawSheet},
        {"gate", {}, {{{-3.5f, -0.3f}, {-2.9f, 0.3f}, 3}, {{2.9f, -0.3f}, {3.5f, 0.3f}, 3}}, DrawGate},
    };
    return pieces;
}

// Compares names exactly, including case, from the start of the table, so the first of two equal
// names would win. An unknown name gives null, which the caller has to check. The result points
// into the table and must not be deleted.
const Piece* FindPiece(std::string_view name)
{
    for (const Piece& piece : AllPieces()) {
        if (name == piece.Name) return &piece;
    }
    return nullptr;
}

}
