#pragma once
#include "game/battle/skills/hero/common_skills.h"

// What Jarrow's skills count.
namespace game {

struct CoinToss : WeaponSkill {
    static constexpr int Skill = 10021;
    void Read(SkillNumbers& row) { ReadBonus(row); }
};

struct OpeningHours {
    static constexpr int Skill = 10022;
    static constexpr auto Takes = AttackOf::Now;
    Percent Damage; // of each shot
    void Read(SkillNumbers& row)
    {
        row("damage", Damage, ChipType::AttackPercent, TalentTypeEnum::AddSkillAttackValue_1002);
    }
};

struct Thorns {
    static constexpr int Skill = 10023;
    Percent Chance, More; // to leave a mark; what each mark adds besides its buff
    void Read(SkillNumbers& row) { row("at", Chance, ChipType::GetBuffPercent)(ChipType::AttackPercent, More); }
};

struct LastOrders {
    static constexpr int Skill = 10024;
    Percent Damage, Sooner; // more; at how much more health
    void Read(SkillNumbers& row)
    {
        row("damage", Damage, ChipType::AttackPercent)(ChipType::HpTriggerPercent, Sooner);
    }
};

}
