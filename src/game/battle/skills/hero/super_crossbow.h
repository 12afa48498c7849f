#pragma once
#include "game/battle/actors/scene_entity.h"
#include "game/core/engine_names.h"
#include "game/core/entity_kinds.h"

namespace game {

class Role1001;

// A heavy bolt on the ground. When a hero is near, it flies to Daric, unless he has the maximum number of bolts.
class SuperCrossbow : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::SkillEffect;
    static void Show(Vec3 point);

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    void Search();
    void Move(float elapsed);

    Vec3 m_StartPoint;
    float m_SearchTime = 0;
    Ref<Role1001> m_Target;
    bool m_IsMoving = false;
};

}
