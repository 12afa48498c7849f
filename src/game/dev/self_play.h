#pragma once
#include "engine/app/app.h"

namespace game {

void ReadTeaching(); // in each frame: leaves the page before a mode's first battle as soon as that can be left

// In each frame, counted by the caller: does what any battle asks of its player. He aims the gun, walks where there
// is somewhere to go, reads, and chooses in the tower.
void TakePart(int frame);

struct PictureTimes {
    float Every = 0;           // seconds from picture to picture; 0: only the turning points
    float From = 0, Until = 0; // a closer look at a part: nothing before, and the run ends there
    bool Strolls = false;      // he walks past everything, and nobody can hurt him
};

// Plays the way of a player: start, lobby, battle on this stage, its end, lobby. Tells what happened; 0 only when all
// of it did. With a display it draws a picture of each moment into build/pictures.
// `played`: how long it was for the player, in seconds. `heroes`: his team; none: whom he has.
int PlayBattle(engine::RunOptions options, int stageId, PictureTimes pictures = {}, double* played = nullptr,
               const std::vector<int>& heroes = {});

}
