/*
 * Fills in the attacker's side of a hit and turns attack and defence values into a damage number.
 * Crit rate and boost are read from the attacker at the moment of the call, so they are 0 once it
 * has been removed.
 */
#include "game/battle/combat/damage.h"

#include "engine/base/random.h"
#include "engine/base/services.h"
#include "game/battle/actors/targetable_object.h"
#include "game/core/exact_share.h"

namespace game {

using engine::Random;
using engine::The;

void DamageInfo::SetAttackObject(TargetableObject* attacker)
{
    m_AttackObject = attacker;
    if (attacker) m_AttackObjectPos = attacker->Object().Position();
}

int DamageInfo::GetCritRate() const
{
    return AttackObject() ? int(AttackObject()->GetAttributes().GetCritRate()) : 0;
}
int DamageInfo::GetCritBoost() const
{
    return AttackObject() ? int(AttackObject()->GetAttributes().GetCritBoost()) : 0;
}

Hit DamageInfo::CopySelf() const
{
    Hit copy = engine::MakePooled<DamageInfo>(*this);
    // Cleared first because SetAttackObject leaves the position alone for a null attacker. The
    // copy thus holds the attacker's present position, or zero if it is gone.
    copy->m_AttackObjectPos = {};
    copy->SetAttackObject(AttackObject());
    copy->EffectDamage = 0;
    copy->HitEffectType = {};
    copy->OtherTriggerHpRatio = copy->OtherAddDamagePercent = copy->UpDis = 0;
    return copy;
}

int DamageFormula::GetFloatDamage() { return The<Random>().Int(0, 6); }
int DamageFormula::GetNormalDamage(int attack, int targetDefense) { return std::max(attack - targetDefense, 0); }

int DamageFormula::GetCritDamage(int normalDamage, int critBoost, int targetCritResist)
{
    // The multiplier never drops below 100 percent: boost 150 against resistance 20 gives 130
    // percent, but 110 against 40 still gives 100.
    return ShareOf(std::max(critBoost - targetCritResist, 100) * 0.01, normalDamage);
}

int DamageFormula::GetDamage(int attack, int critRate, int critBoost, int targetDefense, int targetCritResist,
                             bool& isCrit)
{
    // The random part is added before the critical multiplier, so a critical hit enlarges it too.
    const int base = GetFloatDamage() + GetNormalDamage(attack, targetDefense);
    isCrit = The<Random>().Percent(float(critRate));
    return isCrit ? GetCritDamage(base, critBoost, targetCritResist) : base;
}

int DamageFormula::GetDamage(int attack, int critRate, int critBoost, int targetDefense, int targetCritResist)
{
    bool isCrit = false;
    return GetDamage(attack, critRate, critBoost, targetDefense, targetCritResist, isCrit);
}

}
