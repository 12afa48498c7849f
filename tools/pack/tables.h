#pragma once
#include "engine/base/fields.h"
#include "engine/base/text.h"
#include "pack/job.h"

#include <memory>
#include <string>
#include <vector>

namespace pack {

// The rows of a table with their lines, for packing and for checks.
struct TableRow {
    int Line;
    std::unique_ptr<engine::DataRow> Row;
    bool IsBroken = false; // only its Id counts
};
std::vector<TableRow> ReadTable(Job& job, const std::string& file); // tells what does not fit
std::vector<TableRow> ReadRows(Job& job, const std::string& table); // by its name; those of sounds have only an Id
std::string FileOf(const std::string& table);                       // where its rows are written
std::unique_ptr<engine::DataRow> MakeRow(const std::string& table); // an empty one; none for an unknown table

struct Column {
    std::string Name;  // "" for a cell that is skipped
    std::string Names; // what its values name, see game/data/rows/names.h
};
std::vector<Column> ColumnsOf(engine::DataRow& row); // by their cells

inline std::string TableAsset(std::string_view table)
{
    return engine::Format("Configs/DataTables/{0}.bytes", table);
}
template <class Rows>
void WriteTable(Job& job, const std::string& table, const Rows& rows) // a list of rows, or a map of them by id
{
    std::string bytes;
    for (const auto& row : rows) {
        if constexpr (requires { row.second; })
            AppendRow(bytes, row.second);
        else
            AppendRow(bytes, row);
    }
    job.Write(TableAsset(table), bytes);
}

// The first line names the columns, so a shifted one is found before its values do harm: Unreadable. "" is any.
void CheckColumns(Job& job, const std::string& file, const std::vector<std::string>& wanted);

// Tables that are made from other files than one of their name.
struct MadeTable {
    const char *Name, *From;
};
inline constexpr MadeTable MadeTables[] = {{"NewRoleLevel", "tables/growth.json"},
                                           {"NewRoleStar", "tables/growth.json"},
                                           {"RoleComposeLevel", "tables/growth.json"},
                                           {"NewWeaponLevel", "tables/growth.json"},
                                           {"NewWeaponStar", "tables/growth.json"},
                                           {"NewWeaponFeature", "tables/growth.json"},
                                           {"NewRoleSkill", "tables/skills.json"},
                                           {"SkillChipLib", "tables/skills.json"},
                                           {"RelicStarLevelLib", "tables/relics.json"},
                                           {"CardPool", "tables/relics.json"},
                                           {"RecruitLib", "tables/recruit.json"},
                                           {"GameEffect", "effects/game.tsv"},
                                           {"GameSound", "sounds/game.tsv"},
                                           {"Music", "sounds/music.tsv"},
                                           {"UIEffect", "effects/ui.tsv"},
                                           {"UISound", "sounds/ui.tsv"}};

}
