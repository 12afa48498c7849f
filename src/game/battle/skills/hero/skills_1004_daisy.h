#pragma once
#include "game/battle/skills/hero/common_skills.h"

// Values of Daisy's skills. Skills with their own source file define their values there.
namespace game {

struct ThreeScoops : SkillOf<ThreeScoops, 10041>, WeaponSkill {
    int Cones = 0;   // number of single ice cones that Daisy shoots before the fans
    float Fan = 0;   // seconds for which Daisy fires fan-shaped shots
    int Bullets = 0; // bullets in each fan-shaped shot
    void Read(SkillNumbers& row)
    {
        row("Cones", Cones)("Fan", Fan)("Bullets", Bullets);
        ReadBonus(row);
    }
};

struct SecondWinter : SkillOf<SecondWinter, 10043> {
    float Longer = 0; // seconds added to all of Daisy's freezing buffs
    void Read(SkillNumbers& row) { row("Longer", Longer); }
};

struct Igloo : SkillOf<Igloo, 10044> {
    // Shield: share of each hero's maximum HP. ExtraHpLimit: Daisy uses this skill below 50 % of HP plus this.
    Percent Shield, Sooner;
    float Range = 0; // metres: range of the damage when the shield breaks
    void Read(SkillNumbers& row)
    {
        row("Shield", Shield, ChipType::Daisy_10044_AddShieldHpPercent);
        row(ChipType::Daisy_10044_TriggerPercent, Sooner)("range", Range);
    }
};

struct WetFloor : SkillOf<WetFloor, 10045> {
    static constexpr auto Takes = AttackOf::Current;
    float Lies = 0, Longer = 0; // seconds that the trap stays; seconds added to its freezing buffs
    float Range = 0;
    void Read(SkillNumbers& row)
    {
        row("Lies", Lies, ChipType::Daisy_10045_AddTrapTime);
        row("range", Range, ChipType::AttackRound, TalentTypeEnum::AddSkillIceScope_1004);
        row(ChipType::Daisy_10045_AddIceTime, Longer, TalentTypeEnum::AddSkillIceTime_1004);
    }
};

}
