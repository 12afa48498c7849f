/*
 * Swings a hammer at enemies and takes damage for other heroes. Fire counts attacks and picks
 * either the two timed strokes of Attack or the longer SpecilAttack. BearDamage adds what she
 * takes for others to StoreDamage. AddHitTriggerCount counts hits within a time window kept by
 * OnUpdate and starts Guard, which ends with ProSkill4Damage if she has that skill. These methods
 * share m_OrissaState, and Guard waits until no other skill is in use.
 */
#include "game/battle/actors/role1018_orissa.h"

#include "engine/base/clock.h"
#include "engine/motion/animator.h"
#include "game/battle/combat/blast.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/searches.h"
#include "game/battle/combat/weapon.h"
#include "game/battle/combat/weapon1018_orissa_control.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/population/role_events.h"
#include "game/battle/skills/hero/skills_1018_orissa.h"
#include "game/core/asset_ids.h"
#include "game/core/sounds.h"

namespace game {

constexpr GameEffectId HammerSweepEffect = 101801;
constexpr GameEffectId HammerHitEffect = 101804;
constexpr GameEffectId ReturnsDamageEffect = 101805;
constexpr GameEffectId OutsideShieldEffect = 101807;
constexpr GameSoundId HammerSpinSound = 21805;
constexpr GameSoundId ShieldSound = 21807;
constexpr GameSoundId ReturnsDamageSound = 21808;

namespace {
const std::vector<int> SwingSounds{21801, 21802, 21803, 21804};
}

enum Role1018::SkillId : int { SKILL_ID_THREE = 10183, SKILL_ID_FROUR = 10184 };

void Role1018::OnShow(engine::EntityData& data)
{
    RoleBase::OnShow(data);
    m_OrissaState = {};
    ShowEffect(false);
}

void Role1018::OnUpdate(float elapsed, float realElapsed)
{
    RoleBase::OnUpdate(elapsed, realElapsed);
    if (IsDead() || !Skills().HasSkill(SKILL_ID_THREE)) return;
    // Hits do not restart the window: with a window of 5 seconds, hits at 4.9 and 5.1 fall into
    // different counts.
    m_OrissaState.HitTimer += elapsed;
    if (m_OrissaState.HitTimer > ReadSkill<Bookkeeping>(*this).Window) {
        m_OrissaState.HitTimer = 0;
        m_OrissaState.HitAllCount = 0;
    }
}

void Role1018::ShowEffect(bool isShown)
{
    if (engine::SceneObject* effect = Object().Find("Effect")) effect->SetActive(isShown);
}

void Role1018::ControlHammer(const std::function<void(Weapon1018Control&)>& action) const
{
    const WeaponBase* hammer = SecondaryWeapon();
    if (auto* control = hammer ? hammer->Object().Get<Weapon1018Control>() : nullptr) action(*control);
}

Hit Role1018::SetDamage(int damage)
{
    const Hit hit = MakeHit(this);
    hit->DamageType = DamageType::NORMAL;
    hit->Damage = damage;
    hit->HitEffectType = HitEffectType::BODY;
    hit->HitEffectId = HammerHitEffect;
    hit->BackDis = 1.5f;
    return hit;
}

bool Role1018::Fire(TargetableObject& target)
{
    auto* hammer = dynamic_cast<Weapon10181*>(SecondaryWeapon());
    // Does not call RoleBase::Fire, which would turn Orissa to her target: her strokes are wide enough to hit it
    // anyway.
    if (!hammer || !CanFire(target)) return false;
    const int between = ReadSkill<RoadWorks>(*this).AttacksBetween;
    // With AttacksBetween at 4, attacks 1 to 4 are ordinary and the fifth is special, which sets
    // the count back to 0. The hammer's effect then shows from the second attack on, as 2 * 2 >=
    // 4, and goes out with the special one.
    const bool isSpecial = ++m_OrissaState.AttackCount > between;
    if (isSpecial) m_OrissaState.AttackCount = 0;
    hammer->ShowEffect(m_OrissaState.AttackCount * 2 >= between);
    if (isSpecial)
        m_Scope.Run([this] { return SpecilAttack(); });
    else
        Attack(target);
    return true;
}

void Role1018::Attack(TargetableObject& target)
{
    AnimController().FireTrigger();
    The<EffectManager>().AddGameEffect(HammerSweepEffect, 3, *this, &GetRoleAngleGameObj());
    // Both strokes share this hit, so they use the attack value from the start of the swing.
    const Hit hit = SetDamage(GetRoleData().Attack());
    ControlHammer([&](Weapon1018Control& hammer) { hammer.PlayAttack(hit); });
    for (const bool isBack : {false, true}) {
        m_Scope.After(isBack ? 0.76f : 0.38f, [this, hit, isBack] {
            if (IsDead()) return;
            PlayGameSoundRandom(SwingSounds);
            // The direction is read when the stroke lands, so turning during the swing moves the
            // area. The back stroke follows 0.38 seconds after the first, is narrower and has
            // HasRelic off.
            const engine::SceneObject& model = GetRoleAngleGameObj();
            const Sector ahead{model.Position(), model.Forward(), AttackRange(), isBack ? 150.f : 160.f};
            Sweep(ahead, hit, {.HasRelic = !isBack});
        });
    }
}

Routine Role1018::SpecilAttack()
{
    static const Name specilAttack{"SpecilAttack"}, specilAtking{"SpecilAtking"};
    const StatusHold busy = Hold(StatusEffect::UsingSkill);
    engine::Animator& animator = *AnimController().Animator();
    animator.Set(specilAtking, true);
    animator.Trigger(specilAttack);
    ControlHammer(&Weapon1018Control::StartSpecilAttack);
    ShowEffect(true);
    PlayGameSound(HammerSpinSound);
    const Hit hit = SetDamage(DamageOf<RoadWorks>(*this));
    hit->BackDis = 2;
    // Eight rounds, the first at once and the others 0.3 seconds apart, so the last comes about
    // 2.1 seconds in. Death ends the loop early, and the lines after it still put the animation
    // and effects back.
    for (int i = 0; i < 8 && !IsDead(); ++i) {
        if (i > 0) co_await Seconds(0.3f);
        for (Enemy* enemy :
             The<BattleManager>().BattleEnemyManager().GetValidEnemyBySight(Object().Position(), AttackRange()))
            enemy->ApplyDamage(hit);
    }
    animator.Set(specilAtking, false);
    ControlHammer(&Weapon1018Control::EndSpecilAttack);
    ShowEffect(false);
}

// ---- Protection of other heroes

RoleBase::Protection Role1018::ProtectionKind() const
{
    return Skills().HasSkill(SKILL_ID_THREE) ? Protection::Share : Protection::Nothing;
}

float Role1018::BearDamagePercent() { return ReadSkill<Bookkeeping>(*this).Share.Value; }

bool Role1018::BearDamage(RoleBase& roleBase, const Hit& hit)
{
    // Takes nothing when she herself is the one hit or the skill cannot be used.
    if (&roleBase == this || !Skills().IsCanUsedSkill(SKILL_ID_THREE)) return false;
    // Grows outside Guard too; it is cleared at the end of Guard or when she is shown again.
    m_OrissaState.StoreDamage += hit->Damage;
    ApplyDamage(hit);
    return true;
}

void Role1018::ApplyDamage(const Hit& hit)
{
    if (m_OrissaState.IsGuarding && !IsDead()) { // the effect around the shield ends 2 seconds after the last hit
        // RingId can belong to an effect that has already ended; the lookup then gives null and a
        // new ring is made.
        GameEffect* ring = The<EffectManager>().GetGameEffect(m_OrissaState.RingId);
        ring ? ring->ResetLifeTime(2) : void(m_OrissaState.RingId = AddGameEffect(OutsideShieldEffect, 2));
    }
    RoleBase::ApplyDamage(hit);
}

void Role1018::AddHitTriggerCount()
{
    if (m_OrissaState.IsGuarding || m_OrissaState.IsWaiting || IsDead() || !Skills().HasSkill(SKILL_ID_THREE)) return;
    // With Hits at 5, the first four hits in a window return here and the fifth starts Guard.
    if (++m_OrissaState.HitAllCount < ReadSkill<Bookkeeping>(*this).Hits) return;
    m_OrissaState.IsWaiting = true; // until Guard begins, further hits do not start it again
    m_Scope.Run([this] { return Guard(); });
}

Routine Role1018::Guard()
{
    static const Name skill3{"Skill3"}, skill4{"Skill4"};
    while (IsUsingSkill()) co_await NextStep{};
    if (IsDead()) co_return;
    // Taken after the wait above, which would otherwise see this hold and not end.
    const StatusHold busy = Hold(StatusEffect::UsingSkill);
    m_OrissaState.IsWaiting = false;
    m_OrissaState.IsGuarding = true;
    m_OrissaState.HitTimer = 0;
    m_OrissaState.HitAllCount = 0;
    auto* shield = dynamic_cast<Weapon10180*>(MainWeapon());
    const float guard = ReadSkill<Bookkeeping>(*this).Guard;
    // A duration of 0 or less in the skill data becomes 3 seconds.
    const double endTime = The<engine::Clock>().GameTime() + (guard > 0 ? guard : 3);
    AnimController().PlaySkill(skill3);
    // The weapon may be gone when the delay is over, so the callback holds a Ref and tests it
    // again.
    UntilDeath().After(0.1f, [shield = Ref<Weapon10180>(shield)] {
        PlayGameSound(ShieldSound);
        if (shield) shield->ShowEffect(true);
    });
    while (The<engine::Clock>().GameTime() < endTime && !IsDead()) {
        TurnToLargestGroup();
        co_await NextStep{};
    }
    if (shield) shield->ShowEffect(false);
    AnimController().SkillEnd();
    if (Skills().HasSkill(SKILL_ID_FROUR) && !IsDead()) {
        engine::Fire(BattleRoleStartUseSkill2EventArgs{Id(), GetRoleData().TypeId, SKILL_ID_FROUR, {}});
        AnimController().PlaySkill(skill4);
        ControlHammer(&Weapon1018Control::PlaySkill4);
        co_await Seconds(0.2f);
        The<EffectManager>().AddGameEffect(ReturnsDamageEffect, 3, *this, &GetRoleAngleGameObj());
        co_await Seconds(0.5f);
        // She can die during the two waits before this, 0.7 seconds in all.
        if (!IsDead()) ProSkill4Damage();
        co_await Seconds(0.5f);
    }
    // IsGuarding stays set through the counterblow, so hits during it do not count towards another
    // Guard. StoreDamage must outlast ProSkill4Damage, which reads it.
    m_OrissaState.IsGuarding = false;
    m_OrissaState.StoreDamage = 0;
}

void Role1018::TurnToLargestGroup()
{
    const engine::SceneObject& model = GetRoleAngleGameObj();
    const Sector ahead{model.Position(), model.Forward(), 8, 179};
    const TargetableObject* target =
        SkillUtility::FindMaxHitTarget(FindTargets(ahead, Constant::Layer::MonsterLayerMask), 6);
    // Without a target in reach she keeps her direction.
    if (target) TowardsTarget(target->Object().Position());
}

void Role1018::ProSkill4Damage()
{
    PlayGameSound(ReturnsDamageSound);
    const engine::SceneObject& model = GetRoleAngleGameObj();
    for (TargetableObject* target :
         FindTargets(Sector{model.Position(), model.Forward(), 10, 90}, Constant::Layer::MonsterLayerMask)) {
        // Each target gets its own hit with the full sum, not a part of it: with 300 stored and
        // 200 from the skill, every hit carries 500.
        const Hit hit = SetDamage(m_OrissaState.StoreDamage + DamageOf<Interest>(*this));
        hit->DamageType = DamageType::BLUNT;
        hit->BackDis = 4;
        target->ApplyDamage(hit);
    }
}

}
