#pragma once
#include <functional>

namespace game {

// How cells come in when they are filled for the first time in an opening; later only those that `Only` picks. Last
// argument of View::Cells. `Done` is called when all are in.
struct PopIn { // one after another, with a sound, the list scrolling along
    float Delay = 0;
    std::function<bool(int cell)> Only = {};
    std::function<void()> Done = {};
    bool IsQuiet = false; // a long list stays where it is, and what is in view comes at once
};
struct SlideIn { // from the left, fading in; the next one begins a moment later
    float Delay = 0;
    float For = 0.1f, Gap = 0.03f;
    std::function<bool(int cell)> Only = {};
    std::function<void()> Done = {};
    float From = 200, Fade = 0; // 0: as long as it slides
};

struct Entrance {
    enum class Kind { None, Pop, Slide };
    Entrance() = default;
    Entrance(PopIn pop) : How(Kind::Pop), Is(std::move(pop)) {}
    Entrance(SlideIn slide)
        : How(Kind::Slide), Is{slide.Delay, std::move(slide.Only), std::move(slide.Done)}, For(slide.For),
          Gap(slide.Gap), From(slide.From), Fade(slide.Fade > 0 ? slide.Fade : slide.For)
    {}
    Kind How = Kind::None;
    PopIn Is;
    float For = 0, Gap = 0, From = 0, Fade = 0;
};

}
