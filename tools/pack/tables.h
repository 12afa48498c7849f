#pragma once
#include "engine/base/fields.h"
#include "engine/base/text.h"
#include "pack/job.h"

#include <memory>
#include <string>
#include <vector>

namespace pack {

// A row of a table, for packing and for checks.
struct TableRow {
    int Line;
    std::unique_ptr<engine::DataRow> Row;
    bool IsBroken = false; // true: the row has a wrong cell; only its Id can be used
};
std::vector<TableRow> ReadTable(Job& job, const std::string& file); // also reports wrong cells
std::vector<TableRow> ReadRows(Job& job, const std::string& table); // sounds and effects: only Id is set in each row
std::string FileOf(const std::string& table);                       // returns the path of the table's source file
std::unique_ptr<engine::DataRow> MakeRow(const std::string& table); // returns an empty row; null: unknown table

struct Column {
    std::string Name;           // name of the column; "": the cell is skipped
    std::string AcceptedValues; // rule for the cells, see game/data/rows/column_rules.h
};
std::vector<Column> ColumnsOf(engine::DataRow& row); // returns the columns in the order of the cells

inline std::string TableAsset(std::string_view table)
{
    return engine::Format("Configs/DataTables/{0}.bytes", table);
}
template <class Rows>
void WriteTable(Job& job, const std::string& table, const Rows& rows) // `rows`: a list, or a map by id
{
    std::string bytes;
    for (const auto& row : rows) {
        if constexpr (requires { row.second; })
            AppendRow(bytes, row.second);
        else
            AppendRow(bytes, row);
    }
    if (bytes.empty())
        job.Error(job.Source(), 0, engine::Format("the table {0} has no rows, so the game would not start", table));
    job.Write(TableAsset(table), bytes);
}

// Throws Unreadable if the column names in the first line of a file differ from `wanted`. "": accepts any name.
void CheckColumns(Job& job, const std::string& file, const std::vector<std::string>& wanted);

// A table that is made from a file with another name.
struct DerivedTable {
    const char *Name, *File;
};
inline constexpr DerivedTable DerivedTables[] = {{"NewRoleLevel", "tables/growth.json"},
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
