#pragma once

namespace game {

// True if the hero list shows this hero although the player does not own it. Some heroes are only listed once the
// player can get them.
bool IsMissingHeroListed(int roleId);

}
