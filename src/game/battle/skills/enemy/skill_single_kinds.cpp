/*
 * Describes enemy projectiles as rows of one table and supplies entities for the kinds whose
 * behaviour a row cannot express. SkillSingleKind::Get picks a row by name and skill id, and the
 * row's Class names the entity to use where it has a special one. Those entities hook into
 * SkillSingleBaseEntity: InitProperty prepares or starts the work, OnApplySkill deals the damage
 * or stays empty, and delayed steps run in m_Scope until SkillOver ends the skill. The naval
 * bombardment also creates further projectiles, which refer to the SkillBombEntity row by its
 * name.
 */
#include "engine/base/random.h"
#include "engine/motion/tween.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/residue.h"
#include "game/battle/combat/skill_effects.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/skills/enemy/skill_single.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/core/sounds.h"

// All kinds of projectiles of enemies, and subclasses for those that do more than fly and land.
namespace game {

constexpr GameEffectId SeaBombEffect = 200201;
constexpr GameEffectId LandingEffect = 200206;
// The Skill_BoomerVenom1Entity row contains the same number as a literal, so a change here does
// not reach that kind.
constexpr GameEffectId VenomLandsEffect = 300135;
constexpr GameEffectId VenomRisesEffect = 300136;
constexpr GameEffectId VenomFallsEffect = 300137;
constexpr GameSoundId VenomLandsSound = 40407;
constexpr GameSoundId SeaBombSound = 53106;
constexpr GameSoundId LandingSound = 53109;
// Shared by Skill_BoomerVenom2Entity and by the rows of SkillPoisonBallEntity and
// Skill_BoomerVenom1Entity, so a change alters the pools of all three.
constexpr ResidueId VenomPool = 2005;

namespace {

// A ball of poison. Also shows a jet from the thrower's mouth that is as long as the distance to the target.
class SkillPoisonBallEntity : public SkillSingleBaseEntity {
protected:
    void InitProperty() override
    {
        // The jet starts at the thrower, so it is left out if the thrower no longer exists.
        if (const TargetableObject* caster = Data().AttackObject.Get())
            ShootEffect(GameEffects::EliteShot, caster->Object(), Data().TargetTrans.Get());
    }
};

// Venom that lands where the target was at the time of the throw, and leaves a pool there one second later.
class Skill_BoomerVenom2Entity : public SkillSingleBaseEntity {
protected:
    void InitProperty() override
    {
        // Kept for the whole skill, so the warning area, the falling venom and the pool stay at
        // one point even if the target walks away. Without a target, the projectile's own position
        // serves instead.
        m_EffectPos = Data().TargetTrans ? Data().TargetTrans->Position() : Object().Position();
        const TargetableObject* caster = Data().AttackObject.Get();
        The<EffectManager>().AddGameEffect(VenomRisesEffect, 6, (caster ? caster->Object() : Object()).Position());
        // Flight time is distance divided by speed, and a speed of 0 gives 0 instead of a division
        // by zero. With 12 m at 4 m/s it is 3 seconds, so the warning area is shown for 4.3
        // seconds. The extra 1.3 seconds match the last delay in OnApplySkill, and the two should
        // change together.
        const float seconds = Data().Speed > 0 ? Data().MaxDistance / Data().Speed : 0;
        SkillUtility::ShowSkillRange(seconds + 1.3f, m_EffectPos, Data().SkillDamageType, Data().DamageRange1,
                                     Data().DamageRange2, engine::Forward);
    }
    void OnApplySkill() override
    {
        The<EffectManager>().AddGameEffect(VenomFallsEffect, 5, m_EffectPos);
        // The caster is looked up when the second has passed, not when the timer is set, because
        // it can disappear in between.
        m_Scope.After(1, [this] {
            ResidueBase::Create(VenomPool, m_EffectPos, Data().AttackObject.Get(), Constant::Layer::PlayerLayerMask);
            The<EffectManager>().AddGameEffect(VenomLandsEffect, 5, m_EffectPos);
        });
        // Both timers start at the same moment, so this one fires 0.3 seconds after the pool
        // appears. SkillOver must stay in the later one, or the skill would end before its pool
        // exists.
        m_Scope.After(1.3f, [this] {
            PlayZombieSound(VenomLandsSound);
            SkillOver();
        });
    }

private:
    Vec3 m_EffectPos;
};

// A ship that damages the heroes on its path, runs aground at the end and sinks.
class SkillGhostSailBoatEntity : public SkillSingleBaseEntity {
protected:
    // Takes the ship's position anew at each call, so the damaged area travels with the ship.
    void OnApplySkill() override { SkillDamage(Object().Position()); }
    void MoveOver() override
    {
        The<EffectManager>().AddGameEffect(LandingEffect, 3, Object().Position());
        RemoveMark();
        engine::TurnTo(m_Scope, Object(), Object().Rotation() * engine::Euler(14, 0, 34), 3); // the ship tilts
        PlayGameSound(LandingSound);
        // Sinking begins one second after arrival, while the ship is still tilting, and lowers it
        // by 6 over 4 seconds. SkillOver waits for the end of that movement, so the entity stays
        // for about 5 seconds after arrival.
        m_Scope.After(1, [this] {
            engine::MoveYTo(m_Scope, Object(), Object().LocalPosition().Y - 6, 4).Then([this] { SkillOver(); });
        });
        // The lines above only schedule the tilt and the sinking, so these final strikes hit at
        // the moment of arrival. The second one covers a full circle with radius 4.
        StrikeGuarded();
        StrikeAround(Object().Position(), SkillDamageCountType::SECTOR, 4, 360);
    }
    void OnHide(bool isShutdown) override
    {
        if (!isShutdown) RemoveMark(); // needed if the ship is hidden before it has arrived
        SkillSingleBaseEntity::OnHide(isShutdown);
    }

private:
    void RemoveMark() // removes the effect that marks the ship's destination
    {
        // For this kind the first of the OtherParams is the id of the marking effect, and an empty
        // list means there is no mark. After a normal arrival this runs twice, from MoveOver and
        // again from OnHide.
        if (!Data().OtherParams.empty()) The<EffectManager>().RemoveGameEffect(Data().OtherParams[0]);
    }
};

// One bomb. A red warning area appears, then the bomb deals damage three times.
class SkillBombEntity : public SkillSingleBaseEntity {
protected:
    void InitProperty() override
    {
        m_Scope.Run([this] { return Fall(); });
    }
    // Empty because Fall decides when the damage is dealt; damage here would come on top of its
    // three hits.
    void OnApplySkill() override {}

private:
    // Warns for 0.8 seconds, shows the effect, plays the sound 0.4 seconds later and then starts
    // the hits. With a DamageIntervalTime of 0.5 the hits come 1.7, 2.2 and 2.7 seconds after the
    // start, because the wait precedes each hit.
    engine::Routine Fall()
    {
        const Vec3 position = Object().Position();
        SkillUtility::ShowSkillRange(0.8f, position, SkillDamageCountType::SECTOR, Data().DamageRange1,
                                     Data().DamageRange2, engine::Forward);
        co_await engine::Seconds(0.8f);
        The<EffectManager>().AddGameEffect(SeaBombEffect, 8, position);
        co_await engine::Seconds(0.4f);
        PlayGameSound(SeaBombSound);
        for (int i = 0; i < 3; ++i) {
            co_await engine::Seconds(Data().DamageIntervalTime);
            SkillDamage(position);
        }
        SkillOver();
    }
};

// Salvoes of bombs around the target. OtherParams: number of salvoes; bombs per salvo; spread in metres; seconds
// between two salvoes.
class SkillNavalArtilleryBombingEntity : public SkillSingleBaseEntity {
protected:
    void InitProperty() override
    {
        m_Scope.Run([this] { return Bombard(); });
    }
    void OnApplySkill() override {}

private:
    // A pause follows each salvo, the last one included. OtherParams of 3, 5, 6, 2 fire five bombs
    // at seconds 0, 2 and 4, spread over 6 m, and end the skill at second 6. With at least one
    // salvo all four numbers must be present, since at() throws otherwise.
    engine::Routine Bombard()
    {
        const std::vector<int>& numbers = Data().OtherParams;
        for (int salvo = 0; salvo < numbers.at(0); ++salvo) {
            Fire(numbers.at(1), float(numbers.at(2)));
            co_await engine::Seconds(float(numbers.at(3)));
        }
        SkillOver();
    }
    void Fire(int bombs, float radius)
    {
        // Without a target this salvo is dropped, but Bombard keeps its rhythm. The target is read
        // again for each salvo, so later ones follow it when it moves.
        if (!Data().TargetTrans) return;
        const Hit hit = Data().damageInfo->CopySelf();
        for (int i = 0; i < bombs; ++i) {
            auto& random = The<engine::Random>();
            const Vec3 direction = engine::AngleAxis(random.Float(0, 360), engine::Up) * engine::Forward;
            // The bomb takes over this skill's asset name and id; only the name of its kind
            // differs.
            auto bomb =
                engine::MakePooled<SkillSingleBaseData>("SkillBombEntity", Data().AssetName.Text(), Data().SkillId);
            // The square root spreads the bombs evenly over the circle; without it they would
            // crowd around the target. With a radius of 6, a random 0.25 gives 3 m, so a quarter
            // of the bombs fall within half the radius, which is a quarter of the area.
            bomb->Position = Data().TargetTrans->Position() + direction * (radius * std::sqrt(random.Float(0, 1)));
            bomb->TargetTrans = Data().TargetTrans;
            bomb->TargetLayer = Data().TargetLayer;
            bomb->AttackObject = Data().AttackObject;
            bomb->SkillDamageType = Data().SkillDamageType;
            bomb->DamageRange1 = Data().DamageRange1;
            bomb->DamageRange2 = Data().DamageRange2;
            bomb->DamageIntervalTime = Data().DamageIntervalTime;
            bomb->ApplyDamageObjectTypes = Data().ApplyDamageObjectTypes;
            bomb->damageInfo = hit;
            // Hands the data over, so every field has to be set before this line.
            ShowSingleSKill(std::move(bomb));
        }
    }
};

}

const SkillSingleKind& SkillSingleKind::Get(std::string_view name, int skillId)
{
    constexpr auto Straight = SkillMoveType::STRAIGHT_LINE, Stands = SkillMoveType::NONE;
    constexpr auto OnItsWay = game::SkillDamageType::TIMEINTERVAL, ByItself = game::SkillDamageType::NONE;
    // Built at the first call and kept until the program ends, so the returned reference stays
    // valid. Names may repeat if their SkillId differs.
    static const SkillSingleKind kinds[] = {
        {.Name = "SkillAcidMucusEntity", .TrailEffect = 31103, .LandingEffect = 400111},
        {.Name = "SkillGreenVenomEntity", .TrailEffect = 31103, .LandingEffect = 400111},
        {.Name = "SkillSpiderGreenVenomEntity", .MoveType = Straight, .TrailEffect = 31103, .LandingEffect = 400111},
        {.Name = "SkillFireBallEntity", .TrailEffect = 200109, .TrailSound = 50110, .LandingEffect = 200110},
        {.Name = "SkillFireBulletEntity",
         .MoveType = Straight,
         .DamageType = OnItsWay,
         .TrailEffect = 200199,
         .TrailSound = 50110,
         .DamageDelay = 0,
         .DamageDepth = 1},
        {.Name = "SkillArsonistFireBallEntity",
         .TrailEffect = 300201,
         .LandingEffect = 300202,
         .LandingSound = 41201,
         .Residue = 2010,
         .DamageDelay = 0},
        {.Name = "SkillThrowBallEntity",
         .SkillId = 30022,
         .TrailEffect = 300103,
         .LandingEffect = 300105,
         .LandingSound = 40205,
         .DamageDelay = 0},
        {.Name = "SkillThrowBallEntity",
         .SkillId = 30023,
         .TrailEffect = 300107,
         .LandingEffect = 300108,
         .LandingSound = 40207,
         .DamageDelay = 0},
        {.Name = "SkillThrowBallEntity",
         .SkillId = 9004,
         .TrailEffect = 300107,
         .LandingEffect = 200307,
         .LandingSound = 40207,
         .DamageDelay = 0},
        {.Name = "SkillThrowBallEntity", .DamageDelay = 0},
        {.Name = "SkillThrowEnergyBallEntity",
         .TrailEffect = 300420,
         .LandingEffect = 300421,
         .Residue = 2011,
         .HasDirectDamage = false},
        {.Name = "SkillBottleEntity", .Residue = Residues::SmallFire, .DamageDelay = 0},
        {.Name = "SkillPoisonBallEntity",
         .IsShowSkillRange = true,
         .TrailEffect = 300134,
         .LandingEffect = 300132,
         .Residue = VenomPool,
         .HasDirectDamage = false,
         .Class = engine::EntityClass::Of<SkillPoisonBallEntity>},
        {.Name = "Skill_BoomerVenom1Entity",
         .IsShowSkillRange = true,
         .TrailEffect = 300134,
         .LandingEffect = 300135,
         .LandingSound = 40406,
         .Residue = VenomPool,
         .HasDirectDamage = false,
         .BezierHight = 0.5f},
        {.Name = "Skill_BoomerVenom2Entity",
         .MoveType = Straight,
         .Class = engine::EntityClass::Of<Skill_BoomerVenom2Entity>},
        {.Name = "SkillBoneSawEntity", .MoveType = Straight, .LandingEffect = 30001},
        {.Name = "SkillThunderEntity", .MoveType = Straight, .DamageType = OnItsWay, .LandingEffect = 30001},
        {.Name = "SkillStabEntity", .MoveType = Straight, .DamageType = OnItsWay, .LandingSound = 52211},
        {.Name = "SkillStabRangeShowEntity",
         .MoveType = Straight,
         .DamageType = OnItsWay,
         .LandingEffect = 200156,
         .HasDirectDamage = false},
        {.Name = "SkillGhostSailBoatEntity",
         .MoveType = Straight,
         .DamageType = OnItsWay,
         .TrailEffect = 200204,
         .TrailSound = 53108,
         .Class = engine::EntityClass::Of<SkillGhostSailBoatEntity>},
        {.Name = "SkillNavalArtilleryBombingEntity",
         .MoveType = Stands,
         .DamageType = ByItself,
         .Class = engine::EntityClass::Of<SkillNavalArtilleryBombingEntity>},
        {.Name = "SkillBombEntity",
         .MoveType = Stands,
         .DamageType = ByItself,
         .Class = engine::EntityClass::Of<SkillBombEntity>},
    };
    const SkillSingleKind* found = nullptr;
    for (const SkillSingleKind& kind : kinds) {
        // A row with SkillId 0 fits any skill, but a row with the exact id wins, wherever it
        // stands in the table. SkillThrowBallEntity with skill 9004 gets the row for 9004, and the
        // general row after it is passed over because a match exists. With an id that has no row
        // of its own, the general row is used.
        if (name == kind.Name && (kind.SkillId == 0 || kind.SkillId == skillId) && (!found || kind.SkillId != 0))
            found = &kind;
    }
    // Must not return, because the next line dereferences the null pointer otherwise.
    if (!found) engine::Fail("unknown kind of projectile: {0}", name);
    return *found;
}

}
