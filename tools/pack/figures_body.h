#pragma once
#include "pack/figures_shape.h"

namespace pack::figures {

// Where a two-legged body has its joints, in metres at rest: standing, arms hanging, looking along +z.
struct Biped {
    float Ankle, Knee, Hip, HipX, Waist, Chest, Shoulder, ShoulderX, Neck,
        Head;                // heights, but for the …X; Head: its own
    float Upper, Fore, Hand; // lengths of the arm's parts
    float Wide;              // how stout it is
    static Biped Of(const Figure& figure);
};

// Bones of a body by what they are.
enum Part {
    Hips,
    Spine,
    Chest,
    Head,
    ArmL,
    ForeL,
    HandL,
    ArmR,
    ForeR,
    HandR,
    ThighL,
    CalfL,
    FootL,
    ThighR,
    CalfR,
    FootR,
    Parts
};
inline constexpr std::array<const char*, Parts> PartNames{
    "Bip001",           "Bip001 Spine",  "Bip001 Spine1",     "Bip001 Head",      "Bip001 L UpperArm",
    "Bip001 L Forearm", "Bip001 L Hand", "Bip001 R UpperArm", "Bip001 R Forearm", "Bip001 R Hand",
    "Bip001 L Thigh",   "Bip001 L Calf", "Bip001 L Foot",     "Bip001 R Thigh",   "Bip001 R Calf",
    "Bip001 R Foot"};

// What the pieces of a figure share while it is built.
struct Sculptor {
    ModelData& Model;
    const Figure& Line;
    const Texts& Written;
    Shaper Shape;
    Biped Body;
    Paint Main, Dark, Light, Skin, Top, Legs, Boots;
    bool IsFine; // not one of a crowd

    int AddBone(const std::string& name, int parent, Vec3 place); // place in the model
    int Bone(const std::string& name) const { return Model.FindBone(name); }
    bool Has(std::string_view piece) const { return Line.Has(piece); }
    Vec3 At(int bone) const; // in the model
};

void BuildBiped(Sculptor& s);
void BuildCrawler(Sculptor& s); // spiders, scorpions, dogs
void BuildWorm(Sculptor& s);
void BuildThing(Sculptor& s); // weapons
void AddGear(Sculptor& s);

// Parts are written in content/models/parts/.
void MakePart(Sculptor& s, Texts::Text text, std::string_view part, int side = 0); // −1 left, 1 right
bool HasPart(std::string_view text, std::string_view part);

}
