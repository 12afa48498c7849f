/*
 * Builds square tiles of wild ground and loose pieces from simple solids placed by dice. The three
 * tiles begin with DrawFloor, stack flat spots millimetres apart above it and add upright details,
 * many of them from DrawBlades. SpinWeb hands thread ends to its caller, so one routine serves
 * both lying and standing webs. Places and tones come from the shared Dice, so a roll added or
 * removed changes whatever is rolled after it. Sway is a state of the Shape: code that sets it
 * must put it back to 0.
 */
#include "pack/pieces_draw.h"

#include <cmath>
#include <vector>

namespace pack {

using namespace engine;

namespace {

constexpr Paint Earth{0x2B3B35, 0.4f}; // moorland; glows a little, to look different from other fields by moonlight
constexpr Paint Grass = 0x484E48, DeadWood = 0x5A5048, Water = 0x222C30, Thread = 0x98A1A4, Silk = 0xA9AFA8;

// Calls `thread` for each thread of a spider's web around 0, 0.
template <class Draw>
void SpinWeb(Dice& dice, float radius, int spokes, int rings, Draw thread)
{
    // The ends stay in order around the centre because a spoke strays at most 0.2 of a step: with
    // 8 spokes a step is 45 degrees, and neighbours are 27 to 63 degrees apart. The ring threads
    // below rely on this order.
    std::vector<Vec2> ends;
    for (int i = 0; i < spokes; ++i) {
        const float angle = 2 * Pi * (float(i) + dice.Roll(-0.2f, 0.2f)) / float(spokes);
        ends.push_back(Vec2{std::sin(angle), std::cos(angle)} * (radius * dice.Roll(0.85f, 1.1f)));
    }
    for (size_t i = 0; i < ends.size(); ++i) {
        thread(Vec2(), ends[i]);
        for (int ring = 1; ring <= rings; ++ring) {
            // With 4 rings the parts are 0.175, 0.425, 0.675 and 0.925, so the outermost ring
            // stays inside the spoke ends.
            const float part = (float(ring) - 0.3f) / float(rings);
            if (!dice.Chance(0.12f)) thread(ends[i] * part, ends[(i + 1) % ends.size()] * part); // omit some threads
        }
    }
}

// The Y of `at` becomes z on the ground. Tips rise 0.7 to 1.2 times `height`: 0.6 gives 0.42 to
// 0.72 m.
void DrawBlades(Shape& shape, Dice& dice, Vec2 at, int count, float height, Paint paint)
{
    shape.SetSway(0.12f);
    for (int i = 0; i < count; ++i) {
        const Vec3 foot{at.X + dice.Roll(-0.25f, 0.25f), 0, at.Y + dice.Roll(-0.25f, 0.25f)};
        const Vec3 tip =
            foot + Vec3{dice.Roll(-0.15f, 0.15f), height * dice.Roll(0.7f, 1.2f), dice.Roll(-0.1f, 0.1f)};
        shape.Cylinder(foot, tip, 0.025f, Shade(paint, dice.Roll(0.9f, 1.2f)), 3);
    }
    // Without this, the solids drawn next would sway too.
    shape.SetSway(0);
}

}

// Lays 8 × 8 faces of 2.5 m between -10 and 10. Corners on the rim get no shift and the plain
// tone, so tiles of equal height and paint meet without a seam. The plate reaches 0.1 m into the
// next tile; the moor's plate, at -0.09, stays hidden under the mire's floor at -0.08.
void DrawFloor(Shape& shape, Dice& dice, float height, Paint paint, float contrast)
{
    constexpr int cells = 8;
    // This plate hides gaps between neighbouring floors.
    shape.Plate({-10.1f, -10.1f}, {10.1f, 10.1f}, height - 0.05f, paint);
    Vec3 at[cells + 1][cells + 1];
    Paint tone[cells + 1][cells + 1] = {};
    for (int x = 0; x <= cells; ++x) {
        for (int z = 0; z <= cells; ++z) {
            const bool isEdge = x == 0 || x == cells || z == 0 || z == cells;
            // A shift of 0.7 m is less than half a cell: inner neighbours stay at least 2.5 - 1.4
            // = 1.1 m apart along their axis, so the faces do not fold over.
            const float shift = isEdge ? 0 : 0.7f;
            at[x][z] = {float(x) * 2.5f - 10 + dice.Roll(-shift, shift), height,
                        float(z) * 2.5f - 10 + dice.Roll(-shift, shift)};
            tone[x][z] = Shade(paint, isEdge ? 1 : dice.Roll(1 - contrast, 1 + contrast));
        }
    }
    for (int x = 0; x < cells; ++x) {
        for (int z = 0; z < cells; ++z) {
            // Both lists must name the corners in the same order. Neighbouring faces share points
            // and tones, so no cracks open. The webs and the mud in this file turn the same way
            // round, first along +z, then +x.
            const Vec3 corners[] = {at[x][z], at[x][z + 1], at[x + 1][z + 1], at[x + 1][z]};
            const Paint paints[] = {tone[x][z], tone[x][z + 1], tone[x + 1][z + 1], tone[x + 1][z]};
            shape.Face(corners, paints);
        }
    }
}

void DrawMoor(Shape& shape, Dice& dice) // 20 × 20 m of walkable moor
{
    DrawFloor(shape, dice, -0.04f, Earth, 0.12f);
    for (int i = 0; i < 16; ++i) { // draws moss and wet earth
        const Vec2 at{dice.Roll(-8, 8), dice.Roll(-8, 8)}, size{dice.Roll(0.3f, 1.1f), dice.Roll(0.25f, 0.9f)};
        const Paint patch = dice.Chance(0.6f) ? Grass : Shade(Earth, 0.84f);
        // Overlapping patches would flicker in a common plane, so each lies 1.5 mm above the one
        // before, and its core 0.7 mm above its rim. The last core is at -0.036 + 0.0225 + 0.0007
        // = -0.0128, just under the pools, which begin at -0.0125.
        const float height = -0.036f + 0.0015f * float(i);
        shape.Spot(at, size * 1.3f, height, Mix(Earth, patch, 0.45f), dice, 13);
        shape.Spot(at, size, height + 0.0007f, patch, dice, 11);
    }
    for (int i = 0; i < 5; ++i) { // draws green, glowing pools with reeds
        const Vec2 at{dice.Roll(-7.5f, 7.5f), dice.Roll(-7.5f, 7.5f)},
            size{dice.Roll(0.7f, 1.7f), dice.Roll(0.5f, 1.1f)};
        shape.Spot(at, size * 1.3f, -0.0125f, Shade(Earth, 0.6f), dice, 13);
        shape.Spot(at, size, -0.0115f, Paint{0x2F8A62, 0.55f}, dice, 13);
        // The bright core stays within the pool, because its shift and size add up to 0.08 + 0.62
        // = 0.7 of the pool's size.
        shape.Spot(at + size * 0.08f, size * 0.62f, -0.0105f, Paint{0x63D08A, 0.75f}, dice, 11);
        for (int blade = 0; blade < 2; ++blade)
            DrawBlades(shape, dice, at + Vec2{dice.Roll(-1, 1) * size.X, size.Y * 1.1f}, 5, 0.6f,
                       Shade(Grass, 1.35f));
    }
    for (int i = 0; i < 26; ++i)
        DrawBlades(shape, dice, {dice.Roll(-9.5f, 9.5f), dice.Roll(-9.5f, 9.5f)}, 5, dice.Roll(0.25f, 0.5f),
                   Shade(Grass, 1.25f));
    for (int i = 0; i < 22; ++i) { // draws stones and twigs
        const Vec3 at{dice.Roll(-9.5f, 9.5f), -0.03f, dice.Roll(-9.5f, 9.5f)};
        const float size = dice.Roll(0.06f, 0.17f);
        if (dice.Chance(0.7f))
            shape.Prism(at, size, size * 0.6f, size * 0.8f, 5, Shade(Paint(0x626A74), dice.Roll(0.75f, 0.95f)));
        else
            shape.Cylinder(at + Up * 0.05f, at + Vec3{dice.Roll(-0.6f, 0.6f), 0.07f, dice.Roll(-0.6f, 0.6f)}, 0.025f,
                           DeadWood, 4);
    }
    for (int i = 0; i < 3; ++i) { // draws webs on the ground
        // A thread ends at most 2.6 * 1.1 = 2.86 m from the middle, thus 9.86 m from the tile's
        // centre along either axis, still on the tile.
        const Vec2 middle{dice.Roll(-7, 7), dice.Roll(-7, 7)};
        SpinWeb(dice, dice.Roll(1.4f, 2.6f), 8, 4, [&](Vec2 from, Vec2 to) {
            // `side` is perpendicular to the thread and 0.018 m long, which makes a strip 3.6 cm
            // wide. The division needs a thread longer than zero. At -0.014 the strip is lower
            // than the pools, so they cover it where they overlap.
            const Vec2 offset = to - from, side = Vec2{offset.Y, -offset.X} * (0.018f / Length(offset));
            const Vec2 a = middle + from, b = middle + to;
            shape.Face({{a.X - side.X, -0.014f, a.Y - side.Y},
                        {b.X - side.X, -0.014f, b.Y - side.Y},
                        {b.X + side.X, -0.014f, b.Y + side.Y},
                        {a.X + side.X, -0.014f, a.Y + side.Y}},
                       Shade(Thread, 0.85f));
        });
    }
}

void DrawField(Shape& shape, Dice& dice) // 20 × 20 m of dry grass, darker than the figures on it
{
    const Paint meadow = 0x3B4029, dry = 0x645E3A;
    DrawFloor(shape, dice, -0.04f, meadow, 0.08f);
    for (int i = 0; i < 12; ++i) {
        const Vec2 at{dice.Roll(-8, 8), dice.Roll(-8, 8)}, size{dice.Roll(0.5f, 1.6f), dice.Roll(0.3f, 0.8f)};
        const Paint patch = dice.Chance(0.5f) ? Mix(meadow, dry, 0.4f) : Shade(meadow, 0.88f);
        // Stacked as on the moor; the last patch is at -0.034 + 0.0165 = -0.0175.
        shape.Spot(at, size, -0.034f + 0.0015f * float(i), patch, dice, 11);
    }
    for (int i = 0; i < 46; ++i) {
        const Vec2 at{dice.Roll(-9.6f, 9.6f), dice.Roll(-9.6f, 9.6f)};
        DrawBlades(shape, dice, at, 5, dice.Roll(0.2f, 0.45f), dice.Chance(0.45f) ? dry : Shade(meadow, 1.3f));
    }
    for (int i = 0; i < 9; ++i) { // draws flowers
        const Vec3 at{dice.Roll(-9.5f, 9.5f), 0.16f, dice.Roll(-9.5f, 9.5f)};
        shape.Prism(at, 0.05f, 0.08f, 0.05f, 5, dice.PickColor({0xD8C36A, 0xB8A0C8, 0xD6D2C0}));
    }
}

void DrawMire(Shape& shape, Dice& dice) // 20 × 20 m of dark water, not walkable
{
    // The water is 4 cm lower than the moor's floor, which leaves room between them for the two
    // layers of mud from DrawBank.
    DrawFloor(shape, dice, -0.08f, Water, 0.18f);
    for (int i = 0; i < 7; ++i) {
        const Vec2 at{dice.Roll(-8.5f, 8.5f), dice.Roll(-8.5f, 8.5f)};
        shape.Spot(at, {dice.Roll(0.5f, 1.6f), dice.Roll(0.4f, 1.1f)}, -0.07f, Shade(Grass, dice.Roll(0.6f, 0.8f)),
                   dice, 9);
        DrawBlades(shape, dice, at, 7, 1.1f, Shade(Grass, 0.95f));
    }
    for (int i = 0; i < 2; ++i) { // draws tree trunks in the water
        const Vec3 foot{dice.Roll(-8, 8), -0.1f, dice.Roll(-8, 8)};
        shape.Cylinder(foot, foot + Vec3{dice.Roll(-0.8f, 0.8f), dice.Roll(0.8f, 2), dice.Roll(-0.4f, 0.4f)}, 0.14f,
                       Shade(DeadWood, 0.8f), 5);
    }
}

void DrawBank(Shape& shape, Dice& dice) // 20 m of mud along x; the moor is on its -z side, the mire on its +z side
{
    constexpr int steps = 14;
    // The wet edge starts at z = 1.2 and the last step returns to it, so that banks set side by
    // side join there. A step is 20 / 14 = 1.43 m long.
    Vec3 wet = {-10, -0.06f, 1.2f}, dry = {-10, -0.055f, 0.5f};
    for (int i = 1; i <= steps; ++i) {
        const float x = float(i) * 20 / steps - 10, reach = i == steps ? 1.2f : dice.Roll(0.5f, 2.4f);
        const Vec3 nextWet{x, -0.06f, reach}, nextDry{x, -0.055f, reach * 0.45f};
        // The strips start at z = -0.5, where a moor floor at -0.04 covers their back edge. The
        // dry strip is 5 mm higher and ends at 0.45 of the reach, so a wet rim stays visible.
        shape.Face({{wet.X, -0.06f, -0.5f}, wet, nextWet, {x, -0.06f, -0.5f}}, Shade(Earth, 0.66f));
        shape.Face({{dry.X, -0.055f, -0.5f}, dry, nextDry, {x, -0.055f, -0.5f}}, Shade(Earth, 0.86f));
        if (dice.Chance(0.6f)) DrawBlades(shape, dice, {x - 0.6f, reach}, 6, 0.9f, Grass);
        wet = nextWet;
        dry = nextDry;
    }
}

void DrawSnag(Shape& shape, Dice& dice) // a dead tree with a spider's victim in it
{
    const Paint bark = Shade(DeadWood, dice.Roll(0.85f, 1.05f));
    const float height = dice.Roll(2.6f, 3.4f);
    shape.Prism({}, 0.42f, 0.24f, 0.5f, 6, bark);
    shape.Cylinder({0, 0.4f, 0}, {0.15f, height, 0.1f}, 0.2f, bark, 6);
    // Tips are stored by angle, so the next entry is the next branch around the trunk, and the
    // threads below join neighbours.
    std::vector<Vec3> tips;
    const float turn = dice.Roll(0, 6);
    for (int i = 0; i < 5; ++i) {
        const float angle = turn + 2 * Pi * float(i) / 5, out = dice.Roll(1.1f, 1.8f);
        const Vec3 root{0.1f, height * (0.6f + 0.09f * float(i % 4)), 0.06f};
        const Vec3 tip = root + Vec3{std::sin(angle) * out, dice.Roll(0.5f, 1.3f), std::cos(angle) * out};
        shape.Cylinder(root, tip, 0.07f, bark, 4);
        shape.Cylinder(Lerp(root, tip, 0.6f), Lerp(root, tip, 0.9f) + Vec3{0.2f, 0.5f, -0.2f}, 0.04f, bark, 4);
        tips.push_back(tip);
    }
    for (size_t i = 0; i < tips.size(); ++i) {
        for (const float part : {0.45f, 0.7f, 0.95f}) {
            const Vec3 root{0.1f, height * 0.8f, 0.06f};
            shape.Cylinder(Lerp(root, tips[i], part), Lerp(root, tips[(i + 1) % tips.size()], part), 0.016f, Thread,
                           3);
        }
    }
    shape.SetSway(0.1f);
    // Branch 0 has the lowest root. Its tip is at least 0.6 * 2.6 + 0.5 = 2.06 m up, so the thread
    // ends no lower than 0.96 m.
    const Vec3 bundle = tips[0] - Vec3{0, 1.1f, 0}; // a victim wrapped in silk
    shape.Cylinder(bundle, tips[0], 0.016f, Thread, 3);
    shape.Ball(bundle - Vec3{0, 0.3f, 0}, {0.24f, 0.55f, 0.24f}, Silk, dice, 0.08f);
    shape.SetSway(0);
}

void DrawWeb(Shape& shape, Dice& dice) // a spider's web, 5 m wide, between two stumps
{
    for (const float side : {-2.5f, 2.5f}) {
        shape.Prism({side, 0, 0}, 0.3f, 0.2f, 0.4f, 6, DeadWood);
        shape.Cylinder({side, 0.3f, 0}, {side * 1.08f, 2.9f, 0.1f}, 0.16f, DeadWood, 5);
        shape.Cylinder({side * 1.05f, 2.1f, 0}, {side * 0.8f, 3.1f, -0.3f}, 0.06f, DeadWood, 4);
    }
    // Stretching the width by 1.8 lets the longest spokes reach 1.35 * 1.1 * 1.8 = 2.67 m
    // sideways, about as far as the posts, which lean from 2.5 to 2.7 m.
    SpinWeb(dice, 1.35f, 10, 4, [&](Vec2 from, Vec2 to) {
        shape.Cylinder({from.X * 1.8f, 1.45f + from.Y, 0}, {to.X * 1.8f, 1.45f + to.Y, 0}, 0.018f, Thread, 3);
    });
}

void DrawEggs(Shape& shape, Dice& dice)
{
    // At -0.009 the silk is higher than the moor's top layer at -0.0105, so no pool would cover
    // it.
    shape.Spot({0, 0}, {1.2f, 1}, -0.009f, Shade(Thread, 0.62f), dice, 11);
    for (int i = 0; i < 7; ++i) {
        const float size = dice.Roll(0.16f, 0.34f);
        const Paint shell = i == 2 ? Paint{0xC3CDA4, 0.35f} : Shade(Silk, dice.Roll(0.85f, 1)); // one egg glows
        shape.Ball({dice.Roll(-0.7f, 0.7f), size * 0.8f, dice.Roll(-0.55f, 0.55f)}, {size, size * 1.15f, size}, shell,
                   dice, 0.06f);
    }
}

}
