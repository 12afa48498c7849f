#pragma once
#include "engine/base/spelled.h"

// Kinds of battles and how they end, for those who never see one. The numbers stand in tables and saves.
namespace game {

using engine::FromName;
using engine::NameOf;

enum class BattleModeEnum { CHAPTER, SPIDER, STORY, MINIGUN, RUNAWAY, ROADOFTRIAL };
constexpr auto EnumNames(BattleModeEnum) { return engine::NamesUpTo<BattleModeEnum::ROADOFTRIAL>(); }

enum class BattleFinishResultEnum { NONE, MISSION_SUCESS, TIME_OVER, ROLE_ALL_DEAD, MISSION_FAILURE, GIVE_UP };
constexpr auto EnumNames(BattleFinishResultEnum) { return engine::NamesUpTo<BattleFinishResultEnum::GIVE_UP>(); }

// The values of the modes, one earlier: a chapter stage has none.
enum class DailyMissionType { NONE, SPIDER, STORY, MINIGUN, RUNAWAy, ROADOFTRIAL };

namespace DailyMissionId { // rows of DailyMissionBase, named after what they give
enum : int { HeroExp = 10001, Breakthrough, Money, Story, TrialLand };
}
}
