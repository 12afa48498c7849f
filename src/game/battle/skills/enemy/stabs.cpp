#include "engine/base/random.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/searches.h"
#include "game/battle/combat/skill_range.h"
#include "game/battle/enemies/actor_body.h"
#include "game/battle/enemies/skill_effect_control.h"
#include "game/battle/queries.h"
#include "game/battle/skills/enemy/enemy_skill.h"
#include "game/core/constants.h"
#include "game/core/sounds.h"
#include "game/data/rows/fighters.h"

// Skills whose spikes stab out of the ground below the heroes. Each stab finds the nearest hero, shows a red warning
// area at a point near that hero, and then hits there.
namespace game {

namespace {

// The setup task of all skills with spikes.
struct StabBase : EnemySkillBaseAction {
    float WaitTime = 1, IntervalTime = 0; // seconds from warning to stab; seconds between stabs, 0: all at once
    float AttackRange = 0, MaxDis = 0;    // radius of a stab in metres; its maximum distance from the hero in metres
    float FirstDelay = 0;                 // seconds until the first stab, if the stabs appear one by one
    int StabNum = 0, Sound = 0;
    const char* Clip = "Skill_3_2"; // animation of the enemy; also names the effect of a stab
    const char* EndClip = "Skill_3_3";
    std::vector<Vec3> StabPoints; // positions of the stabs so far

    void OnStart() override
    {
        EnemySkillBaseAction::OnStart();
        StabPoints.clear();
    }
    // Returns a random point near the hero, if possible more than 1 m from all other stabs.
    Vec3 ChoosePoint(Vec3 hero)
    {
        Vec3 point;
        for (int i = 0; i < 16; ++i) {
            const engine::Vec2 offset = The<engine::Random>().InCircle() * MaxDis;
            point = {hero.X + offset.X, 0, hero.Z + offset.Y};
            const auto isNear = [&](Vec3 other) { return Distance(other, point) <= 1; };
            if (std::none_of(StabPoints.begin(), StabPoints.end(), isNear)) break;
        }
        StabPoints.push_back(point);
        return point;
    }
};

struct SetDysmorphismSkill_3 : StabBase {
    void GetRequirements(ModelRequirements& requirements) const override { requirements = {{Clip, EndClip}}; }
    void Read(EnemySkillReader& row) override { row(WaitTime)(IntervalTime)(StabNum)(AttackRange)(MaxDis); }
    void OnStart() override
    {
        StabBase::OnStart();
        SetSkillTime(2 * Self().Body().ClipSeconds(Clip));
    }
};

struct SetSkillConcentrateStabAttack : StabBase {
    SetSkillConcentrateStabAttack()
    {
        Clip = "Skill_4_2";
        EndClip = "Skill_4_3";
        Sound = 52111;
    }
    void GetRequirements(ModelRequirements& requirements) const override { requirements = {{Clip, EndClip}}; }
    void Read(EnemySkillReader& row) override { row(WaitTime)(StabNum)(AttackRange)(MaxDis); }
};

struct SetSkillStabAttackByEnemy : StabBase { // stabs at the hero's position until SkillTime ends
    SetSkillStabAttackByEnemy()
    {
        Clip = "Skill_4_2";
        EndClip = "Skill_4_3";
        Sound = 52107;
    }
    void GetRequirements(ModelRequirements& requirements) const override { requirements = {{Clip, EndClip}}; }
    void Read(EnemySkillReader& row) override { row(WaitTime)(IntervalTime)(AttackRange); }
    void OnStart() override
    {
        StabBase::OnStart();
        if (!DrSkillData()) return;
        FirstDelay = IntervalTime;
        StabNum = int(SkillTime() / IntervalTime + 0.01f);
    }
};

template <class Setup>
struct Stabs : Action<Enemy> {
    engine::TaskRef<Setup> skillData;
    void Fields(Archive& a) override { a("skillData", skillData); }
    void OnStart() override
    {
        m_EndTime = 0;
        if (!skillData || !skillData->DrSkillData()) return;
        Self().Body().Play(skillData->Clip);
        // With IntervalTime: one stab after another, from the start. Without it: all stabs together, after SkillTime.
        m_AttackTime = skillData->IntervalTime > 0 ? 0 : skillData->SkillTime();
        m_EndClipTime = m_AttackTime > 0 ? m_AttackTime + skillData->WaitTime : skillData->SkillTime();
        m_IsAttacked = m_IsEnding = false;
        m_EndTime = m_EndClipTime + Self().Body().ClipSeconds(skillData->EndClip);
        m_PassedSeconds = 0;
    }
    Status OnUpdate() override
    {
        if (!skillData || !skillData->DrSkillData()) return Status::Failure;
        if (m_PassedSeconds >= m_AttackTime && !std::exchange(m_IsAttacked, true))
            this->Run([this] { return StartAttack(); });
        if (m_PassedSeconds >= m_EndClipTime && !std::exchange(m_IsEnding, true))
            Self().Body().Play(skillData->EndClip);
        m_PassedSeconds += DeltaTime();
        return m_PassedSeconds < m_EndTime ? Status::Running : Status::Success;
    }

private:
    engine::Routine StartAttack()
    {
        if (skillData->FirstDelay > 0) co_await engine::Seconds(skillData->FirstDelay);
        for (int i = 0; i < skillData->StabNum; ++i) {
            this->Run([this] { return Stab(); });
            if (skillData->IntervalTime > 0) co_await engine::Seconds(skillData->IntervalTime);
        }
    }
    engine::Routine Stab()
    {
        Setup& setup = *skillData.Get();
        const DRMonsterSkill& row = *setup.DrSkillData();
        const Vec3 position = Owner().Position();
        const TargetableObject* nearest = NearestOf(AllAliveRoles(), position);
        if (!nearest || Distance(nearest->Object().Position(), position) > row.SkillRange.at(1)) co_return;
        const Vec3 point = setup.ChoosePoint(nearest->Object().Position());
        const Hit hit = setup.Damage();
        const float radius = setup.AttackRange;
        SkillUtility::ShowSkillRange(setup.WaitTime, point, SkillDamageCountType::SECTOR, radius, 360,
                                     engine::Forward);
        co_await engine::Seconds(setup.WaitTime);
        SkillUtility::UmbrellaDamage({point, engine::Forward, radius, 360}, hit,
                                     {Constant::Layer::PlayerLayerMask, row.SkillObject, 0, &Owner()});
        if (const auto* effects = Owner().template Get<SkillEffectControl>())
            The<EffectManager>().AddGameEffect(effects->GetEffectIDbySkillName(setup.Clip), 3, point);
        if (setup.Sound > 0) PlayGameSound(setup.Sound);
    }

    // Seconds since the task began.
    float m_AttackTime = 0, m_EndClipTime = 0, m_EndTime = 0, m_PassedSeconds = 0;
    bool m_IsAttacked = false, m_IsEnding = false;
};

}

void RegisterStabSkills(engine::Tasks& tasks)
{
    tasks.Add<SetDysmorphismSkill_3, SetSkillConcentrateStabAttack, SetSkillStabAttackByEnemy>();
    tasks.Add<Stabs<SetDysmorphismSkill_3>>("DysmorphismSkill_3");
    tasks.Add<Stabs<SetSkillConcentrateStabAttack>>("SkillConcentrateStabAttack");
    tasks.Add<Stabs<SetSkillStabAttackByEnemy>>("SkillStabAttack");
}

}
