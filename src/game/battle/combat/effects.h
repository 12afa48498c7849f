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

// With what an effect is shown.
class GameEffectData : public SceneEntityData {
public:
    static constexpr float Endless = -1;

    explicit GameEffectData(int effectId); // an id without a row shows nothing

    const DRGameEffect* Row;
    float LifeTime = 0;                                                           // seconds; below 0 without end
    void SetParent(engine::Entity& parent, engine::SceneObject* below = nullptr); // at its place, or at that child's
    bool HasParent() const { return m_HasParent; }                                // also when it is gone
    engine::Entity* ParentEntity() const { return m_ParentEntity.Get(); }
    engine::SceneObject* ParentTransform() const { return m_ParentTransform.Get(); }
    bool IsResetPositionAndRotation = false;
    engine::Vec3 ResetPosition;
    engine::Quat ResetRotation;
    bool IsFadeOut = false;
    float FadeOutTime = 0;
    engine::Ref<engine::SceneObject> FollowObject;
    float FollowTime = 0, PlayTime = 0, SpeedModulus = 0;
    float ResidualTime = 0; // above 0: its particles stop after that

private:
    engine::Ref<engine::Entity> m_ParentEntity;
    engine::Ref<engine::SceneObject> m_ParentTransform;
    bool m_HasParent = false;
};

// Something on an effect that can vanish slowly.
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
    float Age() const { return m_LifeTimer; } // seconds
    void AddLifeTime(float seconds) { m_LifeTime += seconds; }
    void ResetLifeTime(float seconds) { m_LifeTime = seconds, m_LifeTimer = 0; }
    void FadeOut();                          // then it hides
    void Replay(const GameEffectData& data); // of the one that serves all: here, now

protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    void GoWith(const GameEffectData& data); // its parent, at the place there that it says

    GameEffectData* m_Data = nullptr;
    float m_LifeTimer = 0, m_LifeTime = 0;
    std::vector<IEffectFadeOut*> m_EffectFadeOuts;
};

// The one way to show an effect. The id of its entity, or 0 when nothing is shown.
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
    int AddGameEffect(int effectId, float lifeTime, engine::Entity& parent, engine::SceneObject* below = nullptr);
    bool RemoveGameEffect(int effectEntityId); // false: no such effect
    GameEffect* GetGameEffect(int effectEntityId) const;
    void Clear(); // hides those that serve for all calls

private:
    int Show(std::shared_ptr<GameEffectData> data, const engine::EntityClass& logic);
    bool IsIgnoreEffect(const std::string& assetName) const;
    std::map<int, int> m_RingBuffEffectDict; // effect to the entity that serves for all calls
};

}
