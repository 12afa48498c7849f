#pragma once
#include "engine/base/fields.h"
#include "engine/base/ordered_map.h"
#include "engine/base/spelled.h"
#include "pack/tables.h"

#include <map>

// Lines of tables/skills.json: one for each skill gives all its levels, and its chips.
namespace pack {

enum class SkillKind { none, weapon, ultimate, passive, active }; // the values of SkillType
constexpr auto EnumNames(SkillKind) { return engine::NamesUpTo<SkillKind::active>(); }

// One number for all levels, or a list with one for each.
struct ByLevel {
    std::vector<float> Values;
    void PutItself(engine::Archive& a);
};

struct SkillGrowth {
    SkillKind Kind = {};
    float Every = 0;                               // seconds to charge,
    float Chance = 0;                              // or percent, drawn whenever it is asked for,
    float At = 0;                                  // or what the skill compares by itself: health, hits, a chance
    float Range = 0, Distance = 0;                 // of what it does; to whom it is cast
    float Seconds = 0;                             // SkillDuration
    float Damage = 0, Breaks = 0;                  // percent of the attack; on things of the scene
    engine::OrderedMap<int, int> Buffs;            // and the chance of each
    engine::OrderedMap<std::string, ByLevel> With; // its own numbers: OtherParams, in this order
    engine::OrderedMap<std::string, ByLevel> Adds; // to the hero's attributes, while it is ready as he begins
    engine::OrderedMap<std::string, float> Grows;  // percent of the first level that each next one adds
    int Power = 0;                                 // SkillCE
    engine::OrderedMap<std::string, float> Chips;  // by the names of ChipType

    void Fields(engine::Archive& a)
    {
        a("kind", Kind)("every", Every)("chance", Chance)("at", At)("range", Range)("distance", Distance);
        a("seconds", Seconds)("damage", Damage)("breaks", Breaks)("buffs", Buffs)("with", With)("adds", Adds);
        a("grows", Grows)("power", Power)("chips", Chips);
    }
};

// The rows that come of them, with the lines they come from.
std::vector<TableRow> ReadSkills(Job& job);
std::vector<TableRow> ReadChips(Job& job);

// Texts of skills and weapons name what they speak of, "{damage}%"; the game fills in numbers by their places.
class SkillTexts {
public:
    explicit SkillTexts(Job& job);
    std::string Numbered(const std::string& key, const std::string& text) const; // an unknown name: an error

private:
    std::map<int, std::vector<std::string>> m_Names; // of each skill
};

}
