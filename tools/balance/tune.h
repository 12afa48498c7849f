#pragma once

// How strong each stage's enemies may be, so that a careful player who has come there by himself wins about seven
// fights of ten: what StageDifficulty should say. False: something was wrong.
bool Tune(int fights);
