#include "engine/trees/tasks.h"
#include "game/battle/combat/effects.h"
#include "game/battle/register.h"
#include "game/battle/skills/enemy/enemy_skill_base_action.h"
#include "game/core/names.h"

// The plainest skills: a hit all around, and a double chop.
namespace game {

using engine::Status;

namespace {

struct SkillRunHalf : engine::Action<Enemy> {
    engine::TaskRef<EnemySkillBaseAction> skillData;
    void Fields(Archive& a) override { a("skillData", skillData); }
};

struct SkillCommonAOE : SkillRunHalf {
    Status OnUpdate() override
    {
        if (!skillData) return Status::Failure;
        skillData->SkillDamage(Owner().Position());
        return Status::Success;
    }
};

struct SetSkillChop : EnemySkillBaseAction {
    float EffectDis = 6;
    void Fields(Archive& a) override
    {
        EnemySkillBaseAction::Fields(a);
        a("EffectDis", EffectDis);
    }
    void OnStart() override
    {
        SkillId = 1001;
        EnemySkillBaseAction::OnStart();
    }
};

struct SkillChop : SkillRunHalf {
    void OnStart() override
    {
        m_Seconds = 0;
        const auto* chop = dynamic_cast<const SetSkillChop*>(skillData.Get());
        if (!chop) return;
        // Both strike where it stood at the beginning.
        Run([this, chop, from = Owner().Position()]() -> Routine {
            chop->SkillDamage(from);
            co_await Seconds(0.2f);
            const Vec3 ahead = from + Normalize(Owner().Forward()) * (chop->EffectDis / 2);
            The<EffectManager>().AddGameEffect(30001, 3, ahead);
            co_await Seconds(0.25f);
            chop->SkillDamage(from);
        });
    }
    Status OnUpdate() override
    {
        if (!skillData) return Status::Failure;
        m_Seconds += Delta();
        return m_Seconds > skillData->SkillTime() ? Status::Success : Status::Running;
    }

private:
    float m_Seconds = 0;
};

}

void RegisterEnemySkills(engine::Tasks& tasks)
{
    tasks.Add<EnemySkillBaseAction>("SetSkillCommonAOEByEnemy");
    tasks.Add<SkillCommonAOE, SetSkillChop, SkillChop>();
}

}
