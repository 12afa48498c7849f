/*
 * Draws the flat pieces that lie under everything else: paved ground, streets, kerbs and piers.
 * Ground and street are stacks of thin layers whose heights differ by millimetres and stay just
 * below zero, so that a stain, crack or painted line lies above its base without sharing a plane
 * with it. A new layer therefore needs a height of its own between its neighbours. Streets and
 * kerbs ask the shape through IsOnStreet where another street crosses, and leave out lines and
 * stones there.
 */
#include "pack/pieces_draw.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

namespace pack {

using namespace engine;

namespace {

// Each heap is either a turned sheet of paper with three darker lines (30 %) or five small spots
// of one colour. Spots lie up to 0.6 m from the heap's middle, so they can land outside `half`;
// with 9 m they still end before the edge of the ground at 10 m.
void Litter(Shape& shape, Dice& dice, Vec2 half, int heaps) // scatters leaves, paper, cans and shells
{
    for (int i = 0; i < heaps; ++i) {
        const Vec2 at{dice.Roll(-half.X, half.X), dice.Roll(-half.Y, half.Y)};
        if (dice.Chance(0.3f)) {
            const float turn = dice.Roll(0, 180);
            shape.SetTransform({at.X, 0, at.Y}, turn);
            shape.Plate({-0.17f, -0.12f}, {0.17f, 0.12f}, -0.006f, Shade(Chalk, dice.Roll(0.72f, 0.95f)));
            for (const float row : {-0.06f, 0.f, 0.06f})
                shape.Plate({-0.13f, row - 0.012f}, {0.12f, row + 0.012f}, -0.003f, Shade(Chalk, 0.5f));
            // The spots of later heaps use coordinates of the whole piece, so the turn of this
            // sheet must not remain set.
            shape.SetTransform({});
            continue;
        }
        const Paint color = dice.PickColor({0x4F5A42, 0x655A40, 0x6B5440});
        for (int k = 0; k < 5; ++k) {
            const Vec2 off{dice.Roll(-0.6f, 0.6f), dice.Roll(-0.6f, 0.6f)};
            shape.Spot(at + off, {dice.Roll(0.05f, 0.11f), dice.Roll(0.05f, 0.11f)}, -0.007f,
                       Shade(color, dice.Roll(0.85f, 1.1f)), dice, 4);
        }
    }
}

}

// Joins one quad per segment. Neighbouring quads use the same vector at their common point, so
// bends show no gaps. Fewer than two points draw nothing, and the two neighbours of a point must
// not coincide, because their distance is a divisor.
void DrawCrack(Shape& shape, std::span<const Vec2> points, float width, float height, Paint paint)
{
    const auto half = [&](size_t i) { // returns the vector from point `i` to the edge of the crack
        // The direction at a point runs from its predecessor to its successor. At both ends the
        // index is clamped, which leaves the direction of the single segment there.
        const Vec2 offset = points[std::min(i + 1, points.size() - 1)] - points[i > 0 ? i - 1 : 0];
        // The sine is 0 at both ends and 1 in the middle; the lower limit of 0.08 keeps the ends
        // from shrinking to nothing. With three points and a width of 0.07, the half widths are
        // 0.0028, 0.035 and 0.0028.
        const float share = std::sin(Pi * float(i) / float(points.size() - 1));
        return Vec2{offset.Y, -offset.X} * (0.5f * width * std::max(share, 0.08f) / Length(offset));
    };
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        const Vec2 from = points[i], to = points[i + 1], a = half(i), b = half(i + 1);
        shape.Face({{from.X - a.X, height, from.Y - a.Y},
                    {to.X - b.X, height, to.Y - b.Y},
                    {to.X + b.X, height, to.Y + b.Y},
                    {from.X + a.X, height, from.Y + a.Y}},
                   paint);
    }
}

void DrawGround(Shape& shape, Dice& dice) // 20 × 20 m of ground, covered with slabs
{
    shape.SetSurface(Shape::Surface::Pavement);
    shape.Plate({-10, -10}, {10, 10}, -0.04f, Shade(Pavement, 0.8f));
    // Leaves 2.5 cm free on every side, so that the darker plate below shows as a joint of 5 cm
    // between two slabs.
    const auto slab = [&](Vec2 low, float size) {
        const Vec2 gap{0.025f, 0.025f};
        shape.Plate(low + gap, low + Vec2{size, size} - gap, -0.03f, Shade(Pavement, dice.Roll(0.92f, 1.06f)));
    };
    for (int x = 0; x < 10; ++x) {
        for (int z = 0; z < 10; ++z) {
            const Vec2 low{float(x) * 2 - 10, float(z) * 2 - 10};
            // The choices are nested, so the later chances apply only to what is left. Of 100
            // cells, about 3 become earth, 21 (0.97 × 0.22) four small slabs, and 8 a large slab
            // with a crack.
            if (dice.Chance(0.03f)) { // replace the slab by earth and weeds
                for (int i = 0; i < 4; ++i)
                    shape.Spot(low + Vec2{dice.Roll(0.4f, 1.6f), dice.Roll(0.4f, 1.6f)}, {0.22f, 0.16f}, -0.025f,
                               Shade(Leaves, dice.Roll(0.7f, 0.95f)), dice, 5);
            } else if (dice.Chance(0.22f)) { // replace the slab by four small ones
                for (const Vec2 at : {Vec2{0, 0}, Vec2{1, 0}, Vec2{0, 1}, Vec2{1, 1}}) slab(low + at, 1);
            } else {
                slab(low, 2);
                if (!dice.Chance(0.1f)) continue; // the other slabs get a bent crack
                const float from = dice.Roll(0.3f, 1.7f), middle = dice.Roll(0.4f, 1.6f), to = dice.Roll(0.3f, 1.7f);
                // The crack runs from 0.03 to 1.97 because the slab itself covers only 0.025 to
                // 1.975 of the cell.
                const Vec2 points[] = {low + Vec2{from, 0.03f}, low + Vec2{middle, 1}, low + Vec2{to, 1.97f}};
                DrawCrack(shape, points, 0.07f, -0.026f, Shade(Pavement, 0.7f));
            }
        }
    }
    for (int i = 0; i < 4; ++i) { // draws old stains
        const Vec2 at{dice.Roll(-8, 8), dice.Roll(-8, 8)}, size{dice.Roll(0.5f, 1.3f), dice.Roll(0.4f, 1)};
        shape.Spot(at, size, -0.024f, Shade(Pavement, 0.88f), dice, 11);
        shape.Spot(at, size * 0.6f, -0.023f, Shade(Pavement, 0.81f), dice, 9);
    }
    for (int i = 0; i < 14; ++i) { // draws weeds between the slabs
        // Picks one of the nine inner joints, x = -8, -6 and so on up to 8, which leaves out the
        // outer edges at -10 and 10.
        const Vec2 at{float(dice.Pick(9)) * 2 - 8, dice.Roll(-9.5f, 9.5f)};
        shape.Spot(at, {0.07f, dice.Roll(0.12f, 0.3f)}, -0.02f, Shade(Leaves, dice.Roll(0.75f, 1)), dice, 6);
    }
    Litter(shape, dice, {9, 9}, 9);
}

// Builds the asphalt as a grid of 6 × 15 cells, then adds patches, cracks, lines, a lid, skid
// marks and litter in rising layers.
void DrawStreet(Shape& shape, Dice& dice) // a street, 8 m wide, 20 m long; its lines end where another street crosses
{
    shape.SetSurface(Shape::Surface::Street);
    constexpr int columns = 6, rows = 15;
    Vec3 at[columns + 1][rows + 1];
    Paint tone[columns + 1][rows + 1] = {};
    for (int x = 0; x <= columns; ++x) {
        for (int z = 0; z <= rows; ++z) {
            // Points on the edge keep their place and one fixed tone, so that adjoining streets
            // meet without a visible seam. Inner points move by up to 0.4 m; as cells measure 1.33
            // m, two neighbours stay at least 0.53 m apart and no cell folds over.
            const bool isEdge = x == 0 || x == columns || z == 0 || z == rows;
            const float shift = isEdge ? 0 : 0.4f;
            at[x][z] = {float(x) * 8 / columns - 4 + dice.Roll(-shift, shift), -0.02f,
                        float(z) * 20 / rows - 10 + dice.Roll(-shift, shift)};
            tone[x][z] = Shade(Street, isEdge ? 0.98f : dice.Roll(0.88f, 1.13f));
        }
    }
    for (int x = 0; x < columns; ++x) { // draws asphalt with varying brightness
        for (int z = 0; z < rows; ++z) {
            // Corners and paints must list the same four grid points in the same order, or the
            // tones would no longer match between cells.
            const Vec3 corners[] = {at[x][z], at[x][z + 1], at[x + 1][z + 1], at[x + 1][z]};
            const Paint paints[] = {tone[x][z], tone[x][z + 1], tone[x + 1][z + 1], tone[x + 1][z]};
            shape.Face(corners, paints);
        }
    }
    for (int i = 0; i < 3; ++i) { // draws repaired patches of the street
        const Vec2 middle{dice.Roll(-2.8f, 2.8f), dice.Roll(-8.5f, 8.5f)};
        const Vec2 size{dice.Roll(0.35f, 0.9f), dice.Roll(0.5f, 1.5f)};
        shape.Plate(middle - size, middle + size, -0.017f, Shade(Street, dice.Roll(0.87f, 0.94f)));
    }
    for (int i = 0; i < 4; ++i) { // draws cracks
        std::vector<Vec2> points{{dice.Roll(-3.4f, 3.4f), dice.Roll(-9, 9)}};
        for (int k = 0; k < 4; ++k) {
            const Vec2 to = points.back() + Vec2{dice.Roll(-0.5f, 0.5f), dice.Roll(0.25f, 0.7f)};
            // Stops the crack before it leaves the street. A start at z = 9 with steps of 0.5
            // gives 9.5 and then 10, which is too far; the two points left are below the minimum
            // of four, and the crack is dropped.
            if (std::abs(to.X) > 3.8f || to.Y > 9.8f) break;
            points.push_back(to);
        }
        if (points.size() < 4) continue;
        DrawCrack(shape, points, 0.11f, -0.016f, Shade(Street, 0.62f));
        const Vec2 branch[] = {points[1], points[1] + Vec2{i % 2 ? 0.35f : -0.35f, 0.2f},
                               points[1] + Vec2{i % 2 ? 0.6f : -0.6f, 0.5f}};
        DrawCrack(shape, branch, 0.06f, -0.016f, Shade(Street, 0.62f));
    }
    // Tests only the middle of the line, so long lines must be drawn in short parts to end near a
    // crossing. The side lines use parts of 1 m for this reason.
    const auto line = [&](Vec2 low, Vec2 high, float worn) {
        if (!shape.IsOnStreet((low + high) * 0.5f)) shape.Plate(low, high, -0.012f, Shade(Chalk, worn));
    };
    for (int i = 0; i < 20; ++i) {
        const float from = float(i) - 10;
        for (const float side : {-3.6f, 3.6f}) line({side - 0.05f, from}, {side + 0.05f, from + 1}, 0.66f);
        for (const int sign : {-1, 1}) { // draws zebra stripes where the crossing begins
            const float middle = from + 0.5f;
            // Finds the place whose middle is between 1.4 and 2.4 m from the crossing. This window
            // is as wide as the step of 1 m, so one place per side fits. If the crossing begins at
            // z = 4, the middle is 2.5 and the stripes cover 1.5 to 3.5.
            if (shape.IsOnStreet({0, middle}) || !shape.IsOnStreet({0, middle + float(sign) * 2.4f})) continue;
            if (shape.IsOnStreet({0, middle + float(sign) * 1.4f})) continue;
            for (float x = -2.7f; x < 2.8f; x += 0.9f)
                line({x - 0.24f, middle - 1}, {x + 0.24f, middle + 1}, dice.Roll(0.58f, 0.74f));
        }
    }
    for (int i = 0; i < 5; ++i) { // draws the broken line in the middle of the street
        // Dashes and gaps are 2 m each, so the pattern repeats every 4 m. Five repeats fill the 20
        // m exactly, and the line continues evenly on the next street. A dash is left out if a
        // street crosses 3 m before its start or 3 m beyond its end.
        const float from = float(i) * 4 - 9.2f;
        if (!shape.IsOnStreet({0, from - 3}) && !shape.IsOnStreet({0, from + 5}))
            line({-0.08f, from}, {0.08f, from + 2}, dice.Roll(0.62f, 0.8f));
    }
    const Vec2 lid{dice.Roll(-2.6f, 2.6f), dice.Roll(-7, 7)};
    // Both prisms start at -0.1 and differ in height: the rim ends at -0.012 and the lid at
    // -0.008, just below the bars at -0.006.
    shape.Prism({lid.X, -0.1f, lid.Y}, 0.44f, 0.44f, 0.088f, 10, Shade(Street, 0.7f));
    shape.Prism({lid.X, -0.1f, lid.Y}, 0.37f, 0.37f, 0.092f, 10, Shade(Steel, 0.6f));
    for (float side = -0.2f; side < 0.3f; side += 0.2f)
        shape.Plate({lid.X - 0.24f, lid.Y + side - 0.03f}, {lid.X + 0.24f, lid.Y + side + 0.03f}, -0.006f,
                    Shade(Steel, 0.42f));
    if (dice.Chance(0.7f)) { // draw skid marks
        const float x = dice.Roll(-2.8f, 1), from = dice.Roll(-9, 2), bend = dice.Roll(-0.8f, 0.8f);
        for (const float wheel : {0.f, 1.5f}) {
            shape.Face({{x + wheel, -0.011f, from},
                        {x + wheel + bend, -0.011f, from + 5},
                        {x + wheel + bend + 0.03f, -0.011f, from + 5},
                        {x + wheel + 0.14f, -0.011f, from}},
                       Shade(Street, 0.9f));
        }
    }
    Litter(shape, dice, {3.8f, 9.5f}, 5);
}

void DrawKerb(Shape& shape, Dice& dice) // a kerb, 10 m along z, with a gutter on the left; has gaps at crossings
{
    for (int i = 0; i < 10; ++i) {
        const float from = float(i) - 5;
        // Each stone is 1 m long and is kept or left out as a whole, depending on its middle.
        if (shape.IsOnStreet({0, from + 0.5f})) continue;
        shape.Box({-0.14f, -0.05f, from + 0.015f}, {0.14f, dice.Roll(0.06f, 0.08f), from + 0.985f},
                  Shade(Concrete, dice.Roll(1, 1.16f)), 0.02f);
    }
    const float drain = dice.Roll(-4, 4);
    // The drain comes last, so this return skips nothing else; parts added below it would be
    // missing whenever the drain falls on a crossing.
    if (shape.IsOnStreet({0, drain})) return;
    shape.Plate({-0.62f, drain - 0.4f}, {-0.18f, drain + 0.4f}, -0.01f, Dark);
    for (int i = 0; i < 5; ++i) {
        const float z = drain - 0.34f + float(i) * 0.16f;
        shape.Plate({-0.6f, z}, {-0.2f, z + 0.07f}, -0.008f, Shade(Steel, 0.7f));
    }
}

void DrawPier(Shape& shape, Dice& dice) // a pier of planks, 4 × 20 m, with 20 × 20 m of water below
{
    DrawWater(shape, dice);
    for (int i = 0; i < 40; ++i) {
        // Both ends stick out by their own random length, which gives the pier an uneven edge. The
        // upper side is at height 0, and 3 of every 50 cm stay open between the planks.
        const float from = float(i) * 0.5f - 10, end = dice.Roll(0, 0.12f);
        shape.Box({-2 - end, -0.14f, from + 0.02f}, {2 + dice.Roll(0, 0.12f), 0, from + 0.47f},
                  Shade(Wood, dice.Roll(0.82f, 1.1f)));
    }
    for (const float x : {-2.f, 2.f}) {
        // The posts reach from -1 to 0.5, so they stand half a metre above the planks.
        for (const float z : {-9.6f, -5.f, 0.f, 5.f, 9.6f})
            shape.Prism({x, -1, z}, 0.14f, 0.13f, 1.5f, 6, Shade(Wood, 0.7f));
    }
}

}
