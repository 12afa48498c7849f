#pragma once

namespace game {

// Whether the list of heroes tells of one whom the player does not have: some are for sale, and not before their
// time.
bool IsListedMissing(int roleId);

}
