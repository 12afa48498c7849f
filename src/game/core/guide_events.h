#pragma once

// What features tell the guide that leads a new player. It hears them only while it is on.
namespace game {

// Steps that others begin or end.
namespace NewGuideId {
inline constexpr int SPECIAL_GUIDE_2 = 9999; // how one walks
inline constexpr int PASS_1_1 = 10001, PASS_1_2 = 20003, PASS_1_3 = 61001, PASS_1_4 = 70003, PASS_1_5 = 120005;
inline constexpr int FIRST_CHARGE_UNLOCK = 130001, FIRST_CHARGE_CLOSE = 130002;
inline constexpr int SIGNIN_UNLOCK = 150001, SIGNIN_CLOSE = 150002;
inline constexpr int Farewell = 140002; // the last one
}

struct CheckNewGuide {};        // a form has opened where it may go on
struct CompleteCurrentGuide {}; // the player has done what its step asked for
struct CompleteGuide {          // he has done what this step wants, in turn or not
    int Step;
};
struct ResetGuide {}; // an unfinished lesson begins anew: its battle was given up
struct ExecuteGuide { // this step is due now, whatever it waits for otherwise
    int Step;
};

}
