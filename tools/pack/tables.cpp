/*
 * Gets the rows of the game's tables from their source files, for packing and for checks between
 * tables. ReadRows picks the way: the readers for skills and chips, ReadTable for a table's own
 * text file, or RowsFromOtherFile. The last runs the rule of the other file on a ReadOnlyJob and
 * decodes the bytes that the rule would have written. MakeRow and ColumnsOf tie a table name to
 * its row class and its expected columns.
 */
#include "pack/tables.h"

#include "engine/base/registry.h"
#include "game/data/register.h"
#include "game/data/rows/column_rules.h"
#include "pack/effects.h"
#include "pack/skills.h"
#include "pack/unreadable.h"

#include <map>
#include <set>

namespace pack {

using namespace engine;

namespace {

// Filled at the first call and then shared.
const Registry<DataRow>& RowClasses()
{
    static const Registry<DataRow> classes(game::RegisterRows);
    return classes;
}

// Points to the map of the running ColumnsOf call, and is null otherwise, so that rules noted at
// other times are dropped. Each thread has its own, so parallel calls do not mix their columns.
thread_local std::map<std::string, std::string>* CollectedNames = nullptr;

// Runs the job of another file to get its rows, without writing assets. Throws Unreadable for errors in it.
class ReadOnlyJob final : public Job {
public:
    // Keeps a reference to `job`, which must outlive this object.
    ReadOnlyJob(Job& job, std::string source) : m_Job(job), m_Source(std::move(source)) {}

    const std::string& Source() const override { return m_Source; }
    std::string Read(const std::string& file) override { return m_Job.Read(file); }
    bool Has(const std::string& file) override { return m_Job.Has(file); }
    std::vector<std::string> List(const std::string& folder, std::string_view ending) override
    {
        return m_Job.List(folder, ending);
    }
    // Keeps the bytes in memory, where RowsFromOtherFile picks out its table.
    void Write(const std::string& asset, std::string_view bytes) override { Assets[asset] = bytes; }
    void Error(const std::string& file, int line, const std::string& text) override
    {
        throw Unreadable(file, line, text);
    }

    std::map<std::string, std::string> Assets;

private:
    Job& m_Job;
    std::string m_Source;
};

// Returns the rows of a table that is made from `from`, a file with another name.
std::vector<TableRow> RowsFromOtherFile(Job& job, const std::string& table, const std::string& from)
{
    std::vector<TableRow> rows;
    if (from.ends_with(".tsv")) { // a table of sounds or effects
        EachLine(job, from, [&](const Line& line) {
            for (const ListedId& listedId : ReadIds(line.Cell(1))) {
                // Marked as broken because only the id is set. Several ids in one line give
                // several rows with the same line number.
                rows.push_back({line.Number, MakeRow(table), true});
                rows.back().Row->Id = listedId.Id;
            }
        });
        return rows;
    }
    const std::string own = Format("tables/{0}.tsv", table); // optional: its rows have priority over generated rows
    if (job.Has(own)) rows = ReadTable(job, own);
    std::set<int> known;
    // Includes broken rows, so a generated row does not stand in for one with a wrong cell.
    for (const TableRow& row : rows) known.insert(row.Row->Id);
    ReadOnlyJob otherJob(job, from);
    for (const Rule& rule : Rules) {
        // Matches a rule for a single file, whose Extension is the full name: "tables" and
        // "growth.json" give "tables/growth.json".
        if (Format("{0}/{1}", rule.Folder, rule.Extension) == from) rule.Pack(otherJob);
    }
    // One rule can write several tables; only this one is used. It is empty, giving no more rows,
    // if the rule did not write it.
    const std::string& bytes = otherJob.Assets[TableAsset(table)];
    for (size_t at = 0; at < bytes.size();) {
        rows.push_back({0, MakeRow(table)});
        ReadBinaryRow(NextRow(bytes, at), *rows.back().Row);
        if (known.contains(rows.back().Row->Id)) rows.pop_back();
    }
    return rows;
}

}

// A name without "_" is used whole, as find then returns npos.
std::unique_ptr<DataRow> MakeRow(const std::string& table)
{
    // Item_b is the table "b" of the class DRItem.
    const std::string rowClass = "DR" + table.substr(0, table.find('_'));
    return RowClasses().Has(rowClass) ? RowClasses().Make(rowClass) : nullptr;
}

// Asking a row for its column names also makes it announce the rules of its columns through
// game::NoteColumnRule. The listener is installed once and stores them in the map of the current
// call.
std::vector<Column> ColumnsOf(DataRow& row)
{
    [[maybe_unused]] static const bool isListening = [] {
        game::NoteColumnRule = [](const char* column, const char* names) {
            if (CollectedNames) CollectedNames->emplace(column, names);
        };
        return true;
    }();
    std::map<std::string, std::string> collected;
    CollectedNames = &collected;
    std::vector<Column> columns;
    for (const std::string& name : ColumnNames(row)) columns.push_back({name, ""});
    // Reset before the local map is destroyed.
    CollectedNames = nullptr;
    // Only now are all rules known. A column without a rule gets "".
    for (Column& column : columns) column.AcceptedValues = collected[column.Name];
    return columns;
}

void CheckColumns(Job& job, const std::string& file, const std::vector<std::string>& wanted)
{
    const std::string text = job.Read(file);
    const auto given = Split(Trim(std::string_view(text).substr(0, text.find('\n'))), '\t');
    // Runs to the longer list, to find missing columns as well as extra ones.
    for (size_t i = 0; i < std::max(wanted.size(), given.size()); ++i) {
        const std::string_view actual = i < given.size() ? Trim(given[i]) : "";
        const std::string expected = i < wanted.size() ? wanted[i] : "";
        // An empty name accepts anything only within `wanted`; past its end it means that no
        // column is expected. With `wanted` {"", "Id"}, the header "x, Id, Note" fails at Note.
        if (actual == expected || (expected.empty() && i < wanted.size())) continue;
        if (expected.empty()) throw Unreadable(file, 1, Format("{0}: unknown column", actual));
        throw Unreadable(
            file, 1,
            Format("column {0} must be {1}, but is {2}", int(i), expected, actual.empty() ? "missing" : actual));
    }
}

// Rows with wrong cells stay in the result, marked as broken, so that references to their ids
// still find them.
std::vector<TableRow> ReadTable(Job& job, const std::string& file)
{
    std::vector<TableRow> rows;
    const std::string name = Stem(file);
    const auto first = MakeRow(name);
    if (!first || std::count(name.begin(), name.end(), '_') > 1)
        throw Unreadable(file, 0, "the game has no table with this name");
    std::vector<std::string> columns;
    for (const Column& column : ColumnsOf(*first)) columns.push_back(column.Name);
    CheckColumns(job, file, columns);
    std::map<int, int> lines;
    EachLine(job, file, [&](const Line& line) {
        // Added as broken before anything can fail; the mark is removed once all cells are read.
        TableRow& row = rows.emplace_back(TableRow{line.Number, MakeRow(name), true});
        // Read ahead of the other cells, so that the id is known even if the line is wrong.
        row.Row->Id = ReadNumber<int>(line.OptionalCell(1)).value_or(0);
        // The message leaves out the first column in both counts.
        if (line.Cells.size() != columns.size())
            Fail("{0} cells for {1} columns", int(line.Cells.size()) - 1, int(columns.size()) - 1);
        ReadTextRow(line.Text, *row.Row);
        row.IsBroken = false;
        // Reached only by readable rows, so the id of a broken row does not count as used.
        const auto [entry, isNew] = lines.emplace(row.Row->Id, line.Number);
        if (!isNew) Fail("Id: {0} is already used in line {1}", row.Row->Id, entry->second);
    });
    return rows;
}

// Skills and chips come first because their readers supply line numbers, which RowsFromOtherFile
// cannot. A missing file gives an empty list, not an error.
std::vector<TableRow> ReadRows(Job& job, const std::string& table)
{
    if (table == "NewRoleSkill") return ReadSkills(job);
    if (table == "SkillChipLib") return ReadChips(job);
    const std::string file = FileOf(table);
    if (!job.Has(file)) return {};
    return file == Format("tables/{0}.tsv", table) ? ReadTable(job, file) : RowsFromOtherFile(job, table, file);
}

// "UISound" gives "sounds/ui.tsv"; a name not in DerivedTables, such as "Item_b", gives
// "tables/Item_b.tsv".
std::string FileOf(const std::string& table)
{
    for (const auto& [name, from] : DerivedTables) {
        if (name == table) return from;
    }
    return Format("tables/{0}.tsv", table);
}

void PackTable(Job& job)
{
    std::vector<std::reference_wrapper<const DataRow>> rows;
    // Read before the check below, so that errors in this file are reported even if another job
    // writes the table.
    const std::vector<TableRow> all = ReadTable(job, job.Source());
    const std::string maker = FileOf(Stem(job.Source())); // if this file exists, its job writes the whole table
    if (maker != job.Source() && job.Has(maker)) return;
    // These references point into `all`, which must live until the table is written.
    for (const TableRow& row : all) rows.push_back(*row.Row);
    WriteTable(job, Stem(job.Source()), rows);
}

}
