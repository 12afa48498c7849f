#pragma once
#include "engine/app/app.h"

namespace game {

// Plays the way of a player: start, lobby, battle on this stage, its end, lobby. Tells what happened; 0 only when all
// of it did. With a display it draws a picture of each moment into build/pictures.
// `every`: a picture in so many seconds as well. `played`: how long it was for the player, in seconds.
int PlayBattle(engine::RunOptions options, int stageId, float every = 0, double* played = nullptr);

}
