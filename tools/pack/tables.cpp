#include "pack/tables.h"

#include "engine/base/registry.h"
#include "game/data/register.h"

#include <map>

namespace pack {

using namespace engine;

namespace {

const Registry<DataRow>& RowClasses()
{
    static const Registry<DataRow> classes(game::RegisterRows);
    return classes;
}

// The first line names the columns, so a shifted one is found before its values do harm.
void CheckColumns(Job& job, const std::string& file, std::string_view line, DataRow& row)
{
    const std::vector<std::string> wanted = ColumnNames(row);
    auto given = Split(line, '\t');
    for (size_t i = 1; i < std::max(wanted.size(), given.size()); ++i) {
        if (i == 2) continue; // the remark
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

}

std::vector<TableRow> ReadTable(Job& job, const std::string& file)
{
    std::vector<TableRow> rows;
    const std::string name = Stem(file);
    const auto parts = Split(name, '_'); // Item_b is the table "b" of the class DRItem
    const std::string rowClass = "DR" + std::string(parts[0]);
    if (parts.size() > 2 || !RowClasses().Has(rowClass)) {
        job.Error(file, 0, Format("there is no row class for a table of this name"));
        return rows;
    }
    const std::string text = job.Read(file);
    std::map<int, int> places;
    int number = 0;
    for (std::string_view line : Split(text, '\n')) {
        ++number;
        if (line.ends_with('\r')) line.remove_suffix(1);
        if (number == 1) CheckColumns(job, file, line, *RowClasses().Make(rowClass));
        if (Trim(line).empty() || line.starts_with('#')) continue;
        auto row = RowClasses().Make(rowClass);
        bool isBroken = false;
        try {
            ReadTextRow(line, *row);
        } catch (const std::exception& error) {
            job.Error(file, number, error.what());
            isBroken = true;
        }
        const auto [place, isNew] = places.emplace(row->Id, number);
        if (!isNew) job.Error(file, number, Format("Id: {0} stands in line {1} already", row->Id, place->second));
        rows.push_back({number, std::move(row), isBroken});
    }
    return rows;
}

void WriteTable(Job& job, const std::string& table, const std::vector<const DataRow*>& rows)
{
    std::string bytes;
    for (const DataRow* row : rows) AppendRow(bytes, *row);
    job.Write(Format("Configs/DataTables/{0}.bytes", table), bytes);
}

void PackTable(Job& job)
{
    const std::string& file = job.Source();
    std::vector<const DataRow*> rows;
    const std::vector<TableRow> all = ReadTable(job, file);
    for (const TableRow& row : all) rows.push_back(row.Row.get());
    WriteTable(job, Stem(file), rows);
}

}
