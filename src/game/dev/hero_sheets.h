#pragma once
#include "engine/app/app.h"

namespace game {

// A sheet for each hero, below build/heroes: as he comes, as he shoots, and each of his skills at its height, among
// zombies at dusk. Whoever looks at it should see what he does. Beside it lies the course of each in eight pictures:
// nothing in it may be gone from one to the next. None named: all that are whole.
int DrawHeroes(engine::RunOptions options, std::vector<int> heroes, int skillLevel);

}
