#include "engine/base/ordered_map.h"
#include "engine/trees/definition.h"
#include "game/run/tasks.h"
#include "pack/job.h"

namespace pack {

using namespace engine;

namespace {
const Tasks& GameTasks()
{
    static const Tasks tasks = [] {
        Tasks all;
        game::RegisterTasks(all);
        return all;
    }();
    return tasks;
}
}

// Packs a behaviour tree and all files that it uses into one asset. The files stay unchanged, so that errors in the
// game can name their lines. Files in shared/ are checked with the trees that use them.
void PackTree(Job& job)
{
    const std::string folder = "trees/", ending = ".json";
    const std::string name = NameInFolder(folder, job.Source());
    if (name.starts_with("shared/")) return;
    OrderedMap<std::string, std::string> files;
    const auto read = [&](const std::string& file) -> std::optional<std::string> {
        if (!job.Has(folder + file + ending)) return std::nullopt;
        if (!files.Has(file)) files[file] = job.Read(folder + file + ending);
        return files[file];
    };
    std::vector<TreeProblem> problems;
    ReadTree(name, read, GameTasks(), problems);
    for (const TreeProblem& problem : problems) job.Error(folder + problem.File + ending, problem.Line, problem.Text);
    if (problems.empty()) job.Write("Trees/" + name + ".tree", WriteJson(files));
}

}
