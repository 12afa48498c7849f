#pragma once

namespace game {

// In each frame of a run up the tower: takes the first talent that is offered, once, and the quiet stairs or the loud
// ones.
void ChooseInTower(bool isBrave = false);

}
