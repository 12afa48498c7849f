#include "pack/figures.h"
#include "pack/records.h"
#include "pack/tables.h"

namespace pack {

using namespace engine;

// Writes the lists of tables, interface packages and baked animations that the game loads when it starts. A new file
// is listed automatically.
void PackLists(Job& job)
{
    OrderedMap<std::string, std::string> tables;
    std::vector<std::string> names{"Localization"};
    for (const std::string& file : job.List("tables", ".tsv")) names.push_back(Stem(file));
    for (const auto& [table, from] : DerivedTables) {
        if (job.Has(from)) names.push_back(table);
    }
    for (const std::string& name : names) tables[name] = name;
    job.Write("Configs/DataTableListConfig.json", WriteJson(tables));

    std::vector<std::string> packages;
    for (const std::string& file : job.List("ui", ".xml")) {
        if (Stem(file) != "Look") packages.push_back(Stem(file));
    }
    job.Write("Configs/FGUIPackageListConfig.json", WriteJson(packages));

    std::vector<std::string> crowds;
    for (const auto& [name, figure] : ReadQuietly<figures::FigureDesigns>(job, figures::FiguresFile)) {
        if (figure.crowd) crowds.push_back(name);
    }
    job.Write("Configs/AnimationBakedDataListConfig.json", WriteJson(crowds));
}

}
