#pragma once
#include "engine/app/app.h"

#include <span>

namespace game {

// A picture for each kind of enemy, or for those asked for by number, into build/pictures: how it stands, runs,
// strikes and dies, each skill at its height, and a crowd of it. As the battle shows it on a phone.
int DrawEnemies(engine::RunOptions options, std::span<const std::string> monsters);

}
