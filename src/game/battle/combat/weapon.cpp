/*
 * Turns a hero's decision to attack into bullets, muzzle flashes and sounds. OnShow stores the
 * WeaponData that other methods read, so it has to run before them. The usual path takes a named
 * WeaponShot from the weapon's object, lets ShootAimed turn the weapon to the yaw from YawTo, and
 * ends in Shoot, which fills the bullet's data and shows it as an entity. The line shot, the
 * missiles, the toy bombs and the beam fill their data themselves. The hit is passed along to the
 * bullet; no damage is dealt here.
 */
#include "game/battle/combat/weapon.h"

#include "engine/base/random.h"
#include "engine/motion/animator.h"
#include "engine/world/navigation.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/bombs.h"
#include "game/battle/combat/bullet.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/line_bullets.h"
#include "game/battle/combat/missile.h"
#include "game/battle/combat/skill_manager.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/core/enums/fighting.h"
#include "game/core/exact_share.h"
#include "game/core/sounds.h"
#include "game/data/rows/weapons.h"
#include "game/save/views/role_view.h"

#include <cmath>

namespace game {

// Ids of effects and sounds that the code below names directly instead of reading them from a
// WeaponShot.
constexpr GameEffectId HeavyBoltEffect = 100110;
constexpr GameEffectId CartridgeEffect = 100808;
constexpr GameEffectId MissileEffect = 101101;
constexpr GameEffectId MissileFlashEffect = 101102;
constexpr GameEffectId MissileBlastEffect = 101103;
constexpr GameEffectId SalvoFlashEffect = 101106;
constexpr GameEffectId SalvoSmokeEffect = 101108;
constexpr GameEffectId BurningToyEffect = 101714;
constexpr GameSoundId MissileSound = 21101;
constexpr GameSoundId MissileBlastSound = 21102;
constexpr GameSoundId SalvoSound = 21103;

using engine::SceneObject;

// VOWeaponInfo points into the role but shares ownership of the whole role, so the weapon's info
// stays valid as long as this data holds it. Role id 1001 with index 0 gives the class name
// "Weapon10010".
WeaponData::WeaponData(const std::shared_ptr<const VONewRoleInfo>& role, int weaponIndex)
    : SceneEntityData(role->WeaponInfo.WeaponId), VOWeaponInfo(role, &role->WeaponInfo),
      ClassName(Format("Weapon{0}{1}", role->RoleId, weaponIndex))
{
    // at() throws for an index without an asset. A negative index becomes a huge size_t and throws
    // as well.
    AssetName = Format("Weapon/Weapon{0}", VOWeaponInfo->WeaponAssetId.at(size_t(weaponIndex)));
}

SceneObject& WeaponBase::RequireChild(const char* name) const
{
    SceneObject* point = Object().Find(name);
    // Fail has to leave the method by throwing, because the next line dereferences the pointer.
    if (!point) engine::Fail("{0} has no child \"{1}\"", Object().Name(), name);
    return *point;
}

void WeaponBase::OnShow(engine::EntityData& data)
{
    SceneEntity::OnShow(data);
    // The cast throws if the entity is shown with another kind of data. The qualified name is
    // needed because the method WeaponData() hides the class of that name here. The pointer does
    // not own the data.
    m_WeaponData = &dynamic_cast<game::WeaponData&>(data);
    if (engine::Entity* hero = m_WeaponData->ParentEntity.Get())
        The<engine::Entities>().Attach(*this, *hero, m_WeaponData->ParentTransform);
}

void WeaponShot::Fields(engine::Archive& a)
{
    a("EffectId", EffectId)("LifeTime", LifeTime)("Speed", Speed)("FollowDistance", FollowDistance);
    a("HitEffectId", HitEffectId)("PenetrateNumber", PenetrateNumber);
    a("FlashEffectId", FlashEffectId)("IsFlashFree", IsFlashFree)("SoundIds", SoundIds);
}

// The result refers to the entry inside the component, so it must not be kept longer than the
// weapon's object.
const WeaponShot& WeaponBase::Shot(const std::string& name) const
{
    const auto* shots = Object().Get<WeaponShots>();
    const WeaponShot* shot = shots ? shots->Shots.Find(name) : nullptr;
    if (!shot) engine::Fail("{0} has no shot {1}", Object().Name(), name);
    return *shot;
}

void WeaponBase::OnAttachTo(engine::Entity& parent)
{
    SceneEntity::OnAttachTo(parent);
    // With zero position and rotation, the weapon takes exactly the place and direction of the
    // object it hangs on.
    Object().SetLocalPosition({});
    Object().SetLocalRotation({});
}

void WeaponBase::Shoot(const WeaponShot& shot, float yaw, TargetableObject& target, const Hit& damage) const
{
    auto bullet = engine::MakePooled<BulletNormalData>(shot.EffectId);
    const Vec3 muzzle = FirePoint().Position(), body = Parent()->Object().Position();
    bullet->LifeTime = shot.LifeTime;
    bullet->Speed = shot.Speed;
    bullet->FollowDistance = shot.FollowDistance;
    bullet->BackwardReach = Distance(muzzle.Horizontal(), body.Horizontal());
    // Near the target the bullet starts on the line from the body along `yaw`, as far from the
    // body as the muzzle is and at the muzzle's height. With a muzzle 0.5 m to the side, the start
    // moves to 0.5 m in front of the body. `yaw` should therefore come from YawTo, which switches
    // its origin by the same test.
    bullet->Position = IsVeryClose(target) ? Vec3{body.X, muzzle.Y, body.Z} +
                                                 engine::Euler(0, yaw, 0) * engine::Forward * bullet->BackwardReach
                                           : muzzle;
    bullet->Angle = yaw;
    bullet->Damage = damage;
    bullet->TargetMask = Constant::Layer::MonsterLayerMask;
    bullet->HitEffectId = shot.HitEffectId;
    bullet->PenetrateNumber = shot.PenetrateNumber > 0 ? shot.PenetrateNumber : damage->PenetrateNumber;
    bullet->TargetPosition = target.Object().Position();
    bullet->Target = &target;
    The<engine::Entities>().Show<BulletEntity>(bullet);
}

// A flash that follows becomes a child of the fire point; otherwise it stays where the muzzle was
// at this moment. The const_cast is there because a parent has to be a mutable entity.
void WeaponBase::ShowFlash(int effectId, const Quat& rotation, bool follows) const
{
    auto flash = engine::MakePooled<GameEffectData>(effectId);
    flash->Position = FirePoint().Position();
    flash->Rotation = rotation;
    flash->LifeTime = 1;
    if (follows) flash->SetParent(const_cast<WeaponBase&>(*this), &FirePoint());
    The<EffectManager>().AddGameEffect(flash);
}

void WeaponBase::ShowFlash(int effectId, SceneObject& point) const
{
    The<EffectManager>().AddGameEffect(effectId, 1, const_cast<WeaponBase&>(*this), &point);
}

// True for targets within 2 m. The muzzle is beside the hero's body, so shots from there would miss them. Shots at
// these targets start at the body instead.
bool WeaponBase::IsVeryClose(const TargetableObject& target) const
{
    // Only the horizontal distance counts, so a target far above or below can still be very close.
    return Distance(target.Object().Position().Horizontal(), Parent()->Object().Position().Horizontal()) < 2;
}

float WeaponBase::YawTo(const TargetableObject& target) const
{
    // Must use the same origin as Shoot. With a target 1 m ahead of the body and a muzzle 0.5 m to
    // the side, a yaw measured from the muzzle would be about 27° off for a bullet that starts in
    // front of the body.
    const SceneObject& from = IsVeryClose(target) ? Parent()->Object() : FirePoint();
    return engine::Yaw(target.Object().Position() - from.Position());
}

void WeaponBase::ShootAimed(const WeaponShot& shot, TargetableObject& target, const Hit& damage) const
{
    const Vec3 muzzle = engine::EulerAngles(FirePoint().Rotation());
    const float yaw = YawTo(target);
    // Only the yaw changes; pitch and roll are those that the fire point had before the turn.
    // Shoot and ShowFlash come afterwards because they read the fire point again and so use its
    // place after the turn. A weapon that shoots this way needs the children "Turn" and "Fire".
    RequireChild("Turn").SetRotation(engine::Euler(muzzle.X, yaw, muzzle.Z));
    Shoot(shot, yaw, target, damage);
    if (shot.FlashEffectId > 0) {
        const auto* hero = dynamic_cast<const RoleBase*>(Parent());
        ShowFlash(shot.FlashEffectId, engine::LookRotation(FirePoint().Forward()),
                  !shot.IsFlashFree || (hero && hero->IsMoving()));
    }
    if (!shot.SoundIds.empty()) PlayGameSoundRandom(shot.SoundIds);
}

void Weapon10010::ShootBullet(TargetableObject& target, const Hit& damage, int number)
{
    const WeaponShot& bolt = Shot("Bolt");
    const float yaw = YawTo(target);
    // A single bolt goes straight ahead. It is handled apart because the fan below would divide by
    // zero.
    if (number == 1) return Shoot(bolt, yaw, target, damage);
    // The fan starts 5° to one side and proceeds in whole degrees, as the division is between
    // integers. Three bolts have a step of 5 and fly at -5, 0 and 5; four have a step of 3 and fly
    // at -5, -2, 1 and 4. With a number of 0 nothing is shot.
    for (int i = 0; i < number; ++i) Shoot(bolt, yaw - 5 + float(10 / (number - 1) * i), target, damage);
}

void Weapon10010::ShootSuperBullet(TargetableObject& target, const Hit& damage)
{
    // Calls Shoot directly, so the weapon does not turn and the shot's own flash and sounds are
    // not used; the effect below takes the place of the flash.
    Shoot(Shot("HeavyBolt"), YawTo(target), target, damage);
    The<EffectManager>().AddGameEffect(HeavyBoltEffect, 1, Object().Position(), FirePoint().Rotation());
}

void Weapon10020::ShootBullet(TargetableObject& target, const Hit& damage, int)
{
    // This changes the caller's hit itself, not a copy, so everything that shares the hit gets the
    // blood effect. The number of bullets is ignored.
    damage->HitEffectId = GameEffects::BloodHit;
    ShootAimed(Shot("Round"), target, damage);
}

bool Weapon10050::ShootBullet(TargetableObject&, const Hit&)
{
    if (!Object().IsActive()) return false;
    m_Scope.After(0.6f, [] { PlayGameSound(GameSounds::SpringIsWound); });
    return true;
}

bool Weapon10060::ShootBullet(TargetableObject& target, const Hit& damage)
{
    // Indexed by the number of stars: 1 and 2 share a spark, as do 3 and 4. Negative values use
    // entry 0, and so do values above 5, which keeps the index inside the table.
    static const std::string sparks[] = {"Spark", "Spark1", "Spark1", "Spark3", "Spark3", "Spark5"};
    const int star = WeaponData().VOWeaponInfo->WeaponStar;
    ShootAimed(Shot(sparks[star > 5 ? 0 : std::max(star, 0)]), target, damage);
    return true;
}

void Weapon10060::ShootSuperBullet(TargetableObject& target, const Hit& damage)
{
    ShootAimed(Shot("Star"), target, damage);
}

bool Weapon10070::ShootBullet(TargetableObject& target, const Hit& damage)
{
    ShootAimed(Shot("Round"), target, damage);
    return true;
}

void Weapon10070::ShowLineBullet(TargetableObject& target, const Hit& damage)
{
    const WeaponShot& shot = Shot("Line");
    const Vec3 from = FirePoint().Position(), goal = target.Object().Position();
    auto line = engine::MakePooled<BulletNormalData>(shot.EffectId);
    line->Position = from;
    // The line runs at the muzzle's height. Its end is the target's place moved 50 m along the
    // direction in which the hero's turning part faces, so WeaponRole must still exist here.
    line->TargetPosition = Vec3{goal.X, from.Y, goal.Z} + WeaponData().WeaponRole->Forward() * 50;
    line->LifeTime = shot.LifeTime;
    line->Angle = YawTo(target);
    line->Damage = damage;
    line->TargetMask = Constant::Layer::MonsterLayerMask;
    line->HitEffectId = shot.HitEffectId;
    line->PenetrateNumber = damage->PenetrateNumber;
    line->Target = &target;
    The<engine::Entities>().Show<BulletLinePenetrate>(line);
}

void Weapon10080::SwitchCrazyWeapon(bool isCrazy)
{
    m_IsMachineGun = isCrazy;
    const std::string& assetName = WeaponData().AssetName.Text(); // for example "Weapon/Weapon100803" at three stars
    // Takes the part after the slash, here "Weapon100803". A name without a slash is used whole,
    // because npos + 1 is 0.
    Object().Need<engine::Animator>().SetModel(isCrazy ? "Weapon10080_2" : assetName.substr(assetName.find('/') + 1));
}

bool Weapon10080::IsCanShootBullet(const TargetableObject& target) const
{
    const Vec3 offset = (target.Object().Position() - FirePoint().Position()).Horizontal();
    // Both tests ignore height. The angle may be up to 10° to either side of the muzzle's
    // direction, and below 2 m it does not matter.
    return engine::Length(offset) < 2 ||
           std::abs(engine::SignedAngle(FirePoint().Forward().Horizontal(), offset, engine::Up)) < 10;
}

bool Weapon10080::ShootBullet(TargetableObject& target, const Hit& damage)
{
    if (!m_IsMachineGun)
        ShootAimed(Shot("Round"), target, damage);
    else
        m_Scope.Run([this, aim = Ref<TargetableObject>(&target), damage] { return MultiShoot(aim, damage); });
    return true;
}

Routine Weapon10080::MultiShoot(Ref<TargetableObject> target, Hit damage)
{
    constexpr int Bullets = 4;
    constexpr float Share = 0.88f, Spread = 6; // share of the damage per bullet; degrees to either side
    const WeaponShot& shot = Shot("Burst");
    PlayGameSoundRandom(shot.SoundIds);
    // Fires one bullet per step. The burst ends early if the target disappears or the weapon
    // switches back to its normal form.
    for (int i = 0; i < Bullets && target && m_IsMachineGun; ++i) {
        // Each bullet needs its own copy; otherwise the share would be applied again to a hit
        // already reduced. A hit of 100 gives about 88 per bullet, or roughly 3.5 times the hit if
        // all four strike.
        const Hit hit = damage->CopySelf();
        hit->Damage = ShareOf(Share, hit->Damage);
        hit->DamageType = DamageType::MACHINEGUN;
        Shoot(shot, YawTo(*target) + The<engine::Random>().Float(-Spread, Spread), *target, hit);
        ShowFlash(shot.FlashEffectId, engine::LookRotation(FirePoint().Forward()));
        The<EffectManager>().AddGameEffect(CartridgeEffect, 2, Object().Position(), Object().Rotation());
        co_await NextStep{};
    }
}

bool Weapon10090::ShootBullet(TargetableObject& target, const Hit& damage)
{
    ShootAimed(Shot("Round"), target, damage);
    return true;
}

void Weapon10090::ShootSuperBullet(TargetableObject& target, const Hit& damage)
{
    ShootAimed(Shot("SuperRound"), target, damage);
}

bool Weapon10100::ShootBullet(TargetableObject& target, const Hit& damage)
{
    ShootAimed(Shot("Light"), target, damage);
    return true;
}

void Weapon10100::ShootSuperBullet(TargetableObject& target, const Hit& damage)
{
    ShootAimed(Shot("StrongLight"), target, damage);
}

bool Weapon10110::ShootBullet(TargetableObject& target, const Hit& damage)
{
    ShowFlash(MissileFlashEffect, FirePoint().Rotation());
    // The fields left out stay 0, so a normal missile has no residue and no rings.
    ShowBullet(&target, damage,
               {.EffectId = MissileEffect, .BlastId = MissileBlastEffect, .SoundId = MissileBlastSound});
    PlayGameSound(MissileSound);
    return true;
}

void Weapon10110::ShootSuperBullet(const TargetableObject* target, const Hit& damage, const Missile& missile)
{
    ShowFlash(SalvoFlashEffect, FirePoint().Rotation());
    ShowFlash(SalvoSmokeEffect, RequireChild("Effect_1"));
    ShowBullet(target, damage, missile);
    PlayGameSound(SalvoSound);
}

void Weapon10110::ShowBullet(const TargetableObject* target, const Hit& damage, const Missile& missile)
{
    // Without a target the missile flies to where the last one was. If there has never been a
    // target, no bullet is created.
    if (target) m_LastPosition = target->Object().Position();
    if (!m_LastPosition) return;
    auto bullet = engine::MakePooled<Bullet1011SuperlBombData>(missile.EffectId);
    bullet->Position = FirePoint().Position();
    // The goal is raised or lowered to the muzzle's height, so the flight is level.
    bullet->TargetPosition = {m_LastPosition->X, bullet->Position.Y, m_LastPosition->Z};
    bullet->LifeTime = 3;
    bullet->Speed = 0.4f;
    bullet->Angle = engine::Yaw(bullet->TargetPosition - bullet->Position);
    bullet->Damage = damage;
    bullet->TargetMask = Constant::Layer::MonsterLayerMask;
    bullet->BombRange = damage->BoomRaduis;
    bullet->BombEffectId = missile.BlastId;
    bullet->BombSoundId = missile.SoundId;
    bullet->MaxFlyDistance = 20;
    bullet->ResidueId = missile.ResidueId;
    bullet->FollowDistance = WeaponData().VOWeaponInfo->WeaponFeature->Range;
    bullet->Target = const_cast<TargetableObject*>(target);
    bullet->MaxBombEnemy = missile.MaxRings;
    bullet->BombRadius = missile.RingRadius;
    bullet->BombDamadge = missile.RingDamage;
    The<engine::Entities>().Show<BulletBomb>(bullet);
}

void Weapon10170::PutBombLater(const Hit& damage)
{
    m_Scope.After(0.6f, [this, damage] { PutBomb(damage); });
}

void Weapon10170::PutBomb(const Hit& damage)
{
    constexpr int Tantrum = 10175;
    const TargetableObject* hero = damage->AttackObject();
    const SceneObject* model = WeaponData().WeaponRole.Get();
    // The hero or the model may have disappeared during the 0.6 s since PutBombLater.
    if (!hero || !model) return;
    const Vec3 position = model->Position() + model->Forward();
    // No toy is placed where there is no walkable ground within 0.1 m, for example when the hero
    // faces a wall.
    if (!The<engine::Navigation>().Nearest(position, 0.1f)) return;
    // Needs both the skill and less than half of the health; at exactly half the toy does not
    // burn.
    const bool isBurning = hero->HpRatio() < 0.5f && hero->Skills().HasSkill(Tantrum);
    auto toy = engine::MakePooled<BulletNormalData>(isBurning ? BurningToyEffect : GameEffects::Toy);
    toy->Position = position;
    toy->Scale = Vec3{1, 1, 1} * 0.6f;
    toy->LifeTime = 20;
    toy->Angle = engine::Yaw(model->Forward()) + 45;
    toy->Damage = damage;
    toy->TargetMask = Constant::Layer::MonsterLayerMask;
    toy->BombRange = damage->BoomRaduis;
    toy->BombEffectId = GameEffects::ToyBlast;
    toy->BombSoundId = GameSounds::ToyBlast;
    // An attacker that keeps a list of its bombs gets the id and place of the toy; for others this
    // step is skipped.
    if (auto* owner = dynamic_cast<IBombOwner*>(damage->AttackObject())) owner->Bombs.push_back({toy->Id, position});
    The<engine::Entities>().Show<Bomb>(toy);
    PlayGameSound(GameSounds::SpringIsWound);
}

void Weapon10180::OnShow(engine::EntityData& data)
{
    WeaponBase::OnShow(data);
    // The glow starts switched off, whatever state the object's child was in.
    ShowEffect(false);
}

void Weapon10180::ShowEffect(bool isShown) { RequireChild("Effect").SetActive(isShown); }

bool Weapon10190::ShootBullet(TargetableObject& target, const Hit& damage)
{
    const WeaponShot& shot = Shot("Beam");
    auto beam = engine::MakePooled<BulletLineRenderData>(shot.EffectId);
    beam->Position = FirePoint().Position();
    beam->LifeTime = shot.LifeTime;
    beam->Damage = damage;
    // The beam gets the fire point itself besides its present position, and the target as an
    // object, so both ends are known to it as objects and not just as fixed points.
    beam->GunFireTransform = &FirePoint();
    beam->DamageEffectId = shot.HitEffectId;
    beam->Target = &target;
    The<engine::Entities>().Show<BulletLineRender>(beam);
    ShowFlash(shot.FlashEffectId, FirePoint().Rotation());
    PlayGameSoundRandom(shot.SoundIds);
    return true;
}

}
