#pragma once
#include <functional>

namespace game {

// How the cells of a list appear one after another when View::FillList fills the list for the first time after its
// view opened. Later only new cells enter like this.
struct CellAnimation {
    float Delay = 0;         // seconds before the first cell appears
    float Interval = 0;      // seconds from one cell to the next; 0: no animation
    float Duration = 0;      // seconds that each cell's animation lasts
    float FadeDuration = 0;  // seconds in which a cell fades in; 0: visible at once
    float StartScale = 1;    // scale of a cell when it appears
    float PeakScale = 0;     // scale of a cell after two thirds of `Duration`; 0: changes directly to 1
    float SlideDistance = 0; // distance in units that a cell slides in from the left
    bool IsLoud = false;     // true: plays a sound for each cell and scrolls to new cells
    bool OnlyInView = false; // true: animates only cells in view, shows the others at once
    bool IsBottomUp = false; // true: the last cell appears first
    std::function<bool(int cell)> IsNewCell = {};
    std::function<void()> OnDone = {}; // called when all cells have appeared
};

inline CellAnimation PopIn(float delay = 0)
{
    return {.Delay = delay, .Interval = 0.1f, .Duration = 0.1f, .StartScale = 1.5f, .IsLoud = true};
}
inline CellAnimation QuickPopIn(float delay = 0) // short animation for long lists
{
    return {.Delay = delay, .Interval = 0.03f, .Duration = 0.03f, .StartScale = 1.2f, .OnlyInView = true};
}
inline CellAnimation GrowIn(float delay = 0)
{
    return {.Delay = delay,
            .Interval = 0.03f,
            .Duration = 0.03f,
            .FadeDuration = 0.03f,
            .StartScale = 0.5f,
            .PeakScale = 1.2f};
}
inline CellAnimation SlideIn(float delay = 0)
{
    return {.Delay = delay, .Interval = 0.03f, .Duration = 0.1f, .FadeDuration = 0.1f, .SlideDistance = 200};
}
inline CellAnimation ClimbIn()
{
    return {.Delay = 0.035f, .Interval = 0.035f, .OnlyInView = true, .IsBottomUp = true};
}

}
