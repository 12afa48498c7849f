/*
 * Runs a hero who chooses between three attacks. Fire counts attacks and, when enough have passed,
 * starts the special one, which sends out swords and then adds buffs and critical bonuses.
 * Otherwise a target within SwordReach gets a sword stroke and a farther one a pistol shot. The
 * attacks start their animation at once and do their damage after a short wait in m_Scope.
 * SetDamage builds the hits for all three.
 */
#include "game/battle/actors/role1009_jero.h"

#include "engine/draw/renderer.h"
#include "engine/motion/animator.h"
#include "game/battle/combat/blast.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/searches.h"
#include "game/battle/combat/weapon.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/skills/hero/skills_1009_jero.h"
#include "game/battle/skills/hero/swords.h"
#include "game/core/asset_ids.h"
#include "game/core/sounds.h"
#include "game/data/rows/fighters.h"
#include "game/data/rows/heroes.h"

namespace game {

constexpr GameEffectId SwordSweepEffect = 100905;
constexpr GameEffectId SwordHitEffect = 100918;
constexpr GameSoundId SwordWaveSound = 20907;
constexpr GameSoundId WarmedUpSound = 20909;

namespace {
constexpr float SwordReach = 4.5f;
}

enum Role1009::SkillId : int { SKILL_ID_THREE = 10093 };

void Role1009::OnShow(engine::EntityData& data)
{
    RoleBase::OnShow(data);
    m_AttackCount = m_NextStroke = 0;
    // Undoes any hiding left over from an earlier showing.
    ShowOrHideRole(true);
}

// The body only loses its renderer, so its object stays active, while the weapons are switched off
// as whole objects.
void Role1009::ShowOrHideRole(bool isShown)
{
    if (auto* body = GetRoleAngleGameObj().Get<engine::SkinnedRenderer>()) body->SetEnabled(isShown);
    for (const int index : {0, 1}) ShowOrHideWeapon(index, isShown);
}

void Role1009::ShowOrHideWeapon(int index, bool isShown)
{
    WeaponBase* weapon = index == 0 ? MainWeapon() : SecondaryWeapon();
    if (weapon) weapon->Object().SetActive(isShown);
}

bool Role1009::Fire(TargetableObject& target)
{
    if (!RoleBase::Fire(target)) return false;
    // The comparison is strict: with AttacksBetween at 4, four ordinary attacks pass and the fifth
    // is the special one.
    if (float(++m_AttackCount) > ReadSkill<Both>(*this).AttacksBetween) {
        m_AttackCount = 0;
        SpecilAttack();
    } else if (SecondaryWeapon() && SecondaryWeapon()->Object().IsActive() &&
               Distance(Object().Position(), target.Object().Position()) < SwordReach) {
        SwordAttack();
    } else {
        ShootAttack(target);
    }
    return true;
}

Hit Role1009::SetDamage(int damage)
{
    const Hit hit = MakeHit(this);
    hit->DamageType = DamageType::NORMAL;
    hit->Damage = damage;
    hit->HitEffectId = SwordHitEffect;
    hit->HitEffectType = HitEffectType::BODY;
    return hit;
}

// Modes 0 and 1 are the two sword strokes and 2 is the special attack. A shot ignores attackMode.
// The animator's values are set before the trigger, so that they already hold when it reacts.
void Role1009::FireTrigger(int attackMode, bool isShoot)
{
    static const Name shoots{"IsShoot"};
    AnimController().Animator()->Set(shoots, isShoot);
    if (!isShoot) AnimController().SetAttackMode(attackMode);
    AnimController().FireTrigger();
}

void Role1009::ShootAttack(TargetableObject& target)
{
    FireTrigger(0, true);
    m_Scope.After(0.01f, [this, aim = Ref<TargetableObject>(&target)] {
        // The attack value is read when the shot leaves. SwordAttack differs: its hit is built as
        // the stroke begins and carried through the wait.
        if (aim && MainWeapon()) MainWeapon()->ShootBullet(*aim, SetDamage(GetRoleData().Attack()));
    });
}

void Role1009::SwordAttack()
{
    FireTrigger(m_NextStroke, false);
    // The effects of the two strokes have neighbouring IDs, so stroke 1 uses 100906. A new base ID
    // needs its partner right after it.
    The<EffectManager>().AddGameEffect(SwordSweepEffect + m_NextStroke, 1, *this, &GetRoleAngleGameObj());
    static const std::vector<int> sounds{20901, 20902, 20903, 20904};
    PlayGameSoundRandom(sounds);
    m_Scope.After(0.25f, [this, hit = SetDamage(GetRoleData().Attack())] {
        // Position and direction are read as the blow lands, so a turn or a step during the wait
        // moves the sweep with him.
        const engine::SceneObject& model = GetRoleAngleGameObj();
        Sweep(Sector{model.Position(), model.Forward(), SwordReach, 160}, hit, {.OnlyValidTargets = true});
        // The side changes only after the blow: a stroke dropped during the wait is repeated from
        // the same side.
        m_NextStroke = 1 - m_NextStroke;
    });
}

void Role1009::SpecilAttack()
{
    FireTrigger(2, false);
    m_Scope.After(0.2f, [this] {
        // The order matters: the wave fixes its damage first, so the bonuses from TriggerSkill3
        // are added too late for that hit value.
        DoubleSwordAttack();
        TriggerSkill3();
    });
}

void Role1009::DoubleSwordAttack()
{
    const Vec3 position = Object().Position();
    // A boss comes first, and is sought with 9 instead of 5. Without either target he keeps his
    // direction, and the swords are sent all the same.
    const TargetableObject* target = SkillUtility::FindBossTarget(position, 9);
    if (!target) target = SkillUtility::FindMaxHitTarget(position, 5);
    if (target) TowardsTargetDirectly(target->Object().Position());
    Swordsmanship::Show(*this, SetDamage(DamageOf<Both>(*this)));
    PlayGameSound(SwordWaveSound);
}

void Role1009::TriggerSkill3()
{
    if (!Skills().HasSkill(SKILL_ID_THREE)) return;
    const auto numbers = ReadSkill<WarmedUp>(*this);
    for (const int id : SkillRow(SKILL_ID_THREE).SkillBuff) {
        const DRBuff* row = BuffUtility::FindBuffRow(id);
        // Only COMBAT_EXPERT is lengthened, and IDs without a row are skipped.
        if (row) AddBuff(this, id, row->BuffType == BuffType::COMBAT_EXPERT ? numbers.ExtraSeconds : 0);
    }
    if (const Buff* expert = Buffs().GetBuff(BuffType::COMBAT_EXPERT)) {
        // This repeats the lengthened time of the buff, so the critical bonuses end with it: 5
        // seconds and 2 extra give 7. Without the buff no bonus is added.
        const float seconds = expert->BaseData().BuffSec + numbers.ExtraSeconds;
        Bonuses().AddTemporarily(AttributeTypeEnum::CRIT_RATE, numbers.CritRate.Value, seconds);
        Bonuses().AddTemporarily(AttributeTypeEnum::CRIT_BOOST, numbers.CritBoost.Value, seconds);
    }
    PlayGameSound(WarmedUpSound);
}

}
