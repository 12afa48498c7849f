#pragma once
#include "engine/app/app.h"

#include <span>

namespace game {

// A scene without a battle, as a window; without a display, or with "--picture", as build/pictures/SCENE.png.
int ShowScene(engine::RunOptions options, std::span<const std::string> words);

}
