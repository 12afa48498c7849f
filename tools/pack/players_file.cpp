/*
 * Lists the packed test settings whose values differ from those a default TestComponent writes as
 * JSON.
 */
#include "pack/players_file.h"

#include "engine/base/files.h"
#include "engine/base/json.h"
#include "game/core/test_component.h"

#include <algorithm>

namespace pack {

// Order counts: the same members in another order are not equal.
static bool IsEqual(const engine::Json& left, const engine::Json& right)
{
    return left.Kind == right.Kind && left.Text == right.Text &&
           std::equal(left.Members.begin(), left.Members.end(), right.Members.begin(), right.Members.end(),
                      [](const auto& a, const auto& b) { return a.first == b.first && IsEqual(a.second, b.second); });
}

std::vector<std::string> ChangedTestSettings(const std::filesystem::path& assets)
{
    // If the file can't be read, an empty object stands in for it and nothing counts as changed.
    const std::string packed =
        engine::ReadFile((assets / "Assets/GameMain/Configs/test.txt").string()).value_or("{}");
    const engine::Json defaults = engine::ParseJson(engine::WriteJson(game::Test::TestComponent{}));
    std::vector<std::string> changed;
    for (const auto& [name, value] : engine::ParseJson(packed).Members) {
        const engine::Json* expected = defaults.Find(name);
        // A name the defaults lack counts as changed; IsGuide may differ.
        if (name != "IsGuide" && (!expected || !IsEqual(value, *expected))) changed.push_back(name);
    }
    return changed;
}

}
