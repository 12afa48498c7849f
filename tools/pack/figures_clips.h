#pragma once
#include "pack/figures_pose.h"

namespace pack::figures {

// How a figure walks. The names are explained in content/models/README.md.
struct Gait {
    float Stride = 0.6f, Lift = 0.16f; // length of a step and height of the foot; 1: length of a leg
    float Ground = 0.55f;              // share of the time that a foot is on the ground
    float Bounce = 0.03f, Low = 0.04f, Sway = 0.025f, Lean = 6, Twist = 8, Wide = 0;
    float Swing = 0.35f;        // how far the arms swing; 1: length of an arm
    float Limp = 0;             // 0-1: how much the left foot drags
    float Ahead = 1, Aside = 0; // walking direction: forwards and sideways
};
// Returns `stance` with legs, hips and trunk moved by walking. Hands only swing. `share`: 0-1, progress in a cycle of
// two steps.
Stance Walk(const Gait& gait, const Stance& stance, float share);

// A clip made of stances, before it becomes a clip of a model.
struct StanceClip {
    std::string Name;
    float Seconds;
    bool IsLoop;
    StanceFunction StanceAt;
};

// Reads the clips in a script that are for figures with this `motion`, for example "archer". Throws ScriptError.
std::vector<StanceClip> ReadStanceClips(const Scripts& scripts, Scripts::Script script, std::string_view motion);

}
