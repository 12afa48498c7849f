#pragma once
#include "engine/base/joins.h"
#include "game/core/enums/heroes.h"
#include "game/core/exact_share.h"

#include <string_view>

namespace game {

struct DRNewRoleSkill;
class RoleBase;

// A share as texts show it. Chips and talents add to it in thousandths.
struct Percent {
    float Value = 0;
    float Share() const { return Value * 0.01f; }
    int Of(int whole) const { return ShareOf(Value * 0.01, whole); }
};

// Which attack a skill does its share of. A skill that says nothing (`Takes`) does as much as he could when he came,
// whatever he has won since.
enum class AttackOf {
    Coming, // when he came, or last began to lead or to follow
    Base,   // without what the battle and his relics give
    Now
};
template <class Skill>
constexpr AttackOf AttackFor()
{
    if constexpr (requires { Skill::Takes; })
        return Skill::Takes;
    else
        return AttackOf::Coming;
}

// A skill names its numbers once, as its line in tables/skills.json has them and in that order:
//
//     struct Volleys : SkillOf<Volleys, 10012> {
//         float Count = 0, Interval = 0;
//         void Read(SkillNumbers& row)
//         {
//             row("Volleys", Count, ChipType::Daric_10012_AddArrowNum, TalentTypeEnum::AddSkillArrowNum_1001);
//             row("Interval", Interval);
//         }
//     };
//
// The battle reads them so, and the packer refuses a line that lacks one.
class SkillNumbers {
public:
    SkillNumbers& operator()(std::string_view name, float& value, ChipType chip = {}, TalentTypeEnum talent = {})
    {
        value = Number(name, chip, talent, 1);
        return *this;
    }
    SkillNumbers& operator()(std::string_view name, int& value, ChipType chip = {}, TalentTypeEnum talent = {})
    {
        value = int(Number(name, chip, talent, 1));
        return *this;
    }
    SkillNumbers& operator()(std::string_view name, Percent& value, ChipType chip = {}, TalentTypeEnum talent = {})
    {
        value.Value = Number(name, chip, talent, 0.1f);
        return *this;
    }
    // What only chips and talents give.
    template <class T>
    SkillNumbers& operator()(ChipType chip, T& value, TalentTypeEnum talent = {})
    {
        return (*this)("", value, chip, talent);
    }

protected:
    ~SkillNumbers() = default;
    // `unit`: what one of a chip or talent adds
    virtual float Number(std::string_view name, ChipType chip, TalentTypeEnum talent, float unit) = 0;
};

// Every skill whose numbers are named, for whoever checks its line in the content.
struct SkillForm {
    int Skill;
    void (*Read)(SkillNumbers& row);
};
using HeroSkills = engine::Joins<SkillForm>;

template <class Numbers, int Id>
struct SkillOf {
    static constexpr int Skill = Id;

private:
    static void ReadRow(SkillNumbers& row) { Numbers().Read(row); }
    static inline const HeroSkills Joined{{Id, ReadRow}};
    using Is = engine::Made<Joined>;
};

// Those of a hero's skill now: at its level, with his chips, and with the talents of his team.
class HeroSkillNumbers final : public SkillNumbers {
public:
    HeroSkillNumbers(const RoleBase& role, const DRNewRoleSkill& row) : m_Role(role), m_Row(row) {}

private:
    float Number(std::string_view name, ChipType chip, TalentTypeEnum talent, float unit) override;

    const RoleBase& m_Role;
    const DRNewRoleSkill& m_Row;
    size_t m_Next = 0; // of OtherParams
};

template <class Skill, class Role>
Skill ReadSkill(const Role& role) // one that is not his is an error
{
    Skill numbers;
    HeroSkillNumbers row(role, role.SkillRow(Skill::Skill));
    numbers.Read(row);
    return numbers;
}

template <class Skill, class Role>
int DamageOf(const Role& role)
{
    return role.SkillDamage(Skill::Skill, AttackFor<Skill>());
}

}
