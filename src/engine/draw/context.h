#pragma once
#include "engine/base/math.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// The window with its graphics context, and what all drawing shares. It outlives a restart of the game; only the game
// thread draws. Without a display every call is allowed and does nothing.
namespace engine {

struct WindowOptions {
    std::string Title = "Cinderhold";
    int Width = 720, Height = 1440;
    bool IsHidden = false;
};
bool OpenWindow(const WindowOptions& options = {}); // open already: only the size changes. False: no display
std::string WhyNoWindow(); // it did not open, as the system says
void CloseWindow();
bool HasDisplay();
bool HasGraphicsCard(); // false: the processor draws, slowly
Vec2 WindowSize();      // pixels; that of the options while there is no window
void ShowFrame();       // what was drawn appears

struct PixelRect {
    int X = 0, Y = 0, Width = 0, Height = 0; // pixels, y up
    bool operator==(const PixelRect&) const = default;
};

// How the next draw calls write into the picture.
enum class Blend { None, Alpha, Premultiplied, Add, Multiply, Most }; // Most: of both, in each channel
// Write tests too; WriteOnly leaves the colours alone; Behind draws only where something stands before it.
enum class Depth { None, Test, Write, WriteOnly, Behind };
enum class Cull { None, Back, Front };
struct DrawState {
    engine::Blend Blend = engine::Blend::None;
    engine::Depth Depth = engine::Depth::None;
    engine::Cull Cull = engine::Cull::None;
    bool operator==(const DrawState&) const = default;
};
void SetDrawState(const DrawState& state); // cheap when it is the same
void SetScissor(const PixelRect* rect);    // none: the whole target
void Clear(const Color* color, bool withDepth = true);
void ForgetDrawState(); // after code of others has drawn

// Pixels in memory: four bytes each, top row first.
struct Picture {
    int Width = 0, Height = 0;
    std::vector<uint8_t> Pixels;
    static Picture Read(std::string_view bytes); // PNG, SVG …; an error when they are no picture
};
Picture ReadPicture(); // of the target that is drawn into now
bool SavePng(const Picture& picture, const std::string& file);

int DrawCalls(); // of the frame so far

}
