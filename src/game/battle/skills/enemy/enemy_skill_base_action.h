#pragma once
#include "game/battle/enemies/enemy.h"
#include "game/battle/enemies/figure_needs.h"
#include "game/battle/tree_tasks.h"

namespace game {

struct DRMonsterSkill;

// The first half of an enemy's skill: looks the skill up and prepares its hit. The second half, a task of its own in
// the tree, holds this one as `skillData` and plays the skill.
class EnemySkillBaseAction : public Action<Enemy>, public NeedsFigure {
public:
    Shared<Target> LockTarget;
    Shared<int> SkillId;

    void Fields(Archive& a) override;
    void OnStart() override;
    Status OnUpdate() override;
    virtual void Announce(float /*seconds*/) {} // red ground for its second half, which begins then
    void Tell(FigureNeeds&) const override {} // also for its second half

    Enemy& GetSelf() const { return Self(); }
    const DRMonsterSkill* DrSkillData() const { return m_Row; } // none: the enemy lacks the skill
    float SkillTime() const { return m_SkillTime; }             // seconds
    int GetSKillDamageValue() const;
    const Hit& Damage() const { return m_Damage; }         // prepared; things that it throws share it
    void SkillDamage(Vec3 startPos, Vec2 more = {}) const; // the area from there, ahead of the enemy

protected:
    void SetSkillTime(float seconds) { m_SkillTime = seconds; } // of those who last as long as a clip

private:
    const DRMonsterSkill* m_Row = nullptr;
    float m_SkillTime = 0;
    Hit m_Damage;
};

// In two modes enemies beat on a thing: the guarded car, a barricade. True: so it was, and nobody else is hit.
bool StrikeGuardTarget(Enemy& enemy, SceneObject* target);

}
