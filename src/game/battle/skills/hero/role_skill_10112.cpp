/*
 * The hero fires several missiles one after the other. UseSkill needs a crowd in reach to start,
 * but its target is not kept: Play chooses one for each missile, turns him towards it and shoots.
 */
#include "game/battle/actors/role1011.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/searches.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/battle/skills/hero/skills_1011.h"
#include "game/core/constants.h"
#include "game/data/rows/heroes.h"

namespace game {

namespace {

// A salvo: the first missile where most of them stand, the others at whoever is in front of him.
struct RoleSkill_10112 : HeroSkill<Role1011, BulkDelivery> {
    bool UseSkill() override
    {
        const TargetableObject* target = IsFree() ? Crowd() : nullptr;
        return target && StartCast(target);
    }

private:
    TargetableObject* Crowd() const
    {
        return SkillUtility::FindMaxHitTarget(Self().Object().Position(), m_Numbers.Distance);
    }

    TargetableObject* FindTarget() const
    {
        const engine::SceneObject& face = Self().GetRoleAngleGameObj();
        // Looks 2 further than the crowd search, but only in a sector of 120 degrees ahead of him.
        const Sector ahead{face.Position(), face.Forward(), m_Numbers.Distance + 2, 120};
        for (TargetableObject* target : FindTargets(ahead, Constant::Layer::MonsterLayerMask)) {
            if (target->IsActive()) return target;
        }
        return nullptr;
    }

    Routine Play(Cast& cast) override
    {
        Role1011& role = Self();
        cast.Begin();
        co_await Seconds(0.3f);
        const int missiles = m_Numbers.Missiles;
        for (int i = 0; i < missiles; ++i) {
            // Chosen before the interval and held as a reference, because the target may vanish
            // during that wait.
            const Ref<TargetableObject> target = i == 0 ? Crowd() : FindTarget();
            const Hit hit = MakeHit(&role);
            hit->Damage = Damage();
            hit->DamageType = DamageType::BOOM;
            hit->BoomRaduis = m_Numbers.Range;
            hit->ObsDamageValue = Row().ObsDamageValue;
            hit->SkillId = SKILL_ID;
            // The wait also comes before the first missile. With 4 missiles and an interval of
            // 0.2, they leave between 0.3 + 0.2 = 0.5 s and 0.3 + 0.8 = 1.1 s.
            co_await Seconds(m_Numbers.Interval);
            if (target) role.TowardsTargetDirectly(target->Object().Position());
            // Without a target he does not turn, but the missile is fired all the same. The last
            // argument is true for the final missile only.
            role.ShootSuperBullet(target.Get(), hit, m_Numbers.Missile, m_Numbers.Blast, i == missiles - 1);
        }
        co_await Seconds(0.3f);
    }
};

}

void RegisterSkill10112(engine::Tasks& tasks) { tasks.Add<RoleSkill_10112>(); }

}
