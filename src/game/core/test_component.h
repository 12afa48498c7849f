#pragma once
#include "engine/base/fields.h"

#include <vector>

// Switches for developers, all off in the game that players get. Set them from the command line or in a test:
// `The<Test::TestComponent>().IsRoleInvincible = true`. "With test data" means: only while IsTestData is on.
namespace game::Test {

// The one that is on for players, too.
struct PlayersSwitches { // content/config/test.json
    bool IsGuide = false;
    void Fields(engine::Archive& a) { a("IsGuide", IsGuide); }
};

struct TestComponent {
    int TEST_STAGE_ID = 900001; // a battle on this stage never ends by itself
    bool IsTestData = false;
    bool IsGuide = false; // new players are led by the hand

    // Progress
    bool IsUnlockAllFunction = false;
    bool IsCloseDifficultChapter = false; // with test data
    bool IsUnlockAllRoles = false;        // with test data
    bool IsAllRoleMaxLevel = false;       // with test data and all heroes

    // Heroes
    bool IsEnableRoleAllSkill = false; // with test data
    bool IsTestSkill = false;          // with test data: timed skills are ready after 6 seconds
    bool IsRoleInvincible = false;
    bool IsCanChangeGameSpeed = false; // with test data
    bool IsTestRoleMoveSpeed = false;  // with test data
    float TestRoleMoveSpeed = 5;
    bool RoleStopFire = false;

    // Enemies
    bool IsOptimizesDead = false;       // with test data: deaths of a crowd look alike and come in batches
    bool IsNotShowBossTimeLine = false; // bosses enter without their film
    bool IsTestBossSkill = false;       // with test data
    std::vector<int> BossSkillIds;      // what all enemies then cast

    // What is shown
    bool IsIgnoreBloodEffect = false;
    bool IsIgnoreBodyEffect = false;
    bool IsShowDebugResidue = false;
    bool IsShowDebugSkillRange = false;

    // What test data unlocks at the start
    std::vector<int> TestChapters, m_TestStage, m_CompleteGuideList;
};

}
