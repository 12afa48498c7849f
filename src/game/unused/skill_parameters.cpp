/*
 * Each task looks up a skill's row through the hero and writes its numbers to Shared variables in
 * OnUpdate, where tasks that run later can read them. SetSkillByRole holds the common part: the
 * skill's id, access to the row and the damage calculation. The derived tasks choose which values
 * they publish, and a few add fixed numbers or objects of the hero.
 */
#include "engine/base/text.h"
#include "game/battle/actors/role1002_jarrow.h"
#include "game/battle/queries.h"
#include "game/battle/skills/skill_reader.h"
#include "game/battle/tree_tasks.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/core/sounds.h"
#include "game/data/rows/heroes.h"
#include "game/save/views/role_view.h"
#include "game/unused/register.h"

// Tasks that copy the numbers of a hero's skill from its row to variables of the tree, so that general tasks can use
// them.
namespace game {

namespace {

// Role is the hero class that Self() returns. A task names a specific one if it needs members that
// RoleBase lacks.
template <class Role = RoleBase>
struct SetSkillByRole : Action<Role> {
    int SkillID = 0;
    void Fields(Archive& a) override { a("SkillID", SkillID); }

    const DRNewRoleSkill& GetDRRoleSkill() const { return this->Self().SkillRow(SkillID); }

protected:
    // The access is checked, so a row with too few parameters raises an error instead of giving a
    // random value.
    float Param(size_t index) const { return engine::ToFloat(GetDRRoleSkill().OtherParams.at(index)); }
    int Damage() const // damage by the skill's row, without chips and talents
    {
        return Percent{engine::ToFloat(GetDRRoleSkill().SkillValue.at(0))}.Of(this->Self().GetRoleData().Attack());
    }
};

struct SetSkillLiquidBombByRole : SetSkillByRole<> {
    Shared<Target> TargetObj;
    Shared<Vec3> StartPoint;
    Shared<int> SkillTargetNumber, SkillAttack;
    Shared<float> SkillRadius;
    Shared<engine::LayerMask> TargetLayer;
    // Only a default: a SkillID stored in the tree replaces it when the fields are read.
    SetSkillLiquidBombByRole() { SkillID = 10042; }
    void Fields(Archive& a) override
    {
        SetSkillByRole::Fields(a);
        a("TargetObj", TargetObj)("StartPoint", StartPoint)("SkillTargetNumber", SkillTargetNumber);
        a("SkillAttack", SkillAttack)("SkillRadius", SkillRadius)("TargetLayer", TargetLayer);
    }
    Status OnUpdate() override
    {
        // Fails before anything is written, so the variables keep their earlier values.
        if (!TargetObj.Get()) return Status::Failure;
        // A copy of the position, which does not follow the target afterwards.
        StartPoint = TargetObj.Get()->Position();
        SkillTargetNumber = int(Param(0));
        SkillRadius = GetDRRoleSkill().SkillRange;
        SkillAttack = Damage();
        TargetLayer = Constant::Layer::MonsterLayerMask;
        return Status::Success;
    }
};

struct SetSkillTurnClockByRole : SetSkillByRole<> { // uses the hero's skill as saved, without battle bonuses
    Shared<float> ReduceCDTime;                     // reduction of the waiting times in seconds
    void Fields(Archive& a) override
    {
        SetSkillByRole::Fields(a);
        a("ReduceCDTime", ReduceCDTime);
    }
    Status OnUpdate() override
    {
        const int id = Self().GetRoleData().TypeId;
        // Searches the player's unlocked heroes by type. SkillID serves as the id of a skill group
        // here, and the saved entry supplies the row.
        for (const auto& saved : GetUnlockRoleInfoList()) {
            if (saved->RoleId != id) continue;
            ReduceCDTime = engine::ToFloat(saved->GetSkillInfoBySkillGroup(SkillID).DRRoleSkill->OtherParams.at(1));
            return Status::Success;
        }
        // Fail has to leave the function by an exception, because no status is returned after it.
        engine::Fail("the player does not own hero {0}", id);
    }
    void UseSkill()
    {
        Self().Skills().UsedSkill(SkillID);
        Self().AddGameEffect(GameEffects::TimeStops, 3);
        PlayGameSound(GameSounds::ClockStops);
    }
};

struct SetSkillArrowRainByRole : SetSkillByRole<> {
    // The member has the same name as the type and hides it inside this class, hence the "game::".
    Shared<game::Target> Target;
    Shared<float> SkillRadius;
    Shared<int> SkillAttack;
    void Fields(Archive& a) override
    {
        SetSkillByRole::Fields(a);
        a("Target", Target)("SkillRadius", SkillRadius)("SkillAttack", SkillAttack);
    }
    // Call this only while a target is set; OnUpdate does not check for one.
    Vec3 GetTargetPosition() const { return Target.Get()->Position(); }
    Status OnUpdate() override
    {
        SkillRadius = GetDRRoleSkill().SkillRange;
        SkillAttack = Damage();
        return Status::Success;
    }
};

struct SetSkillBarrageByRole : SetSkillByRole<Role1002> {
    Shared<Target> AngleGameObj, LaunchGameObject;
    Shared<float> AllAngle{20.f}, AllTime{0.f}, FlyTime{0.7f};
    // This Damage hides the method of the base class, so OnUpdate has to call that one by its
    // qualified name.
    Shared<int> Time{5}, TimeNumber{5}, Damage{10};
    void Fields(Archive& a) override
    {
        SetSkillByRole::Fields(a);
        a("AngleGameObj", AngleGameObj)("LaunchGameObject", LaunchGameObject)("AllAngle", AllAngle);
        a("AllTime", AllTime)("FlyTime", FlyTime)("Time", Time)("TimeNumber", TimeNumber)("Damage", Damage);
    }
    Status OnUpdate() override
    {
        AngleGameObj = Target(&Self().GetRoleAngleGameObj());
        LaunchGameObject = AngleGameObj.Get();
        // These fixed values overwrite the defaults above and anything that the tree has stored.
        // Only the damage depends on the skill's row.
        AllAngle = 15;
        AllTime = 3;
        FlyTime = 0.7f;
        Time = 40;
        TimeNumber = 1;
        Damage = SetSkillByRole::Damage();
        return Status::Success;
    }
    void SkillEnd() { Self().AnimController().SkillEnd(); }
};

struct SetSkillGrenadeByRole : SetSkillByRole<> {
    Shared<Target> StartPoint;
    Shared<float> FindRadius;
    Shared<int> TargetNumber, AttackDamage, BombRange;
    Shared<engine::LayerMask> TargetLayer;
    void Fields(Archive& a) override
    {
        SetSkillByRole::Fields(a);
        a("StartPoint", StartPoint)("FindRadius", FindRadius)("TargetNumber", TargetNumber);
        a("AttackDamage", AttackDamage)("BombRange", BombRange)("TargetLayer", TargetLayer);
    }
    Status OnUpdate() override
    {
        StartPoint = Target(Owner().Find("WeaponL"));
        // The fraction is cut off before the search radius is derived. A SkillRange of 2.5 gives a
        // BombRange of 2 and a FindRadius of 6, not 7.5.
        BombRange = int(GetDRRoleSkill().SkillRange);
        FindRadius = 3 * float(BombRange);
        TargetNumber = int(Param(0));
        AttackDamage = Damage();
        TargetLayer = Constant::Layer::MonsterLayerMask;
        return Status::Success;
    }
};

}

void RegisterSkillParameters(engine::Tasks& tasks)
{
    // SetSkillByRole is missing here because it is only a base without an OnUpdate of its own.
    tasks.Add<SetSkillLiquidBombByRole, SetSkillTurnClockByRole, SetSkillArrowRainByRole, SetSkillBarrageByRole,
              SetSkillGrenadeByRole>();
}

}
