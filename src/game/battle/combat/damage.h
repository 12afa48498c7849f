#pragma once
#include "engine/base/living.h"
#include "engine/base/math.h"
#include "engine/base/pool.h"

#include <memory>
#include <vector>

namespace game {

class TargetableObject;
enum class DamageType;
enum class HitEffectType;

struct BuffData { // a buff that a hit or a skill asks for
    int BuffId = 0;
    engine::Ref<TargetableObject> Caster;
    float BuffTimeAdd = 0; // seconds beyond the row's
};
using BuffDatas = engine::PooledVector<BuffData>;

// One hit. The attacker fills it in; all shots and all targets of the attack may then share it, as a `Hit`.
// - A bullet sets HitEffectId when it is fired (BulletBase::OnShow).
// - HitAsShot and Strike (burst.h) change it for relics, HitAsShot also for the target's buffs. Later targets of the
//   same attack get the changed hit.
// - A target never changes it: ApplyDamage makes a copy for defence and shields.
struct DamageInfo {
    explicit DamageInfo(TargetableObject* attacker = nullptr) { SetAttackObject(attacker); }

    bool IsSecKill = false;      // kills outright
    bool IgnoreDefenses = false; // enemies take it unchanged; shields still absorb
    int Damage = 0;              // raw; then what was taken
    int EffectDamage = 0;        // in its place when a buff condition of the shot is met
    game::DamageType DamageType = {};
    game::HitEffectType HitEffectType = {};
    engine::Vec3 AttackPoint; // zero: the target's own place
    float BoomRaduis = 0, BoomNearFarRatio = 0;
    float OtherTriggerHpRatio = 0, OtherAddDamagePercent = 0;
    int AddHp = 0;                // for the attacker, when a shot lands
    float BackDis = 0, UpDis = 0; // pushed back, thrown up
    int HitEffectId = 0;
    BuffDatas BuffList;
    float ObsDamageValue = 0; // to things of the scene
    int PenetrateNumber = 0;  // targets that a shot may still pass through
    bool AddHitEffectToParent = false;
    float DelayedDamage = 0; // seconds until an ordinary enemy feels it
    int SkillId = 0;         // above 0: told to the damage report
    bool AsksTarget = false; // what its target bears, as marks, makes it worse
    // Somebody has taken a share of it, or all of it, for another: nobody does that twice.
    bool IsShared = false, IsParried = false;

    TargetableObject* AttackObject() const { return m_AttackObject.Get(); } // none when it is gone
    void SetAttackObject(TargetableObject* attacker);
    engine::Vec3 AttackObjectPos() const { return m_AttackObjectPos; } // where it stood when it was set
    int GetCritRate() const;
    int GetCritBoost() const;

    std::shared_ptr<DamageInfo> CopySelf() const; // without what only the shot itself reads

private:
    engine::Ref<TargetableObject> m_AttackObject;
    engine::Vec3 m_AttackObjectPos;
};

using Hit = std::shared_ptr<DamageInfo>;
inline Hit MakeHit(TargetableObject* attacker = nullptr) { return engine::MakePooled<DamageInfo>(attacker); }

// What arrives of a hit: a small spread, defence, luck.
namespace DamageFormula {

int GetDamage(int attack, int critRate, int critBoost, int targetDefense, int targetCritResist, bool& isCrit);
int GetDamage(int attack, int critRate, int critBoost, int targetDefense, int targetCritResist);
int GetNormalDamage(int attack, int targetDefense);
int GetFloatDamage(); // 0 to 5
int GetCritDamage(int normalDamage, int critBoost, int targetCritResist);

}

}
