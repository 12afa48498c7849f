#pragma once

// Lets `runs` players who step back from enemies climb the tower, once by the stairs with the weaker enemies, once by
// the other stairs. Prints for each floor how many players clear it, how long it takes, and their health afterwards.
bool Tower(int runs, int difficulty);
