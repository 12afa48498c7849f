#include "pack/figures_body.h"

#include <algorithm>

namespace pack::figures {

namespace {

constexpr float Turned = engine::Pi / 180;

// Head wear is measured in heads, from the neck up.
struct HeadSpace {
    Sculptor& S;
    float H = S.Body.Head, Y = S.Body.Neck;
    Ring At(float y, float x, float z, Paint paint, float ahead = 0) const
    {
        return {Y + y * H, x * H, z * H, paint, ahead * H};
    }
    Vec3 Point(float x, float y, float z) const { return {x * H, Y + y * H, z * H}; }
    Vec3 Size(float x, float y, float z) const { return Vec3{x, y, z} * H; }
};

// Two bones that trail behind: ends of scarves, braids, tails of coats.
std::pair<int, int> Trail(Sculptor& s, int parent, Vec3 at, float length)
{
    int count = 0;
    for (const auto& bone : s.Model.Bones) count += bone.Name.starts_with("Cloth");
    const int first = s.AddBone("Cloth" + std::to_string(count + 1), parent, at);
    const int second = s.AddBone("Cloth" + std::to_string(count + 2), first, at - Vec3{0, length / 2, 0});
    return {first, second};
}

void Ribbon(Sculptor& s, int parent, Vec3 at, float length, float width, Paint above, Paint below, bool isPointed)
{
    const auto [first, second] = Trail(s, parent, at, length);
    const float thick = width * 0.18f;
    s.Shape.Loft(
        std::array{Ring{at.Y - length, isPointed ? 0.0f : width * 0.62f, isPointed ? 0.0f : thick, below, at.Z, at.X,
                        second},
                   Ring{at.Y - length * 0.82f, width * 0.62f, thick, below, at.Z, at.X, second},
                   Ring{at.Y - length / 2, width * 0.58f, thick, Mix(above, below, 0.5f), at.Z, at.X, first, second},
                   Ring{at.Y, width * 0.4f, thick, above, at.Z, at.X, first}},
        4, 1);
}

void Hood(Sculptor& s)
{
    const HeadSpace h{s};
    const Paint main = s.Main, dark = Shade(s.Main, 0.72f), light = Shade(s.Main, 1.12f);
    s.Shape.On(Head);
    s.Shape.Loft(std::array{h.At(-0.12f, 0.42f, 0.4f, dark, -0.06f), h.At(0.12f, 0.5f, 0.47f, dark, -0.08f),
                            h.At(0.5f, 0.53f, 0.5f, main, -0.09f), h.At(0.82f, 0.48f, 0.48f, main, -0.09f),
                            h.At(1.04f, 0.28f, 0.34f, light, -0.16f), h.At(1.16f, 0.06f, 0.1f, light, -0.36f)},
                 8, 0.3f);
    // The brim shades the brow.
    s.Shape.Stand(h.Point(0, 0.82f, 0.36f), engine::AngleAxis(12, engine::Right));
    s.Shape.Box({}, h.Size(0.84f, 0.13f, 0.3f), light, main, 0.86f);
    s.Shape.Stand({});
    for (const float side : {-1.f, 1.f}) {
        s.Shape.Stand(h.Point(side * 0.46f, 0.42f, 0.3f), engine::AngleAxis(side * -8, engine::Forward));
        s.Shape.Box({}, h.Size(0.1f, 0.78f, 0.26f), main, dark, 0.9f);
    }
    s.Shape.Stand({});
}

void Cap(Sculptor& s)
{
    const HeadSpace h{s};
    const Paint main = s.Main, light = Shade(s.Main, 1.12f), dark = Shade(s.Main, 0.7f);
    s.Shape.On(Head);
    s.Shape.Loft(std::array{h.At(0.66f, 0.48f, 0.49f, dark), h.At(0.74f, 0.49f, 0.5f, main),
                            h.At(0.98f, 0.4f, 0.41f, light), h.At(1.08f, 0.16f, 0.17f, light)},
                 8, 0.35f);
    s.Shape.Stand(h.Point(0, 0.7f, 0.56f), engine::AngleAxis(10, engine::Right));
    s.Shape.Box({}, h.Size(0.66f, 0.07f, 0.4f), light, dark, 0.85f);
    s.Shape.Stand({});
}

void Helmet(Sculptor& s)
{
    const HeadSpace h{s};
    const Paint main = s.Line.IsPerson() ? s.Main : Shade(s.Light, 1.05f);
    const Paint light = Shade(main, 1.15f), dark = Shade(main, 0.65f);
    s.Shape.On(Head);
    s.Shape.Loft(std::array{h.At(0.5f, 0.56f, 0.56f, dark, -0.04f), h.At(0.6f, 0.58f, 0.58f, main, -0.04f),
                            h.At(0.66f, 0.52f, 0.52f, main, -0.04f), h.At(0.92f, 0.46f, 0.48f, light, -0.04f),
                            h.At(1.14f, 0.2f, 0.24f, light, -0.05f)},
                 8, 0.25f);
    if (s.IsFine) s.Shape.Box(h.Point(0, 0.98f, -0.04f), h.Size(0.12f, 0.36f, 0.9f), light, dark, 0.7f);
}

void Visor(Sculptor& s)
{
    const HeadSpace h{s};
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
    s.Shape.Stand(h.Point(0, 0.22f, 0.42f), engine::AngleAxis(100, engine::Right));
    s.Shape.Loft(std::array{Ring{-0.06f * h.H, 0.3f * h.H, 0.24f * h.H, rubber},
                            Ring{0.14f * h.H, 0.2f * h.H, 0.17f * h.H, rubber},
                            Ring{0.2f * h.H, 0.15f * h.H, 0.13f * h.H, metal}},
                 s.IsFine ? 8 : 5, 0.2f);
    s.Shape.Stand({});
    if (!s.IsFine) return;
    for (const float side : {-1.f, 1.f})
        s.Shape.Tube(h.Point(side * 0.2f, 0.2f, 0.42f), h.Point(side * 0.42f, 0.1f, 0.5f), 0.11f * h.H, 0.13f * h.H,
                     8, metal, Shade(metal, 0.8f));
}

void Goggles(Sculptor& s)
{
    const HeadSpace h{s};
    const Paint strap = Shade(s.Dark, 0.7f), rim = s.Line.IsPerson() ? Paint{216, 176, 96, 0} : Shade(s.Light, 0.8f);
    const Paint glass = s.Line.IsPerson() ? Paint{150, 236, 255, 170} : Paint{230, 255, 138, 255};
    // The living push them up, the dead look through them.
    const float y = s.Line.IsPerson() ? 0.78f : 0.5f, out = s.Line.IsPerson() ? 0.5f : 0.46f;
    s.Shape.On(Head);
    s.Shape.Loft(std::array{h.At(y - 0.05f, out, out + 0.01f, strap), h.At(y + 0.05f, out - 0.01f, out, strap)}, 8,
                 0.4f);
    for (const float side : {-1.f, 1.f}) {
        s.Shape.Tube(h.Point(side * 0.2f, y, out - 0.06f), h.Point(side * 0.21f, y + 0.01f, out + 0.1f), 0.18f * h.H,
                     0.16f * h.H, 8, rim, rim);
        s.Shape.Tube(h.Point(side * 0.21f, y, out + 0.08f), h.Point(side * 0.21f, y + 0.01f, out + 0.12f),
                     0.12f * h.H, 0.11f * h.H, 8, glass, glass);
    }
}

// Long with a braid, else short and wild.
void Hair(Sculptor& s)
{
    const HeadSpace h{s};
    const Paint main = s.Line.IsPerson() ? s.Main : Shade(s.Light, 0.7f);
    const Paint dark = Shade(main, 0.72f), light = Shade(main, 1.14f);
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
    if (!s.IsFine) { // a tuft for the outline
        for (const float x : {-0.2f, 0.16f})
            s.Shape.Spike(h.Point(x, 0.98f, 0), h.Point(x * 2, 1.3f, -0.2f), 0.16f * h.H, main, light, 3);
        return;
    }
    if (isLong) { // a fringe that falls to one side, a lock before each ear
        for (const auto& [x, y, turn, width] :
             {std::array{-0.2f, 0.84f, 18.f, 0.4f}, std::array{0.2f, 0.87f, -10.f, 0.42f}}) {
            s.Shape.Stand(h.Point(x, y, 0.42f), engine::AngleAxis(turn, engine::Forward));
            s.Shape.Box({}, h.Size(width, 0.2f, 0.13f), light, main, 0.85f);
        }
        s.Shape.Stand({});
        for (const float side : {-1.f, 1.f})
            s.Shape.Spike(h.Point(side * 0.46f, 0.66f, 0.2f), h.Point(side * 0.43f, 0.02f, 0.28f), 0.1f * h.H, main,
                          dark, 4);
        return;
    }
    for (const auto& [x, y, z, up, out] :
         {std::array{-0.26f, 0.92f, 0.3f, 0.26f, 0.16f}, std::array{0.02f, 0.98f, 0.34f, 0.3f, 0.2f},
          std::array{0.28f, 0.9f, 0.3f, 0.22f, 0.14f}, std::array{-0.2f, 1.02f, 0.02f, 0.28f, -0.1f},
          std::array{0.18f, 1.02f, 0.f, 0.3f, -0.12f}, std::array{0.f, 0.96f, -0.26f, 0.24f, -0.3f},
          std::array{-0.3f, 0.8f, -0.28f, 0.14f, -0.26f}, std::array{0.3f, 0.8f, -0.28f, 0.14f, -0.26f}})
        s.Shape.Spike(h.Point(x, y, z), h.Point(x * 1.35f, y + up, z + out), 0.2f * h.H, main, light, 4);
    for (const float side : {-1.f, 1.f})
        s.Shape.Box(h.Point(side * 0.45f, 0.54f, 0.1f), h.Size(0.07f, 0.26f, 0.14f), main, dark, 1.3f);
}

// A brim that one sees from above; the dead who deal with spirits wear it pointed.
void Hat(Sculptor& s)
{
    const HeadSpace h{s};
    const bool isPointed = !s.Line.IsPerson(), isTall = s.Line.motion == "caster";
    const Paint felt = isPointed ? s.Light : s.Main, dark = Shade(felt, 0.66f), light = Shade(felt, 1.14f),
                band = Shade(s.Dark, 0.8f);
    const float out = isTall ? 0.72f : 0.92f;
    s.Shape.On(Head);
    s.Shape.Stand(h.Point(0, 0.8f, -0.02f), engine::AngleAxis(-5, engine::Right));
    const auto ring = [&](float y, float x, Paint paint, float ahead = 0) {
        return Ring{y * h.H, x * h.H, x * h.H, paint, ahead * h.H};
    };
    s.Shape.Loft(std::array{ring(-0.03f, out, dark), ring(0.03f, out, light), ring(0.05f, 0.5f, felt)}, 10, 0, true,
                 false);
    s.Shape.Loft(std::array{ring(0.02f, 0.5f, band), ring(0.12f, 0.49f, band)}, 8, 0.2f, false, false);
    if (isPointed)
        s.Shape.Loft(std::array{ring(0.12f, 0.48f, felt), ring(0.5f, 0.3f, felt, -0.06f),
                                ring(0.85f, 0.13f, light, -0.2f), ring(1.1f, 0, light, -0.46f)},
                     8, 0.1f, false, false);
    else
        s.Shape.Loft(std::array{ring(0.12f, 0.48f, felt), ring(isTall ? 0.66f : 0.32f, isTall ? 0.52f : 0.44f, light),
                                ring(isTall ? 0.7f : 0.4f, isTall ? 0.44f : 0.3f, felt)},
                     8, 0.2f, false);
    s.Shape.Stand({});
}

void Braid(Sculptor& s)
{
    const HeadSpace h{s};
    const Paint main = s.Main, dark = Shade(s.Main, 0.7f);
    const Vec3 at = h.Point(0, 0.72f, -0.5f);
    const float length = 0.62f * s.Body.Neck * 0.6f;
    s.Shape.On(Head);
    s.Shape.Ball(at + h.Size(0, 0.02f, 0.02f), h.Size(0.17f, 0.17f, 0.15f), 6, 4, Shade(main, 1.1f), dark);
    const auto [first, second] = Trail(s, Head, at, length);
    const Paint band{255, 226, 150, 0};
    const float w = h.H * 0.14f;
    s.Shape.Loft(std::array{Ring{at.Y - length, 0, 0, dark, at.Z - 0.02f, 0, second},
                            Ring{at.Y - length * 0.86f, w * 0.8f, w * 0.7f, dark, at.Z, 0, second},
                            Ring{at.Y - length * 0.74f, w * 0.45f, w * 0.45f, band, at.Z, 0, second},
                            Ring{at.Y - length * 0.5f, w * 1.15f, w, main, at.Z, 0, first, second},
                            Ring{at.Y - length * 0.2f, w * 1.25f, w * 1.1f, main, at.Z, 0, first},
                            Ring{at.Y, w * 0.6f, w * 0.6f, Shade(main, 1.1f), at.Z, 0, first}},
                 6, 0.2f);
}

void Scarf(Sculptor& s)
{
    const Biped& b = s.Body;
    const float w = b.Wide, h = b.Head;
    const Paint light = Shade(s.Main, 1.12f), dark = Shade(s.Main, 0.72f);
    s.Shape.On(Chest);
    s.Shape.Loft(std::array{Ring{b.Neck - 0.16f * h, 0.4f * h, 0.36f * h, dark, 0.02f},
                            Ring{b.Neck - 0.02f * h, 0.5f * h, 0.47f * h, s.Main, 0.03f},
                            Ring{b.Neck + 0.13f * h, 0.44f * h, 0.43f * h, light, 0.035f},
                            Ring{b.Neck + 0.16f * h, 0.3f * h, 0.3f * h, dark, 0.02f}},
                 8, 0.15f);
    Ribbon(s, Chest, {0.07f * w, b.Neck - 0.05f * h, -0.17f * w}, 0.46f * w, 0.13f * w, s.Main, dark, false);
}

void Coat(Sculptor& s)
{
    const Biped& b = s.Body;
    const bool isBig = s.Line.plan != Plan::human;
    const float w = b.Wide * (isBig ? 1.3f : 1);
    const Paint cloth = s.Line.IsPerson() ? s.Main : s.Light, dark = Shade(cloth, 0.66f), light = Shade(cloth, 1.1f);
    const float hem = b.Knee + 0.02f * w;
    // Open in front: a back and two sides that go with the legs.
    const float z = 0.135f * w, x = 0.175f * w;
    const int sides = s.IsFine ? 2 : 1;
    for (const float side : {-1.f, 1.f}) {
        const int thigh = side < 0 ? ThighL : ThighR;
        s.Shape.Loft(
            std::array{
                Ring{hem, 0.035f * w, 0.13f * w, dark, -0.05f * w, side * (x + 0.09f * w), Hips, thigh},
                Ring{b.Hip - 0.04f * w, 0.03f * w, 0.13f * w, cloth, -0.01f * w, side * (x + 0.03f * w), Hips, thigh},
                Ring{b.Waist + 0.05f * w, 0.02f * w, 0.11f * w, light, 0, side * (x - 0.02f * w), Hips, Spine}},
            4, 1);
    }
    if (sides == 2) {
        const auto [first, second] = Trail(s, Hips, {0, b.Waist, -z}, b.Waist - hem);
        s.Shape.Loft(
            std::array{Ring{hem - 0.03f * w, 0.2f * w, 0.022f * w, dark, -z - 0.09f * w, 0, second},
                       Ring{(hem + b.Waist) / 2, 0.185f * w, 0.022f * w, cloth, -z - 0.035f * w, 0, first, second},
                       Ring{b.Waist + 0.05f * w, 0.15f * w, 0.02f * w, light, -z + 0.01f * w, 0, first}},
            4, 1);
    } else {
        s.Shape.Loft(std::array{Ring{hem, 0.19f * w, 0.02f * w, dark, -z - 0.06f * w, 0, Hips},
                                Ring{b.Waist + 0.05f * w, 0.15f * w, 0.02f * w, cloth, -z, 0, Hips}},
                     4, 1);
    }
    // The upper half: open over the chest, with a collar.
    const float up = isBig ? 1.62f : 1;
    s.Shape.Loft(
        std::array{Ring{b.Waist + 0.03f * w, 0.168f * w, 0.115f * w, cloth, -0.016f * w, 0, Spine},
                   Ring{b.Chest + 0.05f * w, 0.213f * w * up, 0.14f * w * up, cloth, -0.016f * w, 0, Chest},
                   Ring{b.Shoulder + 0.012f * w, 0.212f * w * up, 0.126f * w * up, light, -0.02f * w, 0, Chest},
                   Ring{b.Neck + 0.02f * w, 0.1f * w * up, 0.09f * w * up, light, -0.02f * w, 0, Chest}},
        s.IsFine ? 8 : 6, 0.45f);
    if (!s.IsFine) return;
    s.Shape.On(Chest);
    for (const float side : {-1.f, 1.f}) {
        s.Shape.Stand({side * 0.09f * w * up, b.Neck + 0.03f * w, 0.03f * w},
                      engine::AngleAxis(side * -26, engine::Forward));
        s.Shape.Box({}, Vec3{0.035f, 0.13f, 0.2f} * w * up, light, cloth, 0.9f);
    }
    s.Shape.Stand({});
    const float front = 0.128f * w * up;
    s.Shape.Box({0, (b.Chest + b.Shoulder) / 2 - 0.02f * w, front},
                {0.1f * w * up, b.Shoulder - b.Chest + 0.06f * w, 0.03f * w}, Shade(s.Dark, 1.1f),
                Shade(s.Dark, 0.8f), 1.3f);
}

void Skirt(Sculptor& s)
{
    const Biped& b = s.Body;
    const float w = b.Wide, hem = b.Hip - 0.16f * w;
    const Paint cloth = s.Main, dark = Shade(cloth, 0.7f);
    for (const float side : {-1.f, 1.f}) {
        const int thigh = side < 0 ? ThighL : ThighR;
        s.Shape.Loft(std::array{Ring{hem, 0.12f * w, 0.2f * w, dark, 0, side * 0.11f * w, Hips, thigh},
                                Ring{b.Hip + 0.07f * w, 0.09f * w, 0.135f * w, Shade(cloth, 1.08f), 0,
                                     side * 0.08f * w, Hips}},
                     6, 0.6f);
    }
}

void Pack(Sculptor& s)
{
    const Biped& b = s.Body;
    const float w = b.Wide;
    const Paint bag = s.Line.IsPerson() ? Mix(s.Main, s.Dark, 0.25f) : s.Light, strap = Shade(s.Dark, 0.6f);
    s.Shape.On(Chest);
    s.Shape.Stand({0, b.Chest + 0.09f * w, -0.23f * w});
    s.Shape.Box({}, Vec3{0.31f, 0.34f, 0.18f} * w, Shade(bag, 1.1f), Shade(bag, 0.75f), 0.88f);
    if (s.IsFine) {
        s.Shape.Box({0, -0.05f * w, -0.1f * w}, Vec3{0.2f, 0.15f, 0.08f} * w, bag, Shade(bag, 0.7f), 0.9f);
        s.Shape.Tube({-0.2f * w, 0.2f * w, 0}, {0.2f * w, 0.2f * w, 0}, 0.07f * w, 0.07f * w, 8, {196, 206, 180, 0},
                     {160, 172, 148, 0});
        for (const float x : {-0.1f, 0.1f})
            s.Shape.Box({x * w, 0.2f * w, 0}, Vec3{0.03f, 0.155f, 0.155f} * w, strap, strap);
        s.Shape.Stand({});
        for (const float side : {-1.f, 1.f})
            s.Shape.Box({side * 0.11f * w, b.Chest + 0.1f * w, 0.125f * w}, Vec3{0.035f, 0.26f, 0.03f} * w, strap,
                        strap);
    }
    s.Shape.Stand({});
}

void Quiver(Sculptor& s)
{
    const Biped& b = s.Body;
    const float w = b.Wide;
    const Paint leather{122, 78, 52, 0}, feather = Shade(s.Main, 1.2f);
    s.Shape.On(Chest);
    s.Shape.Stand({-0.04f * w, b.Chest - 0.06f * w, -0.19f * w}, engine::Euler(-8, 0, -24));
    s.Shape.Loft(std::array{Ring{0, 0.055f * w, 0.05f * w, Shade(leather, 0.7f)},
                            Ring{0.36f * w, 0.078f * w, 0.066f * w, leather},
                            Ring{0.4f * w, 0.085f * w, 0.072f * w, Shade(s.Main, 0.9f)}},
                 8, 0.2f);
    for (const auto& [x, z] : {std::pair{-0.035f, 0.02f}, {0.035f, 0.015f}, {0.f, -0.03f}}) {
        s.Shape.Tube({x * w, 0.38f * w, z * w}, {x * w * 1.2f, 0.52f * w, z * w}, 0.009f * w, 0.009f * w, 4, leather,
                     leather);
        s.Shape.Box({x * w * 1.2f, 0.52f * w, z * w}, Vec3{0.045f, 0.09f, 0.014f} * w, feather, s.Main, 0.6f);
        s.Shape.Box({x * w * 1.2f, 0.52f * w, z * w}, Vec3{0.014f, 0.09f, 0.045f} * w, feather, s.Main, 0.6f);
    }
    s.Shape.Stand({});
    // The strap runs over the chest.
    s.Shape.Stand({0, b.Chest + 0.09f * w, 0.128f * w}, engine::AngleAxis(38, engine::Forward));
    s.Shape.Box({}, Vec3{0.045f, 0.4f, 0.03f} * w, leather, Shade(leather, 0.8f));
    s.Shape.Stand({});
}

void Tank(Sculptor& s)
{
    const Biped& b = s.Body;
    const float w = b.Wide * (s.Line.plan == Plan::human ? 1 : 1.5f);
    const Paint metal = s.Line.IsPerson() ? s.Main : Shade(s.Light, 1.05f), dark = Shade(metal, 0.6f);
    const Paint glow = s.Line.IsPerson() ? Paint{140, 240, 255, 230} : Paint{168, 104, 232, 255};
    s.Shape.On(Chest);
    const int sides = s.IsFine ? 8 : 5;
    for (const float side : {-1.f, 1.f}) {
        const float x = side * 0.1f * w, z = -0.25f * w, y = b.Chest - 0.04f * w;
        s.Shape.Loft(std::array{Ring{y, 0.05f * w, 0.05f * w, dark, z, x},
                                Ring{y + 0.04f * w, 0.088f * w, 0.088f * w, metal, z, x},
                                Ring{y + 0.16f * w, 0.09f * w, 0.09f * w, metal, z, x},
                                Ring{y + 0.17f * w, 0.092f * w, 0.092f * w, glow, z, x},
                                Ring{y + 0.21f * w, 0.092f * w, 0.092f * w, glow, z, x},
                                Ring{y + 0.22f * w, 0.09f * w, 0.09f * w, metal, z, x},
                                Ring{y + 0.34f * w, 0.088f * w, 0.088f * w, Shade(metal, 1.15f), z, x},
                                Ring{y + 0.4f * w, 0.035f * w, 0.035f * w, dark, z, x}},
                     sides);
    }
}

void Pads(Sculptor& s)
{
    const Biped& b = s.Body;
    const float w = b.Wide * (s.Line.plan == Plan::human ? 1 : 1.6f);
    const Paint plate = s.Line.IsPerson() ? s.Main : s.Light;
    for (const float side : {-1.f, 1.f}) {
        const float x = side * (b.ShoulderX + 0.012f * w);
        s.Shape.On(side < 0 ? ArmL : ArmR);
        s.Shape.Stand({x, b.Shoulder - 0.01f * w, 0}, engine::AngleAxis(side * -14, engine::Forward));
        s.Shape.Loft(std::array{Ring{-0.045f * w, 0.108f * w, 0.118f * w, Shade(plate, 0.68f)},
                                Ring{0.01f * w, 0.108f * w, 0.116f * w, plate},
                                Ring{0.075f * w, 0.066f * w, 0.074f * w, Shade(plate, 1.16f)}},
                     s.IsFine ? 8 : 5, 0.4f);
        s.Shape.Stand({});
    }
}

void Apron(Sculptor& s)
{
    const Biped& b = s.Body;
    const bool isBig = s.Line.plan != Plan::human;
    const float w = b.Wide * (isBig ? 1.45f : 1), belly = s.Has("belly") ? 1.35f : 1;
    const Paint cloth{196, 190, 172, 0}, stain{70, 96, 84, 0};
    const float z = 0.125f * w * belly;
    s.Shape.Loft(
        std::array{Ring{b.Knee + 0.05f * w, 0.13f * w, 0.012f * w, Shade(cloth, 0.7f), z + 0.03f * w, 0, Hips},
                   Ring{b.Hip, 0.15f * w, 0.014f * w, Shade(cloth, 0.85f), z + 0.02f * w, 0, Hips},
                   Ring{b.Waist + 0.05f * w, 0.135f * w, 0.014f * w, cloth, z + 0.035f * w * belly, 0, Spine},
                   Ring{b.Chest + 0.1f * w, 0.1f * w, 0.014f * w, Shade(cloth, 1.08f), 0.15f * w, 0, Chest}},
        4, 1);
    s.Shape.On(Hips);
    s.Shape.Box({0.04f * w, b.Hip - 0.05f * w, z + 0.04f * w}, Vec3{0.13f, 0.12f, 0.014f} * w, stain, stain, 0.6f);
}

void Spikes(Sculptor& s)
{
    const Biped& b = s.Body;
    const float w = b.Wide * (s.Line.plan == Plan::human ? 1 : 1.5f);
    const Paint foot = s.Line.plan == Plan::machine ? Shade(s.Dark, 0.8f) : Shade(s.Skin, 0.8f),
                tip{232, 226, 200, 0};
    s.Shape.On(Chest);
    const float size = s.IsFine ? 1 : 1.15f;
    for (const auto& [x, y, z, l] : {std::array{0.f, 0.11f, -0.13f, 0.26f}, std::array{-0.11f, 0.2f, -0.1f, 0.22f},
                                     std::array{0.12f, 0.19f, -0.1f, 0.2f}, std::array{0.01f, 0.25f, -0.08f, 0.2f},
                                     std::array{-0.05f, 0.f, -0.13f, 0.17f}})
        s.Shape.Spike({x * w, b.Chest + y * w, z * w},
                      {x * w * 1.5f, b.Chest + y * w + l * w * 0.6f, z * w - l * w * size}, 0.045f * w, foot, tip, 4);
}

void Plates(Sculptor& s)
{
    const Biped& b = s.Body;
    const bool isBig = s.Line.plan != Plan::human;
    const float w = b.Wide * (isBig ? 1.62f : 1);
    const Paint plate = s.Line.IsPerson()              ? s.Main
                        : s.Line.plan == Plan::machine ? s.Main
                                                       : s.Light,
                dark = Shade(plate, 0.62f), light = Shade(plate, 1.14f);
    s.Shape.Loft(std::array{Ring{b.Waist + 0.06f * b.Wide, 0.15f * w, 0.105f * w, dark, 0.02f * w, 0, Spine},
                            Ring{b.Chest + 0.04f * b.Wide, 0.2f * w, 0.15f * w, plate, 0.022f * w, 0, Chest},
                            Ring{b.Shoulder - 0.05f * b.Wide, 0.185f * w, 0.145f * w, light, 0.014f * w, 0, Chest},
                            Ring{b.Shoulder + 0.01f * b.Wide, 0.12f * w, 0.1f * w, plate, 0, 0, Chest}},
                 s.IsFine ? 8 : 6, 0.6f);
    if (!s.IsFine) return;
    for (const float side : {-1.f, 1.f}) { // knees
        s.Shape.On(side < 0 ? CalfL : CalfR);
        s.Shape.Box({side * b.HipX, b.Knee, 0.08f * w}, Vec3{0.1f, 0.12f, 0.05f} * w, light, dark, 0.75f);
    }
}

// What grows out of an arm is far too large, and is meant to be.
void Door(Sculptor& s)
{
    const Biped& b = s.Body;
    const float w = b.Wide * 1.25f, x = -b.ShoulderX, y = b.Shoulder - b.Upper - b.Fore * 0.55f;
    const Paint paint = s.Light, dark = Shade(paint, 0.6f), glass{120, 150, 166, 40};
    s.Shape.On(ForeL);
    // Held by the forearm, so it stands before the body when the arm is raised.
    s.Shape.Stand({x - 0.13f * w, y, 0}, engine::AngleAxis(-90, engine::Up));
    s.Shape.Sheet(std::array{Vec3{-0.42f, -0.4f, 0} * w, Vec3{-0.42f, 0.1f, 0} * w, Vec3{-0.3f, 0.46f, 0} * w,
                             Vec3{0.26f, 0.46f, 0} * w, Vec3{0.42f, 0.12f, 0} * w, Vec3{0.42f, -0.4f, 0} * w},
                  Vec3{0, 0, -0.07f * w}, paint, dark);
    s.Shape.Box({-0.02f * w, 0.26f * w, 0.005f * w}, Vec3{0.46f, 0.24f, 0.03f} * w, glass, Shade(glass, 0.8f), 0.85f);
    s.Shape.Box({0.28f * w, 0.04f * w, 0.02f * w}, Vec3{0.12f, 0.035f, 0.04f} * w, {210, 214, 220, 0},
                {150, 156, 166, 0});
    s.Shape.Stand({});
}

void Claws(Sculptor& s)
{
    const Biped& b = s.Body;
    const float w = b.Wide * (s.Line.plan == Plan::human ? 1 : 1.5f),
                y = b.Shoulder - b.Upper - b.Fore - b.Hand * 0.8f;
    for (const float side : {-1.f, 1.f}) {
        s.Shape.On(side < 0 ? HandL : HandR);
        for (const float z : {-0.035f, 0.f, 0.035f})
            s.Shape.Spike({side * b.ShoulderX, y, z * w},
                          {side * (b.ShoulderX - 0.02f * w), y - 0.19f * w, (z * 1.5f + 0.05f) * w}, 0.024f * w,
                          Shade(s.Dark, 0.7f), {236, 230, 206, 0}, s.IsFine ? 4 : 3);
    }
}

void Saw(Sculptor& s)
{
    const Biped& b = s.Body;
    const float w = b.Wide * (s.Line.plan == Plan::human ? 1.25f : 1.5f), x = b.ShoulderX,
                y = b.Shoulder - b.Upper - b.Fore;
    const Paint metal{206, 212, 222, 0}, dark = Shade(s.Dark, 0.8f), glow{240, 80, 60, 255};
    s.Shape.On(HandR);
    s.Shape.Box({x, y - 0.06f * w, 0}, Vec3{0.15f, 0.24f, 0.17f} * w, Shade(dark, 1.2f), dark, 0.85f);
    s.Shape.Box({x + 0.08f * w, y - 0.06f * w, 0}, Vec3{0.02f, 0.12f, 0.07f} * w, glow, glow);
    // The blade stands upright along the arm.
    const Vec3 centre{x, y - 0.34f * w, 0.02f * w};
    std::vector<Vec3> edge;
    const int teeth = s.IsFine ? 12 : 7;
    for (int i = 0; i < teeth * 2; ++i) {
        const float angle = float(i) / float(teeth * 2) * 2 * engine::Pi, out = (i % 2 ? 0.215f : 0.27f) * w;
        edge.push_back(centre + Vec3{0, std::cos(angle + (i % 2 ? 0.f : 0.1f)) * out,
                                     std::sin(angle + (i % 2 ? 0.f : 0.1f)) * out});
    }
    for (const float side : {-1.f, 1.f}) { // pieces of pie: a face has sixteen corners at most
        const Vec3 off{side * 0.014f * w, 0, 0};
        for (size_t i = 0; i < edge.size(); ++i) {
            const Vec3 a = edge[i] + off, c = edge[(i + 1) % edge.size()] + off, m = centre + off * 1.4f;
            const Paint paints[] = {Shade(metal, 0.85f), i % 2 ? Shade(metal, 1.1f) : metal, metal};
            if (side > 0)
                s.Shape.Face(std::array{m, c, a}, paints);
            else
                s.Shape.Face(std::array{m, a, c}, paints);
        }
    }
    s.Shape.Tube(centre - Vec3{0.03f * w, 0, 0}, centre + Vec3{0.03f * w, 0, 0}, 0.06f * w, 0.06f * w, 6, glow, glow);
}

void Hook(Sculptor& s)
{
    const Biped& b = s.Body;
    const float w = b.Wide * 1.35f, x = b.ShoulderX, y = b.Shoulder - b.Upper - b.Fore - b.Hand;
    const Paint iron{178, 186, 200, 0}, dark = Shade(iron, 0.6f);
    s.Shape.On(HandR);
    Vec3 last{x, y, 0};
    for (int i = 1; i <= 6; ++i) {
        const float angle = float(i) / 6 * 4.1f;
        const Vec3 next{x, y - 0.16f * w - std::sin(angle) * 0.14f * w - (i == 1 ? 0 : 0.02f * w),
                        (1 - std::cos(angle)) * 0.13f * w};
        s.Shape.Tube(last, next, 0.032f * w, i == 6 ? 0.f : 0.03f * w, 5, dark, iron);
        last = next;
    }
}

void Sword(Sculptor& s)
{
    const Biped& b = s.Body;
    const float w = b.Wide * 1.2f, x = b.ShoulderX, y = b.Shoulder - b.Upper - b.Fore - b.Hand * 0.6f;
    const Paint steel{214, 220, 230, 0}, edge{255, 120, 90, 230}, wrap = Shade(s.Dark, 0.7f);
    s.Shape.On(HandR);
    s.Shape.Stand({x, y, 0.02f * w}, engine::AngleAxis(112, engine::Right)); // its y runs along the blade
    s.Shape.Tube(Vec3{0, -0.16f, 0} * w, Vec3{0, 0.12f, 0} * w, 0.026f * w, 0.026f * w, 6, wrap, s.Light);
    s.Shape.Tube(Vec3{0, 0.12f, 0} * w, Vec3{0, 0.145f, 0} * w, 0.075f * w, 0.075f * w, 8, {226, 190, 110, 0},
                 {226, 190, 110, 0});
    s.Shape.Sheet(std::array{Vec3{0.012f, 0.14f, -0.04f} * w, Vec3{0.012f, 0.14f, 0.04f} * w,
                             Vec3{0.012f, 0.95f, 0.06f} * w, Vec3{0.012f, 1.12f, 0.14f} * w,
                             Vec3{0.012f, 0.95f, -0.02f} * w},
                  Vec3{-0.024f * w, 0, 0}, steel, Shade(steel, 0.85f));
    s.Shape.Box(Vec3{0, 0.55f, -0.03f} * w, Vec3{0.03f, 0.8f, 0.02f} * w, edge, edge);
    s.Shape.Stand({});
}

void Ram(Sculptor& s)
{
    const Biped& b = s.Body;
    const float w = b.Wide * 1.5f, x = b.ShoulderX + 0.03f * w, elbow = b.Shoulder - b.Upper,
                end = elbow - b.Fore - b.Hand;
    const Paint iron = Shade(s.Main, 1), dark = Shade(s.Dark, 0.75f), glow{176, 110, 240, 255};
    s.Shape.Loft(std::array{Ring{elbow - 0.02f * w, 0.1f * w, 0.1f * w, dark, 0, x, ForeR},
                            Ring{elbow + 0.02f * w, 0.1f * w, 0.1f * w, iron, 0, x, ForeR}},
                 8);
    s.Shape.On(ForeR);
    s.Shape.Loft(std::array{Ring{end - 0.08f * w, 0.19f * w, 0.19f * w, dark, 0, x},
                            Ring{end - 0.02f * w, 0.235f * w, 0.235f * w, iron, 0, x},
                            Ring{end + 0.16f * w, 0.235f * w, 0.235f * w, Shade(iron, 1.12f), 0, x},
                            Ring{end + 0.17f * w, 0.2f * w, 0.2f * w, glow, 0, x},
                            Ring{end + 0.21f * w, 0.2f * w, 0.2f * w, glow, 0, x},
                            Ring{end + 0.22f * w, 0.21f * w, 0.21f * w, iron, 0, x},
                            Ring{elbow - 0.03f * w, 0.13f * w, 0.13f * w, dark, 0, x}},
                 8, 0.25f);
    for (const float z : {-1.f, 1.f})
        s.Shape.Tube({x, elbow + 0.06f * w, z * 0.14f * w}, {x, end + 0.2f * w, z * 0.16f * w}, 0.028f * w,
                     0.028f * w, 5, {214, 220, 230, 0}, {150, 158, 172, 0});
}

void Torn(Sculptor& s)
{
    const Biped& b = s.Body;
    const float w = b.Wide * (s.Line.plan == Plan::human ? 1 : 1.5f);
    const Paint rag = Shade(s.Top, 0.72f), rib{214, 206, 176, 0}, flesh{120, 58, 66, 0};
    s.Shape.On(Hips);
    const int tips = s.IsFine ? 6 : 4;
    for (int i = 0; i < tips; ++i) { // a ragged hem
        const float angle = (float(i) + 0.3f) / float(tips) * 2 * engine::Pi, x = std::sin(angle) * 0.155f * w,
                    z = std::cos(angle) * 0.12f * w;
        const Vec3 side = Normalize(Vec3{z, 0, -x}) * 0.07f * w, out = Vec3{x, 0, z} * 0.12f;
        const float y = b.Waist, drop = (i % 2 ? 0.17f : 0.11f) * w;
        s.Shape.Face(std::array{Vec3{x, y, z} - side, Vec3{x, y, z} + side, Vec3{x, y - drop, z} + out + side * 0.2f},
                     rag);
        if (s.IsFine)
            s.Shape.Face(
                std::array{Vec3{x, y, z} + side, Vec3{x, y, z} - side, Vec3{x, y - drop, z} + out + side * 0.2f},
                rag);
    }
    // Something that nobody should see from outside.
    s.Shape.On(Chest);
    const float z = s.Line.plan == Plan::human ? 0.118f * w : 0.14f * w;
    s.Shape.Box({0.075f * w, b.Chest + 0.05f * w, z}, Vec3{0.12f, 0.13f, 0.03f} * w, flesh, Shade(flesh, 0.7f));
    for (const float y : {0.02f, 0.075f})
        s.Shape.Box({0.075f * w, b.Chest + y * w, z + 0.012f * w}, Vec3{0.12f, 0.022f, 0.025f} * w, rib, rib);
}

void Belly(Sculptor& s)
{
    const Biped& b = s.Body;
    const float w = b.Wide * (s.Line.plan == Plan::human ? 1.1f : 1.5f);
    s.Shape.On(Spine);
    const Paint skin = s.Skin, dark = Shade(s.Skin, 0.7f);
    s.Shape.Ball({0, b.Waist + 0.02f * w, 0.085f * w}, Vec3{0.185f, 0.17f, 0.15f} * w, s.IsFine ? 10 : 6,
                 s.IsFine ? 6 : 4, Shade(skin, 1.05f), dark, 0.2f);
}

void Lamps(Sculptor& s)
{
    const Biped& b = s.Body;
    const bool isBig = s.Line.plan != Plan::human;
    const float w = b.Wide * (isBig ? 1.6f : 1);
    const Paint glow = s.Line.IsPerson() ? Paint{255, 232, 150, 255} : Paint{240, 80, 60, 255},
                frame = Shade(s.Dark, 0.6f);
    s.Shape.On(Chest);
    for (const float side : {-1.f, 1.f}) {
        const Vec3 at{side * 0.1f * w, b.Shoulder - 0.06f * w, 0.125f * w};
        s.Shape.Tube(at, at + Vec3{0, 0, 0.05f * w}, 0.05f * w, 0.055f * w, 6, frame, frame);
        s.Shape.Tube(at + Vec3{0, 0, 0.045f * w}, at + Vec3{0, 0, 0.06f * w}, 0.04f * w, 0.04f * w, 6, glow, glow);
    }
}

struct Piece {
    std::string_view Name;
    void (*Make)(Sculptor&);
};
constexpr Piece Pieces[] = {{"hood", Hood},   {"cap", Cap},       {"hat", Hat},         {"helmet", Helmet},
                            {"visor", Visor}, {"mask", Mask},     {"goggles", Goggles}, {"hair", Hair},
                            {"braid", Braid}, {"scarf", Scarf},   {"coat", Coat},       {"skirt", Skirt},
                            {"pack", Pack},   {"quiver", Quiver}, {"tank", Tank},       {"pads", Pads},
                            {"apron", Apron}, {"spikes", Spikes}, {"plates", Plates},   {"door", Door},
                            {"claws", Claws}, {"saw", Saw},       {"hook", Hook},       {"ram", Ram},
                            {"sword", Sword}, {"torn", Torn},     {"belly", Belly},     {"lamps", Lamps}};

}

std::span<const std::string_view> GearNames()
{
    static const auto names = [] {
        std::array<std::string_view, std::size(Pieces)> list;
        std::transform(std::begin(Pieces), std::end(Pieces), list.begin(),
                       [](const Piece& piece) { return piece.Name; });
        return list;
    }();
    return names;
}

void AddGear(Sculptor& s)
{
    for (const std::string& name : s.Line.gear) {
        for (const Piece& piece : Pieces) {
            if (piece.Name == name) piece.Make(s);
        }
        s.Shape.Stand({});
    }
}

}
