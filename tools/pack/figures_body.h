#pragma once
#include "pack/figures_shape.h"

namespace pack::figures {

// The joints of a two-legged body in metres, while it stands with hanging arms and looks along +z.
struct Biped {
    // HipX and ShoulderX: distance from the middle. Head: height of the head itself. All others: height above ground.
    float Ankle, Knee, Hip, HipX, Waist, Chest, Shoulder, ShoulderX, Neck, Head;
    float UpperArm, Forearm, Hand; // lengths of the upper arm, forearm and hand
    float WidthFactor;             // factor for the width of the body's parts
    static Biped Of(const FigureDesign& figure);
};

// Indexes of the bones of a two-legged body.
enum BipedBone {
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
    BipedBoneCount
};
inline constexpr std::array<const char*, BipedBoneCount> BipedBoneNames{
    "Bip001",           "Bip001 Spine",  "Bip001 Spine1",     "Bip001 Head",      "Bip001 L UpperArm",
    "Bip001 L Forearm", "Bip001 L Hand", "Bip001 R UpperArm", "Bip001 R Forearm", "Bip001 R Hand",
    "Bip001 L Thigh",   "Bip001 L Calf", "Bip001 L Foot",     "Bip001 R Thigh",   "Bip001 R Calf",
    "Bip001 R Foot"};

// The data shared by all functions that build a figure.
struct FigureBuilder {
    ModelData& Model;
    const FigureDesign& Figure;
    const pack::figures::Scripts& Scripts;
    MeshBuilder Mesh;
    Biped Body;
    Paint Main, Dark, Light, Skin, Top, Legs, Boots;
    bool IsDetailed; // false: fewer details, for figures in a crowd

    int AddBone(const std::string& name, int parent, Vec3 position); // `position`: position in the space of the model
    int FindBone(const std::string& name) const { return Model.FindBone(name); }
    bool Has(std::string_view piece) const { return Figure.Has(piece); }
    Vec3 BonePosition(int bone) const; // position of a bone in the space of the model
};

void BuildBiped(FigureBuilder& builder);
void BuildCrawler(FigureBuilder& builder); // builds spiders, scorpions and dogs
void BuildWorm(FigureBuilder& builder);
void BuildThing(FigureBuilder& builder); // builds weapons and props
void AddGear(FigureBuilder& builder);

// Builds a part that is described in content/models/parts/. `side`: -1 left, 1 right, 0 middle.
void MakePart(FigureBuilder& builder, Scripts::Script script, std::string_view part, int side = 0);
bool HasPart(std::string_view text, std::string_view part);

}
