#pragma once
#include "game/battle/actors/scene_entity.h"
#include "game/core/engine_names.h"
#include "game/core/entity_kinds.h"

// What two things do that are found in a battle. Each is shown with new data and nothing else.
namespace game {

class RoleBase;

namespace UseItem {

class SupperBoomData : public SceneEntityData {
public:
    SupperBoomData();
    float LifeTime = 25, Interval = 1; // seconds; from wave to wave
    int Count = 1, WaveCount = 3;      // bombs in each
};

class SupperBoomEntity : public SceneEntity { // heavy bombs on those around the leader
public:
    static constexpr const engine::EntityKind& Kind = Kinds::SkillObject;

protected:
    void OnShow(engine::EntityData& data) override;

private:
    Vec3 FindPoint();
    void Drop(Vec3 place);
    Ref<RoleBase> m_Role;
    std::vector<int> m_HitEnemies; // each is sought out once; when all were, the first again
};

}

class SupperFrozenData : public SceneEntityData {
public:
    SupperFrozenData();
    float LifeTime = 2;
};

class SupperFrozenEntity : public SceneEntity { // every ordinary enemy near the leader freezes and breaks
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Drop;

protected:
    void OnShow(engine::EntityData& data) override;

private:
    Routine Freeze();
    Ref<RoleBase> m_Role;
};

}
