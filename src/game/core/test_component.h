#pragma once
#include "engine/base/fields.h"
#include "engine/base/services.h"

#include <vector>

// Switches for developers: content/config/test.json, or in a test `The<Test::TestComponent>().IsRoleInvincible =
// true`. All but IsGuide are off in the game that players get.
namespace game::Test {

struct TestComponent {
    int TEST_STAGE_ID = 900001; // a battle on this stage never ends by itself
    bool IsTestData = false;    // also: the keys of dev/cheats.h
    bool IsGuide = false;       // new players are led by the hand

    // Progress, given at the start with test data
    bool IsUnlockAllFunction = false;
    bool IsCloseDifficultChapter = false; // with test data
    bool IsUnlockAllRoles = false;
    bool IsAllRoleMaxLevel = false;       // those that this start unlocks
    std::vector<int> TestChapters;        // by their place in the campaign: all their stages are passed
    std::vector<int> m_TestStage;         // passed
    std::vector<int> m_CompleteGuideList; // steps of the guide

    // Heroes
    bool IsEnableRoleAllSkill = false; // with test data
    bool IsTestSkill = false;          // with test data: timed skills are ready after 6 seconds
    bool IsRoleInvincible = false;
    bool IsCanChangeGameSpeed = false; // with test data: by A and D, so the leader walks by the arrow keys only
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

    void Fields(engine::Archive& a)
    {
        a("TEST_STAGE_ID", TEST_STAGE_ID)("IsTestData", IsTestData)("IsGuide", IsGuide);
        a("IsUnlockAllFunction", IsUnlockAllFunction)("IsCloseDifficultChapter", IsCloseDifficultChapter);
        a("IsUnlockAllRoles", IsUnlockAllRoles)("IsAllRoleMaxLevel", IsAllRoleMaxLevel);
        a("TestChapters", TestChapters)("m_TestStage", m_TestStage)("m_CompleteGuideList", m_CompleteGuideList);
        a("IsEnableRoleAllSkill", IsEnableRoleAllSkill)("IsTestSkill", IsTestSkill);
        a("IsRoleInvincible", IsRoleInvincible)("IsCanChangeGameSpeed", IsCanChangeGameSpeed);
        a("IsTestRoleMoveSpeed", IsTestRoleMoveSpeed)("TestRoleMoveSpeed", TestRoleMoveSpeed);
        a("RoleStopFire", RoleStopFire)("IsOptimizesDead", IsOptimizesDead);
        a("IsNotShowBossTimeLine", IsNotShowBossTimeLine)("IsTestBossSkill", IsTestBossSkill);
        a("BossSkillIds", BossSkillIds)("IsIgnoreBloodEffect", IsIgnoreBloodEffect);
        a("IsIgnoreBodyEffect", IsIgnoreBodyEffect)("IsShowDebugResidue", IsShowDebugResidue);
        a("IsShowDebugSkillRange", IsShowDebugSkillRange);
    }
};

// For the switches that count only with test data.
inline bool IsOn(bool TestComponent::*what)
{
    const auto& test = engine::The<TestComponent>();
    return test.IsTestData && test.*what;
}

}
