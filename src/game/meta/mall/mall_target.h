#pragma once

namespace game {

// Where the mall opens next: The<MallTarget>(). It forgets this when it has.
struct MallTarget {
    int ShowTarget = 0;          // 0 heroes, 1 chests, 2 adverts, 3 gems, 4 trial land
    int ShowRolePanelTarget = 0; // of the heroes' page: the entry that is scrolled to
};

}
