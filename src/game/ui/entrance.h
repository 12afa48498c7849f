#pragma once
#include <functional>

namespace game {

// How the cells of a list appear one after another when View::Cells fills the list for the first time after its view
// opened. Later only the cells that `Only` selects enter like this.
struct Entrance {
    float Delay = 0;         // seconds before the first cell
    float Gap = 0;           // seconds from one cell to the next; 0: no entrance
    float For = 0;           // seconds that a cell moves
    float Fade = 0;          // seconds; 0: visible at once
    float Scale = 1;         // of a cell when it appears
    float Peak = 0;          // scale after two thirds of the time; 0: straight to 1
    float Left = 0;          // units from where the cell slides to its position
    bool IsLoud = false;     // with a sound, and the list scrolls along
    bool IsInView = false;   // only cells in view, the others are visible at once
    bool IsBottomUp = false; // the last cell first
    std::function<bool(int cell)> Only = {};
    std::function<void()> Done = {}; // called when all cells have appeared
};

inline Entrance PopIn(float delay = 0)
{
    return {.Delay = delay, .Gap = 0.1f, .For = 0.1f, .Scale = 1.5f, .IsLoud = true};
}
inline Entrance QuickPopIn(float delay = 0) // for long lists
{
    return {.Delay = delay, .Gap = 0.03f, .For = 0.03f, .Scale = 1.2f, .IsInView = true};
}
inline Entrance GrowIn(float delay = 0)
{
    return {.Delay = delay, .Gap = 0.03f, .For = 0.03f, .Fade = 0.03f, .Scale = 0.5f, .Peak = 1.2f};
}
inline Entrance SlideIn(float delay = 0)
{
    return {.Delay = delay, .Gap = 0.03f, .For = 0.1f, .Fade = 0.1f, .Left = 200};
}
inline Entrance ClimbIn() { return {.Delay = 0.035f, .Gap = 0.035f, .IsInView = true, .IsBottomUp = true}; }

}
