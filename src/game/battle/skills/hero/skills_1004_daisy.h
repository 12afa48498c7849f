#pragma once
#include "game/battle/skills/hero/common_skills.h"

// Values of Daisy's skills. Skills with their own source file define their values there.
namespace game {

struct ThreeScoops : SkillValues<ThreeScoops, 10041>, WeaponBonus {
    int Cones = 0;   // number of single ice cones that Daisy shoots before the fans
    float Fan = 0;   // seconds for which Daisy fires fan-shaped shots
    int Bullets = 0; // bullets in each fan-shaped shot
    void Read(SkillReader& row)
    {
        row("Cones", Cones)("Fan", Fan)("Bullets", Bullets);
        ReadBonus(row);
    }
};

struct SecondWinter : SkillValues<SecondWinter, 10043> {
    float Longer = 0; // seconds added to all of Daisy's freezing buffs
    void Read(SkillReader& row) { row("Longer", Longer); }
};

struct Igloo : SkillValues<Igloo, 10044> {
    // Shield: share of each hero's maximum HP. ExtraHpLimit: Daisy uses this skill below 50 % of HP plus this.
    Percent Shield, ExtraHpLimit;
    float Range = 0; // metres: range of the damage when the shield breaks
    void Read(SkillReader& row)
    {
        row("Shield", Shield, ChipType::Daisy_10044_AddShieldHpPercent);
        row(ChipType::Daisy_10044_TriggerPercent, ExtraHpLimit)("range", Range);
    }
};

struct WetFloor : SkillValues<WetFloor, 10045> {
    static constexpr auto UsedAttack = AttackKind::Current;
    float Lies = 0, ExtraSeconds = 0; // seconds that the trap stays; seconds added to its freezing buffs
    float Range = 0;
    void Read(SkillReader& row)
    {
        row("Lies", Lies, ChipType::Daisy_10045_AddTrapTime);
        row("range", Range, ChipType::AttackRound, TalentTypeEnum::AddSkillIceScope_1004);
        row(ChipType::Daisy_10045_AddIceTime, ExtraSeconds, TalentTypeEnum::AddSkillIceTime_1004);
    }
};

}
