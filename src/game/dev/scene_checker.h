#pragma once
#include "engine/app/app.h"

#include <span>

namespace game {

// Loads scene configurations with their scenes and reports missing objects: for all configurations, or for one by its
// folder and number ("ChapterMode", "101"). With "--save" missing objects are removed from content/config. Also
// checks the whole walkable area and reports invisible obstacles.
int CheckScenes(engine::RunOptions options, std::span<const std::string> words);

}
