#include "engine/base/json.h"
#include "engine/base/ordered_map.h"
#include "pack/effects.h"
#include "pack/tables.h"

namespace pack {

using namespace engine;

// What the game loads at its start: to add a table or an interface package, add its file.
void PackLists(Job& job)
{
    OrderedMap<std::string, std::string> tables;
    std::vector<std::string> names{"Localization"};
    for (const std::string& file : job.List("tables", ".tsv")) names.push_back(Stem(file));
    if (job.Has("tables/growth.json")) {
        names.insert(names.end(), {"NewRoleLevel", "NewRoleStar", "RoleComposeLevel", "NewWeaponLevel",
                                   "NewWeaponStar", "NewWeaponFeature"});
    }
    for (const auto& [table, list] : MadeTables) {
        if (job.Has(list)) names.push_back(table);
    }
    for (const std::string& name : names) tables[name] = name;
    job.Write("Configs/DataTableListConfig.json", WriteJson(tables));

    std::vector<std::string> packages;
    for (const std::string& file : job.List("ui", ".xml")) {
        if (Stem(file) != "Look") packages.push_back(Stem(file));
    }
    job.Write("Configs/FGUIPackageListConfig.json", WriteJson(packages));

    std::vector<std::string> crowds;
    if (job.Has("models/figures.json")) {
        try {
            const Json figures = ParseJson(job.Read("models/figures.json"));
            for (const auto& [name, figure] : figures.Members) {
                const Json* crowd = figure.Find("crowd");
                if (crowd && crowd->Is == Json::Kind::True) crowds.push_back(name);
            }
        } catch (const JsonError&) { // told by the figures' own job
        }
    }
    job.Write("Configs/AnimationBakedDataListConfig.json", WriteJson(crowds));
}

}
