#pragma once
#include "engine/world/object.h"
#include "game/core/engine_names.h"

namespace game {

// For targets that heroes find by tag. Limits how many heroes aim at the same target.
class LockControl : public engine::Component {
public:
    int LockCount = 0, MaxLockCount = 4;
    bool IsMaxLock() const { return LockCount >= MaxLockCount; }

    void Fields(Archive& a) override { a("MaxLockCount", MaxLockCount); }
    void OnStart() override { LockCount = 0; }
};

}
