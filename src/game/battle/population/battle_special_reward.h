#pragma once
#include "engine/app/short_lived_data.h"
#include "game/battle/actors/scene_entity.h"
#include "game/core/engine_names.h"
#include "game/core/entity_kinds.h"

namespace game {

class RoleBase;

struct BattleSpecialRewardEntityData : SceneEntityData, engine::ShortLivedData {
    BattleSpecialRewardEntityData(int typeId, RoleBase* target); // typeId 1003: chest; 1004: coin
    const Ref<RoleBase> Target;                                  // hero who gets the coins; null: no hero was alive
    Vec3 Throw;                                                  // start velocity in metres per second
};

// A chest that a special boss leaves and that bursts into five rings of coins. Only for show: the reward is already
// recorded.
class BattleSpecailRewardEntity : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Drop;
    static void Show(Vec3 position);

protected:
    void OnShow(engine::EntityData& data) override;

private:
    void ThrowItem(Vec3 endPos) const;
};

// A coin from the chest: it falls, stays on the ground for a moment and flies to the hero chosen for the chest.
class BattleSpecailRewardItemEntity : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Drop;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    BattleSpecialRewardEntityData* m_Data = nullptr;
    float m_FlyTimer = 0;
    Vec3 m_Velocity;
};

}
