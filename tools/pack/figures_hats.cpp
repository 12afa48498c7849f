/*
 * Shapes head wear, masks, hair, ears and horns onto a figure's head. The function for a piece
 * sets up a HeadSpace, binds what follows to the head with On, then adds rings, boxes, tubes and
 * spikes to the shared Shape. Stand puts the shapes after it into a tilted frame, so the order of
 * calls matters, and an empty Stand brings back the figure's own coordinates. Where IsFine is off,
 * many pieces get simpler shapes or lose details. Trail adds the bones for parts that hang, such
 * as the braid.
 */
#include "pack/figures_gear.h"

namespace pack::figures {

namespace {

// Head wear is measured in heads, from the neck up.
struct HeadSpace {
    // This comes first because the two values below are read from it during initialisation. They
    // are copies, so a later change to the body does not reach them.
    Sculptor& S;
    float H = S.Body.Head, Y = S.Body.Neck;
    // Takes the height first, unlike Point. With a head of 0.3 and a neck at 1.4, a y of 0.5 gives
    // a height of 1.55. A negative ahead moves the ring towards the back of the head.
    Ring At(float y, float x, float z, Paint paint, float ahead = 0) const
    {
        return {Y + y * H, x * H, z * H, paint, ahead * H};
    }
    Vec3 Point(float x, float y, float z) const { return {x * H, Y + y * H, z * H}; }
    // A size has no place, so the neck's height is not added.
    Vec3 Size(float x, float y, float z) const { return Vec3{x, y, z} * H; }
    Paint Cloth() const { return S.Line.IsPerson() ? S.Main : Shade(S.Light, 1.05f); } // the dead's main one is skin
};

}

// Adds two bones, the second a child of the first and half the length below it, and returns their
// indices for use in rings. Numbers go on from the bones already there: after Cloth1 and Cloth2
// come Cloth3 and Cloth4. The count is taken before either is added, hence the 1 and the 2.
std::pair<int, int> Trail(Sculptor& s, int parent, Vec3 at, float length)
{
    int count = 0;
    for (const auto& bone : s.Model.Bones) count += bone.Name.starts_with("Cloth");
    const int first = s.AddBone("Cloth" + std::to_string(count + 1), parent, at);
    const int second = s.AddBone("Cloth" + std::to_string(count + 2), first, at - Vec3{0, length / 2, 0});
    return {first, second};
}

// The rings rise from below the neck's top to above the crown. The last two shrink and slide back,
// by 0.16 and 0.36 heads, so that the tip falls behind the head.
void Hood(Sculptor& s)
{
    const HeadSpace h{s};
    const Paint main = h.Cloth(), dark = Shade(main, 0.72f), light = Shade(main, 1.12f);
    s.Shape.On(Head);
    s.Shape.Loft(std::array{h.At(-0.12f, 0.42f, 0.4f, dark, -0.06f), h.At(0.12f, 0.5f, 0.47f, dark, -0.08f),
                            h.At(0.5f, 0.53f, 0.5f, main, -0.09f), h.At(0.82f, 0.48f, 0.48f, main, -0.09f),
                            h.At(1.04f, 0.28f, 0.34f, light, -0.16f), h.At(1.16f, 0.06f, 0.1f, light, -0.36f)},
                 8, 0.3f);
    // The brim shades the brow.
    s.Shape.Stand(h.Point(0, 0.82f, 0.36f), engine::AngleAxis(12, engine::Right));
    // The empty centre is the origin of the frame set above, whose 12 degrees dip the front edge.
    s.Shape.Box({}, h.Size(0.84f, 0.13f, 0.3f), light, main, 0.86f);
    s.Shape.Stand({});
    for (const float side : {-1.f, 1.f}) {
        // The side goes into both the place and the angle, which makes the two cheek pieces mirror
        // images: -0.46 with 8 degrees, 0.46 with -8.
        s.Shape.Stand(h.Point(side * 0.46f, 0.42f, 0.3f), engine::AngleAxis(side * -8, engine::Forward));
        s.Shape.Box({}, h.Size(0.1f, 0.78f, 0.26f), main, dark, 0.9f);
    }
    s.Shape.Stand({});
}

void Cap(Sculptor& s)
{
    const HeadSpace h{s};
    const Paint main = h.Cloth(), light = Shade(main, 1.12f), dark = Shade(main, 0.7f);
    s.Shape.On(Head);
    s.Shape.Loft(std::array{h.At(0.66f, 0.48f, 0.49f, dark), h.At(0.74f, 0.49f, 0.5f, main),
                            h.At(0.98f, 0.4f, 0.41f, light), h.At(1.08f, 0.16f, 0.17f, light)},
                 s.IsFine ? 8 : 6, 0.35f);
    // The peak gets a frame of its own at the front of the head, tilted so that its far edge
    // points down a little.
    s.Shape.Stand(h.Point(0, 0.7f, 0.56f), engine::AngleAxis(10, engine::Right));
    s.Shape.Box({}, h.Size(0.66f, 0.07f, 0.4f), light, dark, 0.85f);
    s.Shape.Stand({});
}

// The rings widen to 0.58 and fall back to 0.52 within 0.06 heads, which leaves a rim around the
// bowl.
void Helmet(Sculptor& s)
{
    const HeadSpace h{s};
    const Paint main = h.Cloth();
    const Paint light = Shade(main, 1.15f), dark = Shade(main, 0.65f);
    s.Shape.On(Head);
    s.Shape.Loft(std::array{h.At(0.5f, 0.56f, 0.56f, dark, -0.04f), h.At(0.6f, 0.58f, 0.58f, main, -0.04f),
                            h.At(0.66f, 0.52f, 0.52f, main, -0.04f), h.At(0.92f, 0.46f, 0.48f, light, -0.04f),
                            h.At(1.14f, 0.2f, 0.24f, light, -0.05f)},
                 s.IsFine ? 8 : 6, 0.25f);
    if (s.IsFine) s.Shape.Box(h.Point(0, 0.98f, -0.04f), h.Size(0.12f, 0.36f, 0.9f), light, dark, 0.7f);
}

void Visor(Sculptor& s)
{
    const HeadSpace h{s};
    // The fourth number is above 0 just for this plate and for the glass of Goggles; the other
    // paints written out in these functions leave it at 0.
    const Paint glow = s.Line.IsPerson() ? Paint{120, 232, 255, 210} : Paint{255, 110, 84, 255};
    const Paint frame = Shade(s.Dark, 0.7f);
    s.Shape.On(Head);
    s.Shape.Loft(std::array{h.At(0.32f, 0.47f, 0.49f, frame, 0.02f), h.At(0.62f, 0.49f, 0.5f, frame, 0.02f)}, 8,
                 0.45f);
    s.Shape.Box(h.Point(0, 0.47f, 0.5f), h.Size(0.66f, 0.19f, 0.1f), glow, Shade(glow, 0.8f), 0.94f);
}

void Mask(Sculptor& s)
{
    const HeadSpace h{s};
    const Paint rubber = Shade(s.Dark, 0.85f), metal = Shade(s.Light, 0.95f);
    s.Shape.On(Head);
    // At 100 degrees the frame's up axis points forward and slightly down, so the rings that
    // follow are stacked outwards from the mouth.
    s.Shape.Stand(h.Point(0, 0.22f, 0.42f), engine::AngleAxis(100, engine::Right));
    // These rings are written out rather than made with At, which would add the neck's height to a
    // frame that already stands at the face.
    s.Shape.Loft(std::array{Ring{-0.06f * h.H, 0.3f * h.H, 0.24f * h.H, rubber},
                            Ring{0.14f * h.H, 0.2f * h.H, 0.17f * h.H, rubber},
                            Ring{0.2f * h.H, 0.15f * h.H, 0.13f * h.H, metal}},
                 s.IsFine ? 8 : 5, 0.2f);
    s.Shape.Stand({});
    // Coarse figures do without the two filters at the sides.
    if (!s.IsFine) return;
    for (const float side : {-1.f, 1.f})
        s.Shape.Tube(h.Point(side * 0.2f, 0.2f, 0.42f), h.Point(side * 0.42f, 0.1f, 0.5f), 0.11f * h.H, 0.13f * h.H,
                     6, metal, Shade(metal, 0.8f));
}

void Goggles(Sculptor& s)
{
    const HeadSpace h{s};
    const Paint strap = Shade(s.Dark, 0.7f), rim = s.Line.IsPerson() ? Paint{216, 176, 96, 0} : Shade(s.Light, 0.8f);
    const Paint glass = s.Line.IsPerson() ? Paint{150, 236, 255, 170} : Paint{230, 255, 138, 255};
    // The living push them up, the dead look through them.
    const float y = s.Line.IsPerson() ? 0.78f : 0.5f, out = s.Line.IsPerson() ? 0.5f : 0.46f;
    s.Shape.On(Head);
    // The strap reaches 0.05 heads above and below the middle of the glasses, so it moves with
    // them when y changes.
    s.Shape.Loft(std::array{h.At(y - 0.05f, out, out + 0.01f, strap), h.At(y + 0.05f, out - 0.01f, out, strap)}, 8,
                 0.4f);
    for (const float side : {-1.f, 1.f}) {
        s.Shape.Tube(h.Point(side * 0.2f, y, out - 0.06f), h.Point(side * 0.21f, y + 0.01f, out + 0.1f), 0.18f * h.H,
                     0.16f * h.H, 5, rim, rim);
        // The glass lies 0.005 heads in front of the tube's end; at the same depth the two
        // surfaces would fight over the same pixels.
        s.Shape.Patch(h.Point(side * 0.21f, y + 0.01f, out + 0.105f), 0.2f * h.H, 0.2f * h.H, glass);
    }
}

// Long with a braid, else short and wild.
void Hair(Sculptor& s)
{
    const HeadSpace h{s};
    const Paint main = s.Line.IsPerson() ? s.Main : Shade(s.Light, 0.7f);
    const Paint dark = Shade(main, 0.72f), light = Shade(main, 1.14f);
    // For the living the braid decides, for the dead the way they move.
    const bool isLong = s.Has("braid") || (!s.Line.IsPerson() && s.Line.motion == "sway");
    s.Shape.On(Head);
    if (isLong)
        s.Shape.Loft(std::array{h.At(-0.1f, 0.34f, 0.24f, dark, -0.3f), h.At(0.3f, 0.48f, 0.34f, dark, -0.2f),
                                h.At(0.62f, 0.5f, 0.43f, main, -0.1f), h.At(0.9f, 0.46f, 0.46f, light, -0.04f),
                                h.At(1.08f, 0.22f, 0.25f, light, -0.06f)},
                     s.IsFine ? 8 : 6, 0.35f);
    else
        s.Shape.Loft(std::array{h.At(0.3f, 0.4f, 0.3f, dark, -0.2f), h.At(0.56f, 0.49f, 0.42f, main, -0.11f),
                                h.At(0.88f, 0.47f, 0.47f, main, -0.04f), h.At(1.08f, 0.26f, 0.3f, light, -0.06f)},
                     s.IsFine ? 8 : 6, 0.35f);
    if (!s.IsFine) { // a comb for the outline: two tufts would be ears
        // The middle spike stands tallest: its tip is at 1.36 - 0.02 * 0.3 = 1.354 heads, that of
        // the front one at 1.27. Each tip lies 0.2 heads behind its root.
        for (const float z : {0.3f, 0.02f, -0.28f})
            s.Shape.Spike(h.Point(0, 0.94f, z), h.Point(0.05f, 1.36f - std::abs(z) * 0.3f, z - 0.2f), 0.17f * h.H,
                          main, light, 3);
        return;
    }
    if (isLong) { // a fringe that falls to one side, a lock before each ear
        // Each entry holds x, y, the angle and the width. The unequal angles and widths keep the
        // fringe from looking symmetrical.
        for (const auto& [x, y, turn, width] :
             {std::array{-0.2f, 0.84f, 18.f, 0.4f}, std::array{0.2f, 0.87f, -10.f, 0.42f}}) {
            s.Shape.Stand(h.Point(x, y, 0.42f), engine::AngleAxis(turn, engine::Forward));
            s.Shape.Box({}, h.Size(width, 0.2f, 0.13f), light, main, 0.85f);
        }
        // The locks are given in points from the neck up, so the tilted frame has to go first.
        s.Shape.Stand({});
        for (const float side : {-1.f, 1.f})
            s.Shape.Spike(h.Point(side * 0.46f, 0.66f, 0.2f), h.Point(side * 0.43f, 0.02f, 0.28f), 0.1f * h.H, main,
                          dark, 4);
        return;
    }
    // Each entry holds the root and how far the tip lies above and ahead of it. The tip's x is
    // 1.35 times the root's, so tufts spread outwards: the first runs from -0.26, 0.92, 0.3 to
    // -0.351, 1.18, 0.46.
    for (const auto& [x, y, z, up, out] :
         {std::array{-0.26f, 0.92f, 0.3f, 0.26f, 0.16f}, std::array{0.02f, 0.98f, 0.34f, 0.3f, 0.2f},
          std::array{0.28f, 0.9f, 0.3f, 0.22f, 0.14f}, std::array{-0.2f, 1.02f, 0.02f, 0.28f, -0.1f},
          std::array{0.18f, 1.02f, 0.f, 0.3f, -0.12f}, std::array{0.f, 0.96f, -0.26f, 0.24f, -0.3f}})
        s.Shape.Spike(h.Point(x, y, z), h.Point(x * 1.35f, y + up, z + out), 0.2f * h.H, main, light, 4);
    for (const float side : {-1.f, 1.f})
        s.Shape.Box(h.Point(side * 0.45f, 0.54f, 0.1f), h.Size(0.07f, 0.26f, 0.14f), main, dark, 1.3f);
}

// A brim that one sees from above; the dead who deal with spirits wear it pointed.
void Hat(Sculptor& s)
{
    const HeadSpace h{s};
    const bool isPointed = s.Line.motion == "sway", isTall = s.Line.motion == "caster";
    const Paint felt = s.Line.IsPerson() ? s.Main : s.Light, dark = Shade(felt, 0.66f), light = Shade(felt, 1.14f),
                band = Shade(s.Dark, 0.8f);
    const float out = isTall ? 0.72f : 0.92f;
    s.Shape.On(Head);
    // Heights in the ring helper count from this frame, 0.8 heads above the neck, and therefore
    // leave the neck out. The negative angle lifts the front of the brim.
    s.Shape.Stand(h.Point(0, 0.8f, -0.02f), engine::AngleAxis(-5, engine::Right));
    const auto ring = [&](float y, float x, Paint paint, float ahead = 0) {
        return Ring{y * h.H, x * h.H, x * h.H, paint, ahead * h.H};
    };
    s.Shape.Loft(std::array{ring(-0.03f, out, dark), ring(0.03f, out, light), ring(0.055f, 0.4f, felt)},
                 s.IsFine ? 10 : 6, 0, true, false);
    // The band ends at 0.12 and the crown starts at 0.1, so they overlap and no gap opens between
    // them.
    s.Shape.Loft(std::array{ring(0.02f, 0.5f, band), ring(0.12f, 0.49f, band)}, s.IsFine ? 8 : 6, 0.2f, false, false);
    // The pointed crown closes to a width of 0, and its tip slides back by 0.46 heads, so it bends
    // over behind.
    if (isPointed)
        s.Shape.Loft(std::array{ring(0.1f, 0.505f, felt), ring(0.5f, 0.3f, felt, -0.06f),
                                ring(0.85f, 0.13f, light, -0.2f), ring(1.1f, 0, light, -0.46f)},
                     8, 0.1f, false, false);
    else
        s.Shape.Loft(std::array{ring(0.1f, 0.505f, felt), ring(isTall ? 0.66f : 0.32f, isTall ? 0.52f : 0.44f, light),
                                ring(isTall ? 0.7f : 0.4f, isTall ? 0.44f : 0.3f, felt)},
                     s.IsFine ? 8 : 6, 0.2f, false);
    s.Shape.Stand({});
}

void Braid(Sculptor& s)
{
    const HeadSpace h{s};
    const Paint main = s.Main, dark = Shade(s.Main, 0.7f);
    const Vec3 at = h.Point(0, 0.72f, -0.5f);
    // The length follows the height of the neck and not the size of the head: 0.62 * 0.6 = 0.372
    // of it, about 0.56 for a neck at 1.5.
    const float length = 0.62f * s.Body.Neck * 0.6f;
    s.Shape.On(Head);
    s.Shape.Ball(at + h.Size(0, 0.02f, 0.02f), h.Size(0.17f, 0.17f, 0.15f), 5, 3, Shade(main, 1.1f), dark);
    // The bones must exist before the rings, which name them by index.
    const auto [first, second] = Trail(s, Head, at, length);
    const Paint band{255, 226, 150, 0};
    const float w = h.H * 0.14f;
    // From the tip up to the root. The ring at half the length sits where the second bone starts
    // and belongs to both bones, so the braid bends there instead of breaking.
    s.Shape.Loft(std::array{Ring{at.Y - length, 0, 0, dark, at.Z - 0.02f, 0, second},
                            Ring{at.Y - length * 0.86f, w * 0.8f, w * 0.7f, dark, at.Z, 0, second},
                            Ring{at.Y - length * 0.74f, w * 0.45f, w * 0.45f, band, at.Z, 0, second},
                            Ring{at.Y - length * 0.5f, w * 1.15f, w, main, at.Z, 0, first, second},
                            Ring{at.Y - length * 0.2f, w * 1.25f, w * 1.1f, main, at.Z, 0, first},
                            Ring{at.Y, w * 0.6f, w * 0.6f, Shade(main, 1.1f), at.Z, 0, first}},
                 6, 0.2f);
}

// Those of a rabbit, sewn onto a hood.
void Ears(Sculptor& s)
{
    const HeadSpace h{s};
    const Paint inner = Mix(s.Main, {255, 255, 255, 0}, 0.55f);
    s.Shape.On(Head);
    for (const float side : {-1.f, 1.f}) {
        // Leans each ear back by 16 degrees and outwards by 17, mirrored by the side.
        s.Shape.Stand(h.Point(side * 0.24f, 0.98f, -0.12f), engine::Euler(-16, 0, side * -17));
        s.Shape.Loft(std::array{Ring{0, 0.09f * h.H, 0.07f * h.H, Shade(s.Main, 0.8f)},
                                Ring{0.42f * h.H, 0.16f * h.H, 0.08f * h.H, s.Main},
                                Ring{0.86f * h.H, 0.02f * h.H, 0.03f * h.H, Shade(s.Main, 1.15f)}},
                     5, 0.2f);
        // The five points run once around the inner ear, a little in front of the rings' depth of
        // 0.08 heads, so that the ear does not cover them.
        s.Shape.Face(std::array{Vec3{-0.05f, 0.12f, 0.1f} * h.H, Vec3{-0.09f, 0.42f, 0.1f} * h.H,
                                Vec3{0, 0.72f, 0.07f} * h.H, Vec3{0.09f, 0.42f, 0.1f} * h.H,
                                Vec3{0.05f, 0.12f, 0.1f} * h.H},
                     inner);
    }
}

void Horns(Sculptor& s)
{
    const HeadSpace h{s};
    const Paint foot = Shade(s.Dark, 0.9f), gold{255, 206, 120, 0};
    s.Shape.On(Head);
    for (const float side : {-1.f, 1.f}) {
        // The tube ends and the spike begins at the bend, both with 0.1 heads and the same gold,
        // so a change to one side of the joint has to be made to the other.
        const Vec3 root = h.Point(side * 0.34f, 0.86f, 0.12f), bend = h.Point(side * 0.86f, 1.06f, 0.2f);
        s.Shape.Tube(root, bend, 0.13f * h.H, 0.1f * h.H, 5, foot, gold);
        s.Shape.Spike(bend, h.Point(side * 0.98f, 1.75f, 0.1f), 0.1f * h.H, gold, Shade(gold, 1.2f), 5);
    }
}

// What doctors once wore against the plague.
void Beak(Sculptor& s)
{
    const HeadSpace h{s};
    const Paint leather = Shade(s.Dark, 1.25f), tip = Shade(s.Light, 0.9f);
    s.Shape.On(Head);
    s.Shape.Stand(h.Point(0, 0.27f, 0.36f), engine::AngleAxis(102, engine::Right));
    // In this frame up means forward and ahead means down, so the growing last values curve the
    // beak downwards. The tip ends about 1.02 heads in front of the frame's origin and 0.38 below
    // it.
    s.Shape.Loft(std::array{Ring{0, 0.26f * h.H, 0.2f * h.H, leather},
                            Ring{0.3f * h.H, 0.17f * h.H, 0.15f * h.H, Shade(leather, 1.15f)},
                            Ring{0.74f * h.H, 0.11f * h.H, 0.11f * h.H, tip, 0.04f * h.H},
                            Ring{1.08f * h.H, 0.01f * h.H, 0.01f * h.H, Shade(tip, 0.7f), 0.16f * h.H}},
                 6, 0.1f);
}

}
