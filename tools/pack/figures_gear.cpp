/*
 * Puts gear on figures and builds weapons and props. AddGear takes each piece a figure wears, lets
 * MakePart build what the gear script holds, runs the function that `Computed` lists under the
 * same name, and then scales what was added. IsGear reads the same script and table, so both agree
 * on which names exist. The shape functions choose a bone first and then add geometry, with sizes
 * taken from the body in the builder. BuildThing uses the weapon script instead and sets up its
 * own bones.
 */
#include "pack/figures_body.h"

#include <algorithm>

namespace pack::figures {

// Gear whose shape is computed here. All other gear is described in content/models/parts/gear.txt.
namespace {

void Claws(FigureBuilder& builder)
{
    const Biped& b = builder.Body;
    // The claws start near the end of the hanging arm: upper arm, forearm and 0.8 of the hand
    // below the shoulder.
    const float w = b.WidthFactor * (builder.Figure.plan == BodyPlan::human ? 1 : 1.5f),
                y = b.Shoulder - b.UpperArm - b.Forearm - b.Hand * 0.8f;
    constexpr const char* Arms[] = {"saw", "hook", "sword", "ram", "syringe", "chainsaw", "torch"};
    const bool isArmed =
        std::any_of(std::begin(Arms), std::end(Arms), [&](const char* arm) { return builder.Has(arm); });
    for (const float side : {-1.f, 1.f}) {
        // The right hand gets no claws if it already carries one of the arms above.
        if (side > 0 && isArmed) continue;
        builder.Mesh.SetBone(side < 0 ? HandL : HandR);
        // The tips spread and point ahead: at z 0.035 a claw starts and at 0.1025 it ends, both
        // times w.
        for (const float z : {-0.035f, 0.f, 0.035f})
            builder.Mesh.Spike({side * b.ShoulderX, y, z * w},
                               {side * (b.ShoulderX - 0.02f * w), y - 0.19f * w, (z * 1.5f + 0.05f) * w}, 0.024f * w,
                               Shade(builder.Dark, 0.7f), {236, 230, 206, 0}, builder.IsDetailed ? 4 : 3);
    }
}

void Saw(FigureBuilder& builder)
{
    const Biped& b = builder.Body;
    const float w = b.WidthFactor * (builder.Figure.plan == BodyPlan::human ? 1.25f : 1.5f), x = b.ShoulderX,
                y = b.Shoulder - b.UpperArm - b.Forearm;
    const Paint metal{150, 160, 178, 0}, dark = Shade(builder.Dark, 0.8f), glow{240, 80, 60, 255};
    builder.Mesh.SetBone(HandR);
    builder.Mesh.Box({x, y - 0.06f * w, 0}, Vec3{0.15f, 0.24f, 0.17f} * w, Shade(dark, 1.2f), dark, 0.85f);
    builder.Mesh.Box({x + 0.08f * w, y - 0.06f * w, 0}, Vec3{0.02f, 0.12f, 0.07f} * w, glow, glow);
    builder.Mesh.Box({x, y - 0.24f * w, 0.01f * w}, Vec3{0.05f, 0.22f, 0.08f} * w, Shade(dark, 1.3f), dark);
    // The round saw blade is vertical and parallel to the hanging arm.
    const Vec3 centre{x, y - 0.34f * w, 0.02f * w};
    std::vector<Vec3> edge;
    const int teeth = builder.IsDetailed ? 12 : 7;
    // Points alternate between the tip of a tooth and the gap, 24 in all for 12 teeth. Tips are
    // shifted by 0.1 radians, which slants the teeth; that is less than the 0.26 between points,
    // so their order holds.
    for (int i = 0; i < teeth * 2; ++i) {
        const float angle = float(i) / float(teeth * 2) * 2 * engine::Pi, out = (i % 2 ? 0.215f : 0.27f) * w;
        edge.push_back(centre + Vec3{0, std::cos(angle + (i % 2 ? 0.f : 0.1f)) * out,
                                     std::sin(angle + (i % 2 ? 0.f : 0.1f)) * out});
    }
    for (const float side : {-1.f, 1.f}) { // draws the saw blade as triangles: a face can only have 16 corners
        const Vec3 off{side * 0.014f * w, 0, 0};
        for (size_t i = 0; i < edge.size(); ++i) {
            // The centre lies 1.4 times as far out as the edge, so the blade is thicker in the
            // middle. The remainder joins the last point to the first.
            const Vec3 a = edge[i] + off, c = edge[(i + 1) % edge.size()] + off, m = centre + off * 1.4f;
            const Paint paints[] = {Shade(metal, 0.85f), i % 2 ? Shade(metal, 1.1f) : metal, metal};
            // The order of corners depends on the side, so that the two sides face opposite ways.
            if (side > 0)
                builder.Mesh.Face(std::array{m, c, a}, paints);
            else
                builder.Mesh.Face(std::array{m, a, c}, paints);
        }
    }
    builder.Mesh.Tube(centre - Vec3{0.03f * w, 0, 0}, centre + Vec3{0.03f * w, 0, 0}, 0.06f * w, 0.06f * w, 6, glow,
                      glow);
}

void Hook(FigureBuilder& builder)
{
    const Biped& b = builder.Body;
    const float w = b.WidthFactor * 1.35f, x = b.ShoulderX, y = b.Shoulder - b.UpperArm - b.Forearm - b.Hand;
    const Paint iron{178, 186, 200, 0}, dark = Shade(iron, 0.6f);
    builder.Mesh.SetBone(HandR);
    Vec3 last{x, y, 0};
    // Five tubes follow an arc of up to 4.1 radians, each starting where the last one ended. The
    // fifth has an end radius of 0 and closes to a point.
    for (int i = 1; i <= 5; ++i) {
        const float angle = float(i) / 5 * 4.1f;
        const Vec3 next{x, y - 0.16f * w - std::sin(angle) * 0.14f * w - (i == 1 ? 0 : 0.02f * w),
                        (1 - std::cos(angle)) * 0.13f * w};
        builder.Mesh.Tube(last, next, 0.032f * w, i == 5 ? 0.f : 0.03f * w, 5, dark, iron);
        last = next;
    }
}

void Torn(FigureBuilder& builder)
{
    const Biped& b = builder.Body;
    const float w = b.WidthFactor * (builder.Figure.plan == BodyPlan::human ? 1 : 1.5f);
    const Paint rag = Shade(builder.Top, 0.72f), rib{214, 206, 176, 0}, flesh{120, 58, 66, 0};
    builder.Mesh.SetBone(Hips);
    const int tips = builder.IsDetailed ? 6 : 4;
    for (int i = 0; i < tips; ++i) { // draws the torn lower edge of the clothes
        const float angle = (float(i) + 0.3f) / float(tips) * 2 * engine::Pi, x = std::sin(angle) * 0.155f * w,
                    z = std::cos(angle) * 0.12f * w;
        // `side` runs along the edge of the waist, at right angles to the direction outwards, and
        // `out` moves the tip of the rag away from the legs.
        const Vec3 side = Normalize(Vec3{z, 0, -x}) * 0.07f * w, out = Vec3{x, 0, z} * 0.12f;
        const float y = b.Waist, drop = (i % 2 ? 0.17f : 0.11f) * w;
        builder.Mesh.Face(
            std::array{Vec3{x, y, z} - side, Vec3{x, y, z} + side, Vec3{x, y - drop, z} + out + side * 0.2f}, rag);
        // The same triangle with its first two corners swapped, so that it also faces inwards.
        if (builder.IsDetailed)
            builder.Mesh.Face(
                std::array{Vec3{x, y, z} + side, Vec3{x, y, z} - side, Vec3{x, y - drop, z} + out + side * 0.2f},
                rag);
    }
    // Draw an open wound that shows ribs.
    builder.Mesh.SetBone(Chest);
    const float z = builder.Figure.plan == BodyPlan::human ? 0.118f * w : 0.14f * w;
    builder.Mesh.Box({0.075f * w, b.Chest + 0.05f * w, z}, Vec3{0.12f, 0.13f, 0.03f} * w, flesh, Shade(flesh, 0.7f));
    // The ribs sit 0.012 further forward than the wound, so they stick out of it.
    for (const float y : {0.02f, 0.075f})
        builder.Mesh.Box({0.075f * w, b.Chest + y * w, z + 0.012f * w}, Vec3{0.12f, 0.022f, 0.025f} * w, rib, rib);
}

// A new shape needs a row here to be accepted by IsGear and built by AddGear.
constexpr std::pair<std::string_view, void (*)(FigureBuilder&)> Computed[] = {
    {"claws", Claws}, {"saw", Saw}, {"hook", Hook}, {"torn", Torn}};

}

bool IsGear(const FigureDesign& figure, const Scripts& scripts, std::string_view piece)
{
    if (figure.plan == BodyPlan::thing) return HasPart(scripts.Weapons, piece);
    const auto isIt = [&](const auto& item) { return item.first == piece; };
    return HasPart(scripts.Gear, piece) || std::any_of(std::begin(Computed), std::end(Computed), isIt);
}

void AddGear(FigureBuilder& builder)
{
    for (const std::string& written : builder.Figure.gear) {
        const auto [name, size] = ReadGear(written);
        // Marks where this piece begins, so that scaling leaves the body and earlier pieces alone.
        const size_t before = builder.Mesh.VertexCount();
        MakePart(builder, &Scripts::Gear, name);
        // Runs in addition to MakePart, so a name found in both places gets both shapes.
        for (const auto& [piece, make] : Computed) {
            if (piece == name) make(builder);
        }
        if (size == 1) continue;
        std::vector<Vec3> positions;
        // Each bone gives the centre for scaling the vertices tied to it. This is read after the
        // piece is made, so that bones added with it are counted.
        for (size_t i = 0; i < builder.Model.Bones.size(); ++i) positions.push_back(builder.BonePosition(int(i)));
        // scale hats around a higher point, so that they do not cover the face
        positions[Head].Y += 0.72f * builder.Body.Head;
        builder.Mesh.Scale(before, size, positions);
    }
}

// Builds a weapon or prop. Its parts can add bones: shots start at "Fire". The bone "Turn" follows the hero's aim.
void BuildThing(FigureBuilder& builder)
{
    builder.AddBone("Grip", -1, {});
    for (const std::string& name : builder.Figure.gear) MakePart(builder, &Scripts::Weapons, name);
    // All centres are zero, so the whole mesh grows from the origin.
    builder.Mesh.Scale(0, builder.Figure.bulk, std::vector<Vec3>(builder.Model.Bones.size()));
    // The bones must grow with the mesh. FromModel is the inverse of a bone's place, so it has to
    // be worked out again after the move.
    for (engine::BoneData& bone : builder.Model.Bones) {
        bone.Position = bone.Position * builder.Figure.bulk;
        bone.FromModel = Matrix::Of(bone.Position, {}).Inverse();
    }
    // Sits at the origin under bone 0, "Grip", so it needs no scaling and can come after the loop.
    builder.AddBone("Turn", 0, {});
}

}
