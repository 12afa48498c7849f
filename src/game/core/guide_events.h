#pragma once

// Events for the guide that teaches new players. If the guide is off, nothing handles them.
namespace game {

// Steps of the guide that other parts of the game start or complete.
namespace NewGuideId {
inline constexpr int SPECIAL_GUIDE_2 = 9999; // the step that explains how to walk
inline constexpr int PASS_1_1 = 10001, PASS_1_2 = 20003, PASS_1_3 = 61001, PASS_1_4 = 70003, PASS_1_5 = 120005;
inline constexpr int FIRST_CHARGE_UNLOCK = 130001, FIRST_CHARGE_CLOSE = 130002;
inline constexpr int SIGNIN_UNLOCK = 150001, SIGNIN_CLOSE = 150002;
inline constexpr int Farewell = 140002; // the last step of the guide
}

struct CheckNewGuide {};        // a form has opened in which the guide may continue
struct CompleteCurrentGuide {}; // the player has completed the current step
struct CompleteGuide {          // the player has done what this step asks for, even if it is not the current one
    int Step;
};
struct ResetGuide {}; // restarts an unfinished lesson, because its battle was given up
struct ExecuteGuide { // starts this step now, without checking its conditions
    int Step;
};

}
