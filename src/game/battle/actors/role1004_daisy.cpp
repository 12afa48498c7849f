/*
 * Runs the hero with the frost gun, who shoots single cones or fans of snowflakes, depending on
 * the state of the gun. The gun arrives through OnAttached, and without it Fire does nothing more
 * than the base class. SetDamage and FreezeBuffs build the freezing hits of both kinds of shot.
 * Apart from the shots, OnUpdate checks in each step whether the team shield or a trap is ready.
 * The sound of the gun runs from the first shot until StopAttack.
 */
#include "game/battle/actors/role1004_daisy.h"

#include "game/battle/combat/bombs.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/frost_gun.h"
#include "game/battle/combat/shields.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/population/role_events.h"
#include "game/battle/skills/hero/skills_1004_daisy.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/core/sounds.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/weapons.h"
#include "game/save/views/role_view.h"

namespace game {

constexpr GameEffectId SnowflakeEffect = 100407;
constexpr GameEffectId SnowflakeBlastEffect = 100409;
constexpr GameEffectId WetFloorEffect = 100410;
constexpr GameEffectId WetFloorFreezesEffect = 100411;
constexpr GameSoundId FrostGunSound = 20401;
constexpr GameSoundId IceShieldSound = 20404;
constexpr GameSoundId ConeSound = 20408;

namespace {
constexpr float InstantTurnSpeed = 10000; // Daisy turns without delay
constexpr float FanTurnSpeed = 3;         // slow, so that the fan of snowflakes sweeps sideways
}

void Role1004::OnShow(engine::EntityData& data)
{
    RoleBase::OnShow(data);
    // 0 means that no gun sound is running, so the next shot starts one.
    m_FireSoundSerialId = 0;
}

void Role1004::OnAttached(engine::Entity& child)
{
    RoleBase::OnAttached(child);
    // Other attached entities give null here and are left to the base class.
    auto* gun = dynamic_cast<Weapon10040*>(&child);
    if (!gun) return;
    m_Gun = gun;
    const auto numbers = ReadSkill<ThreeScoops>(*this);
    gun->SetAttackData(numbers.Cones, numbers.Fan);
}

void Role1004::OnUpdate(float elapsed, float realElapsed)
{
    RoleBase::OnUpdate(elapsed, realElapsed);
    if (IsDead() || !IsActive()) return;
    // Set anew in each step, because the gun can change between cones and fans during an attack.
    // Without a gun, or when she is not attacking, she turns at once.
    MotionController().SetRotateSpeed(IsAttacking() && m_Gun && m_Gun->IsFanning() ? FanTurnSpeed : InstantTurnSpeed);
    if (Skills().IsCanUsedSkill(Igloo::Skill)) ShieldAll();
    if (Skills().IsCanUsedSkill(WetFloor::Skill)) LeaveTrap();
}

// ---- Shots

BuffDatas Role1004::FreezeBuffs(std::span<const int> buffs, float extraSeconds) const
{
    // The buffs name Daisy as their source through a pointer that is not const, while this method
    // is const.
    auto* self = const_cast<Role1004*>(this);
    BuffDatas all = BuffUtility::GetBuffDataList(buffs, self);
    if (Skills().HasSkill(SecondWinter::Skill)) {
        extraSeconds += ReadSkill<SecondWinter>(*this).Longer;
        const Ints& own = SkillRow(SecondWinter::Skill).SkillBuff;
        if (!own.empty()) all.push_back({own.front(), self, 0});
    }
    // Comes after the buff of SecondWinter is appended, so that one is extended too. The value is
    // set, not added: with 1 extra second and 2 from the skill, each buff gets 3.
    for (BuffData& buff : all) buff.BuffTimeAdd = extraSeconds;
    return all;
}

Hit Role1004::SetDamage(int damage)
{
    const Hit hit = MakeHit(this);
    hit->Damage = damage;
    hit->AttackPoint = Object().Position();
    hit->DamageType = DamageType::NORMAL_FROZEN;
    Bonuses().ProWeaponSkill4(*hit);
    // The freezing buffs come from ThreeScoops, for single cones and snowflakes alike.
    hit->BuffList = FreezeBuffs(SkillRow(ThreeScoops::Skill).SkillBuff);
    return hit;
}

bool Role1004::Fire(TargetableObject& target)
{
    if (!RoleBase::Fire(target) || !m_Gun) return false;
    // Starts the sound once per attack, not once per shot; the stored number lets StopAttack end
    // it.
    if (m_FireSoundSerialId == 0) m_FireSoundSerialId = PlayGameSound(FrostGunSound, &Object());
    AnimController().FireTrigger();
    if (m_Gun->IsFanning())
        ShootFan(target);
    else
        m_Gun->ShootBullet(
            target, SetDamage(ShareOf(VORoleInfo().WeaponInfo.WeaponFeature->Attack * 0.01, GetRoleData().Attack())));
    return true;
}

void Role1004::ShootFan(TargetableObject& target)
{
    const Hit hit = SetDamage(GetRoleData().Attack());
    // The super bullet gets its own copy of the hit, apart from the one that the snowflakes are
    // given.
    if (!m_Gun->HasFog()) m_Gun->ShootSuperBullet(target, hit->CopySelf());
    const engine::SceneObject& model = GetRoleAngleGameObj();
    const int count = ReadSkill<ThreeScoops>(*this).Bullets;
    // Snowflakes are 20 degrees apart, or closer if they would go round more than a full circle: 5
    // keep 20, while 24 get 360 / 24 = 15. The lower limit of 1 prevents a division by zero.
    const float step = std::min(20.f, 360.f / float(std::max(count, 1)));
    for (int i = 0; i < count; ++i) {
        auto flake = engine::MakePooled<BulletNormalData>(SnowflakeEffect);
        flake->Position = Object().Position() + model.Forward() * 0.5f + engine::Up * 1.2f;
        flake->LifeTime = 2;
        flake->Speed = 0.4f;
        // Centres the fan on the direction of the model. With 5 snowflakes and a step of 20, the
        // offsets are -40, -20, 0, 20 and 40.
        flake->Angle = engine::Yaw(model.Forward()) + step * (float(i) - float(count - 1) / 2);
        flake->Damage = hit;
        flake->BombEffectId = SnowflakeBlastEffect;
        flake->TargetMask = Constant::Layer::MonsterLayerMask;
        flake->HitEffectId = GameEffects::BulletHit;
        The<engine::Entities>().Show<BulletFollow>(flake);
    }
    PlayGameSound(ConeSound);
}

void Role1004::StopAttack()
{
    RoleBase::StopAttack();
    // Clears the number while passing it on, so that the next attack starts the sound again.
    StopSound(std::exchange(m_FireSoundSerialId, 0));
}

// ---- Automatic skills

void Role1004::ShieldAll()
{
    const auto numbers = ReadSkill<Igloo>(*this);
    // The skill's value raises a base limit of one half: with a share of 0.1, Daisy must be below
    // 60% of her HP. This check comes before UsedSkill, so waiting does not use up the skill.
    if (HpRatio() >= numbers.ExtraHpLimit.Share() + 0.5f) return;
    Skills().UsedSkill(Igloo::Skill);
    ShieldData shield;
    shield.type = ShieldTypeEnum::FROST;
    shield.number = int(numbers.Shield.Value); // percent of each hero's maximum HP
    shield.damage = MakeHit(this);
    shield.damage->Damage = DamageOf<Igloo>(*this);
    shield.damage->BoomRaduis = numbers.Range;
    shield.damage->BuffList = FreezeBuffs(SkillRow(ThreeScoops::Skill).SkillBuff);
    The<BattleManager>().BattleRoleGroup().AllRoleAddShield(shield);
    PlayGameSound(IceShieldSound);
}

void Role1004::LeaveTrap()
{
    const auto numbers = ReadSkill<WetFloor>(*this);
    const DRNewRoleSkill& row = SkillRow(WetFloor::Skill);
    engine::Fire(BattleRoleStartUseSkill2EventArgs{Id(), GetRoleData().TypeId, WetFloor::Skill, nullptr});
    Skills().UsedSkill(WetFloor::Skill);
    const Hit hit = MakeHit(this);
    hit->Damage = DamageOf<WetFloor>(*this);
    hit->AttackPoint = Object().Position();
    hit->DamageType = DamageType::BOOM;
    hit->PenetrateNumber = 1;
    hit->BoomRaduis = numbers.Range;
    hit->BuffList = BuffUtility::GetBuffDataList(row.SkillBuff, this);
    // Sets the trap's own extra time. FreezeBuffs is not involved, so SecondWinter does not change
    // these buffs.
    for (BuffData& buff : hit->BuffList) buff.BuffTimeAdd = numbers.ExtraSeconds;
    auto trap = engine::MakePooled<BulletNormalData>(WetFloorEffect);
    trap->Position = Object().Position();
    trap->LifeTime = numbers.Lies;
    trap->Angle = engine::Yaw(Object().Forward()) + 45;
    trap->Damage = hit;
    trap->TargetMask = Constant::Layer::MonsterLayerMask;
    trap->BombRange = numbers.Range;
    trap->BombEffectId = WetFloorFreezesEffect;
    // Scales the blast effect with the real range: if the row says 2 and the skill now reaches 4,
    // the effect is twice as large. SkillRange must not be 0.
    trap->BombEffectScale = Vec3{1, 1, 1} * (numbers.Range / row.SkillRange);
    trap->BombSoundId = GameSounds::ToyBlast;
    The<engine::Entities>().Show<Bomb>(trap);
}

}
