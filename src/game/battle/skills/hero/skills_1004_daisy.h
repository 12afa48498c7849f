#pragma once
#include "game/battle/skills/hero/common_skills.h"

// What Daisy's skills count; one with a source of its own counts there.
namespace game {

struct ThreeScoops : SkillOf<ThreeScoops, 10041>, WeaponSkill {
    int Cones = 0;   // then come the fans,
    float Fan = 0;   // for so many seconds
    int Bullets = 0; // of a fan
    void Read(SkillNumbers& row) { row("Cones", Cones)("Fan", Fan)("Bullets", Bullets), ReadBonus(row); }
};

struct SecondWinter : SkillOf<SecondWinter, 10043> {
    float Longer = 0; // seconds that whatever she freezes stays so
    void Read(SkillNumbers& row) { row("Longer", Longer); }
};

struct Igloo : SkillOf<Igloo, 10044> {
    Percent Shield, Sooner; // of each hero's health; beyond half of hers
    float Range = 0;        // of the burst
    void Read(SkillNumbers& row)
    {
        row("Shield", Shield, ChipType::Daisy_10044_AddShieldHpPercent);
        row(ChipType::Daisy_10044_TriggerPercent, Sooner)("range", Range);
    }
};

struct WetFloor : SkillOf<WetFloor, 10045> {
    static constexpr auto Takes = AttackOf::Now;
    float Lies = 0, Longer = 0; // seconds; that its ice lasts beyond its buffs' own
    float Range = 0;
    void Read(SkillNumbers& row)
    {
        row("Lies", Lies, ChipType::Daisy_10045_AddTrapTime);
        row("range", Range, ChipType::AttackRound, TalentTypeEnum::AddSkillIceScope_1004);
        row(ChipType::Daisy_10045_AddIceTime, Longer, TalentTypeEnum::AddSkillIceTime_1004);
    }
};

}
