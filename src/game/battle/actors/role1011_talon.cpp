/*
 * Runs a hero who attacks with explosive missiles and heals himself when a hit leaves his HP low.
 * Fire sends single missiles through the main weapon, while ShootSuperBullet takes a finished hit
 * from its caller and adds effects that depend on a skill. ApplyDamage triggers SkillTakeEasy, and
 * m_AddHpCount, reset in OnShow, decides which HP limit counts next.
 */
#include "game/battle/actors/role1011_talon.h"

#include "game/battle/combat/weapon.h"
#include "game/battle/skills/hero/skills_1011_talon.h"
#include "game/core/asset_ids.h"
#include "game/core/enums/fighting.h"
#include "game/core/sounds.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/weapons.h"
#include "game/save/views/role_view.h"

namespace game {

constexpr GameSoundId LargeMissileBlastSound = 21104;
constexpr GameSoundId SandwichSound = 21106;

namespace {
const Name Atk{"Atk"};
}

enum Role1011::SkillId : int { SKILL_ID_THREE = 10113, SKILL_ID_FOUR = 10114, SKILL_ID_FIVE = 10115 };

void Role1011::OnShow(engine::EntityData& data)
{
    RoleBase::OnShow(data);
    m_AddHpCount = 0;
    if (Skills().HasSkill(SKILL_ID_FIVE))
        Init50PerSkill(SkillRow(SKILL_ID_FIVE), AttributeTypeEnum::ATTACK_MULTIPLE,
                       ReadSkill<Overtime>(*this).ExtraHpLimit.Share());
}

float Role1011::GetAddChipAttr(AttributeTypeEnum type, int skillId) const
{
    // Both the attribute and the skill must match; any other pair adds 0.
    const bool isLowHpSkill = type == AttributeTypeEnum::ATTACK_MULTIPLE && skillId == SKILL_ID_FIVE;
    return isLowHpSkill ? ReadSkill<Overtime>(*this).ExtraAttack.Share() : 0;
}

bool Role1011::Fire(TargetableObject& target)
{
    if (!RoleBase::Fire(target)) return false;
    const DRNewWeaponFeature& weapon = *VORoleInfo().WeaponInfo.WeaponFeature;
    // The weapon's Attack is a percentage: 150 becomes a share of 1.5 of the hero's attack.
    const Hit hit = MakeShotHit(ShareOf(weapon.Attack * 0.01, GetRoleData().Attack()));
    hit->DamageType = DamageType::BOOM;
    hit->BoomRaduis = ReadSkill<HandleWithCare>(*this).Range;
    MainWeapon()->ShootBullet(target, hit);
    AnimController().PlayAnimation(Atk, 0.1f);
    return true;
}

void Role1011::ShootSuperBullet(const TargetableObject* target, const Hit& hit, int missileId, int blastId,
                                bool isLast)
{
    Missile missile{.EffectId = missileId, .BlastId = blastId, .SoundId = LargeMissileBlastSound};
    if (Skills().HasSkill(SKILL_ID_FOUR)) {
        Skills().UsedSkill(SKILL_ID_FOUR);
        const auto rings = ReadSkill<ReturnToSender>(*this);
        // Each missile gets the ground residue, but the ring values stay at their defaults unless
        // it is the last of its salvo.
        missile.ResidueId = rings.Ground;
        if (isLast) {
            missile.MaxRings = rings.Marked;
            missile.RingRadius = rings.Reach;
            missile.RingDamage = rings.Burst;
        }
    }
    if (auto* launcher = dynamic_cast<Weapon10110*>(MainWeapon())) launcher->ShootSuperBullet(target, hit, missile);
    AnimController().PlayAnimation(Atk, 0.1f);
}

void Role1011::ApplyDamage(const Hit& hit)
{
    // Read before the damage lands, so a hit on a Talon who is already dead cannot heal him.
    const bool wasAlive = !IsDead();
    RoleBase::ApplyDamage(hit);
    if (wasAlive) SkillTakeEasy(); // the next step handles Talon's death: until then a sandwich can save him
}

void Role1011::SkillTakeEasy()
{
    if (!Skills().HasSkill(SKILL_ID_THREE) || !Skills().IsCanUsedSkill(SKILL_ID_THREE)) return;
    const auto lunch = ReadSkill<LunchBreak>(*this);
    const DRNewRoleSkill& row = SkillRow(SKILL_ID_THREE);
    // Indexed by the heals so far: after one heal, Second applies. Below skill level 3 the third
    // limit is 0, and after three heals the last entry is used. An HP ratio of 0 or more is not
    // below 0, so healing stops there.
    const float hpLimits[] = {lunch.First.Share(), lunch.Second.Share(),
                              row.SkillLevel >= 3 ? lunch.Third.Share() : 0, 0};
    if (HpRatio() >= hpLimits[std::min(m_AddHpCount, 3)]) return;
    ++m_AddHpCount;
    AddHP(lunch.Heal.Of(MaxHp()));
    AddGameEffect(GameEffects::Heal, 3);
    for (const int buff : row.SkillBuff) AddBuff(this, buff);
    PlayGameSound(SandwichSound);
}

}
