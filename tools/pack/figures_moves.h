#pragma once
#include "pack/figures_pose.h"

#include <stdexcept>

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

struct MotionError : std::runtime_error {
    MotionError(int line, const std::string& text) : std::runtime_error(text), Line(line) {}
    int Line;
};

// Motions are written in content/models/motions/, one text for heroes, giants and the crowd:
//     stance NAME [like OTHER]            how a body stands: hips, hands, feet …, as in Stance
//     gait NAME [like OTHER]              how it walks, as in Gait
//     film CLIP SECONDS STANCE            keys follow: a share of the time, and what is different from there
//     loop CLIP SECONDS STANCE            a stance with waves: ~far:rounds:late, ^far:from:to
//     walk CLIP SECONDS GAIT STANCE
//     part CLIP OTHER FROM TO [loop]      a piece of another clip
//     same CLIP OTHER
// Values are set, or changed by += -= *=. "= NAME" takes a whole stance. CLIP_2-5 are four clips. A line that begins
// with [run stomp] or [not run] counts only for these motions.
std::vector<Move> ReadMoves(std::string_view text, std::string_view motion); // MotionError

}
