#pragma once
#include "game/battle/population/pickup.h"

namespace engine {
class Animator;
}

namespace game {

struct TrapData : SceneEntityData {
    explicit TrapData(int residueId, const std::string& assetName) : TrapResidueId(residueId)
    {
        AssetName = assetName;
    }
    const int TrapResidueId; // what it leaves
};

// A plant that feels steps. It bows to whoever comes near, and where it stood the ground is poisoned.
class Trap : public Pickup {
public:
    Trap() : Pickup(3) {}

private:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    bool Take(RoleBase& who) override;
    void Burst();

    engine::Animator* m_Animator = nullptr; // its own model's
    TrapData* m_Data = nullptr;
};

}
