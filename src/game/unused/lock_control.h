#pragma once
#include "engine/world/object.h"
#include "game/core/engine_names.h"

namespace game {

// On what heroes aim at by its tag. Only so many of them lock on to one thing.
class LockControl : public engine::Component {
public:
    int LockCount = 0, MaxLockCount = 4;
    bool IsMaxLock() const { return LockCount >= MaxLockCount; }

    void Fields(Archive& a) override { a("MaxLockCount", MaxLockCount); }
    void OnStart() override { LockCount = 0; }
};

}
