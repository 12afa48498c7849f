/*
 * Controls how long parts of a skill effect move or emit and how far a jet reaches. The overrides
 * let GameEffect do its work first and then adjust the particle systems. For a jet, ShootEffect
 * turns the distance to the target into SpeedModulus, which the effect's OnShow hands to its range
 * control.
 */
#include "game/battle/combat/skill_effects.h"

#include "engine/motion/particles.h"
#include "game/battle/combat/effect_controls.h"

namespace game {

using engine::ParticleSystem;

namespace {
void StopAll(engine::SceneObject& effect)
{
    effect.ForEachInChildren<ParticleSystem>([](ParticleSystem& system) { system.Stop(); });
}
}

void EffectSkillRoad::OnUpdate(float elapsed, float realElapsed)
{
    GameEffect::OnUpdate(elapsed, realElapsed);
    if (Id() == 0) return; // the effect was hidden: its parts are already reset for the next use
    const GameEffectData& data = EffectData();
    if (data.FollowObject && Age() <= data.FollowTime) Object().SetPosition(data.FollowObject->Position());
    // The effect rests at its last position for 2 seconds before its particles stop: with a
    // FollowTime of 3, that is at age 5.
    if (Age() < data.FollowTime + 2) return;
    StopAll(Object());
    if (auto* road = Object().Get<EffectFireRoad>()) road->PsStop();
}

void Effect_30030_Skill_1::OnUpdate(float elapsed, float realElapsed)
{
    GameEffect::OnUpdate(elapsed, realElapsed);
    // The base update may have hidden the effect, so the id is tested before its data is read.
    if (Id() != 0 && Age() >= EffectData().PlayTime) StopAll(Object());
}

void Effect_30040_Skill_1::OnShow(engine::EntityData& data)
{
    GameEffect::OnShow(data);
    if (auto* range = Object().Get<EffectRangeControl>()) range->multipleNum = EffectData().SpeedModulus;
}

void ShootEffect(int effectId, const engine::SceneObject& object, const engine::SceneObject* target)
{
    constexpr float AssetLength = 1.5f; // length of the jet in the asset, in metres
    const engine::SceneObject* mouth = object.Find("SkillStartPos");
    auto jet = engine::MakePooled<GameEffectData>(effectId);
    jet->Position = (mouth ? *mouth : object).Position();
    const Vec3 offset = target ? target->Position() - jet->Position : Vec3{};
    // The offset is zero without a target and also with a target exactly at the mouth. It then
    // gives no direction, so the object's own rotation is used.
    jet->Rotation = offset == Vec3{} ? object.Rotation() : engine::LookRotation(offset);
    jet->LifeTime = 5;
    // A target 6 m away gives 4, which is four times the length in the asset.
    jet->SpeedModulus = target ? Length(offset) / AssetLength : 1;
    The<EffectManager>().AddGameEffect<Effect_30040_Skill_1>(std::move(jet));
}

void Effect_ChangePlayTime::OnShow(engine::EntityData& data)
{
    GameEffect::OnShow(data);
    Object().ForEachInChildren<ParticleSystem>([this](ParticleSystem& system) {
        if (system.Object().Tag() != Name("OperationTime")) return;
        system.Settings().Duration = LifeTime();
        // With a lifetime of 5 seconds, the system runs for 5 and its particles live for 4.
        system.Settings().Life = LifeTime() - 1;
    });
    if (auto* particles = Object().Get<ParticleSystem>()) particles->Play();
}

}
