/*
 * Talon shoots his missiles at fixed intervals and aims each one anew. UseSkill starts the cast
 * only if a group is in reach, and that target serves just for the start. Play searches again
 * right before each shot and passes the hit and effect ids to the role.
 */
#include "game/battle/actors/role1011_talon.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/searches.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/core/enums/fighting.h"
#include "game/data/rows/heroes.h"

namespace game {

namespace {

struct BulkDelivery : SkillValues<BulkDelivery, 10112> {
    int Missiles = 0, Missile = 0, Blast = 0; // number of missiles; ids of their flight and explosion effects
    float Interval = 0, Range = 0, Distance = 0;
    void Read(SkillReader& row)
    {
        // Both a chip and a talent are named as sources for the number of missiles, while the
        // interval and the effect ids come from the row alone.
        row("Missiles", Missiles, ChipType::Tyrone_10112_AddRocketMissileNum, TalentTypeEnum::AddRocketNumber_1011);
        row("Interval", Interval)("Missile", Missile)("Blast", Blast)("distance", Distance);
        row("range", Range, {}, TalentTypeEnum::AddSkillScope_1011);
    }
};

// Talon fires a salvo: the first missile at the largest group of enemies, the others at enemies in front of him.
struct RoleSkill_10112 : HeroSkill<RoleSkill_10112, Role1011, BulkDelivery> {
    bool UseSkill() override
    {
        const TargetableObject* target = CanStart() ? FindGroupCentre() : nullptr;
        return target && StartCast(target);
    }

private:
    TargetableObject* FindGroupCentre() const
    {
        return SkillUtility::FindMaxHitTarget(Self().Object().Position(), m_Numbers.Distance);
    }

    TargetableObject* FindTarget() const
    {
        const engine::SceneObject& model = Self().GetRoleAngleGameObj();
        // The sector reaches 2 beyond the group search and is 120 degrees wide: a Distance of 10
        // looks 12 ahead. The first enemy of the list is taken.
        const Enemies ahead =
            SkillUtility::FindEnemiesInSector({model.Position(), model.Forward(), m_Numbers.Distance + 2, 120});
        return ahead.empty() ? nullptr : ahead.front();
    }

    Routine Play(Cast& cast) override
    {
        Role1011& role = Self();
        cast.Begin();
        co_await Seconds(0.3f);
        const int missiles = m_Numbers.Missiles;
        for (int i = 0; i < missiles; ++i) {
            // Waiting comes before the search, so the plain pointer below is used at once and is
            // never held across a wait. With an interval of 0.2 the first missile leaves after 0.3
            // + 0.2 = 0.5 s.
            co_await Seconds(m_Numbers.Interval);
            const TargetableObject* target = i == 0 ? FindGroupCentre() : FindTarget();
            const Hit hit = MakeHit(&role);
            hit->Damage = Damage();
            hit->DamageType = DamageType::BOOM;
            hit->BoomRaduis = m_Numbers.Range;
            hit->ObsDamageValue = Row().ObsDamageValue;
            hit->SkillId = SKILL_ID;
            if (target) role.TowardsTargetDirectly(target->Object().Position());
            // A null target is passed on too: the salvo keeps its full number of missiles. The
            // last argument marks the final one.
            role.ShootSuperBullet(target, hit, m_Numbers.Missile, m_Numbers.Blast, i == missiles - 1);
        }
        co_await Seconds(0.3f);
    }
};

}

}
