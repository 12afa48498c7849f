#pragma once
#include "game/battle/actors/scene_entity.h"
#include "game/core/entity_kinds.h"

#include <map>

namespace engine {
class ParticleSystem;
class Trail;
}

namespace game {

struct DRGameEffect;

// Data of a visual effect.
class GameEffectData : public SceneEntityData {
public:
    static constexpr float Endless = -1;

    explicit GameEffectData(int effectId); // effectId without a table row: nothing is shown

    const DRGameEffect* Row;
    float LifeTime = 0; // duration of the effect in seconds; below 0: endless
    // Attaches the effect to an entity, or to the child `child` of that entity.
    void SetParent(engine::Entity& parent, engine::SceneObject* child = nullptr);
    bool HasParent() const { return m_HasParent; } // stays true when the parent is removed
    engine::Entity* ParentEntity() const { return m_ParentEntity.Get(); }
    engine::SceneObject* ParentTransform() const { return m_ParentTransform.Get(); }
    bool IsResetPositionAndRotation = false;
    engine::Vec3 ResetPosition;
    engine::Quat ResetRotation;
    bool IsFadeOut = false;
    float FadeOutTime = 0;
    engine::Ref<engine::SceneObject> FollowObject;
    float FollowTime = 0, PlayTime = 0, SpeedModulus = 0;
    float ResidualTime = 0; // seconds until the effect's particles stop; 0: they play to the end

private:
    engine::Ref<engine::Entity> m_ParentEntity;
    engine::Ref<engine::SceneObject> m_ParentTransform;
    bool m_HasParent = false;
};

// A component that can fade out an effect.
class IEffectFadeOut {
public:
    virtual ~IEffectFadeOut() = default;
    virtual void Reset() = 0;
    virtual void FadeOut(float seconds) = 0;
};

class GameEffect : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Effect;

    const GameEffectData& EffectData() const { return *m_Data; }
    float LifeTime() const { return m_LifeTime; }
    float Age() const { return m_LifeTimer; } // seconds since the effect was shown
    void AddLifeTime(float seconds) { m_LifeTime += seconds; }
    void ResetLifeTime(float seconds)
    {
        m_LifeTime = seconds;
        m_LifeTimer = 0;
    }
    void FadeOut();                          // fades out in EffectData().FadeOutTime seconds, then hides the effect
    void Replay(const GameEffectData& data); // restarts a shared effect (IsRingBuff) at a new position

protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    void AttachToParent(const GameEffectData& data);

    GameEffectData* m_Data = nullptr;
    float m_LifeTimer = 0, m_LifeTime = 0;
    std::vector<IEffectFadeOut*> m_EffectFadeOuts;
};

// Shows and removes all visual effects. AddGameEffect returns the id of the effect's entity. 0: nothing is shown.
class EffectManager {
public:
    template <class T = GameEffect>
    int AddGameEffect(std::shared_ptr<GameEffectData> data)
    {
        return Show(std::move(data), engine::EntityClass::Of<T>());
    }
    int AddGameEffect(int effectId, float lifeTime, engine::Vec3 position, const engine::Quat& rotation = {},
                      float scale = 1);
    // Adds an effect that moves with its parent.
    int AddGameEffect(int effectId, float lifeTime, engine::Entity& parent, engine::SceneObject* child = nullptr);
    bool RemoveGameEffect(int effectEntityId); // false: effect not found
    GameEffect* GetGameEffect(int effectEntityId) const;
    void Clear(); // hides the effects that several callers share

private:
    int Show(std::shared_ptr<GameEffectData> data, const engine::EntityClass& logic);
    bool IsIgnoreEffect(const std::string& assetName) const;
    std::map<int, int> m_RingBuffEffectDict; // effect id → id of the entity that all AddGameEffect calls share
};

}
