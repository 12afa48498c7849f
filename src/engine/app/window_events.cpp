/*
 * Connects the SDL window to the game: it translates SDL's events into the engine's input events,
 * chooses and reports window sizes, and pauses the game while the window is minimized.
 * FeedWindowEvents empties SDL's queue and converts positions to pixels with y up, so mouse and
 * fingers arrive in the same form. WaitWhileMinimized leaves events in that queue, so that the
 * next FeedWindowEvents still receives them. Several functions use the window of the current
 * OpenGL context and treat its absence as a normal case.
 */
#include "engine/app/window_events.h"

#include "engine/base/clock.h"
#include "engine/base/services.h"
#include "engine/draw/context.h"
#include "engine/input/input.h"
#include "engine/sound/sounds.h"

#include <cstdio>
#include <SDL.h>

namespace engine {

namespace {

KeyCode ToKeyCode(SDL_Keycode key)
{
    // Maps a run of keys by distance: SDLK_c is 2 after SDLK_a and gives KeyCode::A + 2. This
    // needs the letters, digits and function keys of KeyCode to be consecutive and in SDL's order.
    const auto inRow = [key](SDL_Keycode first, SDL_Keycode last, KeyCode firstCode) {
        return key >= first && key <= last ? KeyCode(int(firstCode) + key - first) : KeyCode::None;
    };
    for (const KeyCode one : {inRow(SDLK_a, SDLK_z, KeyCode::A), inRow(SDLK_0, SDLK_9, KeyCode::Digit0),
                              inRow(SDLK_F1, SDLK_F12, KeyCode::F1)}) {
        if (one != KeyCode::None) return one;
    }
    switch (key) {
    case SDLK_LEFT: return KeyCode::Left;
    case SDLK_RIGHT: return KeyCode::Right;
    case SDLK_UP: return KeyCode::Up;
    case SDLK_DOWN: return KeyCode::Down;
    case SDLK_SPACE: return KeyCode::Space;
    case SDLK_RETURN:
    case SDLK_KP_ENTER: return KeyCode::Enter;
    case SDLK_AC_BACK: // back button of phones
    case SDLK_ESCAPE: return KeyCode::Escape;
    case SDLK_BACKSPACE: return KeyCode::Backspace;
    case SDLK_DELETE: return KeyCode::Delete;
    case SDLK_TAB: return KeyCode::Tab;
    case SDLK_HOME: return KeyCode::Home;
    case SDLK_END: return KeyCode::End;
    default: return KeyCode::None;
    }
}

// Converts a position of the mouse to pixels with y up. SDL reports it in window units, which can be larger than
// pixels.
Vec2 ToPixels(uint32_t window, int x, int y)
{
    int width = 0, height = 0;
    if (SDL_Window* of = SDL_GetWindowFromID(window)) SDL_GetWindowSize(of, &width, &height);
    // An unknown window leaves both sizes at 0; this also prevents a division by zero.
    if (width <= 0 || height <= 0) return {};
    const Vec2 size = WindowSize();
    // Example: in a window of 400 x 300 units with 800 x 600 pixels, the point (100, 50) becomes
    // (200, 500).
    return {float(x) * size.X / float(width), size.Y - float(y) * size.Y / float(height)};
}

}

Vec2 FittingWindowSize(Vec2 last)
{
    SDL_Rect screen{0, 0, 0, 0};
    // SDL counts the starts of a subsystem, so this works before a window exists, and the matching
    // quit does not end video for other users.
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) == 0) {
        if (SDL_GetDisplayUsableBounds(0, &screen) != 0) screen.h = 0;
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
    constexpr float Smallest = 200;
    // If the screen's size is unknown, its height is 0 and no last size passes this test.
    if (std::min(last.X, last.Y) >= Smallest && last.X <= float(screen.w) && last.Y <= float(screen.h)) return last;
    constexpr int FullHeight = 1440; // pixels; at this height one unit of the interface is one pixel
    // 90%: leaves room for the title bar
    const int height = screen.h > 0 ? std::min(FullHeight, screen.h * 9 / 10) : FullHeight;
    // The window is half as wide as high: a usable height of 1000 gives 450 x 900, and one of 2000
    // is limited to 720 x 1440.
    return {float(height / 2), float(height)};
}

std::optional<Vec2> NormalWindowSize()
{
    SDL_Window* window = SDL_GL_GetCurrentWindow();
    constexpr uint32_t Others = SDL_WINDOW_MAXIMIZED | SDL_WINDOW_MINIMIZED | SDL_WINDOW_FULLSCREEN;
    // In these states the size is not the one the window returns to, so the caller gets no value.
    if (!window || (SDL_GetWindowFlags(window) & Others)) return {};
    int width = 0, height = 0;
    SDL_GetWindowSize(window, &width, &height);
    return Vec2{float(width), float(height)};
}

bool FeedWindowEvents(Input& input)
{
    using Type = InputEvent::Type;
    bool isOpen = true;
    SDL_Event event;
    // The interface ignores a tap that is earlier than the form under it. An event may have arrived before the last
    // frame's picture appeared, so all events get the time at which that frame started. SDL's own time stamps do not
    // help: SDL sets them only in SDL_PollEvent.
    const auto& clock = The<Clock>();
    const double when = clock.WallTime() - double(clock.WallElapsed());
    while (SDL_PollEvent(&event)) {
        const auto mouse = [&](Type type, uint32_t window, int x, int y) {
            input.Feed({.Kind = type, .Position = ToPixels(window, x, y), .Time = when});
        };
        const auto finger = [&](Type type) {
            const Vec2 size = WindowSize();
            // SDL gives fingers as fractions of the window with y down: (0.25, 0.25) in 400 x 800
            // pixels becomes (100, 600).
            const Vec2 position{event.tfinger.x * size.X, (1 - event.tfinger.y) * size.Y};
            // The remainder is taken before the conversion to int, which could not hold all 64
            // bits: 1234567 becomes 568.
            const int id = 1 + int(event.tfinger.fingerId % 1000); // 0 is the mouse; SDL's ids have 64 bits
            input.Feed({.Kind = type, .Finger = id, .Position = position, .Time = when});
        };
        switch (event.type) {
        // The loop goes on after this, so the events behind it are still fed.
        case SDL_QUIT: isOpen = false; break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            // The right button is passed on as a key, without position or time, so it does not act
            // as a tap.
            if (const bool isDown = event.type == SDL_MOUSEBUTTONDOWN; event.button.button == SDL_BUTTON_RIGHT)
                input.Feed({.Kind = isDown ? Type::KeyDown : Type::KeyUp, .Key = KeyCode::RightButton});
            else if (event.button.button == SDL_BUTTON_LEFT && event.button.which != SDL_TOUCH_MOUSEID)
                mouse(isDown ? Type::TouchDown : Type::TouchUp, event.button.windowID, event.button.x,
                      event.button.y);
            break;
        case SDL_MOUSEMOTION:
            // SDL also reports touches as movements of a mouse. They are skipped because the
            // finger events below already deliver them.
            if (event.motion.which != SDL_TOUCH_MOUSEID)
                mouse(Type::TouchMove, event.motion.windowID, event.motion.x, event.motion.y);
            break;
        case SDL_MOUSEWHEEL:
            // Position holds the distance scrolled here, not a place in the window.
            input.Feed({.Kind = Type::Wheel, .Position = {event.wheel.preciseX, event.wheel.preciseY}});
            break;
        case SDL_FINGERDOWN: finger(Type::TouchDown); break;
        case SDL_FINGERMOTION: finger(Type::TouchMove); break;
        case SDL_FINGERUP: finger(Type::TouchUp); break;
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            // A key that ToKeyCode does not know is still fed, as KeyCode::None. Typed characters
            // come separately, through SDL_TEXTINPUT.
            input.Feed({.Kind = event.type == SDL_KEYDOWN ? Type::KeyDown : Type::KeyUp,
                        .Key = ToKeyCode(event.key.keysym.sym)});
            break;
        case SDL_TEXTINPUT: input.Feed({.Kind = Type::Text, .Text = event.text.text}); break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) input.Feed({.Kind = Type::FocusLost});
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) input.Feed({.Kind = Type::FocusGained});
            break;
        default: break;
        }
    }
    return isOpen;
}

void ShowCursor(bool isShown) { SDL_ShowCursor(isShown ? SDL_ENABLE : SDL_DISABLE); }

bool WaitWhileMinimized()
{
    const auto isMinimized = [] {
        SDL_Window* window = SDL_GL_GetCurrentWindow();
        // A request to quit ends the wait. SDL_HasEvent leaves it in the queue, so
        // FeedWindowEvents finds it afterwards.
        return window && (SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED) && !SDL_HasEvent(SDL_QUIT);
    };
    if (!isMinimized()) return false;
    The<Sounds>().SetPaused(true);
    while (isMinimized()) {
        SDL_Delay(50);
        // Lets SDL take in news from the system without removing events; without it the minimized
        // flag would not change and the loop would not end.
        SDL_PumpEvents();
    }
    The<Sounds>().SetPaused(false);
    return true;
}

void ShowSystemMessage(const std::string& title, const std::string& text)
{
    // Printed first because the message box blocks until it is closed, and it may not be possible
    // to show one.
    std::fprintf(stderr, "%s\n", text.c_str());
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr);
}

}
