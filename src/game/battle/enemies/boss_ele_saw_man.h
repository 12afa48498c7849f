#pragma once
#include "game/battle/enemies/boss_enemy.h"
#include "game/core/engine_names.h"

namespace engine {
class ParticleSystem;
}

namespace game {

// A boss with a chainsaw. He cannot die before setting himself on fire; after that, his charges leave burning ground.
class Boss_EleSawMan : public BossEnemy {
public:
    bool HasChangeStateSkill = false, IsChangeState = false;
    bool FirstReach10PercentHp = false; // true: the boss has said his line for HP below 20 % (despite the name)

protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnDead() override;
    bool OnCall(Name operation, const engine::CallValues& values) override;
    bool IsCanChangeState() const override { return HasChangeStateSkill && !IsChangeState; }

private:
    void StartSaw();
    void StopSaw();
    void BurnRoad(); // leaves burning ground behind the charging boss

    engine::ParticleSystem* m_Skill2_Effect_1 = nullptr; // sparks of the saw
    engine::ParticleSystem* m_Skill2_Effect_2 = nullptr; // flames, shown instead of the sparks while the boss burns
};

}
