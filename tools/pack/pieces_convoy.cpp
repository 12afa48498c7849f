/*
 * Builds scenery out of boxes, cylinders, flat faces and spots that each function adds to the
 * Shape it is given. The lorry has one routine for its four states of damage, and thin wrappers
 * turn each state into a function with the signature of Piece::Draw. The dice supply colours, gaps
 * and small offsets, while the main dimensions are fixed. Code that sets a transform on the shape
 * resets it before drawing parts that belong flat on the ground, because the transform stays in
 * force until then.
 */
#include "pack/pieces_draw.h"

#include <cmath>

// Pieces for the story missions: a broken lorry, its surroundings, and objects near which players look for gears.
namespace pack {

using namespace engine;

namespace {

// `side` is -1 or 1 and points away from the lorry: the tyre extends 0.32 m inwards from at.X, the
// hub 0.04 m outwards. at.Y is ignored, as the height follows from the radius.
void DrawWheel(Shape& shape, Vec3 at, float side, bool isFlat)
{
    // A flat wheel keeps its radius but its centre drops to 0.34, so its lowest 0.16 m sinks into
    // the ground and it looks squashed.
    const float radius = 0.5f, height = isFlat ? 0.34f : radius;
    shape.Cylinder({at.X - side * 0.32f, height, at.Z}, {at.X, height, at.Z}, radius, Paint(0x1D2027), 10);
    shape.Cylinder({at.X, height, at.Z}, {at.X + side * 0.04f, height, at.Z}, radius * 0.5f, Shade(Steel, 1.1f), 7);
}

// Draws an armoured lorry, 2.4 × 6 m, with its front along +z. `ruin`: 0 (intact) to 3 (a burnt wreck).
void DrawLorry(Shape& shape, Dice& dice, int ruin)
{
    const bool isWreck = ruin == 3;
    const Paint paint = isWreck ? Paint(0x33302F) : Shade(Paint(0xD9772B), 1 - 0.1f * float(ruin));
    const Paint plate = isWreck ? Paint(0x2A2C31) : Shade(Steel, 1.1f - 0.12f * float(ruin));
    const Paint canvas = isWreck ? Paint(0x262729) : Paint(0xB8A27A);
    // Each call rolls anew, so neighbouring parts rust differently. The share of rust is at most
    // 0.22 per step of damage, such as 0.44 for ruin 2; an intact lorry has none and makes no roll
    // here.
    const auto worn = [&](Paint base) { return Mix(base, Rust, ruin == 0 ? 0 : dice.Roll(0, 0.22f * float(ruin))); };

    // Wheels come before the transform below, so they stay upright on the ground while the body
    // leans. With ruin 2, only the front wheel at +x is flat; a wreck has six flat ones.
    for (const float side : {-1.f, 1.f}) {
        for (const float z : {2.05f, -0.95f, -2.15f})
            DrawWheel(shape, {side * 1.16f, 0, z}, side, isWreck || (ruin == 2 && side > 0 && z > 0));
    }
    // The body leans by 3 and sinks 0.1 m with ruin 2, and by 6 and 0.2 m with ruin 3.
    const float lean = ruin < 2 ? 0 : 3.f * float(ruin - 1);
    shape.SetTransform({0, ruin < 2 ? 0 : -0.1f * float(ruin - 1), 0}, 0, lean);
    shape.Box({-1, 0.55f, -2.95f}, {1, 0.85f, 2.9f}, Dark); // the frame of the lorry

    // The cab: a bonnet, windows on all sides, a lamp on each side.
    shape.Box({-1.08f, 0.8f, 1.75f}, {1.08f, 1.62f, 2.95f}, worn(paint), 0.08f);
    shape.Box({-1.12f, 0.8f, 0.55f}, {1.12f, 2.5f, 1.85f}, worn(paint), 0.07f);
    shape.Box({-0.92f, 1.68f, 1.7f}, {0.92f, 2.28f, 1.86f}, isWreck ? Dark : Glass);
    for (const float side : {-1.f, 1.f})
        shape.Box({side * 1.08f - 0.05f, 1.68f, 0.85f}, {side * 1.08f + 0.05f, 2.25f, 1.6f}, isWreck ? Dark : Glass);
    for (int i = 0; i < 4; ++i) // draws bars in front of the radiator
        shape.Box({-0.72f, 0.95f + 0.15f * float(i), 2.92f}, {0.72f, 1.02f + 0.15f * float(i), 3.02f}, plate);
    shape.Box({-1.2f, 0.5f, 2.9f}, {1.2f, 0.84f, 3.15f}, plate, 0.04f);
    for (const float side : {-0.86f, 0.86f}) {
        // With ruin 2, just the lamp at -x still shines.
        const bool isOn = !isWreck && (ruin < 2 || side < 0);
        shape.Box({side - 0.17f, 1, 2.9f}, {side + 0.17f, 1.32f, 3.03f}, isOn ? Paint{0xFFF0C8, 1} : Dark);
    }
    if (ruin < 2) shape.Box({-0.5f, 2.48f, 1}, {0.5f, 2.64f, 1.3f}, Paint{0xFFB347, 0.9f}); // the lamp on the roof

    // The load area. Its canvas disappears with growing damage.
    shape.Box({-1.2f, 0.85f, -3}, {1.2f, 1.05f, 0.4f}, worn(plate));
    // A plate is 0.78 m long and they start 0.84 m apart, which leaves gaps of 0.06 m. Each is
    // missing with a chance of 0.2 per step of damage, so 0.6 on a wreck.
    for (int i = 0; i < 4; ++i) { // draws plates along both sides
        const float z = -2.95f + 0.84f * float(i);
        for (const float side : {-1.f, 1.f}) {
            if (dice.Chance(0.2f * float(ruin))) continue;
            shape.Box({side * 1.2f - 0.05f, 1, z}, {side * 1.2f + 0.05f, 1.68f, z + 0.78f},
                      worn(dice.Chance(0.3f) ? paint : plate));
        }
    }
    for (int i = 0; i < 5; ++i) { // draws hoops with canvas between them
        const float z = -2.9f + 0.8f * float(i);
        for (const float side : {-1.f, 1.f}) {
            shape.Cylinder({side * 1.12f, 1, z}, {side * 1.05f, 2.2f, z}, 0.045f, Dark, 4);
            shape.Cylinder({side * 1.05f, 2.2f, z}, {0, 2.6f, z}, 0.045f, Dark, 4);
        }
        // Five hoops bound four sections of canvas, so the last hoop starts none. Sections vanish
        // with a chance of 0.25 for ruin 1 and 0.5 for ruin 2; a wreck has bare hoops.
        if (i == 4 || isWreck || (ruin > 0 && dice.Chance(0.25f * float(ruin)))) continue;
        const float end = z + 0.8f;
        for (const float side : {-1.f, 1.f}) {
            // These points lie slightly outside the hoops, such as the ridge at 2.65 over hoops
            // that meet at 2.6, so that the canvas covers them.
            const Vec3 foot{side * 1.14f, 1.6f, z}, edge{side * 1.08f, 2.24f, z}, ridge{0, 2.65f, z};
            const auto on = [end](Vec3 point) { return Vec3{point.X, point.Y, end}; };
            const Paint cloth = Shade(canvas, dice.Roll(0.92f, 1.06f));
            if (side > 0) {
                shape.Face({foot, edge, on(edge), on(foot)}, Shade(cloth, 0.85f));
                shape.Face({edge, ridge, on(ridge), on(edge)}, cloth);
            } else {
                // Mirroring the points in x would turn the faces inwards, so this side lists them
                // in reverse order to keep them facing out.
                shape.Face({on(foot), on(edge), edge, foot}, Shade(cloth, 0.85f));
                shape.Face({on(edge), on(ridge), ridge, edge}, cloth);
            }
        }
    }
    // Without this reset the burnt ground would lean and sink with the body.
    shape.SetTransform({});
    if (isWreck) shape.Spot({0, 0}, {2.1f, 3.6f}, -0.004f, Paint(0x191A1D), dice, 12); // burnt ground
}

}

// Piece::Draw has no parameter for damage, so each state needs its own function.
void DrawLorry(Shape& shape, Dice& dice) { DrawLorry(shape, dice, 0); }
void DrawLorryHurt(Shape& shape, Dice& dice) { DrawLorry(shape, dice, 1); }
void DrawLorryRuin(Shape& shape, Dice& dice) { DrawLorry(shape, dice, 2); }
void DrawLorryWreck(Shape& shape, Dice& dice) { DrawLorry(shape, dice, 3); }

// Centred on the origin, so it reaches from -0.5 to 0.5 in height rather than standing on the
// ground.
void DrawGear(Shape& shape, Dice&) // a gear, upright and 1 m wide; glows, because players must find it
{
    constexpr int Teeth = 8;
    const Paint gold{0xFFC83A, 0.8f}, dark{0xD98A1E, 0.6f}, light{0xFFF1BE, 0.95f};
    shape.Cylinder({0, 0, -0.1f}, {0, 0, 0.1f}, 0.36f, gold, 16);
    for (int i = 0; i < Teeth; ++i) {
        // Angles count from straight up: tooth 0 points along +y, tooth 2 along +x. Teeth start at
        // 0.3, inside the disc of radius 0.36, so no gap shows.
        const float angle = float(i) * 2 * Pi / Teeth;
        const Vec3 out{std::sin(angle), std::cos(angle), 0};
        shape.Cylinder(out * 0.3f, out * 0.5f, 0.1f, dark, 4);
    }
    for (const float side : {-1.f, 1.f}) {
        shape.Cylinder({0, 0, side * 0.1f}, {0, 0, side * 0.13f}, 0.27f, light, 16);
        shape.Cylinder({0, 0, side * 0.13f}, {0, 0, side * 0.15f}, 0.13f, Dark, 10);
    }
}

void DrawPump(Shape& shape, Dice& dice) // two petrol pumps on a base, 4 m along x
{
    shape.Box({-2, 0, -0.5f}, {2, 0.16f, 0.5f}, Shade(Concrete, 1.15f), 0.05f);
    for (const float x : {-1.1f, 1.1f}) {
        const Paint body = dice.PickColor({0x8A4A42, 0x4F7080});
        shape.Box({x - 0.38f, 0.16f, -0.28f}, {x + 0.38f, 1.55f, 0.28f}, body, 0.03f);
        shape.Box({x - 0.42f, 1.5f, -0.32f}, {x + 0.42f, 1.85f, 0.32f}, Shade(Chalk, 1.1f), 0.04f);
        // Both faces get a display and a hose, but both hoses hang on the +x side of the pump.
        for (const float side : {-1.f, 1.f}) {
            shape.Box({x - 0.28f, 1.05f, side * 0.28f - 0.02f}, {x + 0.28f, 1.4f, side * 0.28f + 0.02f},
                      Paint{0x9FE0C8, 0.7f});
            shape.Cylinder({x + 0.42f, 1.2f, side * 0.1f}, {x + 0.6f, 0.5f, side * 0.2f}, 0.035f, Dark, 4);
        }
    }
    shape.Spot({dice.Roll(-0.6f, 0.6f), 1.3f}, {0.8f, 0.5f}, -0.006f, Paint(0x1F232B), dice, 9);
}

void DrawScrap(Shape& shape, Dice& dice) // a pile of pressed cars
{
    shape.Spot({0, 0}, {2.4f, 2}, -0.006f, Paint(0x262A32), dice, 10);
    // Layers are 0.78 m apart and a car is 0.76 m high, so the cars of one layer rest just above
    // those below: two, two, then one.
    const Vec3 positions[]{
        {-0.9f, 0, 0.2f}, {0.95f, 0, -0.2f}, {-0.75f, 0.78f, -0.1f}, {0.8f, 0.78f, 0.2f}, {0, 1.56f, 0}};
    for (const Vec3& position : positions) {
        const Paint body = dice.PickColor({0x54687C, 0x74504B, 0x66705F, 0x7F7B70, 0x7A5348});
        shape.SetTransform(position, dice.Roll(-14, 14), dice.Roll(-4, 4));
        shape.Box({-0.82f, 0, -1.35f}, {0.82f, 0.48f, 1.35f}, Shade(body, 0.85f), 0.04f);
        shape.Box({-0.74f, 0.46f, -1.2f}, {0.74f, 0.76f, 1.2f}, body, 0.14f);
        shape.Box({-0.84f, 0.2f, -1.1f}, {0.84f, 0.28f, 1.1f}, Rust);
    }
    // Otherwise the rods below would be placed relative to the top car, 1.56 m up.
    shape.SetTransform({});
    for (int i = 0; i < 5; ++i) {
        const Vec3 at{dice.Roll(-1.9f, 1.9f), 0, dice.Roll(1.3f, 1.9f) * (dice.Chance(0.5f) ? 1.f : -1.f)};
        shape.Cylinder(at, at + Vec3{dice.Roll(-0.6f, 0.6f), dice.Roll(0.1f, 0.5f), dice.Roll(-0.4f, 0.4f)}, 0.05f,
                       Rust, 4);
    }
}

void DrawHoist(Shape& shape, Dice& dice) // a crane on four legs, 8 m along x, without a load
{
    const Paint beam(0xB08A3A);
    for (const float x : {-3.8f, 3.8f}) {
        // The legs lean inwards, from z = 1.1 at the foot to 0.275 at the top, where they meet the
        // beam.
        for (const float z : {-1.1f, 1.1f})
            shape.Cylinder({x, 0, z}, {x, 4.2f, z * 0.25f}, 0.13f, Shade(beam, 0.85f), 5);
        shape.Cylinder({x, 1.5f, -0.85f}, {x, 1.5f, 0.85f}, 0.08f, Shade(beam, 0.8f), 4);
    }
    shape.Box({-4.2f, 4.1f, -0.22f}, {4.2f, 4.5f, 0.22f}, beam);
    // Rolled once and shared by trolley, rope and hook, so they stay together. The trolley reaches
    // x = 1.95 at most, well clear of the legs at 3.8.
    const float hook = dice.Roll(-1.6f, 1.6f);
    shape.Box({hook - 0.35f, 3.85f, -0.34f}, {hook + 0.35f, 4.62f, 0.34f}, Dark, 0.04f);
    shape.Cylinder({hook, 3.9f, 0}, {hook, 2.7f, 0}, 0.035f, Steel, 4);
    shape.Cylinder({hook, 2.72f, 0}, {hook + 0.2f, 2.45f, 0}, 0.06f, Shade(Steel, 1.2f), 5);
    shape.Cylinder({hook + 0.2f, 2.45f, 0}, {hook - 0.05f, 2.3f, 0}, 0.06f, Shade(Steel, 1.2f), 5);
}

}
