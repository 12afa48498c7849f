#pragma once
#include "game/battle/actors/scene_entity.h"
#include "game/battle/combat/damage.h"
#include "game/core/engine_names.h"
#include "game/core/entity_kinds.h"

namespace engine {
class Line;
}

// Beams of bosses: a line from the boss to an end point on the ground, which moves and burns the heroes around it.
namespace game {

struct SkillRaySweepingObjData : SceneEntityData {
    explicit SkillRaySweepingObjData(int effectId); // effectId: the effect that shows the beam
    Ref<engine::SceneObject> StartObj; // part of the sender where the beam starts; the sender faces the beam's end
    game::Hit Damage;
    // Speed of the beam's end in metres per second, radius in metres of the burns around it, and seconds between two
    // burns.
    float Move_Speed = 5, Boom_Range = 1, DamageRate = 0.3f;
    bool IsLineAttack = false;

    Ref<engine::SceneObject> TargetObj; // the target that the end point follows
    float Time = 3, FollowDis = 0.5f;   // duration in seconds; metres from the target at which the beam's end stops

    float BurnDis = 10; // with IsLineAttack: metres that the end point moves straight ahead

    int LandEffectID = 0, BoomEffectID = 0; // effect at the end point; effect of an explosion
    float DelayTime = 1;                    // seconds from a burn by the beam to the explosion at the same position
};

class SkillRayEntity : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::SkillEffect;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnHide(bool isShutdown) override;
    virtual void Burn();
    SkillRaySweepingObjData& Data() const { return *m_Data; }

private:
    void DrawTo(std::span<const Vec3> points) const;
    void ShowWarning();
    SkillRaySweepingObjData* m_Data = nullptr;
    std::vector<engine::Line*> m_LineRender; // the beam's core and the glow around it
    Vec3 m_BeginPos;
    float live_time = 0; // seconds since the last burn, not since the beam appeared
    int lineSoundID = 0;
    int m_WarningId = 0; // entity id of the red warning area around the end point; 0: not shown
};

class SkillRaySweepingEntity : public SkillRayEntity { // a beam; with IsLineAttack, its trace explodes
protected:
    void Burn() override;
};

class SkillRaySweepingObj : public SkillRayEntity { // a beam that shows an effect each time it deals damage
protected:
    void Burn() override;
};

}
