#pragma once
#include "engine/app/app.h"

namespace game {

// How the game begins for tests, pictures and whoever plays by himself: a new player is in the lobby at once.
void BeginUnguided(engine::App& app);

// Does what the guide asks of a new player: presses where its hand points, walks when it says so. False: it asks for
// nothing just now.
bool FollowGuide();

}
