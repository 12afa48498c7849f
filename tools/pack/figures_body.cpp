/*
 * Lays out the joints of a two-legged figure and assembles it from bones, body parts and gear. The
 * proportions come from the design and are stored in the builder before BuildBiped runs.
 * BuildBiped then adds the bones, has the parts made that hang on them, adds the gear, and ends
 * with the bones for attachments. AddBone and BonePosition also serve the other body plans.
 */
#include "pack/figures_body.h"

#include <algorithm>

namespace pack::figures {

// Derives every joint from the total height. A larger head lowers the neck and with it the
// shoulders instead of making a person taller. `bulk` affects widths only, and `arms` only the
// lengths of the upper arm and forearm.
Biped Biped::Of(const FigureDesign& f)
{
    const float h = f.height, wide = h * f.bulk;
    Biped b;
    if (f.plan == BodyPlan::human) {
        b.Head = 0.225f * h * f.head;
        b.Neck = h - b.Head;
        b.Ankle = 0.05f * h;
        b.Knee = 0.235f * h;
        b.Hip = 0.43f * h;
        b.HipX = 0.064f * wide;
        b.Waist = 0.48f * h;
        b.Chest = 0.58f * h;
        b.Shoulder = b.Neck - 0.045f * h;
        b.ShoulderX = 0.134f * wide;
        b.UpperArm = 0.142f * h * f.arms;
        b.Forearm = 0.132f * h * f.arms;
        b.Hand = 0.055f * h;
        // A person of 1.8 m with a bulk of 1 gets 1.14. The factor grows with both height and
        // bulk.
        b.WidthFactor = wide / 1.8f * 1.14f;
        return b;
    }
    // Brutes and machines have short legs, a huge chest and a small head between the shoulders.
    b.Head = 0.165f * h * f.head;
    // Just 0.82 of the head's height is subtracted, so the neck sits higher than the full head
    // would allow and the head stands out slightly above the nominal height.
    b.Neck = h - b.Head * 0.82f;
    b.Ankle = 0.05f * h;
    b.Knee = 0.19f * h;
    b.Hip = 0.35f * h;
    b.HipX = 0.088f * wide;
    b.Waist = 0.42f * h;
    b.Chest = 0.58f * h;
    b.Shoulder = b.Neck - 0.085f * h;
    b.ShoulderX = 0.188f * wide;
    b.UpperArm = 0.185f * h * f.arms;
    b.Forearm = 0.175f * h * f.arms;
    b.Hand = 0.07f * h;
    b.WidthFactor = wide / 1.8f * 1.04f;
    return b;
}

// Returns the number of the new bone. The parent has to exist already, because its position is
// read here; a parent below 0 makes a root.
int FigureBuilder::AddBone(const std::string& name, int parent, Vec3 position)
{
    engine::BoneData bone;
    bone.Name = name;
    bone.Parent = parent;
    // Subtracting positions is enough because the bones added here have no rotation. A bone that
    // is turned afterwards can't serve as a parent in this way.
    bone.Position = parent < 0 ? position : position - BonePosition(parent);
    bone.FromModel = Matrix::Of(position, {}).Inverse();
    Model.Bones.push_back(bone);
    return int(Model.Bones.size()) - 1;
}

// The matrix leads from the model to the bone, so for an unrotated bone its shift is the negated
// position. For a turned bone such as the weapon bones the result would be wrong.
Vec3 FigureBuilder::BonePosition(int bone) const { return -Model.Bones[size_t(bone)].FromModel.Position; }

namespace {

// The order of the calls has to follow BipedBone, since the parent numbers and later uses rely on
// it: trunk, left arm, right arm, left leg, right leg.
void AddBipedBones(FigureBuilder& builder)
{
    const Biped& b = builder.Body;
    builder.AddBone(BipedBoneNames[Hips], -1, {0, b.Hip, 0});
    builder.AddBone(BipedBoneNames[Spine], Hips, {0, b.Waist, 0});
    builder.AddBone(BipedBoneNames[Chest], Spine, {0, b.Chest, 0});
    builder.AddBone(BipedBoneNames[Head], Chest, {0, b.Neck, 0});
    for (const float side : {-1.f, 1.f}) {
        const int first = side < 0 ? ArmL : ArmR;
        const float x = side * b.ShoulderX;
        builder.AddBone(BipedBoneNames[size_t(first)], Chest, {x, b.Shoulder, 0});
        builder.AddBone(BipedBoneNames[size_t(first + 1)], first, {x, b.Shoulder - b.UpperArm, 0});
        builder.AddBone(BipedBoneNames[size_t(first + 2)], first + 1, {x, b.Shoulder - b.UpperArm - b.Forearm, 0});
    }
    for (const float side : {-1.f, 1.f}) {
        const int first = side < 0 ? ThighL : ThighR;
        const float x = side * b.HipX;
        builder.AddBone(BipedBoneNames[size_t(first)], Hips, {x, b.Hip, 0});
        builder.AddBone(BipedBoneNames[size_t(first + 1)], first, {x, b.Knee, 0});
        builder.AddBone(BipedBoneNames[size_t(first + 2)], first + 1, {x, b.Ankle, 0});
    }
}

// Adds bones without a shape that the game looks up by name, for example to attach weapons.
void AddAttachmentBones(FigureBuilder& builder)
{
    const Biped& b = builder.Body;
    // The palm lies 70% of the way down the hand, which is where held things are attached.
    const float wrist = b.Shoulder - b.UpperArm - b.Forearm, palm = wrist - b.Hand * 0.7f;
    for (const float side : {-1.f, 1.f}) {
        const int hand = side < 0 ? HandL : HandR;
        const std::string letter = side < 0 ? "L" : "R";
        const int weapon = builder.AddBone("Weapon" + letter, hand, {side * b.ShoulderX, palm, 0.01f});
        // the weapon points along the arm
        builder.Model.Bones[size_t(weapon)].Rotation = engine::AngleAxis(90, engine::Right);
        // BonePosition is evaluated before the assignment, while the old unrotated matrix is still
        // in place. The matrix has to be replaced along with the rotation, or the two would
        // contradict each other.
        builder.Model.Bones[size_t(weapon)].FromModel =
            Matrix::Of(builder.BonePosition(weapon), engine::AngleAxis(90, engine::Right)).Inverse();
        builder.AddBone("Bip001 " + letter + " Finger0", hand, {side * b.ShoulderX, palm, 0.02f});
        builder.AddBone("Bip001 " + letter + " Finger1", hand, {side * b.ShoulderX, wrist - b.Hand, 0});
    }
    builder.AddBone("Bip001 Prop1", HandR, {b.ShoulderX, palm, 0});
    builder.AddBone("Bip001 Prop2", HandL, {-b.ShoulderX, palm, 0});
    // The distances to the front are fixed in metres and don't grow with the figure.
    builder.AddBone("GunDirection", Chest, {0, b.Shoulder - 0.05f, 0.3f});
    builder.AddBone("FirePoint", Chest, {b.ShoulderX * 0.6f, b.Shoulder - 0.05f, 0.7f});
    builder.AddBone("ReleaseTran", Chest, {0, b.Shoulder, 0.5f});
    builder.AddBone("SkillStartPos", Chest, {0, b.Neck, 0.4f});
    if (builder.Figure.plan != BodyPlan::machine) return;
    builder.AddBone("eyes_bone", Head, {0, b.Neck + 0.5f * b.Head, 0.6f * b.Head});
    builder.AddBone("Bone001", Chest, {-b.ShoulderX, b.Shoulder + 0.3f, 0}); // rockets start here
    builder.AddBone("Bone002", Chest, {b.ShoulderX, b.Shoulder + 0.3f, 0});
}

}

void BuildBiped(FigureBuilder& builder)
{
    // Comes first so that the bone numbers of BipedBone are valid for the parts and the gear.
    AddBipedBones(builder);
    MakePart(builder, &Scripts::Body, "torso");
    for (const int side : {-1, 1}) {
        MakePart(builder, &Scripts::Body, "arm", side);
        if (!builder.Has("gown")) MakePart(builder, &Scripts::Body, "leg", side); // a gown hides the legs
    }
    if (builder.Figure.plan == BodyPlan::machine) {
        MakePart(builder, &Scripts::Body, "ironhead");
    } else {
        MakePart(builder, &Scripts::Body, "head");
        MakePart(builder, &Scripts::Body, builder.Figure.IsPerson() ? "face" : "deadface");
    }
    AddGear(builder);
    // Placed last, so that leaving these bones out in a crowd doesn't shift the numbers of any
    // other bone.
    if (builder.IsDetailed) AddAttachmentBones(builder);
}

}
