/*
 * Converts the number lists of table cells into rewards, costs, weighted libraries and waves. Each
 * reader gives ReadEntries a function for one entry, which picks the form by the count of numbers
 * and sometimes by the first number. An entry that fits no form ends in ThrowInvalidCell, so one
 * bad entry rejects the whole cell. An empty cell gives an empty list.
 */
#include "game/data/cell_readers.h"

#include "engine/base/fields.h"

#include <cxxabi.h>

namespace game {

using namespace engine;

// Being noreturn, it lets the readers end with this call instead of a return value.
[[noreturn]] static void ThrowInvalidCell(const DataRow& row, const Ints& cell, const char* what)
{
    const std::unique_ptr<char, decltype(&std::free)> name(
        abi::__cxa_demangle(typeid(row).name(), nullptr, nullptr, nullptr), std::free);
    // Keeps the type's name after the last colon. Without a colon, rfind returns npos, and npos +
    // 1 is 0, so the whole name stays.
    const std::string_view full = name.get();
    Fail("{0} {1}: [{2}] is not a valid {3}", full.substr(full.rfind(':') + 1), row.Id, Join(cell, ","), what);
}

template <class List, class F>
static List ReadEntries(const IntLists& cell, F read)
{
    List all;
    for (const Ints& numbers : cell) all.push_back(read(numbers));
    return all;
}

std::vector<Reward> ReadRewards(const DataRow& row, const IntLists& cell)
{
    return ReadEntries<std::vector<Reward>>(cell, [&](const Ints& n) -> Reward {
        // The short form means an item: [1001, 5] is five of item 1001.
        if (n.size() == 2) return {ItemReward, n[0], n[1]};
        if (n.size() == 3 && (n[0] == ItemReward || n[0] == RoleReward)) return {n[0], n[1], n[2]};
        ThrowInvalidCell(row, n, "reward");
    });
}

std::vector<Reward> ReadLevelRewards(const DataRow& row, const IntLists& cell)
{
    return ReadEntries<std::vector<Reward>>(cell, [&](const Ints& n) -> Reward {
        if (n.size() == 3 && n[0] == LevelItem) return {n[0], n[1], n[2]};
        // Kinds without a count get 1, and further numbers are ignored: [3, 12, 5] becomes {3, 12,
        // 1}.
        if (n.size() >= 2 && n[0] > LevelItem && n[0] <= LevelFunctionLevel) return {n[0], n[1], 1};
        ThrowInvalidCell(row, n, "player level reward");
    });
}

std::vector<Reward> ReadCosts(const DataRow& row, const IntLists& cell)
{
    return ReadEntries<std::vector<Reward>>(cell, [&](const Ints& n) -> Reward {
        if (n.size() != 3) ThrowInvalidCell(row, n, "cost");
        return {ItemReward, n[1], n[2]};
    });
}

Library ReadLibrary(const DataRow& row, const IntLists& cell)
{
    return ReadEntries<Library>(cell, [&](const Ints& n) -> LibraryEntry {
        // Without a range the amount is exactly one: [1001, 30] has weight 30.
        if (n.size() == 2) return {n[0], 1, 1, n[1]};
        if (n.size() == 4) return {n[0], n[1], n[2], n[3]};
        ThrowInvalidCell(row, n, "library entry");
    });
}

Library ReadDrops(const DataRow& row, const IntLists& cell)
{
    return ReadEntries<Library>(cell, [&](const Ints& n) -> LibraryEntry {
        if (n.size() < 5) ThrowInvalidCell(row, n, "drop");
        // The weight is taken from the end, so numbers between the maximum and the weight are
        // skipped: [0, 1001, 1, 3, 7, 50] gives 1 to 3 of item 1001 with weight 50.
        return {n[1], n[2], n[3], n.back()};
    });
}

std::vector<Wave> ReadWaves(const DataRow& row, const IntLists& cell) { return ReadWaves(row, cell, 7); }

std::vector<Wave> ReadWaves(const DataRow& row, const IntLists& cell, size_t numbers)
{
    return ReadEntries<std::vector<Wave>>(cell, [&](const Ints& n) -> Wave {
        // The second condition protects the reads up to n[5] if a caller passes too small a
        // `numbers`.
        if (n.size() != numbers || numbers < 6) ThrowInvalidCell(row, n, "wave");
        return {n[0], n[1], float(n[2]), n[3], float(n[4]), n[5], numbers > 6 ? n[6] : 0};
    });
}

}
