/*
 * Checks the JSON fields of components against the registered classes and against the files and
 * tables they refer to. CheckComponent first finds the class, then reads the fields into a new
 * object to collect problems, and last walks all values with CheckFiles, which hands numbers to
 * CheckIds. HasField and DescribeComponents instead write a newly made component as JSON, so they
 * see just the fields that WriteJson puts out.
 */
#include "pack/components.h"

#include "engine/base/fields.h"
#include "engine/base/registry.h"
#include "engine/world/object.h"
#include "game/run/components.h"
#include "pack/effects.h"
#include "pack/pieces.h"
#include "pack/unreadable.h"

#include <set>

namespace pack {

using namespace engine;

namespace {

const Registry<Component>& Classes()
{
    // Built on the first call and kept, so components are registered once for all checks.
    static const Registry<Component> classes(game::RegisterComponents);
    return classes;
}

// Checks the ids of effects and sounds in fields like "HitEffectId", "SoundIds" or "damageSoundId1": they must exist.
// 0: no effect or sound.
void CheckIds(Job& job, const std::string& file, const std::string& numbered, const Json& value)
{
    constexpr std::pair<std::string_view, const char*> tables[] = {{"EffectId", "effects/game.tsv"},
                                                                   {"EffecID", "effects/game.tsv"},
                                                                   {"Effect", "effects/game.tsv"},
                                                                   {"SoundId", "sounds/game.tsv"},
                                                                   {"Sound", "sounds/game.tsv"}};
    // Cuts trailing digits from 1 to 3: "damageSoundId1" becomes "damageSoundId". A name like
    // "SoundId4" keeps its digit, matches no ending and is not checked.
    const std::string field = numbered.substr(0, numbered.find_last_not_of("123") + 1);
    for (const auto& [ending, table] : tables) {
        if (!field.ends_with(ending) && !field.ends_with(std::string(ending) + "s")) continue;
        const int id = ToInt(value.Text);
        bool isFound = id == 0;
        EachLine(job, table, [&](const Line& line) {
            // One cell can list several ids, so a row matches if any of them is the wanted one.
            for (const ListedId& listedId : ReadIds(line.Cell(1))) isFound |= listedId.Id == id;
        });
        if (!isFound) job.Error(file, value.Line, Format("{0}: no row {1} in {2}", field, id, table));
    }
}

// Checks that the files exist that a component's fields refer to: trees, styles, models and controllers.
void CheckFiles(Job& job, const std::string& file, const std::string& field, const Json& value)
{
    // Members without a name take over the name of the field around them, so each number in a
    // "SoundIds" list is checked as "SoundIds".
    for (const auto& [name, member] : value.Members) CheckFiles(job, file, name.empty() ? field : name, member);
    if (value.Kind == engine::JsonKind::Number) CheckIds(job, file, field, value);
    if (value.Kind != engine::JsonKind::Text || value.Text.empty()) return;
    const auto need = [&](const std::string& needed) {
        if (!job.Has(needed)) job.Error(file, value.Line, Format("{0}: there is no {1}", field, needed));
    };
    static const std::set<std::string_view> presets{"styleScenes", "customStyle", "weathers", "vcamSetting",
                                                    "ambient"};
    // The prefix is cut off and replaced: "Trees/Guard" needs "trees/Guard.json".
    if (value.Text.starts_with("Trees/")) need("trees/" + value.Text.substr(6) + ".json");
    if (presets.contains(field)) need("scenes/styles/" + value.Text + ".json");
    if (field.ends_with("Mesh") || field.ends_with("Meshs")) {
        // A text with this prefix that names no known piece still gets a second chance as a model.
        const bool isPiece = value.Text.starts_with("Pieces/") && FindPiece(value.Text.substr(7));
        if (!isPiece && !HasModel(job, value.Text))
            job.Error(file, value.Line, Format("{0}: there is no piece or figure {1}", field, value.Text));
    }
    if (field == "controller") need("models/" + value.Text + ".json");
    if (field == "film") need("timelines/" + value.Text + ".json");
}

}

// "Door#2" gives "Door". Without '#', find returns npos and substr keeps the whole name.
std::string ClassOf(const std::string& component) { return component.substr(0, component.find('#')); }

void CheckComponent(Job& job, const std::string& file, const std::string& component, const Json& fields)
{
    const std::string name = ClassOf(component);
    // Leaves before Make is called with a name that the registry does not have.
    if (!Classes().Has(name)) return job.Error(file, fields.Line, Format("there is no component {0}", name));
    std::vector<Problem> problems;
    // The object that is filled here is thrown away; only the collected problems matter.
    ReadJson(fields, *Classes().Make(name), FieldCheck::Known, &problems);
    for (const Problem& problem : problems)
        job.Error(file, problem.Line, Format("{0}: {1}", component, problem.Text));
    CheckFiles(job, file, "", fields);
}

bool HasField(const std::string& component, const std::string& field)
{
    if (!Classes().Has(ClassOf(component))) return false;
    return ParseJson(WriteJson(*Classes().Make(ClassOf(component)))).Find(field) != nullptr;
}

std::string DescribeComponents()
{
    std::string all;
    // Each line is the class name directly followed by the JSON of a newly made object.
    for (const std::string& name : Classes().Names()) all += name + WriteJson(*Classes().Make(name)) + "\n";
    return all;
}

bool HasModel(Job& job, const std::string& model)
{
    // Model files are tried first, so the figures are parsed only for names without a file of
    // their own.
    if (job.Has("models/" + model + ".glb") || job.Has("models/" + model + ".gltf")) return true;
    if (!job.Has("models/figures.json")) return false;
    try {
        return ParseFile(job, "models/figures.json").Find(model) != nullptr;
    } catch (const Unreadable&) { // the job that packs the figures reports this error
        // Answering true keeps callers from adding a misleading "not found" error for each model
        // while the figures can't be read.
        return true;
    }
}

}
