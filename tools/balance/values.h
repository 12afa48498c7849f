#pragma once

// Each kind of number in a grown player's saves becomes −1, 0, the highest there is and one that no table knows; then
// the game starts, and twenty pages are opened. True: nothing crashed, nothing stopped it, nothing complained.
bool Values();
