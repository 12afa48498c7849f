#include "game/battle/combat/skill_range.h"
#include "game/battle/skills/enemy/enemy_skill.h"
#include "game/battle/skills/enemy/skill_single.h"
#include "game/core/constants.h"
#include "game/data/rows/fighters.h"

// Skills that send something at the heroes: one thing to where the target stands, or a fan of them.
namespace game {

namespace {

// What both prepare. ClassName is a kind of SkillSingleKind, the asset lies below Skill/.
struct ThrowBase : EnemySkillBaseAction {
    std::string ClassName, AssetName;
    float Speed = 5;
    void Fields(Archive& a) override
    {
        EnemySkillBaseAction::Fields(a);
        a("ClassName", ClassName)("AssetName", AssetName)("Speed", Speed);
    }
    std::shared_ptr<SkillSingleBaseData> Make(Vec3 from) const
    {
        const DRMonsterSkill& row = *DrSkillData();
        auto thrown = engine::MakePooled<SkillSingleBaseData>(ClassName, AssetName);
        thrown->Position = from;
        thrown->TargetTrans = LockTarget;
        thrown->TargetLayer = Constant::Layer::PlayerLayerMask;
        thrown->AttackObject = &GetSelf();
        thrown->Speed = Speed;
        thrown->SkillDamageType = SkillDamageCountType(row.SkillRangeType);
        thrown->DamageRange1 = row.SkillRange.at(0);
        thrown->DamageRange2 = row.SkillRange.at(1);
        thrown->damageInfo = Damage();
        thrown->SkillId = SkillId;
        thrown->ApplyDamageObjectTypes = {row.SkillObject.begin(), row.SkillObject.end()};
        return thrown;
    }
};

struct SetSkillCommonThrowByEnemy : ThrowBase {
    std::string StartPosName; // a part of its figure; none: its feet
    void Fields(Archive& a) override
    {
        ThrowBase::Fields(a);
        a("StartPosName", StartPosName);
    }
};

struct SkillCommonThrow : Action<Enemy> {
    engine::TaskRef<SetSkillCommonThrowByEnemy> skillData;
    void Fields(Archive& a) override { a("skillData", skillData); }
    Status OnUpdate() override
    {
        const SceneObject* target = skillData ? skillData->LockTarget.Get().Get() : nullptr;
        if (!target || !skillData->DrSkillData()) return Status::Failure;
        const SceneObject* hand = skillData->StartPosName.empty() ? &Owner() : Owner().Child(skillData->StartPosName);
        const auto thrown = skillData->Make((hand ? *hand : Owner()).Position());
        thrown->TargetPos = target->Position();
        The<engine::Entities>().Show<SkillSingleBaseEntity>(thrown);
        return Status::Success;
    }
};

struct SetCommonSkillThrow : ThrowBase {
    float EffectAngle = 90, MaxDistance = 6; // degrees, metres
    int EffectDirCount = 3;
    Vec3 StartOffsetPosition;
    bool FixedDistance = true; // false: as far as its target stands
    void Fields(Archive& a) override
    {
        ThrowBase::Fields(a);
        a("EffectAngle", EffectAngle)("MaxDistance", MaxDistance)("EffectDirCount", EffectDirCount);
        a("StartOffsetPosition", StartOffsetPosition)("FixedDistance", FixedDistance);
    }
};

struct CommonSkillThrow : Action<Enemy> {
    engine::TaskRef<SetCommonSkillThrow> skillData;
    void Fields(Archive& a) override { a("skillData", skillData); }
    Status OnUpdate() override
    {
        if (!skillData || !skillData->DrSkillData()) return Status::Failure;
        const SceneObject* target = skillData->LockTarget.Get().Get();
        const Vec3 here = Owner().Position();
        const bool isFixed = skillData->FixedDistance || !target;
        const float each = skillData->EffectAngle / float(std::max(skillData->EffectDirCount, 1));
        for (int i = 0; i < skillData->EffectDirCount; ++i) { // from the left, and leaning there
            const auto thrown = skillData->Make(here + skillData->StartOffsetPosition);
            thrown->Rotation = engine::AngleAxis(each * float(i) - skillData->EffectAngle / 2, engine::Up) *
                               engine::LookRotation(Owner().Forward().Level());
            thrown->MaxDistance = isFixed ? skillData->MaxDistance : Distance(target->Position(), here);
            The<engine::Entities>().Show<SkillSingleBaseEntity>(thrown);
        }
        return Status::Success;
    }
};

}

void RegisterEnemyThrows(engine::Tasks& tasks)
{
    tasks.Add<SetSkillCommonThrowByEnemy, SkillCommonThrow, SetCommonSkillThrow, CommonSkillThrow>();
}

}
