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
    const std::string ClassName; // "Weapon10010"
    Ref<engine::Entity> ParentEntity;
    Ref<engine::SceneObject> ParentTransform; // the hand that it lies in
    Ref<engine::SceneObject> WeaponRole;      // what turns as the hero looks: areas are measured from it
    float AttackInterval = 0;                 // of the hero, in seconds
    int UserData = 0;                         // which of his weapons it is; 0: the main one
};

// On a weapon's object: each of its shots, by the name under which the weapon asks for it.
struct WeaponShot {
    int EffectId = 0;              // what flies
    float LifeTime = 2, Speed = 1; // seconds, metres a step
    float FollowDistance = 0;      // this near to its target it turns towards it; 0: it never does
    int HitEffectId = 0;
    int PenetrateNumber = 1;   // 0: as many as the hit says
    int FlashEffectId = 0;     // at the muzzle
    bool IsFlashFree = false;  // it follows the muzzle only while the hero walks
    std::vector<int> SoundIds; // one of them
    void Fields(engine::Archive& a);
};
class WeaponShots : public engine::Component {
public:
    engine::OrderedMap<std::string, WeaponShot> Shots;
    void Fields(engine::Archive& a) override { a("Shots", Shots); }
};

// What a hero shoots with. The hero says when and at whom, and brings the hit; the weapon makes the shots, the flash
// and the noise.
class WeaponBase : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Weapon;

    game::WeaponData& WeaponData() const { return *m_WeaponData; }

    virtual void ShootBullet(TargetableObject& target, const Hit& damage, int number) {}
    virtual bool ShootBullet(TargetableObject& target, const Hit& damage) { return true; } // false: it did not start
    virtual void ShootSuperBullet(TargetableObject& target, const Hit& damage) {}
    virtual void StopAttack() {}

protected:
    const WeaponShot& Shot(const std::string& name) const; // a missing one is an error
    // The part that turns aims, the shot leaves along it, with its flash and noise.
    void ShootAimed(const WeaponShot& shot, TargetableObject& target, const Hit& damage) const;
    // Shoots from the muzzle.
    void Shoot(const WeaponShot& shot, float yaw, TargetableObject& target, const Hit& damage) const;
    void ShowFlash(int effectId, const Quat& rotation, bool follows = true) const; // at the muzzle
    void ShowFlash(int effectId, engine::SceneObject& point) const;                // at another part
    bool IsAtMuzzle(const TargetableObject& target) const;
    float Aim(const TargetableObject& target) const;    // the yaw of a shot at him
    engine::SceneObject& Point(const char* name) const; // a part of it; one that it lacks is an error
    engine::SceneObject& FirePoint() const { return Point("Fire"); }

    void OnShow(engine::EntityData& data) override;
    void OnAttachTo(engine::Entity& parent) override;

private:
    game::WeaponData* m_WeaponData = nullptr;
};

class Weapon10010 : public WeaponBase { // a crossbow: a fan of bolts, or one that pierces all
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

class Weapon10050 : public WeaponBase { // a glove: its hero lifts whom he wants, and it only hums
public:
    using WeaponBase::ShootBullet;
    bool ShootBullet(TargetableObject& target, const Hit& damage) override;
};

class Weapon10060 : public WeaponBase { // one of two gloves; its sparks find their way, larger ones with each star
public:
    using WeaponBase::ShootBullet;
    bool ShootBullet(TargetableObject& target, const Hit& damage) override;
    void ShootSuperBullet(TargetableObject& target, const Hit& damage) override;
};

class Weapon10070 : public WeaponBase { // a rifle
public:
    using WeaponBase::ShootBullet;
    bool ShootBullet(TargetableObject& target, const Hit& damage) override;
    void ShowLineBullet(TargetableObject& target, const Hit& damage); // drawn through whoever stands in the way
};

class Weapon10080 : public WeaponBase { // a heavy gun, and a heavier one for his other form
public:
    using WeaponBase::ShootBullet;
    bool ShootBullet(TargetableObject& target, const Hit& damage) override;
    void SwitchCrazyWeapon(bool isCrazy);
    bool IsCanShootBullet(const TargetableObject& target) const; // it points at him, or he is that near

private:
    Routine MultiShoot(Ref<TargetableObject> target, Hit damage);
    bool m_IsMachineGun = false;
};

class Weapon10090 : public WeaponBase { // a pistol, in the other hand than the sword
public:
    using WeaponBase::ShootBullet;
    bool ShootBullet(TargetableObject& target, const Hit& damage) override;
    void ShootSuperBullet(TargetableObject& target, const Hit& damage) override;
};

class Weapon10091 : public WeaponBase {}; // the sword: its hero strikes with it

class Weapon10100 : public WeaponBase { // a lamp: its light does nothing by itself
public:
    using WeaponBase::ShootBullet;
    bool ShootBullet(TargetableObject& target, const Hit& damage) override;
    void ShootSuperBullet(TargetableObject& target, const Hit& damage) override;
};

struct Missile {
    int EffectId = 0, BlastId = 0, SoundId = 0;
    int ResidueId = 0;
    int Marked = 0, RingDamage = 0; // how many who live through it get a ring, and how hard that bursts
    float RingRadius = 0;
};
class Weapon10110 : public WeaponBase { // a launcher
public:
    using WeaponBase::ShootBullet, WeaponBase::ShootSuperBullet;
    bool ShootBullet(TargetableObject& target, const Hit& damage) override;
    void ShootSuperBullet(const TargetableObject* target, const Hit& damage, const Missile& missile);

private:
    void ShowBullet(const TargetableObject* target, const Hit& damage, const Missile& missile);
    std::optional<Vec3> m_LastPlace; // of its last target
};

class Weapon10170 : public WeaponBase { // a box of toys
public:
    void PutBombLater(const Hit& damage); // before him, when he has bent down
private:
    void PutBomb(const Hit& damage);
};

class Weapon10180 : public WeaponBase { // a shield; it shines while its hero stands behind it
public:
    void ShowEffect(bool isShown);

protected:
    void OnShow(engine::EntityData& data) override;
};

class Weapon10181 : public Weapon10180 {}; // a hammer; it shines before she whirls

class Weapon10190 : public WeaponBase { // a beam, from the muzzle to whom it hurts
public:
    using WeaponBase::ShootBullet;
    bool ShootBullet(TargetableObject& target, const Hit& damage) override;
};

}
