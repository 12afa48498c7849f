#include "engine/world/physics.h"
#include "engine/world/world.h"
#include "game/battle/actors/find_condition.h"
#include "game/battle/combat/searches.h"
#include "game/battle/combat/skill_range.h"
#include "game/battle/combat/skill_slots.h"
#include "game/battle/control/battle_common_cd_manager.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/battle/register.h"
#include "game/battle/tree_tasks.h"
#include "game/core/constants.h"
#include "game/core/test_component.h"

#include <algorithm>

// What the trees of heroes ask.
namespace game {

namespace {

template <auto Holds>
struct RoleIs : Condition<RoleBase> {
    bool Check() override { return Holds(this->Self()); }
};

struct IsRoleUsingSkill : Condition<RoleBase> {
    bool isUsingSkill = false;
    void Fields(Archive& a) override { a("isUsingSkill", isUsingSkill); }
    bool Check() override { return Self().IsUsingSkill() == isUsingSkill; }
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

struct IsBattleCommonCDOver : Condition<SceneObject> {
    bool Check() override { return The<BattleManager>().CommonCD().IsCommonCDOver(); }
};

struct IsMainInputMoveCondition : Condition<SceneObject> {
    bool Check() override
    {
        const RoleBase* leader = The<BattleManager>().GetMainRole();
        return leader && leader->IsInputMove;
    }
};

struct IsNullGameObject : Condition<SceneObject> {
    Shared<Target> Obj;
    Shared<bool> IsNotNull;
    void Fields(Archive& a) override { a("Obj", Obj)("IsNotNull", IsNotNull); }
    bool Check() override { return Obj.Get() && IsNotNull; }
};

struct CheckLockedTargetTag : Condition<SceneObject> {
    Shared<Target> Obj;
    Shared<std::string> Tag;
    void Fields(Archive& a) override { a("Obj", Obj)("Tag", Tag); }
    bool Check() override { return Obj.Get() && Obj.Get()->Tag() == Name(Tag.Get()); }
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

// The nearest that can be hurt. Whoever casts or locks a target keeps the one it has.
struct IsFindEnemyCondition : FindCondition {
    bool Check() override
    {
        if (IsBusy()) return true;
        const Vec3 place = Owner().Position();
        const Enemies found = The<BattleManager>().BattleEnemyManager().GetValidEnemyBySight(
            place, sightRadius * (1 + Self().Bonuses().AttackRoundPercent()));
        if (found.empty()) return false;
        if (IsHeld()) return true;
        target = Target(&NearestOf(found, place)->Object());
        return true;
    }
};

// Stays with whom it has until he is dead or out of sight, then takes whoever stands most nearly in that direction.
struct IsFindEnemyCondition1002 : FindCondition {
    bool Check() override
    {
        if (IsBusy()) return true;
        const Vec3 place = Owner().Position();
        const Enemies found = The<BattleManager>().BattleEnemyManager().GetValidEnemyBySight(place, sightRadius);
        if (found.empty()) return false;
        if (IsHeld()) return true;
        if (m_LastTarget) m_LastPlace = m_LastTarget->Object().Position();
        if (Contains(found, m_LastTarget.Get())) return true;
        Enemy* next = m_LastPlace ? InDirection(found, *m_LastPlace - place) : NearestOf(found, place);
        target = Target(&next->Object());
        m_LastTarget = next;
        return true;
    }

private:
    Enemy* InDirection(const Enemies& enemies, Vec3 way) const
    {
        Enemy* best = enemies.front();
        float least = 60;
        for (Enemy* enemy : enemies) {
            const float angle = engine::Angle(way, enemy->Object().Position() - Owner().Position());
            if (angle < least) least = angle, best = enemy;
        }
        return best;
    }

    Ref<Enemy> m_LastTarget;
    std::optional<Vec3> m_LastPlace;
};

struct IsFindEnemysByAOE : Condition<SceneObject> { // who has the densest crowd around him
    Shared<Target> target;
    Shared<float> sightRadius;
    float singleEnemyRadius = 3;
    int tempRangeNum = 10; // that many are enough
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
        int most = 0;
        for (Enemy* enemy : found) {
            if (most >= tempRangeNum) break;
            if (!enemy->IsActive()) continue;
            const int count = enemies.GetValidEnemyBySightCount(enemy->Object().Position(), singleEnemyRadius);
            if (count > most) most = count, target = Target(&enemy->Object());
        }
        return bool(target.Get());
    }
};

struct IsCanUsedSkillByAOE : Condition<RoleBase> {
    int skill_id = 0;
    void Fields(Archive& a) override { a("skill_id", skill_id); }
    bool Check() override
    {
        engine::Collider* one[1];
        return Self().Skills().IsCanUsedSkill(skill_id) &&
               The<engine::Physics>().Sphere(Owner().Position(), 10, Constant::Layer::MonsterLayerMask, one) > 0;
    }
};

struct IsLookEnemyCondition : Condition<RoleBase> {
    Shared<Target> target;
    void Fields(Archive& a) override { a("target", target); }
    bool Check() override { return target.Get() && Self().IsCanAttack(); }
};

// ---- Areas around the owner. What lies in them is gathered while the node runs.

template <class Shape>
struct WithinAttackArea : Condition<SceneObject, Shape> {
    Shared<engine::LayerMask> TargetLayer;
    Shared<Targets> ReturnTarget;
    void Fields(Archive& a) override
    {
        Shape::Fields(a), a("TargetLayer", TargetLayer)("ReturnTarget", ReturnTarget);
    }
    void OnStart() override { ReturnTarget = Targets{}; }
    bool Check() override
    {
        SceneObject& owner = this->Owner();
        if (The<Test::TestComponent>().IsShowDebugSkillRange) this->Show(owner);
        engine::Collider* near[50];
        const int count = The<engine::Physics>().Sphere(owner.Position(), this->Reach(), TargetLayer, near);
        Targets found = ReturnTarget;
        for (const engine::Collider* shape : std::span(near, size_t(count))) {
            const Vec3 way = shape->Object().Position() - owner.Position();
            if (this->Holds(way, owner)) found.emplace_back(&shape->Object());
        }
        ReturnTarget = found;
        return !found.empty();
    }
};

struct Rectangle : engine::Task {
    Shared<float> RectLength{4.f}, RectWeight{2.f}; // half its width
    void Fields(Archive& a) override { a("RectLength", RectLength)("RectWeight", RectWeight); }
    float Reach() const { return std::max(RectLength.Get(), RectWeight.Get()); }
    void Show(const SceneObject& owner) const
    {
        SkillUtility::ShowSkillRange(0.1f, owner.Position(), SkillDamageCountType::RECTANGLE, RectLength,
                                     2 * RectWeight, owner.Forward());
    }
    bool Holds(Vec3 way, const SceneObject& owner) const
    {
        const float ahead = Dot(owner.Forward(), way);
        return ahead > 0 && ahead <= RectLength && std::abs(Dot(owner.Right(), way)) < RectWeight;
    }
};

struct SectorShape : engine::Task {
    Shared<float> SectorAngle{90.f}, SectorRadius{2.f};
    void Fields(Archive& a) override { a("SectorAngle", SectorAngle)("SectorRadius", SectorRadius); }
    float Reach() const { return SectorRadius; }
    void Show(const SceneObject& owner) const
    {
        SkillUtility::ShowSkillRange(0.1f, owner.Position(), SkillDamageCountType::SECTOR, SectorRadius, SectorAngle,
                                     owner.Forward());
    }
    bool Holds(Vec3 way, const SceneObject& owner) const
    {
        return engine::Angle(owner.Forward(), way) < SectorAngle * 0.5f && engine::Length(way) < SectorRadius;
    }
};

struct Circle : engine::Task {
    Shared<float> CirRadius{2.f};
    void Fields(Archive& a) override { a("CirRadius", CirRadius); }
    float Reach() const { return CirRadius; }
    void Show(const SceneObject& owner) const
    {
        SkillUtility::ShowSkillRange(0.1f, owner.Position(), SkillDamageCountType::SECTOR, CirRadius, 360,
                                     owner.Forward());
    }
    bool Holds(Vec3 way, const SceneObject&) const { return engine::Length(way) <= CirRadius; }
};

struct WithinAttackDistance : engine::WithinDistance {
    void OnBehaviorComplete() override { targetObject = Target(), returnedObject = Target(); }
};

bool IsInputMove(const RoleBase& role) { return !role.IsDead() && role.IsCanMove() && role.IsInputMove; }
bool IsMoving(const RoleBase& role) { return role.IsMoving(); }

}

void RegisterRoleConditions(engine::Tasks& tasks)
{
    tasks.Add<RoleIs<&IsMoving>>("IsRoleMoving");
    tasks.Add<RoleIs<&IsInputMove>>("IsInputMoveCondition");
    tasks.Add<IsMainInputMoveCondition, IsRoleUsingSkill, IsRoleSkillCdOver, IsSkillCastDistanceEnough,
              IsBattleCommonCDOver, IsNullGameObject, CheckLockedTargetTag, ComparisonDistanceWithResetPoint,
              IsFindEnemyCondition, IsFindEnemyCondition1002, IsFindEnemysByAOE, IsCanUsedSkillByAOE,
              IsLookEnemyCondition>();
    tasks.Add<WithinAttackArea<Rectangle>>("WithinAttackRectangle");
    tasks.Add<WithinAttackArea<SectorShape>>("WithinAttackSector");
    tasks.Add<WithinAttackArea<Circle>>("WithinAttackCir");
    tasks.Add<WithinAttackDistance>();
}

}
