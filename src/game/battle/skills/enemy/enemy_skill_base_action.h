#pragma once
#include "game/battle/enemies/enemy.h"
#include "game/battle/enemies/model_requirements.h"
#include "game/battle/skills/enemy/enemy_skill_reader.h"
#include "game/battle/tree_tasks.h"

namespace game {

struct DRMonsterSkill;

// The setup task of an enemy's skill: finds the skill's row, reads its numbers and prepares its hit. The main task, a
// separate task in the behaviour tree, has a reference to it (`skillData`) and plays the skill.
class EnemySkillBaseAction : public Action<Enemy>, public ModelUser {
public:
    Shared<Target> LockTarget;
    Shared<int> SkillId;

    void Fields(Archive& a) override;
    void OnStart() override;
    Status OnUpdate() override;
    // called `seconds` before the main task, to show a red warning area
    virtual void ShowWarning(float /*seconds*/) {}
    // does nothing: the main task reports the skill's requirements
    void GetRequirements(ModelRequirements&) const override {}

    Enemy& GetSelf() const { return Self(); }
    const DRMonsterSkill* DrSkillData() const { return m_Row; } // null: the enemy lacks the skill
    float SkillTime() const { return m_SkillTime; }             // duration of the skill in seconds
    int GetSKillDamageValue() const;
    const Hit& Damage() const { return m_Damage; }         // hit prepared for this skill; its projectiles share it
    void SkillDamage(Vec3 startPos, Vec2 more = {}) const; // hits the skill's area at startPos; `more`: extra size

protected:
    void SetSkillTime(float seconds) { m_SkillTime = seconds; } // for skills that last as long as an animation

private:
    const DRMonsterSkill* m_Row = nullptr;
    float m_SkillTime = 0;
    Hit m_Damage;
};

// In two battle modes enemies attack an object: the guarded car or a barricade. True: `target` was such an object and
// has taken the damage, so the skill hits no heroes.
bool StrikeGuardTarget(Enemy& enemy, SceneObject* target);

}
