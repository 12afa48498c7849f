#include "pack/tables.h"

#include "engine/base/registry.h"
#include "game/data/register.h"
#include "pack/skills.h"

#include <map>

namespace pack {

using namespace engine;

namespace {

const Registry<DataRow>& RowClasses()
{
    static const Registry<DataRow> classes(game::RegisterRows);
    return classes;
}

}

void CheckColumns(Job& job, const std::string& file, const std::vector<std::string>& wanted)
{
    const std::string text = job.Read(file);
    const auto given = Split(Trim(std::string_view(text).substr(0, text.find('\n'))), '\t');
    for (size_t i = 0; i < std::max(wanted.size(), given.size()); ++i) {
        const std::string_view is = i < given.size() ? Trim(given[i]) : "";
        const std::string should = i < wanted.size() ? wanted[i] : "";
        if (is == should || (should.empty() && i < wanted.size())) continue;
        if (should.empty())
            job.Error(file, 1, Format("{0}: there is no such column", is));
        else
            job.Error(file, 1, Format("{0}: column {1} is {2}", should, int(i), is.empty() ? "missing" : is));
        return;
    }
}

std::vector<TableRow> ReadTable(Job& job, const std::string& file)
{
    std::vector<TableRow> rows;
    const std::string name = Stem(file);
    const auto parts = Split(name, '_'); // Item_b is the table "b" of the class DRItem
    const std::string rowClass = "DR" + std::string(parts[0]);
    if (parts.size() > 2 || !RowClasses().Has(rowClass)) {
        job.Error(file, 0, "there is no row class for a table of this name");
        return rows;
    }
    CheckColumns(job, file, ColumnNames(*RowClasses().Make(rowClass)));
    std::map<int, int> places;
    EachLine(job, file, [&](const Line& line) {
        TableRow& row = rows.emplace_back(TableRow{line.Number, RowClasses().Make(rowClass), true});
        ReadTextRow(line.Text, *row.Row);
        row.IsBroken = false;
        const auto [place, isNew] = places.emplace(row.Row->Id, line.Number);
        if (!isNew) Fail("Id: {0} stands in line {1} already", row.Row->Id, place->second);
    });
    return rows;
}

std::vector<TableRow> ReadRows(Job& job, const std::string& table)
{
    if (table == "NewRoleSkill") return ReadSkills(job);
    if (table == "SkillChipLib") return ReadChips(job);
    const std::string file = Format("tables/{0}.tsv", table);
    return job.Has(file) ? ReadTable(job, file) : std::vector<TableRow>();
}

std::string FileOf(const std::string& table)
{
    for (const auto& [name, from] : MadeTables) {
        if (name == table) return from;
    }
    return Format("tables/{0}.tsv", table);
}

void PackTable(Job& job)
{
    std::vector<std::reference_wrapper<const DataRow>> rows;
    const std::vector<TableRow> all = ReadTable(job, job.Source());
    const std::string maker = FileOf(Stem(job.Source())); // adds rows of its own and writes them all
    if (maker != job.Source() && job.Has(maker)) return;
    for (const TableRow& row : all) rows.push_back(*row.Row);
    WriteTable(job, Stem(job.Source()), rows);
}

}
