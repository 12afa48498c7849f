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
    RightButton, // the mouse's; its left one is a finger
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z, // each row without a gap
    Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12
};
// clang-format on

// How large a unit of the interface is: 720 are the window's width, or in a wide one 1440 its height.
constexpr bool IsWide(Vec2 window) { return window.X > window.Y * 0.6f; }
constexpr float PixelsPerUnit(Vec2 window) { return IsWide(window) ? window.Y / 1440 : window.X / 720; }

struct Touch {
    enum class What { Began, Moved, Still, Ended };
    int Id = 0;
    Vec2 Place; // pixels, y up
    What Phase = What::Began;
    bool IsTaken = false; // the interface has this finger
    bool IsLost = false;  // ended with the window's focus, not lifted: no click
    Vec2 From;            // where it landed
    double When = 0;      // see InputEvent
};

// What comes from outside: SDL's events, or a test's.
struct InputEvent {
    enum class What { TouchDown, TouchMove, TouchUp, KeyDown, KeyUp, Text, Wheel, FocusLost };
    What Kind = What::TouchDown;
    int Finger = 0; // the mouse is finger 0
    Vec2 Place;     // pixels, y up; of a wheel, how far
    KeyCode Key = KeyCode::None;
    std::string Text;
    // Clock::Real() when the picture appeared that the player reacted to. Below 0: the last one.
    double When = -1;
};

// The stick on the screen. A dynamic one appears where the finger lands. A fixed one has its place, but hears a
// finger anywhere: each direction then counts for itself.
class Joystick {
public:
    struct Layout {
        bool Dynamic = true;
        float Size = 170; // the interface's units
        float Opacity = 1;
        Vec2 Place{0, -120}; // a fixed one's middle, from the middle of the lower edge, y up
    };

    Vec2 Axis() const { return m_Axis; } // each −1…1; (0, 0) at rest
    bool IsHeld() const { return m_Finger >= 0; }
    bool IsEnabled() const { return m_IsEnabled; }
    // Off: a touch under way ends properly. On: a finger that is down already steers, from where it landed.
    void SetEnabled(bool isEnabled);
    void SetLayout(const Layout& layout);
    Vec2 Middle() const { return m_Middle; } // pixels, y up, for drawing; Knob is where the finger pulls it
    Vec2 Knob() const;

    void OnTouchStart(Scope& scope, std::function<void()> f, const Place& place = Place::current())
    {
        m_TouchStart.Add(scope, std::move(f), place);
    }
    void OnMoveStart(Scope& scope, std::function<void()> f, const Place& place = Place::current())
    {
        m_MoveStart.Add(scope, std::move(f), place);
    }
    void OnMove(Scope& scope, std::function<void(Vec2)> f, const Place& place = Place::current())
    {
        m_Move.Add(
            scope, [this, f = std::move(f)] { f(m_Axis); }, place);
    }
    void OnMoveEnd(Scope& scope, std::function<void()> f, const Place& place = Place::current())
    {
        m_MoveEnd.Add(scope, std::move(f), place);
    }
    void OnTouchUp(Scope& scope, std::function<void()> f, const Place& place = Place::current())
    {
        m_TouchUp.Add(scope, std::move(f), place);
    }

private:
    void Frame(std::span<const Touch> touches, Vec2 keys, Vec2 screen);
    void Pull(Vec2 axis);
    void Stand(); // a fixed one, in its place
    float Radius() const;

    Layout m_Layout;
    Vec2 m_Axis, m_Middle, m_Screen{720, 1440};
    int m_Finger = -1;
    bool m_IsEnabled = true, m_IsMoving = false, m_IsByKeys = false;
    bool m_IsNew = false; // has just been switched on
    Hearers m_TouchStart, m_MoveStart, m_Move, m_MoveEnd, m_TouchUp;
    friend class Input;
};

// Fingers, keys and the stick, read once a frame. "In this frame" belongs into OnFrame: a step may run twice or not.
class Input {
public:
    std::span<const Touch> Touches() const { return m_Touches; }
    bool PointerDown() const; // in this frame
    bool PointerHeld() const;
    bool PointerUp() const;
    Vec2 Pointer() const { return m_Pointer; }
    bool KeyDown(KeyCode key) const { return m_KeysDown.contains(key); }
    bool KeyHeld(KeyCode key) const { return m_Keys.contains(key); }
    const std::string& Typed() const { return m_Typed; }
    Vec2 Wheel() const { return m_Wheel; }
    Joystick& Stick() { return m_Stick; }
    void SetMultiTouch(bool isOn) { m_IsMultiTouch = isOn; }
    void SetSteerByLetters(bool isOn) { m_IsSteeredByLetters = isOn; } // W, A, S and D, beside the arrow keys

    void Feed(InputEvent event) { m_Fed.push_back(std::move(event)); }
    // The interface is asked for each finger; what it takes when it lands never reaches the stick.
    void SetTaker(std::function<bool(const Touch&)> taker) { m_Taker = std::move(taker); }
    void Frame(Vec2 screen); // the window's size in pixels

private:
    std::vector<InputEvent> m_Fed;
    std::vector<Touch> m_Touches;
    std::set<KeyCode> m_Keys, m_KeysDown;
    std::string m_Typed;
    Vec2 m_Wheel, m_Pointer;
    bool m_IsMultiTouch = true, m_IsSteeredByLetters = true;
    std::function<bool(const Touch&)> m_Taker;
    Joystick m_Stick;
};

}
