/*
 * Builds harbour and sea-bed scenery out of simple solids and flat faces. A drawing function adds
 * geometry to the Shape it is given, in metres with y up and the ground near 0, and takes its
 * random variety from the Dice. Hulls come from tables of cross-sections: DrawHull skins a table,
 * and DrawHullInside derives a flat outline from the same table and skins that with DrawHull too.
 * Functions that tilt a piece do so through the transform stored in the Shape, so they draw flat
 * ground marks first and reset the transform at the end.
 */
#include "pack/pieces_draw.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>

// Pieces for scenes in a harbour and on a dry sea bed.
namespace pack {

using namespace engine;

namespace {

constexpr Paint Bed = 0x4A4A50, Crust = 0x67676E, Wet = 0x3C3D46, Planks = 0x6B5C4E, Ochre = 0x86764C;

// Along is the z position. The two widths are half widths, because DrawHull mirrors a section to
// both sides of x = 0. Height is the edge of the deck; the height of the keel is shared by a whole
// hull and passed separately.
struct Frame { // a cross-section of a ship's hull
    float Along, KeelHalfWidth, DeckHalfWidth, Height;
};

// Joins neighbouring frames with side plates, rails and deck. The list must not be empty, since
// the stern is read from its first entry, and the frames must run from stern to bow with rising
// Along, or the faces turn inside out.
void DrawHull(Shape& shape, std::span<const Frame> frames, float foot, Paint side, Paint deck)
{
    for (size_t i = 0; i + 1 < frames.size(); ++i) {
        const Frame a = frames[i], b = frames[i + 1];
        for (const float sign : {-1.f, 1.f}) {
            const Vec3 lowA{sign * a.KeelHalfWidth, foot, a.Along}, highA{sign * a.DeckHalfWidth, a.Height, a.Along};
            const Vec3 lowB{sign * b.KeelHalfWidth, foot, b.Along}, highB{sign * b.DeckHalfWidth, b.Height, b.Along};
            // The brightness cycles through 0.94, 1.00 and 1.06 along the hull, so two
            // neighbouring plates never share a shade and the joints stay visible.
            const Paint plate = Shade(side, 0.94f + 0.06f * float(i % 3));
            // Mirroring x reverses the order in which the corners run round the plate. Listing
            // them the other way on the negative side keeps both sides facing outwards.
            if (sign > 0)
                shape.Face({lowA, highA, highB, lowB}, plate);
            else
                shape.Face({lowB, highB, highA, lowA}, plate);
            shape.Cylinder(highA + Up * 0.05f, highB + Up * 0.05f, 0.09f, Shade(side, 1.3f), 4); // the ship's rail
        }
        // The deck lies 0.25 m below the upper edge of the sides, which leaves a low wall around
        // it. For the outline from DrawHullInside, with a height of 0.3, this puts the deck at
        // 0.05, just above the ground.
        shape.Face({{-a.DeckHalfWidth, a.Height - 0.25f, a.Along},
                    {-b.DeckHalfWidth, b.Height - 0.25f, b.Along},
                    {b.DeckHalfWidth, b.Height - 0.25f, b.Along},
                    {a.DeckHalfWidth, a.Height - 0.25f, a.Along}},
                   deck);
    }
    // The first frame gets a flat end wall, but the last one stays open. Hull tables must
    // therefore end in a frame that is almost closed, as the bows of ShipHull and BoatHull do.
    const Frame stern = frames.front();
    shape.Face({{-stern.KeelHalfWidth, foot, stern.Along},
                {-stern.DeckHalfWidth, stern.Height, stern.Along},
                {stern.DeckHalfWidth, stern.Height, stern.Along},
                {stern.KeelHalfWidth, foot, stern.Along}},
               Shade(side, 0.85f));
}

// Draws the outline of a hull on the ground, which shows what blocks the way while the hull is transparent.
void DrawHullInside(Shape& shape, std::span<const Frame> hull, float keel)
{
    constexpr float Edge = 0.1f; // metres between outline and hull, so that an opaque hull hides the outline
    std::vector<Frame> outline;
    for (const Frame& frame : hull) {
        // Solves keel + share * (Height - keel) = 0. For the ship's frame at -5 this is 1.3 / (3.9
        // + 1.3) = 0.25, so the half width at the ground is 4 + 0.25 * 0.4 = 4.1, and the outline
        // gets 4.0. The keel must lie below the ground and the deck above it.
        const float share = -keel / (frame.Height - keel); // position of the ground between keel and deck, 0–1
        // The limit of 0 matters at the boat's bow, where the hull is about 0.05 wide at the
        // ground. Subtracting Edge would give -0.05 there, and the two sides of the outline would
        // cross.
        const float halfWidth = std::max(Lerp(frame.KeelHalfWidth, frame.DeckHalfWidth, share) - Edge, 0.f);
        // Scaling Along draws in both ends, which works because the hulls extend to both sides of
        // z = 0: the ship's stern moves from -17 to -16.49. Equal widths at foot and top make the
        // sides of the outline vertical.
        outline.push_back({frame.Along * 0.97f, halfWidth, halfWidth, 0.3f});
    }
    DrawHull(shape, outline, 0, Steel, Planks);
}

constexpr float ShipKeel = -1.3f, BoatKeel = -0.3f; // height of the keel; the ground is at 0
// The entries run from stern to bow, as DrawHull needs. Both the visible ship and its outline on
// the ground are made from this table, so a change here moves the two together.
constexpr Frame ShipHull[] = {{-17, 3, 4, 4.4f},         {-15, 3.8f, 4.3f, 4.2f}, {-5, 4, 4.4f, 3.9f},
                              {5, 4, 4.4f, 3.9f},        {11, 3, 4, 4.5f},        {15, 1, 2.4f, 5.4f},
                              {17.4f, 0.1f, 0.25f, 6.2f}};
constexpr Frame BoatHull[] = {{-3.9f, 0.8f, 1.3f, 1.5f},
                              {-2, 1.1f, 1.6f, 1.4f},
                              {0.8f, 1.1f, 1.6f, 1.45f},
                              {2.8f, 0.5f, 1.1f, 1.8f},
                              {4.2f, 0.04f, 0.12f, 2.3f}};

}

// ---- Harbour

void DrawWater(Shape& shape, Dice& dice) // 20 × 20 m of water, more than a metre below the quay
{
    const Paint water = 0x24384A;
    shape.Plate({-10, -10}, {10, 10}, -1.1f, water);
    for (int i = 0; i < 26; ++i) { // draws ripples
        // Initialisers in braces are evaluated from left to right, so x is rolled before z.
        // Arguments of an ordinary call have no such fixed order.
        const Vec2 at{dice.Roll(-9, 8), dice.Roll(-9.5f, 9.5f)};
        const float length = dice.Roll(0.5f, 1.8f);
        // A ripple starts at x = 8 at most and is up to 1.8 m long, so it ends by 9.8; the limit
        // of 10 keeps it on the tile if those ranges grow. The 0.02 m above the water prevents the
        // two surfaces from flickering.
        shape.Plate({at.X, at.Y}, {std::min(at.X + length, 10.f), at.Y + 0.08f}, -1.08f,
                    Shade(water, dice.Roll(1.2f, 1.6f)));
    }
}

void DrawQuay(Shape& shape, Dice& dice) // 20 m of quay along x, with the water on its +z side
{
    // The wall reaches down to -1.4, below the water at -1.1 in DrawWater, so no gap shows between
    // them. Its top at 0.12 overlaps the slabs, which start at 0.1.
    shape.Box({-10, -1.4f, -0.5f}, {10, 0.12f, 0.35f}, Shade(Concrete, 1.12f));
    for (int i = 0; i < 10; ++i) {
        const float x = float(i) * 2 - 10;
        shape.Box({x + 0.03f, 0.1f, -0.55f}, {x + 1.97f, 0.2f, 0.4f}, Shade(Concrete, dice.Roll(1.15f, 1.35f)));
        // With slabs of 2 m, bollards stand at x = -8, -2 and 4 and tyres hang at -6, 0 and 6.
        // Here x is the start of a slab, so both sit at a joint. The rope drops over the edge and
        // ends 0.2 m above the water.
        if (i % 3 == 1) { // draw a bollard with a rope
            shape.Prism({x, 0.2f, 0}, 0.2f, 0.16f, 0.45f, 8, Shade(Ochre, 0.9f));
            shape.Prism({x, 0.65f, 0}, 0.3f, 0.26f, 0.14f, 8, Ochre);
            shape.Cylinder({x, 0.45f, 0.2f}, {x + dice.Roll(-1, 1), -0.9f, 1.6f}, 0.04f, Shade(Wood, 1.1f), 4);
        } else if (i % 3 == 2) {
            shape.Cylinder({x, -0.5f, 0.36f}, {x, -0.5f, 0.6f}, 0.42f, Paint(0x1D2027), 9); // a tyre
        }
    }
}

void DrawCrane(Shape& shape, Dice& dice) // a harbour crane, 7 m between its legs; its arm reaches 13 m along +z
{
    const Paint beam = Shade(Ochre, dice.Roll(0.95f, 1.1f)), dark = Shade(beam, 0.75f);
    for (const float x : {-3.5f, 3.5f}) {
        for (const float z : {-2.4f, 2.4f}) {
            shape.Box({x - 0.45f, 0, z - 0.6f}, {x + 0.45f, 0.5f, z + 0.6f}, Dark);
            // The legs lean inwards, from 3.5 to about 2.6 in x and from 2.4 to about 1.7 in z.
            // Their tops at 7 end inside the platform, which begins at 6.8 and is wider than the
            // legs are at that height.
            shape.Cylinder({x, 0.4f, z}, {x * 0.75f, 7, z * 0.7f}, 0.24f, beam, 4);
        }
        // a beam that shows that the way is blocked
        shape.Cylinder({x, 0.8f, -2.4f}, {x, 0.8f, 2.4f}, 0.16f, beam, 4);
        // The two struts run in opposite directions along z, so that they form an X on each side
        // of the crane.
        shape.Cylinder({x * 0.97f, 1.4f, -2.2f}, {x * 0.8f, 6, 1.8f}, 0.09f, dark, 4);
        shape.Cylinder({x * 0.97f, 1.4f, 2.2f}, {x * 0.8f, 6, -1.8f}, 0.09f, dark, 4);
    }
    shape.Box({-3.1f, 6.8f, -2.1f}, {3.1f, 7.3f, 2.1f}, beam, 0.05f);
    shape.Box({-1.5f, 7.3f, -3.4f}, {1.5f, 9.2f, 0.8f}, Shade(Chalk, 0.85f), 0.1f); // the driver's cabin
    shape.Box({-1.2f, 7.9f, 0.7f}, {1.2f, 8.8f, 0.9f}, LitWindow);
    for (const float side : {-0.6f, 0.6f}) {
        shape.Cylinder({side, 8.6f, 0.6f}, {side * 0.3f, 12.6f, 13}, 0.13f, beam, 4);
        shape.Cylinder({side, 9.2f, -1.6f}, {side * 0.3f, 12.6f, 13}, 0.04f, Dark, 3);
    }
    // Adds diagonal braces between the two beams of the arm. At t the arm is at height 8.6 + 4t
    // and z = 0.6 + 12.4t, and its half width shrinks from 0.6 to 0.18, the same end points as the
    // beams above. A brace rises by 0.16 of the arm, slightly less than the step of 1/6, so the
    // last one ends at 0.993, just before the tip. Change the arm and these formulas must follow.
    for (int i = 0; i < 6; ++i) {
        const float t = float(i) / 6, width = 0.6f * (1 - 0.7f * t);
        shape.Cylinder({-width, 8.6f + 4 * t, 0.6f + 12.4f * t},
                       {width, 8.6f + 4 * (t + 0.16f), 0.6f + 12.4f * (t + 0.16f)}, 0.06f, dark, 3);
    }
    shape.Cylinder({0, 12.5f, 13}, {0, 5, 13}, 0.04f, Dark, 3);
    shape.Box({-0.4f, 4.4f, 12.6f}, {0.4f, 5, 13.4f}, dark, 0.1f);
    shape.Prism({0, 12.6f, 13}, 0.15f, 0.1f, 0.25f, 6, Paint{0xFFB347, 1});
}

void DrawShip(Shape& shape, Dice& dice) // an abandoned freighter, 34 m long, with its bow along +z
{
    const Paint side(0x3E5866);
    DrawHull(shape, ShipHull, ShipKeel, side, Shade(Paint(0x5A4B48), 0.95f));
    for (const float sign : {-1.f, 1.f}) { // draws rust below the rail, old paint at the waterline
        // These strips are straight boxes at a fixed x. They stop at z = 6 because the hull
        // narrows towards the bow from z = 5 on; the rust and portholes keep to the same stretch.
        shape.Box({sign * 4.1f - 0.1f, -0.4f, -14}, {sign * 4.1f + 0.1f, 0.1f, 6}, Shade(Chalk, 0.8f));
        shape.Box({sign * 4.32f - 0.1f, 3.05f, -14}, {sign * 4.32f + 0.1f, 3.3f, 6}, Shade(Chalk, 0.95f));
        for (int i = 0; i < 6; ++i) {
            const float z = dice.Roll(-14, 5), length = dice.Roll(0.8f, 2.4f);
            const Paint rust = Shade(Rust, dice.Roll(0.9f, 1.2f));
            const float width = dice.Roll(0.15f, 0.5f);
            // The top of a rust streak is fixed at 3.6 and the random length extends it downwards,
            // so its lower end lies between 2.7 and 1.1.
            shape.Box({sign * 4.3f - 0.12f, 3.5f - length, z}, {sign * 4.3f + 0.12f, 3.6f, z + width}, rust);
        }
        for (float z = -12.4f; z < 6; z += 2) { // draws lit portholes
            const Paint pane = dice.Chance(0.6f) ? LitWindow : Paint(Glass);
            // At this height the hull is about 4.23 m wide on each side near z = -5. The dark ring
            // reaches 4.36 and the smaller pane 4.42, so the ring stands out from the hull and the
            // pane from the ring.
            shape.Cylinder({sign * 4, 1.7f, z}, {sign * 4.36f, 1.7f, z}, 0.44f, Dark, 10);
            shape.Cylinder({sign * 4.3f, 1.7f, z}, {sign * 4.42f, 1.7f, z}, 0.33f, pane, 10);
        }
    }
    shape.Box({-3.4f, 3.6f, -15.4f}, {3.4f, 6.4f, -10}, Shade(Chalk, 0.9f), 0.1f); // the ship's bridge: three decks
    shape.Box({-3.1f, 6.4f, -15}, {3.1f, 8.8f, -10.6f}, Chalk, 0.1f);
    shape.Box({-3.8f, 8.8f, -14.4f}, {3.8f, 10.6f, -10.8f}, Shade(Chalk, 1.05f), 0.12f);
    // The Vec2 holds no position on the ground here: its first value is the height of a window
    // row, its second the z of the deck's front wall. These must match the front faces of the
    // three boxes above; the panes stand out 0.05 m from them.
    for (const auto& [y, wall] : {Vec2{4.6f, -10}, Vec2{7.2f, -10.6f}, Vec2{9.4f, -10.8f}}) { // one row for each deck
        for (int i = 0; i < 5; ++i) {
            const float x = float(i) * 1.25f - 2.9f;
            const Paint pane = dice.Chance(0.35f) ? LitWindow : Paint(Glass);
            shape.Box({x, y, wall - 0.1f}, {x + 0.8f, y + 0.75f, wall + 0.05f}, pane);
        }
    }
    shape.Prism({0, 10.4f, -13.6f}, 1.1f, 0.95f, 2.8f, 10, Shade(Ochre, 0.85f));
    shape.Prism({0, 12.4f, -13.6f}, 1, 0.96f, 0.5f, 10, Dark);
    for (int row = 0; row < 3; ++row) { // draws containers
        for (int i = 0; i < 3; ++i) {
            if (dice.Chance(0.2f)) continue;
            // Containers are 2.4 m wide in steps of 2.5 and 4.8 m long in steps of 5.2. They fill
            // x from -3.7 to 3.7 and z from -8.6 to 6.6, which keeps them clear of the bridge at z
            // = -10.
            const float x = float(i) * 2.5f - 3.7f, z = float(row) * 5.2f - 8.6f;
            const Paint tin = dice.PickColor({0x6B4A42, 0x45606E, 0x5B6B52, 0x7A6A48});
            // The larger height stands for two stacked containers. It is a single box, and the
            // dark band drawn below at 5.95 to 6.1 looks like the seam between them, or like the
            // upper edge of a single one.
            const float high = dice.Chance(0.35f) ? 8.4f : 6.1f;
            shape.Box({x, 3.7f, z}, {x + 2.4f, high, z + 4.8f}, tin);
            for (float rib = z + 0.2f; rib < z + 4.5f; rib += 0.6f)
                shape.Box({x - 0.04f, 3.7f, rib}, {x + 2.44f, high + 0.04f, rib + 0.3f}, Shade(tin, 1.12f));
            shape.Box({x - 0.03f, 5.95f, z - 0.03f}, {x + 2.43f, 6.1f, z + 4.83f}, Shade(tin, 0.75f));
        }
    }
    shape.Cylinder({0, 4.4f, 12}, {0, 10, 12}, 0.14f, Ochre, 5);
    shape.Cylinder({0, 9.6f, 12}, {0, 4.9f, 16.6f}, 0.03f, Dark, 3);
}

// Needs no random values, but takes the Dice so that its parameters match those of the other
// drawing functions.
void DrawShipInside(Shape& shape, Dice&) { DrawHullInside(shape, ShipHull, ShipKeel); }

// ---- Dry sea bed

void DrawSalt(Shape& shape, Dice& dice) // 20 × 20 m of dry ground, broken into plates
{
    constexpr int cells = 11;
    constexpr float size = 20.f / cells;
    DrawFloor(shape, dice, -0.04f, Bed, 0.1f);
    for (int i = 0; i < 5; ++i) { // draws shallow water with an edge of salt
        const Vec2 at{dice.Roll(-7.5f, 7.5f), dice.Roll(-7.5f, 7.5f)},
            half{dice.Roll(0.5f, 1.9f), dice.Roll(0.4f, 1.2f)};
        // Puddles may overlap, so each gets its own height. Its three layers use 0, 0.0004 and
        // 0.0008 above that, which fits into the step of 0.0012 before the next puddle. The
        // highest layer is at -0.0314, still between the floor at -0.04 and the cracks at -0.026.
        const float height = -0.037f + 0.0012f * float(i);
        shape.Spot(at, half * 1.22f, height, Shade(Crust, 0.92f), dice, 13);
        shape.Spot(at, half, height + 0.0004f, Paint(0x475C6A), dice, 11);
        shape.Spot(at + half * 0.12f, half * 0.62f, height + 0.0008f, Paint(0x5B7482), dice, 9);
    }
    Vec2 at[cells + 1][cells + 1];
    for (int x = 0; x <= cells; ++x) {
        for (int z = 0; z <= cells; ++z) {
            // Corners on the border stay on the regular grid, so that cracks which reach the
            // border meet those of another tile laid beside it.
            const bool isEdge = x == 0 || x == cells || z == 0 || z == cells;
            const float shift = isEdge ? 0 : size * 0.4f;
            // Every second row of ground plates is shifted by half a plate, so that the plates have six sides.
            const float row = !isEdge && z % 2 ? size * 0.3f : 0;
            at[x][z] = {float(x) * size - 10 + row + dice.Roll(-shift, shift),
                        float(z) * size - 10 + dice.Roll(-shift, shift)};
        }
    }
    // Draws a bent crack that is widest in the middle. Leaves out a quarter of the cracks at random.
    const auto crack = [&](Vec2 from, Vec2 to) {
        if (dice.Chance(0.25f)) return;
        // The side is a unit vector at right angles to the crack. The division is valid because
        // neighbouring corners never coincide: cells are 1.82 m and a corner moves by up to 0.73
        // m, which leaves at least 1.82 - 2 * 0.73 = 0.36 m.
        const Vec2 offset = to - from, side = Vec2{offset.Y, -offset.X} / Length(offset);
        const float bend = dice.Roll(-0.22f, 0.22f), share = dice.Roll(0.35f, 0.65f);
        const Vec2 middle = from + offset * share + side * bend;
        const float width = dice.Roll(0.04f, 0.1f);
        DrawCrack(shape, std::array{from, middle, to}, width, -0.026f, Shade(Bed, dice.Roll(0.68f, 0.82f)));
    };
    for (int x = 0; x < cells; ++x) {
        for (int z = 0; z < cells; ++z) {
            if (x > 0) crack(at[x][z], at[x][z + 1]);
            // Drawing only every second cross crack joins two cells into one plate. In column 0
            // they lie at z = 1, 3, 5 and in column 1 at z = 2, 4, 6, so the plates are staggered
            // like bricks. Cracks along the border itself are left out by the tests for 0.
            if (z > 0 && (x + z) % 2) crack(at[x][z], at[x + 1][z]);
        }
    }
    for (int i = 0; i < 9; ++i) { // draws sea shells
        const Vec3 shell{dice.Roll(-9.5f, 9.5f), -0.03f, dice.Roll(-9.5f, 9.5f)};
        const Paint chalk = Shade(Chalk, dice.Roll(0.95f, 1.15f));
        shape.Prism(shell, dice.Roll(0.07f, 0.13f), 0.02f, 0.08f, 6, chalk);
    }
}

void DrawTrack(Shape& shape, Dice& dice) // 20 m of tyre tracks along z
{
    for (const float side : {-0.85f, 0.85f}) {
        float from = side;
        for (int i = 0; i < 8; ++i) {
            // Eight parts of 2.5 m make up the 20 m. The track starts at its side position and the
            // last part returns to it without a roll, so that tiles placed in a row join.
            const float z = float(i) * 2.5f - 10, to = side + (i == 7 ? 0 : dice.Roll(-0.09f, 0.09f)), half = 0.19f;
            shape.Face({{from - half, -0.018f, z},
                        {to - half, -0.018f, z + 2.5f},
                        {to + half, -0.018f, z + 2.5f},
                        {from + half, -0.018f, z}},
                       Shade(Wet, 0.88f)); // tyre tracks are darker than wet ground, to stay visible on it
            for (int k = 0; k < 7; ++k) {  // V-shaped prints of the tread: without them, tracks look like shadows
                // The tips are 2.5 / 7 = 0.36 m apart and follow the bent track. The half step at
                // the start keeps the prints inside their part: they cover 0.05 to 2.45 of its 2.5
                // m.
                const float share = (float(k) + 0.5f) / 7, x = Lerp(from, to, share), tip = z + 2.5f * share;
                const auto print = [&](float left, float leftEnd, float right, float rightEnd) {
                    shape.Face({{x + left, -0.016f, leftEnd},
                                {x + left, -0.016f, leftEnd + 0.13f},
                                {x + right, -0.016f, rightEnd + 0.13f},
                                {x + right, -0.016f, rightEnd}},
                               Shade(Wet, 0.74f));
                };
                print(-half, tip - 0.13f, -0.02f, tip);
                print(0.02f, tip, half, tip - 0.13f);
            }
            from = to;
        }
    }
}

void DrawBoat(Shape& shape, Dice& dice) // a fishing boat that leans to one side, 8 m along z
{
    const Paint side = dice.PickColor({0x47636E, 0x6F6350, 0x5A5D74, 0x5D6B58});
    shape.Spot({0.3f, 0}, {2.3f, 4.8f}, -0.02f, Shade(Bed, 0.8f), dice, 14);
    // The transform applies to what is drawn after it, so the dark patch above stays flat on the
    // ground while hull, cabin and mast lean together.
    shape.SetTransform({0, -0.12f, 0}, 0, dice.Chance(0.5f) ? 13.f : -13.f);
    DrawHull(shape, BoatHull, BoatKeel, side, Planks);
    for (const float sign : {-1.f, 1.f})
        shape.Cylinder({sign * 1.42f, 1.05f, -3.6f}, {sign * 1.55f, 1.1f, 0.9f}, 0.1f, Chalk, 4);
    shape.Box({-0.95f, 1.1f, -2.9f}, {0.95f, 2.9f, -0.9f}, Shade(Chalk, dice.Roll(0.85f, 1)), 0.08f);
    shape.Box({-1.1f, 2.85f, -3.1f}, {1.1f, 3.05f, -0.6f}, Shade(side, 1.2f));
    shape.Box({-0.7f, 2, -0.99f}, {0.7f, 2.6f, -0.88f}, Glass);
    shape.Cylinder({0, 1.2f, 0.6f}, {0, 4.6f, 0.3f}, 0.08f, Planks, 5);
    shape.Cylinder({0, 3.9f, 0.35f}, {0, 2.1f, 3.6f}, 0.025f, Dark, 3);
    shape.Cylinder({0, 1.7f, 0.55f}, {0.9f, 3.2f, 2.2f}, 0.05f, Planks, 4);
    shape.SetTransform({});
}

void DrawBoatInside(Shape& shape, Dice&) { DrawHullInside(shape, BoatHull, BoatKeel); }

void DrawRibs(Shape& shape, Dice& dice) // the bare frame of a larger boat, 10 m along z
{
    const Paint wood = Shade(Planks, dice.Roll(0.8f, 0.95f));
    shape.Spot({0, 0}, {2.4f, 5.4f}, -0.02f, Shade(Bed, 0.82f), dice, 14);
    shape.Cylinder({0, 0.05f, -5}, {0, 0.12f, 5}, 0.2f, Shade(wood, 0.85f), 5);
    for (int i = 0; i < 8; ++i) {
        // The cosine makes the frame widest near z = -0.6, at 2.1 m per side. It narrows to about
        // 1.29 at the first rib and 0.78 at the last, so one end is more pointed.
        const float z = float(i) * 1.25f - 4.4f, wide = 2.1f * std::cos((z + 0.6f) * 0.24f);
        for (const float sign : {-1.f, 1.f}) {
            // The chance is rolled per side, so a rib can lose one half and keep the other.
            if (dice.Chance(0.12f) && i > 0 && i < 7) continue; // omit a few ribs, but never the outer ones
            const float high = dice.Roll(1.9f, 2.9f), lean = dice.Roll(-0.15f, 0.15f);
            const Vec3 knee{sign * wide * 0.85f, 0.55f, z}, end{sign * wide, high, z + lean};
            shape.Cylinder({0, 0.08f, z}, knee, 0.11f, wood, 4);
            shape.Cylinder(knee, end, 0.1f, Shade(wood, 1.08f), 4);
        }
    }
    shape.Cylinder({0, 0.1f, 4.9f}, {0, 3.3f, 6}, 0.16f, wood, 5);
    shape.Cylinder({1.95f, 1.4f, -3}, {1.9f, 1.5f, 1.6f}, 0.07f, Shade(wood, 1.1f), 4); // a single plank
}

void DrawBuoy(Shape& shape, Dice& dice) // a buoy with a lamp on top
{
    const Paint tin = dice.PickColor({0x58757A, 0x6E6A5A, 0x5E6580});
    shape.Spot({0, 0}, {1.3f, 1.1f}, -0.02f, Shade(Bed, 0.82f), dice, 11);
    shape.SetTransform({0, -0.15f, 0}, 0, dice.Roll(-14, 14));
    // The three parts of the float are stacked without gaps: they start at 0, 0.55 and 0.85, each
    // where the one below ends, and with the same radius at the joint.
    shape.Prism({}, 0.75f, 0.95f, 0.55f, 10, Shade(tin, 0.8f));
    shape.Prism({0, 0.55f, 0}, 0.95f, 0.9f, 0.3f, 10, tin);
    shape.Prism({0, 0.85f, 0}, 0.9f, 0.45f, 0.2f, 10, Shade(Chalk, 0.9f));
    for (int i = 0; i < 4; ++i) {
        const float angle = float(i) * Pi / 2;
        shape.Cylinder({std::sin(angle) * 0.5f, 0.95f, std::cos(angle) * 0.5f},
                       {std::sin(angle) * 0.16f, 2.6f, std::cos(angle) * 0.16f}, 0.05f, tin, 4);
    }
    shape.Prism({0, 2.55f, 0}, 0.22f, 0.22f, 0.34f, 8, Paint{0xFFD79A, 1});
    shape.Prism({0, 2.89f, 0}, 0.26f, 0.02f, 0.2f, 8, Shade(tin, 0.8f));
    shape.SetTransform({});
}

void DrawAnchor(Shape& shape, Dice& dice) // an anchor, half in the ground, with a piece of its chain
{
    const Paint iron = Mix(Steel, Rust, 0.55f);
    shape.Spot({0, 0}, {1.4f, 0.8f}, -0.02f, Shade(Bed, 0.8f), dice, 10);
    shape.Cylinder({0, -0.2f, 0}, {0.35f, 2.1f, 0.1f}, 0.13f, iron, 6);
    shape.Cylinder({-0.4f, 1.7f, 0.05f}, {1, 1.5f, 0.1f}, 0.08f, iron, 5);
    for (const float sign : {-1.f, 1.f}) {
        shape.Cylinder({0, 0, 0}, {sign * 0.8f, 0.25f, 0}, 0.13f, iron, 5);
        shape.Cylinder({sign * 0.8f, 0.25f, 0}, {sign * 1.1f, 0.75f, 0}, 0.11f, iron, 5);
        shape.Prism({sign * 1.08f, 0.65f, 0}, 0.24f, 0.02f, 0.36f, 4, iron);
    }
    Vec3 from{0.38f, 2, 0.1f};
    for (int i = 0; i < 9; ++i) {
        // The chain falls from 1.5 to 0.95 and 0.4; the next value would be -0.15, so from there
        // on the limit lets it lie on the ground at 0.02.
        const Vec3 to{0.5f + float(i) * 0.32f, std::max(0.02f, 1.5f - float(i) * 0.55f),
                      0.2f + float(i) * 0.2f * dice.Roll(0.6f, 1.4f)};
        // Only 80% of the way is drawn, but the next link starts at the full distance. The gaps
        // and the alternating brightness make the rods look like links.
        shape.Cylinder(from, Lerp(from, to, 0.8f), 0.06f, Shade(iron, i % 2 ? 1 : 1.25f), 4);
        from = to;
    }
}

void DrawNets(Shape& shape, Dice& dice) // hanging fishing nets, 6 m along x
{
    for (const float x : {-2.95f, 0.f, 2.95f})
        shape.Cylinder({x, 0, 0}, {x + dice.Roll(-0.1f, 0.1f), 2.2f, 0}, 0.07f, Planks, 5);
    const Paint yarn(0x6E7F7C);
    for (int i = 0; i < 12; ++i) {
        // The sine passes zero near i = 6, close to the middle pole, so its absolute value gives
        // two arcs. The yarns start at about 1.75 in the middle of each half and near 2 beside
        // that pole.
        const float x = float(i) * 0.5f - 2.75f, sag = 0.25f * std::sin(float(i) * 0.52f);
        shape.Cylinder({x, 2 - std::abs(sag), 0}, {x + dice.Roll(-0.1f, 0.1f), 0.35f, 0.06f}, 0.018f, yarn, 3);
    }
    for (int row = 0; row < 4; ++row) {
        const float y = 0.5f + float(row) * 0.45f;
        for (const float x : {-2.95f, 0.f}) {
            shape.Cylinder({x, y, 0}, {x + 1.47f, y - 0.14f, 0.04f}, 0.018f, yarn, 3);
            shape.Cylinder({x + 1.47f, y - 0.14f, 0.04f}, {x + 2.95f, y, 0}, 0.018f, yarn, 3);
        }
    }
    for (int i = 0; i < 5; ++i) // draws the cork floats of the nets
        shape.Ball({dice.Roll(-2.6f, 2.6f), dice.Roll(0.3f, 1.8f), 0.06f}, {0.12f, 0.12f, 0.12f}, Ochre, dice, 0.05f);
}

void DrawLighthouse(Shape& shape, Dice& dice) // a lighthouse, 14 m high
{
    shape.Ball({0, 0, 0}, {3.2f, 0.7f, 3}, Paint(0x5C5F68), dice, 0.2f);
    for (int i = 0; i < 6; ++i) {
        // The upper radius of a section equals the lower radius of the next, so the tower tapers
        // without steps, from 2.1 to 1.14. Sections are 1.72 m high but placed every 1.7 m; the
        // small overlap closes the seams.
        const float low = 2.1f - 0.16f * float(i), high = 2.1f - 0.16f * float(i + 1);
        shape.Prism({0, 0.4f + 1.7f * float(i), 0}, low, high, 1.72f, 12,
                    i % 2 ? Paint(0x4E6A80) : Shade(Chalk, 1.08f));
    }
    shape.Prism({0, 10.6f, 0}, 1.7f, 1.7f, 0.25f, 12, Dark);
    shape.Prism({0, 10.85f, 0}, 0.85f, 0.85f, 1.5f, 8, Paint{0xFFE2A8, 1});
    for (int i = 0; i < 8; ++i) {
        const float angle = float(i) * Pi / 4;
        const Vec3 out{std::sin(angle), 0, std::cos(angle)};
        shape.Cylinder(out * 0.95f + Up * 10.8f, out * 0.95f + Up * 12.4f, 0.05f, Dark, 4);
        shape.Cylinder(out * 1.6f + Up * 10.8f, out * 1.6f + Up * 11.6f, 0.04f, Steel, 4);
    }
    shape.Prism({0, 12.35f, 0}, 1.15f, 0.05f, 1.2f, 8, Paint(0x4E6A80));
    shape.Box({-0.55f, 0.3f, -2.25f}, {0.55f, 2.2f, -1.7f}, Planks);
    // Both windows share one front plane although the tower narrows upwards. They reach back to z
    // = -1.2 so that the upper one, where the radius is only about 1.4, still ends inside the
    // wall.
    for (const float y : {4.2f, 7.6f}) shape.Box({-0.25f, y, -2.02f}, {0.25f, y + 0.8f, -1.2f}, LitWindow);
}

}
