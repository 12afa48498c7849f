#include "pack/figures_gear.h"

#include <algorithm>

namespace pack::figures {

namespace {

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
    for (const float side : {-1.f, 1.f}) {
        const int thigh = side < 0 ? ThighL : ThighR;
        if (!s.IsFine) {
            s.Shape.Loft(
                std::array{Ring{hem, 0.035f * w, 0.13f * w, dark, -0.05f * w, side * (x + 0.09f * w), Hips, thigh},
                           Ring{b.Waist + 0.05f * w, 0.02f * w, 0.11f * w, light, 0, side * (x - 0.02f * w), Hips}},
                4, 1, false, false);
            continue;
        }
        s.Shape.Loft(
            std::array{
                Ring{hem, 0.035f * w, 0.13f * w, dark, -0.05f * w, side * (x + 0.09f * w), Hips, thigh},
                Ring{b.Hip - 0.04f * w, 0.03f * w, 0.13f * w, cloth, -0.01f * w, side * (x + 0.03f * w), Hips, thigh},
                Ring{b.Waist + 0.05f * w, 0.02f * w, 0.11f * w, light, 0, side * (x - 0.02f * w), Hips, Spine}},
            4, 1, true, false);
    }
    if (s.IsFine) {
        const auto [first, second] = Trail(s, Hips, {0, b.Waist, -z}, b.Waist - hem);
        s.Shape.Loft(
            std::array{Ring{hem - 0.03f * w, 0.2f * w, 0.022f * w, dark, -z - 0.09f * w, 0, second},
                       Ring{(hem + b.Waist) / 2, 0.185f * w, 0.022f * w, cloth, -z - 0.035f * w, 0, first, second},
                       Ring{b.Waist + 0.05f * w, 0.15f * w, 0.02f * w, light, -z + 0.01f * w, 0, first}},
            4, 1, true, false);
    } else {
        s.Shape.Loft(std::array{Ring{hem, 0.19f * w, 0.02f * w, dark, -z - 0.06f * w, 0, Hips},
                                Ring{b.Waist + 0.05f * w, 0.15f * w, 0.02f * w, cloth, -z, 0, Hips}},
                     4, 1, false, false);
    }
    // The upper half: open over the chest, with a collar.
    const float up = isBig ? 1.62f : 1;
    s.Shape.Loft(
        std::array{Ring{b.Waist + 0.03f * w, 0.168f * w, 0.115f * w, cloth, -0.016f * w, 0, Spine},
                   Ring{b.Chest + 0.05f * w, 0.213f * w * up, 0.14f * w * up, cloth, -0.016f * w, 0, Chest},
                   Ring{b.Shoulder + 0.012f * w, 0.212f * w * up, 0.126f * w * up, light, -0.02f * w, 0, Chest},
                   Ring{b.Neck + 0.02f * w, 0.1f * w * up, 0.09f * w * up, light, -0.02f * w, 0, Chest}},
        s.IsFine ? 8 : 6, 0.45f, false, false);
    if (s.IsFine && s.Line.IsPerson()) // a belt, or its back would be one colour
        s.Shape.Loft(
            std::array{Ring{b.Waist + 0.045f * w, 0.196f * w, 0.145f * w, Shade(s.Dark, 0.8f), -0.02f * w, 0, Spine},
                       Ring{b.Waist + 0.115f * w, 0.206f * w, 0.15f * w, s.Dark, -0.02f * w, 0, Spine}},
            6, 0.7f, false, false);
    if (!s.IsFine) return;
    s.Shape.On(Chest);
    for (const float side : {-1.f, 1.f}) {
        if (s.Has("braid")) break; // under the hair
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
    const Paint leather{122, 78, 52, 0}, feather{226, 232, 240, 0}, quill{150, 160, 176, 0};
    s.Shape.On(Chest);
    // Slung low across the back: over the shoulder, not beside the head, where feathers would be ears.
    s.Shape.Stand({0.02f * w, b.Chest - 0.1f * w, -0.16f * w}, engine::Euler(-14, 0, -42));
    s.Shape.Loft(std::array{Ring{0, 0.055f * w, 0.05f * w, Shade(leather, 0.7f)},
                            Ring{0.36f * w, 0.078f * w, 0.066f * w, leather},
                            Ring{0.4f * w, 0.085f * w, 0.072f * w, Shade(s.Main, 0.9f)}},
                 8, 0.2f);
    for (const auto& [x, z] : {std::pair{-0.035f, 0.02f}, {0.035f, 0.015f}, {0.f, -0.03f}}) {
        s.Shape.Tube({x * w, 0.38f * w, z * w}, {x * w * 1.2f, 0.52f * w, z * w}, 0.009f * w, 0.009f * w, 4, leather,
                     leather);
        s.Shape.Box({x * w * 1.2f, 0.52f * w, z * w}, Vec3{0.045f, 0.09f, 0.014f} * w, feather, quill, 0.6f);
        s.Shape.Box({x * w * 1.2f, 0.52f * w, z * w}, Vec3{0.014f, 0.09f, 0.045f} * w, feather, quill, 0.6f);
    }
    s.Shape.Stand({});
    // The strap runs over the chest.
    s.Shape.Stand({0, b.Chest + 0.09f * w, 0.128f * w}, engine::AngleAxis(38, engine::Forward));
    s.Shape.Box({}, Vec3{0.04f, 0.29f, 0.02f} * w, leather, Shade(leather, 0.8f));
    s.Shape.Stand({});
}

void Tank(Sculptor& s)
{
    const Biped& b = s.Body;
    const float w = b.Wide * (s.Line.plan == Plan::human ? 1 : 1.5f);
    const Paint metal = s.Line.IsPerson() ? s.Main : Shade(s.Light, 1.05f), dark = Shade(metal, 0.6f);
    const Paint glow = s.Line.IsPerson() ? Paint{140, 240, 255, 230} : Paint{168, 104, 232, 255};
    s.Shape.On(Chest);
    for (const float side : {-1.f, 1.f}) {
        const float x = side * 0.1f * w, z = -0.215f * w, y = b.Chest - 0.04f * w;
        if (!s.IsFine) {
            s.Shape.Loft(std::array{Ring{y, 0.06f * w, 0.06f * w, dark, z, x},
                                    Ring{y + 0.06f * w, 0.09f * w, 0.09f * w, metal, z, x},
                                    Ring{y + 0.32f * w, 0.088f * w, 0.088f * w, Shade(metal, 1.15f), z, x},
                                    Ring{y + 0.4f * w, 0.035f * w, 0.035f * w, dark, z, x}},
                         5);
            continue;
        }
        s.Shape.Loft(std::array{Ring{y, 0.05f * w, 0.05f * w, dark, z, x},
                                Ring{y + 0.04f * w, 0.088f * w, 0.088f * w, metal, z, x},
                                Ring{y + 0.16f * w, 0.09f * w, 0.09f * w, metal, z, x},
                                Ring{y + 0.17f * w, 0.092f * w, 0.092f * w, glow, z, x},
                                Ring{y + 0.21f * w, 0.092f * w, 0.092f * w, glow, z, x},
                                Ring{y + 0.22f * w, 0.09f * w, 0.09f * w, metal, z, x},
                                Ring{y + 0.34f * w, 0.088f * w, 0.088f * w, Shade(metal, 1.15f), z, x},
                                Ring{y + 0.4f * w, 0.035f * w, 0.035f * w, dark, z, x}},
                     6);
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
    const bool isArmed = s.Has("saw") || s.Has("hook") || s.Has("sword") || s.Has("ram");
    for (const float side : {-1.f, 1.f}) {
        if (side > 0 && isArmed) continue;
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
    const Paint metal{150, 160, 178, 0}, dark = Shade(s.Dark, 0.8f), glow{240, 80, 60, 255};
    s.Shape.On(HandR);
    s.Shape.Box({x, y - 0.06f * w, 0}, Vec3{0.15f, 0.24f, 0.17f} * w, Shade(dark, 1.2f), dark, 0.85f);
    s.Shape.Box({x + 0.08f * w, y - 0.06f * w, 0}, Vec3{0.02f, 0.12f, 0.07f} * w, glow, glow);
    s.Shape.Box({x, y - 0.24f * w, 0.01f * w}, Vec3{0.05f, 0.22f, 0.08f} * w, Shade(dark, 1.3f), dark);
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
    for (int i = 1; i <= 5; ++i) {
        const float angle = float(i) / 5 * 4.1f;
        const Vec3 next{x, y - 0.16f * w - std::sin(angle) * 0.14f * w - (i == 1 ? 0 : 0.02f * w),
                        (1 - std::cos(angle)) * 0.13f * w};
        s.Shape.Tube(last, next, 0.032f * w, i == 5 ? 0.f : 0.03f * w, 5, dark, iron);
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

// To the floor, and some of it behind.
void Gown(Sculptor& s)
{
    const Biped& b = s.Body;
    const float w = b.Wide;
    const Paint cloth = s.Light, dark = Shade(cloth, 0.6f);
    const float hem = 0.02f * w;
    s.Shape.Loft(std::array{Ring{hem, 0.42f * w, 0.5f * w, dark, -0.1f * w, 0, Hips},
                            Ring{b.Knee * 0.7f, 0.31f * w, 0.36f * w, Shade(cloth, 0.8f), -0.04f * w, 0, Hips},
                            Ring{b.Hip, 0.2f * w, 0.2f * w, cloth, 0, 0, Hips},
                            Ring{b.Waist + 0.06f * w, 0.158f * w, 0.12f * w, Shade(cloth, 1.1f), 0, 0, Spine}},
                 s.IsFine ? 10 : 6, 0.1f, false);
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
                            {"sword", Sword}, {"torn", Torn},     {"belly", Belly},     {"lamps", Lamps},
                            {"gown", Gown},   {"ears", Ears},     {"horns", Horns},     {"beak", Beak}};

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
    for (const std::string& written : s.Line.gear) {
        const auto [name, size] = ReadGear(written);
        const size_t before = s.Shape.Corners();
        for (const Piece& piece : Pieces) {
            if (piece.Name == name) piece.Make(s);
        }
        s.Shape.Stand({});
        if (size == 1) continue;
        std::vector<Vec3> places;
        for (size_t i = 0; i < s.Model.Bones.size(); ++i) places.push_back(s.At(int(i)));
        places[Head].Y += 0.72f * s.Body.Head; // hats grow from the brow up
        s.Shape.Grow(before, size, places);
    }
}

}
