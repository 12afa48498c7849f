#include "pack/figures_body.h"

#include <algorithm>

namespace pack::figures {

Biped Biped::Of(const Figure& f)
{
    const float h = f.height, wide = h * f.bulk;
    Biped b;
    if (f.plan == Plan::human) {
        b.Head = 0.225f * h * f.head;
        b.Neck = h - b.Head;
        b.Ankle = 0.05f * h, b.Knee = 0.235f * h, b.Hip = 0.43f * h, b.HipX = 0.064f * wide;
        b.Waist = 0.48f * h, b.Chest = 0.58f * h, b.Shoulder = b.Neck - 0.045f * h, b.ShoulderX = 0.134f * wide;
        b.Upper = 0.142f * h * f.arms, b.Fore = 0.132f * h * f.arms, b.Hand = 0.055f * h;
        b.Wide = wide / 1.8f * 1.14f;
        return b;
    }
    // Brutes and machines: short legs, a mountain of a chest, a small head between the shoulders.
    b.Head = 0.165f * h * f.head;
    b.Neck = h - b.Head * 0.82f;
    b.Ankle = 0.05f * h, b.Knee = 0.19f * h, b.Hip = 0.35f * h, b.HipX = 0.088f * wide;
    b.Waist = 0.42f * h, b.Chest = 0.58f * h, b.Shoulder = b.Neck - 0.085f * h, b.ShoulderX = 0.188f * wide;
    b.Upper = 0.185f * h * f.arms, b.Fore = 0.175f * h * f.arms, b.Hand = 0.07f * h;
    b.Wide = wide / 1.8f * 1.04f;
    return b;
}

int Sculptor::AddBone(const std::string& name, int parent, Vec3 place)
{
    engine::BoneData bone;
    bone.Name = name;
    bone.Parent = parent;
    bone.Place = parent < 0 ? place : place - At(parent);
    bone.FromModel = Matrix::Of(place, {}).Inverse();
    Model.Bones.push_back(bone);
    return int(Model.Bones.size()) - 1;
}

Vec3 Sculptor::At(int bone) const { return -Model.Bones[size_t(bone)].FromModel.Place; }

namespace {

void AddBipedBones(Sculptor& s)
{
    const Biped& b = s.Body;
    s.AddBone(PartNames[Hips], -1, {0, b.Hip, 0});
    s.AddBone(PartNames[Spine], Hips, {0, b.Waist, 0});
    s.AddBone(PartNames[Chest], Spine, {0, b.Chest, 0});
    s.AddBone(PartNames[Head], Chest, {0, b.Neck, 0});
    for (const float side : {-1.f, 1.f}) {
        const int first = side < 0 ? ArmL : ArmR;
        const float x = side * b.ShoulderX;
        s.AddBone(PartNames[size_t(first)], Chest, {x, b.Shoulder, 0});
        s.AddBone(PartNames[size_t(first + 1)], first, {x, b.Shoulder - b.Upper, 0});
        s.AddBone(PartNames[size_t(first + 2)], first + 1, {x, b.Shoulder - b.Upper - b.Fore, 0});
    }
    for (const float side : {-1.f, 1.f}) {
        const int first = side < 0 ? ThighL : ThighR;
        const float x = side * b.HipX;
        s.AddBone(PartNames[size_t(first)], Hips, {x, b.Hip, 0});
        s.AddBone(PartNames[size_t(first + 1)], first, {x, b.Knee, 0});
        s.AddBone(PartNames[size_t(first + 2)], first + 1, {x, b.Ankle, 0});
    }
}

// The places that game code looks for.
void AddHolders(Sculptor& s)
{
    const Biped& b = s.Body;
    const float wrist = b.Shoulder - b.Upper - b.Fore, palm = wrist - b.Hand * 0.7f;
    for (const float side : {-1.f, 1.f}) {
        const int hand = side < 0 ? HandL : HandR;
        const std::string letter = side < 0 ? "L" : "R";
        const int weapon = s.AddBone("Weapon" + letter, hand, {side * b.ShoulderX, palm, 0.01f});
        s.Model.Bones[size_t(weapon)].Turn = engine::AngleAxis(90, engine::Right); // points on along the arm
        s.Model.Bones[size_t(weapon)].FromModel =
            Matrix::Of(s.At(weapon), engine::AngleAxis(90, engine::Right)).Inverse();
        s.AddBone("Bip001 " + letter + " Finger0", hand, {side * b.ShoulderX, palm, 0.02f});
        s.AddBone("Bip001 " + letter + " Finger1", hand, {side * b.ShoulderX, wrist - b.Hand, 0});
    }
    s.AddBone("Bip001 Prop1", HandR, {b.ShoulderX, palm, 0});
    s.AddBone("Bip001 Prop2", HandL, {-b.ShoulderX, palm, 0});
    s.AddBone("GunDirection", Chest, {0, b.Shoulder - 0.05f, 0.3f});
    s.AddBone("FirePoint", Chest, {b.ShoulderX * 0.6f, b.Shoulder - 0.05f, 0.7f});
    s.AddBone("ReleaseTran", Chest, {0, b.Shoulder, 0.5f});
    s.AddBone("SkillStartPos", Chest, {0, b.Neck, 0.4f});
}

void Face(Sculptor& s)
{
    const float h = s.Body.Head, y = s.Body.Neck;
    const float front = 0.455f * h;
    s.Shape.On(Head);
    if (s.Line.IsPerson()) {
        const bool isSoft = s.Has("braid") || s.Line.height < 1.6f; // softer faces: larger eyes, a little colour
        const Paint dark{30, 28, 42, 0}, white{255, 255, 255, 60}, brow = Shade(s.Dark, 0.9f);
        const float tall = isSoft ? 0.215f : 0.18f;
        const Paint blush = Mix(s.Skin, {255, 96, 110, 0}, 0.35f), lips = Mix(s.Skin, {92, 36, 44, 0}, 0.75f);
        for (const float side : {-1.f, 1.f}) {
            const float turn = side * 14, z = front + 0.012f * h;
            s.Shape.Patch({side * 0.19f * h, y + 0.43f * h, z}, 0.135f * h, tall * h, dark, turn);
            s.Shape.Patch({side * 0.185f * h + 0.028f * h, y + 0.475f * h, z + 0.02f * h}, 0.045f * h, 0.065f * h,
                          white, turn);
            s.Shape.Stand({side * 0.19f * h, y + (isSoft ? 0.625f : 0.6f) * h, z + 0.02f * h},
                          engine::AngleAxis(side * (isSoft ? -5 : 9), engine::Forward));
            s.Shape.Patch({}, 0.2f * h, (isSoft ? 0.035f : 0.055f) * h, brow, turn);
            s.Shape.Stand({});
            if (isSoft)
                s.Shape.Patch({side * 0.28f * h, y + 0.285f * h, z - 0.01f * h}, 0.1f * h, 0.05f * h, blush, turn);
        }
        s.Shape.Box({0, y + 0.33f * h, front + 0.01f * h}, Vec3{0.07f, isSoft ? 0.05f : 0.085f, 0.06f} * h,
                    Shade(s.Skin, 1.08f), Shade(s.Skin, 0.85f), 0.6f);
        s.Shape.Patch({0.02f * h, y + 0.185f * h, front + 0.004f * h}, (isSoft ? 0.11f : 0.17f) * h, 0.03f * h, lips);
        return;
    }
    // The dead: pale eyes of two sizes, a jaw that hangs.
    const Paint eye{230, 255, 138, 255}, mouth{44, 26, 34, 0}, tooth{224, 220, 190, 0};
    for (const float side : {-1.f, 1.f}) {
        const float size = (side < 0 ? 0.15f : 0.115f) * (s.IsFine ? 1 : 1.35f);
        if (s.IsFine)
            s.Shape.Patch({side * 0.175f * h, y + 0.5f * h, front + 0.012f * h}, 0.2f * h, 0.2f * h,
                          Shade(s.Skin, 0.5f), side * 14);
        s.Shape.Box({side * 0.18f * h, y + 0.49f * h, front + 0.005f * h}, {size * h, size * h, 0.06f * h}, eye, eye);
    }
    s.Shape.Box({0.03f * h, y + 0.17f * h, front - 0.03f * h}, {0.34f * h, 0.2f * h, 0.08f * h}, mouth, mouth, 0.9f);
    if (!s.IsFine) return;
    for (const float x : {-0.1f, 0.02f, 0.14f})
        s.Shape.Patch({x * h, y + 0.235f * h, front + 0.025f * h}, 0.06f * h, 0.07f * h, tooth);
}

void HeadShape(Sculptor& s)
{
    const float h = s.Body.Head, y = s.Body.Neck;
    const Paint light = Shade(s.Skin, 1.06f), dark = Shade(s.Skin, 0.78f);
    const bool isPerson = s.Line.IsPerson();
    s.Shape.On(Head);
    if (s.Line.plan == Plan::machine) {
        const Paint iron = Shade(s.Dark, 1.08f);
        s.Shape.Loft(std::array{Ring{y - 0.1f * h, 0.34f * h, 0.34f * h, Shade(iron, 0.7f)},
                                Ring{y + 0.3f * h, 0.46f * h, 0.46f * h, iron},
                                Ring{y + 0.75f * h, 0.44f * h, 0.44f * h, Shade(iron, 1.1f)},
                                Ring{y + 1.0f * h, 0.24f * h, 0.24f * h, Shade(iron, 1.15f)}},
                     8, 0.6f);
        const Paint glow{255, 96, 70, 255};
        s.Shape.Box({0, y + 0.5f * h, 0.44f * h}, {0.62f * h, 0.14f * h, 0.08f * h}, glow, glow);
        return;
    }
    const int sides = s.IsFine ? 8 : 6;
    if (s.IsFine) {
        s.Shape.Loft(std::array{Ring{y - 0.08f * h, 0.2f * h, 0.22f * h, dark},
                                Ring{y + 0.04f * h, 0.27f * h, 0.32f * h, dark, 0.05f * h},
                                Ring{y + 0.2f * h, 0.38f * h, 0.4f * h, s.Skin, 0.02f * h},
                                Ring{y + 0.5f * h, 0.43f * h, 0.44f * h, s.Skin},
                                Ring{y + 0.78f * h, 0.4f * h, 0.41f * h, light, -0.01f * h},
                                Ring{y + 0.97f * h, 0.2f * h, 0.22f * h, light, -0.03f * h}},
                     sides, 0.42f, false);
    } else {
        s.Shape.Loft(std::array{Ring{y - 0.2f * h, 0.2f * h, 0.2f * h, dark},
                                Ring{y - 0.02f * h, 0.28f * h, 0.32f * h, dark, 0.04f * h},
                                Ring{y + 0.3f * h, 0.42f * h, 0.44f * h, s.Skin},
                                Ring{y + 0.75f * h, 0.4f * h, 0.42f * h, light},
                                Ring{y + 0.98f * h, 0.18f * h, 0.2f * h, light}},
                     sides, 0.4f, false);
    }
    if (isPerson && !s.Has("hood") && !s.Has("braid")) { // ears
        for (const float side : {-1.f, 1.f})
            s.Shape.Box({side * 0.45f * h, y + 0.42f * h, -0.02f * h}, {0.08f * h, 0.2f * h, 0.12f * h}, s.Skin,
                        dark);
    }
    Face(s);
}

void Torso(Sculptor& s)
{
    const Biped& b = s.Body;
    const float w = b.Wide;
    const bool isBig = s.Line.plan != Plan::human;
    const float belly = s.Has("belly") ? 1.35f : 1;
    const int sides = s.IsFine ? 8 : 6;
    const Paint low = Shade(s.Top, 0.8f), high = Shade(s.Top, 1.1f);
    if (isBig) {
        s.Shape.Loft(std::array{Ring{b.Hip - 0.07f * b.Hip, 0.17f * w, 0.15f * w, Shade(s.Legs, 0.8f), 0, 0, Hips},
                                Ring{b.Hip + 0.07f * w, 0.22f * w, 0.18f * w, s.Legs, 0, 0, Hips},
                                Ring{b.Waist + 0.04f * w, 0.235f * w * belly, 0.19f * w * belly, low,
                                     0.03f * w * belly, 0, Spine},
                                Ring{b.Chest + 0.05f * w, 0.33f * w, 0.225f * w, s.Top, 0.01f * w, 0, Chest},
                                Ring{b.Shoulder + 0.03f * w, 0.34f * w, 0.21f * w, high, -0.03f * w, 0, Chest},
                                Ring{b.Neck + 0.04f * w, 0.16f * w, 0.12f * w, high, -0.03f * w, 0, Chest}},
                     sides, 0.45f);
        return;
    }
    if (s.IsFine) {
        const Paint belt = Shade(s.Dark, 0.6f);
        s.Shape.Loft(std::array{Ring{b.Hip - 0.055f * w, 0.125f * w, 0.1f * w, Shade(s.Legs, 0.8f), 0, 0, Hips},
                                Ring{b.Hip + 0.05f * w, 0.16f * w, 0.118f * w, s.Legs, 0, 0, Hips}},
                     sides, 0.45f, true, false);
        s.Shape.Loft(std::array{Ring{b.Hip + 0.035f * w, 0.172f * w, 0.13f * w, belt, 0, 0, Hips},
                                Ring{b.Hip + 0.09f * w, 0.168f * w, 0.126f * w, Shade(belt, 1.15f), 0, 0, Hips}},
                     sides, 0.45f, false);
        s.Shape.Loft(std::array{Ring{b.Hip + 0.08f * w, 0.152f * w, 0.112f * w, low, 0, 0, Hips, Spine},
                                Ring{b.Waist + 0.06f * w, 0.15f * w * belly, 0.112f * w * belly, low, 0, 0, Spine},
                                Ring{b.Chest + 0.05f * w, 0.195f * w, 0.135f * w, s.Top, 0.005f * w, 0, Chest},
                                Ring{b.Shoulder - 0.005f * w, 0.2f * w, 0.122f * w, high, -0.01f * w, 0, Chest},
                                Ring{b.Neck + 0.01f * w, 0.085f * w, 0.08f * w, high, -0.01f * w, 0, Chest}},
                     sides, 0.45f, false);
        s.Shape.On(Hips);
        s.Shape.Box({0, b.Hip + 0.062f * w, 0.13f * w}, {0.07f * w, 0.055f * w, 0.03f * w}, {226, 190, 110, 0},
                    {180, 140, 70, 0});
        return;
    }
    s.Shape.Loft(std::array{Ring{b.Hip - 0.06f * w, 0.13f * w, 0.1f * w, Shade(s.Legs, 0.8f), 0, 0, Hips},
                            Ring{b.Waist + 0.03f * w, 0.155f * w * belly, 0.115f * w * belly, low, 0, 0, Spine},
                            Ring{b.Shoulder - 0.01f * w, 0.205f * w, 0.13f * w, high, 0, 0, Chest},
                            Ring{b.Neck + 0.02f * w, 0.08f * w, 0.08f * w, Shade(s.Skin, 0.85f), 0, 0, Chest}},
                 sides, 0.4f, false, false);
}

void Arm(Sculptor& s, int first, float side)
{
    const Biped& b = s.Body;
    const float w = b.Wide * (s.Line.plan == Plan::human ? 1.f : 1.55f), x = side * b.ShoulderX;
    const float elbow = b.Shoulder - b.Upper, wrist = elbow - b.Fore, grip = b.Hand;
    const bool isPerson = s.Line.IsPerson(), isMachine = s.Line.plan == Plan::machine;
    const bool isBare = !isPerson && side < 0 && s.Has("torn"); // an arm without its sleeve
    const Paint shirt = isPerson && !s.Has("pads") ? Mix(s.Main, s.Dark, 0.12f) : s.Top;
    const Paint sleeve = isBare ? s.Skin : Shade(shirt, isPerson || isMachine ? 1.05f : 1);
    const Paint fore = isPerson ? Shade(shirt, 0.8f) : isMachine ? s.Main : s.Skin, glove = isPerson ? s.Boots : fore;
    const int sides = s.IsFine ? 6 : 4, up = first, low = first + 1, hand = first + 2;
    if (s.IsFine) {
        s.Shape.Loft(std::array{Ring{wrist - 0.01f * w, 0.042f * w, 0.045f * w, Shade(fore, 0.85f), 0, x, low},
                                Ring{elbow - 0.05f * w, 0.06f * w, 0.062f * w, fore, 0, x, low},
                                Ring{elbow, 0.056f * w, 0.06f * w, Mix(fore, sleeve, 0.5f), 0, x, low, up},
                                Ring{elbow + 0.05f * w, 0.06f * w, 0.062f * w, sleeve, 0, x, up},
                                Ring{b.Shoulder - 0.02f * w, 0.078f * w, 0.08f * w, sleeve, 0, x, up},
                                Ring{b.Shoulder + 0.045f * w, 0.05f * w, 0.055f * w, Shade(sleeve, 1.1f), 0,
                                     x - side * 0.012f * w, up}},
                     sides, 0.3f);
        s.Shape.On(hand);
        // Cuff and fist.
        if (isPerson)
            s.Shape.Loft(std::array{Ring{wrist - 0.01f * w, 0.05f * w, 0.053f * w, glove, 0, x, low},
                                    Ring{wrist + 0.06f * w, 0.066f * w, 0.068f * w, Shade(glove, 1.12f), 0, x, low}},
                         sides, 0.3f, false);
        s.Shape.Stand({x, wrist - grip * 0.55f, 0});
        s.Shape.Box({0, 0, 0.004f}, {0.075f * w, grip * 1.15f, 0.1f * w}, Shade(glove, 1.06f), Shade(glove, 0.85f),
                    0.9f);
        s.Shape.Stand({});
        return;
    }
    s.Shape.Loft(std::array{Ring{wrist - grip * 1.1f, 0.062f * w, 0.07f * w, Shade(fore, 0.8f), 0.01f, x, hand},
                            Ring{wrist, 0.042f * w, 0.045f * w, fore, 0, x, low},
                            Ring{elbow, 0.056f * w, 0.058f * w, Mix(fore, sleeve, 0.4f), 0, x, low, up},
                            Ring{b.Shoulder - 0.02f * w, 0.078f * w, 0.082f * w, sleeve, 0, x, up},
                            Ring{b.Shoulder + 0.045f * w, 0.045f * w, 0.05f * w, Shade(sleeve, 1.1f), 0,
                                 x - side * 0.03f * w, up}},
                 sides, 0.2f);
}

void Leg(Sculptor& s, int first, float side)
{
    const Biped& b = s.Body;
    const float w = b.Wide * (s.Line.plan == Plan::human ? 1.f : 1.5f), x = side * b.HipX;
    const bool isPerson = s.Line.IsPerson();
    const int sides = s.IsFine ? 6 : 4, thigh = first, calf = first + 1, foot = first + 2;
    const Paint shin = isPerson ? s.Boots : side > 0 && s.Has("torn") ? s.Skin : Shade(s.Legs, 0.9f);
    const Paint shoe = isPerson ? Shade(s.Boots, 0.85f) : Shade(s.Dark, 0.62f);
    if (s.IsFine) {
        s.Shape.Loft(std::array{Ring{b.Ankle, 0.058f * w, 0.064f * w, Shade(shin, 0.85f), 0, x, calf},
                                Ring{b.Knee - 0.07f * w, 0.07f * w, 0.074f * w, shin, 0, x, calf},
                                Ring{b.Knee, 0.068f * w, 0.074f * w, Mix(shin, s.Legs, 0.6f), 0.004f, x, calf, thigh},
                                Ring{b.Knee + 0.06f * w, 0.074f * w, 0.078f * w, s.Legs, 0, x, thigh},
                                Ring{b.Hip + 0.01f * w, 0.085f * w, 0.096f * w, Shade(s.Legs, 1.06f), 0, x, thigh}},
                     sides, 0.35f);
        if (isPerson) // boot tops
            s.Shape.Loft(
                std::array{Ring{b.Knee - 0.1f * w, 0.078f * w, 0.082f * w, Shade(s.Boots, 1.1f), 0, x, calf},
                           Ring{b.Knee - 0.045f * w, 0.084f * w, 0.088f * w, Shade(s.Boots, 1.2f), 0, x, calf}},
                sides, 0.35f, false);
    } else {
        s.Shape.Loft(std::array{Ring{b.Ankle, 0.05f * w, 0.055f * w, Shade(shin, 0.85f), 0, x, calf},
                                Ring{b.Knee, 0.062f * w, 0.066f * w, Mix(shin, s.Legs, 0.5f), 0, x, calf, thigh},
                                Ring{b.Hip, 0.082f * w, 0.09f * w, s.Legs, 0, x, thigh}},
                     sides, 0.2f, false, false);
    }
    s.Shape.On(foot);
    s.Shape.Stand({x, 0, 0});
    if (s.IsFine) {
        const Paint sole = Shade(shoe, 0.5f);
        s.Shape.Loft(std::array{Ring{0, 0.068f * w, 0.14f * w, sole, 0.055f * w},
                                Ring{0.03f * w, 0.07f * w, 0.145f * w, sole, 0.055f * w},
                                Ring{0.032f * w, 0.064f * w, 0.135f * w, shoe, 0.05f * w},
                                Ring{b.Ankle + 0.03f * w, 0.056f * w, 0.07f * w, Shade(shoe, 1.12f), 0}},
                     6, 0.55f);
    } else {
        s.Shape.Box({0, (b.Ankle + 0.01f) / 2, 0.05f * w}, {0.12f * w, b.Ankle + 0.01f, 0.25f * w}, shoe,
                    Shade(shoe, 0.7f), 0.75f, -0.02f);
    }
    s.Shape.Stand({});
}

}

void BuildBiped(Sculptor& s)
{
    AddBipedBones(s);
    Torso(s);
    for (const float side : {-1.f, 1.f}) {
        Arm(s, side < 0 ? ArmL : ArmR, side);
        if (!s.Has("gown")) Leg(s, side < 0 ? ThighL : ThighR, side); // or knees would come through
    }
    HeadShape(s);
    AddGear(s);
    if (s.IsFine) AddHolders(s);
}

}
