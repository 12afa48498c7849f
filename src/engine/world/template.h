#pragma once
#include "engine/base/json.h"

#include <memory>
#include <string>
#include <string_view>

namespace engine {

// A ready-made object, or a whole scene, as content describes it. `World::Make` copies it.
struct Template {
    Json Source;
    static std::shared_ptr<Template> Read(const std::string& name, std::string_view bytes); // an asset
};

}
