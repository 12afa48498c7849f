#pragma once
#include "game/battle/combat/effects.h"

// Effects that follow an object, end early or are as long as the distance to a target.
namespace game {

// Fire or the trace of a ray. Follows an object for FollowTime seconds; the effect's particles stop 2 seconds later.
class EffectSkillRoad : public GameEffect {
protected:
    void OnUpdate(float elapsed, float realElapsed) override;
};
class EffectSkillRay : public EffectSkillRoad {};

class Effect_30030_Skill_1 : public GameEffect { // emits particles for PlayTime seconds
protected:
    void OnUpdate(float elapsed, float realElapsed) override;
};

class Effect_30040_Skill_1 : public GameEffect { // jet of poison or fire; SpeedModulus: its length, 1: normal
protected:
    void OnShow(engine::EntityData& data) override;
};
// Shows a jet from the mouth of `object` to the target. target null: normal length, straight ahead.
void ShootEffect(int effectId, const engine::SceneObject& object, const engine::SceneObject* target);

class Effect_ChangePlayTime : public GameEffect { // parts tagged "OperationTime" last as long as the effect
protected:
    void OnShow(engine::EntityData& data) override;
};

}
