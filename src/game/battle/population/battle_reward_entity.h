#pragma once
#include "game/battle/actors/scene_entity.h"
#include "game/core/engine_names.h"
#include "game/core/entity_kinds.h"
#include "game/data/cell_readers.h"

#include <span>

namespace game {

class RoleBase;

struct BattleRewardEntityData : SceneEntityData {
    BattleRewardEntityData(int itemId, RoleBase* targetRole);
    Ref<RoleBase> TargetRole; // hero who gets the reward; null: no hero was alive
};

struct GameDropData : SceneEntityData { // not used by any code
    using SceneEntityData::SceneEntityData;
    int DropType = 0;
    float DropRange = 0; // metres
};

// A reward that leaves a killed enemy, lies on the ground and flies to a hero. Only for show: the reward is already
// recorded.
class BattleRewardEntity : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Drop;
    static constexpr float FLY_SPEED = 17; // metres per second

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    BattleRewardEntityData* m_Data = nullptr;
    bool m_IsTweenComplete = false;
};

// Shows rewards, which all fly to the same hero. Items without a model are skipped.
void CreateRewardEntity(std::span<const Reward> items, Vec3 position);

}
