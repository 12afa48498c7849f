#include "game/battle/combat/effects.h"
#include "game/battle/register.h"
#include "game/battle/skills/enemy/enemy_skill.h"
#include "game/core/asset_ids.h"

// Two simple skills: a hit all around the enemy, and a double chop. Also registers the skills of all enemies.
namespace game {

namespace {

struct SkillCommonAOE : Action<Enemy> {
    engine::TaskRef<EnemySkillBaseAction> skillData;
    void Fields(Archive& a) override { a("skillData", skillData); }
    Status OnUpdate() override
    {
        if (!skillData) return Status::Failure;
        skillData->SkillDamage(Owner().Position());
        return Status::Success;
    }
};

struct SetSkillChop : EnemySkillBaseAction {
    static constexpr float SecondChopTime = 0.45f; // seconds from the first to the second chop of this skill
    float EffectDis = 6;
    SetSkillChop() { SkillId = 1001; }
    void GetRequirements(ModelRequirements& requirements) const override { requirements.MinSeconds = SecondChopTime; }
    void Fields(Archive& a) override
    {
        EnemySkillBaseAction::Fields(a);
        a("EffectDis", EffectDis);
    }
};

struct SkillChop : EnemySkill<SetSkillChop> {
    void Plan() override
    {
        const Vec3 from = Owner().Position(); // both chops hit around this position
        At(0, Strike{from});
        At(0.2f, [this, from] {
            const Vec3 ahead = from + Normalize(Owner().Forward()) * (skillData->EffectDis / 2);
            The<EffectManager>().AddGameEffect(GameEffects::GroundCracks, 3, ahead);
        });
        At(skillData->SecondChopTime, Strike{from});
    }
};

}

// Each function below is defined in a source file with enemy skills, and registers the skills of that file.
void RegisterEnemyThrows(engine::Tasks& tasks);
void RegisterEnemyStrikes(engine::Tasks& tasks);
void RegisterEnemySupport(engine::Tasks& tasks);
void RegisterDoctor(engine::Tasks& tasks);
void RegisterSamurai(engine::Tasks& tasks);
void RegisterSawMan(engine::Tasks& tasks);
void RegisterBeamSkills(engine::Tasks& tasks);
void RegisterCaptainSkills(engine::Tasks& tasks);
void RegisterMutantSkills(engine::Tasks& tasks);
void RegisterStabSkills(engine::Tasks& tasks);
void RegisterScorpionSkills(engine::Tasks& tasks);
void RegisterSandSkills(engine::Tasks& tasks);
void RegisterBrideSkills(engine::Tasks& tasks);

void RegisterEnemySkills(engine::Tasks& tasks)
{
    RegisterEnemyThrows(tasks);
    RegisterEnemyStrikes(tasks);
    RegisterEnemySupport(tasks);
    RegisterDoctor(tasks);
    RegisterSamurai(tasks);
    RegisterSawMan(tasks);
    RegisterBeamSkills(tasks);
    RegisterCaptainSkills(tasks);
    RegisterMutantSkills(tasks);
    RegisterStabSkills(tasks);
    RegisterScorpionSkills(tasks);
    RegisterSandSkills(tasks);
    RegisterBrideSkills(tasks);
    tasks.Add<EnemySkillBaseAction>("SetSkillCommonAOEByEnemy");
    tasks.Add<EnemySkillBaseAction>("SetSpecialFiremanSkill1");
    tasks.Add<SkillCommonAOE, SetSkillChop, SkillChop>();
    tasks.Add<SkillCommonAOE>("SkillSandExplosion");
}

}
