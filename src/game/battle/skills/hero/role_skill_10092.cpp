/*
 * The hero vanishes while a series of sword storms falls, then appears again. OnAwake reads the
 * numbers, UseSkill picks the first target, and Play chooses a place for each storm and passes it
 * to Strike. His invisibility and invincibility are tied to one block in Play.
 */
#include "engine/motion/animator.h"
#include "game/battle/actors/role1009.h"
#include "game/battle/combat/searches.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/battle/skills/hero/skill_parameters.h"
#include "game/battle/skills/hero/swords.h"
#include "game/core/sounds.h"
#include "game/data/rows/heroes.h"

namespace game {

namespace {

constexpr int SKILL_ID = 10092;

// He is gone while his blades fall, each storm on whoever is nearest.
struct RoleSkill_10092 : HeroSkill<Role1009, SKILL_ID> {
    // These numbers are read once. The talent's extra storms are not among them; Play adds those
    // at each cast. The int conversions cut off fractions, so 3.9 becomes 3.
    void OnAwake() override
    {
        const DRNewRoleSkill& row = Row();
        m_WaveCount = int(OtherParam(row, 0));
        m_WaveInterval = OtherParam(row, 1);
        m_AttackCount = int(OtherParam(row, 2)) + int(Chip(ChipType::Jero_10092_AttackCount));
        m_SkillDamage = Self().SkillDamage(SKILL_ID);
    }

    bool UseSkill() override
    {
        m_Target = IsFree() ? Nearest() : nullptr;
        return m_Target && StartCast(m_Target.Get());
    }

private:
    Enemy* Nearest() const
    {
        // The search reaches 3 further than the cast distance of the row: 8 becomes 11.
        return SkillUtility::FindNearlyTargetEnemy(Self().Object().Position(), Row().SkillCastDistance + 3, true,
                                                   true);
    }

    Routine Play(Cast& cast) override
    {
        static const Name skill2{"Skill2"};
        Role1009& role = Self();
        cast.Begin();
        role.AnimController().Animator()->Trigger(skill2);
        co_await Seconds(0.8f);
        {
            // Both objects last until the end of this block and end in reverse order: he is shown
            // first, then the hold ends. Their destructors also run if the routine is destroyed
            // during a wait.
            const HeldState invincible = role.Hold(Held::Invincible);
            const Gone gone(role);
            const int storms = m_WaveCount + int(GetTalentValueByType(TalentTypeEnum::AddSkillAttackNumber_1009));
            // A place ahead of him, for the case that no target is found. Once a storm has had a
            // target, later storms without one fall on the last place used.
            Vec3 place = role.Object().Position() + role.GetRoleAngleGameObj().Forward() * 2;
            for (int i = 0; i < storms; ++i) {
                // The first storm takes the target from UseSkill if it still exists after the
                // wind-up; the others search again.
                const TargetableObject* target = i == 0 && m_Target ? m_Target.Get() : Nearest();
                if (target) place = target->Object().Position() + target->Object().Forward();
                Strike(place);
                co_await Seconds(m_WaveInterval);
            }
        }
        co_await Seconds(0.3f);
    }

    void Strike(Vec3 place) const
    {
        PlayGameSound(20908);
        const Hit hit = MakeHit(&Self());
        hit->DamageType = DamageType::NORMAL;
        hit->Damage = m_SkillDamage;
        hit->HitEffectId = 100914;
        hit->ObsDamageValue = Row().ObsDamageValue;
        hit->SkillId = SKILL_ID;
        SwordsStorm::Show(place, hit, m_AttackCount);
    }

    struct Gone { // nobody sees him as long as this lasts
        explicit Gone(Role1009& role) : Role(&role) { role.ShowOrHideRole(false); }
        // A copy would show the hero again as soon as it was destroyed, even with the original
        // still in place.
        Gone(const Gone&) = delete;
        ~Gone()
        {
            // The role may be gone before the guard is.
            if (Role) Role->ShowOrHideRole(true);
        }
        Ref<Role1009> Role;
    };

    int m_WaveCount = 0, m_AttackCount = 0, m_SkillDamage = 0;
    float m_WaveInterval = 0;
    Ref<Enemy> m_Target;
};

}

void RegisterSkill10092(engine::Tasks& tasks) { tasks.Add<RoleSkill_10092>(); }

}
