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
    Ref<RoleBase> TargetRole; // may be none
};

struct GameDropData : SceneEntityData { // of any other drop
    using SceneEntityData::SceneEntityData;
    int DropType = 0;
    float DropRange = 0; // metres
};

// Pops out of the dead, lies there shining, flies to a hero. A show only: the reward is already noted.
class BattleRewardEntity : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Drop;
    static constexpr float FLY_SPEED = 17; // metres a second

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    BattleRewardEntityData* m_Data = nullptr;
    bool m_IsTweenComplete = false;
};

// All of them for one hero. Items that nobody has given a shape are not seen.
void CreateRewardEntity(std::span<const Reward> items, Vec3 position);

}
