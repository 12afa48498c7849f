#pragma once
#include "engine/base/fields.h"
#include "engine/base/ordered_map.h"
#include "engine/base/type_names.h"
#include "pack/tables.h"

#include <map>

// The records in tables/skills.json. Each one gives the rows for all levels of a hero's skill, and for its chips.
namespace pack {

enum class SkillKind { none, weapon, ultimate, passive, active }; // the values of SkillType
constexpr auto EnumNames(SkillKind) { return engine::NamesUpTo<SkillKind::active>(); }

// One number for all levels, or one for each level.
struct ByLevel {
    std::vector<float> Values;
    void Serialize(engine::Archive& a);
};

struct SkillGrowth {
    SkillKind Kind = {};
    float Cooldown = 0; // seconds until the skill can be cast again
    float Chance = 0;   // instead of Cooldown: chance in percent that the skill is cast
    // instead of Cooldown; the skill's code defines its meaning
    float TriggerValue = 0;
    float Range = 0, Distance = 0;      // metres: range of the skill's effect; distance to its target
    float Seconds = 0;                  // duration of the skill, written to the column SkillDuration
    float Damage = 0, ObjectDamage = 0; // damage in percent of the hero's attack; damage to objects
    engine::OrderedMap<int, int> Buffs; // chance in percent of each buff, by buff id
    engine::OrderedMap<std::string, ByLevel> OwnNumbers; // the skill's own numbers, in the order of OtherParams
    // Percent added to attributes if the skill is ready when a battle starts.
    engine::OrderedMap<std::string, ByLevel> AttributeBonuses;
    // growth of each number per level, in percent of the first level
    engine::OrderedMap<std::string, float> GrowthPercents;
    int Power = 0;                                // combat power of the skill: SkillCE
    engine::OrderedMap<std::string, float> Chips; // for each ChipType: value of the chip

    void Fields(engine::Archive& a)
    {
        a("kind", Kind)("every", Cooldown)("chance", Chance)("at", TriggerValue)("range", Range)("distance",
                                                                                                 Distance);
        a("seconds", Seconds)("damage", Damage)("breaks", ObjectDamage)("buffs", Buffs)("with", OwnNumbers)(
            "adds", AttributeBonuses);
        a("grows", GrowthPercents)("power", Power)("chips", Chips);
    }
};

// Return the table rows of all skills (ReadSkills) or all chips (ReadChips), with line numbers of the source files.
std::vector<TableRow> ReadSkills(Job& job);
std::vector<TableRow> ReadChips(Job& job);

// Replaces the names of numbers in texts about skills and weapons, as in "{damage}%", by indexes for the game.
class SkillTexts {
public:
    explicit SkillTexts(Job& job);
    // Replaces the names of numbers in `text`, as in "{damage}%", by indexes. Throws if a name is unknown.
    std::string ReplaceNumberNames(const std::string& key, const std::string& text) const;

private:
    std::map<int, std::vector<std::string>> m_Names; // for each skill id: names of its numbers, such as "damage"
};

}
