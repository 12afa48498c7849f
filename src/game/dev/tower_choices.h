#pragma once

namespace game {

// Call in each frame of a tower run: presses the buttons with which a player chooses. Takes the first offered talent,
// and the stairs with the weaker group of enemies; if `isBrave` is true, those with the stronger group.
void ChooseInTower(bool isBrave = false);

}
