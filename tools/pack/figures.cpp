/*
 * Makes the model files of figures and things, plus baked clips for figures that appear in crowds.
 * PackModels reads models/figures.json and starts one task per model; Make checks the design,
 * builds the model or takes a handmade one, and returns bytes and mistakes. The tasks do not touch
 * the Job: files are read before a task starts, and PackModels reports and writes when it collects
 * the results. A mistake in one figure therefore leaves the others unaffected.
 */
#include "pack/figures.h"

#include "engine/base/json.h"
#include "engine/base/lists.h"
#include "game/battle/enemies/baked_clips.h"
#include "pack/weapon_models.h"

#include <algorithm>
#include <future>
#include <map>

namespace pack {
// The definition below uses a qualified name, which C++ accepts only if the function was declared
// in its namespace before.
void PackModels(Job& job);
}

namespace pack::figures {

namespace {

// The result of one task. Model stays empty if the model could not be made, and Baked also if the
// figure is not for crowds.
struct PackedFigure {
    std::string Name, Model, Baked;
    std::vector<ScriptError> Mistakes;
};

// Collects all mistakes of a design instead of stopping at the first, so that they can be
// corrected together.
void CheckDesign(const std::string& name, const FigureDesign& figure, const Scripts& scripts, int line,
                 std::vector<ScriptError>& mistakes)
{
    const auto reportError = [&](const std::string& text) {
        mistakes.emplace_back(FiguresFile, line, name + ": " + text);
    };
    // Written as a negated condition so that a height that is not a number fails as well.
    if (!(figure.height > 0.1f && figure.height < 20)) reportError("height must be 0.1 to 20 metres");
    for (const std::string& piece : figure.gear) {
        const auto [gear, size] = ReadGear(piece);
        if (!IsGear(figure, scripts, gear))
            reportError(engine::Format("there is no gear \"{0}\"; see models/README.md", gear));
        // ReadGear gives size 0 if the text after the star is not a number, which this range
        // rejects too. "saw*1.4" passes with 1.4.
        if (!(size >= 0.3f && size <= 4)) reportError(engine::Format("{0}: the size must be 0.3 to 4", piece));
    }
    // A thing has no motions and no legs, so the remaining rules do not apply to it.
    if (figure.plan == BodyPlan::thing) return;
    if (!engine::Contains(MotionNames(), figure.motion))
        reportError(engine::Format("there is no motion \"{0}\"; allowed are {1}", figure.motion,
                                   engine::Join(MotionNames(), ", ")));
    if (figure.plan == BodyPlan::spider && (figure.legs < 4 || figure.legs > 8 || figure.legs % 2))
        reportError("legs must be 4, 6 or 8");
}

// Makes the model of a figure: from its file `handmade`, if that is not empty, or from its line in figures.json.
PackedFigure Make(const std::string& name, const FigureDesign& figure, const Scripts& scripts, int line,
                  const std::string& file, const std::string& handmade)
{
    PackedFigure made{name, {}, {}, {}};
    const auto reportError = [&](const std::string& text) {
        // The callers' texts bring their own separator, so a message reads "wolf (models/wolf.glb)
        // lacks clip Run" or "wolf: ...".
        made.Mistakes.emplace_back(FiguresFile, line, name + (handmade.empty() ? "" : " (" + file + ")") + text);
    };
    // An exception that left this function would come out of get() in PackModels and end the
    // packing of all models. Here it becomes a mistake of this figure.
    try {
        if (handmade.empty()) CheckDesign(name, figure, scripts, line, made.Mistakes);
        // BuildFigure relies on a valid design, so nothing is built after a mistake.
        if (!made.Mistakes.empty()) return made;
        // A handmade model without a motion, such as one with no line in figures.json, has nothing
        // to be compared with; `built` then stays empty and the loops below find nothing missing.
        const bool hasMotion = handmade.empty() || !figure.motion.empty(); // the model needs the clips of its motion
        const ModelData built = hasMotion ? BuildFigure(name, figure, scripts) : ModelData();
        // Limits the number of vertices in the model's mesh, because a frame can show hundreds of figures.
        if (handmade.empty() && !built.Meshes.empty()) {
            const int corners = int(built.Meshes.front().Vertices.size());
            // Crowd comes first: a person in a crowd may have 600 vertices, not 1500. Too many
            // vertices are reported, but the model is still made.
            const int max = figure.crowd ? 600 : figure.IsPerson() ? 1500 : 3000;
            if (corners > max) reportError(engine::Format(": {0} vertices; at most {1} are allowed", corners, max));
        }
        // A built figure is written as glTF and read back, so both kinds of models come from the
        // same reader and the steps below need no distinction.
        ModelData model = ReadGltf(handmade.empty() ? WriteGltf(built) : handmade);
        if (!handmade.empty()) {
            std::vector<std::string> missing;
            // The figure built from the design serves as the list of what the handmade model must
            // contain.
            for (const engine::ClipData& clip : built.Clips) {
                if (!model.FindClip(clip.Name)) missing.push_back("clip " + clip.Name);
            }
            for (const engine::BoneData& bone : built.Bones) {
                // A handmade model may omit the bones of cloth; a handmade crowd figure may omit any bone.
                const bool isOptional = bone.Name.starts_with("Cloth") || figure.crowd;
                if (!isOptional && model.FindBone(bone.Name) < 0) missing.push_back("bone " + bone.Name);
            }
            if (!missing.empty()) reportError(" lacks " + engine::Join(missing, ", "));
        }
        // Must come before WriteModel and BakeClips, so that both work on the clips with their
        // events.
        AddDefaultEvents(model, figure.IsPerson());
        model.HeldModels = figure.holds;
        made.Model = engine::WriteModel(model);
        if (figure.crowd) made.Baked = game::WriteBytesData(game::BakeClips(model, name));
    } catch (const ScriptError& error) {
        made.Mistakes.push_back(error);
    } catch (const std::exception& error) {
        reportError(std::string(": ") + error.what());
    }
    return made;
}

}

}

std::map<std::string, std::string> pack::figures::FindHandmadeModels(Job& job)
{
    std::map<std::string, std::string> files;
    // If a name has both files, the .gltf file is used, because it comes second and replaces the
    // entry.
    for (const char* ending : {".glb", ".gltf"}) {
        for (const std::string& file : job.List("models", ending)) files[Stem(file)] = file;
    }
    return files;
}

// Packs all models: figures and things from figures.json, and models made by hand.
void pack::PackModels(Job& job)
{
    using namespace figures;
    const std::string& figuresFile = FiguresFile;
    std::map<std::string, std::string> handmade = FindHandmadeModels(job);
    // The tasks use this object by reference. It is declared before `figures`, so it is destroyed
    // after the futures, whose destructors wait for their tasks.
    const Scripts scripts = Scripts::Read(job);
    const auto mistakes = scripts.CheckMotions();
    const auto reportError = [&](const ScriptError& mistake) {
        job.Error(mistake.File, mistake.Line, mistake.what());
    };
    std::for_each(mistakes.begin(), mistakes.end(), reportError);
    // The scripts are shared by the figures, so none is started while their motions have mistakes.
    if (!mistakes.empty()) return;
    std::vector<std::future<PackedFigure>> figures;
    const auto start = [&](const std::string& name, const FigureDesign& figure, int line) {
        const auto found = handmade.find(name);
        const std::string file = found == handmade.end() ? "" : found->second;
        const std::string bytes = file.empty() ? "" : job.Read(file);
        // std::async copies the arguments except the scripts, so the caller may change `figure`
        // right after the call, as the loop over the stars does.
        figures.push_back(std::async(std::launch::async, Make, name, figure, std::cref(scripts), line, file, bytes));
        // What remains in the map are models without a line in figures.json. The loop that starts
        // those ends only because this line removes them.
        if (found != handmade.end()) handmade.erase(found);
    };
    try {
        const engine::Json json = engine::ParseJson(job.Read(figuresFile));
        for (const auto& [name, line] : json.Members) {
            FigureDesign figure;
            std::vector<engine::Problem> problems;
            ReadJson(line, figure, engine::FieldCheck::Known, &problems);
            for (const engine::Problem& problem : problems)
                job.Error(figuresFile, problem.Line, name + ": " + problem.Text);
            for (const std::string& thing : figure.holds) {
                // The thing may be another line of the file or a handmade model. Handmade models
                // that were already started are gone from the map, but they have a line and are
                // found there.
                if (!thing.empty() && !json.Find(thing) && !handmade.contains(thing))
                    job.Error(figuresFile, line.Line, engine::Format("{0}: there is no {1} to hold", name, thing));
            }
            if (!problems.empty()) continue;
            start(name, figure, line.Line);
            // Weapons get further models for some numbers of stars, named with the number at the
            // end: for 3 stars, "Axe" becomes "Axe3". A handmade model of that name is used here
            // as well.
            if (!job.Has("objects/Weapon/" + name + ".json")) continue;
            for (const int star : StarsWithNewModels) {
                figure.star = star;
                start(name + std::to_string(star), figure, line.Line);
            }
        }
    } catch (const engine::JsonError& error) {
        job.Error(figuresFile, error.Line, error.what());
    }
    while (!handmade.empty()) start(std::string(handmade.begin()->first), {}, 0);
    // Collects the results in the order in which the tasks were started, so errors appear in the
    // same order in each run, whichever task ends first.
    for (auto& figure : figures) {
        const PackedFigure made = figure.get();
        std::for_each(made.Mistakes.begin(), made.Mistakes.end(), reportError);
        if (!made.Model.empty()) job.Write("Models/" + made.Name + ".model", made.Model);
        if (!made.Baked.empty()) job.Write("Animations/AnimaData/EnemyBakeData/" + made.Name + ".bytes", made.Baked);
    }
}
