#pragma once
#include "game/battle/enemies/boss_enemy.h"

namespace engine {
class SkinnedRenderer;
}

namespace game {

// A boss that cannot be targeted or hurt while one of her mirrors exists. During this time she looks like a ghost.
class Boss_Bride : public BossEnemy {
public:
    int GetMirrorCount() const { return MirrorCount; }
    void UpdateMirrorCount(bool isAdd);
    void SetMainRender(bool isMain); // false: the bride looks like a ghost
    void ShowRenderer(bool isActive) override;

protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;

private:
    int MirrorCount = 0;
    std::vector<engine::SkinnedRenderer*> m_Renderers;
};

// A mirror that protects the Bride while it exists. It regularly sends a ghost to attack a hero.
class Mirror : public SkillEnemy {
public:
    void ApplyDamage(const Hit& hit) override;
    void EnemyToBeBorn() override {} // a mirror never moves or attacks

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnDead() override;

private:
    void AddGhost();

    engine::Ref<Boss_Bride> m_Creator;
    float AddBuffIntervalCount = 0, AddGhostIntervalCount = 0, m_IntervalTime = 0; // timers and interval in seconds
};

// Settings of the ghosts that mirrors send.
class GhostData : public engine::Component {
public:
    float MoveSpeed = 3, RotaSpeed = 4, LifeTime = 8; // metres per second, degrees per step, seconds
    float DamagePercentage = 0.1f;                    // unused: a ghost has the full attack of the Bride
    void Fields(engine::Archive& a) override
    {
        a("MoveSpeed", MoveSpeed)("RotaSpeed", RotaSpeed)("LifeTime", LifeTime);
        a("DamagePercentage", DamagePercentage);
    }
};

}
