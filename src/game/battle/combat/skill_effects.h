#pragma once
#include "game/battle/combat/effects.h"

// Effects that follow somebody, end early or reach as far as their skill.
namespace game {

// Fire or a ray's trace: follows an object for FollowTime, and dies out two seconds later.
class EffectSkillRoad : public GameEffect {
protected:
    void OnUpdate(float elapsed, float realElapsed) override;
};
class EffectSkillRay : public EffectSkillRoad {};

class Effect_30030_Skill_1 : public GameEffect { // emits particles for PlayTime
protected:
    void OnUpdate(float elapsed, float realElapsed) override;
};

class Effect_30040_Skill_1 : public GameEffect { // SpeedModulus: how far
protected:
    void OnShow(engine::EntityData& data) override;
};
// Out of its mouth, as far as its target stands.
void ShootEffect(int effectId, const engine::SceneObject& who, const engine::SceneObject* target);

class Effect_ChangePlayTime : public GameEffect { // parts with the tag "OperationTime" last as long as it does
protected:
    void OnShow(engine::EntityData& data) override;
};

}
