#pragma once
#include "engine/app/app.h"

#include <span>

namespace game {

// Loads scene configurations beside their scenes and names each object that is missing there: all of them, or one by
// its folder and number ("ChapterMode", "101"). With "--save" what is missing is dropped from content/config. It also
// walks wherever heroes can, and tells where they would push against nothing that is drawn.
int CheckStreets(engine::RunOptions options, std::span<const std::string> words);

}
