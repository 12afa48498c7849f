/*
 * Numbers the kinds of buffs separately from their appearance, so that going from one to the other
 * needs a mapping and not a cast.
 */
#pragma once
#include "engine/base/type_names.h"

// Effects that stay on fighters for some time. The numbers are used in tables and saves.
namespace game {

using engine::FromName;
using engine::NameOf;

enum class BuffCategory { None, BUFF, DEBUFF };
constexpr auto EnumNames(BuffCategory) { return engine::NamesUpTo<BuffCategory::DEBUFF>(); }

// Entries count on from the last explicit number: SELF_ATTACK_SPEED_UP is 10801, so STEADFAST_2,
// four entries later, is 10805. An entry inserted between them would give stored numbers another
// meaning.
enum class BuffType {
    NONE,
    FROZEN_SLOW,
    FROZEN,
    DIZZINESS,
    BLEED,
    BURN,
    POISON,
    NO_HEAL,
    SHOCK,
    REGENERATION,
    ROSE_MARK,
    PHANTOM_MARK,
    NO_ATTACK,
    NO_ULTIMATE_SKILL,
    INVINCIBLE,
    COMMON_SLOW,
    MISS_CONTROL,
    COLD_PURSUIT,
    WEAK_POINT_ATTACK,
    STOP_TIME,
    TAUNT,
    STASIS,
    FROZEN_VULNERABLE,
    PARALYSIS,
    COMMON_ATTACK_SPEED_UP = 30,
    COMMON_PERCENT_DAMAGE_REDUCTION,
    BLAZING_FIRE = 300,
    FIRE_SCORCH,
    BIOCHEMICAL_MARK,
    SELF_IGNITION,
    SPIDER_TERRITORY_BOOST = 900,
    SURVIVAL_EXPERT = 10101,
    PIERCING_BARRAGE = 10201,
    FROZEN_DEFENSE_DOWN = 10403,
    OUTSTANDING = 10501,
    OUTSTANDING_2,
    MOVE_SPEED_UP = 10601,
    SELF_ATTACK_SPEED_UP = 10801,
    JUSTICE_PARTNER_1,
    JUSTICE_PARTNER_2,
    STEADFAST_1,
    STEADFAST_2,
    COMBAT_EXPERT = 10901,
    HOLY_PRAYER = 11001,
    RADIANT_NOVA,
    RELAX = 11101,
    RALLY_CALL = 11801,
    NANO_HORMONE = 11901,
    MONSTER_MOVE_SPEED_UP = 20000,
    MAX_HP_UP
};

// FROZEN happens to be 2 here and in BuffType, but BLEED is 1 here and 4 there. A cast would
// therefore look right for some buffs and show the wrong effect for others.
enum class BuffEffectEnum { // appearance of a buff
    NONE,
    BLEED,
    FROZEN,
    FROZEN_SLOW,
    ROSE_MARK,
    PHANTOM_MARK,
    COMMON_SLOW,
    BURN,
    DIZZINESS,
    BIOCHEMICAL_MARK,
    POISON,
    SURVIVAL_EXPERT,
    MOVE_SPEED_UP,
    RELAX,
    RADIANT_NOVA,
    TAUNT,
    STASIS,
    RALLY_CALL,
    NANO_HORMONE,
    COMBAT_EXPERT,
    OUTSTANDING,
    OUTSTANDING_2,
    SELF_IGNITION,
    SPIDER_TERRITORY_BOOST,
    PARALYSIS
};

}
