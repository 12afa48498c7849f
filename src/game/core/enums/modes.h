#pragma once
#include "engine/base/type_names.h"

// Kinds of battles and their results, for code outside battles. Tables and saves use the numbers.
namespace game {

using engine::FromName;
using engine::NameOf;

enum class BattleModeEnum { CHAPTER, SPIDER, STORY, MINIGUN, RUNAWAY, ROADOFTRIAL };
constexpr auto EnumNames(BattleModeEnum) { return engine::NamesUpTo<BattleModeEnum::ROADOFTRIAL>(); }

enum class BattleFinishResultEnum { NONE, MISSION_SUCESS, TIME_OVER, ROLE_ALL_DEAD, MISSION_FAILURE, GIVE_UP };
constexpr auto EnumNames(BattleFinishResultEnum) { return engine::NamesUpTo<BattleFinishResultEnum::GIVE_UP>(); }

// Kinds of daily missions. The values are those of BattleModeEnum; NONE replaces CHAPTER.
enum class DailyMissionType { NONE, SPIDER, STORY, MINIGUN, RUNAWAy, ROADOFTRIAL };

namespace DailyMissionId { // ids in the table DailyMissionBase, named after the missions' rewards
enum : int { HeroExp = 10001, Breakthrough, Money, Story, TrialLand };
}
}
