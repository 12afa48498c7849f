#pragma once

// What forms tell the guide that leads a new player. Only while it is on: IsGuideOn.
namespace game {

struct CheckNewGuide {};        // a form has opened where it may go on
struct CompleteCurrentGuide {}; // the player has done what its step asked for
struct CompleteGuide {          // he has done what this step wants, in turn or not
    int Step;
};

}
