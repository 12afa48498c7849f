/*
 * Turns queued events into the state of touches, keys, text and wheel for one frame, and steers
 * the joystick with it. Input::Frame clears what belonged to the last frame, applies the events
 * and defers touch events that would hide a phase from readers. The touch handler then claims
 * touches for the interface, and the stick gets the list afterwards, so it can skip the claimed
 * ones. Joystick::Frame follows either one finger or the keys and reports start, movement and end
 * through its callbacks.
 */
#include "engine/input/input.h"

#include "engine/base/clock.h"
#include "engine/base/services.h"

#include <algorithm>

namespace engine {

float Joystick::Radius() const { return m_Layout.Size / 2 * PixelsPerUnit(m_Screen); }
Vec2 Joystick::Knob() const { return m_Centre + m_Axis * Radius(); }

void Joystick::MoveToFixedPosition()
{
    // On a 720 by 1440 window one unit is one pixel, so position (0, 200) puts the centre at (360,
    // 200). Frame repeats this because the window can change its size.
    if (!m_Layout.Dynamic) m_Centre = Vec2{m_Screen.X / 2, 0} + m_Layout.Position * PixelsPerUnit(m_Screen);
}

void Joystick::SetEnabled(bool isEnabled)
{
    m_WasJustEnabled = isEnabled && !m_IsEnabled;
    m_IsEnabled = isEnabled;
    // A frame without touches and keys takes the release path below, which calls the end handlers
    // if the stick was in use.
    if (!isEnabled) Frame({}, {}, m_Screen);
}

void Joystick::SetLayout(const Layout& layout)
{
    m_Layout = layout;
    MoveToFixedPosition();
}

void Joystick::SetAxis(Vec2 axis)
{
    const float length = Length(axis);
    // Lengths below 0.1 count as centred and lengths above 1 are cut to 1: a finger 1.5 radii away
    // gives full deflection.
    m_Axis = length < 0.1f ? Vec2{} : length > 1 ? axis / length : axis;
    const bool isMoving = m_Axis != Vec2{};
    // m_IsMoving stays true when the axis returns to the centre, so one hold has at most one move
    // start. Only the release in Frame clears it.
    if (isMoving && !m_IsMoving) {
        m_IsMoving = true;
        m_MoveStart.Call();
    }
    if (isMoving) m_Move.Call();
}

void Joystick::Frame(std::span<const Touch> touches, Vec2 keys, Vec2 screen)
{
    m_Screen = screen;
    MoveToFixedPosition();
    const Touch* ownTouch = nullptr;
    for (const Touch& touch : touches) {
        // If the interface takes over the stick's finger, `ownTouch` stays null and the stick is
        // released below.
        if (touch.IsHandled || !m_IsEnabled) continue;
        if (touch.Id == m_Finger) ownTouch = &touch;
        const bool isLanding =
            touch.Phase == Touch::State::Began || (m_WasJustEnabled && touch.Phase != Touch::State::Ended);
        // The first finger keeps the stick until it is released, and a stick steered by keys
        // accepts no finger.
        if (m_Finger >= 0 || m_IsByKeys || !isLanding) continue;
        m_Finger = touch.Id;
        if (m_Layout.Dynamic) m_Centre = touch.Start;
        ownTouch = &touch;
        m_TouchStart.Call();
    }
    m_WasJustEnabled = false;
    if (m_Finger >= 0 && ownTouch && ownTouch->Phase != Touch::State::Ended) {
        SetAxis((ownTouch->Position - m_Centre) / Radius());
        return;
    }
    // When the finger lifts while keys are held, m_Finger is still set, so this frame reports the
    // release and the keys take over in the next one.
    const bool wantsKeys = m_IsEnabled && keys != Vec2{} && m_Finger < 0;
    if (wantsKeys) {
        if (!m_IsByKeys) {
            m_IsByKeys = true;
            if (m_Layout.Dynamic) m_Centre = {screen.X / 2, screen.Y * 0.2f};
            m_TouchStart.Call();
        }
        SetAxis(keys);
        return;
    }
    if (m_Finger < 0 && !m_IsByKeys) return;
    m_Finger = -1;
    m_IsByKeys = false;
    m_Axis = {};
    if (std::exchange(m_IsMoving, false)) m_MoveEnd.Call();
    m_TouchUp.Call();
}

bool Input::WasPointerPressed() const { return !m_Touches.empty() && m_Touches.front().Phase == Touch::State::Began; }
bool Input::IsPointerHeld() const { return !m_Touches.empty() && m_Touches.front().Phase != Touch::State::Ended; }
bool Input::WasPointerReleased() const
{
    return !m_Touches.empty() && m_Touches.front().Phase == Touch::State::Ended;
}

void Input::Frame(Vec2 screen)
{
    const auto isOver = [](const Touch& touch) { return touch.Phase == Touch::State::Ended; };
    std::erase_if(m_Touches, isOver);
    for (Touch& touch : m_Touches) touch.Phase = Touch::State::Still;
    m_KeysDown.clear();
    m_Typed.clear();
    m_Wheel = {};

    const auto find = [&](int finger) {
        return std::find_if(m_Touches.begin(), m_Touches.end(),
                            [&](const Touch& touch) { return touch.Id == finger; });
    };
    std::vector<InputEvent> later; // deferred to the next frame, so that no short tap is lost
    const double now = The<Clock>().WallTime();
    for (Touch& touch : m_Touches) touch.Time = now;
    for (InputEvent& event : m_Events) {
        using Type = InputEvent::Type;
        if (event.Time < 0) event.Time = now;                // events deferred from the last frame keep their time
        // This comparison relies on the three touch types being the first values of the enum.
        if (event.Kind <= Type::TouchUp && !later.empty()) { // defers later touches too, to keep their order
            later.push_back(std::move(event));
            continue;
        }
        const auto touch = find(event.Finger);
        // A touch that began in this frame must stay Began until the frame ends. With down and up
        // in one batch, this frame shows Began and the next one Ended.
        const bool isNew = touch != m_Touches.end() && touch->Phase == Touch::State::Began;
        switch (event.Kind) {
        case Type::TouchDown:
            if (m_IsMultiTouch ? touch == m_Touches.end() : m_Touches.empty())
                m_Touches.push_back(
                    {.Id = event.Finger, .Position = event.Position, .Start = event.Position, .Time = event.Time});
            else if (m_IsMultiTouch ? isOver(*touch) : std::all_of(m_Touches.begin(), m_Touches.end(), isOver))
                later.push_back(std::move(event)); // keep the new touch until the ended one is removed
            break;
        case Type::TouchMove:
            // Finger 0 moves the pointer even without a touch, so a hovering mouse is followed.
            m_Pointer = event.Finger == 0 ? event.Position : m_Pointer;
            if (touch == m_Touches.end() || isOver(*touch)) break;
            if (isNew) {
                later.push_back(std::move(event));
            } else {
                touch->Position = event.Position;
                touch->Phase = Touch::State::Moved;
                touch->Time = event.Time;
            }
            break;
        case Type::TouchUp:
            if (isNew) {
                later.push_back(std::move(event));
            } else if (touch != m_Touches.end()) {
                touch->Position = event.Position;
                touch->Phase = Touch::State::Ended;
                touch->Time = event.Time;
            }
            break;
        case Type::KeyDown:
            // Repeated KeyDown events of a held key are not new presses, except for Backspace,
            // which can delete on each repeat.
            if (m_Keys.insert(event.Key).second || event.Key == KeyCode::Backspace) m_KeysDown.insert(event.Key);
            break;
        case Type::KeyUp: m_Keys.erase(event.Key); break;
        case Type::Text: m_Typed += event.Text; break;
        case Type::Wheel: m_Wheel += event.Position; break;
        case Type::FocusLost:
            for (Touch& held : m_Touches) {
                held.Phase = Touch::State::Ended;
                held.IsCancelled = true;
            }
            m_Keys.clear();
            later.clear();
            m_HasFocus = false;
            break;
        case Type::FocusGained: m_HasFocus = true; break;
        }
    }
    // Deferred events stay ahead of newer ones, because Feed appends behind them.
    m_Events = std::move(later);
    if (!m_Touches.empty()) m_Pointer = m_Touches.front().Position;

    for (size_t i = 0; i < m_Touches.size(); ++i) {
        Touch& touch = m_Touches[i];
        // The handler sees new touches and those it holds. Once it has returned false for a touch,
        // it is not asked about it again.
        if (!m_TouchHandler || (touch.Phase != Touch::State::Began && !touch.IsHandled)) continue;
        touch.IsHandled = m_TouchHandler(touch);
    }
    const auto held = [&](KeyCode arrow, KeyCode letter) {
        return float(IsKeyHeld(arrow) || (m_IsSteeredByLetters && IsKeyHeld(letter)));
    };
    // Opposite keys cancel out. Right and Up give (1, 1), which SetAxis shortens to about (0.71,
    // 0.71).
    const Vec2 keys{held(KeyCode::Right, KeyCode::D) - held(KeyCode::Left, KeyCode::A),
                    held(KeyCode::Up, KeyCode::W) - held(KeyCode::Down, KeyCode::S)};
    m_Stick.Frame(m_Touches, keys, screen);
}

}
