#pragma once
#include "engine/app/app.h"

#include <span>

namespace game {

// Draws each kind of enemy, or only those in `monsters`, into build/pictures: standing, running, attacking, dying,
// each skill, and a crowd. Uses the size and light of a battle on a phone.
int DrawEnemies(engine::RunOptions options, std::span<const std::string> monsters);

}
