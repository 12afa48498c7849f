#pragma once
#include "game/battle/actors/scene_entity.h"
#include "game/core/entity_kinds.h"

namespace engine {
class Collider;
}

namespace game {

class RoleBase;

// Something on the field that a hero takes by walking into it, once.
class Pickup : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Drop;

protected:
    explicit Pickup(float reach) : m_Reach(reach) {} // a hero within `reach` metres takes the object
    virtual bool PickUp(RoleBase& hero) = 0;         // false: the object stays on the field

    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnEnter(engine::Collider& other) override { Touch(other); }
    void OnStay(engine::Collider& other) override { Touch(other); }

private:
    void Touch(engine::Collider& other);
    const float m_Reach;
    bool m_IsTaken = false;
};

}
