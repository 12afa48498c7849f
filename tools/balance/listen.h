#pragma once

// Plays a minute of battle and a minute of the lobby as fast as ears can follow, and prints what the mixer gave out:
// loudness, peaks, spectrum, and how often a sound is the same as one just heard.
int Listen();
