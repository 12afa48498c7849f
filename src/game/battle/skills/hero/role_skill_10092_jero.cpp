/*
 * Jero leaves the field while storms of blades fall, and comes back when the last one is over or
 * the battle ends. UseSkill finds the first target, Play picks a position for each storm, and
 * Strike builds the hit and shows the blades. A block in Play limits how long he is hidden and
 * invincible.
 */
#include "engine/base/clock.h"
#include "game/battle/actors/role1009_jero.h"
#include "game/battle/combat/searches.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/battle/skills/hero/swords.h"
#include "game/core/asset_ids.h"
#include "game/core/sounds.h"
#include "game/data/rows/heroes.h"

namespace game {

constexpr GameEffectId BladeHitEffect = 100914;
constexpr GameSoundId BladeStormSound = 20908;

namespace {

struct OutToLunch : SkillValues<OutToLunch, 10092> {
    int Storms = 0, Blades = 0; // number of storms; blades per storm
    float Interval = 0;
    void Read(SkillReader& row)
    {
        row("Storms", Storms, {}, TalentTypeEnum::AddSkillAttackNumber_1009)("Interval", Interval);
        row("Blades", Blades, ChipType::Jero_10092_AttackCount);
    }
};

// Jero disappears while several storms of blades fall, each on the nearest enemy.
struct RoleSkill_10092 : HeroSkill<RoleSkill_10092, Role1009, OutToLunch> {
    bool UseSkill() override
    {
        // Returns before m_Target is written, so a refused call leaves the stored target as it
        // was.
        if (!CanStart()) return false;
        m_Target = Nearest();
        return m_Target && StartCast(m_Target.Get());
    }

private:
    Enemy* Nearest() const
    {
        // Searches 3 beyond the cast distance of the row, so a distance of 8 finds enemies up to
        // 11 away.
        return SkillUtility::FindNearlyTargetEnemy(Self().Object().Position(), Row().SkillCastDistance + 3, true,
                                                   true);
    }

    Routine Play(Cast& cast) override
    {
        static const Name skill2{"Skill2"};
        Role1009& role = Self();
        cast.Begin();
        role.AnimController().PlaySkill(skill2);
        co_await Seconds(0.8f);
        {
            // The hold and the hidden state end with this block, in reverse order, so Jero is
            // visible before he loses his invincibility. This also holds if the routine is
            // destroyed at a wait.
            const StatusHold invincible = role.Hold(StatusEffect::Invincible);
            const HiddenHero gone(role);
            // Ahead of Jero, used if even the first storm has no target.
            Vec3 first = role.Object().Position() + role.GetRoleAngleGameObj().Forward() * 2;
            const auto& battle = The<BattleManager>();
            // The end of the battle also ends the storms, so that Jero is visible again.
            for (int i = 0; i < m_Numbers.Storms && !battle.IsBattleFinish(); ++i) {
                // The target from UseSkill serves the first storm only, and only if it is still
                // valid after the 0.8 s wind-up. Each later storm takes whoever is nearest by
                // then.
                if (i > 0 || !m_Target || !m_Target->IsValidTarget()) m_Target = Nearest();
                const Vec3 position = m_Target ? m_Target->Object().Position() + m_Target->Object().Forward() : first;
                if (i == 0) first = position; // later storms without a target use the position of the first storm
                Strike(position);
                // The wait goes step by step instead of in one piece, so that the end of the
                // battle can cut it short. With an interval of 0.5, a storm at game time 10 is
                // followed by the next at 10.5 or the first step after it.
                const double next = The<engine::Clock>().GameTime() + m_Numbers.Interval;
                while (The<engine::Clock>().GameTime() < next && !battle.IsBattleFinish()) co_await NextStep{};
            }
        }
        // Jero is already visible here; the cast just lasts a little longer.
        co_await Seconds(0.3f);
    }

    void Strike(Vec3 position) const
    {
        PlayGameSound(BladeStormSound);
        const Hit hit = MakeHit(&Self());
        hit->DamageType = DamageType::NORMAL;
        hit->Damage = Damage();
        hit->HitEffectId = BladeHitEffect;
        hit->ObsDamageValue = Row().ObsDamageValue;
        hit->SkillId = SKILL_ID;
        SwordsStorm::Show(position, hit, m_Numbers.Blades);
    }

    struct HiddenHero { // the hero is invisible while this object exists
        explicit HiddenHero(Role1009& role) : Role(&role) { role.ShowOrHideRole(false); }
        // Not copyable, because the destructor of a copy would reveal the hero too early.
        HiddenHero(const HiddenHero&) = delete;
        ~HiddenHero()
        {
            // Tested because the role may no longer exist when the guard ends.
            if (Role) Role->ShowOrHideRole(true);
        }
        Ref<Role1009> Role;
    };

    Ref<Enemy> m_Target;
};

}

}
