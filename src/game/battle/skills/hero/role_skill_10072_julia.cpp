/*
 * Runs a series of shots in which each shot looks for its target anew, waits briefly to aim and
 * then fires. Two routines work side by side: Play sets m_Target, and KeepLockingTarget turns
 * Julia towards it in each step. m_LastTarget and m_LastPosition carry the result of one shot over
 * to the next choice, so she stays on a target or turns to one close to the old direction. Enemies
 * can disappear during any wait, so the references are checked again after it.
 */
#include "game/battle/actors/role1007_julia.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/searches.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/core/sounds.h"
#include "game/data/rows/heroes.h"

#include <algorithm>

namespace game {

constexpr GameEffectId CalledEffect = 100702;
constexpr GameEffectId TakesAimEffect = 100703;
constexpr GameEffectId CalledByVeteranEffect = 100711;
constexpr GameSoundId TakesAimSound = 20704;

namespace {

struct RollCall : SkillValues<RollCall, 10072> {
    static constexpr auto UsedAttack = AttackKind::Current;
    int Shots = 0, More = 0;     // More: percent by which the damage grows per shot
    Percent Damage, ExtraDamage; // damage of the first shot; damage that chips add to every shot
    void Read(SkillReader& row)
    {
        // ExtraDamage is read apart from Damage because it must stay out of the growth from shot
        // to shot.
        row("Shots", Shots, ChipType::Yulia_10072_AddAttackNum)("More", More)("damage", Damage);
        row(ChipType::AttackPercent, ExtraDamage);
    }
};

// Julia fires several shots, each with more damage than the one before. She aims first at bosses, elites and special
// enemies, then at the enemy for which she has to turn the least.
struct RoleSkill_10072 : HeroSkill<RoleSkill_10072, Role1007, RollCall> {
    Shared<float> EndTime;
    void Fields(Archive& a) override { a("EndTime", EndTime); }

    void OnAwake() override
    {
        HeroSkill::OnAwake();
        m_GunDirection = Owner().Find("GunDirection");
        // FindSkillTarget uses this object without a check, so a model without it must fail here
        // and not in the middle of a battle.
        if (!m_GunDirection) engine::Fail("{0} has no child \"GunDirection\"", Owner().Name());
    }

    bool UseSkill() override
    {
        const Enemy* target = CanStart() ? Nearest() : nullptr;
        if (!target) return false;
        // The 0.3 s per shot are the 0.2 s of aiming and the 0.1 s after firing in Play. Five
        // shots add 0.1 + 1.5 = 1.6 s.
        EndTime = EndTime + 0.1f + 0.3f * float(m_Numbers.Shots);
        return StartCast(target);
    }

private:
    Enemy* Nearest() const
    {
        return SkillUtility::FindNearlyTargetEnemy(Self().Object().Position(), Row().SkillCastDistance, true, true);
    }

    Routine Play(Cast& cast) override
    {
        Role1007& role = Self();
        cast.Begin();
        co_await Seconds(0.5f);
        role.AnimController().PlaySkillAttack();
        ShowSkillEffect(role, TakesAimEffect, 3, role.Object().Position(), true);
        // Both members outlive a cast. Without the reset, the first shot would follow the target
        // or the direction of the previous cast.
        m_LastTarget = {};
        m_LastPosition = {};
        PlayGameSound(TakesAimSound);
        co_await Seconds(0.85f);

        // Has to come before Run below: KeepLockingTarget ends as soon as Julia is not locking a
        // target, so it would stop at its first check.
        cast.Hold(role, StatusEffect::LockingTarget);
        m_Target = Nearest();
        Run([this] { return KeepLockingTarget(); });
        int lastDamage = 0;
        for (int i = 0; i < m_Numbers.Shots; ++i) {
            constexpr int Longest = 60; // steps without a target after which the remaining shots are cancelled
            // Clearing the target makes the loop below choose at least once per shot. Until then
            // Julia stops turning.
            m_Target = {};
            for (int step = 0; step < Longest && !m_Target; ++step) {
                m_Target = ChooseTarget();
                // A step also passes after a successful choice. If the enemy is removed during
                // that step, m_Target is null again and the search goes on.
                co_await NextStep{};
            }
            if (!m_Target) break;
            // Saved before the wait, as the enemy may be gone afterwards. The direction for the
            // next choice then still exists.
            const Vec3 position = m_Target->Object().Position();
            co_await Seconds(0.2f);
            if (m_Target) ShowMark(*m_Target, position);
            role.AnimController().FireTrigger();
            ContinuityShootBullet(i, lastDamage);
            m_LastTarget = m_Target;
            m_LastPosition = position;
            co_await Seconds(0.1f);
        }
        co_await Seconds(0.3f);
    }

    Routine KeepLockingTarget()
    {
        while (Self().IsLockingTarget()) {
            if (m_Target) Self().TowardsTarget(m_Target->Object().Position());
            co_await NextStep{};
        }
    }

    void ShowMark(Enemy& target, Vec3 position) const
    {
        // The veteran's effect starts at level 91; level 90 still gets the ordinary one.
        auto mark = engine::MakePooled<GameEffectData>(Self().VORoleInfo().RoleLevel > 90 ? CalledByVeteranEffect
                                                                                          : CalledEffect);
        mark->Position = position;
        mark->LifeTime = 0.5f;
        mark->SetParent(target);
        The<EffectManager>().AddGameEffect(mark);
    }

    void ContinuityShootBullet(int index, int& lastDamage)
    {
        if (!m_Target) return; // the target was removed while Julia was aiming
        Role1007& role = Self();
        const Hit hit = role.MakeShotHit(m_Numbers.Damage.Of(Attack()));
        // Grows from the previous shot, not from the first. With a base damage of 100, More at 20
        // and an extra damage of 10, the first three shots deal 110, 130 and 154: 100, 120 and
        // 144, each plus 10.
        if (index > 0 && m_Numbers.More >= 1) hit->Damage = ShareOf(1 + m_Numbers.More * 0.01, lastDamage);
        // Stored before the extra damage is added; otherwise that part would grow with each shot
        // too.
        lastDamage = hit->Damage;
        hit->Damage += m_Numbers.ExtraDamage.Of(Attack());
        hit->PenetrateNumber = 100;
        hit->SkillId = SKILL_ID;
        role.WeaponShootBullet(*m_Target, hit);
    }

    // ---- Choice of the next target

    static int Rank(const Enemy& enemy)
    {
        // Only the order of the numbers matters. 0 must remain the rank of ordinary enemies,
        // because FindPriority starts from 0 and accepts only higher ranks.
        const auto kind = enemy.EnemyKind();
        return kind == EnemyType::BOSS ? 3 : kind == EnemyType::ELITE ? 2 : kind == EnemyType::SPECIAL ? 1 : 0;
    }

    // Returns the enemy with the highest rank; of several, the first one. null: only ordinary enemies.
    static Enemy* FindPriority(const Enemies& enemies)
    {
        Enemy* best = nullptr;
        for (Enemy* enemy : enemies) {
            if (Rank(*enemy) > (best ? Rank(*best) : 0)) best = enemy;
        }
        return best;
    }

    Enemy* ChooseTarget() const
    {
        // A valid last target wins over everything else, even over a boss that has just come near.
        // The steps below only matter for the first shot or once that target is no longer valid.
        if (m_LastTarget && m_LastTarget->IsValidTarget()) return m_LastTarget.Get();
        const Vec3 position = Self().Object().Position();
        if (Enemy* near = FindPriority(SkillUtility::FindEnemyListSortByDistance(position, 10, true, true)))
            return near;
        const Enemies locked = GetLockTargets();
        if (Enemy* important = FindPriority(locked)) return important;
        // Without a last position there is no direction to compare with, so the first shot goes
        // for the largest group instead.
        return m_LastPosition ? FindSkillTarget(locked) : FindSkillFirstTarget(locked);
    }

    Enemies GetLockTargets() const
    {
        const engine::SceneObject& model = Self().GetRoleAngleGameObj();
        // The first sector with an enemy in it decides, and the others are not searched. An enemy
        // 5 m straight ahead thus hides one 8 m behind her, which only the last, full circle would
        // find.
        for (const auto& [radius, angle] : {std::pair{6.f, 120.f}, {10.f, 80.f}, {12.f, 360.f}}) {
            const Enemies found =
                SkillUtility::FindEnemiesInSector({model.Position(), model.Forward(), radius, angle});
            if (!found.empty()) return found;
        }
        return {};
    }

    Enemy* FindSkillFirstTarget(const Enemies& enemies) const // returns the enemy with the most enemies around it
    {
        // A copy, because the full list is still needed below: if all enemies are beyond the cast
        // distance, the first of them is returned anyway.
        Enemies near = enemies;
        std::erase_if(near, [this](const Enemy* enemy) {
            return Distance(enemy->Object().Position(), Self().Object().Position()) >= Row().SkillCastDistance;
        });
        if (near.empty()) return enemies.empty() ? nullptr : enemies.front();
        return SkillUtility::FindMaxHitEnemy(near, 7);
    }

    Enemy* FindSkillTarget(const Enemies& enemies) const // returns the enemy for which Julia has to turn the least
    {
        // Both directions start at the gun. The last position must be set, which ChooseTarget
        // checks before it calls this.
        const Vec3 gun = m_GunDirection->Position(), last = *m_LastPosition - gun;
        Enemy* best = enemies.empty() ? nullptr : enemies.front();
        // Enemies at 90 degrees or more never replace the first one in the list. For the angles
        // 120, 40 and 60 the second enemy is chosen; for 120 and 100 it stays the first.
        float min = 90;
        for (Enemy* enemy : enemies) {
            const float angle = engine::Angle(last, enemy->Object().Position() - gun);
            if (angle < min) {
                min = angle;
                best = enemy;
            }
        }
        return best;
    }

    Ref<Enemy> m_Target, m_LastTarget;
    std::optional<Vec3> m_LastPosition; // position of the last target, even if that target was removed
    engine::SceneObject* m_GunDirection = nullptr;
};

}

}
