/*
 * Chooses whom Daisy shoots at and whom she turns to, as conditions in her behaviour tree. Both
 * conditions first keep the current target if she is busy, then collect enemies, and leave the
 * choice to ChooseTarget unless a simpler rule applies. The result goes into the shared `target`,
 * and the return value tells the tree whether there is one. WithoutBuff supplies the lists of
 * enemies that are not yet frozen or slowed.
 */
#include "game/battle/actors/find_condition.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/searches.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/tree_tasks.h"
#include "game/core/constants.h"
#include "game/core/enums/buffs.h"

#include <algorithm>

// Search conditions for Daisy's tree. She prefers enemies that are not frozen.
namespace game {

namespace {

// Returns the enemies without this buff. Leaves out elites and bosses.
Enemies WithoutBuff(const Enemies& enemies, BuffType type)
{
    Enemies found = enemies;
    std::erase_if(found, [type](const Enemy* enemy) {
        // An enemy without a kind counts as a normal one and stays in the list.
        const EnemyType kind = enemy->EnemyKind().value_or(EnemyType::NORMAL);
        // Because elites and bosses are left out, the result can be empty although none of the
        // enemies has the buff.
        return kind == EnemyType::BOSS || kind == EnemyType::ELITE || enemy->Buffs().GetBuff(type);
    });
    return found;
}

struct FindUnfrozen : FindCondition {
protected:
    // Targets the only unfrozen enemy, else the result of `choose`. If all enemies are frozen: one that is not
    // slowed.
    template <class F>
    bool ChooseTarget(const Enemies& enemies, F choose)
    {
        // The two lists are filtered separately, so a frozen enemy can still be in `quick` if it
        // lacks the slowing buff.
        const Enemies unfrozen = WithoutBuff(enemies, BuffType::FROZEN);
        const Enemies quick = WithoutBuff(enemies, BuffType::FROZEN_SLOW);
        const Vec3 heroPosition = Owner().Position();
        // `choose` also runs when both lists are empty, for example if only bosses are in range,
        // so it must cope with an empty list.
        Enemy* best = unfrozen.size() == 1                 ? unfrozen.front()
                      : unfrozen.empty() && !quick.empty() ? NearestOf(quick, heroPosition)
                                                           : choose(unfrozen, heroPosition);
        // If nothing was chosen, the old target stays, and the result tells whether that one still
        // exists.
        if (best) target = Target(&best->Object());
        return bool(target.Get());
    }
};

struct IsFindShootEnemyCondition1004 : FindUnfrozen { // finds an enemy in front of Daisy to shoot at
    Shared<float> sightAngle;
    void Fields(Archive& a) override
    {
        // Reads the common fields through the base class; without this call the search would lack
        // its radius and target.
        FindUnfrozen::Fields(a);
        a("sightAngle", sightAngle);
    }
    bool Check() override
    {
        if (IsBusy()) return true;
        const SceneObject& model = Self().GetRoleAngleGameObj();
        // The sector follows the direction of the model, while the distances below are measured
        // from the owner's position.
        const Enemies found =
            SkillUtility::FindEnemiesInSector({model.Position(), model.Forward(), sightRadius, sightAngle});
        return !found.empty() && ChooseTarget(found, [&found](const Enemies& unfrozen, Vec3 heroPosition) {
            // No normal enemy is unfrozen, so the nearest of all those found will do, including
            // frozen ones, elites and bosses.
            if (unfrozen.empty()) return NearestOf(found, heroPosition);
            const Enemies quick = WithoutBuff(unfrozen, BuffType::FROZEN_SLOW);
            return NearestOf(quick.size() > 1 ? quick : unfrozen, heroPosition);
        });
    }
};

struct IsFindTowardEnemyCondition1004 : FindUnfrozen { // turns Daisy to an enemy within 3 m, else to the fastest one
    bool Check() override
    {
        if (IsBusy()) return true;
        const Vec3 heroPosition = Owner().Position();
        const Enemies found = FindEnemies();
        // Must come before the distance check, which uses the nearest enemy without testing for
        // null.
        if (found.empty()) return false;
        // Comes before the cooldown check, so an enemy closer than 3 m replaces the target even
        // during the cooldown. Frozen enemies count here too.
        if (Enemy* nearest = NearestOf(found, heroPosition);
            Distance(nearest->Object().Position(), heroPosition) < 3) {
            target = Target(&nearest->Object());
            return true;
        }
        if (IsOnCooldown()) return true;
        return ChooseTarget(found, [&found](const Enemies&, Vec3 position) {
            Enemies fast;
            float speed = 0;
            for (Enemy* enemy : found) {
                if (enemy->GetEnemyData().RunSpeed() < speed) continue;
                speed = enemy->GetEnemyData().RunSpeed();
                fast.push_back(enemy);
            }
            return NearestOf(fast, position);
        });
    }
};

}

// Called by RegisterHeroTasks. The classes above are visible only in this source file, so they
// have to be registered here.
void RegisterRole1004Conditions(engine::Tasks& tasks)
{
    tasks.Add<IsFindShootEnemyCondition1004, IsFindTowardEnemyCondition1004>();
}

}
