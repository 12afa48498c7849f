#pragma once

// States that tables, saves, events and forms store as plain numbers. States that only one class uses are
// enumerations in that class.
namespace game {

namespace StageDifficulty { // difficulties of chapters and their stages; daily missions have up to five of their own
enum : int { Normal = 1, Hard };
constexpr int Other(int difficulty) { return difficulty == Normal ? Hard : Normal; }
}

namespace StageState {
enum : int { Locked, Unlocked, Passed };
}

namespace StageType { // types of the stages of a chapter
enum : int { Normal = 1, Boss };
}

namespace RewardState { // states of the rewards of tasks, player levels, daily gifts and similar
enum : int { NotReached, Ready, Taken };
}

namespace PropSituation {        // sign on an item in a list of rewards
enum : int { Plain, Added = 3 }; // Added: extra item, from a doubled reward or an additional draw
}

namespace SkillType {
enum : int { Weapon = 1, Ultimate, Passive, Active };
}

namespace BossWarning { // the enemies that the warning announces
enum : int { Boss, Elite, Rush };
}

namespace LevelWay { // how a hero or weapon is upgraded next
enum : int { LevelUp = 1, Breakthrough };
}

namespace TalentRole { // who receives a talent in the tower; other values are hero ids
enum : int { Team, RandomHero };
}

}
