#pragma once

// Runs up the tower by players who step back, on the quiet stairs and on the loud ones: how many clear each layer,
// how long it takes and how they stand afterwards.
bool Tower(int runs, int difficulty);
