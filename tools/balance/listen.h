#pragma once

// Plays a minute each of the lobby, a battle, seven heroes and all elites as fast as ears can follow, and prints what
// the mixer gave out: loudness, peaks, spectrum, and how often a sound is the same as one just heard.
int Listen();
