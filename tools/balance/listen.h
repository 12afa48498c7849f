#pragma once

// Measures the sound in the lobby, in several stages and in one mission of each kind: its loudness, its peaks, the
// difference between left and right, and sounds that cannot be heard. `only`: one stage, with each of its sounds (0:
// the lobby). False: a value is outside its limits.
bool Listen(int only = -1);
