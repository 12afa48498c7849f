/*
 * Turns the written design of a figure into a finished model. BuildFigure picks the colours, lets
 * the function for the body plan add bones and shapes, completes the mesh and then adds the
 * motions. The order matters, because mesh and motions both need the full list of bones. The small
 * functions read the design's gear list, and AddDefaultEvents fills in step events and looping for
 * finished clips.
 */
#include "engine/base/lists.h"
#include "pack/figures_body.h"

#include <algorithm>

namespace pack::figures {

namespace {
// A figure is a person if its motion is one of these; this decides its face and how its colours
// are used.
constexpr std::string_view Heroic[] = {"archer", "soldier", "heavy", "caster",
                                       "gunner", "fencer",  "guard", "trickster"};
}

bool FigureDesign::IsPerson() const { return engine::Contains(Heroic, motion); }

bool FigureDesign::Has(std::string_view piece) const
{
    // Compares the name without its factor, so "horn*2" counts as "horn".
    return std::any_of(gear.begin(), gear.end(), [&](const auto& item) { return ReadGear(item).Name == piece; });
}

Gear ReadGear(std::string_view written)
{
    // "horn*1.5" gives the name "horn" and the factor 1.5. Without a star the factor is 1.
    const size_t star = written.find('*');
    if (star == written.npos) return {written, 1};
    return {written.substr(0, star), engine::ToFloat(written.substr(star + 1))};
}

void FigureDesign::Fields(engine::Archive& a)
{
    a("plan", plan)("height", height)("bulk", bulk)("head", head)("arms", arms)("hunch", hunch)("colours", colors);
    a("gear", gear)("holds", holds)("motion", motion)("clips", clips)("legs", legs)("tail", tail)("crowd", crowd);
}

void AddDefaultEvents(ModelData& model, bool isHero)
{
    using engine::ClipData;
    for (ClipData& clip : model.Clips) {
        // A clip that brings its own events is left alone completely, so its `Loops` isn't changed
        // either.
        if (!clip.Events.empty()) continue;
        const auto is = [&](std::initializer_list<std::string_view> names) {
            return engine::Contains(names, clip.Name);
        };
        const auto call = [&](float share, const char* operation) {
            clip.Events.push_back({share * clip.Seconds, operation, "", 0, 0});
        };
        // The two steps lie half a clip apart. In a clip of 0.8 seconds they come at 0.016 and
        // 0.416 seconds.
        if (isHero && is({"Run", "AimF", "AimL", "AimR"})) {
            call(0.02f, "MoveStep1");
            call(0.52f, "MoveStep2");
        } else if (isHero && is({"AimB"})) {
            call(0.02f, "MoveBackStep1");
            call(0.52f, "MoveBackStep2");
        }
        // Finds the text anywhere in the name, so a clip called "IdleLong" loops as well, whereas
        // `is` needs the full name.
        const auto part = [&](std::string_view text) { return clip.Name.find(text) != std::string::npos; };
        clip.Loops = clip.Loops || part("Idle") || part("Run") || part("Walk") ||
                     is({"AimF", "AimB", "AimL", "AimR", "Descent"});
    }
}

ModelData BuildFigure(const std::string& name, const FigureDesign& figure, const Scripts& scripts,
                      std::string_view onlyClip)
{
    ModelData model;
    // The mesh has to exist before the builder is made, because its MeshBuilder is given the first
    // mesh.
    model.Meshes.push_back({name, "Figure", {}, {}});
    // The values follow the order of the fields in FigureBuilder. The seven empty braces are the
    // paints, which are set below and have to be ready before any shape is built.
    FigureBuilder builder{
        model, figure, scripts,      MeshBuilder(model.Meshes.front()), Biped::Of(figure), {}, {}, {}, {}, {},
        {},    {},     !figure.crowd};
    // Designs may list fewer than three colours; each missing one gets its default.
    const auto color = [&](size_t i, Paint fallback) {
        return i < figure.colors.size() ? ToPaint(figure.colors[i]) : fallback;
    };
    builder.Main = color(0, {160, 160, 160, 0});
    builder.Dark = color(1, {42, 47, 58, 0});
    builder.Light = color(2, {200, 200, 190, 0});
    if (figure.IsPerson()) { // heroes wear dark clothes with one bright colour
        builder.Skin = builder.Light;
        builder.Top = Shade(builder.Dark, 1.12f);
        builder.Legs = Shade(builder.Dark, 0.92f);
        builder.Boots = Mix(builder.Main, builder.Dark, 0.2f);
    } else {
        builder.Skin = builder.Main;
        builder.Top = builder.Light;
        builder.Legs = builder.Dark;
        builder.Boots = Shade(builder.Dark, 0.7f);
    }
    // People, brutes and machines all take the default branch and differ inside BuildBiped.
    switch (figure.plan) {
    case BodyPlan::spider: BuildCrawler(builder); break;
    case BodyPlan::worm: BuildWorm(builder); break;
    case BodyPlan::thing: BuildThing(builder); break;
    default: BuildBiped(builder); break;
    }
    std::vector<int> parts; // for each bone: number of its body part; the whole trunk is one part
    for (size_t i = 0; i < model.Bones.size(); ++i)
        parts.push_back(figure.plan != BodyPlan::thing && i <= size_t(Chest) ? 0 : int(i));
    // Needs one entry per bone, so it runs after the last bone was added. In a crawler, bones 0 to
    // 2 are thorax, rear and brow, which share part 0 like the trunk of a person.
    builder.Mesh.Finish(parts);
    AddMotions(model, figure, scripts, onlyClip);
    return model;
}

}
