#pragma once
#include "engine/base/type_names.h"

// Kinds of fighters, damage and shields. Tables and saves contain these values as numbers. Some names are misspelt
// and stay so.
namespace game {

using engine::FromName;
using engine::NameOf;

enum class EnemyType { NORMAL = 1, SPECIAL, ELITE, BOSS, OTHER };
constexpr bool IsEliteOrBoss(EnemyType type) { return type == EnemyType::ELITE || type == EnemyType::BOSS; }

enum class EnemyBronType { STANDOUT = 1, CLIMBOUT, SPLITOUT }; // how an enemy appears on the battlefield
constexpr auto EnumNames(EnemyBronType) { return engine::NamesUpTo<EnemyBronType::SPLITOUT>(); }

enum class EnemyRallyType { WALK, RUN };
constexpr auto EnumNames(EnemyRallyType) { return engine::NamesUpTo<EnemyRallyType::RUN>(); }

enum class ClusterType { NONE, STAND, WANDOR, GNAW };
constexpr auto EnumNames(ClusterType) { return engine::NamesUpTo<ClusterType::GNAW>(); }

namespace DeathType { // what a killed enemy leaves behind
enum : int { LeavesItems, LeavesChest };
}
namespace MoveType { // how a hero moves on the battlefield
enum : int { Run = 1, RunAndShoot };
}

enum class EnemyBeCreateType { TRIGGER, NATURE, NPC };
enum class FightStateEnum { SELECTED_AND_HURT, NO_SELECTED_AND_NO_HURT, SELECTED_AND_NO_HURT };

enum class DamageType {
    NONE,
    NORMAL,
    BOOM,
    REAL, // damage that ignores defence and shields
    PENETRATE,
    SKILL,
    NORMAL_FROZEN,
    BLUNT,
    FLOATING, // damage that throws the target into the air
    PUSH,
    MACHINEGUN,
    MACHINEGUNBIG
};
constexpr auto EnumNames(DamageType) { return engine::NamesUpTo<DamageType::MACHINEGUNBIG>(); }
enum class HitEffectType { NULL_, FOOT, BODY, HEAD }; // NULL_, because NULL is a macro
enum class ShieldTypeEnum { COMMON, FROST, DECAY, DARIC, ORISSA, JESSYCA };

}
