#pragma once
#include "engine/base/lists.h"
#include "engine/base/text.h"
#include "engine/base/type_names.h"
#include "pack/suggest_name.h"
#include "pack/tables.h"

#include <map>
#include <string>

namespace pack {

// All rows of a table with their line numbers, for checks between tables.
template <class Row>
class Table {
public:
    explicit Table(Job& job) : m_Job(job), m_Name(engine::TypeName<Row>().substr(2)), m_File(FileOf(m_Name))
    {
        for (TableRow& row : ReadRows(job, m_Name)) {
            const Row* typed = static_cast<Row*>(row.Row.get());
            m_Lines[typed] = row.Line;
            m_ById.emplace(typed->Id, typed);
            if (!row.IsBroken) m_Rows.push_back(typed);
            m_Owned.push_back(std::move(row));
        }
    }

    auto begin() const { return m_Rows.begin(); }
    auto end() const { return m_Rows.end(); }
    const Row* Find(int id) const
    {
        const auto found = m_ById.find(id);
        return found == m_ById.end() ? nullptr : found->second;
    }
    const std::string& Name() const { return m_Name; }

    template <class... A>
    void Error(const Row* row, const char* column, std::string_view text, const A&... values) const
    {
        const int line = row ? m_Lines.at(row) : 0;
        m_Job.Error(m_File, line, std::string(column) + ": " + engine::Format(text, values...));
    }
    // Reports an error if the table `other` has no row `id`. `id` 0: refers to no row.
    template <class Other>
    void CheckReference(const Row* row, const char* column, int id, const Table<Other>& other) const
    {
        if (id != 0 && !other.Find(id)) Error(row, column, "no row {0} in {1}", id, other.Name());
    }
    // Reports each entry whose first word is not in `names`. The message says that `source` does not have it.
    void CheckReference(const Row* row, const char* column, const std::vector<std::vector<std::string>>& entries,
                        const std::vector<std::string>& names, std::string_view source) const
    {
        for (const auto& entry : entries) {
            if (!engine::Contains(names, entry.at(0)))
                Error(row, column, "{0} has no {1}{2}", source, entry[0], SuggestName(entry[0], names));
        }
    }

private:
    Job& m_Job;
    std::string m_Name, m_File;
    std::vector<TableRow> m_Owned;
    std::vector<const Row*> m_Rows;
    std::map<const Row*, int> m_Lines;
    std::map<int, const Row*> m_ById;
};

}
