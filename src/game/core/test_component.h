#pragma once
#include "engine/base/fields.h"
#include "engine/base/services.h"

#include <vector>

// Switches for developers. Set them in content/config/test.json, or in a test with
// `The<Test::TestComponent>().IsRoleInvincible = true`. Released games have all of them off except IsGuide.
namespace game::Test {

struct TestComponent {
    int TEST_STAGE_ID = 900001; // a battle on this stage never ends by itself
    bool IsTestData = false;    // true: enables the keys in dev/cheats.h and the switches marked "needs IsTestData"
    bool IsGuide = false;       // new players get the guide

    // Progress that the player gets at program start; needs IsTestData
    bool IsUnlockAllFunction = false;
    bool IsCloseDifficultChapter = false; // true: the player cannot switch the difficulty; needs IsTestData
    bool IsUnlockAllRoles = false;
    bool IsAllRoleMaxLevel = false;       // only for heroes that IsUnlockAllRoles has unlocked
    std::vector<int> TestChapters;        // positions of chapters in the campaign; all their stages count as passed
    std::vector<int> m_TestStage;         // ids of stages that count as passed
    std::vector<int> m_CompleteGuideList; // ids of the guide's steps that count as completed

    // Switches for heroes
    bool IsEnableRoleAllSkill = false; // only works with IsTestData
    bool IsTestSkill = false;          // needs IsTestData; skills with a cooldown are ready after 6 seconds
    bool IsRoleInvincible = false;
    // Needs IsTestData. The keys A and D change the speed, so only the arrow keys move the leader.
    bool IsCanChangeGameSpeed = false;
    bool IsTestRoleMoveSpeed = false; // only works with IsTestData
    float TestRoleMoveSpeed = 5;
    bool RoleStopFire = false;

    // Switches for enemies
    bool IsOptimizesDead = false;       // needs IsTestData; enemies of a crowd die in groups with the same animation
    bool IsNotShowBossTimeLine = false; // true: bosses enter without a cutscene
    bool IsTestBossSkill = false;       // only works with IsTestData
    std::vector<int> BossSkillIds;      // ids of the skills that all enemies use if IsTestBossSkill is set

    // Switches for effects and debug drawings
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

// Returns true if the switch `testSwitch` and IsTestData are both on.
inline bool IsOn(bool TestComponent::*testSwitch)
{
    const auto& test = engine::The<TestComponent>();
    return test.IsTestData && test.*testSwitch;
}

}
