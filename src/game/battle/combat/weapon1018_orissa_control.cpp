/*
 * Sets triggers, flags and speed on the hammer's Animator and switches its Collider. A normal
 * attack first stores its damage in Weapon1018Attack, then starts the animation together with a
 * routine that varies the Animator's speed; OnDisable sets that speed back.
 */
#include "game/battle/combat/weapon1018_orissa_control.h"

#include "engine/motion/animator.h"
#include "engine/world/physics.h"

namespace game {

using engine::Animator;

void Weapon1018Control::SetDamage(const Hit& damage)
{
    // The Weapon1018Attack is optional: without one, the damage is simply not stored.
    if (auto* attack = Object().Get<Weapon1018Attack>()) attack->SetDamage(damage);
}

void Weapon1018Control::PlayAttack(const Hit& damage)
{
    static const Name attack{"Attack"};
    SetDamage(damage);
    Object().Need<Animator>().Trigger(attack);
    m_Swing.Begin();
    m_Swing.Run([this] { return AttackEffect(); });
}

Routine Weapon1018Control::AttackEffect() // slows the animation at both hits, the swings forward and back
{
    auto& animator = Object().Need<Animator>();
    animator.SetSpeed(1);
    // Each round takes 0.38 + 0.25 = 0.63 seconds, so the routine ends after 1.26. At speed 0.2
    // the slow 0.25 seconds advance the animation by only 0.05.
    for (int i = 0; i < 2; ++i) {
        co_await engine::Seconds(0.38f);
        animator.SetSpeed(0.2f);
        co_await engine::Seconds(0.25f);
        animator.SetSpeed(1);
    }
}

void Weapon1018Control::StartSpecilAttack()
{
    static const Name specilAttack{"SpecilAttack"}, specilAtking{"SpecilAtking"};
    auto& animator = Object().Need<Animator>();
    animator.Trigger(specilAttack);
    animator.Set(specilAtking, true);
}

void Weapon1018Control::EndSpecilAttack()
{
    static const Name specilAtking{"SpecilAtking"};
    Object().Need<Animator>().Set(specilAtking, false);
}

void Weapon1018Control::PlaySkill4()
{
    static const Name skill4{"Skill4"};
    Object().Need<Animator>().Trigger(skill4);
}

Routine Weapon1018Control::Attack()
{
    auto& collider = Object().Need<engine::Collider>();
    co_await engine::Seconds(0.1f);
    collider.SetEnabled(true);
    co_await engine::Seconds(1.5f);
    collider.SetEnabled(false);
}

void Weapon1018Control::OnEnable() { Object().Need<engine::Collider>().SetEnabled(false); }
// The component can be disabled in a slow phase of AttackEffect, which would leave the speed at
// 0.2.
void Weapon1018Control::OnDisable() { Object().Need<Animator>().SetSpeed(1); }

}
