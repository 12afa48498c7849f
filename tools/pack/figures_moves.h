#pragma once
#include "pack/figures_pose.h"

namespace pack::figures {

struct Gait {
    float Stride = 0.6f, Lift = 0.16f; // legs' lengths: from the first touch to the last; of the foot
    float Ground = 0.55f;              // share of a round that a foot is on the ground
    float Bounce = 0.03f, Low = 0.04f, Sway = 0.025f, Lean = 6, Twist = 8, Wide = 0;
    float Swing = 0.35f;        // of the arms
    float Limp = 0;             // 0…1: the left foot drags
    float Ahead = 1, Aside = 0; // direction
};
// A step of legs, hips and trunk over `stance`, whose hands stay where they are but for the swing.
Stance Walk(const Gait& gait, const Stance& stance, float share);

struct Move {
    std::string Name;
    float Seconds;
    bool IsLoop;
    StanceAt At;
};

// Of a text of motions, as it counts for one of them. TextError.
std::vector<Move> ReadMoves(const Texts& texts, Texts::Text text, std::string_view motion);

}
