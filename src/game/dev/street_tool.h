#pragma once
#include "engine/app/app.h"

#include <span>

namespace game {

// Loads scene configurations beside their scenes and names each object that is missing there: all of them, or one by
// its folder and number ("ChapterMode", "101"). With "--save" what is missing is dropped from content/config.
int CheckStreets(engine::RunOptions options, std::span<const std::string> words);

}
