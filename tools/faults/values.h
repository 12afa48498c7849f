#pragma once

// Replaces each kind of number in the saves of an advanced player by −1, 0, the highest value and an unknown id; then
// starts the game and opens twenty pages. True: no crash and no error.
bool Values();
