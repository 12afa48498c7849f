/*
 * Leaves the passed list of needs unchanged, as it adds none.
 */
#include "game/core/needs.h"

namespace game {

void StateNeeds(Needs&) {}

}
