#pragma once
#include "game/core/feature.h"

namespace game {

// Begins the player's files before any feature loads one, and tells the player in the lobby what could not be read or
// written: the latter again after each battle, and it is tried each second.
class SaveNotice : public Feature {
public:
    SaveNotice();
    ~SaveNotice() override; // the last try for what is not on the disk yet
    void Init() override;
    void Tick() override;

private:
    bool m_IsWarningDue = false; // about what cannot be written
};

}
