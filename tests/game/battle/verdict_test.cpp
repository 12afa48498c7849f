#include "game/battle/control/verdict.h"

#include <gtest/gtest.h>

#include <string>

using game::BattleFinishResultEnum;
using game::Verdict;

// Events: k an enemy dies, 2 two more spawn, m an enemy cannot spawn, - no enemy is left or pending, b the boss dies,
// ! the fight begins. Answers: . continue, B call the boss, W won, N no enemies.
TEST(Verdict, DecidesEveryOrderOfEvents)
{
    struct Case {
        const char* Name;
        int ToKill;
        bool HasBoss;
        std::string Events, Answers;
    };
    const Case cases[] = {
        {"the last kill wins", 2, false, "!kk", "..W"},
        {"splitting enemies delay the victory", 2, false, "!k2kkk", ".....W"},
        {"a boss is called once, and its death wins", 1, true, "!kbk", ".B.W"},
        // In "!k2bkk", the death of the boss consists of two events: b and the k after it.
        {"enemies called by the boss die after it", 1, true, "!k2bkk", ".B...W"},
        {"enemies called by the boss die before it", 1, true, "!k2kkbk", ".B....W"},
        {"nothing is decided before the fight", 1, true, "m!", ".B"},
        {"a boss alone", 0, true, "!bk", "B.W"},
        {"an enemy that cannot spawn does not count", 2, false, "!km", "..W"},
        {"a stage without enemies is not won", 1, false, "!m", ".N"},
        {"the battle does not wait for lost enemies", 3, false, "!k-", "..W"},
        {"the battle does not wait for a lost boss", 1, true, "!k-", ".BW"},
        {"the boss spawns if other enemies are lost", 2, true, "!k-bk", "..B.W"},
    };
    for (const Case& testCase : cases) {
        Verdict verdict(testCase.ToKill, testCase.HasBoss);
        std::string answers;
        for (const char event : testCase.Events) {
            if (event == 'b') {
                verdict.OnBossDied();
                answers += '.';
                continue;
            }
            const Verdict::Next next = event == '!'   ? verdict.BeginFight()
                                       : event == 'k' ? verdict.CountKill()
                                       : event == 'm' ? verdict.CountMissingEnemy()
                                       : event == '-' ? verdict.OnNoEnemiesLeft()
                                                      : verdict.AddEnemies(2);
            answers += ".BWN"[int(next)];
        }
        EXPECT_EQ(answers, testCase.Answers) << testCase.Name;
    }
}

TEST(Verdict, FirstResultIsFinal)
{
    Verdict verdict(1);
    EXPECT_TRUE(verdict.Finish(BattleFinishResultEnum::MISSION_SUCESS));
    EXPECT_FALSE(verdict.Finish(BattleFinishResultEnum::ROLE_ALL_DEAD));
    verdict.Begin(3); // the next part of the battle
    EXPECT_EQ(verdict.Result(), BattleFinishResultEnum::MISSION_SUCESS);
}

TEST(Verdict, EachPartCountsFromStart)
{
    Verdict verdict(1, true);
    verdict.BeginFight();
    EXPECT_EQ(verdict.CountKill(), Verdict::Next::CallBoss);
    verdict.Begin(2);
    EXPECT_EQ(verdict.CountKill(), Verdict::Next::GoOn);
    EXPECT_EQ(verdict.CountKill(), Verdict::Next::GoOn); // no victory: BeginFight was not called for this part yet
    EXPECT_EQ(verdict.BeginFight(), Verdict::Next::Win);
}
