#pragma once
#include "game/battle/enemies/special_enemy.h"
#include "game/core/engine_names.h"

// Enemies that explode.
namespace game {

// Runs at heroes. Explodes when it dies, whatever the cause.
class Special_BombDestruct : public SpecialEnemy {
public:
    void FindTarget(engine::SceneObject* target, bool isWander) override;

protected:
    void OnShow(engine::EntityData& data) override;
    void AfterDead(const Hit& hit) override;

private:
    bool m_IsAddFootEffct = false; // true: the warning effect is visible
};

// Explodes 18 seconds after it has found its first target.
class Special_BombShell : public SpecialEnemy {
public:
    void FindTarget(engine::SceneObject* target, bool isWander) override;
    bool OnCall(Name operation, const engine::CallValues& values) override;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnHide(bool isShutdown) override;
    void Frozen(bool isFreeze) override;
    void AfterDead(const Hit& hit) override;

private:
    struct State {
        bool IsAddFootEffct = false, IsShowBoomRange = false;
        int FootEffectEntityId = 0, FlameEffectEntityId = 0;
        engine::Ref<engine::SceneObject> LockTarget;
        std::optional<int> FindSoundId, WillBoomSoundId; // ids of sounds that are playing; empty: not playing
        StatusHold StoppedMove;
    };
    Routine Countdown();
    void Warn();
    void BoomDamage();
    void StopIfPlaying(std::optional<int>& sound);

    State m_State;
};

}
