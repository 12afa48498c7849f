#pragma once
#include "engine/base/fields.h"
#include "engine/motion/model.h"
#include "pack/job.h"

#include <filesystem>
#include <map>
#include <span>

// Makes a figure (a model with bones and motions) from one line of text. Its body consists of simple tapered shapes.
namespace pack::figures {

using engine::Color;
using engine::Matrix;
using engine::ModelData;
using engine::Quat;
using engine::Vec2;
using engine::Vec3;

enum class BodyPlan { human, brute, spider, worm, machine, thing }; // thing: a weapon or prop without motions
constexpr std::array<std::string_view, 6> EnumNames(BodyPlan)
{
    return {"human", "brute", "spider", "worm", "machine", "thing"};
}

// A figure as its line in figures.json describes it.
struct FigureDesign {
    BodyPlan plan = BodyPlan::human;
    float height = 1.75f, bulk = 1, head = 1, arms = 1, hunch = 0; // height: metres; hunch: degrees; others: factors
    std::vector<Color> colors;                                     // main, dark and light colour of the figure
    std::vector<std::string> gear;  // names of gear; "saw*1.4": a saw 1.4 times as large
    std::vector<std::string> holds; // things in the figure's right and left hand
    std::string motion;
    engine::OrderedMap<std::string, std::string> clips; // for single clips: the motion to use instead of `motion`
    int legs = 8;
    bool tail = false, crowd = false;
    int star = 0; // stars of a weapon; some parts depend on them

    bool IsPerson() const; // true: moves like a living person
    bool Has(std::string_view piece) const;
    void Fields(engine::Archive& a);
};

inline const std::string FiguresFile = "models/figures.json";
using FigureDesigns = engine::OrderedMap<std::string, FigureDesign>;

// Returns the files of models that were made by hand, by name. They replace the figures of the same name.
std::map<std::string, std::string> FindHandmadeModels(Job& job);

struct Gear {
    std::string_view Name;
    float Size;
};
Gear ReadGear(std::string_view written); // reads gear like "saw*1.4"; size 0: not a number

std::span<const std::string_view> MotionNames();

// An error in a script that describes motions, clothes or weapons.
struct ScriptError : std::runtime_error {
    ScriptError(std::string file, int line, const std::string& text)
        : std::runtime_error(text), File(std::move(file)), Line(line)
    {}
    std::string File;
    int Line;
};

// The scripts that describe motions, clothes and weapons: text files, see content/models/README.md.
struct Scripts {
    std::string Heroes, Giants, Crowd; // motions
    std::string Body, Gear, Weapons;   // parts of bodies, clothes and weapons

    using Script = std::string Scripts::*;
    static const char* FileOf(Script script);
    static Scripts Read(Job& job);
    static Scripts Read(const std::filesystem::path& content);
    std::vector<ScriptError> CheckMotions() const;
};
// true: the figure can use `piece`
bool IsGear(const FigureDesign& figure, const Scripts& scripts, std::string_view piece);

// Returns a model with bones, meshes and clips. `onlyClip`: the only clip to make; empty: all.
ModelData BuildFigure(const std::string& name, const FigureDesign& figure, const Scripts& scripts,
                      std::string_view onlyClip = {});
void AddMotions(ModelData& model, const FigureDesign& figure, const Scripts& scripts, std::string_view onlyClip);

// WriteGltf and ReadGltf reverse the x axis, because it points in the opposite direction in glTF files.
std::string WriteGltf(const ModelData& model); // returns a file in binary form
ModelData ReadGltf(const std::string& bytes);  // accepts text or binary form; throws if the file cannot be read

// Adds events, such as the sounds of steps, to clips without events, and makes some of these clips loop. The name of
// a clip decides what is added.
void AddDefaultEvents(ModelData& model, bool isHero);

}
