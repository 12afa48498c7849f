#include "pack/players_file.h"

#include "engine/base/files.h"
#include "engine/base/json.h"
#include "game/core/test_component.h"

#include <nlohmann/json.hpp>

namespace pack {

std::vector<std::string> ChangedTestSettings(const std::filesystem::path& assets)
{
    const std::string packed =
        engine::ReadFile((assets / "Assets/GameMain/Configs/test.txt").string()).value_or("{}");
    const auto usual = nlohmann::json::parse(engine::WriteJson(game::Test::TestComponent{}));
    const auto written = nlohmann::json::parse(packed);
    std::vector<std::string> on;
    for (const auto& [name, value] : written.items()) {
        if (name != "IsGuide" && value != usual.value(name, nlohmann::json())) on.push_back(name);
    }
    return on;
}

}
