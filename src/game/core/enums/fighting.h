#pragma once
#include "engine/base/spelled.h"

// What fighters are, do to each other and suffer. The numbers stand in tables and saves; odd spellings too.
namespace game {

using engine::FromName;
using engine::NameOf;

enum class EnemyType { NORMAL = 1, SPECIAL, ELITE, BOSS, OTHER };
constexpr bool IsEliteOrBoss(EnemyType type) { return type == EnemyType::ELITE || type == EnemyType::BOSS; }

enum class EnemyBronType { STANDOUT = 1, CLIMBOUT, SPLITOUT }; // how it comes onto the field
constexpr auto EnumNames(EnemyBronType) { return engine::NamesUpTo<EnemyBronType::SPLITOUT>(); }

enum class EnemyRallyType { WALK, RUN };
constexpr auto EnumNames(EnemyRallyType) { return engine::NamesUpTo<EnemyRallyType::RUN>(); }

enum class ClusterType { NONE, STAND, WANDOR, GNAW };
constexpr auto EnumNames(ClusterType) { return engine::NamesUpTo<ClusterType::GNAW>(); }

namespace DeathType { // of an enemy
enum : int { LeavesItems, LeavesChest };
}
namespace MoveType { // of a hero
enum : int { Run = 1, RunAndShoot };
}

enum class EnemyBeCreateType { TRIGGER, NATURE, NPC };
enum class FightStateEnum { SELECTED_AND_HURT, NO_SELECTED_AND_NO_HURT, SELECTED_AND_NO_HURT };

enum class DamageType {
    NONE,
    NORMAL,
    BOOM,
    REAL, // neither defence nor shields
    PENETRATE,
    SKILL,
    NORMAL_FROZEN,
    BLUNT,
    FLOATING, // throws into the air
    PUSH,
    MACHINEGUN,
    MACHINEGUNBIG
};
constexpr auto EnumNames(DamageType) { return engine::NamesUpTo<DamageType::MACHINEGUNBIG>(); }
enum class HitEffectType { NULL_, FOOT, BODY, HEAD }; // NULL is taken
enum class ShieldTypeEnum { COMMON, FROST, DECAY, DARIC, ORISSA, JESSYCA };

}
