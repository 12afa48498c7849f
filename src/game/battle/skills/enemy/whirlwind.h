#pragma once
#include "game/battle/actors/scene_entity.h"
#include "game/battle/combat/damage.h"
#include "game/core/constants.h"
#include "game/core/engine_names.h"
#include "game/core/entity_kinds.h"

#include <optional>

namespace engine {
class NavAgent;
}

namespace game {

struct SkillWhirlwindData : SceneEntityData {
    SkillWhirlwindData()
    {
        Name = "Whirlwind";
        AssetName = "Skill/SkillWhirlwind";
        TargetLayer = Constant::Layer::PlayerLayerMask;
        EndsWithSender = true;
    }
    float MoveSpeed = 1, MoveRange = 5, AttackRate = 0.5f, AttackRange = 4, SeekRange = 1;
    float Time = 5; // seconds until the whirlwind disappears
    int EffectID = 0;
    Hit AttackDamage;
};

// A whirlwind that moves at random, follows heroes who are near, and damages all heroes around it.
class SkillWhirlwind : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::SkillObject;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnTimeStopped(bool isTimeStopped) override;
    virtual Vec3 FindDestination();   // returns the whirlwind's destination for the next 1–2 seconds
    virtual void Move(float elapsed); // moves the whirlwind towards m_MoveTarget
    std::optional<Vec3> HeroNearby() const;

    SkillWhirlwindData* m_Data = nullptr;
    engine::NavAgent* m_NavMesh = nullptr;
    Vec3 m_MoveTarget;

private:
    float m_LiveTime = 0, m_DurationTime = 0, m_MoveTime = 0;
};

// A whirlwind that ignores walls, searches for a hero in every step and turns slowly.
class SkillScorpionWhirlwind : public SkillWhirlwind {
protected:
    void OnShow(engine::EntityData& data) override;
    Vec3 FindDestination() override;
    void Move(float elapsed) override;
};

}
