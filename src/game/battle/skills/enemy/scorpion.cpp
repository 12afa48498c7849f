/*
 * Three enemy skills, each made of a settings struct and a skill whose Plan turns the settings
 * into a timetable. OnStart measures animation clips and derives the duration of the skill from
 * them; Plan, and the warning of the pincers, scale their times by these results, so OnStart has
 * to run first. Plan mostly registers steps, and their lambdas run when their time comes. The raid
 * and the whirlwinds also take the Scorpion out of the fight and hide its model until it comes up
 * again.
 */
#include "engine/base/random.h"
#include "engine/world/navigation.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/skill_range.h"
#include "game/battle/enemies/actor_body.h"
#include "game/battle/enemies/skill_effect_control.h"
#include "game/battle/skills/enemy/enemy_skill.h"
#include "game/battle/skills/enemy/whirlwind.h"
#include "game/core/asset_ids.h"
#include "game/core/sounds.h"
#include "game/data/rows/fighters.h"

// Skills of the Scorpion: two hits with its pincers, an attack from below the ground, and whirlwinds.
namespace game {

constexpr GameSoundId ScorpionStrikeSound = 52109;

namespace {

// ---- Pincers: two moves straight ahead, each with a hit

struct SetSkillLethalForcepsByEnemy : EnemySkillBaseAction {
    // The two AtK values are shares of the clip, not seconds: with a clip of 2 seconds the hits
    // come at 0.62 and 0.84 seconds.
    float MoveSpeed = 0, StopDistance = 3, Acceleration = 0.3f, AtKPrecent1 = 0.31f, AtkPrecent2 = 0.42f;
    void GetRequirements(ModelRequirements& requirements) const override { requirements = {{"Skill_1"}}; }
    void Fields(Archive& a) override
    {
        EnemySkillBaseAction::Fields(a);
        a("MoveSpeed", MoveSpeed)("StopDistance", StopDistance)("Acceleration", Acceleration);
        a("AtKPrecent1", AtKPrecent1)("AtkPrecent2", AtkPrecent2);
    }
    void OnStart() override
    {
        EnemySkillBaseAction::OnStart();
        ClipSeconds = Self().Body().ClipSeconds("Skill_1");
        // The skill ends before its animation does: a clip of 2 seconds gives a skill of 1.58
        // seconds.
        SetSkillTime(0.79f * ClipSeconds);
    }
    void ShowWarning(float seconds) override
    {
        // The warning lasts until the second hit. Movement starts at 0.1 of the clip, so 0.1 is
        // subtracted to get how long the Scorpion has been moving at each hit: 0.42 and 0.64
        // seconds for a clip of 2 seconds.
        MakeLunge().ShowWarning(*this, seconds + AtkPrecent2 * ClipSeconds, (AtKPrecent1 - 0.1f) * ClipSeconds,
                                (AtkPrecent2 - 0.1f) * ClipSeconds, 1);
    }
    // The warning and Plan both use this lunge, so the marked area follows the same values as the
    // real movement. StopDistance also limits the length of a move.
    Lunge MakeLunge() const
    {
        return {.Speed = MoveSpeed,
                .Acceleration = Acceleration,
                .StopDistance = StopDistance,
                .MaxDistance = StopDistance};
    }
    float ClipSeconds = 1; // length of the animation in seconds
};

struct SkillLethalForceps : EnemySkill<SetSkillLethalForcepsByEnemy> {
    void Plan() override
    {
        const auto& setup = *skillData.Get();
        // The two moves join at 0.42 of the clip, and the second one lasts until the skill ends.
        // These limits are fixed: other values for AtKPrecent1 or AtkPrecent2 shift the hits and
        // the warning, but not the moves.
        During(0.1f * setup.ClipSeconds, 0.42f * setup.ClipSeconds, setup.MakeLunge());
        During(0.42f * setup.ClipSeconds, setup.SkillTime(), setup.MakeLunge());
        At(setup.AtKPrecent1 * setup.ClipSeconds, Strike{.ForwardOffset = 1});
        At(setup.AtkPrecent2 * setup.ClipSeconds, Strike{.ForwardOffset = 1});
    }
};

// ---- An attack from below the ground

struct SetSkillConcealedRaid : EnemySkillBaseAction {
    void GetRequirements(ModelRequirements& requirements) const override
    {
        requirements = {{"Skill_6_2", "Skill_6_3"}};
    }
    void Read(EnemySkillReader& row) override { row(DelayShowRangeTime); }
    void OnStart() override
    {
        EnemySkillBaseAction::OnStart();
        if (!DrSkillData()) return;
        UpTime = Self().Body().ClipSeconds("Skill_6_3");
        // SkillTime() has to be read before SetSkillTime replaces it. A time of 2, a delay of 1
        // and a clip of 1.5 seconds give a RunTime of 3 and a whole skill of 4.5 seconds.
        RunTime = SkillTime() + DelayShowRangeTime;
        SetSkillTime(RunTime + UpTime);
    }
    // Seconds: additional time below the ground; time to come out of it; total time below the ground.
    float DelayShowRangeTime = 0, UpTime = 0, RunTime = 0;
};

struct SkillConcealedRaid : EnemySkill<SetSkillConcealedRaid> {
    void Plan() override
    {
        const auto& setup = *skillData.Get();
        Self().Body().Play("Skill_6_2");
        LeaveFight();
        // The target's position is taken once, so the target can still walk out of the area.
        // Without a target the Scorpion stays visible where it is, and the later steps run all the
        // same.
        At(0, [this] { // the Scorpion moves below its target; a red warning area shows where
            const SceneObject* target = GetTarget();
            if (!target) return;
            const Vec3 position = target->Position().Horizontal();
            // This comes before SetPosition because the effect belongs at the place that the
            // Scorpion leaves.
            The<EffectManager>().AddGameEffect(GameEffects::Whirlwind, 2, Owner().Position());
            ShowModel(false);
            // If navigation finds no point near the target, the Scorpion keeps its position. The
            // warning below uses the position after this move, so it marks the place of the hit in
            // both cases.
            Owner().SetPosition(The<engine::Navigation>().Nearest(position, 3).value_or(Owner().Position()));
            const DRMonsterSkill& row = *skillData->DrSkillData();
            // The red warning area is visible until the hit.
            SkillUtility::ShowSkillRange(skillData->RunTime + 0.572f * skillData->UpTime, Owner().Position(),
                                         SkillDamageCountType(row.SkillRangeType), row.SkillRange.at(0),
                                         row.SkillRange.at(1), engine::Forward);
        });
        At(setup.RunTime, [this] {
            ShowModel(true);
            Self().Body().Play("Skill_6_3");
        });
        // The same sum sets the end of the warning, so change both together. With RunTime 3 and
        // UpTime 1.5 the hit comes at 3.858 seconds.
        At(setup.RunTime + 0.572f * setup.UpTime, Strike{});
    }
};

// ---- Whirlwinds

struct SetSkillDesertWhirlwindByEnemy : EnemySkillBaseAction {
    int MaxWhirlwinds = 0;
    float MaxDistance = 0;                 // metres from the Scorpion within which whirlwinds appear
    float AttackRange = 0, AttackRate = 0; // damage radius in metres; seconds between hits
    float MoveRange = 0, MoveSpeed = 0;    // metres that a whirlwind moves at random; its speed
    float SeekRange = 0;                   // metres within which a whirlwind notices heroes
    void GetRequirements(ModelRequirements& requirements) const override
    {
        requirements = {{"Skill_5_2", "Skill_5_3"}};
    }
    void Read(EnemySkillReader& row) override
    {
        // The values are read without names, so the order of this chain has to match the order in
        // the row.
        row(MaxWhirlwinds)(MaxDistance)(AttackRange)(AttackRate)(MoveRange)(MoveSpeed)(SeekRange);
    }
    void OnStart() override
    {
        EnemySkillBaseAction::OnStart();
        // The duration so far becomes the time below the ground, and coming up is added to it: 8
        // seconds and a clip of 1.5 seconds give UpTime 2 and a skill of 10 seconds.
        LiveTime = SkillTime();
        UpTime = Self().Body().ClipSeconds("Skill_5_3") + 0.5f;
        SetSkillTime(LiveTime + UpTime);
    }
    float LiveTime = 0, UpTime = 0;
};

struct SkillDesertWhirlwind : EnemySkill<SetSkillDesertWhirlwindByEnemy> {
    void Plan() override
    {
        Self().Body().Play("Skill_5_2");
        // Slows only the way down. The step at LiveTime sets the speed back to 1, as Skill_5_3
        // would otherwise take twice the time that UpTime was computed from.
        Self().SetPlaySpeed(0.5f);
        LeaveFight();
        At(0.6f, [this] { ShowModel(false); });
        if (skillData->DrSkillData()) CreateWhirlwind();
        At(skillData->LiveTime, [this] {
            ShowModel(true);
            Self().SetPlaySpeed(1);
            Self().Body().Play("Skill_5_3");
        });
    }

private:
    void CreateWhirlwind()
    {
        PlayGameSound(ScorpionStrikeSound);
        const auto& setup = *skillData.Get();
        const int max = setup.MaxWhirlwinds;
        // The count varies a little below the maximum but is at least 1: a maximum of 5 draws from
        // 3 upwards, and a maximum of 0 still gives one whirlwind. The inner std::max is needed
        // because std::clamp requires an upper bound that is not below the lower one.
        const int count = std::clamp(The<engine::Random>().Int(max - 2, max), 1, std::max(max, 1));
        const auto* effects = Owner().Get<SkillEffectControl>();
        for (int i = 0; i < count; ++i) {
            auto wind = engine::MakePooled<SkillWhirlwindData>();
            wind->Position = GetRandomPoint(3, setup.MaxDistance);
            wind->AttackObject = &Self();
            wind->AttackDamage = setup.Damage();
            wind->AttackRange = setup.AttackRange;
            wind->AttackRate = setup.AttackRate;
            wind->MoveRange = setup.MoveRange;
            wind->MoveSpeed = setup.MoveSpeed;
            wind->SeekRange = setup.SeekRange;
            wind->Time = setup.LiveTime;
            wind->EffectID = effects ? effects->GetEffectIDbySkillName("Skill_5_Tornado") : 0;
            // The red warning area appears before the whirlwind, so that heroes can leave.
            SkillUtility::ShowSkillRange(1, wind->Position, SkillDamageCountType::SECTOR, wind->AttackRange, 360,
                                         engine::Forward);
            // Captures the pointer by value, since the loop variable is gone when the wait ends.
            Run([wind]() -> engine::Routine {
                co_await engine::Seconds(0.5f);
                The<engine::Entities>().Show<SkillWhirlwind>(wind);
            });
        }
    }
    // Draws points in a circle until one is at least minDis from the Scorpion, and gives up after
    // 30 draws. With a maxDis below minDis no draw can satisfy this, so the last point is used
    // although it is too near.
    Vec3 GetRandomPoint(float minDis, float maxDis)
    {
        Vec3 offset;
        for (int i = 0; i < 30 && Length(offset) < minDis; ++i) {
            const engine::Vec2 point = The<engine::Random>().InCircle() * maxDis;
            offset = {point.X, 0, point.Y};
        }
        return Owner().Position().Horizontal() + offset;
    }
};

}

void RegisterScorpionSkills(engine::Tasks& tasks)
{
    tasks.Add<SetSkillLethalForcepsByEnemy, SkillLethalForceps, SetSkillConcealedRaid, SkillConcealedRaid,
              SetSkillDesertWhirlwindByEnemy, SkillDesertWhirlwind>();
}

}
