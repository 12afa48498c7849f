#pragma once
#include "game/battle/actors/scene_entity.h"
#include "game/core/engine_names.h"
#include "game/core/entity_kinds.h"

// Effects of two items that heroes find in a battle. To use an item, the caller shows its entity with default data.
namespace game {

class RoleBase;

namespace UseItem {

class SupperBoomData : public SceneEntityData {
public:
    SupperBoomData();
    float LifeTime = 25, Interval = 1; // lifetime of the item's effect in seconds; seconds between two waves of bombs
    int Count = 1, WaveCount = 3;      // number of bombs per wave; number of waves
};

class SupperBoomEntity : public SceneEntity { // drops heavy bombs on enemies near the team
public:
    static constexpr const engine::EntityKind& Kind = Kinds::SkillObject;

protected:
    void OnShow(engine::EntityData& data) override;

private:
    Vec3 FindPoint();
    void Drop(Vec3 position);
    Ref<RoleBase> m_Role;          // the leader, to whom the kills are credited; null: no hero leads
    std::vector<int> m_HitEnemies; // ids of bombed enemies; hit again only if no other enemy is near
};
}

class SupperFrozenData : public SceneEntityData {
public:
    SupperFrozenData();
    float LifeTime = 2;
};

class SupperFrozenEntity : public SceneEntity { // freezes and kills ordinary enemies near the team
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Drop;

protected:
    void OnShow(engine::EntityData& data) override;

private:
    Routine Freeze();
    Ref<RoleBase> m_Role; // the leader, to whom the kills are credited; null: no hero leads
};

}
