/*
 * Runs a double sweep timed by one animation, and a quicksand attack made of independent parts
 * that start together. For the quicksand, Plan stores centre and direction once, then shows a pit
 * entity that drags heroes on each update until its time is up. Alongside it, the Crosses routine
 * sends out two crosses of projectiles, each after its warnings. Pit and stabs share the stored
 * centre and the same radius from the skill's row, so they cover the same ground.
 */
#include "engine/base/random.h"
#include "engine/motion/particles.h"
#include "engine/world/navigation.h"
#include "game/battle/actors/scene_entity.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/skill_range.h"
#include "game/battle/enemies/actor_body.h"
#include "game/battle/queries.h"
#include "game/battle/skills/enemy/throw_base.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/data/rows/fighters.h"

// Skills of the Sandworm: two sweeping hits, and quicksand that pulls heroes in while spikes stab out of it.
namespace game {

constexpr GameEffectId RoarEffect = 200153;
constexpr GameEffectId QuicksandEffect = 200155;

namespace {

struct SetSkillSweepingByEnemy : EnemySkillBaseAction {
    void GetRequirements(ModelRequirements& requirements) const override { requirements = {{"Skill_2_2"}}; }
    void OnStart() override
    {
        // Must come first: it sets the duration from the row, which the length of the animation
        // then replaces.
        EnemySkillBaseAction::OnStart();
        SetSkillTime(Self().Body().ClipSeconds("Skill_2_2"));
    }
};

struct SkillSweeping : EnemySkill<SetSkillSweepingByEnemy> { // a sweep that hits twice: forward and back
    void Plan() override
    {
        Self().Body().Play("Skill_2_2");
        // With an animation of 2 s the hits fall at 0.33 s and 1.22 s.
        At(0.165f * skillData->SkillTime(), Strike{});
        At(0.61f * skillData->SkillTime(), Strike{});
    }
};

// ---- Quicksand

struct SkillQuicksandData : SceneEntityData {
    SkillQuicksandData()
    {
        Name = "SkillQuicksand";
        AssetName = "Skill/SkillQuicksand";
    }
    float MoveSpeed = 0, Range = 0, Time = 0; // pull in metres per step; radius in metres; duration in seconds
};

class SkillQuicksand : public SceneEntity { // pulls heroes to its centre; deals no damage
public:
    static constexpr const engine::EntityKind& Kind = Kinds::SkillObject;

protected:
    void OnShow(engine::EntityData& data) override
    {
        SceneEntity::OnShow(data);
        // The entity keeps its remaining time in this data and counts it down there. Data of
        // another type makes the cast throw.
        m_Data = &dynamic_cast<SkillQuicksandData&>(data);
    }
    void OnUpdate(float elapsed, float realElapsed) override
    {
        SceneEntity::OnUpdate(elapsed, realElapsed);
        // Time is tested before it is reduced. With 0.05 s left and updates of 0.02 s, the pit
        // pulls three more times and hides on the fourth update.
        if (m_Data->Time <= 0) return HideSelf();
        m_Data->Time -= elapsed;
        const Vec3 position = Object().Position();
        for (TargetableObject* hero :
             FindTargets(Sphere{position, m_Data->Range}, Constant::Layer::PlayerLayerMask)) {
            const Vec3 offset = (position - hero->Object().Position()).Horizontal();
            // The sphere also measures height and may find a hero by its edge; the horizontal
            // distance of the hero's position decides.
            if (Length(offset) > m_Data->Range) continue;
            // The limit stops a hero at the centre instead of carrying it past: with a pull of 0.1
            // m and 0.04 m to go, it moves 0.04 m. The pull is not scaled by elapsed, so it counts
            // per update.
            const Vec3 drag = Normalize(offset) * std::min(m_Data->MoveSpeed, Length(offset));
            if (auto* agent = hero->Object().Get<engine::NavAgent>())
                agent->Move(drag); // Move does not push heroes through walls
            else
                hero->Object().SetPosition(hero->Object().Position() + drag);
        }
    }

private:
    SkillQuicksandData* m_Data = nullptr;
};

struct SetSkillQuicksandByEnemy : ThrowBase {
    int EffectDirCount = 4;
    float CrossInterval = 0, HitInterval = 0; // seconds: between the two crosses of stabs; between a stab's hits
    float DamageRange1 = 0, DamageRange2 = 0; // a stab's damage area: radius and angle, or length and width
    float Pull = 0;                           // metres per step by which the sand pulls heroes
    void GetRequirements(ModelRequirements& requirements) const override { requirements = {{}, {"RoarPoint"}}; }
    void Read(EnemySkillReader& row) override
    {
        // The order is that of the row. Speed belongs to ThrowBase but is the second number here,
        // so the row replaces its value too.
        row(CrossInterval)(Speed)(HitInterval)(DamageRange1)(DamageRange2)(Pull);
    }
    void Fields(Archive& a) override
    {
        ThrowBase::Fields(a);
        a("EffectDirCount", EffectDirCount);
    }
    SetSkillQuicksandByEnemy()
    {
        ClassName = "SkillStabEntity";
        AssetName = "Skill/FireBall";
    }
};

struct SkillQuicksandAction : EnemySkill<SetSkillQuicksandByEnemy> {
    void Plan() override
    {
        const float seconds = skillData->SkillTime();
        m_Forward = Normalize(Owner().Forward());
        m_CenterPoint = Owner().Position();
        Hold(StatusEffect::NoAgent);
        auto desert = engine::MakePooled<GameEffectData>(QuicksandEffect);
        desert->Position = m_CenterPoint;
        desert->LifeTime = seconds;
        desert->ResidualTime = seconds - 1;
        The<EffectManager>().AddGameEffect(std::move(desert));
        The<EffectManager>().AddGameEffect(RoarEffect, seconds, Self(), Owner().Find("RoarPoint"));
        auto pit = engine::MakePooled<SkillQuicksandData>();
        pit->Position = m_CenterPoint;
        pit->Range = skillData->DrSkillData()->SkillRange.at(0);
        pit->MoveSpeed = skillData->Pull;
        pit->Time = seconds;
        pit->AttackObject = &Self();
        pit->EndsWithSender = true;
        The<engine::Entities>().Show<SkillQuicksand>(std::move(pit));
        Run([this] { return Crosses(); });
    }

private:
    // Runs beside the pit. With a CrossInterval of 1 s, the warnings appear at 2 s and 5.4 s, and
    // the stabs at 4.4 s and 7.8 s.
    engine::Routine Crosses()
    {
        co_await engine::Seconds(2);
        for (const float turned : {0.f, 45.f}) {
            Cross("SkillStabRangeShowEntity", turned);
            co_await engine::Seconds(2.4f);
            Cross("SkillStabEntity", turned);
            // Only the first cross is followed by a pause.
            if (turned == 0) co_await engine::Seconds(skillData->CrossInterval);
        }
    }
    void Cross(const char* kind, float turned)
    {
        // The same number is the pit's radius, so the stabs reach just to its edge.
        const float reach = skillData->DrSkillData()->SkillRange.at(0);
        for (int i = 1; i <= skillData->EffectDirCount; ++i) {
            // With four directions the first cross points to 90, 180, 270 and 360 degrees. The
            // second, turned by 45, fills the gaps at 135, 225, 315 and 405.
            const float angle = turned + 360.f / float(skillData->EffectDirCount) * float(i);
            const Vec3 direction = engine::AngleAxis(angle, engine::Up) * m_Forward;
            // The setup task is shared by warnings and stabs, so its ClassName is changed for one
            // MakeProjectile call and then put back.
            const std::string was = std::exchange(skillData->ClassName, kind);
            const auto stab = skillData->MakeProjectile(m_CenterPoint);
            skillData->ClassName = was;
            stab->Rotation = engine::LookRotation(direction);
            stab->MaxDistance = reach;
            stab->DamageIntervalTime = skillData->HitInterval;
            stab->DamageRange1 = skillData->DamageRange1;
            stab->DamageRange2 = skillData->DamageRange2;
            // The string_view makes this compare the text; two plain pointers would compare
            // addresses.
            const bool isWarning = kind != std::string_view("SkillStabEntity");
            // The 2.4 s are the wait in Crosses before the stab starts. With a reach of 6 m and a
            // speed of 10, the warning lasts 3 s.
            if (isWarning) ShowHitWarning(*stab, 2.4f + reach / skillData->Speed); // warns until the stab has passed
            ShowSingleSKill(stab);
        }
    }

    Vec3 m_Forward, m_CenterPoint;
};

}

void RegisterSandSkills(engine::Tasks& tasks)
{
    tasks.Add<SetSkillSweepingByEnemy, SkillSweeping, SetSkillQuicksandByEnemy, SkillQuicksandAction>();
    // This setup needs nothing beyond the row and the prepared hit, so the base class is
    // registered under its name.
    tasks.Add<EnemySkillBaseAction>("SetSkillSandExplosionByEnemy");
}

}
