#pragma once
#include "engine/input/input.h"
#include "game/core/engine_names.h"

namespace game {

// The stick as the battle modes want it. Lives for the run: the lobby sets the mode before there is a battle.
class InputManager {
public:
    static constexpr int Dynamic = 1; // steers the hero, appears under the finger
    static constexpr int Static = 2;  // aims the turret, unseen

    InputManager();
    int InputMode() const { return m_InputMode; }
    void SetInputMode(int mode);

    void EnableInput();
    void DisableInput(); // a held stick is let go, the arrow hidden
    bool IsEnableInput() const;
    Vec2 GetAxisXY() const;
    engine::Joystick& Stick() const;     // its events
    static Vec3 GetMouseWorldPosition(); // the pointer on the camera's own plane; zero without a camera

    // The arrow under the leader: shown while the stick is moved.
    void ShowArrow(bool isShown);
    bool IsArrowShown() const { return m_IsArrowShown; }
    float ArrowAngle() const; // degrees, 0 up, counter-clockwise

private:
    int m_InputMode = Dynamic;
    bool m_IsArrowShown = false;
    Scope m_Scope;
};

}
