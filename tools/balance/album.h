#pragma once

// Plays a careful player from the first stage to the last, or to the stage `last`. Saves a picture of each page,
// stage, enemy and hero when it first appears, with a list, in build/album. False: an error was logged.
bool MakeAlbum(int last = 0);
