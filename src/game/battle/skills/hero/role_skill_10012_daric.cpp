/*
 * Plays a skill in two phases: first all volleys rise as mere effects and sounds, then the same
 * number of volleys fall and deal the damage. Each falling volley picks its own target when it
 * lands, so it reacts to enemies that have moved or died since the start. The list of ids in
 * m_HitEnemies links the volleys of one cast and spreads them over different enemies. Looking for
 * a target also writes to that list, which is why it is cleared in two places.
 */
#include "engine/base/random.h"
#include "game/battle/actors/role1001_daric.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/searches.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/core/enums/fighting.h"
#include "game/core/sounds.h"
#include "game/data/rows/heroes.h"

namespace game {

constexpr GameEffectId ArrowHitEffect = 100106;
constexpr GameEffectId ArrowsRiseEffect = 100107;
constexpr GameEffectId ArrowsFallEffect = 100108;
constexpr GameSoundId ArrowsRiseSound = 20105;
constexpr GameSoundId ArrowsFallSound = 20106;

namespace {

struct WeatherReport : SkillValues<WeatherReport, 10012> {
    float Volleys = 0, Interval = 0;
    void Read(SkillReader& row)
    {
        row("Volleys", Volleys, ChipType::Daric_10012_AddArrowNum, TalentTypeEnum::AddSkillArrowNum_1001);
        row("Interval", Interval);
    }
};

// Daric shoots volleys of arrows into the air, one after the other. Then they fall on the enemies.
struct RoleSkill_10012 : HeroSkill<RoleSkill_10012, Role1001, WeatherReport> {
    bool UseSkill() override
    {
        if (!CanStart()) return false;
        // Ids left from the previous cast would make the search below prefer the wrong enemies.
        m_HitEnemies.clear();
        const TargetableObject* target = FindThrowTarget();
        return target && StartCast(target);
    }

private:
    Routine Play(Cast& cast) override
    {
        cast.Begin();
        co_await Seconds(0.5f);
        Self().AnimController().PlaySkillAttack();
        // The search in UseSkill has already noted its target as hit. Without this second
        // clearing, the first volley would pass over that enemy although nothing has struck it
        // yet.
        m_HitEnemies.clear();
        const auto [volleys, interval] = m_Numbers;
        // Volleys is a float, and a fraction counts as a whole volley: 2.5 gives the passes 0, 1
        // and 2, so three volleys. The loop below has the same condition, so as many volleys fall
        // as rise.
        for (int i = 0; float(i) < volleys; ++i) {
            co_await Seconds(interval);
            ShowSkillEffect(Self(), ArrowsRiseEffect, 1.3f, Self().Object().Position(), true);
            PlayGameSound(ArrowsRiseSound);
        }
        for (int i = 0; float(i) < volleys; ++i) {
            co_await Seconds(interval + 0.05f);
            Land();
        }
        co_await Seconds(0.3f);
    }

    void Land()
    {
        Role1001& role = Self();
        const Vec3 heroPosition = role.Object().Position();
        // Only used if there is no target: the volley then comes down at a random place near Daric
        // and hurts nobody.
        Vec3 position = heroPosition + SkillUtility::FindRadomPositonInSphere(3, 2, heroPosition.Y);
        if (const TargetableObject* target = FindThrowTarget()) {
            const DRNewRoleSkill& row = Row();
            // All enemies around the target are hit, but only the target itself was noted in
            // m_HitEnemies. A neighbour hurt here can therefore still be the target of a later
            // volley.
            for (TargetableObject* enemy : FindTargets(Sphere{target->Object().Position(), row.SkillRange},
                                                       Constant::Layer::MonsterLayerMask)) {
                const Hit hit = MakeHit(&role);
                hit->DamageType = DamageType::BOOM;
                hit->Damage = Damage();
                hit->HitEffectId = ArrowHitEffect;
                hit->BuffList = BuffUtility::GetBuffDataList(row.SkillBuff, &role);
                hit->SkillId = SKILL_ID;
                // After the loop this holds the place of the last enemy hit, and the falling
                // effect appears there, not at the target. It is read before the damage is
                // applied, so it does not depend on what the damage does to the enemy.
                position = enemy->Object().Position();
                enemy->ApplyDamage(hit);
            }
        }
        // The offset only moves the effect; the damage has been dealt by now.
        auto& random = The<engine::VisualRandom>();
        ShowSkillEffect(role, ArrowsFallEffect, 5,
                        position + Vec3{float(random.Int(0, 2)), 0, float(random.Int(0, 2))});
        PlayGameSound(ArrowsFallSound);
    }

    // Returns an enemy that no volley of this cast has hit yet; if all have been hit, the first enemy found.
    Enemy* FindThrowTarget()
    {
        Enemy* again = nullptr;
        // A full circle, so the direction passed here makes no difference.
        const Sector around{Self().Object().Position(), engine::Forward, 9, 360};
        for (Enemy* enemy : SkillUtility::FindEnemiesInSector(around)) {
            if (!Contains(m_HitEnemies, enemy->GetObjectData().Id)) {
                m_HitEnemies.push_back(enemy->GetObjectData().Id);
                return enemy;
            }
            // Remembers the first enemy that was already a target. With two enemies found in the
            // order A, B and three volleys, the targets are A, B and A again.
            if (!again) again = enemy;
        }
        return again;
    }

    engine::PooledVector<int> m_HitEnemies; // ids of the enemies hit by this cast
};

}

}
