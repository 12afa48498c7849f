#pragma once
#include "engine/base/fields.h"
#include "engine/base/ordered_map.h"
#include "engine/base/spelled.h"
#include "pack/tables.h"

#include <map>

// The records in tables/skills.json. Each one gives the rows for all levels of a hero's skill, and for its chips.
namespace pack {

enum class SkillKind { none, weapon, ultimate, passive, active }; // the values of SkillType
constexpr auto EnumNames(SkillKind) { return engine::NamesUpTo<SkillKind::active>(); }

// One number for all levels, or one for each level.
struct ByLevel {
    std::vector<float> Values;
    void PutItself(engine::Archive& a);
};

struct SkillGrowth {
    SkillKind Kind = {};
    float Every = 0;                               // seconds until the skill can be cast again
    float Chance = 0;                              // instead of Cooldown: chance in percent that the skill is cast
    float At = 0;                                  // instead of Cooldown; the skill's code defines its meaning
    float Range = 0, Distance = 0;                 // metres: range of the skill's effect; distance to its target
    float Seconds = 0;                             // duration of the skill, written to the column SkillDuration
    float Damage = 0, Breaks = 0;                  // damage in percent of the hero's attack; damage to objects
    engine::OrderedMap<int, int> Buffs;            // chance in percent of each buff, by buff id
    engine::OrderedMap<std::string, ByLevel> With; // the skill's own numbers, in the order of OtherParams
    // Percent added to attributes if the skill is ready when a battle starts.
    engine::OrderedMap<std::string, ByLevel> Adds;
    engine::OrderedMap<std::string, float> Grows; // growth of each number per level, in percent of the first level
    int Power = 0;                                // combat power of the skill: SkillCE
    engine::OrderedMap<std::string, float> Chips; // for each ChipType: value of the chip

    void Fields(engine::Archive& a)
    {
        a("kind", Kind)("every", Every)("chance", Chance)("at", At)("range", Range)("distance", Distance);
        a("seconds", Seconds)("damage", Damage)("breaks", Breaks)("buffs", Buffs)("with", With)("adds", Adds);
        a("grows", Grows)("power", Power)("chips", Chips);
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
    std::string Numbered(const std::string& key, const std::string& text) const;

private:
    std::map<int, std::vector<std::string>> m_Names; // for each skill id: names of its numbers, such as "damage"
};

}
