#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

// Converts the files in content/ to the assets that the game loads. A rule names a folder and the function that packs
// a file in it; each call of this function is a job. The packer records what a job reads and runs the job again only
// when one of these files has changed. Jobs run in parallel, so they must not share writable variables.
namespace pack {

class Job {
public:
    virtual ~Job() = default;
    virtual const std::string& Source() const = 0;         // path of the job's file or folder in content/
    virtual std::string Read(const std::string& file) = 0; // path in content/; missing: reports an error, returns ""
    virtual bool Has(const std::string& file) = 0;
    // Returns the files in a folder and its subfolders with this ending, sorted.
    virtual std::vector<std::string> List(const std::string& folder, std::string_view ending) = 0;
    virtual void Write(const std::string& asset, std::string_view bytes) = 0;           // path in Assets/GameMain/
    virtual void Error(const std::string& file, int line, const std::string& text) = 0; // `line` 0: the whole file
};

// Returns a file's name without folder and ending: "Role1001" for "models/hands/Role1001.glb".
inline std::string Stem(const std::string& file)
{
    const size_t begin = file.rfind('/') + 1;
    return file.substr(begin, file.rfind('.') - begin);
}

// Returns a file's path in `folder`, without ending: "Enemy/Doctor" for "objects/Enemy/Doctor.json" in "objects/".
inline std::string NameInFolder(std::string_view folder, const std::string& file)
{
    return file.substr(folder.size(), file.rfind('.') - folder.size());
}

// A line of a .tsv file. Its first cell is empty, the second has index 1.
struct Line {
    int Number;
    std::string_view Text;
    std::vector<std::string_view> Columns, Cells;

    std::string_view Cell(size_t i) const; // throws if the cell is empty
    std::string_view OptionalCell(size_t i) const { return i < Cells.size() ? Cells[i] : std::string_view(); }
};
// Calls `each` for all lines except comments and empty lines; a missing file has no lines. Reports the exceptions of
// `each` as errors in their lines.
void EachLine(Job& job, const std::string& file, const std::function<void(const Line&)>& each);

// The source files that can change what is packed, as beginnings of their paths. Most of the engine is not listed: it
// only uses the packed files.
inline const std::string PackingSources =
    "tools/pack src/game src/engine/app/text src/engine/base src/engine/draw/png src/engine/gui/glyphs "
    "src/engine/gui/theme src/engine/gui/package src/engine/gui/pictures src/engine/motion/controller "
    "src/engine/motion/model src/engine/motion/timeline src/engine/trees src/engine/world/object.h "
    "src/engine/world/nav_mesh";

struct Rule {
    const char* Folder;
    const char* Extension; // one job for each file with this ending; empty: one job for the folder
    void (*Pack)(Job&);
    std::string Sources = PackingSources; // beginnings of source paths; if such a file changes, the jobs run again
};

// All rules for packing files, defined in rules.cpp.
extern const std::vector<Rule> Rules;

}
