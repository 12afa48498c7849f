#pragma once
#include "engine/base/static_registry.h"
#include "game/core/enums/heroes.h"
#include "game/core/exact_share.h"

#include <string_view>

namespace game {

struct DRNewRoleSkill;
class RoleBase;

// A percentage, as shown in texts. One point of a chip or talent adds 0.1 to it.
struct Percent {
    float Value = 0;
    float Share() const { return Value * 0.01f; }
    int Of(int whole) const { return ShareOf(Value * 0.01, whole); }
};

// The attack value from which a skill calculates its damage. A skill chooses it with a constant `UsedAttack`; the
// default is Initial.
enum class AttackKind {
    Initial, // the hero's attack value when he joined the battle or last became leader or follower
    Base,    // attack without the bonuses from the battle and from relics
    Current  // the hero's current attack value
};
template <class Skill>
constexpr AttackKind AttackKindOf()
{
    if constexpr (requires { Skill::UsedAttack; })
        return Skill::UsedAttack;
    else
        return AttackKind::Initial;
}

// A skill lists its values once, with the names and in the order of its line in tables/skills.json:
//
//     struct Volleys : SkillValues<Volleys, 10012> {
//         float Count = 0, Interval = 0;
//         void Read(SkillReader& row)
//         {
//             row("Volleys", Count, ChipType::Daric_10012_AddArrowNum, TalentTypeEnum::AddSkillArrowNum_1001);
//             row("Interval", Interval);
//         }
//     };
//
// The battle reads the values with this function. The packer reports an error if a line lacks one of them.
class SkillReader {
public:
    SkillReader& operator()(std::string_view name, float& value, ChipType chip = {}, TalentTypeEnum talent = {})
    {
        value = Number(name, chip, talent, 1);
        return *this;
    }
    SkillReader& operator()(std::string_view name, int& value, ChipType chip = {}, TalentTypeEnum talent = {})
    {
        value = int(Number(name, chip, talent, 1));
        return *this;
    }
    SkillReader& operator()(std::string_view name, Percent& value, ChipType chip = {}, TalentTypeEnum talent = {})
    {
        value.Value = Number(name, chip, talent, 0.1f);
        return *this;
    }
    // Reads a value that starts at 0: only chips and talents add to it.
    template <class T>
    SkillReader& operator()(ChipType chip, T& value, TalentTypeEnum talent = {})
    {
        return (*this)("", value, chip, talent);
    }

protected:
    ~SkillReader() = default;
    // `unit`: how much one point of a chip or talent adds
    virtual float Number(std::string_view name, ChipType chip, TalentTypeEnum talent, float unit) = 0;
};

// A skill that lists its values. The packer uses SkillEntries, the list of these skills, to check tables/skills.json.
struct SkillEntry {
    int Skill;
    void (*Read)(SkillReader& row);
};
using SkillEntries = engine::StaticRegistry<SkillEntry>;

template <class Numbers, int Id>
struct SkillValues {
    static constexpr int Skill = Id;

private:
    static void ReadRow(SkillReader& row) { Numbers().Read(row); }
    static inline const SkillEntries Registered{{Id, ReadRow}};
    using Registration = engine::Instantiated<Registered>;
};

// Reads the current values of a hero's skill: at its level, with the hero's chips and the team's talents.
class HeroSkillReader final : public SkillReader {
public:
    HeroSkillReader(const RoleBase& role, const DRNewRoleSkill& row) : m_Role(role), m_Row(row) {}

private:
    float Number(std::string_view name, ChipType chip, TalentTypeEnum talent, float unit) override;

    const RoleBase& m_Role;
    const DRNewRoleSkill& m_Row;
    size_t m_Next = 0; // next index in OtherParams
};

template <class Skill, class Role>
Skill ReadSkill(const Role& role) // throws if the hero lacks the skill
{
    Skill numbers;
    HeroSkillReader row(role, role.SkillRow(Skill::Skill));
    numbers.Read(row);
    return numbers;
}

template <class Skill, class Role>
int DamageOf(const Role& role)
{
    return role.SkillDamage(Skill::Skill, AttackKindOf<Skill>());
}

}
