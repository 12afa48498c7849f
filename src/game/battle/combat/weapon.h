#pragma once
#include "game/battle/actors/scene_entity.h"
#include "game/battle/combat/damage.h"
#include "game/core/engine_names.h"
#include "game/core/entity_kinds.h"

#include <optional>

namespace game {

struct VONewRoleInfo;
struct VONewWeaponInfo;

class WeaponData : public SceneEntityData {
public:
    WeaponData(const std::shared_ptr<const VONewRoleInfo>& role, int weaponIndex);

    const std::shared_ptr<const VONewWeaponInfo> VOWeaponInfo;
    const std::string ClassName; // for example "Weapon10010"
    Ref<engine::Entity> ParentEntity;
    Ref<engine::SceneObject> ParentTransform; // the hand that holds the weapon
    Ref<engine::SceneObject> WeaponRole;      // part of the hero that turns; attack areas start there
    float AttackInterval = 0;                 // seconds between the hero's attacks
    int UserData = 0;                         // index of the weapon; 0: the hero's main weapon
};

// One kind of shot of a weapon. The weapon's object lists them by name in a WeaponShots component.
struct WeaponShot {
    int EffectId = 0;              // id of the effect that shows the bullet
    float LifeTime = 2, Speed = 1; // flight time in seconds; metres per step
    float FollowDistance = 0; // distance to the target in metres at which the bullet starts to follow it; 0: never
    int HitEffectId = 0;
    int PenetrateNumber = 1;   // number of targets that a bullet can hit; 0: uses DamageInfo::PenetrateNumber
    int FlashEffectId = 0;     // id of the effect at the muzzle
    bool IsFlashFree = false;  // true: the flash follows the muzzle only while the hero walks
    std::vector<int> SoundIds; // ids of sounds, of which one plays
    void Fields(engine::Archive& a);
};
class WeaponShots : public engine::Component {
public:
    engine::OrderedMap<std::string, WeaponShot> Shots;
    void Fields(engine::Archive& a) override { a("Shots", Shots); }
};

// Base class of the heroes' weapons. The hero decides when to shoot at which target and creates the hit. The weapon
// creates the bullets, the flash and the sound.
class WeaponBase : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Weapon;

    game::WeaponData& WeaponData() const { return *m_WeaponData; }

    virtual void ShootBullet(TargetableObject& target, const Hit& damage, int number) {}
    virtual bool ShootBullet(TargetableObject& target, const Hit& damage) { return true; } // false: no shot was fired
    virtual void ShootSuperBullet(TargetableObject& target, const Hit& damage) {}
    virtual void StopAttack() {}

protected:
    const WeaponShot& Shot(const std::string& name) const; // returns the shot with this name; throws if it is missing
    // Turns the child "Turn" towards the target and shoots, with flash and sound.
    void ShootAimed(const WeaponShot& shot, TargetableObject& target, const Hit& damage) const;
    // Shoots from the muzzle in the direction `yaw` (degrees), without flash and sound.
    void Shoot(const WeaponShot& shot, float yaw, TargetableObject& target, const Hit& damage) const;
    void ShowFlash(int effectId, const Quat& rotation, bool follows = true) const; // shows a flash at the muzzle
    void ShowFlash(int effectId, engine::SceneObject& point) const;                // shows a flash at `point`
    bool IsVeryClose(const TargetableObject& target) const;
    float YawTo(const TargetableObject& target) const; // yaw of a shot at the target, in degrees
    // returns a child of the weapon; throws if it is missing
    engine::SceneObject& RequireChild(const char* name) const;
    engine::SceneObject& FirePoint() const { return RequireChild("Fire"); }

    void OnShow(engine::EntityData& data) override;
    void OnAttachTo(engine::Entity& parent) override;

private:
    game::WeaponData* m_WeaponData = nullptr;
};

class Weapon10010 : public WeaponBase { // a crossbow: fires a fan of bolts, or one heavy bolt
public:
    using WeaponBase::ShootBullet;
    void ShootBullet(TargetableObject& target, const Hit& damage, int number) override;
    void ShootSuperBullet(TargetableObject& target, const Hit& damage) override;
};

class Weapon10020 : public WeaponBase { // a pistol, one in each hand
public:
    using WeaponBase::ShootBullet;
    void ShootBullet(TargetableObject& target, const Hit& damage, int number) override;
};

class Weapon10050 : public WeaponBase { // a glove: only plays a sound; its hero lifts targets
public:
    using WeaponBase::ShootBullet;
    bool ShootBullet(TargetableObject& target, const Hit& damage) override;
};

class Weapon10060 : public WeaponBase { // one of two gloves; the more stars it has, the larger its sparks
public:
    using WeaponBase::ShootBullet;
    bool ShootBullet(TargetableObject& target, const Hit& damage) override;
    void ShootSuperBullet(TargetableObject& target, const Hit& damage) override;
};

class Weapon10070 : public WeaponBase { // a rifle
public:
    using WeaponBase::ShootBullet;
    bool ShootBullet(TargetableObject& target, const Hit& damage) override;
    void ShowLineBullet(TargetableObject& target, const Hit& damage); // a line that ends 50 m behind the target
};

class Weapon10080 : public WeaponBase { // a heavy gun; becomes a machine gun in the hero's second form
public:
    using WeaponBase::ShootBullet;
    bool ShootBullet(TargetableObject& target, const Hit& damage) override;
    void SwitchCrazyWeapon(bool isCrazy);
    bool IsCanShootBullet(const TargetableObject& target) const; // true: the target is aimed at, or is very near

private:
    Routine MultiShoot(Ref<TargetableObject> target, Hit damage);
    bool m_IsMachineGun = false;
};

class Weapon10090 : public WeaponBase { // a pistol; the hero's other hand holds a sword
public:
    using WeaponBase::ShootBullet;
    bool ShootBullet(TargetableObject& target, const Hit& damage) override;
    void ShootSuperBullet(TargetableObject& target, const Hit& damage) override;
};

class Weapon10091 : public WeaponBase {}; // a sword: the hero's class deals its damage

class Weapon10100 : public WeaponBase { // a lamp; the hero's class deals the damage of its light
public:
    using WeaponBase::ShootBullet;
    bool ShootBullet(TargetableObject& target, const Hit& damage) override;
    void ShootSuperBullet(TargetableObject& target, const Hit& damage) override;
};

struct Missile {
    int EffectId = 0, BlastId = 0, SoundId = 0;
    int ResidueId = 0;
    int MaxRings = 0, RingDamage = 0; // maximum number of living targets that get an explosive ring; damage of a ring
    float RingRadius = 0;
};
class Weapon10110 : public WeaponBase { // a missile launcher
public:
    using WeaponBase::ShootBullet, WeaponBase::ShootSuperBullet;
    bool ShootBullet(TargetableObject& target, const Hit& damage) override;
    void ShootSuperBullet(const TargetableObject* target, const Hit& damage, const Missile& missile);

private:
    void ShowBullet(const TargetableObject* target, const Hit& damage, const Missile& missile);
    std::optional<Vec3> m_LastPosition; // position of the last target; no value: no target yet
};

class Weapon10170 : public WeaponBase { // a box of toys
public:
    void PutBombLater(const Hit& damage); // puts a bomb in front of the hero after 0.6 s
private:
    void PutBomb(const Hit& damage);
};

class Weapon10180 : public WeaponBase { // a shield; it glows while the hero hides behind it
public:
    void ShowEffect(bool isShown);

protected:
    void OnShow(engine::EntityData& data) override;
};

class Weapon10181 : public Weapon10180 {}; // a hammer; it glows before a spinning attack

class Weapon10190 : public WeaponBase { // a beam from the muzzle to the target
public:
    using WeaponBase::ShootBullet;
    bool ShootBullet(TargetableObject& target, const Hit& damage) override;
};

}
