#pragma once
#include <algorithm>
#include <numeric>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace pack {

using NameSet = std::set<std::string, std::less<>>;

// Returns how many letters must be replaced, added or removed to turn `from` into `to`.
inline size_t EditDistance(std::string_view from, std::string_view to)
{
    std::vector<size_t> row(to.size() + 1);
    std::iota(row.begin(), row.end(), 0);
    for (size_t i = 0; i < from.size(); ++i) {
        size_t diagonal = std::exchange(row[0], i + 1);
        for (size_t k = 0; k < to.size(); ++k) {
            const size_t min = std::min({row[k] + 1, row[k + 1] + 1, diagonal + (from[i] != to[k])});
            diagonal = std::exchange(row[k + 1], min);
        }
    }
    return row.back();
}

// Returns "; did you mean NormalEnemy?" if `name` is spelled almost like one of `names`, otherwise "". At most
// `letters` / 3 letters may differ; if `letters` is 0, a third of the letters of `name`.
template <class Names>
std::string SuggestName(std::string_view name, const Names& names, size_t letters = 0)
{
    std::string_view nearest;
    size_t min = (letters ? letters : name.size()) / 3 + 1;
    for (const std::string& one : names) {
        const size_t changes = EditDistance(name, one);
        if (changes < min) {
            min = changes;
            nearest = one;
        }
    }
    return nearest.empty() ? "" : "; did you mean " + std::string(nearest) + "?";
}

}
