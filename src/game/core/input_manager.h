#pragma once
#include "engine/input/input.h"
#include "game/core/engine_names.h"

namespace game {

// Configures the joystick for the battle modes. The manager exists from program start, because the lobby sets the
// mode before a battle starts.
class InputManager {
public:
    static constexpr int Dynamic = 1; // moves the hero; the joystick appears under the finger
    static constexpr int Static = 2;  // aims the turret; the joystick is invisible

    InputManager();
    int InputMode() const { return m_InputMode; }
    void SetInputMode(int mode);

    void EnableInput();
    void DisableInput(); // also releases the joystick and hides the arrow below the leader
    bool IsEnableInput() const;
    Vec2 GetAxisXY() const;
    engine::Joystick& Stick() const; // the joystick, for access to its events
    // Returns the pointer's scene position at depth 0 (perspective: the camera's position); zero without a camera.
    static Vec3 GetMouseWorldPosition();

    // Shows or hides the arrow below the leader. Called when the player starts or stops moving the joystick.
    void ShowArrow(bool isShown);
    bool IsArrowShown() const { return m_IsArrowShown; }
    float ArrowAngle() const; // direction of the arrow below the leader, in degrees; 0: up, increases anticlockwise

private:
    int m_InputMode = Dynamic;
    bool m_IsArrowShown = false;
    Scope m_Scope;
};

}
