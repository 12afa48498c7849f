#pragma once
#include "game/battle/enemies/enemy.h"
#include "game/battle/tree_tasks.h"

namespace game {

struct DRMonsterSkill;

// The first half of an enemy's skill: looks the skill up and prepares its hit. The second half, a task of its own in
// the tree, holds this one as `skillData` and plays the skill.
class EnemySkillBaseAction : public Action<Enemy> {
public:
    Shared<Target> LockTarget;
    Shared<int> SkillId;

    void Fields(Archive& a) override;
    void OnStart() override;
    Status OnUpdate() override;

    Enemy& GetSelf() const { return Self(); }
    const DRMonsterSkill* DrSkillData() const { return m_Row; } // none: the enemy lacks the skill
    float SkillTime() const { return m_SkillTime; }             // seconds
    int GetSKillDamageValue() const;
    void SkillDamage(Vec3 startPos, Vec2 more = {}) const; // the area from there, ahead of the enemy

private:
    const DRMonsterSkill* m_Row = nullptr;
    float m_SkillTime = 0;
    Hit m_Damage;
};

// A second half of several steps, which last as long as the skill's row says.
template <class First>
class EnemySkillSteps : public Action<Enemy> {
public:
    engine::TaskRef<First> skillData;

    void Fields(Archive& a) override { a("skillData", skillData); }
    void OnStart() override
    {
        m_Seconds = 0;
        if (skillData) Run([this] { return Play(); });
    }
    Status OnUpdate() override
    {
        if (!skillData) return Status::Failure;
        m_Seconds += Delta();
        return m_Seconds > skillData->SkillTime() ? Status::Success : Status::Running;
    }

protected:
    virtual Routine Play() = 0;

private:
    float m_Seconds = 0;
};

// In two modes enemies beat on a thing: the guarded car, a barricade. True: so it was, and nobody else is hit.
bool StrikeGuardTarget(Enemy& enemy, SceneObject* target);

}
