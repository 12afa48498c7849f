/*
 * Shows visual effects as entities and ends them again. EffectManager fills a GameEffectData,
 * whose constructor looks up the table row, and passes it to the entity system; GameEffect picks
 * it up in OnShow, attaches itself to the parent if there is one, and counts its life in OnUpdate.
 * Ring buffer effects take another path: one entity for each effect id is shared by all requests
 * and is moved and replayed instead of being created again.
 */
#include "game/battle/combat/effects.h"

#include "engine/app/tables.h"
#include "engine/base/log.h"
#include "engine/motion/particles.h"
#include "game/battle/combat/effect_controls.h"
#include "game/core/test_component.h"
#include "game/data/rows/system.h"

namespace game {

using engine::Entities;
using engine::Entity;
using engine::The;
using engine::Vec3;

// An unknown id leaves Row null and the asset name unset; EffectManager::Show refuses such data
// before an entity is made.
GameEffectData::GameEffectData(int effectId)
    : SceneEntityData(effectId), Row(engine::Rows<DRGameEffect>().Find(effectId))
{
    Name = engine::Format("Effect_{0}", effectId);
    if (Row) AssetName = Row->AssetName;
}

void GameEffectData::SetParent(Entity& parent, engine::SceneObject* child)
{
    // Kept apart from the reference, so that OnShow can tell an effect without a parent from one
    // whose parent has gone.
    m_HasParent = true;
    m_ParentEntity = &parent;
    m_ParentTransform = child;
}

void GameEffect::OnInit()
{
    SceneEntity::OnInit();
    m_EffectFadeOuts = Object().FindAllInChildren<IEffectFadeOut>(engine::Inactive::Include);
}

void GameEffect::OnShow(engine::EntityData& data)
{
    SceneEntity::OnShow(data);
    m_Data = &dynamic_cast<GameEffectData&>(data);
    m_LifeTimer = 0;
    m_LifeTime = m_Data->LifeTime;
    // The particle systems stop after ResidualTime, while the entity itself stays until LifeTime
    // is over.
    if (m_Data->ResidualTime > 0) {
        auto& control = Object().GetOrAdd<EffectDurationControl>();
        control.Duration = m_Data->ResidualTime;
        control.PlayEffect();
    }
    // Undoes what an earlier FadeOut did to this object, in case it is shown again.
    if (m_Data->IsFadeOut) {
        for (IEffectFadeOut* fade : m_EffectFadeOuts) fade->Reset();
    }
    if (!m_Data->HasParent()) return;
    if (!m_Data->ParentEntity()) return HideSelf(); // the parent was removed while the effect was loading
    AttachToParent(*m_Data);
}

void GameEffect::AttachToParent(const GameEffectData& data)
{
    The<Entities>().Attach(*this, *data.ParentEntity(), data.ParentTransform());
    if (!data.IsResetPositionAndRotation) return;
    Object().SetLocalPosition(data.ResetPosition);
    Object().SetLocalRotation(data.ResetRotation);
}

void GameEffect::OnUpdate(float elapsed, float realElapsed)
{
    SceneEntity::OnUpdate(elapsed, realElapsed);
    // Ring buffer effects and those with a negative LifeTime do not end by themselves. A LifeTime
    // of 6 hides the effect in the first update that takes the timer past 6.
    if (m_Data->Row->IsRingBuff || m_Data->LifeTime < 0) return;
    m_LifeTimer += elapsed;
    if (m_LifeTime < m_LifeTimer) HideSelf();
}

void GameEffect::FadeOut()
{
    for (IEffectFadeOut* fade : m_EffectFadeOuts) fade->FadeOut(m_Data->FadeOutTime);
    // Stops new particles; existing ones finish.
    Object().ForEachInChildren<engine::ParticleSystem>([](engine::ParticleSystem& system) { system.Stop(); });
    // Waits as long as the fade takes, so that the entity does not disappear halfway through it.
    m_Scope.After(m_Data->FadeOutTime, [this] { HideSelf(); });
}

void GameEffect::Replay(const GameEffectData& data)
{
    // Leaves the parent of the previous request first, as the new one may have another parent or
    // none.
    The<Entities>().Detach(*this);
    Object().SetPosition(data.Position);
    Object().SetRotation(data.Rotation);
    if (data.ParentEntity()) AttachToParent(data);
    Object().ForEachInChildren<engine::ParticleSystem>([](engine::ParticleSystem& system) {
        if (system.Settings().Burst > 0) { // emit all particles now: another call in this step may move the effect
            system.Emit(system.Settings().Burst);
        } else {
            system.Stop();
            system.Play();
        }
    });
}

bool EffectManager::IsIgnoreEffect(const std::string& assetName) const
{
    const auto& test = The<Test::TestComponent>();
    // These two names also end in "_blood", so they are tested first and depend on the body switch
    // alone. The other switch covers the remaining names with that ending.
    const bool isBody = assetName.find("Blood001_blood") != std::string::npos ||
                        assetName.find("Duanbi001_blood") != std::string::npos;
    return isBody ? test.IsIgnoreBodyEffect : test.IsIgnoreBloodEffect && assetName.ends_with("_blood");
}

int EffectManager::Show(std::shared_ptr<GameEffectData> data, const engine::EntityClass& logic)
{
    if (data && !data->Row) {
        const auto* parent = dynamic_cast<const SceneEntity*>(data->ParentEntity());
        LogOnce(engine::Level::Error, "GameEffect {0}{1} missing, nothing shown", data->TypeId,
                parent ? " for " + parent->GetSceneEntityData().AssetName.Text() : "");
    }
    // 0 means that nothing is shown. RemoveGameEffect accepts it, so callers can keep the result
    // without checking it.
    if (!data || !data->Row || IsIgnoreEffect(data->AssetName.Text())) return 0;
    // Read now, because data is moved away before the function returns.
    const int id = data->Id;
    if (data->Row->IsRingBuff) {
        // The first request for an effect creates an entry of 0. If the entity is neither found
        // nor pending, the new id takes its place below.
        int& sharedEntityId = m_RingBuffEffectDict[data->TypeId];
        if (GameEffect* effect = GetGameEffect(sharedEntityId)) {
            effect->Replay(*data);
            return id; // an unused id, so that the caller cannot remove the shared effect
        }
        if (The<Entities>().IsPending(sharedEntityId)) return id; // the shared entity is still loading
        sharedEntityId = id;
    }
    The<Entities>().Show(logic, std::move(data));
    return id;
}

int EffectManager::AddGameEffect(int effectId, float lifeTime, Vec3 position, const engine::Quat& rotation,
                                 float scale)
{
    auto data = engine::MakePooled<GameEffectData>(effectId);
    data->LifeTime = lifeTime;
    data->Position = position;
    data->Rotation = rotation;
    data->Scale = Vec3{1, 1, 1} * scale;
    return AddGameEffect(std::move(data));
}

int EffectManager::AddGameEffect(int effectId, float lifeTime, Entity& parent, engine::SceneObject* child)
{
    auto data = engine::MakePooled<GameEffectData>(effectId);
    data->LifeTime = lifeTime;
    data->SetParent(parent, child);
    data->IsResetPositionAndRotation = true;
    return AddGameEffect(std::move(data));
}

bool EffectManager::RemoveGameEffect(int effectEntityId)
{
    return effectEntityId != 0 && The<Entities>().Hide(effectEntityId);
}
GameEffect* EffectManager::GetGameEffect(int effectEntityId) const
{
    return The<Entities>().Find<GameEffect>(effectEntityId);
}

// Forgetting the ids makes the next request for each shared effect create a new entity.
void EffectManager::Clear()
{
    for (const auto& [effect, entity] : m_RingBuffEffectDict) The<Entities>().Hide(entity);
    m_RingBuffEffectDict.clear();
}

}
