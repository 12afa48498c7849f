#pragma once

namespace game {

// The page that the shop opens with next time: set The<MallTarget>() before opening it. The shop resets it after use.
struct MallTarget {
    int ShowTarget = 0;          // page of the shop: 0 heroes, 1 chests, 2 adverts, 3 diamonds, 4 trial land
    int ShowRolePanelTarget = 0; // panel that the heroes' page scrolls to
};

}
