#pragma once
#include "game/battle/actors/targetable_object.h"
#include "game/core/engine_names.h"
#include "game/core/entity_kinds.h"

namespace game {

class TimeFairyData : public SceneEntityData {
public:
    TimeFairyData();
    Ref<TargetableObject> Owner; // hero around whom the fairy flies
};

// A fairy that circles around Mr. V until a hero needs healing.
class TimeFairy : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::SkillEffect;
    void Heal(TargetableObject& newOwner);  // the fairy flies to this hero, heals him and disappears
    void ChangeAngle(int count, int index); // sets the fairy's position in a circle of `count` fairies

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    Vec3 GetCurrentDestination() const;
    Ref<TargetableObject> m_Owner;
    float m_Radius = 0, m_Angle = 0; // m_Angle is in radians
};

}
