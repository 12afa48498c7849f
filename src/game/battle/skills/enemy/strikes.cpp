#include "engine/base/clock.h"
#include "engine/world/navigation.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/skill_range.h"
#include "game/battle/enemies/actor_body.h"
#include "game/battle/skills/enemy/enemy_skill.h"
#include "game/data/rows/fighters.h"

// Skills that hit in front of the enemy, once or twice or after a leap.
namespace game {

namespace {

struct SetSkillAOEByTarget : EnemySkillBaseAction {
    float targetDis = 0; // metres in front of the enemy where the skill hits; OtherParams can replace it
    void Fields(Archive& a) override
    {
        EnemySkillBaseAction::Fields(a);
        a("targetDis", targetDis);
    }
    void OnStart() override
    {
        EnemySkillBaseAction::OnStart();
        if (DrSkillData() && !DrSkillData()->OtherParams.empty()) targetDis = ToFloat(DrSkillData()->OtherParams[0]);
    }
};

struct SkillAOEByTarget : Action<Enemy> {
    engine::TaskRef<SetSkillAOEByTarget> skillData;
    void Fields(Archive& a) override { a("skillData", skillData); }
    Status OnUpdate() override
    {
        if (!skillData) return Status::Failure;
        skillData->SkillDamage(Owner().Position() + Normalize(Owner().Forward()) * skillData->targetDis);
        return Status::Success;
    }
};

struct EliteHunterSkill1 : EnemySkill<EnemySkillBaseAction> { // hits with both claws, one after the other
    void Plan() override
    {
        if (skillData->SkillTime() <= 0) return;
        At(0.36f * skillData->SkillTime(), Strike{.ForwardOffset = 1});
        At(0.52f * skillData->SkillTime(), Strike{.ForwardOffset = 1});
    }
};

// ---- A leap to its target, or back to where the last leap began

struct SetSkillCommonJumpByEnemy : EnemySkillBaseAction {
    float high = 3, WarnTime = 1; // twice the height of the leap in metres; seconds that the landing area is marked
    std::string PrepareName, JumpIngName, JumpEndName; // animations; the first one plays before the leap
    float JumpSpeed = 1, StrikePro = 1; // playback speed in the air; share of the landing animation until the hit
    Shared<Vec3> JumpStartPos;
    Shared<bool> IsFlee;
    Vec3 EndPoint;

    void GetRequirements(ModelRequirements& requirements) const override
    {
        requirements = {{PrepareName, JumpIngName, JumpEndName}};
    }
    void Fields(Archive& a) override
    {
        EnemySkillBaseAction::Fields(a);
        a("high", high)("WarnTime", WarnTime)("JumpIngName", JumpIngName)("JumpEndName", JumpEndName);
        a("JumpStartPos", JumpStartPos)("IsFlee", IsFlee);
    }
    void OnStart() override
    {
        EnemySkillBaseAction::OnStart();
        m_IsReady = false;
        const SceneObject* target = LockTarget.Get().Get();
        if (!DrSkillData() || !target) return;
        const Vec3 start = Owner().Position(), away = start - target->Position();
        if (IsFlee) {
            const float distance = Distance(start, JumpStartPos);
            const auto& reach = DrSkillData()->ReleaseDis;
            m_IsReady = distance >= reach.at(0) && distance <= reach.at(1) + 3;
            EndPoint = JumpStartPos;
            if (m_IsReady && away.Horizontal() != Vec3{}) Owner().SetForward(away.Horizontal());
            if (!m_IsReady) JumpStartPos = start;
        } else {
            m_IsReady = true;
            JumpStartPos = start;
            EndPoint = target->Position() + Normalize(away) * 2;
            // A leap must end on walkable ground.
            EndPoint = The<engine::Navigation>().Nearest(EndPoint, 3).value_or(start);
        }
        m_Points = std::max(int(Distance(start, EndPoint)), 10);
        m_Prepare = 0;
        if (m_IsReady && !PrepareName.empty()) {
            m_Prepare = Self().UseSkill(SkillId, PrepareName, 0.1f) - 0.1f;
            WarnTime = m_Prepare + Flight();
        }
        if (m_IsReady && !IsFlee)
            SkillUtility::ShowSkillRange(WarnTime, EndPoint, SkillDamageCountType::SECTOR,
                                         DrSkillData()->SkillRange.at(0), DrSkillData()->SkillRange.at(1),
                                         engine::Forward);
        Landing = JumpEndName.empty() ? 0 : std::max(Self().Body().ClipSeconds(JumpEndName) - 0.1f, 0.f);
        SetSkillTime(Flight() + Landing);
    }
    Status OnUpdate() override
    {
        m_Prepare -= DeltaTime();
        return !m_IsReady ? Status::Failure : m_Prepare > 0 ? Status::Running : Status::Success;
    }
    // seconds that the enemy is in the air
    float Flight() const { return float(m_Points) * engine::Clock::StepSeconds; }
    int Points() const { return m_Points; }
    float Landing = 0; // duration of the landing in seconds

private:
    int m_Points = 10;
    float m_Prepare = 0;
    bool m_IsReady = false;
};

struct SetSkillMechanicalJump : SetSkillCommonJumpByEnemy { // a leap with mechanical legs
    SetSkillMechanicalJump()
    {
        PrepareName = "Skill_2_2_1";
        JumpIngName = "Skill_2_2";
        JumpEndName = "Skill_2_3";
        JumpSpeed = 0.5f;
        StrikePro = 0.32f;
    }
};

struct SkillCommonJump : EnemySkill<SetSkillCommonJumpByEnemy> {
    void Plan() override
    {
        Hold(StatusEffect::NoAgent);
        Hold(StatusEffect::CannotBeSelected);
        Hold(StatusEffect::CannotBeHurt);
        if (!skillData->JumpIngName.empty()) Self().Body().Play(skillData->JumpIngName, 0.05f);
        Self().SetPlaySpeed(skillData->JumpSpeed);
        m_Path = SkillUtility::GetBezierCurve(Owner().Position(), skillData->EndPoint, skillData->high,
                                              skillData->Points());
        m_Next = 0;
        During(0, skillData->Flight(), [this] {
            if (m_Next < m_Path.size()) Owner().SetPosition(m_Path[m_Next++]);
        });
        At(skillData->Flight(), [this] {
            Owner().SetPosition(skillData->EndPoint);
            Self().SetPlaySpeed(1);
            if (!skillData->JumpEndName.empty()) Self().Body().Play(skillData->JumpEndName);
        });
        At(skillData->Flight() + skillData->Landing * skillData->StrikePro, Strike{});
    }
    void OnEnd() override
    {
        // An interrupted leap ends on the ground.
        if (m_Next > 0 && m_Next <= m_Path.size()) Owner().SetPosition(Owner().Position().Horizontal());
        m_Next = 0;
        EnemySkillPlan::OnEnd();
    }

private:
    std::vector<Vec3> m_Path;
    size_t m_Next = 0;
};

struct Skill_30051 : EnemySkillBaseAction { // hits immediately; the behaviour tree shows the warning area before
    void GetRequirements(ModelRequirements& requirements) const override { requirements = {{"Skill_1"}}; }
    void OnStart() override
    {
        EnemySkillBaseAction::OnStart();
        m_Remaining = Self().Body().ClipSeconds("Skill_1") - 0.5f;
        SkillDamage(Owner().Position());
    }
    Status OnUpdate() override
    {
        if (!DrSkillData()) return Status::Failure;
        m_Remaining -= DeltaTime();
        return m_Remaining > 0 ? Status::Running : Status::Success;
    }

private:
    float m_Remaining = 0;
};

}

void RegisterEnemyStrikes(engine::Tasks& tasks)
{
    tasks.Add<SetSkillAOEByTarget, SkillAOEByTarget, EliteHunterSkill1, SetSkillCommonJumpByEnemy, SkillCommonJump,
              SetSkillMechanicalJump, Skill_30051>();
    tasks.Add<SkillCommonJump>("SkillMechanicalJump");
}

}
