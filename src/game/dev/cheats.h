#pragma once
#include "engine/base/scope.h"

// Cheats for developers, enabled while Test::TestComponent::IsTestData is true. cheats.cpp lists the keys.
namespace game::Test {

void PrepareTestData(); // call at the start, after all features exist: unlocks what TestComponent lists
void HandleCheatKeys(engine::Scope& run); // handles the keys in each frame until `run` ends

// Cheats for the player's progress
void UnlockAllRoles();
void UnLockTestChapter();
void UnLockTestStage();
void CompleteTestGuide();
void UnlockAllFunction();
void AddPlayerLevel(); // raises the player's level by one; with IsTestData, opening the settings does so too

// These functions need a running battle
bool TestKillRole();
bool TestCreateAirDrop();
bool TestAddRoleHP();
bool CopyMainRole();
bool ClearAllActiveEnemy();
bool TestCreateRoleComposeEntity();
bool StopRoleTime();

}
