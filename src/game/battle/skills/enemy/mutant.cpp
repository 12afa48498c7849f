#include "game/battle/enemies/actor_body.h"
#include "game/battle/skills/enemy/enemy_skill.h"

// Skills of the Mutant: a hit while running, and two hits without a run. Their times depend on the length of an
// animation.
namespace game {

namespace {

struct SetDysmorphismSkill_1 : EnemySkillBaseAction {
    // Speed in metres per second; its increase per second; share of the animation until the Mutant hits.
    float MoveSpeed = 5, Acceleration = 0.3f, AtKPrecent = 0.55f;
    void GetRequirements(ModelRequirements& requirements) const override
    {
        requirements = {{"Skill_1_2", "Skill_1_3"}};
    }
    void Fields(Archive& a) override
    {
        EnemySkillBaseAction::Fields(a);
        a("MoveSpeed", MoveSpeed)("Acceleration", Acceleration)("AtKPrecent", AtKPrecent);
    }
    void OnStart() override
    {
        EnemySkillBaseAction::OnStart();
        ClipSeconds = Self().Body().ClipSeconds("Skill_1_2");
        SetSkillTime(3 * ClipSeconds);
    }
    float ClipSeconds = 1; // length of the animation Skill_1_2 in seconds
};

struct DysmorphismSkill_1 : EnemySkill<SetDysmorphismSkill_1> {
    void Plan() override
    {
        const float clip = skillData->ClipSeconds;
        Self().Body().Play("Skill_1_2");
        During(0.25f * clip, clip,
               // The Mutant runs straight ahead and does not stop at its target.
               Lunge{.Speed = skillData->MoveSpeed, .Acceleration = skillData->Acceleration, .StopDistance = 0});
        At(clip * skillData->AtKPrecent, Strike{.ForwardOffset = 1});
        At(1.5f * clip, [this] { Self().Body().Play("Skill_1_3"); });
    }
};

struct SetDysmorphismSkill_2 : EnemySkillBaseAction {
    std::string Clip = "Skill_2";
    // DurationInClips: duration of the skill, as a multiple of the duration of Clip. AtKPrecent: share of the skill's
    // duration before the hit.
    float DurationInClips = 2, AtKPrecent = 0.55f;
    void GetRequirements(ModelRequirements& requirements) const override { requirements = {{Clip}}; }
    void Fields(Archive& a) override
    {
        EnemySkillBaseAction::Fields(a);
        a("AtKPrecent", AtKPrecent);
    }
    void OnStart() override
    {
        EnemySkillBaseAction::OnStart();
        SetSkillTime(DurationInClips * Self().Body().ClipSeconds(Clip));
    }
};
struct SetDysmorphismSkill_4 : SetDysmorphismSkill_2 {
    SetDysmorphismSkill_4()
    {
        Clip = "Skill_4_2";
        DurationInClips = 1;
    }
};

struct DysmorphismSkill_2 : EnemySkill<SetDysmorphismSkill_2> {
    void Plan() override
    {
        Self().Body().Play(skillData->Clip);
        At(skillData->SkillTime() * skillData->AtKPrecent, Strike{.ForwardOffset = 1});
    }
};

}

void RegisterMutantSkills(engine::Tasks& tasks)
{
    tasks.Add<SetDysmorphismSkill_1, DysmorphismSkill_1, SetDysmorphismSkill_2, DysmorphismSkill_2,
              SetDysmorphismSkill_4>();
    tasks.Add<DysmorphismSkill_2>("DysmorphismSkill_4");
}

}
