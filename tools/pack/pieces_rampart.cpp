/*
 * Draws barricades in three states of damage and a gun in separate parts, along with its wreck.
 * The states share one routine, in which a number from 0 to 2 scales how far posts lean, how many
 * boards are missing and how far they hang. Foot, body and barrels of the gun have fixed shapes
 * and ignore the dice, while barricades and the wreck vary with it.
 */
#include "pack/pieces_draw.h"

#include <cmath>

// Pieces for the defence of a rampart: barricades and guns.
namespace pack {

using namespace engine;

// Draws a barricade of 9 m with spikes to the front. With each step of `ruin`, more boards are missing or hang down.
static void DrawBarricade(Shape& shape, Dice& dice, int ruin)
{
    for (int i = 0; i < 7; ++i) { // draws posts, each with a spike in front
        // The lean is multiplied by `ruin`, so the posts of an intact barricade stand upright. At
        // 2 they lean between 0.44 m back and 0.6 m forward.
        const float x = float(i) * 1.45f - 4.35f, lean = float(ruin) * dice.Roll(-0.22f, 0.3f);
        shape.Cylinder({x, 0, -0.1f}, {x + lean * 0.5f, 1.75f - float(ruin) * 0.12f, -0.1f + lean}, 0.1f,
                       Shade(Wood, 0.8f), 5);
        // At the last stage only odd posts keep their spike, three of seven.
        if (ruin < 2 || i % 2)
            shape.Cylinder({x + 0.5f, 0.15f, -0.2f}, {x + 0.5f, 0.95f, 1.15f}, 0.07f, Shade(Wood, 1.15f), 4);
    }
    for (int row = 0; row < 4; ++row) {
        for (int i = 0; i < 4; ++i) {
            // The chance is 0, 0.28 or 0.56, so of 16 boards none, about 4 or about 9 are missing.
            if (dice.Chance(0.28f * float(ruin))) continue;
            const float x = float(i) * 2.2f - 3.3f, y = 0.3f + 0.4f * float(row);
            // One end drops by this value and the other rises by it. The factor is 1, 4 or 7,
            // which allows up to 0.08, 0.32 or 0.56 m.
            const float hang = dice.Roll(-0.08f, 0.08f) * (1 + 3 * float(ruin));
            const Paint board = Shade(dice.Chance(0.25f) ? Paint(0x5E7080) : Wood, dice.Roll(0.85f, 1.15f));
            shape.Cylinder({x - 1.15f, y + hang, 0.06f}, {x + 1.15f, y - hang, 0.06f}, 0.15f, board, 4);
        }
    }
    for (int i = 0; i < 9; ++i) { // draws sandbags behind the barricade
        const float x = float(i) * 1 - 4;
        shape.Ball({x, 0.2f, -0.65f}, {0.55f, 0.22f, 0.34f}, Shade(Paint(0x8A7E66), dice.Roll(0.85f, 1.05f)), dice,
                   0.05f);
        // The upper row has one bag fewer, each lying over the gap between two lower ones; it is
        // gone at the last stage.
        if (i < 8 && ruin < 2)
            shape.Ball({x + 0.5f, 0.55f, -0.6f}, {0.52f, 0.2f, 0.32f}, Shade(Paint(0x8A7E66), dice.Roll(0.9f, 1.1f)),
                       dice, 0.05f);
    }
}

void DrawBarricade(Shape& shape, Dice& dice) { DrawBarricade(shape, dice, 0); }
void DrawBarricadeHurt(Shape& shape, Dice& dice) { DrawBarricade(shape, dice, 1); }
void DrawBarricadeRuin(Shape& shape, Dice& dice) { DrawBarricade(shape, dice, 2); }

// The parts of the gun. Each part's origin is the point around which it turns; the barrels point along z.

void DrawGunFoot(Shape& shape, Dice& dice)
{
    for (int i = 0; i < 4; ++i) {
        // The added half step puts the legs on the diagonals, at 45, 135, 225 and 315 degrees.
        const float angle = (float(i) + 0.5f) * Pi / 2;
        const Vec3 foot{std::sin(angle) * 1.05f, 0.06f, std::cos(angle) * 1.05f};
        shape.Cylinder({0, 0.75f, 0}, foot, 0.09f, Shade(Steel, 0.8f), 5);
        // The leg ends 0.06 m above the ground, so the pad is lowered by as much to stand on it.
        shape.Prism(foot - Up * 0.06f, 0.18f, 0.14f, 0.12f, 6, Dark);
    }
    shape.Prism({0, 0.55f, 0}, 0.3f, 0.24f, 0.5f, 8, Shade(Steel, 0.95f));
}

void DrawGunBody(Shape& shape, Dice& dice)
{
    shape.Box({-0.34f, -0.24f, -0.75f}, {0.34f, 0.3f, 0.5f}, Paint(0xC98A3A), 0.05f);
    shape.Box({-0.28f, 0.28f, -0.6f}, {0.28f, 0.42f, 0.2f}, Dark, 0.04f);
    for (const float side : {-1.f, 1.f}) { // draws ammunition, and plates that protect the gunner
        shape.Box({side * 0.56f - 0.2f, -0.3f, -0.5f}, {side * 0.56f + 0.2f, 0.16f, 0.12f},
                  Shade(Paint(0x4F6B4A), 1.1f), 0.03f);
        // Each plate is drawn twice with opposite orders of corners, in two tones, once for each
        // of its sides.
        shape.Face({{side * 0.4f, -0.35f, 0.52f},
                    {side * 0.4f, 0.75f, 0.42f},
                    {side * 1.15f, 0.6f, 0.2f},
                    {side * 1.1f, -0.3f, 0.3f}},
                   Steel);
        shape.Face({{side * 1.1f, -0.3f, 0.3f},
                    {side * 1.15f, 0.6f, 0.2f},
                    {side * 0.4f, 0.75f, 0.42f},
                    {side * 0.4f, -0.35f, 0.52f}},
                   Shade(Steel, 0.8f));
    }
}

void DrawGunBarrels(Shape& shape, Dice& dice)
{
    for (int i = 0; i < 6; ++i) {
        const float angle = float(i) * Pi / 3;
        // The barrels stand in a circle of 0.15 m around the z axis, so turning the part around
        // this axis makes them circle.
        const Vec3 at{std::sin(angle) * 0.15f, std::cos(angle) * 0.15f, 0};
        shape.Cylinder(at + Forward * 0.3f, at + Forward * 1.85f, 0.055f, Shade(Steel, i % 2 ? 1.25f : 1.05f), 6);
    }
    // The rings have a radius of 0.24, more than the 0.205 that the barrels reach, and so enclose
    // them.
    for (const float z : {0.42f, 1.1f, 1.68f}) shape.Cylinder({0, 0, z}, {0, 0, z + 0.1f}, 0.24f, Dark, 9);
}

void DrawGunWreck(Shape& shape, Dice& dice)
{
    shape.Prism({}, 0.6f, 0.3f, 0.5f, 7, Dark);
    for (int i = 0; i < 7; ++i)
        shape.Cylinder({dice.Roll(-0.4f, 0.4f), 0.2f, dice.Roll(-0.4f, 0.4f)},
                       {dice.Roll(-1, 1), dice.Roll(0.1f, 0.7f), dice.Roll(-1, 1)}, 0.06f, Rust, 5);
}

}
