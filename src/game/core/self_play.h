#pragma once
#include "engine/app/app.h"

namespace game {

// Plays the way of a player: start, lobby, battle on this stage, its end, lobby. Tells what happened; 0 only when all
// of it did. Needs options without a window, or with a hidden one.
int PlayBattle(engine::RunOptions options, int stageId);

}
