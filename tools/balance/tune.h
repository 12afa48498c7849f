#pragma once

// How strong each stage's enemies may be, so that players who have come there by themselves, careful and careless in
// turn, win about seven fights of ten: what StageDifficulty should say. Beside it, who else wins then: from 1-8 on
// nobody should who stands still or has not trained since. False: something was wrong.
bool Tune(int fights);
