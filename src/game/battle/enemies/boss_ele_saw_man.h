#pragma once
#include "game/battle/enemies/boss_enemy.h"
#include "game/core/engine_names.h"

namespace engine {
class ParticleSystem;
}

namespace game {

// With a chainsaw as long as he is. He refuses to die before he has caught fire; from then on his way burns.
class Boss_EleSawMan : public BossEnemy {
public:
    bool HasChangeStateSkill = false, IsChangeState = false;
    bool FirstReach10PercentHp = false; // and said so

protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnDead() override;
    bool OnCall(Name operation, const engine::CallValues& values) override;
    bool IsCanChangeState() const override { return HasChangeStateSkill && !IsChangeState; }

private:
    void StartSaw(), StopSaw();
    void BurnRoad(); // behind him, as long as his charge lasts

    engine::ParticleSystem* m_Skill2_Effect_1 = nullptr; // the sparks of his saw
    engine::ParticleSystem* m_Skill2_Effect_2 = nullptr; // its flames, once he burns
};

}
