#pragma once
#include "engine/app/app.h"

#include <span>

namespace game {

void BeginScene(engine::App& app); // for RunOptions::Begin: its scripts can open forms, and there is no game

// A scene without a battle, as a window; without a display, or with "--picture", as build/pictures/SCENE.png.
int ShowScene(engine::RunOptions options, std::span<const std::string> words);

}
