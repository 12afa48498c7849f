#pragma once
#include "game/battle/enemies/boss_enemy.h"

namespace engine {
class SkinnedRenderer;
}

namespace game {

// While one of her mirrors stands she is a ghost of herself: nobody can aim at her or hurt her.
class Boss_Bride : public BossEnemy {
public:
    int GetMirrorCount() const { return MirrorCount; }
    void UpdateMirrorCount(bool isAdd);
    void SetMainRender(bool isMain); // false: the ghost
    void ShowRenderer(bool isActive) override;

protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;

private:
    int MirrorCount = 0;
    std::vector<engine::SkinnedRenderer*> m_Renderers;
};

// Keeps her out of reach, and sends a ghost after somebody now and then.
class Mirror : public SkillEnemy {
public:
    void ApplyDamage(const Hit& hit) override;
    void EnemyToBeBorn() override {} // it stands, and that is all

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnDead() override;

private:
    void AddGhost();

    engine::Ref<Boss_Bride> m_Creator;
    float AddBuffIntervalCount = 0, AddGhostIntervalCount = 0, m_IntervalTime = 0; // seconds
};

// On a ghost's object.
class GhostData : public engine::Component {
public:
    float MoveSpeed = 3, RotaSpeed = 4, LifeTime = 8; // metres per second, degrees per step, seconds
    float DamagePercentage = 0.1f;                    // not used: a ghost hits with the full attack of the Bride
    void Fields(engine::Archive& a) override
    {
        a("MoveSpeed", MoveSpeed)("RotaSpeed", RotaSpeed)("LifeTime", LifeTime);
        a("DamagePercentage", DamagePercentage);
    }
};

}
