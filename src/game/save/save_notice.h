#pragma once
#include "game/core/feature.h"

namespace game {

// Opens the folder of saved games before any feature loads from it. In the lobby it shows the player which files
// could not be read or written. Failed writing is retried every second and reported again after each battle.
class SaveNotice : public Feature {
public:
    SaveNotice();
    ~SaveNotice() override; // tries a last time to write unsaved modules
    void Init() override;
    void Tick() override;

private:
    bool m_IsWarningDue = false; // true: report the next failed writing
};

}
