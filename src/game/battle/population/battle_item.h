#pragma once
#include "game/battle/population/pickup.h"
#include "game/core/engine_names.h"

namespace game {

struct ItemEffect;

struct BattleItemData : SceneEntityData {
    explicit BattleItemData(int battleItemId);
    const ItemEffect* Effect; // null: the item has no effect
};

// A battle item on the ground. It stays until a hero can use it.
class BattleItemBase : public Pickup {
public:
    BattleItemBase() : Pickup(1) {}
    static void Show(int battleItemId, Vec3 position);

protected:
    void OnShow(engine::EntityData& data) override;
    bool PickUp(RoleBase& hero) override;

private:
    BattleItemData* m_Data = nullptr;
};

}
