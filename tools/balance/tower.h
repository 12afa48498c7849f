#pragma once

// Players who step back from enemies climb the tower, by the stairs with the weaker or the stronger enemies. Prints
// for each floor how many players clear it, how long it takes, and their health afterwards.
bool Tower(int runs, int difficulty);
