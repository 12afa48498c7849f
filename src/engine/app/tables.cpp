/*
 * Reads content tables from binary or text data and keeps them by name. Read and ReadText build a
 * table in a TableReader, row by row, and hand it to Tables only at the end, so an exception on
 * the way leaves the loaded tables untouched. Load does the same with an asset and reports errors
 * through its promise. Tables are not replaced or removed here, so pointers returned by Find stay
 * valid as long as the Tables object exists.
 */
#include "engine/app/tables.h"

#include "engine/base/assets.h"

namespace engine {

// Each set of columns draws its number once: 0, 1, 2 and so on. Table uses it as the position in
// m_Indexes.
int detail::NextIndexNumber()
{
    static int next = 0;
    return next++;
}

// A table that is being read. It is added to the tables only if all its rows are valid.
struct Tables::TableReader {
    std::string RowClass;
    TableRows Table;
    int Number = 0; // number of the current row, for errors

    TableReader(const Tables& tables, const std::string& name)
    {
        const auto parts = Split(name, '_'); // Item_b is the table "b" of the class DRItem
        // An empty second part is dropped, so "Item_" becomes the table "Item". More than two
        // parts are refused.
        Table.Name = parts.size() == 2 && parts[1].empty() ? std::string(parts[0]) : name;
        RowClass = "DR" + std::string(parts[0]);
        if (parts.size() > 2 || !tables.Classes.Has(RowClass)) Fail("{0}: there is no row class of this name", name);
        if (tables.Find(Table.Name)) Fail("{0}: the table is already loaded", name);
    }

    template <class F>
    void Add(const Tables& tables, F read)
    {
        ++Number;
        auto row = tables.Classes.Make(RowClass);
        try {
            read(*row);
            // ById points to the row before Rows owns it. That is harmless on an error, because
            // the whole reader is then discarded. A repeated id in the third row gives "Item, row
            // 3: Id: 7 is used twice".
            if (!Table.ById.emplace(row->Id, row.get()).second) Fail("Id: {0} is used twice", row->Id);
        } catch (const std::exception& error) {
            Fail("{0}, row {1}: {2}", Table.Name, Number, error.what());
        }
        Table.Rows.push_back(std::move(row));
    }
    void AddTable(Tables& tables)
    {
        // Copied, because Table, including its Name, is moved away in the next call.
        const std::string name = Table.Name;
        tables.m_Tables.emplace(name, std::move(Table));
    }
};

void Tables::Read(const std::string& table, std::string_view bytes)
{
    TableReader reading(*this, table);
    // NextRow advances `at`, which is why the loop has no step of its own.
    for (size_t at = 0; at < bytes.size();) {
        reading.Add(*this, [&](DataRow& row) { ReadBinaryRow(NextRow(bytes, at), row); });
    }
    reading.AddTable(*this);
}

void Tables::ReadText(const std::string& table, std::string_view text)
{
    TableReader reading(*this, table);
    while (!text.empty()) {
        // Either character ends a line, so "\r\n" yields an additional empty line, which is
        // skipped below. The last line needs no line end. Skipped lines do not count in the row
        // numbers of errors: after one comment line, the second line is row 1.
        const size_t end = std::min(text.find_first_of("\r\n"), text.size());
        const std::string_view line = text.substr(0, end);
        text.remove_prefix(std::min(end + 1, text.size()));
        if (line.empty() || line.front() == '#') continue;
        reading.Add(*this, [&](DataRow& row) { ReadTextRow(line, row); });
    }
    reading.AddTable(*this);
}

Loading Tables::Load(const std::string& table, const std::string& asset)
{
    const LoadPromise promise;
    m_Scope.When(The<Assets>().Load<TextAsset>(asset, 100),
                 [this, table, asset, promise](const Asset<TextAsset>& file) {
                     if (!file) return promise.Fail(file.Reason());
                     // Errors in the rows must reach the caller through the promise, as Load has
                     // already returned it when the file arrives later.
                     try {
                         asset.ends_with(".bytes") ? Read(table, file->Text) : ReadText(table, file->Text);
                         promise.Succeed();
                     } catch (const std::exception& error) {
                         promise.Fail(error.what());
                     }
                 });
    return promise.Loading();
}

const TableRows* Tables::Find(const std::string& table) const
{
    const auto found = m_Tables.find(table);
    return found == m_Tables.end() ? nullptr : &found->second;
}

const TableRows& Tables::Need(const std::string& table) const
{
    if (const TableRows* rows = Find(table)) return *rows;
    Fail("the table {0} is not loaded", table);
}

}
