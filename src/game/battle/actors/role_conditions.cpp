/*
 * Answers the questions that the behaviour trees of heroes ask, and registers the answers as
 * tasks. Simple conditions forward to the hero or the battle. The searches for enemies write their
 * choice into the shared target, but those based on FindCondition can also succeed without
 * choosing: a busy hero or a running cooldown keeps the old target.
 */
#include "engine/world/physics.h"
#include "engine/world/world.h"
#include "game/battle/actors/find_condition.h"
#include "game/battle/combat/searches.h"
#include "game/battle/combat/skill_manager.h"
#include "game/battle/combat/skill_range.h"
#include "game/battle/control/battle_common_cd_manager.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/register.h"
#include "game/battle/tree_tasks.h"
#include "game/core/constants.h"
#include "game/core/test_component.h"

#include <algorithm>

// Conditions for the behaviour trees of heroes.
namespace game {

namespace {

template <auto Holds>
struct RoleIs : Condition<RoleBase> {
    // The predicate is a template argument, so each one yields its own type, which can be
    // registered under its own name.
    bool Check() override { return Holds(this->Self()); }
};

struct IsRoleSkillCdOver : Condition<RoleBase> {
    int skill_id = 0;
    void Fields(Archive& a) override { a("skill_id", skill_id); }
    bool Check() override { return Self().Skills().IsCanUsedSkill(skill_id); }
};

struct IsSkillCastDistanceEnough : Condition<RoleBase> {
    int skillId = 0;
    void Fields(Archive& a) override { a("skillId", skillId); }
    bool Check() override { return Self().CheckSkillCastDistance(skillId); }
};

// Reads one cooldown that belongs to the battle, not to a hero, so a SceneObject is enough as the
// owner.
struct IsBattleCommonCDOver : Condition<SceneObject> {
    bool Check() override { return The<BattleManager>().CommonCD().IsCommonCDOver(); }
};

struct ComparisonDistanceWithResetPoint : Condition<RoleBase> {
    enum class Operation { LessThan, LessThanOrEqualTo, EqualTo, NotEqualTo, GreaterThanOrEqualTo, GreaterThan };
    friend constexpr auto EnumNames(Operation) { return engine::NamesUpTo<Operation::GreaterThan>(); }

    Operation operation = Operation::LessThan;
    Shared<float> targetDis;
    void Fields(Archive& a) override { a("operation", operation)("targetDis", targetDis); }
    bool Check() override
    {
        if (Self().IsDead() || !The<BattleManager>().GetMainRole()) return false;
        const float distance = Distance(Self().Object().Position(), Self().GetRoleResetPosition());
        // Only the two equality operations use this tolerance: at a target of 3, a distance of
        // 3.000001 is equal, yet also greater. From 128 up, neighbouring floats lie farther apart
        // than 1e-5, so only identical values are equal there.
        const bool isEqual = std::abs(distance - targetDis) < 1e-5f;
        switch (operation) {
        case Operation::LessThan: return distance < targetDis;
        case Operation::LessThanOrEqualTo: return distance <= targetDis;
        case Operation::EqualTo: return isEqual;
        case Operation::NotEqualTo: return !isEqual;
        case Operation::GreaterThanOrEqualTo: return distance >= targetDis;
        case Operation::GreaterThan: return distance > targetDis;
        }
        return false;
    }
};

// ---- Finding enemies

// Finds the nearest enemy that can be hurt. A hero keeps his target while he uses a skill or has locked the target.
struct IsFindEnemyCondition : FindCondition {
    bool Check() override
    {
        if (IsBusy()) return true;
        const Enemies found = FindEnemies();
        // Comes before the cooldown check, so the condition fails without enemies even while the
        // cooldown runs. The target itself is left as it was.
        if (found.empty()) return false;
        if (IsOnCooldown()) return true;
        target = Target(&NearestOf(found, Owner().Position())->Object());
        return true;
    }
};

// Keeps the hero's target while he can reach it, or while he can reach no enemy and still sees it. Then chooses the
// enemy closest to the old direction.
struct IsFindEnemyCondition1002 : FindCondition {
    bool Check() override
    {
        if (IsBusy()) return true;
        const Vec3 position = Owner().Position();
        const Enemies found = FindEnemies();
        if (found.empty()) return false;
        if (IsOnCooldown()) return true;
        // Stored at each search while the target exists, so that its last place still gives a
        // direction after it has gone.
        if (m_LastTarget) m_LastPosition = m_LastTarget->Object().Position();
        if (Contains(found, m_LastTarget.Get())) return true;
        // The first search has no old position and takes the nearest enemy.
        Enemy* next = m_LastPosition ? InDirection(found, *m_LastPosition - position) : NearestOf(found, position);
        target = Target(&next->Object());
        m_LastTarget = next;
        return true;
    }

private:
    Enemy* InDirection(const Enemies& enemies, Vec3 direction) const
    {
        Enemy* best = enemies.front();
        // Enemies at an angle of 60 or more do not count. With angles of 75, 40 and 20 the third
        // wins; with 75 and 90 the first in the list is the fallback, so the list must not be
        // empty.
        float min = 60;
        for (Enemy* enemy : enemies) {
            const float angle = engine::Angle(direction, enemy->Object().Position() - Owner().Position());
            if (angle < min) {
                min = angle;
                best = enemy;
            }
        }
        return best;
    }

    Ref<Enemy> m_LastTarget;
    std::optional<Vec3> m_LastPosition;
};

struct IsFindEnemysByAOE : Condition<SceneObject> { // chooses the enemy with the most other enemies around it
    Shared<Target> target;
    Shared<float> sightRadius;
    float singleEnemyRadius = 3;
    int tempRangeNum = 10; // an enemy in a group of at least this size becomes the target without further search
    void Fields(Archive& a) override
    {
        a("target", target)("sightRadius", sightRadius)("singleEnemyRadius", singleEnemyRadius);
        a("tempRangeNum", tempRangeNum);
    }
    bool Check() override
    {
        const auto& enemies = The<BattleManager>().BattleEnemyManager();
        const Enemies found = enemies.GetValidEnemyBySight(Owner().Position(), sightRadius);
        if (found.empty()) return false;
        int max = 0;
        for (Enemy* enemy : found) {
            // With counts of 4, 11 and 15 and a limit of 10, the second enemy is taken and the
            // third is not counted, which saves searches in large crowds. Of equal groups the
            // first stays.
            if (max >= tempRangeNum) break;
            const int count = enemies.GetValidEnemyBySightCount(enemy->Object().Position(), singleEnemyRadius);
            if (count > max) {
                max = count;
                target = Target(&enemy->Object());
            }
        }
        return bool(target.Get());
    }
};

struct WithinAttackDistance : engine::WithinDistance {
    void OnBehaviorComplete() override
    {
        // Clears both objects, so that the next run of the task does not begin with the enemy of
        // the last one.
        targetObject = Target();
        returnedObject = Target();
    }
};

bool IsInputMove(const RoleBase& role) { return !role.IsDead() && role.IsCanMove() && role.IsInputMove; }
bool IsMoving(const RoleBase& role) { return role.IsMoving(); }
bool IsAnyHeroHurt(const RoleBase&)
{
    // It does not matter which hero asks: one living hero below full HP is enough.
    const Roles& heroes = The<BattleManager>().BattleRoleGroup().GetAllAliveRoles();
    return std::any_of(heroes.begin(), heroes.end(), [](const RoleBase* hero) { return hero->HpRatio() < 1; });
}

}

void RegisterRoleConditions(engine::Tasks& tasks)
{
    // These conditions share one template, so each needs an explicit name, which can differ from
    // that of its function.
    tasks.Add<RoleIs<&IsMoving>>("IsRoleMoving");
    tasks.Add<RoleIs<&IsInputMove>>("IsInputMoveCondition");
    tasks.Add<RoleIs<&IsAnyHeroHurt>>("IsAnyHeroHurt");
    tasks.Add<IsRoleSkillCdOver, IsSkillCastDistanceEnough, IsBattleCommonCDOver, ComparisonDistanceWithResetPoint,
              IsFindEnemyCondition, IsFindEnemyCondition1002, IsFindEnemysByAOE, WithinAttackDistance>();
}

}
