#pragma once

// A careful player's way from the first stage to the last, or to this one, in pictures: each page, street, enemy and
// hero when he first meets it. They come into build/album, with a list of what they show. False: something was wrong.
bool MakeAlbum(int last = 0);
