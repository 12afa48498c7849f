#pragma once

// States that tables, saves, events and pages keep as plain numbers. A state of one class only is an enumeration in
// that class.
namespace game {

namespace StageDifficulty { // of chapters and their stages; daily missions have up to five others
enum : int { Normal = 1, Hard };
constexpr int Other(int difficulty) { return difficulty == Normal ? Hard : Normal; }
}

namespace StageState {
enum : int { Locked, Unlocked, Passed };
}

namespace StageType { // of a chapter's stage
enum : int { Normal = 1, Boss };
}

namespace RewardState { // of tasks, player levels, daily gifts and other goals
enum : int { NotReached, Ready, Taken };
}

namespace PropSituation { // how a list marks a reward
enum : int { Plain, Added = 3 }; // Added: by doubling or as an extra draw
}

namespace SkillType {
enum : int { Weapon = 1, Ultimate, Passive, Active };
}

namespace BossWarning { // what comes
enum : int { Boss, Elite, Rush };
}

namespace LevelWay { // the step to the next level of a hero or weapon
enum : int { LevelUp = 1, Breakthrough };
}

namespace TalentRole { // who gets a talent of the tower; other values are the ids of heroes
enum : int { Team, RandomHero };
}

}
