#pragma once
#include "engine/base/fields.h"
#include "engine/motion/model.h"
#include "pack/job.h"

#include <filesystem>
#include <map>
#include <span>

// Figures are made from one line each: tapered shapes on bones, moved by formulas.
namespace pack::figures {

using engine::Color;
using engine::Matrix;
using engine::ModelData;
using engine::Quat;
using engine::Vec2;
using engine::Vec3;

enum class Plan { human, brute, spider, worm, machine, thing }; // a thing (weapon, prop) moves only as its parts say
constexpr std::array<std::string_view, 6> EnumNames(Plan)
{
    return {"human", "brute", "spider", "worm", "machine", "thing"};
}

struct Figure {
    Plan plan = Plan::human;
    float height = 1.75f, bulk = 1, head = 1, arms = 1, hunch = 0; // metres; factors; degrees
    std::vector<Color> colours;                                    // main, dark, light
    std::vector<std::string> gear;                                 // "saw*1.4" is a large one
    std::vector<std::string> holds;                                // things: in the right hand, in the left
    std::string motion;
    engine::OrderedMap<std::string, std::string> clips; // other motions for single clips
    int legs = 8;
    bool tail = false, crowd = false;
    int star = 0; // of a weapon; its parts say what comes with them

    bool IsPerson() const; // moves like a hero; the others are dead
    bool Has(std::string_view piece) const;
    void Fields(engine::Archive& a);
};

inline const std::string LinesFile = "models/figures.json";
using Lines = engine::OrderedMap<std::string, Figure>;

// Those that somebody made by hand win over their lines: names and files.
std::map<std::string, std::string> MadeByHand(Job& job);

struct Gear {
    std::string_view Name;
    float Size;
};
Gear ReadGear(std::string_view written); // its size is 0 if that is no number

std::span<const std::string_view> MotionNames();

// A mistake in one of the texts below, with its place.
struct TextError : std::runtime_error {
    TextError(std::string file, int line, const std::string& text)
        : std::runtime_error(text), File(std::move(file)), Line(line)
    {}
    std::string File;
    int Line;
};

// How figures move, and what they wear and carry: content/models/README.md says how it is written.
struct Texts {
    std::string Heroes, Giants, Crowd; // motions
    std::string Body, Gear, Weapons;   // parts

    using Text = std::string Texts::*;
    static const char* FileOf(Text text);
    static Texts Read(Job& job);
    static Texts Read(const std::filesystem::path& content);
    std::vector<TextError> CheckMotions() const;
};
bool IsGear(const Figure& figure, const Texts& texts, std::string_view piece); // something that it can wear, or be

// Bones, meshes and clips; or just the one clip that is asked for.
ModelData BuildFigure(const std::string& name, const Figure& figure, const Texts& texts,
                      std::string_view onlyClip = {});
void AddMotions(ModelData& model, const Figure& figure, const Texts& texts, std::string_view onlyClip);

// glTF's x axis points the other way: it is mirrored here and nowhere else.
std::string WriteGltf(const ModelData& model); // binary form
ModelData ReadGltf(const std::string& bytes);  // either form; an error when it cannot be read

// What clips of these names do when their file does not say: loops and calls.
void AddUsualMarks(ModelData& model, bool isHero);

}
