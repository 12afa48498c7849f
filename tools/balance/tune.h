#pragma once

// How strong each street's enemies may be, from 1-8 on, so that players who have trained, careful and careless in
// turn, lose the first fight there one time in three: what StageDifficulty should say. Beside it, who wins then: who
// has lost there and looks out should; who stands still or has not trained since 1-8 should not. False: something was
// wrong.
bool Tune(int fights);
