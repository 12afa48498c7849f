/*
 * Plays through the rules for unlocking chapters and stages with the real tables. The chapter
 * manager answers requests with events, which the first test collects as text and compares in
 * order after a frame has delivered them. It then wins a whole chapter and restarts the game to
 * see that the progress was saved. The second test unlocks a chapter that has no stages at all.
 */
#include "game/core/enums/states.h"
#include "game/core/test_component.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_events.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/chapter_map.h"
#include "game/meta/function_unlock.h"
#include "tests/game/lobby/won_stages.h"
#include "tests/test_game.h"

using namespace game;
using engine::The;

TEST(Chapters, RefusalsAndProgress)
{
    TestGame game;
    auto& chapters = The<ChapterManager>();
    std::vector<std::string> results;
    engine::Scope events;
    // One handler serves all three kinds of answer: a success becomes "yes", a refusal its
    // message.
    const auto hear = [&](const DBResponseEvent& event) {
        results.push_back(event.ResponseResult == DBResponseResultEnum::SUCCESS ? "yes" : event.Message);
    };
    events.On<DBChapterUnlockEvent>(hear);
    events.On<DBChapterStageUnlockEvent>(hear);
    events.On<DBChapterStagePassEvent>(hear);

    EXPECT_EQ(chapters.GetUnlockedHighestStageId(StageDifficulty::Normal), 1011); // a new player's first stage
    EXPECT_EQ(chapters.GetPassHighestStageId(StageDifficulty::Normal), 1011);
    EXPECT_EQ(chapters.GetUnlockedHighestStageId(StageDifficulty::Hard), 0);
    // The two ends differ: -1 means no stage before the first, while 0 means no stage after the
    // last.
    EXPECT_EQ(chapters.GetPrevStageId(1011), -1);
    const int last = GetDRChapterStageList(1, StageDifficulty::Normal).back()->Id,
              end = GetDRChapterStageList(3, StageDifficulty::Normal).back()->Id;
    EXPECT_EQ(chapters.GetPrevStageId(2011), last);
    EXPECT_EQ(chapters.GetNextStageId(last), 2011);
    EXPECT_EQ(chapters.GetNextStageId(end), 0);
    chapters.StagePass(1031);                              // refused: stage 1-3 is locked
    chapters.ChapterUnlock(1001, StageDifficulty::Normal); // refused: unlocked already
    chapters.ChapterUnlock(1002, StageDifficulty::Normal); // refused: chapter 1 is not passed
    chapters.StageUnlock(1041);                            // stage 1-4 is refused, because stage 1-3 is locked
    chapters.StagePass(1011);                              // winning stage 1-1 succeeds and unlocks stage 1-2
    // The events wait for the next frame. The five calls give six answers, because the win reports
    // both the passed stage and the newly unlocked one.
    game.Run(1 / 60.f);
    EXPECT_EQ(results, (std::vector<std::string>{"关卡未解锁！", "当前章节已解锁，不能重复解锁！",
                                                 "上一章节未通关所有主线普通关卡!",
                                                 "前一个主线关卡未解锁！stageId=1041", "yes", "yes"}));
    EXPECT_FALSE(IsUnlocked(Function::HardMode));
    // Wins the rest of chapter 1, which opens chapter 2 and also the hard mode of chapter 1.
    WinAllBefore(2011);
    game.Run(2 / 60.f);
    EXPECT_TRUE(chapters.IsChapterUnlock(1002, StageDifficulty::Normal) &&
                chapters.IsChapterUnlock(1001, StageDifficulty::Hard));
    EXPECT_TRUE(IsUnlocked(Function::HardMode));
    EXPECT_FALSE(The<ChapterMap>().CheckSceneChapterProgress());

    game.App->Restart();
    game.Run(1 / 60.f);
    ASSERT_TRUE(game.ToLobby());
    // The manager is looked up again instead of using the reference from before the restart.
    EXPECT_EQ(The<ChapterManager>().GetUnlockedHighestStageId(StageDifficulty::Normal), 2011);
}

TEST(Chapters, ChapterWithoutStagesIsSaved)
{
    TestGame game;
    auto& chapters = The<ChapterManager>();
    The<game::Test::TestComponent>().IsTestData = true;
    ASSERT_TRUE(GetDRChapterStageList(99, StageDifficulty::Hard).empty());
    chapters.ChapterUnlock(1099, StageDifficulty::Hard);
    // The chapter is saved as unlocked with one record of stage 0 in state 0. That record must not
    // count as progress, so the highest hard stage stays 0.
    EXPECT_NE(ModuleMembers(chapters.ModuleText())
                  .Get("DBDifficultChapterInfoDict")
                  .find(R"("DBStageInfoList":[{"stageId":0,"stageState":0}],"IsUnlock":true)"),
              std::string::npos);
    EXPECT_EQ(chapters.GetUnlockedHighestStageId(StageDifficulty::Hard), 0);
    game.Run(0.1f);
}
