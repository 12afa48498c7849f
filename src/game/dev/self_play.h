#pragma once
#include "engine/app/app.h"

namespace game {

void CloseInstructions(); // call in each frame: closes a mode's instructions as soon as possible

// Call in each frame with the number of the frame. Does what a battle needs from the player: aims the gun, walks to
// goals, reads dialogues, and makes choices in the tower.
void ActInBattle(int frame);

struct PictureTimes {
    float Every = 0;                // seconds between pictures; 0: only important moments
    float From = 0, Until = 0;      // only takes pictures between these seconds, and ends the run at Until
    bool WalksThroughScene = false; // true: the team walks past everything, with invincible heroes
};

// Plays like a player: start, lobby, battle in this stage, its end, lobby. Prints what happened. Returns 0 only if
// all of it worked. With a display it saves a picture of each moment in build/pictures. `played`: receives the length
// in seconds of game time. `heroes`: the team; empty: the player's own.
int PlayBattle(engine::RunOptions options, int stageId, PictureTimes pictures = {}, double* played = nullptr,
               const std::vector<int>& heroes = {});

}
