/*
 * Lets trees be read and ticked without the game. One component holds the state that the
 * conditions read and a record of what the actions did, and tasks reach it through Self(). A test
 * steers a tree by changing that state and judges it by the text in Played. Register ties the
 * classes to the names used in tree files, so it has to run before HeroTree, which reads its files
 * with the registered tasks. Several tasks have no hooks of their own and exist for their names
 * and fields.
 */
#pragma once
#include "engine/base/files.h"
#include "engine/trees/definition.h"
#include "engine/trees/tasks.h"
#include "engine/trees/tree.h"

// Simple substitutes for the game's fighters and their tasks. They show whether the trees in content/trees work.
namespace puppet {

using namespace engine;
using Target = Ref<SceneObject>;
using HitInfo = std::shared_ptr<std::string>;

struct Puppet : Component {
    std::string Played; // names of the played clips and actions, in order
    bool IsBorn = false, IsDead = false, IsMoving = false, SkillIsReady = false;
    float Distance = 100; // metres to the nearest enemy
    Target Enemy;

    // Each entry is stored with a space before it, and a repeat of the last entry is dropped:
    // after " aim", another "aim" changes nothing, while "run" gives " aim run". The check for the
    // space keeps "run" from counting as a repeat of a longer word that ends in "run". The size is
    // compared first so that the index cannot wrap below zero.
    void Play(const std::string& what)
    {
        if (Played.ends_with(what) && Played.size() > what.size() && Played[Played.size() - what.size() - 1] == ' ')
            return;
        Played += " " + what;
    }
};

struct PuppetAction : Action<Puppet> {};
struct PuppetCondition : Condition<Puppet> {};

// ---- Enemies, for the tests of the tree reader ----

struct EnemyIsDead : PuppetCondition {
    bool Check() override { return Self().IsDead; }
};
struct EnemyDead : PuppetAction {};
struct EnemyIsBorn : PuppetCondition {
    bool Check() override { return Self().IsBorn; }
};
struct EnemyPlayAnimation : PuppetAction {
    std::string AnimName;
    void Fields(Archive& a) override { a("AnimName", AnimName); }
};
struct EnemyHurt : PuppetAction {
    // Tree files cannot spell out a value of this type, so the field accepts only a variable,
    // which code fills.
    Shared<HitInfo> DamageInfo;
    void Fields(Archive& a) override { a("DamageInfo", DamageInfo); }
};
struct EnemySetData : PuppetAction {
    Shared<int> ActionType;
    Shared<float> AnimationSpeed;
    void Fields(Archive& a) override { a("ActionType", ActionType)("AnimationSpeed", AnimationSpeed); }
};
struct SetSkill : PuppetAction {
    Shared<int> SkillId;
    void Fields(Archive& a) override { a("SkillId", SkillId); }
};
struct Strike : PuppetAction {
    // Written as "@label" in a tree file. The labelled task must be a SetSkill; any other class is
    // reported as a problem.
    TaskRef<SetSkill> skillData;
    void Fields(Archive& a) override { a("skillData", skillData); }
};

// ---- Heroes ----

struct IsRoleSkillCdOver : PuppetCondition {
    int SkillId = 0;
    void Fields(Archive& a) override { a("SkillId", SkillId); }
    // The puppet has one flag for all skills, so the answer does not depend on SkillId.
    bool Check() override { return Self().SkillIsReady; }
};
// Derives from the cooldown check only to accept the same SkillId field.
struct IsSkillCastDistanceEnough : IsRoleSkillCdOver {
    bool Check() override { return true; }
};
struct IsBattleCommonCDOver : PuppetCondition {
    bool Check() override { return true; }
};
struct RoleSkill : PuppetAction {
    void OnStart() override
    {
        // Makes IsRoleSkillCdOver fail from now on, until a test sets the flag again.
        Self().SkillIsReady = false;
        Self().Play("skill");
    }
};
struct IsInputMoveCondition : PuppetCondition {
    bool Check() override { return Self().IsMoving; }
};
struct RoleMoveAction : PuppetAction {
    int Kind = 0;
    void Fields(Archive& a) override { a("Kind", Kind); }
    void OnStart() override { Self().Play(Kind == 1 ? "run" : "aim"); }
};
struct IsFindEnemyCondition : PuppetCondition {
    Shared<Target> target;
    Shared<float> sightRadius;
    void Fields(Archive& a) override { a("target", target)("sightRadius", sightRadius); }
    bool Check() override
    {
        // The variable is written before the result is known, so it also changes when the check
        // fails: an enemy out of range is still stored, and a missing one clears it.
        target = Self().Enemy;
        return Self().Enemy && Self().Distance < sightRadius;
    }
};
// succeeds in every tenth tick if the enemy is in range; in between, the hero aims
struct RoleAttackAction : PuppetAction {
    Shared<Target> target;
    void Fields(Archive& a) override { a("target", target); }
    Status OnUpdate() override
    {
        // An enemy beyond 8 metres fails before the counter moves, so only ticks in range count.
        // The counter is not reset when the task starts; otherwise a task that fails and restarts
        // in each tick would never get from 1 to 10.
        if (Self().Distance > 8 || ++m_Aimed % 10) return Status::Failure;
        Self().Play("shot");
        return Status::Success;
    }

private:
    int m_Aimed = 0;
};
struct Towards : PuppetAction {
    Shared<Target> target;
    void Fields(Archive& a) override { a("target", target); }
};
struct RoleTowardsInputAction : PuppetAction {
    Status OnUpdate() override { return Status::Failure; }
};
struct RoleIdleAttackAction : PuppetAction {
    void OnStart() override { Self().Play("stand"); }
};
struct RoleIdleAction : PuppetAction {
    void OnStart() override { Self().Play("idle"); }
};
enum class Operation { LessThan, GreaterThan };
// The names stand in the order of the enumerators, and tree files must use one of them.
constexpr std::array<std::string_view, 2> EnumNames(Operation) { return {"LessThan", "GreaterThan"}; }
struct ComparisonDistanceWithResetPoint : PuppetCondition {
    puppet::Operation operation{};
    Shared<float> targetDis;
    void Fields(Archive& a) override { a("operation", operation)("targetDis", targetDis); }
    // Equal distances count as LessThan: for 5 and 5 the first comparison is false, which matches
    // only when the operation is not GreaterThan.
    bool Check() override { return (Self().Distance > targetDis) == (operation == puppet::Operation::GreaterThan); }
};
struct RoleFollowMainRoleAction : PuppetAction {
    float arriveDistance = 0;
    void Fields(Archive& a) override { a("arriveDistance", arriveDistance); }
};

inline void Register(Tasks& tasks)
{
    tasks.Add<EnemyIsDead, EnemyDead, EnemyIsBorn, EnemyPlayAnimation, EnemyHurt, EnemySetData>();
    tasks.Add<Strike>("SkillChop");
    tasks.Add<IsRoleSkillCdOver, IsSkillCastDistanceEnough, IsBattleCommonCDOver>();
    tasks.Add<RoleSkill>();
    tasks.Add<PuppetAction>("ResetBattleCommonCDAction");
    tasks.Add<IsInputMoveCondition, RoleMoveAction, IsFindEnemyCondition, RoleAttackAction>();
    tasks.Add<Towards>("RoleTowardsEnemyAction");
    tasks.Add<RoleTowardsInputAction, RoleIdleAttackAction, RoleIdleAction, ComparisonDistanceWithResetPoint>();
    // The same class can serve under a second name.
    tasks.Add<IsInputMoveCondition>("IsRoleMoving");
    tasks.Add<RoleFollowMainRoleAction>();
    tasks.Add<PuppetAction>("RoleStopNavAction");
    struct TowardsPlace : PuppetAction {
        Shared<Target> mainRole;
        void Fields(Archive& a) override { a("mainRole", mainRole); }
    };
    tasks.Add<TowardsPlace>("RoleTowardsResetPositionAction");
    // Trees refer to globals as $$name. The reader needs their types, so they are declared before
    // any tree is read.
    tasks.AddGlobal<float>("DistanceStartMove");
    tasks.AddGlobal<Target>("mainRole");
}

// Returns the tree of a hero with an ultimate skill. behaviour: "lead" or "follow", as for the game's own heroes.
inline Asset<TreeAsset> HeroTree(const std::string& behaviour)
{
    // Only the root "hero" is built in memory. Other names come from the content folder: "lead"
    // leads to content/trees/shared/lead.json.
    const auto find = [&behaviour](const std::string& name) -> std::optional<std::string> {
        if (name != "hero") return ReadFile("content/trees/" + name + ".json");
        return R"({"tree": [{"tree": "shared/ultimate", "with": {"Skill": 1, "Cast": "RoleSkill"}},
            {"tree": "shared/)" +
               behaviour + R"(", "with": {"Find": {"tree": "shared/find"}, "Fight": {"tree": "shared/fight"}}}]})";
    };
    std::vector<TreeProblem> problems;
    const auto tree = std::make_shared<TreeAsset>(TreeAsset{ReadTree("hero", find, The<Tasks>(), problems)});
    // Stops at the first problem, so a tree that could not be read never leaves this function.
    for (const TreeProblem& problem : problems) Fail("{0}.json:{1}: {2}", problem.File, problem.Line, problem.Text);
    return Asset<TreeAsset>(Loading(), std::make_shared<detail::AssetEntry>(detail::AssetEntry{behaviour, tree}));
}

}
