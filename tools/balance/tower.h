#pragma once

// Players who step back climb the tower, by the quiet or the dangerous stairs. Prints for each floor how many clear
// it, how long it takes, and their health afterwards.
bool Tower(int runs, int difficulty);
