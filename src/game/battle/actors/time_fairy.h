#pragma once
#include "game/battle/actors/targetable_object.h"
#include "game/core/engine_names.h"
#include "game/core/entity_kinds.h"

namespace game {

class TimeFairyData : public SceneEntityData {
public:
    TimeFairyData();
    Ref<TargetableObject> Owner; // round whose head it flies
};

// Circles round Mr. V until somebody needs it more.
class TimeFairy : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::SkillEffect;
    void Heal(TargetableObject& newOwner);  // flies to him, and that is the end of it
    void ChangeAngle(int count, int index); // its place among so many

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    Vec3 GetCurrentDestination() const;
    Ref<TargetableObject> m_Owner;
    float m_Radius = 0, m_Angle = 0; // radians
};

}
