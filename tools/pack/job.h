#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

// How content becomes assets. A rule names a folder of content/ and the function that packs a file of it;
// each call is a job. What a job reads is noted, so it runs again only when one of these files has changed.
// Jobs run side by side: no state outside of them.
namespace pack {

class Job {
public:
    virtual ~Job() = default;
    virtual const std::string& Source() const = 0;         // the file, or folder, below content/
    virtual std::string Read(const std::string& file) = 0; // below content/; missing: an error, and empty
    virtual bool Has(const std::string& file) = 0;
    // Returns the files in the folder and its subfolders, sorted.
    virtual std::vector<std::string> List(const std::string& folder, std::string_view ending) = 0;
    virtual void Write(const std::string& asset, std::string_view bytes) = 0;           // below Assets/GameMain/
    virtual void Error(const std::string& file, int line, const std::string& text) = 0; // all are shown at the end
};

// "models/hands/Role1001.glb": Role1001
inline std::string Stem(const std::string& file)
{
    const size_t begin = file.rfind('/') + 1;
    return file.substr(begin, file.rfind('.') - begin);
}

// "objects/Enemy/Doctor.json" within "objects/": Enemy/Doctor
inline std::string Within(std::string_view folder, const std::string& file)
{
    return file.substr(folder.size(), file.rfind('.') - folder.size());
}

// A line of a .tsv, whose first cell is empty.
struct Line {
    int Number;
    std::string_view Text;
    std::vector<std::string_view> Columns, Cells;

    std::string_view Cell(size_t i) const; // an error when there is nothing
    std::string_view Maybe(size_t i) const { return i < Cells.size() ? Cells[i] : std::string_view(); }
};
// All lines but comments and empty ones; none when there is no such file. What `each` throws is told with its place.
void EachLine(Job& job, const std::string& file, const std::function<void(const Line&)>& each);

// The beginnings of the names of all sources that decide what is packed. Most of the engine only plays it.
inline const std::string PackingSources =
    "tools/pack src/game src/engine/app/text src/engine/base src/engine/draw/png src/engine/gui/glyphs "
    "src/engine/gui/look src/engine/gui/package src/engine/gui/pictures src/engine/motion/controller "
    "src/engine/motion/model src/engine/motion/timeline src/engine/trees src/engine/world/object.h "
    "src/engine/world/walk";

struct Rule {
    const char* Folder;
    const char* Ending; // one job for each such file; empty: one job for the whole folder
    void (*Pack)(Job&);
    std::string Sources = PackingSources; // packs again when one of them changes; slow rules name fewer
};

// The list of rules stands in rules.cpp.
extern const std::vector<Rule> Rules;

}
