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
    const int TrapResidueId; // poisonous ground that the trap leaves
};

// A poisonous plant. It bends towards the first hero nearby, disappears and leaves poison on the ground.
class Trap : public Pickup {
public:
    Trap() : Pickup(3) {}

private:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    bool PickUp(RoleBase& hero) override;
    void ReleasePoison();

    engine::Animator* m_Animator = nullptr; // null: the trap's model has no animator
    TrapData* m_Data = nullptr;
};

}
