#pragma once
#include "engine/base/math.h"
#include "engine/base/pool.h"
#include "engine/base/ref.h"

#include <memory>
#include <vector>

namespace game {

class TargetableObject;
enum class DamageType;
enum class HitEffectType;

struct BuffData { // a buff that a hit or a skill adds to its target
    int BuffId = 0;
    engine::Ref<TargetableObject> Caster;
    float BuffTimeAdd = 0; // seconds added to the buff's normal duration
};
using BuffDatas = engine::PooledVector<BuffData>;

// One hit. The attacker fills it in; all shots and all targets of the attack may then share it, as a `Hit`.
// - A bullet sets HitEffectId when it is fired (BulletBase::OnShow).
// - HitAsShot and HitWithRelic change it for relics, HitAsShot also for the target's buffs. Later targets of the
//   same attack get the changed hit.
// - A target never changes it: ApplyDamage makes a copy for defence and shields.
struct DamageInfo {
    explicit DamageInfo(TargetableObject* attacker = nullptr) { SetAttackObject(attacker); }

    bool IsSecKill = false;      // true: kills the target immediately
    bool IgnoreDefenses = false; // true: ignores the defence of enemies, but not their shields
    int Damage = 0;              // damage before defence; in the target's copy: damage taken
    int EffectDamage = 0;        // replaces Damage if the hit's buff COLD_PURSUIT or WEAK_POINT_ATTACK applies
    game::DamageType DamageType = {};
    game::HitEffectType HitEffectType = {};
    engine::Vec3 AttackPoint; // point where the hit comes from; zero: the target's position
    float BoomRaduis = 0, BoomNearFarRatio = 0;
    float OtherTriggerHpRatio = 0, OtherAddDamagePercent = 0;
    int AddHp = 0;                // HP that the attacker gets when a shot hits
    float BackDis = 0, UpDis = 0; // metres that the target is pushed back and up
    int HitEffectId = 0;
    BuffDatas BuffList;
    float ObsDamageValue = 0; // damage to objects in the scene
    int PenetrateNumber = 0;  // number of targets that a shot can hit
    bool AddHitEffectToParent = false;
    float DelayedDamage = 0;      // seconds until an ordinary enemy takes the damage
    int SkillId = 0;              // above 0: the battle report adds the damage to this skill
    bool UsesTargetMarks = false; // true: marks on the target increase the damage
    // True if another hero has taken a part (shared) or all (parried) of the damage for the target. A hit can only be
    // shared or parried once.
    bool IsShared = false, IsParried = false;

    TargetableObject* AttackObject() const { return m_AttackObject.Get(); } // null: the attacker was removed
    void SetAttackObject(TargetableObject* attacker);
    engine::Vec3 AttackObjectPos() const { return m_AttackObjectPos; } // attacker's position when SetAttackObject ran
    int GetCritRate() const;
    int GetCritBoost() const;

    std::shared_ptr<DamageInfo> CopySelf() const; // returns a copy without values that only the first shot uses

private:
    engine::Ref<TargetableObject> m_AttackObject;
    engine::Vec3 m_AttackObjectPos;
};

using Hit = std::shared_ptr<DamageInfo>;
inline Hit MakeHit(TargetableObject* attacker = nullptr) { return engine::MakePooled<DamageInfo>(attacker); }

// Calculates the damage that a target takes: attack minus defence, plus a small random value, more for critical hits.
namespace DamageFormula {

int GetDamage(int attack, int critRate, int critBoost, int targetDefense, int targetCritResist, bool& isCrit);
int GetDamage(int attack, int critRate, int critBoost, int targetDefense, int targetCritResist);
int GetNormalDamage(int attack, int targetDefense);
int GetFloatDamage(); // returns a random number from 0 to 5, which is added to the damage
int GetCritDamage(int normalDamage, int critBoost, int targetCritResist);

}

}
