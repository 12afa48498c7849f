/*
 * Sets up the engine's joystick for two control modes and remembers whether the arrow below the
 * leader is shown. The constructor connects the start and end of a joystick movement to ShowArrow,
 * which ignores them in Static mode. The axis and the enabled state are read from the joystick on
 * each call, so only the mode and the arrow flag are stored here.
 */
#include "game/core/input_manager.h"

#include "engine/draw/camera.h"

#include <cmath>

namespace game {

InputManager::InputManager()
{
    The<engine::Input>().SetMultiTouch(false);
    Stick().OnMoveStart(m_Scope, [this] { ShowArrow(true); });
    Stick().OnMoveEnd(m_Scope, [this] { ShowArrow(false); });
    SetInputMode(Dynamic);
    EnableInput();
}

engine::Joystick& InputManager::Stick() const { return The<engine::Input>().Stick(); }

void InputManager::SetInputMode(int mode)
{
    m_InputMode = mode;
    if (mode == Dynamic)
        Stick().SetLayout({.Dynamic = true, .Size = 170, .Opacity = 1});
    else // centred on the turret, so that the turret points at the finger
        Stick().SetLayout({.Dynamic = false, .Size = 800, .Opacity = 0, .Position = {0, 280}});
}

void InputManager::EnableInput() { Stick().SetEnabled(true); }

void InputManager::DisableInput()
{
    Stick().SetEnabled(false);
    // Cleared directly, because ShowArrow would leave the flag unchanged in Static mode.
    m_IsArrowShown = false;
}

bool InputManager::IsEnableInput() const { return Stick().IsEnabled(); }
Vec2 InputManager::GetAxisXY() const { return Stick().Axis(); }

Vec3 InputManager::GetMouseWorldPosition()
{
    const engine::Camera* camera = engine::Camera::Main();
    const Vec2 pointer = The<engine::Input>().PointerPosition();
    return camera ? camera->ToWorld({pointer.X, pointer.Y, 0}) : Vec3{};
}

void InputManager::ShowArrow(bool isShown)
{
    if (m_InputMode != Static) m_IsArrowShown = isShown;
}

float InputManager::ArrowAngle() const
{
    const Vec2 axis = GetAxisXY();
    // With X as the first argument, atan2 measures clockwise from up; the minus sign reverses
    // this. Axis (1, 0), to the right, gives -90.
    return -engine::Degrees(std::atan2(axis.X, axis.Y));
}

}
