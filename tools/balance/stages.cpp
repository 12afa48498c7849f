#include "balance/stages.h"

#include "balance/game.h"
#include "balance/runs.h"
#include "engine/base/text.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"

#include <algorithm>

std::vector<int> AllStages()
{
    std::vector<int> stages; // the tables are there in a game of their own
    PlayRuns<int>(1, stages, [](int, const auto& tell) {
        Game game(1);
        game.ToLobby();
        for (const game::DRChapterStage* stage : game::GetDRChapterStageList()) tell(stage->Id);
    });
    std::stable_sort(stages.begin(), stages.end(), [](int a, int b) { return a % 10 < b % 10; });
    return stages;
}

// A stage's id: chapter × 1000 + number × 10 + difficulty.
std::string Title(int stage)
{
    return engine::Format("{0}-{1}{2}", stage / 1000, stage / 10 % 100, stage % 10 == 2 ? " hard" : "");
}
