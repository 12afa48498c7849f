#include "game/battle/combat/skill_effects.h"

#include "engine/motion/particles.h"
#include "game/battle/combat/effect_controls.h"

namespace game {

using engine::ParticleSystem;

namespace {
void StopAll(engine::SceneObject& effect)
{
    effect.EachBelow<ParticleSystem>([](ParticleSystem& system) { system.Stop(); });
}
}

void EffectSkillRoad::OnUpdate(float elapsed, float realElapsed)
{
    GameEffect::OnUpdate(elapsed, realElapsed);
    const GameEffectData& data = EffectData();
    if (data.FollowObject && Age() <= data.FollowTime) Object().SetPosition(data.FollowObject->Position());
    if (Age() < data.FollowTime + 2) return;
    StopAll(Object());
    if (auto* road = Object().Get<EffectFireRoad>()) road->PsStop();
}

void Effect_30030_Skill_1::OnUpdate(float elapsed, float realElapsed)
{
    GameEffect::OnUpdate(elapsed, realElapsed);
    if (Age() >= EffectData().PlayTime) StopAll(Object());
}

void Effect_30040_Skill_1::OnShow(engine::EntityData& data)
{
    GameEffect::OnShow(data);
    if (auto* range = Object().Get<EffectRangeControl>()) range->multipleNum = EffectData().SpeedModulus;
}

void Effect_ChangePlayTime::OnShow(engine::EntityData& data)
{
    GameEffect::OnShow(data);
    Object().EachBelow<ParticleSystem>([this](ParticleSystem& system) {
        if (system.Object().Tag() != Name("OperationTime")) return;
        system.Settings().Duration = LifeTime();
        system.Settings().Life = LifeTime() - 1;
    });
    if (auto* whole = Object().Get<ParticleSystem>()) whole->Play();
}

}
