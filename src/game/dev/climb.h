#pragma once

namespace game {

// Call in each frame of a tower run. Takes the first offered talent once, and chooses the quiet or, if `isBrave`, the
// dangerous stairs.
void ChooseInTower(bool isBrave = false);

}
