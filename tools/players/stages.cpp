/*
 * Answers questions about stages, partly by arithmetic on their ids and partly from the game's
 * tables. Functions that start a game do so in a child process and get plain numbers back, so the
 * calling process needs no game.
 */
#include "players/stages.h"

#include "engine/app/tables.h"
#include "engine/base/text.h"
#include "game/data/rows/battles.h"
#include "game/data/rows/progress.h"
#include "players/game.h"
#include "players/runs.h"

std::vector<int> StagesInPlayOrder()
{
    std::vector<int> stages; // read in another process, because the tables need a running game
    // With a single run there is one sender, so the stages arrive in the order of AllStages.
    PlayRuns<int>(1, stages, [](int, const auto& send) {
        Game game(1);
        game.WaitForLobby();
        for (const int stage : game::AllStages()) send(stage);
    });
    return stages;
}

// The id of a stage is chapter × 1000 + number × 10 + difficulty. Ids of daily missions are above 100,000.
bool IsMission(int stage) { return stage > 100000; }
bool IsLesson(int stage) { return stage <= 1071 && stage % 10 == 1; }

// 1052 gives "1-5 hard", 300004 gives "gun 4". Mission ids must stay below 600,000 to fit the
// array.
std::string Title(int stage)
{
    static constexpr const char* missions[] = {"", "spiders", "story", "gun", "runaway", "tower"};
    if (IsMission(stage)) return engine::Format("{0} {1}", missions[stage / 100000], stage % 100000);
    return engine::Format("{0}-{1}{2}", stage / 1000, stage / 10 % 100, stage % 10 == 2 ? " hard" : "");
}

// Gives 0 for a stage that is no daily mission, and also if the run reports nothing.
int RecommendedPower(int stage)
{
    std::vector<int> records;
    PlayRuns<int>(1, records, [stage](int, const auto& send) {
        Game game(1);
        game.WaitForLobby();
        const auto* mission = engine::Rows<game::DRDailyMissionStage>().Find(stage);
        send(mission ? mission->RecommendBattle : 0);
    });
    return records.empty() ? 0 : records.front();
}

// Needs loaded tables in the calling process. Writing through the reference changes the row for
// later readers in this process, but not in others.
game::DRStageDifficulty& Difficulty(int stage)
{
    return const_cast<game::DRStageDifficulty&>(engine::Rows<game::DRStageDifficulty>().Get(stage));
}
