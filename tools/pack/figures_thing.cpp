/*
 * Models handheld weapons from simple solids, in metres, with z pointing ahead and the origin at
 * the grip. BuildThing adds the grip bone, then looks up each gear name in Kinds and runs its
 * function on one shared Armoury. Those functions draw into the Sculptor's shape, mostly through
 * Bar and Barrel, and add a bone named "Fire" as a child of the grip. Size is applied once at the
 * end, to shape and bones together, so the numbers in the functions are those before `bulk`.
 */
#include "pack/figures_body.h"

namespace pack::figures {

namespace {

// Weapons lie in the hand: the grip at the middle, the muzzle ahead, a little larger than life.
struct Armoury {
    Sculptor& S;
    // These initialisers read S and run in order of declaration, so S must stay the first member.
    Paint Metal{146, 156, 176, 0}, Iron = Shade(S.Dark, 0.95f), Wood{134, 88, 58, 0}, Glow = Bright(S.Light);

    static Paint Bright(Paint paint)
    {
        // The fourth entry is glow, so the colour itself stays as it was.
        paint[3] = 235;
        return paint;
    }
    void Bar(Vec3 centre, Vec3 size, Paint paint, float taper = 1) // along z; the taper is ahead
    {
        // Box tapers along its own height. Turning it by 90 degrees about the x axis lays that
        // height along z, which is why Z and Y of the size change places in the next call.
        S.Shape.Stand(centre, engine::AngleAxis(90, engine::Right));
        S.Shape.Box({}, {size.X, size.Z, size.Y}, Shade(paint, 1.08f), Shade(paint, 0.88f), taper);
        // Puts the frame back to the grip. Without this, the next Tube or Box would be placed in
        // the turned frame of this bar.
        S.Shape.Stand({});
    }
    void Barrel(Vec3 from, float length, float width, Paint paint, float end = 0)
    {
        // An `end` of 0 means the same width at both ends; a larger one makes a cone or funnel.
        S.Shape.Tube(from, from + Vec3{0, 0, length}, width, end > 0 ? end : width, 8, Shade(paint, 0.9f),
                     Shade(paint, 1.08f));
    }
    // Bone 0 is the parent, so "Grip" must have been added before.
    void Muzzle(Vec3 at, const char* name = "Fire") { S.AddBone(name, 0, at); }
};

void Crossbow(Armoury& a)
{
    Shaper& s = a.S.Shape;
    a.Bar({0, 0.03f, 0.16f}, {0.07f, 0.075f, 0.72f}, a.Wood);
    a.Bar({0, -0.01f, -0.22f}, {0.065f, 0.13f, 0.2f}, a.Wood, 0.8f);
    a.Bar({0, 0.075f, 0.2f}, {0.03f, 0.02f, 0.6f}, a.Metal);
    s.Box({0, -0.07f, -0.02f}, {0.045f, 0.13f, 0.06f}, a.Iron, a.Iron);
    for (const float side : {-1.f, 1.f}) {
        const Vec3 root{0, 0.05f, 0.46f}, middle{side * 0.25f, 0.05f, 0.43f}, tip{side * 0.43f, 0.05f, 0.27f};
        s.Tube(root, middle, 0.036f, 0.03f, 5, a.S.Main, a.S.Main);
        s.Tube(middle, tip, 0.03f, 0.015f, 5, a.S.Main, Shade(a.S.Main, 1.2f));
        // One half of the string. Both halves end at z = 0.1, close to the tail of the bolt at
        // 0.08, so the bow looks drawn.
        s.Tube(tip, {0, 0.07f, 0.1f}, 0.007f, 0.007f, 3, {240, 236, 220, 0}, {240, 236, 220, 0});
    }
    s.Tube({0, 0.1f, 0.08f}, {0, 0.1f, 0.56f}, 0.012f, 0.012f, 4, a.Wood, a.Wood);
    s.Spike({0, 0.1f, 0.54f}, {0, 0.1f, 0.66f}, 0.03f, a.Glow, a.Glow);
    a.Muzzle({0, 0.08f, 0.62f});
}

void Rifle(Armoury& a)
{
    Shaper& s = a.S.Shape;
    a.Bar({0, 0.03f, 0.05f}, {0.075f, 0.12f, 0.44f}, a.S.Main);
    a.Bar({0, 0, -0.28f}, {0.06f, 0.14f, 0.24f}, a.Iron, 0.7f);
    a.Bar({0, 0.02f, 0.36f}, {0.065f, 0.075f, 0.26f}, a.Iron);
    a.Barrel({0, 0.045f, 0.4f}, 0.46f, 0.022f, a.Metal);
    a.Barrel({0, 0.045f, 0.8f}, 0.1f, 0.036f, a.Iron);
    a.Barrel({0, 0.135f, -0.02f}, 0.25f, 0.034f, a.Iron, 0.042f);
    // The tube above ends at -0.02 + 0.25 = 0.23 and this disc at 0.237, so 7 mm of glow show at
    // its front.
    a.Barrel({0, 0.135f, 0.225f}, 0.012f, 0.034f, a.Glow);
    s.Box({0, 0.1f, 0.08f}, {0.03f, 0.04f, 0.08f}, a.Iron, a.Iron);
    s.Box({0, -0.09f, -0.06f}, {0.045f, 0.13f, 0.06f}, a.Iron, a.Iron);
    s.Box({0, -0.1f, 0.14f}, {0.045f, 0.15f, 0.075f}, Shade(a.S.Main, 0.8f), Shade(a.S.Main, 0.6f));
    a.Muzzle({0, 0.045f, 0.92f});
}

void Pistol(Armoury& a)
{
    Shaper& s = a.S.Shape;
    a.Bar({0, 0.07f, 0.1f}, {0.065f, 0.085f, 0.34f}, a.S.Main);
    a.Bar({0, 0.115f, 0.1f}, {0.03f, 0.02f, 0.3f}, a.Metal);
    a.Barrel({0, 0.07f, 0.26f}, 0.08f, 0.026f, a.Iron);
    s.Box({0, -0.02f, -0.02f}, {0.05f, 0.14f, 0.07f}, a.Iron, Shade(a.Iron, 0.7f));
    a.Muzzle({0, 0.07f, 0.35f});
}

void Minigun(Armoury& a)
{
    Shaper& s = a.S.Shape;
    a.Barrel({0, 0, -0.22f}, 0.34f, 0.12f, a.S.Main, 0.13f);
    a.Barrel({0, 0, 0.12f}, 0.06f, 0.14f, a.Iron);
    for (int i = 0; i < 6; ++i) {
        // The cast comes before the division, as i / 6 in whole numbers would be 0 for each
        // barrel. Barrel 1 is at 60 degrees: x = 0.0375, y = 0.065.
        const float angle = float(i) / 6 * 2 * engine::Pi;
        a.Barrel({std::cos(angle) * 0.075f, std::sin(angle) * 0.075f, 0.16f}, 0.62f, 0.027f, a.Metal);
    }
    a.Barrel({0, 0, 0.6f}, 0.05f, 0.125f, a.Iron);
    s.Box({0, 0.16f, -0.04f}, {0.05f, 0.1f, 0.2f}, a.Iron, a.Iron);
    s.Box({0.17f, -0.04f, -0.06f}, {0.16f, 0.2f, 0.22f}, Shade(a.S.Main, 0.85f), Shade(a.S.Main, 0.6f), 0.9f);
    a.Muzzle({0, 0, 0.82f});
}

void Launcher(Armoury& a)
{
    Shaper& s = a.S.Shape;
    a.Barrel({0, 0.1f, -0.4f}, 0.1f, 0.15f, a.Iron, 0.1f);
    a.Barrel({0, 0.1f, -0.32f}, 0.85f, 0.095f, a.S.Main);
    a.Barrel({0, 0.1f, 0.46f}, 0.12f, 0.13f, a.Iron);
    // Starts inside the tube, which ends at z = 0.53, and is narrower than it (0.085 against
    // 0.095), so only the front part sticks out.
    s.Spike({0, 0.1f, 0.55f}, {0, 0.1f, 0.74f}, 0.085f, a.Glow, {255, 236, 190, 200}, 8);
    s.Box({0, -0.04f, 0}, {0.05f, 0.14f, 0.07f}, a.Iron, a.Iron);
    s.Box({0.1f, 0.2f, 0.12f}, {0.05f, 0.1f, 0.14f}, a.Iron, a.Iron, 0.8f);
    a.Muzzle({0, 0.1f, 0.74f});
}

void Sprayer(Armoury& a)
{
    Shaper& s = a.S.Shape;
    a.Bar({0, 0.03f, 0.06f}, {0.09f, 0.12f, 0.5f}, a.Iron);
    a.Barrel({0, 0.03f, 0.3f}, 0.26f, 0.045f, a.Metal);
    a.Barrel({0, 0.03f, 0.5f}, 0.17f, 0.05f, a.S.Main, 0.115f);
    for (const float side : {-1.f, 1.f}) {
        a.Barrel({side * 0.085f, 0.05f, -0.12f}, 0.3f, 0.055f, a.S.Main);
        // Slightly wider than the tube around which it lies (0.058 against 0.055); with the same
        // width the two surfaces would coincide.
        a.Barrel({side * 0.085f, 0.05f, 0}, 0.07f, 0.058f, a.Glow);
    }
    s.Box({0, -0.08f, -0.06f}, {0.045f, 0.13f, 0.06f}, a.Iron, a.Iron);
    a.Muzzle({0, 0.03f, 0.68f});
}

void Beam(Armoury& a)
{
    Shaper& s = a.S.Shape;
    a.Bar({0, 0.03f, 0}, {0.09f, 0.13f, 0.42f}, a.S.Main);
    for (const float side : {-1.f, 1.f}) a.Bar({side * 0.06f, 0.03f, 0.42f}, {0.03f, 0.07f, 0.5f}, a.Iron, 0.7f);
    // The radius of 0.045 just fills the gap between the rails: their centres are at 0.06 and they
    // are 0.03 wide, so their inner sides are at 0.045.
    for (const float z : {0.26f, 0.4f, 0.54f}) s.Ball({0, 0.03f, z}, {0.045f, 0.045f, 0.045f}, 6, 4, a.Glow, a.Glow);
    s.Box({0, -0.08f, -0.05f}, {0.045f, 0.13f, 0.06f}, a.Iron, a.Iron);
    a.Muzzle({0, 0.03f, 0.7f});
}

void Blade(Armoury& a)
{
    Shaper& s = a.S.Shape;
    s.Tube({0, 0, -0.14f}, {0, 0, 0.1f}, 0.026f, 0.026f, 6, a.Wood, a.Wood);
    s.Box({0, 0, 0.12f}, {0.05f, 0.24f, 0.05f}, a.S.Main, Shade(a.S.Main, 0.7f));
    // The front is at x = 0.013 and the thickness goes back by 0.026, which centres the blade on x
    // = 0. If you change one, change the other.
    s.Sheet(std::array{Vec3{0.013f, -0.055f, 0.14f}, Vec3{0.013f, 0.055f, 0.14f}, Vec3{0.013f, 0.06f, 0.92f},
                       Vec3{0.013f, -0.03f, 1.12f}},
            {-0.026f, 0, 0}, Shade(a.Metal, 1.3f), a.Metal);
    // Wider than the blade (0.032 against 0.026), so the glow stands out by 3 mm on both sides.
    s.Box({0, 0.005f, 0.5f}, {0.032f, 0.025f, 0.6f}, a.Glow, a.Glow);
    a.Muzzle({0, 0, 1.1f});
}

void Hammer(Armoury& a)
{
    Shaper& s = a.S.Shape;
    s.Tube({0, 0, -0.3f}, {0, 0, 0.78f}, 0.03f, 0.03f, 6, a.Wood, a.Wood);
    s.Box({0, 0, 0.86f}, {0.24f, 0.46f, 0.26f}, a.S.Main, Shade(a.S.Main, 0.65f));
    for (const float side : {-1.f, 1.f})
        s.Box({0, side * 0.25f, 0.86f}, {0.28f, 0.06f, 0.3f}, a.Metal, Shade(a.Metal, 0.8f));
    // A band around the head, larger than it by 1 cm on each side in x and z, so that it isn't
    // buried inside.
    s.Box({0, 0, 0.86f}, {0.26f, 0.08f, 0.28f}, a.Glow, a.Glow);
    a.Muzzle({0, 0, 0.9f});
}

void Staff(Armoury& a)
{
    Shaper& s = a.S.Shape;
    s.Tube({0, 0, -0.55f}, {0, 0, 0.62f}, 0.022f, 0.026f, 6, a.Wood, a.Wood);
    for (const float side : {-1.f, 1.f}) {
        s.Tube({0, 0, 0.6f}, {0, side * 0.12f, 0.72f}, 0.026f, 0.024f, 5, a.S.Main, a.S.Main);
        // Starts where the tube before it ends, with the same width, so the prong bends without a
        // step. Move both points together.
        s.Tube({0, side * 0.12f, 0.72f}, {0, side * 0.05f, 0.9f}, 0.024f, 0.008f, 5, a.S.Main, a.S.Main);
    }
    s.Ball({0, 0, 0.74f}, {0.07f, 0.07f, 0.08f}, 6, 4, a.Glow, a.Glow);
    a.Muzzle({0, 0, 0.85f});
}

void Bomb(Armoury& a)
{
    Shaper& s = a.S.Shape;
    s.Ball({0, -0.04f, 0.08f}, {0.13f, 0.13f, 0.13f}, 8, 6, Shade(a.S.Main, 1.1f), Shade(a.S.Main, 0.7f));
    // Rings go from bottom to top. The last value, 0.08, is OffsetZ and must match the z of the
    // ball, or the belt would sit off its centre.
    s.Loft(std::array{Ring{-0.06f, 0.135f, 0.135f, a.Iron, 0.08f}, Ring{-0.02f, 0.135f, 0.135f, a.Iron, 0.08f}}, 8);
    s.Tube({0, 0.07f, 0.08f}, {0, 0.14f, 0.08f}, 0.04f, 0.03f, 6, a.Metal, a.Metal);
    s.Ball({0, 0.17f, 0.08f}, {0.03f, 0.035f, 0.03f}, 5, 3, a.Glow, a.Glow);
    a.Muzzle({0, 0, 0.1f});
}

void Gloves(Armoury& a)
{
    a.S.Shape.Ball({0, 0.02f, 0.1f}, {0.07f, 0.07f, 0.07f}, 6, 4, a.Glow, a.Glow);
    a.S.Shape.Tube({-0.01f, 0.02f, 0.1f}, {0.01f, 0.02f, 0.1f}, 0.12f, 0.12f, 8, a.S.Main, a.S.Main);
    a.Muzzle({-0.1f, 0.02f, 0.2f}, "Fire_L");
    a.Muzzle({0.1f, 0.02f, 0.2f}, "Fire_R");
    // The shared name "Fire" is kept beside the two for the hands, so gloves have the same bone as
    // the other weapons.
    a.Muzzle({0, 0.02f, 0.2f});
}

struct Kind {
    std::string_view Name;
    void (*Make)(Armoury&);
};
// A new weapon needs a function and an entry here. Names must match those in `gear` exactly.
constexpr Kind Kinds[] = {{"crossbow", Crossbow}, {"rifle", Rifle},     {"pistol", Pistol}, {"minigun", Minigun},
                          {"launcher", Launcher}, {"sprayer", Sprayer}, {"beam", Beam},     {"blade", Blade},
                          {"hammer", Hammer},     {"staff", Staff},     {"bomb", Bomb},     {"gloves", Gloves}};

}

// Its first three bones are the thing itself, where its shots leave, and the part that turns with the aim.
void BuildThing(Sculptor& s)
{
    s.AddBone("Grip", -1, {});
    Armoury armoury{s};
    for (const std::string& name : s.Line.gear) {
        // Several names build into the same mesh, one over the other around the same grip; a name
        // without an entry adds nothing.
        for (const Kind& kind : Kinds) {
            if (kind.Name == name) kind.Make(armoury);
        }
    }
    // One centre for each bone, all at the origin, so everything grows around the grip. It must
    // come after the loop, when all bones exist.
    s.Shape.Grow(0, s.Line.bulk, std::vector<Vec3>(s.Model.Bones.size()));
    for (engine::BoneData& bone : s.Model.Bones) {
        // Bones must follow the grown shape. At a bulk of 1.5, a muzzle at z = 0.8 moves to 1.2.
        bone.Place = bone.Place * s.Line.bulk;
        // Undoes the new place of the bone, so it has to be computed after the scaling. Parents
        // lie at the origin, which makes Place also the position in the model.
        bone.FromModel = Matrix::Of(bone.Place, {}).Inverse();
    }
    // Needs no scaling, as it sits at the origin.
    s.AddBone("Turn", 0, {});
}

}
