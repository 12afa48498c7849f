/*
 * Supplies behaviour trees with the steps of a boss fight: entrance, clips and attacks.
 * EnemyIsShow and EnemyShow share the enemy's IsShow flag, which lets the entrance be requested
 * just once. BossPlayAnimation starts a clip and can hand over to the next task before the clip
 * ends. BossCommonAttack splits the attack interval into the time before and after the hit, and at
 * the hit deals area or point damage or launches a projectile that carries the damage.
 */
#include "game/battle/combat/areas.h"
#include "game/battle/combat/bombs.h"
#include "game/battle/combat/effects.h"
#include "game/battle/enemies/actor_body.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/battle/enemies/skill_enemy.h"
#include "game/battle/register.h"
#include "game/battle/skills/enemy/enemy_skill_base_action.h"
#include "game/battle/skills/enemy/skill_single.h"
#include "game/battle/tree_tasks.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/core/enums/battles.h"
#include "game/data/rows/fighters.h"

// Tree tasks for elites and bosses: entrance, clips and attacks.
namespace game {

constexpr GameEffectId AxeEffect = 400102;

namespace {

struct EnemyIsShow : engine::Condition<SkillEnemy> { // opposite of the name: true until the boss's entrance begins
    bool Check() override { return !Self().IsShow; }
};

// Requests the boss's entrance from the battle and waits until it is over.
struct EnemyShow : Action<SkillEnemy> {
    void OnStart() override
    {
        m_IsShowBossEnd = false;
        // The first start sets the flag, and EnemyIsShow fails from then on. A later start
        // requests nothing and stays Running, so that condition has to guard this task.
        if (std::exchange(Self().IsShow, true)) return;
        m_CutsceneEvents.Begin();
        // Subscribes before the request goes out, so that an immediate answer is not missed. The
        // answer awaited is ENTER, even if the request was ENTER_NO_TIMELINE.
        m_CutsceneEvents.On<BattleBossShowResponseEventArgs>(
            [this](const auto& e) { m_IsShowBossEnd |= e.ExhibitType == BossExhibitEnum::ENTER; });
        const bool hasCutscene = Self().GetEnemyData().BaseData().IsShowTimeLine;
        Fire(BattleBossShowRequestEventArgs{hasCutscene ? BossExhibitEnum::ENTER : BossExhibitEnum::ENTER_NO_TIMELINE,
                                            &Self()});
    }
    Status OnUpdate() override { return m_IsShowBossEnd ? Status::Success : Status::Running; }
    void OnEnd() override { m_CutsceneEvents.End(); }

private:
    engine::NotCopied<Scope> m_CutsceneEvents;
    bool m_IsShowBossEnd = false;
};

struct BossPlayAnimation : Action<Enemy>, ModelUser {
    void GetRequirements(ModelRequirements& requirements) const override { requirements = {{AnimationName}}; }
    Shared<std::string> AnimationName;
    // StartPro is the share of the clip to wait for. With 0.2 and a clip of 2 s, the task succeeds
    // after about 0.4 s and EndTime is 1.6, while the clip plays on.
    float CrossFadeDuration = 0, StartPro = 0.2f;
    Shared<float> EndTime; // output: remaining seconds of the clip on success
    // IsEndNow ends the task at its next update. IsRunning halts the countdown, so the task lasts
    // until IsRunning is cleared or IsEndNow is set.
    Shared<bool> IsEndNow, IsRunning;
    void Fields(Archive& a) override
    {
        a("AnimationName", AnimationName)("CrossFadeDuration", CrossFadeDuration)("StartPro", StartPro);
        a("EndTime", EndTime)("IsEndNow", IsEndNow)("IsRunning", IsRunning);
    }
    void OnStart() override
    {
        Self().Body().Play(AnimationName, CrossFadeDuration);
        const float duration = Self().Body().ClipSeconds(AnimationName);
        m_Remaining = duration * StartPro;
        // Written at the start already, so setting IsEndNow later does not turn it into 0.
        EndTime = IsEndNow ? 0 : duration - m_Remaining;
    }
    Status OnUpdate() override
    {
        if (IsEndNow) return Status::Success;
        // The small tolerance absorbs rounding left over from the repeated subtraction.
        if (!IsRunning && m_Remaining <= 1e-4f) return Status::Success;
        if (!IsRunning) m_Remaining -= DeltaTime();
        return Status::Running;
    }

private:
    float m_Remaining = 0;
};

enum class MoveAttackType { DONTMOVE = 1, MOVE1 };
constexpr auto EnumNames(MoveAttackType) { return engine::NamesUpTo<MoveAttackType::MOVE1>(); }
enum class AttackType { POINT = 1, UMBRELLAR, RECTANGLE, THTOWVENOM, THTOWACIDMUCUS, THTOWAXE };
constexpr auto EnumNames(AttackType) { return engine::NamesUpTo<AttackType::THTOWAXE>(); }

// A single attack. It lasts as long as the enemy's attack interval.
struct BossCommonAttack : Action<Enemy>, ModelUser {
    void GetRequirements(ModelRequirements& requirements) const override { requirements = {{ActionName}}; }
    Shared<float> attackFixSpeed{1.f};
    Shared<Target> TargetObj;
    MoveAttackType MoveType = MoveAttackType::DONTMOVE;
    float MoveSpeed = 0, Acceleration = 0, MoveDistance = 0; // MoveSpeed: of the enemy or of its projectile
    AttackType AtkType = AttackType::POINT;
    // Venom and mucus pass both values on as the damage ranges of the projectile; the axe ignores
    // them.
    Shared<float> AttackRange1, AttackRange2{10.f}; // min/max distance, radius/angle or length/width, see AtkType
    int EffectID = 0;
    Shared<std::string> ActionName;
    float StartPro = 0.2f; // moment of the hit, as a share of the attack's duration
    void Fields(Archive& a) override
    {
        a("attackFixSpeed", attackFixSpeed)("TargetObj", TargetObj)("MoveType", MoveType)("MoveSpeed", MoveSpeed);
        a("Acceleration", Acceleration)("MoveDistance", MoveDistance)("AtkType", AtkType);
        a("AttackRange1", AttackRange1)("AttackRange2", AttackRange2)("EffectID", EffectID);
        a("ActionName", ActionName)("StartPro", StartPro);
    }
    // Reads the attack interval once, so later changes to it do not reach this task. It must not
    // be 0, because OnStart divides by it.
    void OnAwake() override
    {
        m_AttackRate = Self().GetEnemyData().AttackSpeed();
        m_StartPos = Owner().Position();
        m_Speed = MoveSpeed;
    }
    void OnStart() override
    {
        // With an interval of 2 s and StartPro 0.2, the hit comes after 0.4 s and the attack ends
        // 1.6 s later.
        m_SecondsToHit = m_AttackRate * StartPro;
        m_SecondsToEnd = m_AttackRate - m_SecondsToHit;
        m_IsHit = false;
        // Stretches the clip over the interval: a clip of 1.5 s in an interval of 2 s plays at
        // 0.75. attackFixSpeed alters just this playback, not the two timers.
        Self().SetPlaySpeed(Self().Body().ClipSeconds(ActionName) / m_AttackRate * attackFixSpeed);
        Self().Body().Play(ActionName, 0.1f);
        Self().PlaySound(Self().AttackSoundId());
    }
    Status OnUpdate() override
    {
        Move();
        // Counts down the timer of the current phase. When the first runs out, the hit falls and
        // the task goes on with the second; when that one runs out, the attack is over.
        float& remaining = m_IsHit ? m_SecondsToEnd : m_SecondsToHit;
        remaining -= DeltaTime();
        if (remaining > 1e-4f) return Status::Running;
        if (m_IsHit) return Status::Success;
        m_IsHit = true;
        AttackDamage();
        return Status::Running;
    }
    // Otherwise the following clips would keep the speed of this attack.
    void OnEnd() override { Self().SetPlaySpeed(1); }

private:
    // Moves the enemy forward, up to MoveDistance from where its behaviour tree started. Each attack begins at the
    // speed that the previous attack reached.
    void Move()
    {
        // The distance is checked before the step, so the last step can end a little beyond
        // MoveDistance.
        if (MoveType != MoveAttackType::MOVE1 || Distance(m_StartPos, Owner().Position()) > MoveDistance) return;
        m_Speed += Acceleration * DeltaTime();
        Owner().SetPosition(Owner().Position() + Owner().Forward() * (m_Speed * DeltaTime()));
    }
    void AttackDamage()
    {
        // Null if the target is gone. Area attacks strike even then, while the others do nothing.
        SceneObject* target = TargetObj.Get().Get();
        // If this takes care of the blow, neither the damage nor the effect below follows.
        if (StrikeGuardTarget(Self(), target)) return;
        const Hit hit = MakeHit(&Self());
        hit->Damage = Self().GetEnemyData().Attack();
        hit->DamageType = DamageType::NORMAL;
        const Vec3 from = Owner().Position(), forward = Owner().Forward();
        const SkillUtility::AreaAttack areaHit{Constant::Layer::PlayerLayerMask, {}, 0, &Owner()};
        // A throw without a target matches no branch, not even the last one, which also needs a
        // target. POINT has no test of its own and ends up in that last branch.
        if (AtkType == AttackType::UMBRELLAR)
            SkillUtility::UmbrellaDamage({from, forward, AttackRange1, AttackRange2}, hit, areaHit);
        else if (AtkType == AttackType::RECTANGLE)
            SkillUtility::RectangleDamage({from, forward, AttackRange1, AttackRange2}, hit, areaHit);
        else if (AtkType == AttackType::THTOWVENOM && target)
            Throw("SkillGreenVenomEntity", from + engine::Up * 0.5f, *target, hit);
        else if (AtkType == AttackType::THTOWACIDMUCUS && target)
            Throw("SkillAcidMucusEntity", from + forward + engine::Up * 1.2f, *target, hit);
        else if (AtkType == AttackType::THTOWAXE && target)
            ThrowAxe(from + forward + engine::Up * 2, target->Position() + engine::Up, hit);
        else if (target)
            SkillUtility::PointDamage(from, *target, AttackRange1, AttackRange2, hit);
        if (EffectID > 0) The<EffectManager>().AddGameEffect(EffectID, 6, from);
    }

    // The damage was fixed when the hit was made, so a later change of the enemy's attack value
    // does not affect a projectile in flight. MoveSpeed becomes the projectile's speed.
    void Throw(const char* kind, Vec3 from, SceneObject& target, const Hit& hit)
    {
        auto thrown = engine::MakePooled<SkillSingleBaseData>(kind, "Skill/Venom");
        thrown->Position = from;
        thrown->Rotation = engine::LookRotation((target.Position() - Owner().Position()).Horizontal());
        thrown->TargetPos = target.Position();
        thrown->TargetTrans = &target;
        thrown->TargetLayer = Constant::Layer::PlayerLayerMask;
        thrown->AttackObject = &Self();
        thrown->Speed = MoveSpeed;
        thrown->DamageRange1 = AttackRange1;
        thrown->DamageRange2 = AttackRange2;
        thrown->damageInfo = hit;
        ShowSingleSKill(std::move(thrown));
    }

    // Aims at the point where the target is now and gets no reference to the target itself. Speed
    // and lifetime are fixed here, so MoveSpeed has no influence on the axe.
    void ThrowAxe(Vec3 from, Vec3 to, const Hit& hit)
    {
        auto axe = engine::MakePooled<BulletNormalData>(AxeEffect);
        axe->Position = from;
        axe->TargetPosition = to;
        axe->AttackObject = &Self();
        axe->TargetLayer = Constant::Layer::PlayerLayerMask;
        axe->TargetMask = Constant::Layer::PlayerLayerMask;
        axe->LifeTime = 5;
        axe->Speed = 5;
        axe->Damage = hit;
        axe->HitEffectId = GameEffects::BloodHit;
        The<engine::Entities>().Show<FlyingAxe>(std::move(axe));
    }

    // The interval, the speed and m_StartPos come from OnAwake and outlast a single attack;
    // OnStart sets the two timers and m_IsHit anew.
    float m_AttackRate = 1, m_SecondsToHit = 0, m_SecondsToEnd = 0, m_Speed = 0;
    Vec3 m_StartPos;
    bool m_IsHit = false;
};

}

void RegisterBossTasks(engine::Tasks& tasks)
{
    tasks.Add<EnemyIsShow, EnemyShow, BossPlayAnimation, BossCommonAttack>();
}

}
