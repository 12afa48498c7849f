/*
 * Defines behaviour tree tasks for enemies and registers them with the engine. Actions change the
 * enemy or the tree's variables, while conditions only read state and return a yes or no. Fields
 * links each task's parameters to their names in the tree's data, so renaming a string there
 * breaks the link to existing trees.
 */
#include "game/battle/combat/damage.h"
#include "game/battle/combat/skill_manager.h"
#include "game/battle/enemies/elites.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/tree_tasks.h"
#include "game/core/constants.h"
#include "game/unused/register.h"

// More tasks for the behaviour trees of enemies.
namespace game {

namespace {

struct NavAgentChange : Action<Enemy> {
    bool OpenAgent = false;
    void Fields(Archive& a) override { a("OpenAgent", OpenAgent); }
    Status OnUpdate() override
    {
        // The order keeps the agent and the obstacle from being on together: the agent goes off
        // before the obstacle comes on, and the obstacle goes off before the agent comes on.
        if (!OpenAgent) Self().EnableAgent(false);
        Self().EnableObstacle(!OpenAgent);
        if (OpenAgent) Self().EnableAgent(true);
        return Status::Success;
    }
};

struct EnemySetActionTypeAction : Action<SceneObject> {
    Shared<int> ActionType;
    void Fields(Archive& a) override { a("ActionType", ActionType); }
    void OnStart() override { GetTree().Set("ActionType", ActionType.Get()); }
};

// Sets the variables of a behaviour tree for enemies that throw grenades.
struct SetSkillGrenadeByEnemy : Action<Enemy> {
    Shared<Target> StartPoint;
    Shared<float> FindRadius; // radius of the search for targets in metres
    Shared<int> TargetNumber, AttackDamage, BombRange;
    Shared<engine::LayerMask> TargetLayer;
    void Fields(Archive& a) override
    {
        a("StartPoint", StartPoint)("FindRadius", FindRadius)("TargetNumber", TargetNumber);
        a("AttackDamage", AttackDamage)("BombRange", BombRange)("TargetLayer", TargetLayer);
    }
    // Overwrites all six variables with fixed values on every run, so values that Fields has
    // loaded do not last beyond this task.
    Status OnUpdate() override
    {
        StartPoint = Target(Owner().Find("Bip001"));
        FindRadius = 10;
        TargetNumber = 1;
        AttackDamage = 100;
        BombRange = 6;
        TargetLayer = Constant::Layer::PlayerLayerMask;
        return Status::Success;
    }
};

struct IsFrozenHit : Condition<Enemy> {
    Shared<Hit> DamageInfo;
    void Fields(Archive& a) override { a("DamageInfo", DamageInfo); }
    bool Check() override { return DamageInfo.Get() && DamageInfo.Get()->DamageType != DamageType::NORMAL_FROZEN; }
};

struct IsEnemySkillCdOver : Condition<Enemy> {
    int skill_id = 0;
    void Fields(Archive& a) override { a("skill_id", skill_id); }
    bool Check() override { return Self().Skills().IsCanUsedSkill(skill_id); }
};

struct IsShieldEliteBigMan : engine::Condition<Elite_BigMan> { // true: the enemy still holds its car door
    bool Check() override { return Self().IsBeShield; }
};

}

// The tasks above are in an unnamed namespace, so no other source file can name them. A new task
// must be added to this list to become available.
void RegisterUnusedEnemyTasks(engine::Tasks& tasks)
{
    tasks.Add<NavAgentChange, EnemySetActionTypeAction, SetSkillGrenadeByEnemy, IsFrozenHit, IsEnemySkillCdOver,
              IsShieldEliteBigMan>();
}

}
