/*
 * Chooses a crowded spot, picks the enemies nearest to it and hands them to a flight entity that
 * carries out the rest. It does its work at once in UseSkill, without a routine of its own. The
 * choice is complete before the animation, the cast or the flight is created, so a refused use
 * leaves nothing to undo.
 */
#include "game/battle/actors/role1005_omega.h"
#include "game/battle/combat/searches.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/skills/hero/gravity.h"
#include "game/core/asset_ids.h"

#include <algorithm>

namespace game {

constexpr GameEffectId CarriedAwayEffect = 100510;

namespace {

struct MovingService : SkillValues<MovingService, 10054> {
    // metres: range of the damage at the impact; range of the search for enemies to lift
    float Range = 0, SearchRange = 0;
    void Read(SkillReader& row) { row("range", Range, ChipType::AttackRound)("distance", SearchRange); }
};

// Omega lifts up to three ordinary enemies and drops them on other enemies.
struct RoleSkill_10054 : HeroSkill<RoleSkill_10054, Role1005, MovingService> {
    bool UseSkill() override
    {
        constexpr size_t AtOnce = 3;
        if (!CanStart()) return false;
        const Vec3 position = Self().Object().Position();
        // Two searches with different aims: this one finds the centre of the largest crowd near
        // Omega, the one below finds the enemies to lift around that centre. The centre itself
        // need not be among them.
        const Enemies near = SkillUtility::FindEnemyListSortByDistance(position, m_Numbers.SearchRange, false, true);
        const Enemy* middle = SkillUtility::FindMaxHitEnemy(near, m_Numbers.SearchRange);
        if (!middle) return false;
        Enemies weak = SkillUtility::FindEnemyListSortByDistance(middle->Object().Position(), 5, false, false);
        if (weak.empty()) return false;
        // The list is sorted by distance, so this keeps those nearest to the centre. The minimum
        // stops resize from growing the list with null pointers: five enemies become three, two
        // stay two.
        weak.resize(std::min(weak.size(), AtOnce));
        Lift(weak);
        return true;
    }

private:
    void Lift(const Enemies& weak)
    {
        static const engine::Name skill4{"Skill4"};
        Role1005& role = Self();
        role.AnimController().PlaySkill(skill4);
        const Hit hit = MakeHit(&role);
        hit->Damage = Damage();
        hit->DamageType = DamageType::BOOM;
        hit->BoomRaduis = 2;
        hit->BoomNearFarRatio = 3;
        hit->HitEffectId = GameEffects::BloodHit;
        hit->HitEffectType = HitEffectType::BODY;
        auto flight = engine::MakePooled<TheWeakLeaveData>(CarriedAwayEffect);
        // Needs at least one enemy in the list, which UseSkill has checked. The flight starts just
        // above the one nearest to the centre.
        flight->Position = weak.front()->Object().Position() + engine::Up * 1.2f;
        flight->Damage = hit;
        flight->DragedEnemyList.assign(weak.begin(), weak.end());
        flight->SkillDamageRange = m_Numbers.Range;
        // The flight owns the cast, so the cast can outlast this function. It is built here
        // directly, with no target, and reports neither an end nor damage.
        flight->OwnedCast = Cast(role, SKILL_ID, nullptr, {.ReportsEnd = false, .RecordsDamage = false});
        The<engine::Entities>().Show<TheWeakLeave>(flight);
    }
};

}

}
