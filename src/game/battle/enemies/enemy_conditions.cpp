/*
 * Supplies the yes-or-no tests with which an enemy's behaviour tree picks its branch: the enemy's
 * state, whom to chase, whether a skill or distance fits, and whether a hit arrived. A condition
 * reads its enemy through Self() and trades values with other nodes through Shared fields, which
 * Fields binds to names. Some conditions write a target into such a field and others read it, so a
 * choosing condition has to run before those that measure distance or select a skill.
 * RegisterEnemyConditions hands all of them to the task registry.
 */
#include "engine/base/random.h"
#include "engine/world/physics.h"
#include "engine/world/world.h"
#include "game/battle/combat/searches.h"
#include "game/battle/combat/skill_manager.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/queries.h"
#include "game/battle/register.h"
#include "game/battle/tree_tasks.h"
#include "game/core/enums/buffs.h"
#include "game/data/config/game_config.h"

// Conditions for the behaviour trees of enemies.
namespace game {

namespace {

enum class JudgeType { Within, Without, Equal };
// Names are generated up to Equal, so an enumerator added after it stays unnamed until this bound
// moves.
constexpr auto EnumNames(JudgeType) { return engine::NamesUpTo<JudgeType::Equal>(); }

// Takes the first living hero in list order, not the nearest one, and returns null when no hero is
// alive.
SceneObject* FirstHero()
{
    const auto heroes = AllAliveRoles();
    return heroes.empty() ? nullptr : &heroes.front()->Object();
}

// ---- Simple conditions

template <auto Holds>
struct EnemyFunctionCondition : Condition<Enemy> {
    // Holds is a template argument, so each lambda yields a separate condition type that stores no
    // state.
    bool Check() override { return Holds(Self()); }
};

struct EnemyIsDead : Condition<Enemy> {
    bool isBeDead = true;
    void Fields(Archive& a) override { a("isBeDead", isBeDead); }
    // IsSpecialDead makes the condition fail for both values of isBeDead, so a false result does
    // not prove the opposite state.
    bool Check() override { return Self().IsDeaded() == isBeDead && !Self().IsSpecialDead; }
};

struct EnemyIsCharm : Condition<Enemy> {
    Shared<Target> CharmTarget;
    void Fields(Archive& a) override { a("CharmTarget", CharmTarget); }
    bool Check() override
    {
        // CharmTarget is written only while the enemy is charmed. Afterwards it keeps its last
        // value, so readers must rely on the result of this condition.
        if (Self().IsCharm) CharmTarget = Self().CharmObject;
        return Self().IsCharm;
    }
};

struct IsEnemySelectRallyType : Condition<Enemy> {
    EnemyRallyType rallyType = EnemyRallyType::WALK;
    void Fields(Archive& a) override { a("rallyType", rallyType); }
    bool Check() override { return !Self().IsDead() && Self().GetEnemyData().RallyType == rallyType; }
};

struct IsHaveEnemyMoveTarget : Condition<Enemy> {
    Shared<Target> returnTagetObject;
    void Fields(Archive& a) override { a("returnTagetObject", returnTagetObject); }
    bool Check() override
    {
        // The target is written on failure too, so a missing rally point clears the value of an
        // earlier check.
        returnTagetObject = Target(Self().GetRallyPointObject());
        return Self().GetRallyPointObject() != nullptr;
    }
};

// ---- Choosing a target

struct IsQuickLockTarget : Condition<Enemy> {
    Shared<Target> ReturnLockTarget;
    void Fields(Archive& a) override { a("ReturnLockTarget", ReturnLockTarget); }
    bool Check() override
    {
        // This early exit leaves ReturnLockTarget as it was, whereas a search that finds no living
        // hero overwrites it with an empty target.
        if (Self().IsDead() || !Self().IsQuickLockTarget()) return false;
        ReturnLockTarget = Target(FirstHero());
        return bool(ReturnLockTarget.Get());
    }
};

struct IsWanderToPlayer : Condition<Enemy> {
    float WaitTime = 30; // the condition fails during the battle's first WaitTime seconds
    Shared<Target> Returntarget;
    void Fields(Archive& a) override { a("WaitTime", WaitTime)("Returntarget", Returntarget); }
    bool Check() override
    {
        // The comparison is strict: with WaitTime 30 the condition can hold from exactly 30
        // seconds on. Returntarget stays unchanged while one of these tests fails.
        if (BattlePassedTime() < WaitTime || Self().IsDead() || !Self().IsActive()) return false;
        Returntarget = Target(FirstHero());
        return bool(Returntarget.Get());
    }
};

struct IsFindTarget : Condition<Enemy> {
    Shared<float> ViewDistance;
    Shared<Target> ReturnLockTarget;
    void Fields(Archive& a) override { a("ViewDistance", ViewDistance)("ReturnLockTarget", ReturnLockTarget); }
    bool Check() override
    {
        if (Self().IsDead()) return false;
        const Vec3 position = Owner().Position();
        const TargetableObject* hero = NearestOf(AllAliveRoles(), position);
        // Only the hero chosen by NearestOf is measured, and a distance equal to ViewDistance
        // still counts as found.
        const bool isFound = hero && Distance(hero->Object().Position(), position) <= ViewDistance;
        // Losing sight of the hero clears the lock target. A dead enemy returned above and keeps
        // its old one.
        ReturnLockTarget = Target(isFound ? &hero->Object() : nullptr);
        return isFound;
    }
};

struct IsCanUseSkillDistance : Condition<Enemy> {
    Shared<Target> LockTarget;
    Shared<float> Distance;
    JudgeType judgeType = JudgeType::Within;
    void Fields(Archive& a) override { a("LockTarget", LockTarget)("Distance", Distance)("judgeType", judgeType); }
    bool Check() override
    {
        const SceneObject* target = LockTarget.Get().Get();
        if (!target) return false;
        // Comparing squares gives the sign without a square root. With Distance 5 and a target 6
        // away, more is 36 - 25 = 11, so Without holds and Within fails. At exactly 5 both fail.
        const float more = DistanceSquared(target->Position(), Owner().Position()) - Distance * Distance;
        // The tolerance applies to the squares, so its width in distance shrinks as Distance
        // grows: for 5 it accepts about 4.99 to 5.01, for 0.5 about 0.39 to 0.59.
        if (judgeType == JudgeType::Equal) return std::abs(more) < 0.1f;
        return judgeType == JudgeType::Within ? more < 0 : more > 0;
    }
};

struct IsEnemySkillsCanUse : Condition<Enemy> {
    Shared<Target> LockTarget;
    Shared<int> ReturnSkillid;
    void Fields(Archive& a) override { a("LockTarget", LockTarget)("ReturnSkillid", ReturnSkillid); }
    bool Check() override
    {
        const SceneObject* target = LockTarget.Get().Get();
        if (!target || !Self().IsCanUsedSkill) return false;
        const Vec3 position = Owner().Position();
        // For a hero target this becomes the smaller of the distances to the target and to the
        // nearest hero. With the target 12 away and another hero 4 away, the skill is chosen for
        // 4. Other targets use their own distance.
        float distance = Distance(target->Position(), position);
        const TargetableObject* fighter = FighterOf(LockTarget);
        if (fighter && fighter->IsHero()) {
            if (const TargetableObject* hero = NearestOf(AllAliveRoles(), position))
                distance = std::min(distance, Distance(hero->Object().Position(), position));
        }
        // The id is stored even when no skill fits, so ReturnSkillid may be zero or less after a
        // failure. Only a positive id counts as a skill.
        ReturnSkillid = Self().GetOneValidSkill(distance);
        return ReturnSkillid > 0;
    }
};

// Keeps the current target while it is active, otherwise replaces it from TargetList or clears it.
// The member Target hides the type of the same name, which is why the type is written as
// game::Target here.
struct IsActivePlayer : Condition<Enemy> {
    Shared<game::Target> Target;
    Shared<Targets> TargetList;
    void Fields(Archive& a) override { a("Target", Target)("TargetList", TargetList); }
    bool Check() override
    {
        const SceneObject* target = Target.Get().Get();
        if (!target) return false;
        const TargetableObject* fighter = FighterOf(Target);
        // Outside MINIGUN mode an active target must also be a hero to be kept. In MINIGUN mode an
        // active fighter of another kind is enough.
        if (fighter && fighter->IsActive() && (fighter->IsHero() || CurrentBattleMode() == BattleModeEnum::MINIGUN))
            return true;
        // Only a hero that became inactive is replaced. The first active fighter in the list is
        // taken, and it need not be a hero itself.
        if (fighter && fighter->IsHero()) {
            for (const game::Target& other : TargetList.Get()) {
                const TargetableObject* next = FighterOf(other);
                if (!next || !next->IsActive()) continue;
                Target = other;
                return true;
            }
        }
        // With the target cleared, later checks fail at the null test above until another node
        // sets a new target.
        Target = game::Target();
        return false;
    }
};

struct IsCanSeek : Condition<Enemy> {
    Shared<float> SeekDistance;
    Shared<bool> WithInSeek, CheckLockTarget;
    Shared<Target> LockTarget;
    void Fields(Archive& a) override
    {
        a("SeekDistance", SeekDistance)("WithInSeek", WithInSeek)("CheckLockTarget", CheckLockTarget);
        a("LockTarget", LockTarget);
    }
    bool Check() override
    {
        const Vec3 position = Owner().Position();
        // With CheckLockTarget set, only the locked target matters: the condition holds when it is
        // farther away than SeekDistance, and WithInSeek has no influence.
        if (CheckLockTarget) {
            const SceneObject* target = LockTarget.Get().Get();
            return target && Distance(target->Position(), position) > SeekDistance;
        }
        const TargetableObject* nearest = NearestOf(AllAliveRoles(), position);
        if (!nearest) nearest = SceneMiniGun();
        // With neither a living hero nor a turret the distance is 0, which counts as near for a
        // positive SeekDistance.
        const float distance = nearest ? Distance(nearest->Object().Position(), position) : 0;
        // WithInSeek inverts the distance test. With SeekDistance 10 and a hero 4 away, the result
        // is true if WithInSeek is false, and false if it is true. At 10 or more the results swap.
        return (distance < SeekDistance) != WithInSeek;
    }
};

// Tries several searches in order and returns the first target found.
struct IsFindObject : Condition<Enemy> {
    Shared<float> ViewDistance, ViewAngle;
    Shared<Target> Returntarget;
    Shared<Targets> ReturnTargetList;
    // Size of the collider buffer. With 0 the physics search finds nothing and only the searches
    // by hero list and by tag remain.
    int maxCollisionCount = 0;
    std::vector<std::string> objectLayerMask;
    Shared<std::string> targetTag;
    bool IsNearby = true;

    void Fields(Archive& a) override
    {
        a("ViewDistance", ViewDistance)("ViewAngle", ViewAngle)("Returntarget", Returntarget);
        a("ReturnTargetList", ReturnTargetList)("maxCollisionCount", maxCollisionCount);
        a("objectLayerMask", objectLayerMask)("targetTag", targetTag)("IsNearby", IsNearby);
    }
    // Builds the layer mask and the buffer once, so later changes to objectLayerMask or
    // maxCollisionCount have no effect. A negative count is raised to 0, because converted to
    // size_t it would become a huge size.
    void OnAwake() override
    {
        for (const std::string& layer : objectLayerMask) m_Layers |= engine::Layers(layer);
        m_Colliders.resize(size_t(std::max(maxCollisionCount, 0)));
    }
    bool Check() override
    {
        SceneObject* found = Find();
        // The result is stored even when it is null, so a failed search clears the previous
        // target.
        Returntarget = Target(found);
        return found != nullptr;
    }

private:
    // The order of the searches is their priority: random collider for NPCs, marked hero or
    // turret, nearest hero, quick lock, and sight last.
    SceneObject* Find()
    {
        // An enemy created as NPC searches with the fixed radius 30 instead of ViewDistance. If
        // nothing is there, it goes on like the other enemies.
        if (Self().GetEnemyData().BeCreateType == EnemyBeCreateType::NPC) {
            const int count = FindColliders(30);
            if (count > 0) return &m_Colliders[size_t(The<engine::Random>().Int(0, count))]->Object();
        }
        const auto heroes = AllAliveRoles();
        // After the battle has finished, both the preference for marked heroes and the fallback to
        // the turret are skipped.
        if (SceneObject* marked = IsBattleFinish() ? nullptr : FindMarked(heroes)) return marked;
        // FindNearest returns null only for an empty list, so with IsNearby set the steps below
        // are reached only when no hero is alive.
        if (IsNearby) {
            if (SceneObject* nearest = FindNearest(heroes)) return nearest;
        }
        // A quick-locking enemy stops here even if the result is null, so it does not reach
        // FindInSight and ReturnTargetList stays as it was.
        if (Self().IsQuickLockTarget()) return FirstHero();
        return FindInSight();
    }
    static SceneObject* FindMarked(std::span<TargetableObject* const> heroes)
    {
        // The turret is a target only when no hero is left. While heroes live but none is marked,
        // null lets the next search run.
        if (heroes.empty()) {
            const TargetableObject* turret = SceneMiniGun();
            return turret ? &turret->Object() : nullptr;
        }
        for (const TargetableObject* hero : heroes) {
            if (hero->IsHaveBuff(BuffType::BIOCHEMICAL_MARK)) return &hero->Object();
        }
        return nullptr;
    }
    SceneObject* FindNearest(std::span<TargetableObject* const> heroes) const
    {
        SceneObject* found = nullptr;
        float nearest = 0;
        for (const TargetableObject* hero : heroes) {
            const float distance = DistanceSquared(hero->Object().Position(), Owner().Position());
            // Distances are squared, which keeps their order. On a tie the hero earlier in the
            // list stays selected.
            if (found && (distance >= nearest || !hero->IsValidTarget())) continue;
            nearest = distance;
            found = &hero->Object();
        }
        return found;
    }
    // Returns the first object that is both within ViewDistance and inside the view cone, and
    // publishes each examined object, seen or not, in ReturnTargetList.
    SceneObject* FindInSight()
    {
        Targets known;
        SceneObject* found = nullptr;
        const auto look = [&](SceneObject& object) {
            known.emplace_back(&object);
            const Vec3 offset = object.Position() - Owner().Position();
            // ViewAngle is the full width of the cone, so 90 allows up to 45 degrees to either
            // side of the forward direction.
            const bool isSeen = Length(offset) <= ViewDistance && Angle(Owner().Forward(), offset) <= ViewAngle / 2;
            if (!found && isSeen) found = &object;
        };
        const int count = FindColliders(ViewDistance);
        for (int i = 0; i < count; ++i) look(m_Colliders[size_t(i)]->Object());
        // The tag search runs only if no collider was in sight. Its objects are appended to the
        // same list, so one that also has a collider can appear twice.
        if (!found && !targetTag.Get().empty()) {
            for (SceneObject* object : The<engine::World>().AllTagged(Name(targetTag.Get()))) look(*object);
        }
        // If nothing was examined, the list of an earlier search remains.
        if (!known.empty()) ReturnTargetList = known;
        return found;
    }
    // Fills m_Colliders and returns how many entries count. Callers must read only that many,
    // since the buffer is reused and keeps its size between searches.
    int FindColliders(float radius)
    {
        if (m_Colliders.empty() || m_Layers == 0) return 0;
        return The<engine::Physics>().FindInSphere(Owner().Position(), radius, m_Layers, m_Colliders,
                                                   engine::ColliderFilter::Solid);
    }

    engine::LayerMask m_Layers = 0;
    std::vector<engine::Collider*> m_Colliders;
};

// ---- Reactions to hits. Each condition reports a matching hit once, and ignores later hits until it starts again.

struct HitConditionBase : Condition<Enemy> {
    Shared<std::string> eventName;
    Shared<Hit> ReturnDamageInfo;
    Shared<bool> ReturnIsNearbyBoom;
    void Fields(Archive& a) override
    {
        a("eventName", eventName)("ReturnDamageInfo", ReturnDamageInfo)("ReturnIsNearbyBoom", ReturnIsNearbyBoom);
    }
    void OnAwake() override
    {
        const Name event(eventName.Get());
        // This handler receives no Hit and therefore has no damage type to test: being called
        // while listening is enough.
        Listen(event, [this] { m_IsReceived |= m_IsListening; });
        Listen<Hit>(event, [this](const Hit& hit) {
            if (!m_IsListening) return;
            // The hit is stored before its type is tested, so ReturnDamageInfo can hold a hit that
            // did not fulfil the condition.
            ReturnDamageInfo = hit;
            if (!IsRelevant(hit->DamageType)) return;
            // Near means inside a fraction of the blast radius: radius 6 and ratio 0.5 give a
            // limit of 3. Other damage types leave ReturnIsNearbyBoom at its former value.
            if (hit->DamageType == DamageType::BOOM || hit->DamageType == DamageType::BLUNT)
                ReturnIsNearbyBoom =
                    Distance(hit->AttackPoint, Owner().Position()) < hit->BoomRaduis * hit->BoomNearFarRatio;
            m_IsReceived = true;
        });
    }
    void OnStart() override { m_IsListening = true; }
    bool Check() override { return m_IsReceived; }
    void OnEnd() override
    {
        // Listening stops only if a hit was reported. Otherwise it continues after the end, so a
        // hit that arrives before the next start is still found by the next Check.
        if (m_IsReceived) m_IsListening = false;
        m_IsReceived = false;
    }
    virtual bool IsRelevant(DamageType type) const = 0;

private:
    bool m_IsListening = false, m_IsReceived = false;
};

struct IsBeingAttacked : HitConditionBase {
    DamageType BeingAttackType = DamageType::NONE;
    void Fields(Archive& a) override
    {
        // The base call must stay, since it binds the event name and the result fields.
        HitConditionBase::Fields(a);
        a("BeingAttackType", BeingAttackType);
    }
    bool IsRelevant(DamageType type) const override { return type == BeingAttackType; }
};

struct IsBeingKnockdownAttacked : HitConditionBase {
    // These are the same two types for which the base class computes ReturnIsNearbyBoom, so each
    // hit accepted by this test also refreshes that value.
    bool IsRelevant(DamageType type) const override { return type == DamageType::BOOM || type == DamageType::BLUNT; }
};

// ---- RUNAWAY mode: enemies of a cluster wait until a hero is near

struct WithinSpecifiedLocationDistance : Condition<Enemy> {
    Shared<Vec3> targetPos;
    Shared<float> ViewDistance;
    Shared<Target> lockTarget;
    void Fields(Archive& a) override
    {
        a("targetPos", targetPos)("ViewDistance", ViewDistance)("lockTarget", lockTarget);
    }
    bool Check() override
    {
        // Once the enemy seeks, it keeps seeking even if the hero moves away again, because
        // nothing here resets m_IsSeeking. Modes other than RUNAWAY pass without setting it.
        if (m_IsSeeking || CurrentBattleMode() != BattleModeEnum::RUNAWAY) return true;
        const SceneObject* target = lockTarget.Get().Get();
        if (!target) return false;
        const EnemyData& data = Self().GetEnemyData();
        // Stores the result while returning it. Enemies without a cluster and bosses need no hero
        // nearby, but still a target. For the others the distance is measured from targetPos, not
        // from the enemy: with ViewDistance 8, a hero 7 from that point wakes them.
        return m_IsSeeking = data.ClusterType == ClusterType::NONE || data.EnemyType == EnemyType::BOSS ||
                             Distance(target->Position(), targetPos) < ViewDistance;
    }

private:
    bool m_IsSeeking = false;
};

bool IsAlive(const Enemy& enemy) { return !enemy.IsDead(); }

}

// Lambda-based conditions get their names as text here. A new condition has to be added to this
// function before a tree can use it.
void RegisterEnemyConditions(engine::Tasks& tasks)
{
    tasks.Add<EnemyFunctionCondition<[](const Enemy& e) { return e.IsBorn; }>>("EnemyIsBorn");
    tasks.Add<EnemyFunctionCondition<[](const Enemy& e) {
        // EnemyIsCross and EnemyIsDrop differ only in the argument of IsDropDownHeight. Both need
        // a living enemy on an off-mesh link.
        return IsAlive(e) && e.IsOffLink() && e.IsDropDownHeight(false);
    }>>("EnemyIsCross");
    tasks.Add<EnemyFunctionCondition<[](const Enemy& e) {
        return IsAlive(e) && e.IsOffLink() && e.IsDropDownHeight(true);
    }>>("EnemyIsDrop");
    tasks.Add<EnemyFunctionCondition<[](const Enemy& e) { return e.IsHurtting; }>>("EnemyIsHurtting");
    tasks.Add<
        EnemyFunctionCondition<[](const Enemy& e) { return e.GetEnemyData().BronType == EnemyBronType::SPLITOUT; }>>(
        "EnemyIsSplitBorn");
    tasks.Add<EnemyFunctionCondition<[](const Enemy& e) { return IsAlive(e) && e.IsActive(); }>>("IsActiveEnemy");
    tasks.Add<EnemyFunctionCondition<[](const Enemy& e) { return IsAlive(e) && e.IsOverturn; }>>(
        "IsCanOverTurnObstacle");
    tasks.Add<EnemyFunctionCondition<[](const Enemy& e) {
        return IsAlive(e) && e.GetEnemyData().ClusterType != ClusterType::NONE;
    }>>("IsCluster");
    tasks.Add<EnemyFunctionCondition<[](const Enemy& e) { return IsAlive(e) && e.IsOffLink(); }>>("IsOffMeshLink");
    tasks.Add<
        EnemyFunctionCondition<[](const Enemy& e) { return IsAlive(e) && !e.GetEnemyData().PatrolPoint.empty(); }>>(
        "IsPatrol");
    tasks.Add<EnemyIsDead, EnemyIsCharm, IsEnemySelectRallyType, IsHaveEnemyMoveTarget, IsQuickLockTarget,
              IsWanderToPlayer, IsFindTarget, IsCanUseSkillDistance, IsEnemySkillsCanUse, IsActivePlayer, IsCanSeek,
              IsFindObject, IsBeingAttacked, IsBeingKnockdownAttacked, WithinSpecifiedLocationDistance>();
}

}
