#pragma once
#include "engine/app/brief_data.h"
#include "game/battle/actors/scene_entity.h"
#include "game/core/engine_names.h"
#include "game/core/entity_kinds.h"

namespace game {

class RoleBase;

struct BattleSpecialRewardEntityData : SceneEntityData, engine::BriefData {
    BattleSpecialRewardEntityData(int typeId, RoleBase* target); // 1003 the chest, 1004 a coin out of it
    const Ref<RoleBase> Target;                                  // whose the coins are; may be none
    Vec3 Throw;                                                  // metres a second
};

// What a special boss leaves: a chest that bursts into five rings of coins. A show only: the reward is already noted.
class BattleSpecailRewardEntity : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Drop;
    static void Show(Vec3 position);

protected:
    void OnShow(engine::EntityData& data) override;

private:
    void ThrowItem(Vec3 endPos) const;
};

// One of them: it falls, lies there for a moment, flies to its hero.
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
