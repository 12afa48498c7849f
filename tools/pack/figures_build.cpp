#include "engine/base/lists.h"
#include "pack/figures_body.h"

#include <algorithm>

namespace pack::figures {

namespace {
constexpr std::string_view Heroic[] = {"archer", "soldier", "heavy", "caster",
                                       "gunner", "fencer",  "guard", "trickster"};
}

bool Figure::IsPerson() const { return engine::Contains(Heroic, motion); }

bool Figure::Has(std::string_view piece) const
{
    return std::any_of(gear.begin(), gear.end(), [&](const auto& item) { return ReadGear(item).Name == piece; });
}

Gear ReadGear(std::string_view written)
{
    const size_t star = written.find('*');
    if (star == written.npos) return {written, 1};
    return {written.substr(0, star), engine::ToFloat(written.substr(star + 1))};
}

void Figure::Fields(engine::Archive& a)
{
    a("plan", plan)("height", height)("bulk", bulk)("head", head)("arms", arms)("hunch", hunch)("colours", colours);
    a("gear", gear)("holds", holds)("motion", motion)("clips", clips)("legs", legs)("tail", tail)("crowd", crowd);
}

void AddDefaultMarks(ModelData& model, bool isHero)
{
    using engine::ClipData;
    for (ClipData& clip : model.Clips) {
        if (!clip.Events.empty()) continue;
        const auto is = [&](std::initializer_list<std::string_view> names) {
            return engine::Contains(names, clip.Name);
        };
        const auto call = [&](float share, const char* operation) {
            clip.Events.push_back({share * clip.Seconds, operation, "", 0, 0});
        };
        if (isHero && is({"Run", "AimF", "AimL", "AimR"})) {
            call(0.02f, "MoveStep1");
            call(0.52f, "MoveStep2");
        } else if (isHero && is({"AimB"})) {
            call(0.02f, "MoveBackStep1");
            call(0.52f, "MoveBackStep2");
        }
        const auto part = [&](std::string_view text) { return clip.Name.find(text) != std::string::npos; };
        clip.Loops = clip.Loops || part("Idle") || part("Run") || part("Walk") ||
                     is({"AimF", "AimB", "AimL", "AimR", "Descent"});
    }
}

ModelData BuildFigure(const std::string& name, const Figure& line, const Texts& texts, std::string_view onlyClip)
{
    ModelData model;
    model.Meshes.push_back({name, "Figure", {}, {}});
    FigureBuilder s{model, line, texts,      MeshBuilder(model.Meshes.front()), Biped::Of(line), {}, {}, {}, {}, {},
                    {},    {},   !line.crowd};
    const auto colour = [&](size_t i, Paint fallback) {
        return i < line.colours.size() ? ToPaint(line.colours[i]) : fallback;
    };
    s.Main = colour(0, {160, 160, 160, 0});
    s.Dark = colour(1, {42, 47, 58, 0});
    s.Light = colour(2, {200, 200, 190, 0});
    if (line.IsPerson()) { // heroes wear dark clothes with one bright colour
        s.Skin = s.Light;
        s.Top = Shade(s.Dark, 1.12f);
        s.Legs = Shade(s.Dark, 0.92f);
        s.Boots = Mix(s.Main, s.Dark, 0.2f);
    } else {
        s.Skin = s.Main;
        s.Top = s.Light;
        s.Legs = s.Dark;
        s.Boots = Shade(s.Dark, 0.7f);
    }
    switch (line.plan) {
    case Plan::spider: BuildCrawler(s); break;
    case Plan::worm: BuildWorm(s); break;
    case Plan::thing: BuildThing(s); break;
    default: BuildBiped(s); break;
    }
    std::vector<int> parts; // for each bone: number of its body part; the whole trunk is one part
    for (size_t i = 0; i < model.Bones.size(); ++i)
        parts.push_back(line.plan != Plan::thing && i <= size_t(Chest) ? 0 : int(i));
    s.Shape.Finish(parts);
    AddMotions(model, line, texts, onlyClip);
    return model;
}

}
