#pragma once
#include "engine/base/fields.h"
#include "engine/base/loading.h"
#include "engine/base/registry.h"
#include "engine/base/scope.h"
#include "engine/base/services.h"
#include "engine/base/type_names.h"

#include <deque>
#include <map>
#include <span>
#include <tuple>
#include <unordered_map>

// Tables of content rows, loaded once and never changed. Rows keep the order of the content files, on which the game
// depends.
namespace engine {

struct TableRows {
    std::string Name;
    std::deque<std::unique_ptr<const DataRow>> Rows;
    std::unordered_map<int, const DataRow*> ById;
};

// Loads and owns all tables. Game code reads them with Rows<…>().
class Tables {
public:
    Registry<DataRow> Classes; // the class "DRItem" reads the tables "Item", "Item_b" …

    Loading Load(const std::string& table, const std::string& asset);
    // Reads a table immediately. An invalid row throws an error that names the table, row and column; the table is
    // then not added.
    void Read(const std::string& table, std::string_view bytes); // bytes: a binary file of rows
    void ReadText(const std::string& table, std::string_view text);

    const TableRows* Find(const std::string& table) const;
    const TableRows& Need(const std::string& table) const;

private:
    struct TableReader;
    std::map<std::string, TableRows> m_Tables;
    Scope m_Scope;
};

namespace detail {

template <class C>
struct ColumnOf;
template <class R, class V>
struct ColumnOf<V R::*> {
    using Row = R;
    using Value = V;
};
template <auto Column>
using ColumnValue = typename ColumnOf<decltype(Column)>::Value;

struct HashKey {
    template <class... V>
    size_t operator()(const std::tuple<V...>& key) const
    {
        size_t hash = 0;
        std::apply([&](const auto&... v) { ((hash = (hash ^ std::hash<V>()(v)) * 0x9E3779B97F4A7C15u), ...); }, key);
        return hash ^ hash >> 32;
    }
};

struct AnyIndex {
    virtual ~AnyIndex() = default;
};

template <class Row, auto... Columns>
struct Index final : AnyIndex {
    std::unordered_map<std::tuple<ColumnValue<Columns>...>, std::vector<const Row*>, HashKey> RowsByKey;

    explicit Index(std::span<const Row* const> rows)
    {
        for (const Row* row : rows) RowsByKey[{row->*Columns...}].push_back(row);
    }
};

int NextIndexNumber();
template <auto... Columns>
inline const int IndexNumber = NextIndexNumber();

}

template <class Row>
class Table {
public:
    Table() : Table("") {}
    explicit Table(const std::string& name) : m_Data(&The<Tables>().Need(FullName(name)))
    {
        for (const auto& row : m_Data->Rows) m_Rows.push_back(static_cast<const Row*>(row.get()));
    }

    const Row& Get(int id) const // throws Row::Missing if the id does not exist
    {
        if (const Row* row = Find(id)) return *row;
        if constexpr (requires { Row::Missing; })
            Fail(Row::Missing, id);
        else
            Fail("{0} has no row {1}", m_Data->Name, id);
    }
    const Row* Find(int id) const // null: no row has this id
    {
        const auto found = m_Data->ById.find(id);
        return found == m_Data->ById.end() ? nullptr : static_cast<const Row*>(found->second);
    }

    // Returns all rows with the given values in the given columns:
    //     Where<&DRNewRoleSkill::SkillGroup, &DRNewRoleSkill::SkillLevel>(10011, 3)
    // The first call for a set of columns builds an index; later calls need only a hash look-up.
    template <auto... Columns, class... Keys>
    requires(sizeof...(Columns) > 0) std::span<const Row* const> Where(const Keys&... keys)
    const
    {
        static_assert(sizeof...(Columns) == sizeof...(Keys));
        const auto& rowsByKey = IndexOver<Columns...>().RowsByKey;
        const auto found = rowsByKey.find({static_cast<detail::ColumnValue<Columns>>(keys)...});
        if (found == rowsByKey.end()) return {};
        return found->second;
    }
    template <auto... Columns, class... Keys>
    requires(sizeof...(Columns) > 0) const Row* Find(const Keys&... keys) const // first matching row; null: not found
    {
        const auto rows = Where<Columns...>(keys...);
        return rows.empty() ? nullptr : rows.front();
    }
    template <auto... Columns, class... Keys>
    const Row& Need(const char* missing, const Keys&... keys) const // throws `missing` with the keys if not found
    {
        if (const Row* row = Find<Columns...>(keys...)) return *row;
        Fail(missing, keys...);
    }
    std::span<const Row* const> All() const { return m_Rows; }

private:
    static std::string FullName(const std::string& name)
    {
        std::string table = TypeName<Row>();
        if (table.starts_with("DR")) table.erase(0, 2);
        return name.empty() ? table : table + "_" + name;
    }
    template <auto... Columns>
    const detail::Index<Row, Columns...>& IndexOver() const
    {
        const auto number = size_t(detail::IndexNumber<Columns...>);
        if (m_Indexes.size() <= number) m_Indexes.resize(number + 1);
        if (!m_Indexes[number]) m_Indexes[number] = std::make_unique<detail::Index<Row, Columns...>>(m_Rows);
        return static_cast<const detail::Index<Row, Columns...>&>(*m_Indexes[number]);
    }

    const TableRows* m_Data;
    std::vector<const Row*> m_Rows;
    mutable std::vector<std::unique_ptr<detail::AnyIndex>> m_Indexes;
};

namespace detail {
template <class Row>
struct NamedTables {
    std::map<std::string, Table<Row>> Tables;
};
}

// Returns the table of a row class. With a name, returns another table of the same class: Rows<DRItem>("b") is
// Item_b.
template <class Row>
const Table<Row>& Rows()
{
    return The<Table<Row>>();
}
template <class Row>
const Table<Row>& Rows(const std::string& name)
{
    if (name.empty()) return Rows<Row>();
    return The<detail::NamedTables<Row>>().Tables.try_emplace(name, name).first->second;
}

}
