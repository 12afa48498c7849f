#pragma once
#include "game/battle/population/battle_role_group.h"

// The last picture of a battle, which stays visible behind the finish form. BattlePhaseFinish uses these functions
// for all kinds of battles. They work in real time, also while the game is paused.
namespace game {

// Returns a position for each hero, in the heroes' order: near `start`, in two rows that face the camera. If no free
// ground is near, the heroes keep their positions.
std::vector<Vec3> FindVictoryPositions(const Roles& heroes, Vec3 start);

void GlideTo(Scope& scope, Vec3 position); // moves the camera there; it no longer follows the leader

// Moves the camera, without turning it, until all heroes are between two corners of the window (pixels, y up).
// `heroes`: the middles of their bodies; each needs `radius` metres around it. The camera never comes closer. Returns
// its distance from the nearest hero.
float ShowBetween(Scope& scope, const std::vector<Vec3>& heroes, float radius, Vec2 lowerLeft, Vec2 upperRight);

// Hides lamps, fences and other things that are nearer to the camera than `near` metres.
void HideForeground(Scope& scope, float near);

}
