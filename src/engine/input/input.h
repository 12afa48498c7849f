#pragma once
#include "engine/base/math.h"
#include "engine/base/scope.h"

#include <functional>
#include <set>
#include <span>
#include <string>
#include <vector>

namespace engine {

// clang-format off
enum class KeyCode {
    None, Left, Right, Up, Down, Space, Enter, Escape, Backspace, Delete, Tab, Home, End,
    RightButton, // right mouse button; the left one is a touch
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z, // letters have consecutive values
    Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12
};
// clang-format on

// The interface is measured in units. The window is 720 units wide, or 1440 units high if IsWide.
constexpr bool IsWide(Vec2 window) { return window.X > window.Y * 0.6f; }
constexpr float PixelsPerUnit(Vec2 window) { return IsWide(window) ? window.Y / 1440 : window.X / 720; }

struct Touch {
    enum class State { Began, Moved, Still, Ended };
    int Id = 0;
    Vec2 Position; // position in pixels, y up
    State Phase = State::Began;
    bool IsHandled = false;   // true: the interface uses this touch, the joystick ignores it
    bool IsCancelled = false; // true: the touch ended because the window lost its focus; no click
    Vec2 Start;               // position where the touch began
    double Time = 0;          // time when the touch reached its position, as in InputEvent
};

// An input event, created by SDL or by a test.
struct InputEvent {
    enum class Type { TouchDown, TouchMove, TouchUp, KeyDown, KeyUp, Text, Wheel, FocusLost, FocusGained };
    Type Kind = Type::TouchDown;
    int Finger = 0; // the mouse is finger 0
    Vec2 Position;  // position in pixels, y up; for Wheel: scrolled distance
    KeyCode Key = KeyCode::None;
    std::string Text;
    // Clock::WallTime() when the picture appeared that the player reacted to. Negative: time of the last picture.
    double Time = -1;
};

// The joystick on the screen. A dynamic one appears where the finger lands. A fixed one stays at its position, but a
// finger anywhere on the screen steers it.
class Joystick {
public:
    struct Layout {
        bool Dynamic = true;
        float Size = 170; // diameter of the joystick in interface units
        float Opacity = 1;
        Vec2 Position; // centre of a fixed stick, from the middle of the screen's lower edge
    };

    Vec2 Axis() const { return m_Axis; } // joystick's position, at most 1 from its centre (0, 0)
    bool IsHeld() const { return m_Finger >= 0; }
    bool IsEnabled() const { return m_IsEnabled; }
    // False: ends the current touch and calls the handlers for its end. True: a finger that is already down steers,
    // relative to where it landed.
    void SetEnabled(bool isEnabled);
    void SetLayout(const Layout& layout);
    Vec2 Centre() const { return m_Centre; } // joystick's centre in pixels, y up; Knob(): centre of its moving part
    Vec2 Knob() const;

    void OnTouchStart(Scope& scope, std::function<void()> f, const SourceLocation& caller = SourceLocation::current())
    {
        m_TouchStart.Add(scope, std::move(f), caller);
    }
    void OnMoveStart(Scope& scope, std::function<void()> f, const SourceLocation& caller = SourceLocation::current())
    {
        m_MoveStart.Add(scope, std::move(f), caller);
    }
    void OnMove(Scope& scope, std::function<void(Vec2)> f, const SourceLocation& caller = SourceLocation::current())
    {
        m_Move.Add(
            scope, [this, f = std::move(f)] { f(m_Axis); }, caller);
    }
    void OnMoveEnd(Scope& scope, std::function<void()> f, const SourceLocation& caller = SourceLocation::current())
    {
        m_MoveEnd.Add(scope, std::move(f), caller);
    }
    void OnTouchUp(Scope& scope, std::function<void()> f, const SourceLocation& caller = SourceLocation::current())
    {
        m_TouchUp.Add(scope, std::move(f), caller);
    }

private:
    void Frame(std::span<const Touch> touches, Vec2 keys, Vec2 screen);
    void SetAxis(Vec2 axis);
    void MoveToFixedPosition(); // does nothing for a dynamic stick
    float Radius() const;

    Layout m_Layout;
    Vec2 m_Axis, m_Centre, m_Screen{720, 1440};
    int m_Finger = -1;
    bool m_IsEnabled = true, m_IsMoving = false, m_IsByKeys = false;
    bool m_WasJustEnabled = false; // true: the joystick was enabled after the last frame
    Callbacks m_TouchStart, m_MoveStart, m_Move, m_MoveEnd, m_TouchUp;
    friend class Input;
};

// Touches, keys and the joystick, updated once per frame. Query what happened "in this frame" only in OnFrame,
// because a frame can have several steps or no step.
class Input {
public:
    std::span<const Touch> Touches() const { return m_Touches; }
    bool WasPointerPressed() const; // true in the frame in which the touch began
    bool IsPointerHeld() const;
    bool WasPointerReleased() const;
    Vec2 PointerPosition() const { return m_Pointer; }
    bool WasKeyPressed(KeyCode key) const { return m_KeysDown.contains(key); }
    bool IsKeyHeld(KeyCode key) const { return m_Keys.contains(key); }
    const std::string& Typed() const { return m_Typed; }
    Vec2 Wheel() const { return m_Wheel; }
    bool HasFocus() const { return m_HasFocus; } // false: the player uses another window
    Joystick& Stick() { return m_Stick; }
    void SetMultiTouch(bool isOn) { m_IsMultiTouch = isOn; }
    void SetSteerByLetters(bool isOn) { m_IsSteeredByLetters = isOn; } // true: the keys W, A, S and D steer too

    void Feed(InputEvent event) { m_Events.push_back(std::move(event)); }
    // Sets the function that passes touches to the interface. While it returns true for a touch, the stick ignores
    // it. It returns false when the touched page has closed: a stick that is enabled after that accepts the touch.
    void SetTouchHandler(std::function<bool(const Touch&)> handler) { m_TouchHandler = std::move(handler); }
    void Frame(Vec2 screen); // `screen`: the window's size in pixels

private:
    std::vector<InputEvent> m_Events;
    std::vector<Touch> m_Touches;
    std::set<KeyCode> m_Keys, m_KeysDown;
    std::string m_Typed;
    Vec2 m_Wheel, m_Pointer;
    bool m_HasFocus = true, m_IsMultiTouch = true, m_IsSteeredByLetters = true;
    std::function<bool(const Touch&)> m_TouchHandler;
    Joystick m_Stick;
};

}
