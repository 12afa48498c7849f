#pragma once

namespace game {

// Call in each frame of a tower run. Takes the first offered talent once. Chooses the stairs with the weaker group of
// enemies; if `isBrave` is true, those with the stronger group.
void ChooseInTower(bool isBrave = false);

}
