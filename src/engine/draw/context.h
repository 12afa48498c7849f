#pragma once
#include "engine/base/math.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// The window, its graphics context and the state that all drawing shares. They survive a restart of the game. Only
// the game thread draws. Without a display every call is allowed and does nothing.
namespace engine {

struct WindowOptions {
    std::string Title = "Cinderhold";
    int Width = 720, Height = 1440;
    bool IsHidden = false;
};
// Returns false if there is no display. If the window is already open, only its size changes.
bool OpenWindow(const WindowOptions& options = {});
std::string WindowError(); // the system's message from the last failed OpenWindow
void CloseWindow();
bool HasDisplay();
bool HasGraphicsCard(); // false: software rendering, which is slow
Vec2 WindowSize();      // pixels; without a window: the size passed to OpenWindow
void ShowFrame();       // shows the finished frame and starts the next one

struct PixelRect {
    int X = 0, Y = 0, Width = 0, Height = 0; // rectangle in pixels, y up
    bool operator==(const PixelRect&) const = default;
};

// How the next draw calls combine with the existing picture.
enum class Blend { None, Alpha, Premultiplied, Add, Multiply, Max }; // Max: the larger of both values, per channel
// Write: tests and writes depth; WriteOnly: writes depth but no colour; Behind: draws only where something is in
// front.
enum class Depth { None, Test, Write, WriteOnly, Behind };
enum class Cull { None, Back, Front };
struct DrawState {
    engine::Blend Blend = engine::Blend::None;
    engine::Depth Depth = engine::Depth::None;
    engine::Cull Cull = engine::Cull::None;
    bool operator==(const DrawState&) const = default;
};
void SetDrawState(const DrawState& state); // costs nothing if the state is the same
void SetScissor(const PixelRect* rect);    // limits drawing to this rectangle; null: no limit
void Clear(const Color* color, bool withDepth = true);
void ForgetDrawState(); // call after foreign code has used the graphics context

// Pixels in memory: four bytes per pixel, top row first.
struct Picture {
    int Width = 0, Height = 0;
    std::vector<uint8_t> Pixels;
    static Picture Read(std::string_view bytes); // PNG, SVG …; throws if it cannot be decoded
};
Picture ReadPicture(); // reads the pixels of the current render target
bool SavePng(const Picture& picture, const std::string& file);

int DrawCalls(); // number of draw calls in the current frame

}
