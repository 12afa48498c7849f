#pragma once
#include "engine/trees/task.h"
#include "game/battle/enemies/enemy.h"

namespace game {

struct DRMonsterSkill;

// The first half of an enemy's skill: looks the skill up and prepares its hit. The second half, a task of its own in
// the tree, holds this one as `skillData` and plays the skill.
class EnemySkillBaseAction : public engine::Action<Enemy> {
public:
    engine::Shared<engine::Ref<engine::SceneObject>> LockTarget;
    engine::Shared<int> SkillId;

    void Fields(engine::Archive& a) override;
    void OnStart() override;
    engine::Status OnUpdate() override;

    Enemy& GetSelf() const { return Self(); }
    const DRMonsterSkill* DrSkillData() const { return m_Row; } // none: the enemy lacks the skill
    float SkillTime() const { return m_SkillTime; }             // seconds
    int GetSKillDamageValue() const;
    void SkillDamage(engine::Vec3 startPos, engine::Vec2 more = {}) const; // the area from there, ahead of the enemy

private:
    const DRMonsterSkill* m_Row = nullptr;
    float m_SkillTime = 0;
    Hit m_Damage;
};

// In two modes enemies beat on a thing: the guarded car, a barricade. True: so it was, and nobody else is hit.
bool StrikeGuardTarget(Enemy& enemy, engine::SceneObject* target);

}
