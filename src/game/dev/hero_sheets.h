#pragma once
#include "engine/app/app.h"

namespace game {

// Draws a sheet for each hero into build/heroes: the arrival, a shot and each skill at its best moment, among zombies
// at dusk. A second file per skill shows its course in eight pictures, to check that effects do not disappear
// suddenly. heroes empty: all playable heroes.
int DrawHeroes(engine::RunOptions options, std::vector<int> heroes, int skillLevel);

}
