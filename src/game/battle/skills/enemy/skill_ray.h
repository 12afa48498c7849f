#pragma once
#include "game/battle/actors/scene_entity.h"
#include "game/battle/combat/damage.h"
#include "game/core/engine_names.h"
#include "game/core/entity_kinds.h"

namespace engine {
class Line;
}

// Beams: a line from a part of a boss to a head on the ground, which burns everybody around it.
namespace game {

struct SkillRaySweepingObjData : SceneEntityData {
    explicit SkillRaySweepingObjData(int effectId); // whose look it has
    Ref<engine::SceneObject> StartObj; // the part of its sender that it leaves; the sender turns after the head
    game::Hit Damage;
    float Move_Speed = 5, Boom_Range = 1, DamageRate = 0.3f; // of the head; a burn each so many seconds
    bool IsLineAttack = false;

    Ref<engine::SceneObject> TargetObj; // whom it follows, for so many seconds, and how near
    float Time = 3, FollowDis = 0.5f;

    float BurnDis = 10; // or how far it runs straight ahead

    int LandEffectID = 0, BoomEffectID = 0; // follows the head; of a blast
    float DelayTime = 1;                    // until what it left behind bursts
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
    void Warn();
    SkillRaySweepingObjData* m_Data = nullptr;
    std::vector<engine::Line*> m_LineRender; // its core, and what glows round it
    Vec3 m_BeginPos;
    float live_time = 0; // since the last burn
    int lineSoundID = 0;
    int m_Red = 0; // the ground round a head that follows somebody
};

class SkillRaySweepingEntity : public SkillRayEntity { // the straight one leaves blasts behind
protected:
    void Burn() override;
};

class SkillRaySweepingObj : public SkillRayEntity { // each burn is seen
protected:
    void Burn() override;
};

}
