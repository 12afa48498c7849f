#pragma once
#include "engine/base/scope.h"

// What developers may do to a running game while Test::TestComponent::IsTestData is on. The keys stand in cheats.cpp.
namespace game::Test {

void PrepareTestData();              // at the start, when all features are there: unlocks what the switches name
void HearCheats(engine::Scope& run); // from now on, each frame

// Progress
void UnlockAllRoles(), UnLockTestChapter(), UnLockTestStage(), CompleteTestGuide(), UnlockAllFunction();
void AddPlayerLevel(); // also each time the settings are opened

// Battle; each assumes that there is one
bool TestKillRole(), TestCreateAirDrop(), TestAddRoleHP(), CopyMainRole(), ClearAllActiveEnemy();
bool TestCreateRoleComposeEntity(), StopRoleTime();

}
