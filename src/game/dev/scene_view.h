#pragma once
#include "engine/app/app.h"

#include <span>

namespace game {

void BeginScene(engine::App& app); // for RunOptions::Begin: scripts can open forms, but no game is started

// Shows a scene without a battle in a window; without a display, or with "--picture", saves build/pictures/SCENE.png.
int ShowScene(engine::RunOptions options, std::span<const std::string> words);

}
