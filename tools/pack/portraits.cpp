/*
 * Renders 3D models into icons for the user interface and into two sheets that show the figures
 * together. ModelSource loads or builds a model, PoseModel poses it, BoundsOf measures it, and a
 * camera fitted to those bounds draws it. ListPortraits only collects names and drawing functions;
 * PortraitNames takes the names, while AddPortraits runs the functions on several threads. A
 * PosedModel points to its ModelData, and a pending portrait refers to its ModelSource, so both
 * must live until the drawing is done.
 */
#include "pack/portraits.h"

#include "engine/base/lists.h"
#include "game/data/rows/fighters.h"
#include "game/data/rows/heroes.h"
#include "pack/growth.h"
#include "pack/records.h"
#include "pack/table.h"
#include "pack/weapon_models.h"

#include <algorithm>
#include <functional>
#include <future>

namespace pack {

using engine::Contains;
using engine::Matrix;
using engine::ModelData;
using engine::Vec3;

namespace {

// The models for pictures, from lines in figures.json or from files made by hand.
struct ModelSource {
    // The constructor fills these fields and the const methods only read them, which lets several
    // drawing threads share one source.
    figures::FigureDesigns Designs;
    std::map<std::string, std::string> HandmadeModels; // bytes of the model files made by hand, by figure name
    figures::Scripts Scripts;

    explicit ModelSource(Job& job) // ignores errors: PackModels reports them
        : Designs(ReadQuietly<figures::FigureDesigns>(job, figures::FiguresFile)),
          Scripts(figures::Scripts::Read(job))
    {
        for (const auto& [name, file] : figures::FindHandmadeModels(job)) HandmadeModels[name] = job.Read(file);
    }
    bool Has(const std::string& name) const { return Designs.Has(name) || HandmadeModels.contains(name); }
    // Returns the model of a weapon that has this number of stars.
    ModelData Weapon(const std::string& name, int star) const
    {
        // Cuts off the six letters of "Weapon", so "Weapon12" gives 12. Number and star together
        // select the model made by hand; without one, the figure is built from its design.
        const auto found =
            HandmadeModels.find("Weapon" + std::to_string(WeaponModelId(engine::ToInt(name.substr(6)), star)));
        if (found != HandmadeModels.end()) return figures::ReadGltf(found->second);
        // This is a copy, so setting the star leaves the shared design as it is.
        figures::FigureDesign figure = Designs.Get(name);
        figure.star = star;
        return figures::BuildFigure(name, figure, Scripts);
    }
    ModelData Model(const std::string& name, std::string_view clip, bool isPortrait = false) const
    {
        // A model made by hand takes precedence and is returned as it is: `clip` and `isPortrait`
        // affect only built figures.
        const auto found = HandmadeModels.find(name);
        if (found != HandmadeModels.end()) return figures::ReadGltf(found->second);
        figures::FigureDesign figure = Designs.Get(name);
        if (isPortrait) figure.crowd = false; // a portrait shows more details than a crowd
        return figures::BuildFigure(name, figure, Scripts, clip);
    }
    std::vector<ModelData> HeldModels(const std::string& name) const // returns an empty model for an empty hand
    {
        std::vector<ModelData> heldModels;
        if (!Designs.Has(name)) return heldModels;
        // The position in the list tells the hand, so a thing without a model still takes up its
        // place. If it were left out, the thing for the left hand would move to the right.
        for (const std::string& thing : Designs.Get(name).holds)
            heldModels.push_back(Has(thing) ? Model(thing, "") : ModelData());
        return heldModels;
    }
};

// Takes the pose at `share` of the clip's length: 0.1 of a 2 s clip is the pose at 0.2 s. An
// unknown or empty clip name leaves the rest pose. The result keeps a pointer to `model`, so don't
// pass a temporary.
PosedModel PoseModel(const ModelData& model, const std::string& clip, float share = 0.1f)
{
    PosedModel posed{&model, {}, {}};
    engine::Pose local;
    RestPose(model, local);
    const engine::ClipData* found = model.FindClip(clip);
    if (found) SamplePose(*found, found->Seconds * share, local);
    // Clips give poses relative to the parent bone; skinning and the grips of the hands need them
    // in model space.
    ToModelSpace(model, local, posed.ModelPose);
    return posed;
}

// Returns a figure and the things in its right and left hand.
std::vector<PosedModel> WithHeldModels(const PosedModel& figure, std::span<const ModelData> heldModels)
{
    std::vector<PosedModel> all{figure};
    for (size_t i = 0; i < heldModels.size(); ++i) {
        // Entry 0 goes to the right hand, a later one to the left. A figure without that bone is
        // drawn without the thing.
        const int hand = figure.Model->FindBone(i == 0 ? "WeaponR" : "WeaponL");
        if (hand < 0) continue;
        PosedModel thing = PoseModel(heldModels[i], "");
        // The grip is in the figure's model space, so the thing fits only while the figure itself
        // has no Transform of its own, as with the figures posed in this file.
        const engine::BonePose& grip = figure.ModelPose[size_t(hand)];
        thing.Transform = engine::Matrix::Of(grip.Position, grip.Rotation);
        all.push_back(thing);
    }
    return all;
}

// Starts inside out, so that the first point sets both corners. With no points it stays that way
// and its size is negative.
struct Bounds {
    Vec3 Min{1e9f, 1e9f, 1e9f}, Max{-1e9f, -1e9f, -1e9f};
    void Add(Vec3 p)
    {
        Min = {std::min(Min.X, p.X), std::min(Min.Y, p.Y), std::min(Min.Z, p.Z)};
        Max = {std::max(Max.X, p.X), std::max(Max.Y, p.Y), std::max(Max.Z, p.Z)};
    }
};

// Measures the posed vertices, not the rest pose. With `onlyBone`, only vertices whose first bone
// is that one count. The model's own Transform is ignored: a caller that wants it included passes
// it as `seen`.
Bounds BoundsOf(const PosedModel& figure, int onlyBone = -1, const Matrix& seen = {})
{
    Bounds bounds;
    for (const engine::MeshData& mesh : figure.Model->Meshes) {
        for (const engine::MeshVertex& vertex : mesh.Vertices) {
            // Moving a vertex by its first bone alone is an approximation, close enough for
            // framing a picture.
            const size_t bone = vertex.Bones[0];
            if (onlyBone >= 0 && int(bone) != onlyBone) continue;
            bounds.Add(seen.TransformPoint(
                SkinMatrix(figure.Model->Bones[bone], figure.ModelPose[bone]).TransformPoint(vertex.Position)));
        }
    }
    return bounds;
}

}

// Fits the camera to the head for Head and Bust views of upright figures, and to the whole body
// otherwise. The held things are not measured, so a long weapon may reach beyond the picture.
Picture DrawPortrait(const ModelData& figure, const std::string& clip, std::span<const ModelData> heldModels,
                     PortraitView view, int width, int height)
{
    const PosedModel posed = PoseModel(figure, clip);
    const int head = figure.FindBone("Bip001 Head");
    // Without a head bone, the whole body stands in for the face.
    const Bounds body = BoundsOf(posed), face = head < 0 ? body : BoundsOf(posed, head);
    // Limits the head's size, which would otherwise include a tall hat.
    const float tall = body.Max.Y - body.Min.Y,
                size = std::min(std::max(face.Max.Y - face.Min.Y, face.Max.X - face.Min.X), 0.3f * tall);
    // A figure 1.8 m tall and 1.2 m wide is upright, since 1.8 > 1.08. A beast 1 m tall and 2 m
    // wide is not, and its Head and Bust views show the body instead.
    const bool isUpright = tall > 0.9f * (body.Max.X - body.Min.X) && size < 0.5f * tall;

    PictureCamera camera;
    if (view == PortraitView::FullBody || !isUpright) {
        camera.Target = (body.Min + body.Max) * 0.5f;
        const float wide = std::max(body.Max.X - body.Min.X, (body.Max.Z - body.Min.Z) * 0.8f);
        // The width is converted to the height the picture needs for it: 2 m wide in a picture of
        // 120 × 150 needs 2.5 m. The factor adds a margin for FullBody and crops the other views
        // slightly.
        camera.Height =
            std::max(tall, wide * float(height) / float(width)) * (view == PortraitView::FullBody ? 1.12f : 0.92f);
        // Moves a little less than halfway to the face, so that the head of a long beast comes
        // nearer to the middle while its body stays in view.
        if (view != PortraitView::FullBody)
            camera.Target = engine::Lerp(camera.Target, (face.Min + face.Max) * 0.5f, 0.45f);
    } else {
        camera.Target = (face.Min + face.Max) * 0.5f;
        // For a head of 0.3 m, Head shows 0.49 m and Bust 0.87 m. Bust then moves 0.22 m down, so
        // the picture runs from 0.22 m above the middle of the face to 0.65 m below it.
        camera.Height = size * (view == PortraitView::Head ? 1.62f : 2.9f);
        camera.Target.Y -= size * (view == PortraitView::Head ? 0.16f : 0.72f);
    }
    const engine::Quat rotation = engine::Euler(6, 180 + 24, 0); // view from the front, a little to the side
    // The distance is a fixed multiple of the visible height, so small and large figures appear in
    // the same perspective.
    camera.Position = camera.Target - rotation * engine::Forward * (camera.Height * 3.2f);
    // Turned together with the camera, so the light falls from the same side of the picture as in
    // DrawThings, whose camera is not turned.
    camera.Sun = rotation * Vec3{-0.62f, 0.66f, -0.5f};
    camera.SunColor = {1.3f, 1.14f, 0.92f, 1};
    camera.Ambient = {0.58f, 0.58f, 0.68f, 1};
    camera.Outline = camera.Height * 0.06f;
    return DrawFigures(WithHeldModels(posed, heldModels), camera, width, height)
        .Outlined(float(std::min(width, height)) / 44, {20, 22, 34});
}

namespace {

// Position of a weapon in its picture: alone, or above or below a second weapon.
enum class WeaponLayout { Alone, Above, Below };

// Turns a weapon so that its broadest side is visible and its muzzle points to the upper right. Of two long weapons,
// the second points in the opposite direction.
Matrix WeaponRotation(const Bounds& own, WeaponLayout layout)
{
    const Vec3 size = own.Max - own.Min;
    // A weapon of 0.1 × 0.3 × 1 m is neither flat nor round and gets a quarter turn that lays its
    // length across the picture. One of 0.8 × 0.1 × 0.8 m is flat and is tipped up. If both tests
    // hold, round wins.
    const bool isFlat = size.Y < 0.7f * std::min(size.X, size.Z), isRound = size.Z < 0.8f * std::max(size.X, size.Y);
    // A single weapon rises steeply to fill the square; two in one picture lie flatter, to fit
    // above each other.
    const float sign = layout == WeaponLayout::Below ? -1 : 1, steep = layout == WeaponLayout::Alone ? 40 : 12;
    const engine::Quat side = isRound  ? engine::Euler(0, 180, 0)
                              : isFlat ? engine::Euler(-90, 0, 0)
                                       : engine::Euler(0, 90 * sign, 0);
    const float roll = isRound ? -8.f : isFlat ? -45.f : steep * sign;
    // The rightmost turn applies first: `side` shows the broad side, the roll then slants it
    // within the picture, and the last turn adds some depth. Another order would tilt around the
    // wrong axes.
    const engine::Quat rotation = engine::Euler(isRound ? 10.f : -14.f, (isRound ? 24.f : 16.f) * sign, 0) *
                                  engine::AngleAxis(roll, engine::Forward) * side;
    return Matrix::Of({}, rotation);
}

// Uses the model's own axes, so it must get bounds measured before WeaponRotation is applied.
bool IsLong(const Bounds& own)
{
    const Vec3 size = own.Max - own.Min;
    return size.Z > 1.25f * std::max(size.X, size.Y);
}

// Draws one or more things into one picture. Two long ones are stacked; otherwise they share the
// same centre.
Picture DrawThings(std::span<const ModelData> things, int width, int height)
{
    std::vector<PosedModel> posed;
    for (const ModelData& thing : things) posed.push_back(PoseModel(thing, ""));
    const bool areBothLong = posed.size() == 2 && IsLong(BoundsOf(posed[0])) && IsLong(BoundsOf(posed[1]));
    Bounds all;
    float below = 0;
    for (PosedModel& model : posed) {
        const bool isFirst = &model == &posed.front();
        model.Transform = WeaponRotation(BoundsOf(model), !areBothLong ? WeaponLayout::Alone
                                                          : isFirst    ? WeaponLayout::Above
                                                                       : WeaponLayout::Below);
        const Bounds there = BoundsOf(model, -1, model.Transform);
        // Zero height switches off the stacking, so `below` stays 0 for things that are not a long
        // pair.
        const float high = areBothLong ? there.Max.Y - there.Min.Y : 0;
        const Vec3 middle = (there.Min + there.Max) * 0.5f;
        // Centres the thing, then hangs it under the earlier ones. The shift in z keeps things
        // that share a centre from cutting into each other.
        model.Transform.Position += Vec3{-middle.X, -middle.Y - below - high / 2, isFirst ? 0.f : 2.f};
        // Repeats the shift in x and y, as `there` was measured before it; z does not matter for
        // the frame.
        all.Add(there.Min - middle - Vec3{0, below + high / 2, 0});
        all.Add(there.Max - middle - Vec3{0, below + high / 2, 0});
        // Lets a pair overlap by 8 %: if both are 0.5 high, the first ends at -0.5 and the second
        // begins at -0.46.
        below += high * 0.92f;
    }
    PictureCamera camera;
    // Without perspective, the shift in z does not make the second thing look smaller.
    camera.IsOrthographic = true;
    camera.Target = {0, (all.Min.Y + all.Max.Y) * 0.5f, 0};
    camera.Position = camera.Target - engine::Forward * 10;
    camera.Height = std::max(all.Max.Y - all.Min.Y, (all.Max.X - all.Min.X) * float(height) / float(width)) * 1.1f;
    camera.Sun = {-0.62f, 0.66f, -0.5f};
    camera.SunColor = {1.3f, 1.14f, 0.92f, 1};
    camera.Ambient = {0.62f, 0.62f, 0.7f, 1};
    camera.Outline = camera.Height * 0.06f;
    return DrawFigures(posed, camera, width, height).Outlined(float(width) / 32, {20, 22, 34});
}

constexpr float PortraitScale = 1.5f; // pixels per unit of the user interface, as for SVG pictures

// A portrait that is not drawn yet.
struct PendingPortrait {
    std::string Name;
    int Width, Height; // size of the portrait in the user interface
    // Takes a size in pixels, not in units of the user interface. It runs later and possibly on
    // another thread, so it must hold copies of what it needs, apart from the ModelSource.
    std::function<Picture(int width, int height)> Draw;
};

// Marks the picture of a fragment: draws a puzzle piece over its corner.
Picture WithPuzzlePiece(Picture whole, const Picture& piece)
{
    whole.Draw(piece, 0, 0);
    return whole;
}

// Lists what the package needs without drawing any of it. Figures without a model are left out
// silently. Callers check HasPortraits first, so a package that passes the tests for the other
// three below is Icon_Prop.
std::vector<PendingPortrait> ListPortraits(Job& job, const std::string& package, const ModelSource& source)
{
    std::vector<PendingPortrait> wanted;
    const auto portrait = [&](const std::string& name, const std::string& figure, PortraitView view, int width,
                              int height) {
        if (!source.Has(figure)) return;
        // `source` is held by reference and must outlive the list; the rest is copied, because the
        // arguments are gone when the function runs.
        wanted.push_back({name, width, height, [=, &source](int wide, int high) {
                              const auto heldModels =
                                  view == PortraitView::Head ? std::vector<ModelData>() : source.HeldModels(figure);
                              return DrawPortrait(source.Model(figure, "Idle", true), "Idle", heldModels, view, wide,
                                                  high);
                          }});
    };
    if (package == "Icon_Monster") {
        for (const game::DRMonsterBase* monster : Table<game::DRMonsterBase>(job)) {
            const std::string name = "icon_monster_" + std::to_string(monster->Id) + "_01";
            portrait(name, monster->AssetName, PortraitView::Head, 96, 96);
            portrait(name + "_t", monster->AssetName, PortraitView::Bust, 200, 200);
            portrait(name + "_gk", monster->AssetName, PortraitView::FullBody, 120, 150);
        }
        return wanted;
    }
    const auto growth = ReadQuietly<Growth>(job, "tables/growth.json");
    for (const game::DRNewRoleBase* role : Table<game::DRNewRoleBase>(job)) {
        const std::string id = std::to_string(role->Id), figure = "Role" + id;
        if (package == "Icon_Role") {
            portrait("icon_role_" + id + "1", figure, PortraitView::Head, 96, 96);
            portrait("img_role_" + id + "1", figure, PortraitView::Bust, 144, 200);
            portrait("role_HalfIcon_" + id + "1", figure, PortraitView::Bust, 400,
                     320); // wide enough for all weapons
            continue;
        }
        std::vector<std::string> things; // names of the hero's weapons
        if (growth.Has(role->Id)) {
            for (const int hand : growth.Get(role->Id).Weapon.Hands)
                things.push_back("Weapon" + std::to_string(hand));
        }
        // A design that holds two or more things replaces the list from the growth table, so the
        // picture shows them together.
        if (source.Designs.Has(figure) && source.Designs.Get(figure).holds.size() > 1)
            things = source.Designs.Get(figure).holds;
        // One weapon without a model is enough to leave the hero without pictures in Icon_Equip
        // and Icon_Prop.
        if (things.empty() ||
            !std::all_of(things.begin(), things.end(), [&](auto& item) { return source.Has(item); }))
            continue;
        // Copies `things`, which ends with this turn of the loop, long before the drawing.
        const auto weapon = [&source, things](int star, int width, int height) {
            std::vector<ModelData> models;
            for (const std::string& thing : things) models.push_back(source.Weapon(thing, star));
            return DrawThings(models, width, height);
        };
        if (package == "Icon_Equip") {
            for (int star = 0; star <= MaxStar; ++star) {
                wanted.push_back({engine::Format("icon_piece_weapon_{0}_{1}", role->RoleWeapon, star), 96, 96,
                                  [=](int width, int height) { return weapon(star, width, height); }});
            }
            continue;
        }
        const Picture piece = ReadSheetPicture("piece", job.Read("ui/signs/piece.svg")).Image;
        portrait("icon_piece_role_" + id, figure, PortraitView::Head, 96, 96);
        // The call above adds nothing if the hero has no model. Without this test, the last entry
        // of an earlier hero would get a second puzzle piece.
        if (!wanted.empty() && wanted.back().Name == "icon_piece_role_" + id)
            wanted.back().Draw = [draw = wanted.back().Draw, piece](int w, int h) {
                return WithPuzzlePiece(draw(w, h), piece);
            };
        wanted.push_back({"icon_piece_weapon_" + id + "1", 96, 96,
                          [=](int w, int h) { return WithPuzzlePiece(weapon(0, w, h), piece); }});
    }
    return wanted;
}

bool HasPortraits(std::string_view package)
{
    constexpr std::string_view Drawn[] = {"Icon_Role", "Icon_Monster", "Icon_Equip", "Icon_Prop"};
    return Contains(Drawn, package);
}

}

// Reads the designs and tables but renders nothing, so it costs far less than AddPortraits.
NameSet PortraitNames(Job& job, const std::string& package)
{
    NameSet names;
    if (!HasPortraits(package)) return names;
    const ModelSource source(job);
    for (const PendingPortrait& portrait : ListPortraits(job, package, source)) names.insert(portrait.Name);
    return names;
}

// Adds the portraits that `pictures` does not contain yet. The job is used only on the calling
// thread; the tasks work with the source and their own copies.
void AddPortraits(Job& job, const std::string& package, std::vector<SheetPicture>& pictures)
{
    if (!HasPortraits(package)) return;
    const ModelSource source(job);
    // Without designs, or with errors in the motions, the package gets no portraits.
    if (source.Designs.IsEmpty() || !source.Scripts.CheckMotions().empty()) return;
    std::vector<std::future<SheetPicture>> drawn;
    for (const PendingPortrait& portrait : ListPortraits(job, package, source)) {
        const auto isFound = [&](const SheetPicture& picture) { return picture.Name == portrait.Name; };
        // A picture that is already there wins over a drawn one of the same name.
        if (std::any_of(pictures.begin(), pictures.end(), isFound)) continue;
        // Copies the portrait, as the list ends with the loop while tasks may still run. If one of
        // them throws, the destructors of the other futures wait for their threads before `source`
        // is destroyed.
        drawn.push_back(std::async(std::launch::async, [portrait] {
            return SheetPicture{portrait.Name,
                                portrait.Draw(int(float(portrait.Width) * PortraitScale),
                                              int(float(portrait.Height) * PortraitScale)),
                                float(portrait.Width), float(portrait.Height)};
        }));
    }
    // Collects in list order, so the order of the pictures does not depend on which thread ends
    // first.
    for (auto& picture : drawn) pictures.push_back(picture.get());
}

namespace {

// Draws each figure on a tile of its own, in parallel, then sets the tiles in lines from left to
// right. Both variants use the same sizes and order, so a silhouette is at the same place as its
// figure on the other sheet.
Picture DrawSheet(const ModelSource& source, bool areSilhouettes)
{
    constexpr float PixelsForMetre = 62;
    constexpr int Wide = 1440;
    // The game shows these models larger than they are.
    static constexpr std::pair<std::string_view, float> Enlarged[] = {
        {"IronRam", 1.7f}, {"RocketRam", 1.7f}, {"ZB_Skeleton", 1.3f}};
    struct Tile {
        Picture Image;
        int Row;
    };
    std::vector<std::future<Tile>> tiles;
    for (const auto& [name, design] : source.Designs) {
        // Things get no tile of their own; they appear in the hands of the figures that hold them.
        if (design.plan == figures::BodyPlan::thing) continue;
        tiles.push_back(std::async(std::launch::async, [&source, name, design, areSilhouettes] {
            const char* clip = design.IsPerson() ? "AimIdle" : "Walk";
            const ModelData figure = source.Model(name, clip);
            const auto heldModels = source.HeldModels(name);
            const PosedModel posed = PoseModel(figure, clip);
            const Bounds body = BoundsOf(posed);
            // The largest extent with a margin of 30 % makes a square that holds the figure from
            // this slanted view. A figure of 2 m gets 2.6 m, or 161 pixels.
            const float metres =
                std::max({body.Max.Y - body.Min.Y, body.Max.X - body.Min.X, body.Max.Z - body.Min.Z}) * 1.3f;
            int size = int(metres * PixelsForMetre);
            PictureCamera camera;
            camera.Target = (body.Min + body.Max) * 0.5f;
            const engine::Quat rotation = engine::Euler(52, 180 + 28, 0);
            camera.Position = camera.Target - rotation * engine::Forward * 20;
            camera.Height = metres;
            camera.Sun = rotation * Vec3{-0.5f, 0.8f, -0.35f};
            for (const auto& [large, factor] : Enlarged) {
                // Only the pixels grow, not the visible metres, so the figure itself appears
                // larger: 161 pixels become 273 with a factor of 1.7.
                if (name == large) size = int(float(size) * factor);
            }
            camera.IsSilhouette = areSilhouettes;
            camera.Outline = !areSilhouettes && design.IsPerson() ? 0.15f : 0;
            // The row number groups the tiles: people first, then figures of a crowd, then the
            // others.
            return Tile{DrawFigures(WithHeldModels(posed, heldModels), camera, size, size), design.IsPerson() ? 0
                                                                                            : design.crowd    ? 1
                                                                                                              : 2};
        }));
    }
    std::vector<Tile> drawn;
    for (auto& tile : tiles) drawn.push_back(tile.get());
    // Stable, so figures within a group keep the order of the designs and the sheet looks the same
    // on every run.
    std::stable_sort(drawn.begin(), drawn.end(), [](const Tile& a, const Tile& b) { return a.Row < b.Row; });

    struct Spot {
        int X, Y;
    };
    std::vector<Spot> spots;
    int x = 0, y = 0, high = 0, row = 0;
    for (const Tile& tile : drawn) {
        // Starts a new line when the tile does not fit or a new group begins. If the first tile is
        // not a person, this adds a height of 0 and does no harm.
        if (x + tile.Image.Width > Wide || tile.Row != row) {
            y += high;
            x = high = 0;
        }
        row = tile.Row;
        spots.push_back({x, y});
        x += tile.Image.Width;
        high = std::max(high, tile.Image.Height);
    }
    // `y` is the top of the last line, so its height is still to be added.
    Picture sheet(Wide, y + high,
                  areSilhouettes ? std::array<uint8_t, 4>{255, 255, 255, 255}
                                 : std::array<uint8_t, 4>{0x4A, 0x53, 0x61, 255});
    for (size_t i = 0; i < drawn.size(); ++i) sheet.Draw(drawn[i].Image, spots[i].X, spots[i].Y);
    return sheet;
}

}

// Both sheets share one source, so the designs and handmade models are read from the job only
// once.
void DrawAllFigures(Job& job)
{
    const ModelSource source(job);
    job.Write("figures.png", DrawSheet(source, false).Png());
    job.Write("shapes.png", DrawSheet(source, true).Png());
}

}
